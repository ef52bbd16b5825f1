/*
 * Keeps an order form for each kind of deal offered and shows them as tabs in the order of
 * CTradeBar. forms_ owns the forms and tabs_ only shows them, so a tab can go and come back with
 * its form unchanged. FillTabs brings the two in line at creation and at each WM_DEALCHANGED. The
 * parent hears of a new form by WM_FORMCHOSEN, and of its symbol by WM_ORDERWISH when he has
 * chosen the tab himself.
 */
#include "trade/mini/OrderTabs.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/TradeBar.h"

namespace
{
constexpr ControlId<CRarEvarEva> kTabs{1};
}

COrderTabs::COrderTabs()
{
    On(WM_DEALCHANGED, &COrderTabs::FillTabs);
    On(kTabs, TCN_SELCHANGE, &COrderTabs::OnTabChosen);
}

COrderTabs::~COrderTabs() { DestroyWindow(); }

bool COrderTabs::Create(CWnd& parent, std::optional<Lm_DEAL> only, CString place)
{
    // Both are set before the window is created, because OnCreate runs during that and FillTabs
    // reads them.
    only_ = only;
    place_ = std::move(place);
    return DealMgr() && CWnd::Create({.parent = &parent, .style = WS_CHILD | WS_VISIBLE});
}

bool COrderTabs::OnCreate()
{
    if (!tabs_.Create(*this, kTabs.value)) return false;
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    FillTabs();
    return true;
}

void COrderTabs::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

// He may be typing in the form in front: it stays where it is.
void COrderTabs::FillTabs()
{
    std::vector<Lm_DEAL> offered = CTradeBar::GetOffered();
    // The comparison serves as the count, 1 or 0: with OddLot as the only kind, an offer of Stock
    // and Futures becomes OddLot alone, an offer without Stock becomes empty.
    if (only_) offered.assign(std::ranges::count(offered, Lm_DEAL::Stock) > 0, *only_);
    const std::optional<Lm_DEAL> former = GetForm() ? std::optional(GetForm()->GetDealType()) : std::nullopt;
    int place = 0;
    for (const Lm_DEAL deal : offered) {
        std::unique_ptr<CMiniTradeBase>& form = forms_[deal];
        // Made once and then used again, so a refill does not lose what has been typed. If none
        // can be made, the empty slot stays in the map.
        if (!form && (form = CCreateMiniDialog::CreateMiniDlg(tabs_, deal))) form->SetPlace(place_);
        if (!form) continue;
        form->SetOwnerWnd(GetParent()->GetSafeHwnd());
        const int tab = FindTab(deal);
        // Places before this one are settled. From A, C to A, B, C: A stays, B is inserted at 1, C
        // is found at 2.
        if (tab < 0) tabs_.InsertView(place, CTradeBar::GetDealName(deal), form.get(), static_cast<int>(deal));
        else tabs_.MoveItem(tab, place);
        ++place;
    }
    // What is no longer offered has been pushed behind the last place; only its tab goes, not the
    // form.
    while (tabs_.GetItemCount() > place)
        tabs_.DeleteItem(place);
    // The kind is looked up again because its index may have changed. If it is gone, the first tab
    // takes over.
    if (former && !SelectDeal(*former)) tabs_.SetCurSel(0);
}

int COrderTabs::FindTab(Lm_DEAL deal) const
{
    int tab = tabs_.GetItemCount() - 1;
    while (tab >= 0 && GetForm(tab).GetDealType() != deal)
        --tab;
    return tab;
}

void COrderTabs::OnTabChosen(int tab)
{
    const HWND owner = GetParent()->GetSafeHwnd();
    SendMessage(owner, WM_FORMCHOSEN(GetForm(tab).GetDealType()));
    // An empty form sends no wish, so the quotes keep their symbol.
    if (COrder order = GetForm(tab).GetOrder(); !order.ProdID.empty())
        SendMessage(owner, WM_ORDERWISH(OrderWish::ChosenSymbol, std::move(order)));
    SetFocus(); // the form that had the keyboard is gone
}

void COrderTabs::OnSetFocus()
{
    if (CMiniTradeBase* const form = GetForm()) form->GoTo(CMiniTradeBase::Symbol);
}

bool COrderTabs::SelectDeal(Lm_DEAL deal)
{
    const int tab = FindTab(deal);
    if (tab >= 0) tabs_.SetCurSel(tab);
    return tab >= 0;
}

bool COrderTabs::SetOrder(const COrder& order)
{
    for (int tab = 0; tab < tabs_.GetItemCount(); ++tab) {
        // The first form that takes the order gets it, so the order of the tabs decides between
        // several.
        if (!GetForm(tab).Takes(order)) continue;
        tabs_.SetCurSel(tab);
        GetForm(tab).SetOrder(order);
        SendMessage(GetParent()->GetSafeHwnd(), WM_FORMCHOSEN(GetForm(tab).GetDealType()));
        return true;
    }
    return false;
}

bool COrderTabs::TakeOrder(const COrder& order)
{
    if (!SetOrder(order)) return false;
    // Not null, as SetOrder has just selected a tab.
    GetForm()->LeadTo(CMiniTradeBase::Volume);
    return true;
}

CMiniTradeBase* COrderTabs::GetForm() const { return tabs_.GetCurSel() >= 0 ? &GetForm(tabs_.GetCurSel()) : nullptr; }

bool COrderTabs::IsUntouched() const
{
    // Skips the empty slots that FillTabs may leave.
    return std::ranges::all_of(forms_, [](const auto& form) { return !form.second || form.second->IsUntouched(); });
}

CSize COrderTabs::GetLeastSize() const
{
    CSize size{CMiniTradeBase::kColumnWidth, 0};
    // The tallest form counts, not the one in front, so switching tabs needs no new size: 380 and
    // 420 under a header of 24 give 444.
    for (int tab = 0; tab < tabs_.GetItemCount(); ++tab)
        size.cy = std::max(size.cy, GetForm(tab).GetHeight(size.cx));
    return {size.cx, size.cy + tabs_.GetHeaderRect().Height()};
}
