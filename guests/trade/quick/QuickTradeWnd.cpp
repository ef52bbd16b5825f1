#include "trade/quick/QuickTradeWnd.h"

#include "KYLog/KYLog.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "kyUtil/DialogGuard.h"
#include "pages/Editing.h"
#include "program/FrameMgr.h"
#include "resources/texts/QuickTrade.h"
#include "services/KywMgr.h"
#include "ui/ClickAside.h"
#include "ui/DC.h"
#include "ui/FrameDrag.h"
#include "ui/Topmost.h"

namespace
{
// Such as a key of the ladder that he presses beside its rows.
bool IsNoFigure(const CString& typed)
{
    return std::isprint(static_cast<unsigned char>(typed.front())) &&
           std::string_view("0123456789.,").find(typed) == CString::npos;
}
} // namespace

CQuickTradeWnd::CQuickTradeWnd(Parts parts)
    : ladder_(std::move(parts.ladder)), quickBar_(std::move(parts.quickBar)), stockPanel_(std::move(parts.stocks)),
      futuresPanel_(std::move(parts.futures)), settings_(std::move(parts.settings))
{
    using Me = CQuickTradeWnd;
    const ControlId<CQuickBarWnd> bar{kQuickBar};
    On(bar, QBN_PRODUCT, &Me::OnProduct);
    On(bar, QBN_TOGGLESIDE, &Me::ToggleSidePanel);
    On(bar, QBN_FOCUSLADDER, &Me::FocusLadder);
    On(bar, QBN_KEY, &Me::TakeKeyInBox);
    On(CommandId{kSettings}, &Me::EditSettings);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_REFRESHQUERY, &Me::OnRefreshQuery);
    On(WM_SERIESRELOADED, &Me::OnSeriesReloaded);
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_DEALSCHANGED, &Me::UpdateOrders);
    On(WM_ORDERSOVERDUE, &Me::ShowOrderStates);
    On(WM_CANCELSSOON, &Me::OnCancelsSoon);
    On(WM_HOLDINGSREADY, &Me::OnHoldings);
    On(WM_MSGNEWS, &Me::OnMsgNews);
    On(WM_REQUESTDONE, &Me::OnRequestDone);
}

CQuickTradeWnd::~CQuickTradeWnd() = default;

bool CQuickTradeWnd::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CQuickTradeWnd::OnCreate()
{
    if (!quickBar_->Create(*this, kQuickBar) || !ladder_->Create(*this, kLadder) ||
        !stockPanel_->Create(*this, kStockPanel) || !futuresPanel_->Create(*this, kFuturesPanel))
        return false;
    StockMgr()->AddNotifyWnd(GetSafeHwnd());
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    DealMgr()->GetTradeCenter().AddNotifyWnd(GetSafeHwnd());
    DealMgr()->GetServiceCenter().AddNotifyWnd(GetSafeHwnd());
    GetServices()->GetMgrMsg().AddNotifyWnd(GetSafeHwnd());
    ladder_->SetOwner(this);
    stockPanel_->SetHost(this);
    futuresPanel_->SetHost(this);
    return true;
}

void CQuickTradeWnd::OnDestroy()
{
    ladder_->SetOwner(nullptr);
    stockPanel_->SetHost(nullptr);
    futuresPanel_->SetHost(nullptr);
    if (positions_) positions_->Cancel();
    if (!DealMgr() || !StockMgr()) return;
    StockMgr()->DelPoolStockKey(symbol_);
    StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    DealMgr()->GetTradeCenter().RemoveNotifyWnd(GetSafeHwnd());
    DealMgr()->GetServiceCenter().RemoveNotifyWnd(GetSafeHwnd());
}

// --- Settings

void CQuickTradeWnd::Init(const CQTModeData& settings)
{
    *settings_ = settings;
    TakeSettings();
    account_ = quickBar_->GetAccount();
    stockPanel_->ReloadProducts(); // the usual ones are what the account holds
    futuresPanel_->ReloadProducts();
    if (settings_->lastDeal != CQTModeData::kNoDeal) SetSymbol(CString(settings_->lastProdID));
    quickBar_->RestoreLastOrder(*settings_);
    UpdateOrders();
    if (settings_->hotKeys) quickBar_->GetForm()->GoTo(CMiniTradeBase::Symbol); // a code typed at once is no volume
    else FocusLadder();
}

void CQuickTradeWnd::FocusLadder()
{
    if (symbol_.empty()) quickBar_->GetForm()->GoTo(CMiniTradeBase::Symbol);
    else ladder_->FocusGrid();
}

void CQuickTradeWnd::TurnToCustomer(const CQTModeData& settings)
{
    const std::pair product(settings_->lastDeal, settings_->lastProdID);
    *settings_ = settings;
    std::tie(settings_->lastDeal, settings_->lastProdID) = product;
    quickBar_->TurnToCustomer(*settings_, symbol_);
    ladder_->ForgetPrice();
    TakeSettings();
    stockPanel_->ReloadProducts();
    futuresPanel_->ReloadProducts();
}

void CQuickTradeWnd::ResetSettings(const CQTModeData& settings)
{
    settings_->CopyCommonFrom(settings);
    TakeSettings();
}

void CQuickTradeWnd::TakeSettings()
{
    const LOGFONT font{.height = -GetTextHeight(), .weight = settings_->fontStyle ? FW_BOLD : FW_NORMAL};
    quickBar_->SetVolList(settings_->volumes);
    ladder_->ApplyFont(CFont(font));
    stockPanel_->ApplyFont(font);
    futuresPanel_->ApplyFont(font);
    ladder_->ApplySettings();
    ShowPanels();
    OnSize(GetClientRect().Size());
    UpdateOrders();
}

int CQuickTradeWnd::GetTextHeight() const
{
    constexpr int kHeights[] = {20, 15, 12, 11};
    return kHeights[std::clamp<int>(settings_->fontSize, 0, std::size(kHeights) - 1)];
}

int CQuickTradeWnd::GetBestHeight(int width)
{
    return quickBar_->GetHeight(width) + std::max(stockPanel_->GetBestHeight(), futuresPanel_->GetBestHeight());
}

// The tables need some width, however small the ladder's font is.
int CQuickTradeWnd::GetSideWidth(double all) const
{
    constexpr int kLeast = 184;
    return std::max(static_cast<int>(std::lround(all * GetSideRatio())), kLeast);
}

void CQuickTradeWnd::EditSettings()
{
    const WndPtr<CQuickTradeWnd> self(this);
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    const CString customer = DealMgr()->GetTrader();
    settings_->showCom = !Confirms();
    const bool isChanged = RunSettingsDialog();
    if (!self || !GetSafeHwnd()) return;
    OrderWindowLog.Info("OnBtFuncSet()--User %s", isChanged ? "Save" : "Click Cancel");
    if (isChanged) {
        OrderWindowLog.Info("OnBtFuncSet()--User Save the ConfirmCheck Setting : %s",
                            settings_->showCom ? "TRUE" : "FALSE");
        DealMgr()->GetTradeSetting().SetConfirmation(!settings_->showCom, customer, settings_->GetFileName());
        DealMgr()->SaveTradeSetting();
        TakeSettings();
        NotifyParent(QTN_SETTINGSCHANGED());
    }
    if (!dynamic_cast<CEdit*>(GetFocusIn(*GetTopLevel()))) FocusLadder(); // or else he goes on with his number
}

// --- Where things stand

void CQuickTradeWnd::OnSize(CSize size)
{
    if (size.cx <= 0 || size.cy <= 0 || !ladder_->GetSafeHwnd()) return;
    const int top = std::min(quickBar_->GetHeight(size.cx), size.cy);
    const int side = settings_->sideBar ? GetSideWidth(size.cx) : 0;
    quickBar_->MoveWindow({0, 0, size.cx, top});
    ladder_->MoveWindow({0, top, size.cx - side, size.cy});
    for (CQTSidePanel* const panel : {stockPanel_.get(), futuresPanel_.get()})
        panel->MoveWindow({size.cx - side, top, size.cx, size.cy});
}

void CQuickTradeWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetColor(ColorIndexVaz::BuySellNullBase));
}

// Enter in the strip or the price box leads to the ladder, and past the volume unless keys trade there: then he has it
// from them. So does Escape, which takes back a code that he has begun, and only there closes the window.
bool CQuickTradeWnd::PreTranslateMessage(const Msg& msg)
{
    if (const auto* const typed = msg.Get(WM_CHAR)) {
        const CString& text = std::get<CString>(*typed);
        return (IsAtNumber() && IsNoFigure(text)) || BeginProduct(text);
    }
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key key = std::get<Key>(*pressed);
    isOnPad_ = GetPadFigure(key).has_value();
    if (TakeKeyInBox(key)) return true;
    if (!key.isRepeated) GetFrameMgr()->GetNotices().Withdraw(text::LadderKeysOn); // this is the one that was asked for
    CMiniTradeBase& form = *quickBar_->GetForm();
    if (!HoldsFocus(form) && !IsAtNumber()) return false;
    const CWnd& code = *form.GetDlgItem(CMiniTradeBase::Symbol);
    if (key.code != VK_RETURN && key.code != VK_ESCAPE) return false;
    if (key.isRepeated) return true;
    if (key.code == VK_ESCAPE) {
        if (symbol_.empty() && code.GetWindowText().empty()) return OnSpecialKey(key.code);
        quickBar_->SelectPageForDeal(deal_, symbol_);
        FocusLadder();
        return true;
    }
    if (symbol_.empty() || settings_->hotKeys || IsAtNumber()) FocusLadder();
    else form.GoTo(CMiniTradeBase::Volume);
    return true;
}

// Where keys trade, the number pad types whatever Num Lock says, here as over the rows. A key that trades there is none
// for a number or a code that he types: a figure behind it would make 43 lots of 4. It ends what he has typed, and his
// next one trades.
bool CQuickTradeWnd::TakeKeyInBox(Key pressed)
{
    auto* const box = dynamic_cast<CEdit*>(GetFocus());
    if (!box || !settings_->hotKeys || pressed.held.control || pressed.held.alt) return false;
    const std::optional<int> figure = GetPadFigure(pressed);
    const bool isPoint = pressed.isOnPad && pressed.code == VK_DELETE;
    if (figure || isPoint) {
        box->ReplaceSel(isPoint ? "." : std::to_string(*figure));
        return true;
    }
    const bool isFigureOrLetter = pressed.code >= '0' && pressed.code <= 'Z';
    if (isFigureOrLetter || !ladder_->GetTrader().HasKey(pressed.code)) return false;
    CMiniTradeBase& form = *quickBar_->GetForm();
    const bool isAtCode = box == form.GetDlgItem(CMiniTradeBase::Symbol);
    if (isAtCode && !quickBar_->FollowCode() && form.RefuseCode()) return true;
    FocusLadder();
    if (!symbol_.empty()) Tell(text::LadderKeysOn, text::QuickKeyAgain);
    return true;
}

bool CQuickTradeWnd::IsAtNumber() const
{
    return ladder_->GetDlgItem(CQTPriceWnd::kPrice.value)->HasFocus() ||
           quickBar_->GetForm()->GetDlgItem(CMiniTradeBase::Volume)->HasFocus();
}

// What he types over the rows is the next product. Where keys trade, M is one, and begins a code only if a letter
// follows at once.
bool CQuickTradeWnd::BeginProduct(const CString& typed)
{
    if (!BeginsSymbol(typed)) return false;
    CString code = typed;
    if (settings_->hotKeys) {
        constexpr int kPause = 1'000;
        const auto first = static_cast<unsigned char>(typed.front());
        const bool isM = MakeUpper(typed) == "M" && ladder_->GetTrader().HasKey('M');
        const std::int64_t now = GetTickCount();
        const bool followsM = now - std::exchange(typedM_, isM ? now : 0) < kPause;
        if (isM || isOnPad_ || std::ispunct(first)) return false;
        if (followsM && std::isalpha(first)) {
            code = "M" + typed;
            GetFrameMgr()->GetNotices().Withdraw(text::KeyTakesHoldings);
        }
    }
    quickBar_->GetForm()->Type(CMiniTradeBase::Symbol, code);
    return true;
}

// No order has so many: that is a code, and his own number comes back.
bool CQuickTradeWnd::TakeFigures(const CString& typed)
{
    constexpr int kMost = 3;
    if (typed.size() == 1) volumeBefore_ = quickBar_->GetOwnVolume();
    const bool isCode = std::ssize(typed) > kMost;
    quickBar_->SetVolume(isCode ? volumeBefore_ : ToInt(typed));
    if (isCode) quickBar_->GetForm()->Type(CMiniTradeBase::Symbol, typed);
    return !isCode;
}

void CQuickTradeWnd::ShowPanels()
{
    for (CQTSidePanel* const panel : {stockPanel_.get(), futuresPanel_.get()})
        panel->ShowWindow(settings_->sideBar && panel == &GetPanel());
    quickBar_->SetSideShown(settings_->sideBar);
}

// The ladder keeps its width, and the window gives or takes what the panel needs.
void CQuickTradeWnd::ToggleSidePanel()
{
    settings_->sideBar = !settings_->sideBar;
    CWnd& frame = *GetTopLevel();
    CRect rect = frame.GetWindowRect();
    rect.right += settings_->sideBar ? GetSideWidth(rect.Width() / (1 - GetSideRatio())) : -GetSideWidth(rect.Width());
    SetMinimumSize(frame, {}); // until it hears of the change
    frame.MoveWindow(rect);
    ShowPanels();
    OnSize(GetClientRect().Size());
    NotifyParent(QTN_SETTINGSCHANGED());
    FocusLadder();
}

// --- What is traded

// The old symbol stays until the new one has been taken: a ladder never shows prices that do not move.
bool CQuickTradeWnd::SetSymbol(const CString& symbol)
{
    const std::optional<COrder> product = MakeLadderOrder(symbol);
    if (!product) return false;
    if (product->ProdID == symbol_) {
        quickBar_->SelectPageForDeal(deal_, symbol_); // he may have begun another code there
        return true;
    }
    if (!StockMgr()->AddPoolStockKey(product->ProdID)) return false;
    ClearSymbol(product->DealType);
    symbol_ = product->ProdID;
    settings_->lastProdID = symbol_;
    settings_->lastDeal = static_cast<int>(deal_);
    quickBar_->SelectPageForDeal(deal_, symbol_);
    TakeAccount();
    ladder_->SetSymbol(symbol_, deal_);
    GetPanel().SetSymbol(symbol_);
    ShowPanels();
    OnSize(GetClientRect().Size());
    OnAccount();
    return true;
}

void CQuickTradeWnd::ClearSymbol(Lm_DEAL deal)
{
    StockMgr()->DelPoolStockKey(std::exchange(symbol_, {}));
    deal_ = deal;
    orders_ = {};
    ForgetPositions();
    stockPanel_->SetHolding({});
    ladder_->SetSymbol({}, deal);
}

bool CQuickTradeWnd::SetSymbolFromOrder(const COrder& order)
{
    if (!SetSymbol(CString(order.ProdID))) return false;
    if (!order.DealAcc.empty()) quickBar_->SelectAccount(order);
    ladder_->SetPriceEditText(order.Price > 0 ? CTradeFormatUtil::FormatPrice(order.Price) : CString());
    return true;
}

// He has typed another product, or chosen another page or account. While he types there is none.
void CQuickTradeWnd::OnProduct(const COrder& order)
{
    TakeAccount();
    if (!order.ProdID.empty() && order.ProdID != symbol_ && SetSymbol(CString(order.ProdID))) return;
    if (order.ProdID.empty() && order.DealType != deal_) {
        ClearSymbol(order.DealType);
        GetPanel().SetSymbol({});
        ShowPanels();
        OnSize(GetClientRect().Size()); // its form has another height
    }
    OnAccount();
}

// What one account holds never stands for another.
void CQuickTradeWnd::TakeAccount()
{
    const auto getID = [this] { return account_ ? account_->tradeID : CString(); };
    const CString before = getID();
    account_ = quickBar_->GetAccount();
    if (getID() == before) return;
    ForgetPositions();
    for (CQTSidePanel* const panel : {stockPanel_.get(), futuresPanel_.get()})
        panel->FollowAccount();
}

void CQuickTradeWnd::OnAccount()
{
    RequeryPositions();
    UpdateOrders();
    SetHoldings();
}
