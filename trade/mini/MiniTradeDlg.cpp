/*
 * Runs the small trading window: order forms on the left, and a page of quotes on the right that
 * can be hidden. While synced, a symbol from the forms goes to the quotes through OnOrderWish, and
 * one from the quotes comes back through OnSetSymbol. Other wishes go to the main frame's trading.
 * The choices for syncing and quotes, and the width of the quotes, are kept in the settings under
 * the kind's section.
 */
#include "trade/mini/MiniTradeDlg.h"

#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "panes/PaneMessages.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/TradeReports.h"
#include "resources/pictures/Strips.h"
#include "resources/pictures/TradeReports.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/TradeReports.h"
#include "trade/frame/FrameTrading.h"
#include "ui/Topmost.h"

namespace
{
const RuntimeClass<CMiniTradeDlg> record;
const RuntimeClass<CMiniTradeOddDlg> recordOfOddLots;

constexpr CommandId kPin{16}, kSync{25273}, kQuotes{25537};
constexpr int kUsualQuotesWidth = 520, kLeastQuotesWidth = 120, kLeastHeight = 420;
} // namespace

CMiniTradeDlg::CMiniTradeDlg() : CMiniTradeDlg({dialog::MiniTrade::Id, "MINITRADE", "MiniTrade", {}}) {}

CMiniTradeDlg::CMiniTradeDlg(const Kind& kind) : COwnerDrawCaptionDlg(kind.dialog), kind_(kind), quotes_(kind.page)
{
    using Me = CMiniTradeDlg;
    On(kPin, &Me::TogglePin);
    On(kSync, &Me::ToggleSync);
    On(kQuotes, &Me::ToggleQuotes);
    On(WM_ORDERWISH, &Me::OnOrderWish);
    On(WM_QUICKORDER, &Me::OnQuickOrder);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
}

// Destroyed here, while the forms and quotes that its handlers use are still alive.
CMiniTradeDlg::~CMiniTradeDlg() { DestroyWindow(); }

CMiniTradeOddDlg::CMiniTradeOddDlg()
    : CMiniTradeDlg({dialog::MiniOddTrade::Id, "MINIODD", "MiniOddTrade", Lm_DEAL::OddLot})
{
}

void CMiniTradeDlg::LoadSettings()
{
    const CSettingsKey settings = GetFrameMgr()->GetActiveFrame()->GetRegConfig().GetKey(kind_.section);
    isSynced_ = settings.GetInt("Sync", 1) != 0;
    showsQuotes_ = settings.GetInt("Quotes", 1) != 0;
    // A smaller stored width is raised to 120, so that the quotes cannot come back too narrow to
    // use.
    quotesWidth_ = std::max(settings.GetInt("QuotesWidth", kUsualQuotesWidth), kLeastQuotesWidth);
}

// At the program's end no main window is left to keep them.
void CMiniTradeDlg::SaveSettings() const
{
    const CMainFrame* const frame = GetFrameMgr() ? GetFrameMgr()->GetActiveFrame() : nullptr;
    if (!frame) return;
    CSettingsKey settings = frame->GetRegConfig().GetKey(kind_.section);
    settings.Set("Sync", isSynced_);
    settings.Set("Quotes", showsQuotes_);
    settings.Set("QuotesWidth", quotesWidth_);
}

bool CMiniTradeDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    // The settings come before the buttons, whose pictures show them, and the buttons before
    // ShowButtons, which uses their pointers unchecked.
    LoadSettings();
    pin_ = &AddCaptionButton(kPin, {}, {});
    sync_ = &AddCaptionButton(kSync, {}, {});
    quotesButton_ = &AddCaptionButton(kQuotes, {}, {});
    ShowButtons();
    if (!forms_.Create(*this, kind_.only) || !quotes_.Create(*this, 1)) return false;

    FitWindow(std::max(forms_.GetLeastSize().cy, kLeastHeight));
    forms_.SetFocus();
    // By the Win32 convention, false says that the focus has been set already.
    return false;
}

// --- Places

void CMiniTradeDlg::FitWindow(int height)
{
    const CRect window = GetWindowRect(), content = GetContentRect();
    const int width = GetFormsWidth() + (showsQuotes_ ? quotesWidth_ : 0);
    // Only the right and bottom edges move, by what the content lacks. With forms of 300 and
    // quotes of 520, a content 500 wide makes the window 320 wider, whatever its borders take.
    MoveWindow(
        {window.left, window.top, window.right + width - content.Width(), window.bottom + height - content.Height()});
    // A move that leaves the size as it was brings no size message, so the layout is done here
    // too.
    Layout();
}

void CMiniTradeDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    // Sizes can arrive before OnInitDialog has created the children.
    if (quotes_.GetSafeHwnd()) Layout();
}

void CMiniTradeDlg::Layout()
{
    CRect rest = GetContentRect();
    const int edge = showsQuotes_ ? std::min(rest.left + GetFormsWidth(), rest.right) : rest.right;
    forms_.MoveWindow({rest.left, rest.top, edge, rest.bottom});
    rest.left = edge;
    // The forms keep their width and the quotes take the rest: in a content of 900 with forms of
    // 300, 600 is remembered. Less than 120 is not, nor is anything while the quotes are hidden,
    // so they return at their former width.
    if (showsQuotes_ && rest.Width() >= kLeastQuotesWidth) quotesWidth_ = rest.Width();
    quotes_.MoveWindow(rest);
    quotes_.ShowWindow(showsQuotes_);
}

void CMiniTradeDlg::OnShowWindow(bool show)
{
    quotes_.SetShown(show && showsQuotes_);
    if (!show) SaveSettings();
}

void CMiniTradeDlg::ToggleQuotes()
{
    showsQuotes_ = !showsQuotes_;
    // The flag has changed by now, so the window grows or shrinks by the quotes' width and keeps
    // its height.
    FitWindow(GetContentRect().Height());
    quotes_.SetShown(showsQuotes_);
    ShowButtons();
    SaveSettings();
}

// --- Its buttons

void CMiniTradeDlg::ToggleSync()
{
    isSynced_ = !isSynced_;
    // Syncing starts with the forms' symbol: the quotes follow at once, not just at the next
    // change.
    if (const std::optional<COrder> order = GetCurrentOrder(); isSynced_ && order) quotes_.ShowSymbol(order->ProdID);
    ShowButtons();
    SaveSettings();
}

void CMiniTradeDlg::TogglePin()
{
    isPinned_ = !isPinned_;
    SetTopmost(*this, isPinned_);
    ShowButtons();
}

void CMiniTradeDlg::ShowButtons()
{
    constexpr int kPinOut = 0, kPinIn = 2;
    // The numbers are places in the picture strips: in the second strip, 0 and 1 belong to
    // syncing, 2 and 3 to the quotes.
    pin_->SetBitmap(bitmap::Pin, isPinned_ ? kPinIn : kPinOut);
    pin_->SetToolTip(isPinned_ ? text::UnpinTradeBook : text::PinTradeBook);
    sync_->SetBitmap(bitmap::MiniTradeButtons, isSynced_ ? 1 : 0);
    sync_->SetToolTip(isSynced_ ? text::MiniUnsync : text::MiniSync);
    quotesButton_->SetBitmap(bitmap::MiniTradeButtons, showsQuotes_ ? 3 : 2);
    quotesButton_->SetToolTip(showsQuotes_ ? text::MiniHideQuotes : text::MiniShowQuotes);
}

// --- Symbols and orders

bool CMiniTradeDlg::OnOrderWish(OrderWish wish, COrder order)
{
    // This may be null; sending and the wishes handled by default then return false, while the
    // others work without it.
    CFrameTrading* const trading = CFrameTrading::Of(*GetFrameMgr()->GetActiveFrame());
    switch (wish) {
    case OrderWish::Send: return trading && trading->SendOrder(order, *this);
    case OrderWish::TakeSymbol:
        if (isSynced_) quotes_.ShowSymbol(order.ProdID);
        return true;
    case OrderWish::FillIn:
    case OrderWish::OrderWindow:
    case OrderWish::OrderDialog: return TakeOrder(std::move(order));
    default: return trading && trading->OnTradeMessage(wish, std::move(order));
    }
}

bool CMiniTradeDlg::OnSetSymbol(const CString& symbol)
{
    const std::optional<COrder> order = isSynced_ ? CQuoteTradeLink::MakeOrder(symbol) : std::nullopt;
    const std::optional<COrder> current = GetCurrentOrder();
    // A symbol that the form already has is refused. This keeps the order being entered, and ends
    // the round in which forms and quotes tell each other of the same symbol. Both product ids
    // must agree, as combinations may share the first.
    if (!order || (current && current->ProdID == order->ProdID && current->ProdID2 == order->ProdID2)) return false;
    return forms_.SetOrder(*order);
}

std::optional<COrder> CMiniTradeDlg::GetCurrentOrder() const
{
    return forms_.GetForm() ? std::optional(forms_.GetForm()->GetOrder()) : std::nullopt;
}

bool CMiniTradeDlg::TakeOrder(COrder order)
{
    // The quotes follow only once the forms have taken the order, so a refused one changes
    // neither.
    if (!forms_.SetOrder(order)) return false;
    if (isSynced_) quotes_.ShowSymbol(order.ProdID);
    forms_.SetFocus();
    return true;
}
