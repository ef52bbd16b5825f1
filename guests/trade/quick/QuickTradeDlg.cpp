/*
 * Frames a quick-trade window: it opens, places, titles, stores and closes it, while the window
 * inside does the trading. An opening passes the risk warning first, then loads the customer's
 * settings for its slot, sizes the frame and puts it in its old place. From then on changes are
 * written back through Store, which needs a valid slot and the file the settings came from.
 * CLadderRisk watches who trades and asks again for ladders that stay open. The version with touch
 * orders also leads to products whose orders are armed and tells him which ones no ladder shows
 * any more.
 */
#include "trade/quick/QuickTradeDlg.h"

#include "KYLog/KYLog.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kyTrade/TraderDialog.h"
#include "kyUI/HtmlMessage.h"
#include "program/FrameMgr.h"
#include "program/ProgramPart.h"
#include "program/TradingWnd.h"
#include "resources/dialogs/QuickTrade.h"
#include "resources/pictures/QuickTrade.h"
#include "resources/texts/Controls.h"
#include "resources/texts/QuickTrade.h"
#include "trade/book/TradeWindows.h"
#include "trade/quick/QuickTradeWnd4.h"
#include "trade/quick/QuickTradeWnd5.h"
#include "trade/touch/TaskMgr.h"
#include "ui/FrameDrag.h"
#include "ui/MessageBox.h"
#include "ui/Popup.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/Timer.h"

namespace
{
const RuntimeClass<CQuickTradeDlg5> record5;
const RuntimeClass<CQuickTradeDlg3> record3;

constexpr ControlId<CQuickTradeWnd> kWindow{6631};
constexpr CommandId kPin{16}, kHelp{32}, kSettings{48};

// Goes through the slots in order and leaves out hidden windows, so a ladder that is hidden while
// the risk is being asked does not count as open.
std::vector<CQuickTradeDlg*> ListOpen(TradeWindow kind)
{
    std::vector<CQuickTradeDlg*> open;
    for (int slot = 0; slot < CQTModeData::kBars; ++slot) {
        auto* const ladder = dynamic_cast<CQuickTradeDlg*>(CTradeWindows::Get().Find(kind, slot));
        if (ladder && ladder->IsWindowVisible()) open.push_back(ladder);
    }
    return open;
}

// Looks only among ladders with touch orders. If two show the same product, the one in the lower
// slot is found.
CQuickTradeDlg* FindShowing(const LadderProduct& product)
{
    const std::vector<CQuickTradeDlg*> open = ListOpen(TradeWindow::QuickTrade5);
    const auto found = std::ranges::find(open, product, [](auto* ladder) { return ladder->GetWindow().GetProduct(); });
    return found == open.end() ? nullptr : *found;
}

// Who has accepted the risk, until nobody trades any more. A ladder that was open when another customer took over stays
// if he accepts it too.
class CLadderRisk : public CProgramPart
{
public:
    explicit CLadderRisk(CFrameMgr&) { On(WM_DEALSETTLED, &CLadderRisk::FollowTrader); }
    void OnProgramStart() override { DealMgr()->AddNotifyWnd(GetFrameMgr()->GetSafeHwnd()); }
    bool Accepts();

private:
    void FollowTrader();
    void AskForOpen();

    std::set<CString> accepted_;
    CTimer asking_{this, &CLadderRisk::AskForOpen}; // once all others know who trades
};
const ProgramPart<CLadderRisk> risk;

// Asks each trader once and remembers only a yes, so a refusal is asked again at the next opening.
// Other messages run while the warning is up: if A answers after B has taken over, the names
// differ and the answer counts for nobody.
bool CLadderRisk::Accepts()
{
    const CString trader = DealMgr()->DescribeTrader();
    if (accepted_.contains(trader)) return true;
    const HtmlTextMessage message = DealMgr()->GetHtmlTextMessage("QuickTradeMsg");
    const CString html = message.IsEmpty() ? CString(text::QuickTradeRisk) : message.html;
    CTraderDialog<CHtmlMsgDlg> warning(GetFrameMgr()->GetActiveFrame(),
                                       {.html = html, .address = message.url, .size = message.size});
    const bool accepts =
        warning.DoModal() == DialogResult::Ok && DealMgr()->IsLoggedIn() && DealMgr()->DescribeTrader() == trader;
    OrderWindowLog.Info("CQuickTradeDlg3::ShowMsg()--User %s The Risk Warning", accepts ? "Accept" : "unAccept");
    if (accepts) accepted_.insert(trader);
    return accepts;
}

void CLadderRisk::FollowTrader()
{
    // The timer puts the question off until the current message is done. A logout forgets all
    // acceptances, so even the same trader is asked again after his next login.
    if (DealMgr()->IsLoggedIn()) asking_.StartOnce(0);
    else accepted_.clear();
}

// They are out of sight meanwhile, as before each opening. Whoever has taken over before he answers is asked anew.
void CLadderRisk::AskForOpen()
{
    if (!DealMgr() || !DealMgr()->IsLoggedIn() || accepted_.contains(DealMgr()->DescribeTrader())) return;
    // Ladders can be destroyed while the warning is up, so they are held by pointers that are
    // tested again before use.
    std::vector<WndPtr<CQuickTradeDlg>> open;
    for (const TradeWindow kind : {TradeWindow::QuickTrade4, TradeWindow::QuickTrade5})
        std::ranges::copy(ListOpen(kind), std::back_inserter(open));
    for (const auto& ladder : open)
        ladder->ShowWindow(false);
    const CString asked = DealMgr()->DescribeTrader();
    // With no ladder open nobody is asked; the warning then waits for the next opening.
    const bool accepts = !open.empty() && Accepts();
    // Another trader than the one who was asked: the ladders are shown again for him and the timer
    // starts a new round, instead of closing them on the former one's answer.
    const bool isForNext = DealMgr() && DealMgr()->IsLoggedIn() && DealMgr()->DescribeTrader() != asked;
    for (const auto& ladder : open) {
        if (ladder && (accepts || isForNext)) ladder->ShowWindow(true);
        else if (ladder && ladder->IsWindowEnabled()) SendMessage(ladder->GetSafeHwnd(), WM_CLOSE());
    }
    if (isForNext) asking_.StartOnce(0);
}

// Touch orders that no window shows any more, after one of them has left their product or was closed; with the last
// one, all of them. Empty: there are none.
CString DescribeLeftArmed(const LadderProduct& left)
{
    const bool isLast = ListOpen(TradeWindow::QuickTrade5).empty();
    // A ladder without an account or symbol has left nothing behind, so it counts as shown. The
    // caller must have changed, hidden or destroyed its ladder before, or that ladder would still
    // be found here.
    const bool isShown = left.account.empty() || left.symbol.empty() || FindShowing(left);
    if (isShown && !isLast) return {};
    // An empty product lists the tasks of all accounts and symbols.
    const auto& [account, symbol] = isLast ? LadderProduct() : left;
    const std::vector<TouchTask> armed = CTaskMgr::Get().ListTasks(account, symbol);
    if (armed.empty()) return {};
    return isLast ? CString(text::TouchGoesOn) : Format(text::TouchUnseen, armed[0].order.FormatSymbolString());
}
} // namespace

CQuickTradeDlg::CQuickTradeDlg(DialogId id, std::unique_ptr<CQuickTradeWnd> window, CQuickSettings& store,
                               const char* helpKey)
    : COwnerDrawCaptionDlg(id), store_(store), helpKey_(helpKey), window_(std::move(window))
{
    using Me = CQuickTradeDlg;
    On(WM_OPENINGTRADEWINDOW, &Me::OnOpening);
    On(WM_ORDERWISH, &Me::OnOrder);
    On(WM_BARSSETTINGS, &Me::OnSharedSettings);
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_STOREMEANWHILE, &Me::StoreMeanwhile);
    On(kWindow, QTN_SETTINGSCHANGED, &Me::OnSettingsChanged);
    On(kWindow, QTN_COLUMNSCHANGED, &Me::AdjustSize);
    On(kWindow, QTN_LOCKED, &Me::ShowTitle);
    On(kPin, &Me::TogglePin);
    On(kHelp, &Me::ShowHelp);
    On(kSettings, [this] { window_->EditSettings(); });
}

// The window has to go while this class is still whole: OnDestroy stores through window_ and
// store_, and from the base destructor its override here would no longer be called.
CQuickTradeDlg::~CQuickTradeDlg() { DestroyWindow(); }

bool CQuickTradeDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    CPopup::KeepClearOf(*this);
    window_->Create(*this, kWindow.value);
    pin_ = &AddCaptionStop(kPin, {}, {});
    AddCaptionStop(kHelp, CBitmap(bitmap::QuickHelp), text::QuickTradeHelpTip);
    AddCaptionStop(kSettings, CBitmap(bitmap::QuickSettings), text::QuickTradeSettingsTip);
    // False tells the dialog that it need not set the focus to its first control.
    return false;
}

void CQuickTradeDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    // Sizes can arrive before OnInitDialog has created the inner window.
    if (window_->GetSafeHwnd()) window_->MoveWindow(GetContentRect());
}

void CQuickTradeDlg::OnActivate(bool isActive)
{
    COwnerDrawCaptionDlg::OnActivate(isActive);
    if (isActive) window_->GetLadder().GetGrid().OnWindowActivated();
}

// The ladder has uses of its own for the keys that lead through a dialog, but for Tab.
bool CQuickTradeDlg::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const bool isTab = pressed && std::get<Key>(*pressed).code == VK_TAB;
    // While the grid has the focus, the dialog sees only Tab; Enter, Escape and the arrows stay
    // with the ladder.
    return (isTab || !window_->GetLadder().GetGrid().HasFocus()) && COwnerDrawCaptionDlg::PreTranslateMessage(msg);
}

// --- Its beginning and its end

bool CQuickTradeDlg::OnOpening(int slot)
{
    // The warning runs a message loop in which this dialog may be closed, so both the object and
    // its handle are tested afterwards. A refusal returns before slot_ is set, and Store then has
    // nothing to write.
    const WndPtr<CQuickTradeDlg> self(this);
    if (!DealMgr()->IsLoggedIn() || !GetFrameMgr()->FindPart<CLadderRisk>()->Accepts() || !self || !GetSafeHwnd())
        return true;
    slot_ = slot;
    store_.Load();
    // Remembers whose file was loaded; Store compares it before each write.
    file_ = store_.GetFile();
    store_.AddNotifyWnd(GetSafeHwnd());
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    const CQTModeData& settings = store_.Get(slot);
    // Must come before AdjustSize and ShowTitle, which read the settings from the window.
    window_->Init(settings);
    AdjustSize();
    const CRect place{settings.xpt, settings.ypt, settings.xpt + settings.cx, settings.ypt + settings.cy};
    const CRect screen = MonitorFromRect(place).workArea;
    // The stored place is used only if it has a size and touches the work area of its monitor. A
    // slot without a size, or one from a screen that is gone, is placed over the frame.
    if (!place.IsEmpty() && !Intersect(place, screen).IsEmpty()) MoveWindow(MoveOntoScreen(place));
    else PlaceOverFrame();
    ShowTitle();
    Store(true);
    return false;
}

// Each window of a first opening a little beside the last one.
void CQuickTradeDlg::PlaceOverFrame()
{
    constexpr int kStep = 24;
    const CWnd* const frame = GetFrameMgr()->GetActiveFrame();
    if (!frame) return;
    // Moves centre onto centre and then by slot: slot 0 stands in the middle, slot 2 lies 48
    // further right and down.
    const CPoint way = frame->GetWindowRect().CenterPoint() - GetWindowRect().CenterPoint();
    MoveWindow(MoveOntoScreen(GetWindowRect().Offset({way.x + slot_ * kStep, way.y + slot_ * kStep})));
}

void CQuickTradeDlg::OnCancel()
{
    Store(false);
    // Without a slot, the Store(true) in OnDestroy does nothing. Otherwise it would mark as shown
    // again what he has just closed.
    slot_ = -1;
    DestroyWindow();
}

// What is open at the program's end is stored as well.
void CQuickTradeDlg::OnDestroy()
{
    store_.RemoveNotifyWnd(GetSafeHwnd());
    // At the program's end the deal manager may be gone before its windows are.
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    Store(true);
    slot_ = -1;
    COwnerDrawCaptionDlg::OnDestroy();
}

void CQuickTradeDlg::Store(bool isShown)
{
    // Nothing is written before the opening or after the end, nor when the store has moved on to
    // another customer's file, where these settings do not belong.
    if (slot_ < 0 || file_ != store_.GetFile()) return;
    window_->SaveLastOrder();
    CQTModeData& settings = window_->GetSettings();
    settings.index = slot_;
    settings.show = isShown;
    // The normal place, so that a minimized or maximized window comes back in its ordinary size.
    const CRect place = GetWindowPlacement().normal;
    settings.xpt = place.left;
    settings.ypt = place.top;
    settings.cx = place.Width();
    settings.cy = place.Height();
    // Compared as XML, so that calls without a change do not touch the store.
    if (settings.ToXml() != store_.Get(slot_).ToXml()) store_.Set(settings, GetSafeHwnd());
}

// --- Settings

// Who trades next finds his own, and the former one those that he has left.
void CQuickTradeDlg::OnDealChanged()
{
    if (slot_ < 0) return;
    // At a logout the settings are stored at once, while the file may still be that of the
    // customer who leaves.
    if (!DealMgr()->IsLoggedIn()) return Store(true);
    store_.Load();
    // Puts the new file in file_ and compares the old one. If the same customer is back, his
    // ladder stays as it is.
    if (std::exchange(file_, store_.GetFile()) == store_.GetFile()) return;
    // AdjustSize may resize the window for the next customer's font, so its rectangle is put back:
    // it stays where it stands, whatever place his settings name.
    const CRect place = GetWindowRect();
    window_->TurnToCustomer(store_.Get(slot_));
    AdjustSize();
    MoveWindow(place);
    ShowTitle();
}

void CQuickTradeDlg::OnSettingsChanged()
{
    AdjustSize();
    ShowTitle();
    Store(true);
}

void CQuickTradeDlg::OnSharedSettings(const CQTModeData& settings)
{
    window_->ResetSettings(settings);
    ShowTitle();
}

// Only another font or other columns change it; his own size stays otherwise. He may leave nothing below the form, but
// the columns stay readable.
void CQuickTradeDlg::AdjustSize()
{
    const CQTModeData& settings = window_->GetSettings();
    // The ladder takes the share 1 - ratio of the whole width. A ladder of 300 at a ratio of 0.25
    // makes a whole of 400, for which the side panel's width is asked and added to the 300. The
    // ratio must stay below 1.
    const auto withSide = [&](int ladder) {
        return settings.sideBar ? ladder + window_->GetSideWidth(ladder / (1 - window_->GetSideRatio())) : ladder;
    };
    const int least = window_->GetLadder().GetGrid().GetBestWidth(window_->GetTextHeight());
    // What caption and borders add to the content's height.
    const int frame = GetWindowRect().Height() - GetContentRect().Height();
    SetMinimumSize(*this, {withSide(least), window_->GetQuickBar().GetHeight(withSide(least)) + frame});

    const CString look = Format("%d %d %d", settings.fontSize, settings.mitEnable, settings.rBtnDel);
    // look_ is empty at first, so the first call always gives the basic size; OnOpening moves the
    // window to its stored place only after that. Later calls with the same font and columns end
    // here, with just the minimum renewed.
    if (std::exchange(look_, look) == look) return;
    // The size tables have four entries, so a stored font outside 0 to 3 is brought to the nearest
    // one.
    const CSize base = GetBaseSize(std::clamp(settings.fontSize, 0, 3));
    const int width = withSide(std::max(base.cx, least));
    const int height = settings.sideBar ? std::max(base.cy, window_->GetBestHeight(width) + frame) : base.cy;
    const CPoint corner = GetWindowRect().TopLeft();
    MoveWindow(MoveOntoScreen({corner.x, corner.y, corner.x + width, corner.y + height}));
}

void CQuickTradeDlg::ShowTitle()
{
    const CQTModeData& settings = window_->GetSettings();
    // Slots count from 0, titles from 1.
    const CString title = Format(FindTemplate()->title, slot_ + 1);
    const bool hasKeys = window_->GetLadder().GetTrader().HasHotKeys();
    SetWindowText(hasKeys ? Format("%s（%s）", title, CString(text::LadderKeysOn)) : title);
    SetPinned(*pin_, settings.topMost);
}

void CQuickTradeDlg::TogglePin()
{
    window_->GetSettings().topMost = !window_->GetSettings().topMost;
    ShowTitle();
    Store(true);
}

CString CQuickTradeDlg::GetHelpText() const { return text::QuickTradeHelpText; }

void CQuickTradeDlg::ShowHelp()
{
    // A text from the deal manager goes before the program's own.
    const HtmlTextMessage message = DealMgr()->GetHtmlTextMessage(helpKey_);
    CHtmlMsgDlg(this,
                {.title = text::QuickTradeHelp,
                 .html = message.IsEmpty() ? GetHelpText() : message.html,
                 .address = message.url,
                 .size = message.size,
                 .closeText = text::CloseWindowTip})
        .DoModal();
}

// Takes only the wishes that fill in an order or its symbol; others return false without a word. A
// symbol the window refuses is reported and returns false too. The focus moves to the ladder only
// for FillIn.
bool CQuickTradeDlg::OnOrder(OrderWish wish, const COrder& order)
{
    if (wish != OrderWish::FillIn && wish != OrderWish::TakeSymbol) return false;
    if (window_->SetSymbolFromOrder(order)) {
        if (wish == OrderWish::FillIn) window_->FocusLadder();
        return true;
    }
    ShowMessage(this, text::QuickTradeRefused, MB_ICONEXCLAMATION);
    return false;
}

// --- With orders that wait for a touch

CQuickTradeDlg5::CQuickTradeDlg5()
    : CQuickTradeDlg(dialog::QuickTrade5::Id, std::make_unique<CQuickTradeWnd5>(), CQuickSettings::GetTouching(),
                     "QTHelpMsg5")
{
    On(kWindow, QTN_TURNED, &CQuickTradeDlg5::OnTurned);
}

void CQuickTradeDlg5::OnActivate(bool isActive)
{
    CQuickTradeDlg::OnActivate(isActive);
    // Runs when the window loses activity as well, so a product chosen meanwhile is also
    // remembered.
    last_ = GetWindow().GetProduct();
}

// What none shows comes first. The second half of a double click leads to where the first one did.
void CQuickTradeDlg5::LeadToArmed(CMainFrame& frame)
{
    std::map<LadderProduct, COrder> armed;
    // One entry for each account and symbol: try_emplace keeps the first order and ignores the
    // others.
    for (const TouchTask& task : CTaskMgr::Get().ListTasks({}, {}))
        armed.try_emplace({task.order.DealAcc, task.order.ProdID}, task.order);
    const bool goesOn = HasBeenSeen(ledAt_);
    // The smallest tuple wins, and false sorts before true. With A, B and C all shown and last_ at
    // B, goesOn puts C first, as A and B are not beyond B; after C it wraps round to A. Without
    // goesOn only A lies before B, so B itself is chosen again.
    const auto next = std::ranges::min_element(armed, {}, [goesOn](const auto& each) {
        const auto& product = each.first;
        return std::tuple(goesOn && FindShowing(product), goesOn ? product <= last_ : product < last_, product);
    });
    if (next == armed.end()) return;
    const auto& [product, order] = *next;
    // Carries only what names the product and account; side, price and volume of the armed order
    // are not passed on.
    const COrder wanted{.ProdID = order.ProdID, .TSID = order.TSID, .DealAcc = order.DealAcc};
    if (CQuickTradeDlg* const ladder = FindShowing(product)) BringForward(*ladder);
    else CTradeWindows::Get().Open(TradeWindow::QuickTrade5, frame, &wanted);
    // Taken after the window has come up, so a slow opening does not use up the time for a second
    // click.
    ledAt_ = GetTickCount();
}

CSize CQuickTradeDlg5::GetBaseSize(int font) const
{
    // From font 0 to 3. AdjustSize clamps the index before it asks.
    constexpr CSize kSizes[] = {{541, 774}, {449, 692}, {365, 660}, {285, 654}};
    return kSizes[font];
}

CString CQuickTradeDlg5::GetHelpText() const
{
    return CQuickTradeDlg::GetHelpText() + CString(text::TouchTradeHelpText);
}

void CQuickTradeDlg5::OnTurned(const LadderProduct& left)
{
    // Says nothing for a hidden ladder, such as one waiting behind the risk warning, or when
    // nobody is logged in.
    const CString told = DealMgr()->IsLoggedIn() && IsWindowVisible() ? DescribeLeftArmed(left) : CString();
    if (!told.empty()) GetFrameMgr()->GetNotices().Show(PlainNotice{text::LadderTouched, told, true});
}

// He may stay until the brokerage has confirmed his rights. Once he has gone he is told what stays armed all the same.
void CQuickTradeDlg5::OnCancel()
{
    // Holds the window by a pointer that can be tested, as the text may be wanted after it has
    // gone. It is empty then, and after a logout.
    const auto describe = [window = WndPtr(&static_cast<CQuickTradeWnd5&>(GetWindow()))] {
        return window && DealMgr()->IsLoggedIn() ? window->DescribeAsked() : CString();
    };
    const WndPtr<CQuickTradeDlg5> self(this);
    // The ladder may have been closed while the question stood there; in that case nothing more is
    // done.
    if (!ConfirmLosses(this, text::ConfirmLadderEnd, describe) || !self || !GetSafeHwnd()) return;
    // Copied before the base destroys the window. DescribeLeftArmed runs after that, so this
    // ladder no longer counts among the open ones, and the message needs the main window as its
    // owner.
    const LadderProduct left = GetWindow().GetProduct();
    CQuickTradeDlg::OnCancel();
    const CString told = DealMgr()->IsLoggedIn() ? DescribeLeftArmed(left) : CString();
    if (!told.empty()) ShowMessage(GetFrameMgr()->GetMainWindow(), told, MB_ICONINFORMATION);
}

// --- That splits and replaces orders

CQuickTradeDlg3::CQuickTradeDlg3()
    : CQuickTradeDlg(dialog::QuickTrade4::Id, std::make_unique<CQuickTradeWnd4>(), CQuickSettings::GetPlain(),
                     "QTHelpMsg")
{
}

CSize CQuickTradeDlg3::GetBaseSize(int font) const
{
    // Same fonts and widths as in the version with touch orders, but lower windows.
    constexpr CSize kSizes[] = {{541, 657}, {449, 559}, {365, 534}, {285, 500}};
    return kSizes[font];
}
