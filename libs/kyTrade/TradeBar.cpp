/*
 * Fills the box of deal types from what the active service offers and shows the form for the
 * chosen one. A change of the offer, of the choice or of a setting ends in ShowForm, which makes
 * the forms that are needed, hands them the settings, shows one and tells the parent. The settings
 * are kept in members, so they may come before the window exists: ShowForm returns until then and
 * passes them on afterwards. DealMgr must exist when the bar is created, as the list of types
 * comes from it.
 */
#include "kyTrade/TradeBar.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderForms.h"
#include "ui/DC.h"
#include "ui/Dialog.h"

namespace
{
constexpr CRect kBox{6, 6, 106, 28};
constexpr int kFormLeft = 112;
} // namespace

CTradeBar::CTradeBar()
{
    On(kDeals, CBN_SELCHANGE, &CTradeBar::OnChoice);
    // Closing the list moves the focus into the active form, by way of OnSetFocus.
    On(kDeals, CBN_CLOSEUP, &CTradeBar::SetFocus);
    On(WM_DEALCHANGED, &CTradeBar::FillDeals);
    On(WM_TRADEBARCHANGED, &CTradeBar::ShowForm);
}

CTradeBar::~CTradeBar() { DestroyWindow(); }

void CTradeBar::SetOwnerWnd(HWND owner)
{
    owner_ = owner;
    ShowForm();
}

void CTradeBar::SetSupportTrade(unsigned mask)
{
    mask_ = mask;
    if (GetSafeHwnd()) FillDeals();
}

void CTradeBar::SetMultiOrder(bool collects)
{
    collects_ = collects;
    ShowForm();
}

void CTradeBar::OfferBucket(bool offers)
{
    offersBucket_ = offers;
    ShowForm();
}

void CTradeBar::KeepHeight()
{
    keepsHeight_ = true;
    ShowForm();
}

bool CTradeBar::TradeBarCreate(CWnd& parent)
{
    if (!owner_) owner_ = parent.GetSafeHwnd();
    const int width = parent.GetClientRect().Width();
    if (!DealMgr() || !Create({.parent = &parent, .rect = {0, 0, width, kBox.bottom}, .style = WS_CHILD | WS_VISIBLE}))
        return false;
    // The window starts with the height of the box alone, since the forms that decide GetHeight
    // are made during OnCreate.
    MoveWindow({0, 0, width, GetHeight(width)});
    return true;
}

bool CTradeBar::OnCreate()
{
    if (!deals_.Create(*this, {.kind = ControlKind::DropDownList, .id = kDeals.value, .rect = kBox})) return false;
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    FillDeals();
    return true;
}

void CTradeBar::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

std::vector<Lm_DEAL> CTradeBar::GetOffered(unsigned mask)
{
    if (!DealMgr()) return {};
    mask &= DealMgr()->GetAccountSupportTrade();
    std::vector<Lm_DEAL> deals = DealMgr()->GetTradeBarSeq();
    // A type stays if a bit of its market is in both the caller's mask and the account's.
    std::erase_if(deals, [mask](Lm_DEAL deal) { return !(DealKindToMarketMask(deal) & mask); });
    return deals;
}

CString CTradeBar::GetDealName(Lm_DEAL deal)
{
    switch (deal) {
    case Lm_DEAL::Stock: return text::FormStocks;
    case Lm_DEAL::FuturesM: return text::FormFuturesSpreads;
    case Lm_DEAL::OptionM: return text::FormOptionCombinations;
    case Lm_DEAL::OddLot: return CTradeFormatUtil::GetTradeTypeString(Lm_TT::OddLot);
    default: return CTradeFormatUtil::GetTradeTypeString(GetUsualTradeType(deal));
    }
}

void CTradeBar::FillDeals()
{
    const std::vector<Lm_DEAL> offered = GetOffered(mask_);
    deals_.ResetContent();
    for (const Lm_DEAL deal : offered)
        deals_.AddString(GetDealName(deal), static_cast<int>(deal));
    // The chosen type survives a refill while it is still offered; otherwise the first takes its
    // place, or None when the list is empty.
    if (std::ranges::count(offered, deal_) == 0) deal_ = offered.empty() ? Lm_DEAL::None : offered[0];
    ShowForm();
}

bool CTradeBar::ChangeTrade(Lm_DEAL deal)
{
    if (std::ranges::count(GetOffered(mask_), deal) == 0) return false;
    deal_ = deal;
    ShowForm();
    return true;
}

void CTradeBar::OnChoice() { ChangeTrade(static_cast<Lm_DEAL>(deals_.GetItemData(deals_.GetCurSel()))); }

void CTradeBar::ShowForm()
{
    if (!GetSafeHwnd()) return;
    deals_.SetCurSel(deals_.FindItemData(static_cast<int>(deal_)));
    for (const Lm_DEAL deal : GetOffered(mask_)) {
        // Forms are made on demand and then kept; one that could not be made is tried again at the
        // next ShowForm.
        if (forms_.contains(deal) || !SharesHeight(deal)) continue;
        if (auto form = CCreateMiniDialog::CreateMiniDlg(*this, deal, CMiniTradeBase::Shape::Bar))
            forms_[deal] = std::move(form);
    }
    // Hidden forms get the settings too, so that turning to one needs no catching up.
    for (const auto& [deal, form] : forms_) {
        form->SetOwnerWnd(owner_);
        form->SetMultiOrder(collects_);
        form->OfferBucket(offersBucket_);
        form->ShowWindow(deal == deal_);
    }
    OnSize(GetClientRect().Size());
    SendMessage(GetParent()->GetSafeHwnd(), WM_TRADEBARCHANGED());
}

CMiniTradeBase* CTradeBar::GetActiveTradeDlg() const
{
    return forms_.contains(deal_) ? forms_.at(deal_).get() : nullptr;
}

bool CTradeBar::SetOrder(const COrder& order)
{
    // The type is changed first because GetActiveTradeDlg looks up the form by deal_.
    if (!ChangeTrade(order.DealType) || !GetActiveTradeDlg()) return false;
    GetActiveTradeDlg()->SetOrder(order);
    return true;
}

bool CTradeBar::SharesHeight(Lm_DEAL deal) const
{
    return deal == deal_ || (keepsHeight_ && DealKindToMarketGroup(deal) == DealKindToMarketGroup(deal_));
}

// No form that he turns to again moves what lies beside the bar: he may be about to click there.
int CTradeBar::GetHeight(int width) const
{
    // At least 34: the box ends at 28 and has a margin of 6 below. Hidden forms count as well.
    int height = kBox.bottom + kBox.top;
    for (const auto& [deal, form] : forms_)
        height = std::max(height, form->GetHeight(width - kFormLeft));
    return height;
}

void CTradeBar::OnSize(CSize size)
{
    // In a bar 80 wide the right edge stays at 112, so the form gets width 0 and not a negative
    // one.
    if (CMiniTradeBase* const form = GetActiveTradeDlg())
        form->MoveWindow({kFormLeft, 0, std::max(size.cx, kFormLeft), size.cy});
}

void CTradeBar::OnSetFocus()
{
    if (CMiniTradeBase* const form = GetActiveTradeDlg()) form->GoTo(CMiniTradeBase::Symbol);
}

void CTradeBar::OnPaint() { CPaintDC(*this).FillSolidRect(GetClientRect(), GetColor(ColorIndexVaz::BuySellNullBase)); }

// Tab goes round the form and the box of deal types.
bool CTradeBar::PreTranslateMessage(const Msg& msg)
{
    const auto* const key = msg.Get(WM_KEYDOWN);
    return key && std::get<Key>(*key).code == VK_TAB && IsDialogMessage(*this, msg);
}

bool CKBTradeBar::TakeKey(const Key& pressed)
{
    CMiniTradeBase* const form = GetActiveTradeDlg();
    return isByKeys_ && form && form->TakeSideKey(pressed);
}

bool CKBTradeBar::PreTranslateMessage(const Msg& msg)
{
    const auto* const key = msg.Get(WM_KEYDOWN);
    // A key that chooses a side is used up here; the rest goes on to the base class, which looks
    // for Tab.
    return (key && TakeKey(std::get<Key>(*key))) || CTradeBar::PreTranslateMessage(msg);
}
