/*
 * Fills a trade window with groups of views, either as the trade screen with a bar of group
 * buttons or as a page that shows one configured set. Both build on CTradeContentWnd, which
 * registers with DealMgr and calls the virtual LoadViews when the login or its rights have
 * changed. The screen finds its groups in layout_, where a group's number is its id less
 * kFirstGroupID, and SwitchGroup is the one way to change them. The last group and the last tab
 * are remembered for the next time.
 */
#include "trade/views/TradeScreen.h"

#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "resources/commands/Trading.h"
#include "trade/frame/FrameTrading.h"
#include "trade/views/GroupViewBarTheme.h"
#include "trade/views/ViewTrade.h"
#include "ui/DC.h"
#include "ui/ReportControl.h"
#include "ui/SystemColors.h"

namespace
{
const RuntimeClass<CVazView> screenRecord;
const RuntimeClass<CTradeViewWnd> pageRecord;

constexpr const char* kLastGroup = "TradeViewInit";
constexpr int kGroupBarHeight = 32;

Lm_DEAL DealForGroup(int group)
{
    using enum Lm_DEAL;
    // Indexed by group number, so the order matters: 7 gives Futures, 8 gives None, and numbers
    // outside 0 to 12 give None as well.
    constexpr Lm_DEAL kDeals[] = {
        Stock, Futures, None, None, Stock, Stock, Stock, Futures, None, Overseas, Overseas, Emerging, Stock};
    return group >= 0 && group < std::ssize(kDeals) ? kDeals[group] : None;
}
} // namespace

CTradeContentWnd::CTradeContentWnd() { On(WM_DEALCHANGED, &CTradeContentWnd::OnDealChanged); }

bool CTradeContentWnd::OnCreate()
{
    return DealMgr() && DealMgr()->AddNotifyWnd(GetSafeHwnd()) && views_.Create(*this);
}

void CTradeContentWnd::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

void CTradeContentWnd::OnDealChanged()
{
    views_.Invalidate();
    if (!DealMgr()->IsLoggedIn()) return;
    const CString layout =
        Format("%s %d %s", DealMgr()->GetActServiceTSID(), DealMgr()->GetAccountSupportTrade(), GetUserDataFolder());
    // The views are rebuilt only if service, tradable kinds or user folder differ. A logout
    // returns above and leaves layout_ alone, so logging in again with the same ones keeps the
    // views.
    if (std::exchange(layout_, layout) == layout) return;
    views_.ClearViews();
    LoadViews();
}

// --- The trade screen

CVazView::CVazView()
{
    On(cmd::ShowTradeView, &CVazView::SelectGroup).When(&CVazView::HasGroup).Checked(&CVazView::IsCurrentGroup);
}

// Destroyed here, while the overrides of this class can still be reached; in the base's destructor
// they no longer could.
CVazView::~CVazView() { DestroyWindow(); }

void CVazView::OnSize(CSize size)
{
    // In a window lower than the bar the views get no height rather than a negative one.
    GetViews().MoveWindow({0, kGroupBarHeight, size.cx, std::max(size.cy, kGroupBarHeight)});
}

void CVazView::OnEraseBkgnd(CDC& dc)
{
    constexpr int kPlain = 2;
    const CRect bar{0, 0, GetClientRect().right, kGroupBarHeight};
    if (layout_.bmpBar == kPlain) dc.FillSolidRect(bar, GetSysColor(COLOR_BTNFACE));
    else CGroupViewBarTheme::FillCommandBarEntry(dc, bar);
}

void CVazView::LoadViews()
{
    constexpr int kGap = 4, kWidth = 104;
    layout_ = CTradeLayout::Read();
    for (const auto& button : std::exchange(buttons_, {}))
        button->DestroyWindow();
    for (const CTradeGroupDoc& group : layout_.groups) {
        // Counted before the new button is added: the first starts at 4, the second at 4 + 108 =
        // 112.
        const int left = kGap + static_cast<int>(buttons_.size()) * (kWidth + kGap);
        buttons_.emplace_back(std::make_unique<CButton>())
            ->Create(*this,
                     {.kind = ControlKind::Button,
                      .id = group.id,
                      .rect = {left, kGap, left + kWidth, kGroupBarHeight - kGap},
                      .text = group.description});
    }
    OnSize(GetClientRect().Size());
    const int first = layout_.initDoc - kFirstGroupID;
    const int last = GetOwnerFrame(*this)->GetRegConfig().GetInt(kLastGroup, first);
    // Tries the group he last used, then the layout's initial one, then the first in the list, as
    // the layout may no longer have the former two.
    if (!SwitchGroup(last) && !SwitchGroup(first) && !layout_.groups.empty())
        SwitchGroup(layout_.groups[0].id - kFirstGroupID);
}

const CTradeGroupDoc* CVazView::FindGroup(int group) const
{
    // The pointer leads into layout_ and is good only until LoadViews reads that anew.
    const auto found = std::ranges::find(layout_.groups, kFirstGroupID + group, &CTradeGroupDoc::id);
    return found != layout_.groups.end() ? &*found : nullptr;
}

bool CVazView::SwitchGroup(int group)
{
    if (!HasGroup(group)) return false;
    // The group already shown is not built again, but the call still succeeds; false means that
    // there is no such group.
    if (!IsCurrentGroup(group)) {
        GetViews().ShowGroup(*FindGroup(group), DealForGroup(group));
        CSettingsKey(GetOwnerFrame(*this)->GetRegConfig()).Set(kLastGroup, group);
    }
    ShowGroupButtons();
    return true;
}

void CVazView::SelectGroup(int group)
{
    if (SwitchGroup(group)) GetViews().SetFocus();
}

bool CVazView::PreTranslateMessage(const Msg& msg)
{
    return BeginOrder(*this, nullptr, msg) || CTradeContentWnd::PreTranslateMessage(msg);
}

void CVazView::ShowGroupButtons()
{
    for (const auto& button : buttons_)
        button->SetCheck(button->GetDlgCtrlID() == GetViews().GetGroupID());
}

// Without a group of their own, emerging stocks and what is traded after the close are listed among the others.
bool CVazView::SwitchToGroupOf(Lm_DEAL deal, Lm_TT type)
{
    constexpr int kAfterHours = 4, kOddLots = 5;
    // The type goes before the deal: OddLotAfterHours tries group 5, whatever the deal is. If the
    // group is missing, stocks are tried.
    const int own = type == Lm_TT::OddLotAfterHours ? kOddLots
                    : type == Lm_TT::FixedPrice     ? kAfterHours
                                                    : DealKindToViewMarket(deal);
    return SwitchGroup(own) || SwitchGroup(DealKindToViewMarket(Lm_DEAL::Stock));
}

bool CVazView::ShowOrder(const COrder& order)
{
    // The result is not used: the base gets the order whichever group is then in front.
    SwitchToGroupOf(order.DealType);
    return CTradeContentWnd::ShowOrder(order);
}

// --- A set of views as a page

void CTradeViewWnd::LoadViews()
{
    const int id = ToInt(GetDocument()->GetLink().GetQuery());
    const CXmlNode sets = CLayoutBuilder::GetTradeViewSetXML(DealMgr()->GetActServiceTSID());
    std::optional<CTradeBarConfig> set = CTradeBarConfig::Find(sets, id);
    // An unknown id, or a set of which no view can be created, leaves the page empty.
    if (!set || std::ranges::none_of(set->group.views, CanCreateTradeView)) return;
    // Made of the child's index and the set's id, as in "2_15", so the same set in two children
    // keeps a tab for each.
    tabKey_ = Format("%d_%d", CChildFrame::Of(*this)->GetChildIndex(), id);
    if (CFrameTrading* const trading = CFrameTrading::Of(*this)) set->group.initView = trading->GetLastTab(tabKey_);
    GetViews().ShowGroup(set->group, set->deal);
}

void CTradeViewWnd::OnDestroy()
{
    CFrameTrading* const trading = CFrameTrading::Of(*this);
    // Must come before the base's OnDestroy, while the tab control can still be asked; LoadViews
    // reads the entry under the same key.
    if (trading && GetViews().GetTabControl())
        trading->GetLastTab(tabKey_) = GetViews().GetTabControl()->GetSelectedView();
    CTradeContentWnd::OnDestroy();
}
