/*
 * Couples order forms with a page of quotes in one dialog. The forms report by WM_ORDERWISH and
 * the page by WM_SETSYMBOL, and a symbol crosses to the other side only while isSynced_ is set. An
 * order to be filled in goes to TakeOrder, one to be sent goes on to the trading part of the
 * active main frame. FitWindow makes the window from the widths of the two areas, while Layout
 * does the reverse and divides what room there is. Settings are read once in OnInitDialog, before
 * buttons and sizes depend on them, and written at toggles, hiding and destruction.
 */
#include "trade/mini/MiniTradeDlg.h"

#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "panes/PaneMessages.h"
#include "panes/SymbolCause.h"
#include "program/FrameMgr.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/TradeReports.h"
#include "resources/pictures/TradeReports.h"
#include "resources/texts/TradeReports.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/views/ViewTrade.h"
#include "ui/MessageBox.h"

namespace
{
const RuntimeClass<CMiniTradeDlg> record;
const RuntimeClass<CMiniTradeOddDlg> recordOfOddLots;

constexpr CommandId kPin{16}, kSync{25273}, kForms{25536}, kQuotes{25537}, kLarger{25275}, kSmaller{25276};
constexpr int kLargerImage = 6;
constexpr int kUsualQuotesWidth = 520, kLeastQuotesWidth = 120, kLeastHeight = 420;

// A combination of options has no quote of its own; what they are about has one. A spread of futures has its own where
// the market lists it.
CString GetQuotedSymbol(const COrder& order)
{
    if (order.DealType == Lm_DEAL::OptionM) return CStaticKey(order.ProdID).GetSpotID();
    if (order.DealType != Lm_DEAL::FuturesM) return order.ProdID;
    // The ID of the spread is put together from both legs and looked up; if it is unknown, the
    // first leg stands for the pair.
    const auto [first, second] = COrderUtil::GetLegs(order);
    const CString spread = COrderUtil::MakeFutureMProdID(first.symbol, second.symbol);
    return CStaticKey(spread).IsKnown() ? spread : first.symbol;
}
} // namespace

CMiniTradeDlg::CMiniTradeDlg()
    : CMiniTradeDlg({dialog::MiniTrade::Id, "MINITRADE", "CMiniTradeQuoteWnd", "MiniTrade", {}})
{
}

CMiniTradeDlg::CMiniTradeDlg(const Kind& kind)
    : COwnerDrawCaptionDlg(kind.dialog), kind_(kind),
      settings_(GetWindowSettings(0, GetUserFolderName()).GetKey(kind.section)), quotes_(kind.page, kind.quotes)
{
    using Me = CMiniTradeDlg;
    On(kPin, &Me::TogglePin);
    On(kSync, &Me::ToggleSync);
    On(kForms, &Me::ToggleForms);
    On(kQuotes, &Me::ToggleQuotes);
    // The two numbers must stay neighbours in this order: StepFont gets the place within the
    // range, 0 for larger and 1 for smaller.
    On(CommandRange{kLarger.value, kSmaller.value}, &Me::StepFont);
    On(WM_ORDERWISH, &Me::OnOrderWish);
    On(WM_QUICKORDER, &Me::OnQuickOrder);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_DEALSETTLED, &Me::FollowForm);
    On(WM_STOREMEANWHILE, &Me::StoreMeanwhile);
}

CMiniTradeDlg::~CMiniTradeDlg() { DestroyWindow(); }

CMiniTradeOddDlg::CMiniTradeOddDlg()
    : CMiniTradeDlg({dialog::MiniOddTrade::Id, "MINIODD", "CMiniTradeOddQuoteWnd", "MiniOddTrade", Lm_DEAL::OddLot})
{
}

void CMiniTradeDlg::LoadSettings()
{
    isSynced_ = settings_.GetInt("Sync", 1) != 0;
    showsQuotes_ = settings_.GetInt("Quotes", 1) != 0;
    // Both areas stored as hidden would leave an empty window, so the forms come back: Forms 0 and
    // Quotes 0 are read as forms shown.
    showsForms_ = settings_.GetInt("Forms", 1) != 0 || !showsQuotes_;
    // Nothing stored gives 520, a stored 50 is raised to 120.
    quotesWidth_ = std::max(settings_.GetInt("QuotesWidth", kUsualQuotesWidth), kLeastQuotesWidth);
}

void CMiniTradeDlg::SaveSettings()
{
    settings_.Set("Sync", isSynced_);
    settings_.Set("Quotes", showsQuotes_);
    settings_.Set("Forms", showsForms_);
    settings_.Set("QuotesWidth", quotesWidth_);
}

void CMiniTradeDlg::OnDestroy()
{
    SaveSettings();
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    COwnerDrawCaptionDlg::OnDestroy();
}

bool CMiniTradeDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    LoadSettings();
    AddCaptionButton(kSmaller, {}, text::MiniSmallerFont).SetBitmap(bitmap::MiniTradeButtons, kLargerImage + 1);
    AddCaptionButton(kLarger, {}, text::MiniLargerFont).SetBitmap(bitmap::MiniTradeButtons, kLargerImage);
    // These buttons start blank. ShowButtons chooses picture and hint by the flags, and may run
    // only when the pointers it uses are set.
    formsButton_ = &AddCaptionButton(kForms, {}, {});
    quotesButton_ = &AddCaptionButton(kQuotes, {}, {});
    sync_ = &AddCaptionButton(kSync, {}, {});
    pin_ = &AddCaptionButton(kPin, {}, {});
    SetPinned(*pin_, isPinned_);
    ShowButtons();
    // The quotes come last: OnSize takes their window as the sign that the forms and the notice
    // exist too.
    if (!forms_.Create(*this, kind_.only) || !lineDown_.Create(*this) || !quotes_.Create(*this, 1)) return false;
    // Not null here, since COrderTabs::Create has failed without it. OnDestroy cannot count on
    // that and tests it.
    DealMgr()->AddNotifyWnd(GetSafeHwnd());

    // Forms that need 380 get 420, forms that need 455 get 455.
    FitWindow(std::max(forms_.GetLeastSize().cy, kLeastHeight));
    forms_.SetFocus();
    // False tells the dialog that the focus has been set here and is to stay.
    return false;
}

// --- Places

void CMiniTradeDlg::FitWindow(int height)
{
    // The difference between window and content is the frame, which is kept. With a right edge at
    // 310, a content of 300 and a wanted 820, the new right edge is 310 + 820 - 300 = 830.
    const CRect window = GetWindowRect(), content = GetContentRect();
    const int width = GetFormsWidth() + (showsQuotes_ ? quotesWidth_ : 0);
    MoveWindow(
        {window.left, window.top, window.right + width - content.Width(), window.bottom + height - content.Height()});
    // Needed even if the size comes out the same, as no size message would follow then.
    Layout();
}

void CMiniTradeDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    if (quotes_.GetSafeHwnd()) Layout();
}

void CMiniTradeDlg::Layout()
{
    CRect rest = GetContentRect();
    // Hidden forms have width 0, so the quotes begin at the left edge; without quotes the forms
    // get all. In a window too narrow for both, the forms are cut at its right edge.
    const int edge = showsQuotes_ ? std::min(rest.left + GetFormsWidth(), rest.right) : rest.right;
    forms_.MoveWindow({rest.left, rest.top, edge, rest.bottom});
    forms_.ShowWindow(showsForms_);
    rest.left = edge;
    // Stretching the window widens the quotes: 900 with forms of 300 stores 600. Less than 120 is
    // not remembered, so a window squeezed for a moment does not spoil the width.
    if (showsQuotes_ && rest.Width() >= kLeastQuotesWidth) quotesWidth_ = rest.Width();
    quotes_.MoveWindow(rest);
    quotes_.ShowWindow(showsQuotes_);
    lineDown_.Place(rest);
}

void CMiniTradeDlg::OnShowWindow(bool show)
{
    // The page works only if the window and its area are both visible. Hiding it also makes it
    // save its own changes.
    quotes_.SetShown(show && showsQuotes_);
    if (!show) SaveSettings();
}

bool CMiniTradeDlg::PreTranslateMessage(const Msg& msg)
{
    // The order matters: F5 first, then the keys of the dialog, and only what neither has taken
    // may begin an order.
    return ReloadByKey(*this, msg) || COwnerDrawCaptionDlg::PreTranslateMessage(msg) ||
           BeginOrder(*this, GetFrameMgr()->GetActiveFrame(), msg);
}

void CMiniTradeDlg::ToggleArea(bool& area, bool other)
{
    if (area && !other) return ShowMessage(this, text::MiniLastArea, MB_ICONEXCLAMATION), void();
    // Remembered first, because area may be showsQuotes_ itself.
    const bool hadQuotes = showsQuotes_;
    area = !area;
    // The height stays and the width follows the flags. As quotesWidth_ does not change while the
    // quotes are hidden, 820 shrinks to 300 and grows back to 820.
    FitWindow(GetContentRect().Height());
    if (showsQuotes_ != hadQuotes) quotes_.SetShown(showsQuotes_);
    ShowButtons();
    SaveSettings();
}

// Of all that stands beside the forms.
void CMiniTradeDlg::StepFont(int place)
{
    const CPaneFrame& tabs = *quotes_.GetPlace();
    // Goes through the tabs behind as well, so that they do not differ when he switches.
    for (int tab = 0; tab < tabs.GetTabCount(); ++tab)
        tabs.GetPane(tab)->ExecuteCommand(place == 0 ? cmd::LargerFont : cmd::SmallerFont);
}

// --- Its buttons

void CMiniTradeDlg::ToggleSync()
{
    isSynced_ = !isSynced_;
    // Switching on brings the quotes to the form's symbol at once; after switching off the call
    // does nothing, as it tests the flag.
    FollowForm();
    ShowButtons();
    SaveSettings();
}

// Another user finds there what he has begun himself.
void CMiniTradeDlg::FollowForm()
{
    if (const std::optional<COrder> order = GetCurrentOrder(); isSynced_ && order)
        quotes_.ShowSymbol(GetQuotedSymbol(*order));
}

void CMiniTradeDlg::TogglePin()
{
    isPinned_ = !isPinned_;
    SetPinned(*pin_, isPinned_);
}

void CMiniTradeDlg::ShowButtons()
{
    // Pictures come in pairs, 0 and 1, 2 and 3, 4 and 5, with the odd one for on. The hints name
    // what a click will do, not the present state.
    sync_->SetBitmap(bitmap::MiniTradeButtons, isSynced_ ? 1 : 0);
    sync_->SetToolTip(isSynced_ ? text::MiniUnsync : text::MiniSync);
    quotesButton_->SetBitmap(bitmap::MiniTradeButtons, showsQuotes_ ? 3 : 2);
    quotesButton_->SetToolTip(showsQuotes_ ? text::MiniHideQuotes : text::MiniShowQuotes);
    formsButton_->SetBitmap(bitmap::MiniTradeButtons, showsForms_ ? 5 : 4);
    formsButton_->SetToolTip(showsForms_ ? text::MiniHideForms : text::MiniShowForms);
}

// --- Symbols and orders

bool CMiniTradeDlg::OnOrderWish(OrderWish wish, COrder order)
{
    // May be null. Taking a symbol or filling in a form does not need it, the other wishes fail
    // without it.
    CFrameTrading* const trading = CFrameTrading::Of(*GetFrameMgr()->GetActiveFrame());
    switch (wish) {
    case OrderWish::Send: return trading && trading->SendOrder(order, *this);
    case OrderWish::TakeSymbol:
    case OrderWish::ChosenSymbol:
        if (isSynced_) quotes_.ShowSymbol(GetQuotedSymbol(order));
        return true;
    case OrderWish::FillIn:
    case OrderWish::OrderWindow:
    case OrderWish::OrderDialog: return TakeOrder(std::move(order));
    default: return trading && trading->OnTradeMessage(wish, std::move(order));
    }
}

bool CMiniTradeDlg::OnSetSymbol(const CString& symbol)
{
    const bool follows = isSynced_ && CSymbolChange::GetCause() != SymbolCause::Automatic;
    const std::optional<COrder> order = follows ? CQuoteTradeLink::MakeOrder(symbol) : std::nullopt;
    const std::optional<COrder> current = GetCurrentOrder();
    // A form that has this product already keeps its order as it stands; this also ends the circle
    // in which forms and quotes would answer each other.
    if (!order || (current && COrderUtil::IsSameProduct(*current, *order))) return false;
    return forms_.SetOrder(*order);
}

std::optional<COrder> CMiniTradeDlg::GetCurrentOrder() const
{
    return forms_.GetForm() ? std::optional(forms_.GetForm()->GetOrder()) : std::nullopt;
}

bool CMiniTradeDlg::FillInFront(CWnd& above, const COrder& order)
{
    CFrameTrading* const trading = CFrameTrading::Of(above);
    if (!trading || !trading->DispatchOrderToTradeTarget(order, OrderTarget::OrderWindow)) return false;
    // Searched only after the order has been dispatched. The result is true even if there is no
    // window to pin.
    auto* const window = dynamic_cast<CMiniTradeDlg*>(CTradeWindows::Get().Find(TradeWindow::MiniOrder));
    if (window && window->IsWindowEnabled()) window->Pin(); // else another form has it
    return true;
}

bool CMiniTradeDlg::TakeOrder(COrder order)
{
    if (!forms_.TakeOrder(order)) return false;
    // Done here because COrderTabs::SetOrder tells the parent which form was chosen, but not the
    // symbol.
    if (isSynced_) quotes_.ShowSymbol(GetQuotedSymbol(order));
    return true;
}
