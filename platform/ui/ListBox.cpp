/*
 * Runs a list box, with or without check boxes, on a QListWidget that OnCreateControl makes and
 * fills. The other methods look that widget up anew and do nothing, or give an empty value, when
 * there is none. Choices and double clicks travel back to the parent window as LBN_ messages. Rows
 * are known by their place, so a number holds only until rows are added or removed before it.
 */
#include "ui/Lists.h"

#include "ui/inside/ListItems.h"
#include "ui/inside/OwnerDrawing.h"

#include <QListWidget>

namespace
{
QListWidgetItem* GetRow(const CListBox& list, int row)
{
    const auto* const view = GetControl<QListWidget>(list);
    return view ? view->item(row) : nullptr;
}
} // namespace

void CListBox::OnCreateControl(const ControlTemplate& item)
{
    auto& list = MakeControl<QListWidget>(*this);
    list.setSelectionMode(GetSelectionMode(item.style));
    list.setSortingEnabled(item.style.sorted);
    if (item.style.ownerDrawn) OwnerDrawing::Install(*this, list);
    for (const std::string_view text : item.items)
        AddString(CString(text));
    // Connected after the first strings are in. The list is also the context, so the connection
    // ends with the widget.
    QObject::connect(
        &list, &QListWidget::itemSelectionChanged, &list, [this] { NotifyParent(LBN_SELCHANGE(GetCurSel())); });
    QObject::connect(&list, &QListWidget::itemDoubleClicked, &list, [this, &list](QListWidgetItem* clicked) {
        NotifyParent(LBN_DBLCLK(list.row(clicked)));
    });
}

int CListBox::AddString(const CString& text, std::int64_t data)
{
    auto* const list = GetControl<QListWidget>(*this);
    if (!list) return -1;
    const QuietItems quiet(list);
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
    const QuietItems quiet(list);
    auto* const item = new QListWidgetItem(ToToolkit(text));
    item->setData(kData, QVariant::fromValue(data));
    if (GetKind() == ControlKind::CheckListBox) item->setCheckState(Qt::Unchecked);
    list->insertItem(row, item);
}

void CListBox::SetText(int row, const CString& text)
{
    const QuietItems quiet(GetControl<QListWidget>(*this));
    if (auto* const item = GetRow(*this, row)) item->setText(ToToolkit(text));
}

void CListBox::DeleteString(int row)
{
    const QuietItems quiet(GetControl<QListWidget>(*this));
    // Deleting a QListWidgetItem also takes it out of its list. For a row that does not exist this
    // deletes null, which does nothing.
    delete GetRow(*this, row);
}

void CListBox::ResetContent()
{
    const QuietItems quiet(GetControl<QListWidget>(*this));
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

void CCheckListBox::SetCheck(int row, bool checked)
{
    const QuietItems quiet(GetControl<QListWidget>(*this));
    if (auto* const item = GetRow(*this, row)) item->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
}

bool CCheckListBox::GetCheck(int row) const
{
    const auto* const item = GetRow(*this, row);
    return item && item->checkState() == Qt::Checked;
}

void CCheckListBox::Enable(int row, bool enable)
{
    const QuietItems quiet(GetControl<QListWidget>(*this));
    auto* const item = GetRow(*this, row);
    // Only the one flag is changed, the others of the row stay as they were.
    if (item) item->setFlags(enable ? item->flags() | Qt::ItemIsEnabled : item->flags() & ~Qt::ItemIsEnabled);
}
