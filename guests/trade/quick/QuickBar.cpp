/*
 * Runs the bar above a ladder: one order form for each kind of product, made when its page is
 * first shown, with buttons for pages and volumes. A new product or account is told to the parent
 * by QBN_PRODUCT, and SelectPageForDeal puts a product into the form. While the bar fills a form
 * itself, isFilling_ keeps the form's wish from going out as the customer's. The volume field may
 * show a holding in place of his own number, which ownVolume_ keeps meanwhile; TakeOwnVolume puts
 * it back before the form, product or account changes.
 */
#include "trade/quick/QuickBar.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeColor.h"
#include "resources/texts/QuickTrade.h"
#include "trade/ladder/QTModeData.h"
#include "ui/DC.h"

namespace
{
constexpr int kLine = 24;
constexpr int kMargin = 3;
constexpr TextId kPageNames[] = {text::QuickStocks, text::QuickFutures, text::QuickOptions};

// A page number is also the value of its Lm_DEAL and the index of its form, so kPageNames has to
// keep the order of that enum.
Lm_DEAL GetDealOf(int page) { return static_cast<Lm_DEAL>(page); }
bool IsLadderDeal(Lm_DEAL deal)
{
    return deal == Lm_DEAL::Stock || deal == Lm_DEAL::Futures || deal == Lm_DEAL::Option;
}

// A code that an order form would refuse may be one of the ladder's other markets.
class CLadderForm : public CMiniTradeBase
{
public:
    CLadderForm(CQuickBarWnd& bar, Lm_DEAL deal) : CMiniTradeBase(deal, Shape::Ladder), bar_(bar) {}

    bool PreTranslateMessage(const Msg& msg) override
    {
        const auto* const pressed = msg.Get(WM_KEYDOWN);
        // The parent is asked first, so a key that it uses never reaches the form.
        if (pressed && bar_.NotifyParent(QBN_KEY(std::get<Key>(*pressed)))) return true;
        const bool isEntered = pressed && std::get<Key>(*pressed).code == VK_RETURN && GetDlgItem(Symbol)->HasFocus();
        // Once the code has been followed, the base is skipped and false returned: the Enter key
        // is not used up and goes its usual way.
        return !(isEntered && bar_.FollowCode()) && CMiniTradeBase::PreTranslateMessage(msg);
    }

private:
    CQuickBarWnd& bar_;
};
} // namespace

CQuickBarWnd::CQuickBarWnd()
{
    using Me = CQuickBarWnd;
    On(CommandRange{FirstPage, FirstPage + kDeals - 1}, &Me::OnPage);
    On(CommandRange{FirstVolume, FirstVolume + kVolumes - 1}, &Me::ChooseVolume);
    On(CommandId{SidePanel}, [this] { NotifyParent(QBN_TOGGLESIDE()); });
    On(WM_ORDERWISH, &Me::OnOrderWish);
    On(OFN_DONE, &Me::FocusLadder);
    On(OFN_VOLUME, &Me::ForgetOwnVolume);
}

CQuickBarWnd::~CQuickBarWnd() = default;

bool CQuickBarWnd::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CQuickBarWnd::OnCreate()
{
    for (int page = 0; page < kDeals; ++page) {
        pages_[page].Create(*this, FirstPage + page);
        pages_[page].SetWindowText(kPageNames[page]);
    }
    for (int place = 0; place < kVolumes; ++place) {
        volumeButtons_[place].Create(*this, FirstVolume + place);
        volumeButtons_[place].SetXButtonStyle(CKYIconButton::Style::Framed);
    }
    side_.Create(*this, SidePanel);
    side_.SetWindowText(text::QuickSidePanel);
    side_.SetToolTip(text::QuickSidePanelTip);
    // Last, because it checks the page buttons and lays out all the others, which must exist by
    // then.
    ShowPage(Lm_DEAL::Stock);
    return true;
}

// --- Pages

void CQuickBarWnd::ShowPage(Lm_DEAL deal)
{
    // Before deal_ changes, since the number belongs in the form that is still shown.
    TakeOwnVolume();
    if (CMiniTradeBase* const shown = GetForm()) shown->ShowWindow(false);
    deal_ = deal;
    std::unique_ptr<CMiniTradeBase>& form = forms_[static_cast<int>(deal)];
    if (!form) {
        form = std::make_unique<CLadderForm>(*this, deal);
        form->Create(*this);
    }
    for (int page = 0; page < kDeals; ++page)
        pages_[page].SetCheck(GetDealOf(page) == deal);
    form->ShowWindow(true);
    // The new form may have another height, and a form just made has no place yet.
    OnSize(GetClientRect().Size());
}

void CQuickBarWnd::OnPage(int place)
{
    const Lm_DEAL deal = GetDealOf(place);
    if (deal == deal_) return;
    // A code typed but not yet taken moves to the other market if it is known there. Otherwise the
    // page just changes, and the parent learns which product its form holds.
    if (!TakeCodeTo(deal)) {
        ShowPage(deal);
        NotifyParent(QBN_PRODUCT(GetForm()->GetOrder()));
    }
    FocusLadder(); // the form that had the keyboard is gone
}

bool CQuickBarWnd::TakeCodeTo(Lm_DEAL deal)
{
    // A form that already has a product keeps it; only a code that was not recognised is tried
    // elsewhere.
    if (!GetForm()->GetOrder().ProdID.empty()) return false;
    CWnd& typed = *GetForm()->GetDlgItem(CMiniTradeBase::Symbol);
    COrder order;
    if (!order.SetSymbol(COrderUtil::FindSymbol(typed.GetWindowText(), deal))) return false;
    // The field is emptied before the parent is told, so the code does not stay behind on the page
    // that he leaves.
    typed.SetWindowText({});
    NotifyParent(QBN_PRODUCT(order));
    return true;
}

bool CQuickBarWnd::FollowCode()
{
    // The first market that knows the code wins, in the order of the pages.
    for (int page = 0; page < kDeals; ++page) {
        if (!TakeCodeTo(GetDealOf(page))) continue;
        GetForm()->GoTo(CMiniTradeBase::Symbol); // from where his key leads on
        return true;
    }
    return false;
}

void CQuickBarWnd::SelectPageForDeal(Lm_DEAL deal, const CString& symbol)
{
    if (!IsLadderDeal(deal)) return;
    if (deal != deal_) ShowPage(deal);
    COrder order = GetForm()->GetOrder();
    if (order.ProdID == symbol) return;
    isFilling_ = true;
    // His own number has to be back before GetVolume reads the field, or the size of a holding
    // would be carried over to the next product.
    TakeOwnVolume();
    const int volume = GetVolume();
    order.ProdID = order.ProdName = {};
    if (!symbol.empty()) order.SetSymbol(symbol);
    // The unit of the new product goes into the order, and SetVolume below then puts the old
    // number over it.
    order.Vol = order.GetVolUnit();
    GetForm()->SetOrder(order);
    SetVolume(volume); // the number stays, whatever it counts
    isFilling_ = false;
}

bool CQuickBarWnd::OnOrderWish(OrderWish wish, COrder order)
{
    if (wish != OrderWish::TakeSymbol) return false;
    // Reported as handled, but not passed on: the wish comes from the bar's own SetOrder.
    if (isFilling_) return true;
    TakeOwnVolume();
    NotifyParent(QBN_PRODUCT(order));
    return true;
}

std::optional<AccInfo> CQuickBarWnd::GetAccount() const
{
    const CString chosen = GetForm()->GetOrder().DealAcc;
    if (chosen.empty() || !DealMgr()->IsLoggedIn()) return std::nullopt;
    for (AccInfo& account : DealMgr()->GetAccounts(DealKindToMarketGroup(deal_)))
        if (account.tradeID == chosen) return std::move(account);
    return std::nullopt;
}

void CQuickBarWnd::SelectAccount(const COrder& order)
{
    if (GetForm()->GetOrder().DealAcc == order.DealAcc) return;
    // Before GetOrder, so that the copy which goes back into the form is taken with his own number
    // in the field.
    TakeOwnVolume();
    COrder shown = GetForm()->GetOrder();
    std::tie(shown.TSID, shown.DealAcc) = std::tie(order.TSID, order.DealAcc);
    GetForm()->SetOrder(shown);
    NotifyParent(QBN_PRODUCT(shown));
}

// --- Volumes

void CQuickBarWnd::SetVolList(const std::vector<int>& volumes)
{
    volumes_ = volumes;
    for (int place = 0; place < kVolumes; ++place) {
        // Buttons beyond the end of the list are hidden; volumes beyond the last button have none.
        const bool isThere = place < std::ssize(volumes_);
        volumeButtons_[place].SetWindowText(isThere ? std::to_string(volumes_[place]) : CString());
        volumeButtons_[place].ShowWindow(isThere);
    }
}

int CQuickBarWnd::GetVolume() const
{
    const CWnd* const edit = GetForm()->GetDlgItem(CMiniTradeBase::Volume);
    // Without a field the volume is 0, and a negative number counts as 0 too.
    return edit ? std::max(ToInt(edit->GetWindowText()), 0) : 0;
}

void CQuickBarWnd::SetVolume(int volume)
{
    ForgetOwnVolume();
    CWnd* const edit = GetForm()->GetDlgItem(CMiniTradeBase::Volume);
    if (edit) edit->SetWindowText(volume > 0 ? std::to_string(volume) : CString());
}

void CQuickBarWnd::TakeHolding(int closable)
{
    // Read first and stored again last, because SetVolume forgets it. The sign of closable tells
    // the side, the field shows its size.
    const int own = GetOwnVolume();
    SetVolume(std::abs(closable));
    ownVolume_ = own;
    closable_ = closable;
}

// By itself it only falls. A larger number he has not seen when he presses, nor one for the other side; and a fill is
// told before the position that it has closed is gone.
void CQuickBarWnd::FollowHolding(int closable)
{
    // The new number is held between 0 and the one shown. From 5, a report of 8 stays 5, 3 gives 3
    // and -2 gives 0; from -4, a report of -1 gives -1.
    const int left = std::clamp(closable, std::min(closable_, 0), std::max(closable_, 0));
    if (ownVolume_ && left != closable_) TakeHolding(left);
}

void CQuickBarWnd::TakeOwnVolume()
{
    if (ownVolume_) SetVolume(*ownVolume_);
}

void CQuickBarWnd::ChooseVolume(int place)
{
    if (place < 0 || place >= std::ssize(volumes_)) return;
    // Before SetVolume, as following the code can bring up another page, and the number belongs in
    // the form that is shown then.
    FollowCode(); // that he has just typed
    SetVolume(volumes_[place]);
    FocusLadder();
}

// --- What was entered last

void CQuickBarWnd::RestoreLastOrder(const CQTModeData& settings)
{
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(DealKindToMarketGroup(deal_));
    const auto account = std::ranges::find(accounts, settings.lastAccount, &AccInfo::tradeID);
    if (account != accounts.end()) {
        COrder booked;
        booked.SetAccount(DealMgr()->GetActServiceTSID(), *account);
        SelectAccount(booked);
    }
    // The account above is restored even if no volume was saved; the rest goes with the volume.
    if (settings.lastVol <= 0) return;
    COrder order = GetForm()->GetOrder();
    if (static_cast<Lm_TT>(settings.lastTT) != order.TT) return; // 5 shares are not 5 lots
    order.Offset = static_cast<Lm_OFFSET>(settings.lastOffset);
    order.Cond = static_cast<Lm_COND>(settings.lastCond);
    const auto credit = static_cast<Lm_OT>(settings.lastOT);
    order.OT = credit == Lm_OT::SellFirst ? Lm_OT::Cash : credit; // which was for that day
    // The volume is set after the order, which would otherwise put its own into the field.
    isFilling_ = true;
    GetForm()->SetOrder(order);
    SetVolume(settings.lastVol);
    isFilling_ = false;
}

void CQuickBarWnd::TurnToCustomer(const CQTModeData& settings, const CString& symbol)
{
    // The number of the customer before must be dropped first, or TakeOwnVolume would write it
    // back on the way. The forms of hidden pages are emptied too, so nothing of his turns up
    // later.
    ForgetOwnVolume();
    for (const auto& form : forms_)
        if (form) form->SetOrder({.DealType = form->GetDealType()});
    SelectPageForDeal(deal_, symbol);
    RestoreLastOrder(settings);
}

void CQuickBarWnd::SaveLastOrder(CQTModeData& settings) const
{
    const COrder order = GetForm()->GetOrder();
    const CString& account = GetForm()->GetOwnAccount();
    // An account is kept only if it belongs to the kind of product that the settings name, since
    // RestoreLastOrder looks it up among the accounts of the page shown.
    if (!account.empty() && static_cast<int>(deal_) == settings.lastDeal) settings.lastAccount = account;
    // His own number, not that of a holding that happens to be in the field.
    settings.lastVol = GetOwnVolume();
    settings.lastOffset = static_cast<int>(GetForm()->GetOwnOffset());
    settings.lastCond = static_cast<int>(order.Cond);
    settings.lastTT = static_cast<int>(order.TT);
    settings.lastOT = static_cast<int>(order.OT);
}

// --- Its look

int CQuickBarWnd::GetHeight(int width) const
{
    return kLine + 2 * kMargin + GetForm()->GetHeight(width) + GetExtraHeight();
}

void CQuickBarWnd::OnSize(CSize size)
{
    constexpr int kPage = 46;
    CRect place{kMargin, kMargin, kMargin + kPage, kMargin + kLine};
    for (CKYModeIcon& page : pages_)
        page.MoveWindow(std::exchange(place, place.Offset({kPage, 0})));
    const int right = size.cx - kMargin - kPage, left = place.left + kMargin;
    side_.MoveWindow({right, kMargin, right + kPage, kMargin + kLine});
    for (int button = 0; button < kVolumes; ++button) {
        // Multiplied before it is divided, and each button ends where the next begins, so rounding
        // leaves no gaps: 100 pixels for 3 buttons would give edges at 0, 33, 66 and 100.
        const auto edge = [&](int at) { return left + (right - kMargin - left) * at / kVolumes; };
        volumeButtons_[button].MoveWindow({edge(button), kMargin, edge(button + 1), kMargin + kLine});
    }
    // The same sum as in GetHeight: 24 + 2 * 3 = 30 pixels for the buttons, then the extra part,
    // then the form. A change to one needs the other.
    const int top = kLine + 2 * kMargin + GetExtraHeight();
    PlaceExtra({kMargin, kLine + 2 * kMargin, size.cx - kMargin, top});
    GetForm()->MoveWindow({0, top, size.cx, top + GetForm()->GetHeight(size.cx)});
    Invalidate();
}

void CQuickBarWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), ::GetColor(ColorIndexVaz::BuySellNullBase));
}
