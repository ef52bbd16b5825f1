/*
 * Builds list boxes, lists with columns, trees and tab bars on Qt widgets. OnCreateControl makes
 * the widget, sets it up and connects its signals to messages for the parent; the other methods
 * look the widget up again and do nothing, or give an empty value, without one. Changes to the
 * content run under a signal blocker, so the owner is not told of his own work, while choosing a
 * row or tree item is told. Lists name rows by place, trees name items by a handle kept in the
 * item, and tabs keep their pages in pages_, in the order of the bar.
 */
#include "ui/Lists.h"

#include "ui/Bitmap.h"
#include "ui/TreeImages.h"
#include "ui/inside/Control.h"
#include "ui/inside/LabelEditor.h"
#include "ui/inside/OwnerDrawing.h"

#include <QApplication>
#include <QHeaderView>
#include <QLineEdit>
#include <QListWidget>
#include <QProgressBar>
#include <QScrollBar>
#include <QTabBar>
#include <QToolButton>
#include <QTreeWidget>

namespace
{
// The number that the owner attaches to a row or tree item, under the first role that Qt leaves to
// programs.
constexpr int kData = Qt::UserRole;
// From here on the meaning depends on the control. In a list kHandle holds the last known tick and
// kHandle + 1 the last accepted label. In a tree kHandle holds the handle, kHandle + 1 the label
// and kHandle + 2 the tick. A new role must keep clear of these.
constexpr int kHandle = Qt::UserRole + 1;

QString ToToolkit(std::string_view text) { return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size())); }

QAbstractItemView::SelectionMode GetSelectionMode(const ControlStyle& style)
{
    return style.multiple ? QAbstractItemView::ExtendedSelection : QAbstractItemView::SingleSelection;
}

QListWidgetItem* GetRow(const CListBox& list, int row)
{
    const auto* const view = GetControl<QListWidget>(list);
    return view ? view->item(row) : nullptr;
}

QTreeWidgetItem* GetRow(const CListCtrl& list, int row)
{
    const auto* const view = GetControl<QTreeWidget>(list);
    return view ? view->topLevelItem(row) : nullptr;
}

// Gives the places of the items in rising order, whatever order they come in; getRow turns one
// item into its place.
template <class Items>
std::vector<int> ToRows(const Items& items, const auto& getRow)
{
    std::vector<int> rows;
    for (const auto& item : items)
        rows.push_back(getRow(item));
    std::ranges::sort(rows);
    return rows;
}

// Handles of a tree's items: kept in the item, found by a walk. Trees here have hundreds of items, not more.
QTreeWidgetItem* GetItem(const CTreeCtrl& tree, HTREEITEM wanted)
{
    const auto* const view = GetControl<QTreeWidget>(tree);
    // The handle 0 means no item, so the walk is spared.
    if (!view || !wanted) return nullptr;
    // Goes through all levels of the tree. The iterator wants a view that is not const, though
    // nothing is changed here.
    for (QTreeWidgetItemIterator item(const_cast<QTreeWidget*>(view)); *item; ++item) {
        if ((*item)->data(0, kHandle).toLongLong() == wanted.value) return *item;
    }
    return nullptr;
}

// The way back from GetItem: no item gives the handle 0, which GetItem answers with null.
HTREEITEM GetHandle(const QTreeWidgetItem* item) { return {item ? item->data(0, kHandle).toLongLong() : 0}; }

// What the user does to labels goes through the owner; what the program does, does not.
class QuietTree
{
public:
    // QSignalBlocker takes null too, so a method may create this before it knows whether the
    // widget exists. It silences the view's own signals and not those of its model, so the display
    // still follows the change. At the end of the scope the former state returns, which lets these
    // objects be nested.
    explicit QuietTree(QWidget* view) : blocker_(view) {}

private:
    QSignalBlocker blocker_;
};

// Tabs are no higher than the room that they are given.
class TabBar : public QTabBar
{
protected:
    QSize tabSizeHint(int tab) const override
    {
        const QSize size = QTabBar::tabSizeHint(tab);
        // Needs a parent, which sets the limit: a tab that asks for 30 in a parent 24 high gets
        // 24. The width is left as Qt wants it.
        return {size.width(), std::min(size.height(), parentWidget()->height())};
    }
};
} // namespace

// The editor stands within the part of the view that scrolls.
bool IsEditingLabel()
{
    // While a label is edited the focus is in a QLineEdit whose parent is the viewport, and the
    // viewport's parent is the view. With no line edit in focus the answer is false.
    const auto* const editor = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    const QWidget* const room = editor ? editor->parentWidget() : nullptr;
    return room && qobject_cast<QAbstractItemView*>(room->parentWidget());
}

void CListBox::OnCreateControl(const ControlTemplate& item)
{
    auto& list = MakeControl<QListWidget>(*this);
    list.setSelectionMode(GetSelectionMode(item.style));
    list.setSortingEnabled(item.style.sorted);
    if (item.style.ownerDrawn) OwnerDrawing::Install(*this, list);
    // The strings of the template go in before the signals are connected, so the owner hears
    // nothing of them.
    for (const std::string_view text : item.items)
        AddString(CString(text));
    // Follows the current row and gives -1 when there is none any more.
    QObject::connect(
        &list, &QListWidget::currentRowChanged, &list, [this](int row) { NotifyParent(LBN_SELCHANGE(row)); });
    QObject::connect(&list, &QListWidget::itemDoubleClicked, &list, [this, &list](QListWidgetItem* clicked) {
        NotifyParent(LBN_DBLCLK(list.row(clicked)));
    });
    QObject::connect(&list, &QListWidget::itemChanged, &list, [this, &list](QListWidgetItem* changed) {
        // itemChanged comes for plain list boxes as well, and those have no tick to tell of.
        if (GetKind() != ControlKind::CheckListBox) return;
        NotifyParent(CLBN_CHKCHANGE(list.row(changed), changed->checkState() == Qt::Checked));
    });
}

int CListBox::AddString(const CString& text, std::int64_t data)
{
    auto* const list = GetControl<QListWidget>(*this);
    if (!list) return -1;
    const QuietTree quiet(list);
    auto* const row = new QListWidgetItem(ToToolkit(text));
    row->setData(kData, QVariant::fromValue(data));
    if (GetKind() == ControlKind::CheckListBox) row->setCheckState(Qt::Unchecked);
    list->addItem(row);
    // In a sorted list the new row need not be the last, so its place is asked for after the
    // insertion.
    return list->row(row);
}

void CListBox::InsertString(int row, const CString& text, std::int64_t data)
{
    auto* const list = GetControl<QListWidget>(*this);
    if (!list) return;
    const QuietTree quiet(list);
    auto* const item = new QListWidgetItem(ToToolkit(text));
    item->setData(kData, QVariant::fromValue(data));
    if (GetKind() == ControlKind::CheckListBox) item->setCheckState(Qt::Unchecked);
    // The list owns the item from here on. In a sorted list Qt chooses the place and row does not
    // count.
    list->insertItem(row, item);
}

void CListBox::SetText(int row, const CString& text)
{
    const QuietTree quiet(GetControl<QListWidget>(*this));
    if (auto* const item = GetRow(*this, row)) item->setText(ToToolkit(text));
}

void CListBox::DeleteString(int row)
{
    const QuietTree quiet(GetControl<QListWidget>(*this));
    // Deleting the item also takes it out of the list, and deleting null does nothing. The current
    // row may move by this without a message, so an owner who depends on it asks GetCurSel
    // afterwards.
    delete GetRow(*this, row);
}

void CListBox::ResetContent()
{
    const QuietTree quiet(GetControl<QListWidget>(*this));
    if (auto* const list = GetControl<QListWidget>(*this)) list->clear();
}

int CListBox::GetCount() const
{
    const auto* const list = GetControl<QListWidget>(*this);
    return list ? list->count() : 0;
}

CString CListBox::GetText(int row) const
{
    const auto* const item = GetRow(*this, row);
    return item ? item->text().toStdString() : CString();
}

std::int64_t CListBox::GetItemData(int row) const
{
    const auto* const item = GetRow(*this, row);
    return item ? item->data(kData).toLongLong() : 0;
}

int CListBox::GetCurSel() const
{
    const auto* const list = GetControl<QListWidget>(*this);
    return list ? list->currentRow() : -1;
}

void CListBox::SetCurSel(int row)
{
    // Not blocked, so the owner gets LBN_SELCHANGE when the current row changes, just as after a
    // click.
    if (auto* const list = GetControl<QListWidget>(*this)) list->setCurrentRow(row);
}

void CCheckListBox::SetCheck(int row, bool checked)
{
    const QuietTree quiet(GetControl<QListWidget>(*this));
    if (auto* const item = GetRow(*this, row)) item->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
}

bool CCheckListBox::GetCheck(int row) const
{
    const auto* const item = GetRow(*this, row);
    return item && item->checkState() == Qt::Checked;
}

void CCheckListBox::Enable(int row, bool enable)
{
    const QuietTree quiet(GetControl<QListWidget>(*this));
    auto* const item = GetRow(*this, row);
    if (item) item->setFlags(enable ? item->flags() | Qt::ItemIsEnabled : item->flags() & ~Qt::ItemIsEnabled);
}

void CListCtrl::OnCreateControl(const ControlTemplate& item)
{
    auto& list = MakeControl<QTreeWidget>(*this);
    list.setRootIsDecorated(false);
    list.setUniformRowHeights(true);
    // A QTreeWidget starts with a column of its own; here they all come from InsertColumn.
    list.setColumnCount(0);
    list.setHeaderHidden(item.style.noHeader);
    list.setSelectionMode(GetSelectionMode(item.style));
    list.setEditTriggers(item.style.labelEdit ? QAbstractItemView::EditKeyPressed | QAbstractItemView::SelectedClicked
                                              : QAbstractItemView::NoEditTriggers);
    list.setContextMenuPolicy(Qt::CustomContextMenu);
    list.header()->setSectionsClickable(true);
    list.header()->setStretchLastSection(false);
    QObject::connect(&list, &QTreeWidget::currentItemChanged, &list, [this, &list](QTreeWidgetItem* row) {
        NotifyParent(LVN_ITEMCHANGED(list.indexOfTopLevelItem(row)));
    });
    QObject::connect(&list, &QTreeWidget::itemDoubleClicked, &list, [this, &list](QTreeWidgetItem* row, int column) {
        NotifyParent(NM_DBLCLK(list.indexOfTopLevelItem(row), column));
    });
    QObject::connect(&list, &QTreeWidget::customContextMenuRequested, &list, [this, &list](QPoint at) {
        // A click below the last row finds no item and is told as row -1.
        NotifyParent(NM_RCLICK(list.indexOfTopLevelItem(list.itemAt(at)), list.columnAt(at.x())));
    });
    QObject::connect(list.header(), &QHeaderView::sectionClicked, &list, [this](int column) {
        NotifyParent(LVN_COLUMNCLICK(column));
    });
    QObject::connect(&list, &QTreeWidget::itemChanged, &list, [this, &list](QTreeWidgetItem* row, int column) {
        const int place = list.indexOfTopLevelItem(row);
        const bool isChecked = row->checkState(0) == Qt::Checked;
        // kHandle has the tick as last settled. If the box now shows something else, the change
        // was a tick; otherwise a change in column 0 of a list with editable labels is taken for
        // an edit.
        if (GetStyle().checkBoxes && column == 0 && isChecked != row->data(0, kHandle).toBool()) {
            // Writing to the row raises itemChanged again, so the signals rest until its data is
            // up to date.
            const QSignalBlocker quiet(&list);
            row->setData(0, kHandle, isChecked);
            NotifyParent(LVN_CHECKCHANGED(place, isChecked));
        } else if (column == 0 && GetStyle().labelEdit) {
            const CString text = row->text(0).toStdString();
            const QSignalBlocker quiet(&list);
            if (!NotifyParent(LVN_ENDLABELEDIT(place, text))) row->setText(0, row->data(0, kHandle + 1).toString());
            row->setData(0, kHandle + 1, row->text(0));
        }
    });
}

void CListCtrl::InsertColumn(int column, const CString& title, int width, Align align)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    if (!list) return;
    const Qt::Alignment across = align == Align::Left    ? Qt::AlignLeft
                                 : align == Align::Right ? Qt::AlignRight
                                                         : Qt::AlignHCenter;
    // Columns are not pushed aside: one that exists gets a new title, and column 3 in a list of
    // two makes the list four wide.
    if (column >= list->columnCount()) list->setColumnCount(column + 1);
    list->headerItem()->setText(column, ToToolkit(title));
    list->headerItem()->setTextAlignment(column, across | Qt::AlignVCenter);
    list->setColumnWidth(column, width);
}

void CListCtrl::SetColumnWidth(int column, int width)
{
    if (auto* const list = GetControl<QTreeWidget>(*this)) list->setColumnWidth(column, width);
}

int CListCtrl::GetColumnWidth(int column) const
{
    const auto* const list = GetControl<QTreeWidget>(*this);
    return list ? list->columnWidth(column) : 0;
}

void CListCtrl::SetSortMark(int column, bool ascending)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    if (!list) return;
    // A negative column takes the mark away. The mark is only shown; the rows are not sorted by
    // it.
    list->header()->setSortIndicatorShown(column >= 0);
    list->header()->setSortIndicator(column, ascending ? Qt::AscendingOrder : Qt::DescendingOrder);
}

int CListCtrl::InsertItem(int row, const CString& text, std::int64_t data)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    if (!list) return -1;
    const QuietTree quiet(list);
    auto* const item = new QTreeWidgetItem;
    item->setText(0, ToToolkit(text));
    item->setData(0, kData, QVariant::fromValue(data));
    item->setData(0, kHandle + 1, item->text(0));
    // kHandle stays unset for a new row and reads as false, which agrees with the empty box.
    if (GetStyle().checkBoxes) item->setCheckState(0, Qt::Unchecked);
    if (GetStyle().labelEdit) item->setFlags(item->flags() | Qt::ItemIsEditable);
    // The alignment is copied from the header at this moment, so columns must be inserted before
    // rows.
    for (int column = 0; column < list->columnCount(); ++column)
        item->setTextAlignment(column, Qt::Alignment(list->headerItem()->textAlignment(column)));
    // What the user has scrolled to stays in its place while rows come in above it.
    QTreeWidgetItem* const top = list->verticalScrollBar()->value() > 0 ? list->itemAt(0, 0) : nullptr;
    // With row 5 at the top, a row put in at 3 pushes it to 6, and the view then scrolls until the
    // same item is at the top again. If the list is not scrolled down, top is null and no
    // scrolling follows.
    const bool isAbove = top && row <= list->indexOfTopLevelItem(top);
    // A row number beyond the end appends.
    list->insertTopLevelItem(std::min(row, list->topLevelItemCount()), item);
    if (isAbove) list->scrollToItem(top, QAbstractItemView::PositionAtTop);
    return list->indexOfTopLevelItem(item);
}

void CListCtrl::SetItemText(int row, int column, const CString& text)
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
    auto* const item = GetRow(*this, row);
    if (!item) return;
    item->setText(column, ToToolkit(text));
    if (column == 0) item->setData(0, kHandle + 1, item->text(0)); // comes back when a changed label is refused
}

CString CListCtrl::GetItemText(int row, int column) const
{
    const auto* const item = GetRow(*this, row);
    return item ? item->text(column).toStdString() : CString();
}

std::int64_t CListCtrl::GetItemData(int row) const
{
    const auto* const item = GetRow(*this, row);
    return item ? item->data(0, kData).toLongLong() : 0;
}

void CListCtrl::SetItemProgress(int row, int column, int done, int total)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    QTreeWidgetItem* const item = GetRow(*this, row);
    // Without a widget there is no item either, so this test covers list as well.
    if (!item) return;
    auto* bar = qobject_cast<QProgressBar*>(list->itemWidget(item, column));
    // Made at the first call and reused later. Another kind of widget in the cell fails the cast
    // and is replaced.
    if (!bar) list->setItemWidget(item, column, bar = new QProgressBar);
    // A QProgressBar with the range 0 to 0 shows a busy animation, so a total of 0 becomes 1.
    bar->setRange(0, std::max(total, 1));
    bar->setValue(done);
}

void CListCtrl::SetItemButton(int row, int column, const CString& title)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    QTreeWidgetItem* const item = GetRow(*this, row);
    if (!item) return;
    auto* const button = new QToolButton;
    button->setText(ToToolkit(title));
    button->setFocusPolicy(Qt::NoFocus);
    // Keeps the item and not its row number, which may change before the click.
    QObject::connect(button, &QToolButton::clicked, list, [this, list, item] {
        // Made current first, so LVN_ITEMCHANGED, if the row changes, comes before LVN_ITEMBUTTON.
        list->setCurrentItem(item);
        NotifyParent(LVN_ITEMBUTTON(list->indexOfTopLevelItem(item)));
    });
    list->setItemWidget(item, column, button);
}

void CListCtrl::DeleteItem(int row)
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
    delete GetRow(*this, row);
}

void CListCtrl::DeleteAllItems()
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
    if (auto* const list = GetControl<QTreeWidget>(*this)) list->clear();
}

int CListCtrl::GetItemCount() const
{
    const auto* const list = GetControl<QTreeWidget>(*this);
    return list ? list->topLevelItemCount() : 0;
}

int CListCtrl::GetCurSel() const
{
    const auto* const list = GetControl<QTreeWidget>(*this);
    // Without a current item this gives -1 as well.
    return list ? list->indexOfTopLevelItem(list->currentItem()) : -1;
}

void CListCtrl::SetCurSel(int row)
{
    if (auto* const list = GetControl<QTreeWidget>(*this)) list->setCurrentItem(list->topLevelItem(row));
}

std::vector<int> CListCtrl::GetSelItems() const
{
    const auto* const list = GetControl<QTreeWidget>(*this);
    if (!list) return {};
    // With rows 7, 2 and 4 marked, the owner gets 2, 4, 7.
    return ToRows(list->selectedItems(), [list](QTreeWidgetItem* item) { return list->indexOfTopLevelItem(item); });
}

void CListCtrl::SetCheck(int row, bool checked)
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
    auto* const item = GetRow(*this, row);
    if (!item) return;
    item->setCheckState(0, checked ? Qt::Checked : Qt::Unchecked);
    // Keeps the remembered tick equal to the one shown, so that a later change of the row is not
    // taken for a tick by the user.
    item->setData(0, kHandle, checked);
}

bool CListCtrl::GetCheck(int row) const
{
    const auto* const item = GetRow(*this, row);
    return item && item->checkState(0) == Qt::Checked;
}

void CListCtrl::EditLabel(int row)
{
    if (auto* const item = GetRow(*this, row)) GetControl<QTreeWidget>(*this)->editItem(item, 0);
}

void CTreeCtrl::OnCreateControl(const ControlTemplate& item)
{
    auto& tree = MakeControl<QTreeWidget>(*this);
    tree.setHeaderHidden(true);
    tree.setColumnCount(1);
    tree.setUniformRowHeights(true);
    tree.setEditTriggers(item.style.labelEdit ? QAbstractItemView::EditKeyPressed | QAbstractItemView::SelectedClicked
                                              : QAbstractItemView::NoEditTriggers);
    QObject::connect(&tree, &QTreeWidget::currentItemChanged, &tree, [this](QTreeWidgetItem* chosen) {
        // The handle is 0 when no item is current any more.
        NotifyParent(TVN_SELCHANGED(GetHandle(chosen)));
    });
    QObject::connect(&tree, &QTreeWidget::itemExpanded, &tree, [this](QTreeWidgetItem* opened) {
        // Qt sends itemExpanded when the item has already been opened.
        NotifyParent(TVN_ITEMEXPANDING(GetHandle(opened)));
    });
    QObject::connect(&tree, &QTreeWidget::itemDoubleClicked, &tree, [this](QTreeWidgetItem* clicked) {
        NotifyParent(TVN_DBLCLK(GetHandle(clicked)));
    });
    QObject::connect(&tree, &QTreeWidget::itemChanged, &tree, [this, &tree](QTreeWidgetItem* changed) {
        const bool isChecked = changed->checkState(0) == Qt::Checked;
        // Holds until the end of the handler, so neither the writes below nor what the owner
        // changes in this tree while he answers comes back here.
        const QSignalBlocker quiet(&tree);
        if (GetStyle().checkBoxes && isChecked != changed->data(0, kHandle + 2).toBool()) {
            changed->setData(0, kHandle + 2, isChecked);
            NotifyParent(TVN_CHECKCHANGED(GetHandle(changed), isChecked));
            return;
        }
        // Handle and text are taken before the owner is asked, and the item is then looked up
        // anew, because the pointer may be dead by that time.
        const HTREEITEM handle = GetHandle(changed);
        const CString text = changed->text(0).toStdString();
        const bool isAccepted = NotifyParent(TVN_ENDLABELEDIT(handle, text));
        QTreeWidgetItem* const left = GetItem(*this, handle); // the owner may have taken it away
        // If "a" was changed to "b" and refused, "a" comes back from the item's data. The next
        // line then settles whatever the label shows, including a text that the owner has set
        // himself.
        if (left && !isAccepted) left->setText(0, left->data(0, kHandle + 1).toString());
        if (left) left->setData(0, kHandle + 1, left->text(0));
    });
}

HTREEITEM CTreeCtrl::InsertItem(const CString& text, std::int64_t data, HTREEITEM parent)
{
    // One count for all trees of the program, so a handle does not come back after its item is
    // gone. It is raised before use and begins at 1, since 0 means no item.
    static std::int64_t lastHandle = 0;
    auto* const tree = GetControl<QTreeWidget>(*this);
    if (!tree) return {};
    const QuietTree quiet(tree);
    auto* const item = new QTreeWidgetItem;
    item->setText(0, ToToolkit(text));
    item->setData(0, kData, QVariant::fromValue(data));
    item->setData(0, kHandle, QVariant::fromValue(++lastHandle));
    item->setData(0, kHandle + 1, item->text(0));
    if (GetStyle().checkBoxes) {
        item->setFlags(item->flags() | Qt::ItemIsAutoTristate); // what has items below it shows how many are checked
        item->setCheckState(0, Qt::Unchecked);
    }
    if (GetStyle().labelEdit) item->setFlags(item->flags() | Qt::ItemIsEditable);
    // With no parent, or one that is not found, the item goes to the top level.
    if (QTreeWidgetItem* const above = GetItem(*this, parent)) above->addChild(item);
    else tree->addTopLevelItem(item);
    return GetHandle(item);
}

void CTreeCtrl::DeleteItem(HTREEITEM item)
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
    // The items below it are deleted along with it, and their handles then find nothing.
    delete GetItem(*this, item);
}

void CTreeCtrl::DeleteAllItems()
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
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
    // Items of the top level have no parent in Qt, so they give the handle 0, as an unknown item
    // does.
    return GetHandle(found ? found->parent() : nullptr);
}

std::vector<HTREEITEM> CTreeCtrl::GetChildItems(HTREEITEM item) const
{
    const auto* const tree = GetControl<QTreeWidget>(*this);
    // No handle asks for the top level, whose items hang under Qt's invisible root. A handle that
    // is not found gives an empty list and not the top level.
    const QTreeWidgetItem* const parent = item ? GetItem(*this, item) : tree ? tree->invisibleRootItem() : nullptr;
    std::vector<HTREEITEM> children;
    for (int i = 0; parent && i < parent->childCount(); ++i)
        children.push_back(GetHandle(parent->child(i)));
    return children;
}

HTREEITEM CTreeCtrl::GetSelectedItem() const
{
    const auto* const tree = GetControl<QTreeWidget>(*this);
    return GetHandle(tree ? tree->currentItem() : nullptr);
}

void CTreeCtrl::SelectItem(HTREEITEM item)
{
    // Not blocked, so TVN_SELCHANGED follows when the current item changes.
    if (auto* const tree = GetControl<QTreeWidget>(*this)) tree->setCurrentItem(GetItem(*this, item));
}

void CTreeCtrl::Expand(HTREEITEM item, bool expand)
{
    if (QTreeWidgetItem* const found = GetItem(*this, item)) found->setExpanded(expand);
}

void SetTreeImage(CTreeCtrl& tree, HTREEITEM item, const CBitmap& picture, const CBitmap& opened)
{
    const QuietTree quiet(GetControl<QTreeWidget>(tree));
    QTreeWidgetItem* const found = GetItem(tree, item);
    if (!found) return;
    QIcon icon(QPixmap::fromImage(picture.GetPicture()));
    // Qt draws an expanded item with the On state of its icon, so this picture is shown while the
    // item is open and the first one while it is closed.
    icon.addPixmap(QPixmap::fromImage(opened.GetPicture()), QIcon::Normal, QIcon::On);
    found->setIcon(0, icon);
}

void CTreeCtrl::SetHasChildren(HTREEITEM item, bool has)
{
    using Indicator = QTreeWidgetItem::ChildIndicatorPolicy;
    QTreeWidgetItem* const found = GetItem(*this, item);
    // With the indicator the user can open an item that has nothing below it yet. The owner then
    // gets TVN_ITEMEXPANDING and can fill it.
    if (found)
        found->setChildIndicatorPolicy(has ? Indicator::ShowIndicator : Indicator::DontShowIndicatorWhenChildless);
}

void CTreeCtrl::MoveItem(HTREEITEM item, int by)
{
    auto* const tree = GetControl<QTreeWidget>(*this);
    QTreeWidgetItem* const found = GetItem(*this, item);
    // Covers a missing widget too, because then no item is found.
    if (!found) return;
    const QuietTree quiet(tree);
    // Items of the top level are moved within the invisible root, so both cases share the code
    // below.
    QTreeWidgetItem* const parent = found->parent() ? found->parent() : tree->invisibleRootItem();
    // The place is held within the brothers: the second of four, at 1, moved by 5 would be at 6
    // and goes to 3, moved by -3 it goes to 0. This is its final place, since it is taken out
    // before it is put in again.
    const int place = std::clamp(parent->indexOfChild(found) + by, 0, parent->childCount() - 1);
    // An item that leaves the tree loses its open state, so it is noted here and set again once
    // the item is back.
    const bool wasExpanded = found->isExpanded();
    parent->removeChild(found);
    parent->insertChild(place, found);
    found->setExpanded(wasExpanded);
    // Taking the item out may have made another one current. The blocker still holds, so the owner
    // is not told.
    tree->setCurrentItem(found);
}

void CTreeCtrl::SetCheck(HTREEITEM item, bool checked)
{
    const QuietTree quiet(GetControl<QTreeWidget>(*this));
    QTreeWidgetItem* const found = GetItem(*this, item);
    if (!found) return;
    found->setCheckState(0, checked ? Qt::Checked : Qt::Unchecked);
    found->setData(0, kHandle + 2, checked);
}

bool CTreeCtrl::GetCheck(HTREEITEM item) const
{
    const QTreeWidgetItem* const found = GetItem(*this, item);
    // An item that is partly checked, because only some below it are, counts as not checked.
    return found && found->checkState(0) == Qt::Checked;
}

void CTreeCtrl::EditLabel(HTREEITEM item)
{
    if (QTreeWidgetItem* const found = GetItem(*this, item)) GetControl<QTreeWidget>(*this)->editItem(found);
}

void CTabCtrl::OnCreateControl(const ControlTemplate&)
{
    pages_.clear(); // those of its dialog's last window
    QTabBar& tabs = MakeControl<TabBar>(*this);
    tabs.setExpanding(false);
    tabs.setDocumentMode(true);
    QObject::connect(&tabs, &QTabBar::currentChanged, &tabs, [this](int tab) {
        // The page is changed first, so the owner finds the new one on show when he gets the
        // message.
        ShowPage();
        NotifyParent(TCN_SELCHANGE(tab));
    });
}

int CTabCtrl::InsertItem(const CString& title, CWnd* page)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs) return -1;
    // Qt makes the first tab current by itself and would signal it. The owner is not told, and
    // ShowPage is called by hand below.
    const QSignalBlocker quiet(tabs);
    // Entered even when page is null, since the place in pages_ must equal the number of the tab.
    pages_.emplace_back(page);
    const int tab = tabs->addTab(ToToolkit(title));
    // Gives the new page its place, and the others again, as a new tab can change the height of
    // the bar.
    OnSize(GetClientRect().Size());
    ShowPage();
    return tab;
}

void CTabCtrl::DeleteItem(int tab)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs || tab < 0 || tab >= GetItemCount()) return;
    const QSignalBlocker quiet(tabs);
    // Hidden while it is still known: after the erase ShowPage no longer reaches this page, and it
    // would stay in sight.
    if (pages_[static_cast<std::size_t>(tab)]) pages_[static_cast<std::size_t>(tab)]->ShowWindow(false);
    pages_.erase(pages_.begin() + tab);
    tabs->removeTab(tab);
    // Qt may have made another tab current, and the blocked signal did not show its page. Entries
    // and tabs agree again by now.
    ShowPage();
}

void CTabCtrl::SetItemText(int tab, const CString& title)
{
    if (auto* const tabs = GetControl<QTabBar>(*this)) tabs->setTabText(tab, ToToolkit(title));
}

void CTabCtrl::HangDown()
{
    if (auto* const tabs = GetControl<QTabBar>(*this)) tabs->setShape(QTabBar::RoundedSouth);
}

int CTabCtrl::GetCurSel() const
{
    const auto* const tabs = GetControl<QTabBar>(*this);
    return tabs ? tabs->currentIndex() : -1;
}

void CTabCtrl::SetCurSel(int tab)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs) return;
    // A change by the program is not told to the owner, so the page has to be switched here and
    // not by the signal.
    const QSignalBlocker quiet(tabs);
    tabs->setCurrentIndex(tab);
    ShowPage();
}

// The bar takes the upper edge, the pages, which are windows beside or inside this one, the rest.
void CTabCtrl::OnSize(CSize size)
{
    auto* const tabs = GetControl<QTabBar>(*this);
    if (!tabs) return;
    const int height = tabs->sizeHint().height();
    tabs->setGeometry(0, 0, size.cx, height);
    for (const WndPtr<CWnd>& page : pages_) {
        // A tab without a page keeps its entry, which is passed over.
        if (!page) continue;
        // MoveWindow wants the coordinates of the page's parent, which need not be this window, so
        // the corner goes through those of the screen.
        const CPoint corner = page->GetParent()->ScreenToClient(ClientToScreen({0, height}));
        // For a size of 300 by 200, a bar 25 high and a corner at 10, 35 the page gets 10, 35,
        // 310, 210: the full width, and 175 in height.
        page->MoveWindow({corner.x, corner.y, corner.x + size.cx, corner.y + size.cy - height});
    }
}

void CTabCtrl::ShowPage()
{
    for (int i = 0; i < std::ssize(pages_); ++i) {
        // Shows the page of the current tab and hides the others; at -1 they are all hidden.
        if (pages_[i]) pages_[i]->ShowWindow(i == GetCurSel());
    }
}
