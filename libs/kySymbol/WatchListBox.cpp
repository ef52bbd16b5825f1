/*
 * Fills a combo box with the customer's lists and tells which notifications make its rows
 * outdated.
 */
#include "kySymbol/WatchListBox.h"

#include "kySymbol/ListID.h"
#include "kySymbol/SymbolList.h"
#include "ui/Controls.h"

std::vector<CString> FillWatchListBox(CComboBox& box, const CKYSymbolListMgr& lists, const CString& chosen)
{
    std::vector<CString> ids;
    KYSymbolListInfo list;
    box.ResetContent();
    // Ends at the first index that is refused. Both rows and ids are added in this order, so a
    // row's number is also its index in the result.
    for (int index = 0; lists.GetKYSymbolListInfo(index, list, kListUser); ++index) {
        box.AddString(list.name);
        ids.push_back(list.id);
    }
    const auto found = std::ranges::find_if(ids, [&](const CString& id) { return CompareNoCase(id, chosen) == 0; });
    // -1 leaves no row selected.
    box.SetCurSel(found == ids.end() ? -1 : static_cast<int>(found - ids.begin()));
    return ids;
}

bool IsOfWatchLists(const KYSNotify& notify)
{
    const auto* const status = std::get_if<LoginStatus>(&notify);
    return IsOfSymbolLists(notify) || (status && *status == LoginStatus::Accepted);
}
