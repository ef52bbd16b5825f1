/*
 * Runs a list with columns on a QTreeWidget whose items all lie on the top level, so a row is the
 * place of a top level item. OnCreateControl sets the widget up by the style and turns its signals
 * into messages for the parent. Ticks and edited labels take a longer way: itemChanged hands them
 * to TellOfChange, which finds out what happened and can undo a label that the owner refuses.
 * Columns must be inserted before rows, because a new row copies the alignment of the header.
 */
#include "ui/Lists.h"

#include "ui/inside/LabelEditor.h"
#include "ui/inside/ListItems.h"

#include <QApplication>
#include <QHeaderView>
#include <QLineEdit>
#include <QProgressBar>
#include <QScrollBar>
#include <QToolButton>
#include <QTreeWidget>

namespace
{
QTreeWidgetItem* GetRow(const CListCtrl& list, int row)
{
    const auto* const view = GetControl<QTreeWidget>(list);
    return view ? view->topLevelItem(row) : nullptr;
}
} // namespace

// The editor stands within the part of the view that scrolls.
bool IsEditingLabel()
{
    // While a label is edited the focus is in a QLineEdit whose parent is the viewport, and the
    // viewport's parent is the view. A line edit elsewhere in a dialog fails the last test.
    const auto* const editor = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    const QWidget* const room = editor ? editor->parentWidget() : nullptr;
    return room && qobject_cast<QAbstractItemView*>(room->parentWidget());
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
    // GetCurSel is asked when the signal comes, so the message names the row that counts at that
    // time, or -1 when none is marked.
    const auto tell = [this] { NotifyParent(LVN_ITEMCHANGED(GetCurSel())); };
    QObject::connect(&list, &QTreeWidget::itemSelectionChanged, &list, tell);
    // Of several marked rows the focus tells which one is meant, and it moves after the marks.
    if (item.style.multiple) QObject::connect(&list, &QTreeWidget::currentItemChanged, &list, tell);
    QObject::connect(&list, &QTreeWidget::itemDoubleClicked, &list, [this, &list](QTreeWidgetItem* row, int column) {
        NotifyParent(NM_DBLCLK(list.indexOfTopLevelItem(row), column));
    });
    QObject::connect(&list, &QTreeWidget::customContextMenuRequested, &list, [this, &list](QPoint at) {
        // A click below the last row finds no item, and the row told is then -1.
        NotifyParent(NM_RCLICK(list.indexOfTopLevelItem(list.itemAt(at)), list.columnAt(at.x())));
    });
    QObject::connect(list.header(), &QHeaderView::sectionClicked, &list, [this](int column) {
        NotifyParent(LVN_COLUMNCLICK(column));
    });
    QObject::connect(&list, &QTreeWidget::itemChanged, &list, [this, &list](QTreeWidgetItem* row, int column) {
        // Tick and label belong to column 0; changes in the others are not told.
        if (column > 0) return;
        // Taken before the owner hears anything, because he may remove the row while he answers.
        const int place = list.indexOfTopLevelItem(row);
        TellOfChange(
            *row,
            GetStyle(),
            [=, this](bool isChecked) { NotifyParent(LVN_CHECKCHANGED(place, isChecked)); },
            [=, this](const CString& text) { return NotifyParent(LVN_ENDLABELEDIT(place, text)); });
    });
}

void CListCtrl::InsertColumn(int column, const CString& title, int width, Align align)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    if (!list) return;
    const Qt::Alignment across = align == Align::Left    ? Qt::AlignLeft
                                 : align == Align::Right ? Qt::AlignRight
                                                         : Qt::AlignHCenter;
    // Nothing is pushed aside: a column that exists gets a new title, and column 3 in a list of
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
    const QuietItems quiet(list);
    auto* const item = new QTreeWidgetItem;
    item->setText(0, ToToolkit(text));
    item->setData(0, kData, QVariant::fromValue(data));
    // The label as last accepted, which TellOfChange puts back after a refusal.
    item->setData(0, kLabel, item->text(0));
    if (GetStyle().checkBoxes) item->setCheckState(0, Qt::Unchecked);
    if (GetStyle().labelEdit) item->setFlags(item->flags() | Qt::ItemIsEditable);
    for (int column = 0; column < list->columnCount(); ++column)
        item->setTextAlignment(column, Qt::Alignment(list->headerItem()->textAlignment(column)));
    // What the user has scrolled to stays in its place while rows come in above it.
    QTreeWidgetItem* const top = list->verticalScrollBar()->value() > 0 ? list->itemAt(0, 0) : nullptr;
    // With row 5 at the top, a row put in at 3 pushes it to 6, and the view then scrolls until
    // that same item is at the top again. In a list that is not scrolled down top is null, and new
    // first rows come into sight.
    const bool isAbove = top && row <= list->indexOfTopLevelItem(top);
    // A row number beyond the end appends.
    list->insertTopLevelItem(std::min(row, list->topLevelItemCount()), item);
    if (isAbove) list->scrollToItem(top, QAbstractItemView::PositionAtTop);
    return list->indexOfTopLevelItem(item);
}

void CListCtrl::SetItemText(int row, int column, const CString& text)
{
    const QuietItems quiet(GetControl<QTreeWidget>(*this));
    auto* const item = GetRow(*this, row);
    if (!item) return;
    item->setText(column, ToToolkit(text));
    if (column == 0) item->setData(0, kLabel, item->text(0)); // comes back when a changed label is refused
}

CString CListCtrl::GetItemText(int row, int column) const
{
    const auto* const item = GetRow(*this, row);
    return item ? item->text(column).toStdString() : CString();
}

void CListCtrl::SetItemProgress(int row, int column, int done, int total)
{
    auto* const list = GetControl<QTreeWidget>(*this);
    QTreeWidgetItem* const item = GetRow(*this, row);
    // Without a widget there is no item either, so this test covers list as well.
    if (!item) return;
    auto* bar = qobject_cast<QProgressBar*>(list->itemWidget(item, column));
    // The bar is made at the first call and reused later; the view owns it.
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
    // Keeps the item and not its row number, since rows may come and go above it before the click.
    QObject::connect(button, &QToolButton::clicked, list, [this, list, item] {
        // Made current first, so the owner hears of a change of row before he hears of the button.
        list->setCurrentItem(item);
        NotifyParent(LVN_ITEMBUTTON(list->indexOfTopLevelItem(item)));
    });
    list->setItemWidget(item, column, button);
}

void CListCtrl::DeleteItem(int row)
{
    const QuietItems quiet(GetControl<QTreeWidget>(*this));
    delete GetRow(*this, row);
}

void CListCtrl::DeleteAllItems()
{
    const QuietItems quiet(GetControl<QTreeWidget>(*this));
    if (auto* const list = GetControl<QTreeWidget>(*this)) list->clear();
}

int CListCtrl::GetItemCount() const
{
    const auto* const list = GetControl<QTreeWidget>(*this);
    return list ? list->topLevelItemCount() : 0;
}

std::vector<int> CListCtrl::GetSelItems() const
{
    const auto* const list = GetControl<QTreeWidget>(*this);
    if (!list) return {};
    std::vector<int> rows;
    for (QTreeWidgetItem* const item : list->selectedItems())
        rows.push_back(list->indexOfTopLevelItem(item));
    // selectedItems promises no order by row, so it is made here.
    std::ranges::sort(rows);
    return rows;
}

void CListCtrl::SetCheck(int row, bool checked) { CheckItem(GetRow(*this, row), checked); }
bool CListCtrl::GetCheck(int row) const { return IsItemChecked(GetRow(*this, row)); }
void CListCtrl::EditLabel(int row) { EditItem(GetRow(*this, row)); }
