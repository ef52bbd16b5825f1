/*
 * Runs a tree control on the toolkit's tree widget. Callers hold numbers instead of item pointers:
 * InsertItem stores a new number in the item, and the other methods walk the tree to find it
 * again. A number whose item has gone finds nothing, so reads give empty values and changes are
 * dropped. In the other direction, the toolkit's signals become notifications to the parent
 * window, which carry the same numbers.
 */
#include "ui/Lists.h"

#include "ui/Bitmap.h"
#include "ui/TreeImages.h"
#include "ui/inside/ListItems.h"

#include <QTreeWidget>

namespace
{
// Handles of a tree's items: kept in the item, found by a walk. Trees here have hundreds of items, not more.
QTreeWidgetItem* GetItem(const CTreeCtrl& tree, HTREEITEM wanted)
{
    const auto* const view = GetControl<QTreeWidget>(tree);
    if (!view || !wanted) return nullptr;
    for (QTreeWidgetItemIterator item(const_cast<QTreeWidget*>(view)); *item; ++item) {
        if ((*item)->data(0, kHandle).toLongLong() == wanted.value) return *item;
    }
    return nullptr;
}

HTREEITEM GetHandle(const QTreeWidgetItem* item) { return {item ? item->data(0, kHandle).toLongLong() : 0}; }
} // namespace

void CTreeCtrl::OnCreateControl(const ControlTemplate& item)
{
    auto& tree = MakeControl<QTreeWidget>(*this);
    tree.setHeaderHidden(true);
    tree.setColumnCount(1);
    tree.setUniformRowHeights(true);
    // Editing needs this and the editable flag that InsertItem gives each item, both by the same
    // style.
    tree.setEditTriggers(item.style.labelEdit ? QAbstractItemView::EditKeyPressed | QAbstractItemView::SelectedClicked
                                              : QAbstractItemView::NoEditTriggers);
    QObject::connect(
        &tree, &QTreeWidget::itemSelectionChanged, &tree, [this] { NotifyParent(TVN_SELCHANGED(GetSelectedItem())); });
    // Comes when the item has opened, whatever the notification's name says. Closing is not told.
    QObject::connect(&tree, &QTreeWidget::itemExpanded, &tree, [this](QTreeWidgetItem* opened) {
        NotifyParent(TVN_ITEMEXPANDING(GetHandle(opened)));
    });
    QObject::connect(&tree, &QTreeWidget::itemDoubleClicked, &tree, [this](QTreeWidgetItem* clicked) {
        NotifyParent(TVN_DBLCLK(GetHandle(clicked)));
    });
    QObject::connect(&tree, &QTreeWidget::itemChanged, &tree, [this](QTreeWidgetItem* changed) {
        // Read before the parent hears anything: both callbacks carry this copy, not the item,
        // which a handler may delete.
        const HTREEITEM handle = GetHandle(changed);
        TellOfChange(
            *changed,
            GetStyle(),
            [=, this](bool isChecked) { NotifyParent(TVN_CHECKCHANGED(handle, isChecked)); },
            [=, this](const CString& text) { return NotifyParent(TVN_ENDLABELEDIT(handle, text)); });
    });
}

HTREEITEM CTreeCtrl::InsertItem(const CString& text, std::int64_t data, HTREEITEM parent)
{
    // One count for all trees, raised before use: the first item gets 1, so 0 stays free for "no
    // item", and a deleted item's number does not come back.
    static std::int64_t lastHandle = 0;
    auto* const tree = GetControl<QTreeWidget>(*this);
    if (!tree) return {};
    const QuietItems quiet(tree);
    // Filled in before it joins the tree, which owns it from then on.
    auto* const item = new QTreeWidgetItem;
    item->setText(0, ToToolkit(text));
    item->setData(0, kData, QVariant::fromValue(data));
    item->setData(0, kHandle, QVariant::fromValue(++lastHandle));
    item->setData(0, kLabel, item->text(0));
    if (GetStyle().checkBoxes) {
        item->setFlags(item->flags() | Qt::ItemIsAutoTristate); // what has items below it shows how many are checked
        item->setCheckState(0, Qt::Unchecked);
    }
    if (GetStyle().labelEdit) item->setFlags(item->flags() | Qt::ItemIsEditable);
    // No parent, or one that is not found, puts the item at the top level.
    if (QTreeWidgetItem* const above = GetItem(*this, parent)) above->addChild(item);
    else tree->addTopLevelItem(item);
    return GetHandle(item);
}

void CTreeCtrl::DeleteItem(HTREEITEM item)
{
    const QuietItems quiet(GetControl<QTreeWidget>(*this));
    // The item's destructor takes it out of the tree and deletes all items below it. Deleting null
    // does nothing.
    delete GetItem(*this, item);
}

void CTreeCtrl::DeleteAllItems()
{
    const QuietItems quiet(GetControl<QTreeWidget>(*this));
    if (auto* const tree = GetControl<QTreeWidget>(*this)) tree->clear();
}

CString CTreeCtrl::GetItemText(HTREEITEM item) const
{
    const QTreeWidgetItem* const found = GetItem(*this, item);
    return found ? found->text(0).toStdString() : CString();
}

std::int64_t CTreeCtrl::GetItemData(HTREEITEM item) const
{
    const QTreeWidgetItem* const found = GetItem(*this, item);
    return found ? found->data(0, kData).toLongLong() : 0;
}

HTREEITEM CTreeCtrl::GetParentItem(HTREEITEM item) const
{
    const QTreeWidgetItem* const found = GetItem(*this, item);
    // An item at the top level has no parent in the toolkit, so it gives the empty handle, as an
    // unknown one does. GetChildItems takes that handle for the top level.
    return GetHandle(found ? found->parent() : nullptr);
}

std::vector<HTREEITEM> CTreeCtrl::GetChildItems(HTREEITEM item) const
{
    const auto* const tree = GetControl<QTreeWidget>(*this);
    // The empty handle asks for the top level, whose items hang below a hidden root. A handle that
    // is set but not found gives an empty list instead.
    const QTreeWidgetItem* const parent = item ? GetItem(*this, item) : tree ? tree->invisibleRootItem() : nullptr;
    std::vector<HTREEITEM> children;
    for (int i = 0; parent && i < parent->childCount(); ++i)
        children.push_back(GetHandle(parent->child(i)));
    return children;
}

HTREEITEM CTreeCtrl::GetSelectedItem() const
{
    const auto* const tree = GetControl<QTreeWidget>(*this);
    // With nothing selected, value(0) is null and the handle empty.
    return GetHandle(tree ? tree->selectedItems().value(0) : nullptr);
}

void CTreeCtrl::SelectItem(HTREEITEM item)
{
    if (auto* const tree = GetControl<QTreeWidget>(*this)) tree->setCurrentItem(GetItem(*this, item));
}

void CTreeCtrl::Expand(HTREEITEM item, bool expand)
{
    if (QTreeWidgetItem* const found = GetItem(*this, item)) found->setExpanded(expand);
}

void SetTreeImage(CTreeCtrl& tree, HTREEITEM item, const CBitmap& picture, const CBitmap& opened)
{
    const QuietItems quiet(GetControl<QTreeWidget>(tree));
    QTreeWidgetItem* const found = GetItem(tree, item);
    if (!found) return;
    QIcon icon(QPixmap::fromImage(picture.GetPicture()));
    // The view draws an expanded item with the icon's On state; the first picture, added without a
    // state, serves for Off.
    icon.addPixmap(QPixmap::fromImage(opened.GetPicture()), QIcon::Normal, QIcon::On);
    found->setIcon(0, icon);
}

// Lets an item show that it opens before it has children, so that they can be inserted on
// TVN_ITEMEXPANDING. Without has, the sign still shows as long as there are children.
void CTreeCtrl::SetHasChildren(HTREEITEM item, bool has)
{
    using Indicator = QTreeWidgetItem::ChildIndicatorPolicy;
    QTreeWidgetItem* const found = GetItem(*this, item);
    if (found)
        found->setChildIndicatorPolicy(has ? Indicator::ShowIndicator : Indicator::DontShowIndicatorWhenChildless);
}

// Moves the item among its siblings only, down for a positive number, and stops at either end.
void CTreeCtrl::MoveItem(HTREEITEM item, int by)
{
    auto* const tree = GetControl<QTreeWidget>(*this);
    QTreeWidgetItem* const found = GetItem(*this, item);
    if (!found) return;
    const QuietItems quiet(tree);
    QTreeWidgetItem* const parent = found->parent() ? found->parent() : tree->invisibleRootItem();
    // The item itself still counts here, so the last place is right once it has been taken out. Of
    // four siblings, the one at 1 moved by 5 would come to 6 and lands at 3; moved by -3 it lands
    // at 0.
    const int place = std::clamp(parent->indexOfChild(found) + by, 0, parent->childCount() - 1);
    const bool wasExpanded = found->isExpanded();
    parent->removeChild(found);
    parent->insertChild(place, found);
    // The view forgets that an item was open when it is taken out, so this can only follow the
    // insertion.
    found->setExpanded(wasExpanded);
    tree->setCurrentItem(found);
}

// For a handle that is not found, these three pass null on to their helpers.
void CTreeCtrl::SetCheck(HTREEITEM item, bool checked) { CheckItem(GetItem(*this, item), checked); }
bool CTreeCtrl::GetCheck(HTREEITEM item) const { return IsItemChecked(GetItem(*this, item)); }
void CTreeCtrl::EditLabel(HTREEITEM item) { EditItem(GetItem(*this, item)); }
