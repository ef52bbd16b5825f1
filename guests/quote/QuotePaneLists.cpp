// Which list a quote table shows: the choice in its boxes, that of the page, and a list that changes under it.
#include "quote/QuotePaneWnd.h"

#include "kyTrade/DealMgr.h"
#include "quote/QuoteCompanion.h"
#include "quote/QuoteTitleWnd.h"
#include "symbols/GroupList.h"
#include "symbols/StockMgr.h"

namespace
{
bool IsAmong(const CListID& list, const std::vector<ListGroup>& groups)
{
    return std::ranges::any_of(groups, [&](const ListGroup& group) { return group.Holds(list); });
}
} // namespace

void CQuotePaneWnd::HandleLists()
{
    On(CQuoteTitleWnd::kId, QTN_LISTCHOSEN, &CQuotePaneWnd::OnListChosen);
    On(WM_SETSYMBOLLIST, &CQuotePaneWnd::OnListChanged);
}

CKYSymbolListMgr& CQuotePaneWnd::GetLists() { return *GetStockMgr()->GetSymbolListMgr(); }

// --- The boxes

void CQuotePaneWnd::KeepListAmongGroups()
{
    const std::vector<ListGroup> groups = GetSettings().GetGroups();
    if (companion_ || IsAmong(*GetSettings().GetListID(), groups)) return;
    const std::vector<ListChoice> offered = GetGroupChoices(GetLists(), groups);
    if (offered.empty()) return;
    GetSettings().SetListID(offered.front().list);
    ForgetPlaceInList();
}

void CQuotePaneWnd::FillListCombos()
{
    const CQuoteModeData& settings = GetSettings();
    CQuoteTitleWnd::Content content{.current = *settings.GetListID(),
                                    .groups = GetGroupChoices(GetLists(), settings.GetGroups()),
                                    .mayChooseGroup = !settings.IsSymbolLocked() && !settings.lockGroup,
                                    .mayChooseList = !settings.IsSymbolLocked(),
                                    .mayEditList = list_->IsEditable()};
    if (content.current.GetType() == kListDefault) GetStockMgr()->SetDefaultListID(content.current);
    content.lists = GetListChoices(GetLists(), ListGroup::Of(content.current));
    if (const auto* const special = dynamic_cast<CSpecialList*>(list_.get()))
        content.caption = special->GetSpecialName();
    else if (content.lists.empty()) content.caption = list_->GetName();
    titleWnd_->Show(std::move(content));
}

// The view of an account's stocks opens with the customer's list that he looks at.
void CQuotePaneWnd::TellTrading() const
{
    const CListID& list = *GetSettings().GetListID();
    CString name;
    if (list.GetType() == kListUser && DealMgr() && GetLists().GetKYSymbolListName(list.GetID(), name, kListUser))
        DealMgr()->SetWatchGroupName(name);
}

// He has come to this table from another one.
void CQuotePaneWnd::OnSetFocus()
{
    if (IsReady()) TellTrading();
}

void CQuotePaneWnd::OnListChosen(const CListID& list)
{
    SetFocus();
    if (list == *GetSettings().GetListID()) return;
    SwitchList(list);
    AnnounceList();
}

// The others must have the list before they can find the symbol in it.
void CQuotePaneWnd::AnnounceList()
{
    const WndPtr<CQuotePaneWnd> self(this);
    if (IsActivePane()) SendMessage(GetPageView()->GetSafeHwnd(), WM_SETSYMBOLLIST(*GetSettings().GetListID()));
    else LinkSymbolList();
    if (self && IsReady()) PublishCursor();
    if (self && IsReady()) SyncActiveFrame();
}

// --- Another list

// Groups that the table is held to do not hold it back from a list of single symbols.
bool CQuotePaneWnd::OnListChanged(const CListID& list)
{
    const CQuoteModeData& settings = GetSettings();
    if (settings.IsSymbolLocked()) return false;
    if (companion_) {
        if (list != *settings.GetListID()) companion_->OnListOffered(list);
        return true;
    }
    const std::vector<ListGroup> groups = settings.GetGroups();
    if (!IsAmong(list, groups) && !GetGroupChoices(GetLists(), groups).empty()) return false;

    const CListID& current = *settings.GetListID();
    const bool isHeld = settings.lockGroup && list.GetType() != kListSymbols && !list.IsEqualGroup(current);
    if (isHeld) return false;
    if (list == current) return true;
    SwitchList(list);
    PublishCursor();
    return true;
}

void CQuotePaneWnd::ShowList(const CListID& list)
{
    if (list == *GetSettings().GetListID()) return;
    SwitchList(list);
    PublishCursor();
}

void CQuotePaneWnd::SwitchList(const CListID& list)
{
    GetSettings().SetListID(list);
    ForgetPlaceInList();
    SetPageModified(PageChange::View);
    if (!IsReady()) return;
    Reload();
    RefreshFrameTitles();
}

void CQuotePaneWnd::ForgetPlaceInList()
{
    GetSettings().screenStart = 0;
    GetSettings().ClearSymbol();
    sortJob_.Abort();
    ClearSort();
}

// --- The same list, as it is now. While its symbols are the same, the rows stay as they are.

void CQuotePaneWnd::FollowList()
{
    if (!IsShown()) return;
    KeepListAmongGroups();
    const bool isOther = *GetSettings().GetListID() != list_->GetListID();
    if (isOther || !list_->IsUpToDate()) OpenStockList();

    if (isOther || !RowsMatchList()) {
        if (HasSymbols()) ForgetSortOrder();
        RebuildRows();
    } else if (isSortDue_) {
        Resort();
    }
    FollowRows();
}
