/*
 * Fills a combo box with the column sets of the title manager and shows the columns of the chosen
 * one in an edit field. FillTitles rebuilds the box together with the list of IDs beside it, and
 * the two editors come back to it after a change, so one path keeps both in step. GetTitleID turns
 * the selection back into an ID through that list.
 */
#include "quote/TitleChoice.h"

#include "symbols/StockMgr.h"

namespace
{
CKYTitleMgr& GetTitles() { return *GetStockMgr()->GetTitleMgr(); }
} // namespace

CTitleChoice::CTitleChoice(CDialog& dialog, ControlId<CComboBox> titles, ControlId<CEdit> fields)
    : dialog_(dialog), titles_(&dialog, titles), fields_(&dialog, fields)
{
}

void CTitleChoice::FillTitles(const CString& selected)
{
    CString shown = selected;
    if (!GetStockMgr()->HasTitle(shown)) GetStockMgr()->GetDefaultTitleID(shown);
    titles_.ResetContent();
    ids_.clear();
    for (const CKYTitle& title : GetTitles().GetTitles()) {
        const int place = titles_.AddString(title.GetDispName());
        // The IDs follow the order of adding, so the box must not sort its items.
        ids_.push_back(title.GetID());
        if (title.GetID() == shown) titles_.SetCurSel(place);
    }
    ShowFields();
}

CString CTitleChoice::GetTitleID() const
{
    const int chosen = titles_.GetCurSel();
    // Without a selection the index is negative and must not reach ids_.
    return chosen < 0 ? CString() : ids_[chosen];
}

void CTitleChoice::ShowFields()
{
    const auto title = GetTitles().GetTitle(GetTitleID());
    std::vector<CString> columns;
    KYTitleField column;
    // There is no count to go by: the loop ends at the first index that GetTitleField refuses, and
    // at once without a title.
    for (int index = 0; title && title->GetTitleField(index, column); ++index) {
        std::vector<CString> names;
        for (const int field : column.values) {
            // Values of 0 and below name no field: 5, 0, 7 gives two names with one slash between
            // them.
            if (field > 0) names.push_back(GetTitles().GetFieldName(field));
        }
        columns.push_back(Join(names, "/"));
    }
    fields_.SetWindowText(Join(columns, ", "));
}

void CTitleChoice::NewTitle()
{
    // The new set is found by comparison: it is the first whose ID was not in the box before.
    const std::vector<CString> before = ids_;
    const WndPtr<CDialog> dialog(&dialog_);
    // This object is a member of the dialog, so once the pointer is empty no member may be
    // touched.
    if (!GetTitles().DoTitleNewUI(dialog_.GetTopLevel()) || !dialog) return;
    for (const CKYTitle& title : GetTitles().GetTitles())
        if (std::ranges::find(before, title.GetID()) == before.end()) return FillTitles(title.GetID());
}

void CTitleChoice::EditTitle()
{
    const CString id = GetTitleID();
    const WndPtr<CDialog> dialog(&dialog_);
    if (GetTitles().DoTitleEditUI(dialog_.GetTopLevel(), id) && dialog) FillTitles(id);
}
