/*
 * Hosts an engine page in a window and remembers what was asked of it: an address or a text,
 * colors, switches and waiting scripts. Navigate, SetHTML and often Refresh lead to Load, which
 * reuses the page or makes a new one; the page reports back through OnLeft, OnLoaded and OnFault,
 * which move isComplete_ and the message window. That window's text doubles as the fault state,
 * which loading, waiting and keys depend on. Work that should not run inside a call from the
 * engine is posted with Later. Script answers and prints are awaited with messages running.
 */
#include "kyUI/HtmlCtrl.h"

#include "browser/WebEngine.h"
#include "kyUI/HtmlExternal.h"
#include "resources/texts/Browser.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"
#include "ui/Printing.h"
#include "ui/Timer.h"
#include "ui/Wait.h"

namespace
{
constexpr Message<void(std::function<void()> work)> WM_LATER{1325};
constexpr int kScriptPatience = 3'000;
constexpr int kPrintPatience = 30'000;
constexpr const char* kBlank = "about:blank";

CString QuoteScript(std::string_view text)
{
    CString quoted = "\"";
    for (const char each : text) {
        // Where char is signed, bytes above 127 would count as less than a space and be escaped
        // one by one; the cast lets them pass unchanged. A quote becomes \x22, a line break \x0a.
        const auto byte = static_cast<unsigned char>(each);
        if (byte < ' ' || each == '"' || each == '\\') quoted += Format("\\x%02x", int{byte});
        else quoted += each;
    }
    return quoted + '"';
}

CString MakeCall(const CString& function, const std::vector<CString>& arguments)
{
    std::vector<CString> quoted;
    std::ranges::transform(arguments, std::back_inserter(quoted), QuoteScript);
    // The name is looked up as one property of window, so "a.b" is no path into a. A missing
    // function, or a result of null or undefined, gives an empty text.
    return Format("(f => typeof f === 'function' ? String(f(%s) ?? '') : '')(window[%s])",
                  Join(quoted, ","),
                  QuoteScript(function));
}

// Of "name(symbol)".
CString GetSymbolOfLink(const CString& text)
{
    // The last opening bracket counts: "Foo (B) (A1)" gives "A1". Without a pair of brackets the
    // whole text is the symbol.
    const std::size_t open = text.rfind('(');
    const std::size_t close = text.find(')', open);
    return Trim(open == CString::npos || close == CString::npos ? text : text.substr(open + 1, close - open - 1));
}

// The end of a host's name says whose it is.
CString NameStranger(const CString& host)
{
    constexpr int kLongest = 60;
    return Trim(Format(CString(text::ForeignPage), Right(host, kLongest)));
}

// The buttons stand below the text.
CString CutToScreen(const CString& text)
{
    constexpr int kMostLetters = 1'000;
    constexpr std::size_t kMostLines = 15;
    std::vector<CString> lines = Split(MbCut(text, kMostLetters), "\n");
    lines.resize(std::min(lines.size(), kMostLines));
    return Join(lines, "\n");
}

// Whoever gives the answer may do so after the wait has ended.
template <class T>
T AwaitAnswer(int patience, const auto& ask)
{
    // The callback shares the answer and the event, so a late one still writes to living memory.
    // After a timeout the caller gets a default T: an empty text or a null pointer.
    const auto answer = std::make_shared<T>();
    const CEvent answered;
    ask([answer, answered](T given) {
        *answer = std::move(given);
        answered.SetEvent();
    });
    WaitWithMessages({answered}, patience);
    return *answer;
}
} // namespace

CString EscapeHtml(std::string_view text)
{
    // The ampersand goes first; otherwise "<" would become "&lt;" and then "&amp;lt;".
    return Replace(Replace(Replace(Replace(text, "&", "&amp;"), "<", "&lt;"), ">", "&gt;"), "\"", "&quot;");
}

void CHtmlPrint::PrintPage(CDC& dc, int page) const
{
    // The picture is asked for with half the dots each way, a quarter of the pixels, and stretched
    // to the room.
    dc.StretchBitmap({0, 0, room_.cx, room_.cy}, sheets_->GetPicture(page, {room_.cx / 2, room_.cy / 2}));
}

// Covers the page with a reason and a button. The label itself holds the fault text that the
// control asks for, so an empty label means that no message stands.
class CKYHtmlCtrl::CFaultWnd : public CWnd
{
public:
    explicit CFaultWnd(CKYHtmlCtrl& control) : control_(control)
    {
        On(CommandId{kRetry}, [&control] { control.Refresh(); });
    }
    void Show(const CString& text) // empty: it hides
    {
        reason_.SetWindowText(text);
        ShowWindow(!text.empty());
        BringWindowToTop();
        // Each new text ends the retries, so TryAgain has to come after Show.
        again_.Stop();
    }
    // Until the server is back, as long as he looks at it.
    void TryAgain()
    {
        constexpr int kPause = 5'000;
        if (wasOnlyRead) again_.Start(kPause);
    }
    CString GetWindowText() const override { return reason_.GetWindowText(); }

    bool wasOnlyRead = true; // the page: nothing was sent with it

private:
    static constexpr int kRetry = 4;

    // He has not asked for it, so the page may do no more than before.
    void Look()
    {
        if (!IsWindowVisible()) return;
        // Refresh grants a fresh allowance. If the old one were not put back, a page could win
        // three more questions with each retry.
        const Allowance left = control_.allowance_;
        control_.Refresh();
        control_.allowance_ = left;
    }

    bool OnCreate() override
    {
        const CString caption(text::RetryWebPage);
        return reason_.Create(*this, {.kind = ControlKind::Label, .style = {.center = true}}) &&
               retry_.Create(*this, {.kind = ControlKind::Button, .id = kRetry, .text = caption});
    }
    void OnSize(CSize size) override
    {
        constexpr CSize kButton{96, 26};
        const CPoint middle{size.cx / 2, size.cy / 2};
        // In a window of 400 by 300, the label spans 124 to 148 and the button's corner is at 152,
        // 152.
        reason_.MoveWindow({0, middle.y - kButton.cy, size.cx, middle.y - 2});
        retry_.MoveWindow(CRect{0, 0, kButton.cx, kButton.cy}.Offset({middle.x - kButton.cx / 2, middle.y + 2}));
    }

    CKYHtmlCtrl& control_;
    CStatic reason_;
    CButton retry_;
    CTimer again_{this, &CFaultWnd::Look};
};

// fault_ exists from here on, so the methods use it without a check; its window follows in
// OnCreate, hidden at first.
CKYHtmlCtrl::CKYHtmlCtrl() : fault_(std::make_unique<CFaultWnd>(*this)) { On(WM_LATER, &CKYHtmlCtrl::OnLater); }

// Defined here because the unique_ptr needs the complete CFaultWnd to delete it.
CKYHtmlCtrl::~CKYHtmlCtrl() = default;

bool CKYHtmlCtrl::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CKYHtmlCtrl::OnCreate() { return fault_->Create({.parent = this, .style = WS_CHILD}); }
void CKYHtmlCtrl::OnSize(CSize) { fault_->MoveWindow(GetClientRect()); }
void CKYHtmlCtrl::OnEraseBkgnd(CDC& dc) { dc.FillSolidRect(GetClientRect(), background_); }

// --- What it shows

void CKYHtmlCtrl::Navigate(const CString& address, std::optional<IWebPage::Post> post)
{
    address_ = address;
    // Without a window Load returns at once, but the address and the form data are kept, and a
    // Refresh after creation sends them.
    post_ = std::move(post);
    text_.reset();
    Load();
}

void CKYHtmlCtrl::SetHTML(const CString& html, const CString& baseAddress)
{
    text_ = {html, baseAddress.empty() ? CString(kOwnTextAddress) : baseAddress};
    Load();
}

void CKYHtmlCtrl::Refresh()
{
    // After a fault isComplete_ is false, so such a page goes through Load, which replaces it. A
    // page that came from a form is loaded by its address alone, since post_ was emptied when it
    // was sent.
    const bool isThere = page_ && isComplete_ && !page_->IsOfFormerSession();
    if (isThere && !text_ && fault_->wasOnlyRead) { // a form would be sent again
        isComplete_ = false;
        allowance_ = {};
        page_->Do(IWebPage::Action::Reload);
    } else if (text_ || !address_.empty()) {
        Load();
    }
}

void CKYHtmlCtrl::Load()
{
    if (!GetSafeHwnd()) return;
    isComplete_ = false;
    waitingScripts_.clear();
    allowance_ = {};
    const bool isFormer = page_ && page_->IsOfFormerSession();
    // The exchange stands first because || could otherwise skip it and leave the mark on the next
    // page. The fault text has to be read before Show clears it.
    if (std::exchange(isForeign_, false) || isFormer || !fault_->GetWindowText().empty()) page_.reset();
    fault_->Show({});
    fault_->wasOnlyRead = !post_;
    // A blank first page needs no engine. isComplete_ stays false, yet WaitForDocComplete returns
    // at once, as there is no page.
    if (!page_ && !text_ && address_ == kBlank) return;
    if (!page_) page_ = MakeWebPage(*this, *this);
    if (!page_) return ShowFault(text::NoWebEngine);
    // A new page knows nothing of what SetBkColor and SetScroll were told before it was made.
    page_->SetBackground(background_);
    page_->ShowScrollBars(showsScrollBars_);
    using Scripts = IWebPage::Scripts;
    if (text_) page_->SetText(text_->html, text_->baseAddress, external_ ? Scripts::On : Scripts::Off);
    else page_->Load(address_, std::exchange(post_, {}));
}

void CKYHtmlCtrl::Do(IWebPage::Action action)
{
    if (page_) page_->Do(action);
}

bool CKYHtmlCtrl::OnNavigate(const CString& address, Cause cause)
{
    // False keeps the page where it is; the parent gets the link by way of OnNewWindow.
    if (cause == Cause::Link && handlesLinks_) {
        OnNewWindow(address);
        return false;
    }
    return true;
}

void CKYHtmlCtrl::OnLeft(const CString& address, Cause cause)
{
    const bool isOther = std::exchange(address_, address) != address;
    // Arriving at the address that Load was given leaves the flag as Load set it, unless a form
    // led there. Another address counts as only read when a link led to it.
    if (isOther || cause == Cause::Form) fault_->wasOnlyRead = cause == Cause::Link;
    text_.reset();
    isComplete_ = false;
    isForeign_ = !GetWebTrust().isTrusted(address);
    if (external_) external_->OnBeforeNavigate(address);
}

void CKYHtmlCtrl::OnFile(const CString& address, const CString& path, bool isSaved)
{
    const CString notice = Format(CString(isSaved ? text::WebFileSaved : text::WebFileFailed), path);
    // The address itself turned out to be a file, so the notice takes the page's place, which also
    // ends WaitForDocComplete. Otherwise a message box is posted, so that the engine's call
    // returns first.
    if (!isComplete_ && address == address_) return fault_->Show(notice); // there is no page that stays
    Later([this, notice, isSaved] { ShowMessage(this, notice, isSaved ? MB_ICONINFORMATION : MB_ICONEXCLAMATION); });
}

void CKYHtmlCtrl::OnLoaded(const CString& address)
{
    const WndPtr<CKYHtmlCtrl> self(this);
    // Set before the scripts run, or RunDocumentScript would put them back on the list.
    isComplete_ = true;
    fault_->Show({}); // it was only late
    for (const CString& script : std::exchange(waitingScripts_, {}))
        RunDocumentScript(script);
    if (external_) external_->OnDocumentComplete(address);
    // The external object may have ended the control, so self is asked before any member is used.
    if (self) NotifyParent(HCN_DOCUMENTCOMPLETE(address));
}

void CKYHtmlCtrl::OnFault(WebFault fault)
{
    ShowFault(fault == WebFault::NotReached ? text::WebPageNotReached
              : fault == WebFault::Hangs    ? text::WebPageHangs
                                            : text::WebPageDied);
    if (fault == WebFault::NotReached) fault_->TryAgain();
}

void CKYHtmlCtrl::ShowFault(TextId text)
{
    isComplete_ = false;
    fault_->Show(text);
}

CString CKYHtmlCtrl::GetFaultText() const { return fault_->GetWindowText(); }

// --- Script and document

void CKYHtmlCtrl::FireEvent(const CString& function, const std::vector<CString>& arguments)
{
    // Unlike CallAndWait, this does not ask for a complete page, and it drops the result.
    if (page_ && !function.empty()) page_->Run(MakeCall(function, arguments), IWebPage::World::Page, {});
}

CString CKYHtmlCtrl::CallAndWait(const CString& function, const std::vector<CString>& arguments)
{
    return RunAndWait(MakeCall(function, arguments), IWebPage::World::Page);
}

CString CKYHtmlCtrl::Evaluate(const CString& expression) { return RunAndWait(expression, IWebPage::World::Apart); }
CString CKYHtmlCtrl::GetHtmlBody() { return Evaluate("document.body.outerHTML"); }

CString CKYHtmlCtrl::RunAndWait(const CString& script, IWebPage::World world)
{
    if (!page_ || !isComplete_) return {};
    return AwaitAnswer<CString>(kScriptPatience, [&](auto done) { page_->Run(script, world, done); });
}

bool CKYHtmlCtrl::WaitForDocComplete(int ms)
{
    constexpr int kGlance = 5;
    const WndPtr<CKYHtmlCtrl> self(this);
    const std::int64_t end = GetTickCount() + ms;
    // Nobody can set the new event, so each round just lets messages through for 5 ms. self is
    // asked first, because a message may destroy the control and its members.
    while (self && page_ && !isComplete_ && GetFaultText().empty() && GetTickCount() < end)
        WaitWithMessages({CEvent()}, kGlance);
    return self && isComplete_;
}

void CKYHtmlCtrl::RunDocumentScript(const CString& script)
{
    if (!page_) return;
    // Runs at once, waits for OnLoaded, or is dropped when a fault stands.
    if (isComplete_) page_->Run(script, IWebPage::World::Apart, {});
    else if (GetFaultText().empty()) waitingScripts_.push_back(script);
}

void CKYHtmlCtrl::SetElementText(const CString& element, const CString& text, const std::optional<CString>& styleClass)
{
    // A list item has a value too, but that is its number, so its text is set instead. A null
    // style keeps the class, an empty one clears it.
    constexpr const char* kScript = R"(((name, text, style) => {
        const element = document.getElementById(name) ?? document.getElementsByName(name)[0];
        if (!element) return;
        element['value' in element && element.tagName !== 'LI' ? 'value' : 'textContent'] = text;
        if (style !== null) element.className = style;
    })(%s, %s, %s))";
    RunDocumentScript(
        Format(kScript, QuoteScript(element), QuoteScript(text), styleClass ? QuoteScript(*styleClass) : "null"));
}

CString CKYHtmlCtrl::GetSelection() const { return page_ ? page_->GetSelection() : CString(); }

void CKYHtmlCtrl::Scroll(ScrollCode code)
{
    const bool isUp = code == SB_LINEUP || code == SB_PAGEUP || code == SB_TOP;
    // SB_PAGEUP gives "scrollBy(0, -innerHeight * 0.9)". The browser stops at the end of the
    // document, so 1e7 serves as the way to top or bottom.
    const char* const way = code == SB_LINEUP || code == SB_LINEDOWN   ? "40"
                            : code == SB_PAGEUP || code == SB_PAGEDOWN ? "innerHeight * 0.9"
                                                                       : "1e7";
    RunDocumentScript(Format("scrollBy(0, %s%s)", isUp ? "-" : "", way));
}

std::optional<CHtmlPrint> CKYHtmlCtrl::MakePrint(CSize room)
{
    constexpr int kPointsPerInch = 72;
    if (!page_ || !isComplete_) return {};
    // Dots become points: at 600 dots per inch, 4800 dots would be 576 points.
    const CSize points{room.cx * kPointsPerInch / kPrinterDotsPerInch, room.cy * kPointsPerInch / kPrinterDotsPerInch};
    const auto sheets =
        AwaitAnswer<std::shared_ptr<IWebSheets>>(kPrintPatience, [&](auto done) { page_->Print(points, done); });
    return sheets && sheets->GetCount() > 0 ? std::optional(CHtmlPrint(sheets, room)) : std::nullopt;
}

std::vector<CString> CKYHtmlCtrl::GetBridgeNames() const
{
    return external_ ? GetExternalNames() : std::vector<CString>();
}

CString CKYHtmlCtrl::OnBridgeCall(const CString& name, const std::vector<CString>& arguments)
{
    return external_ ? CallExternal(*external_, name, arguments) : CString();
}

// Only a page that the customer sees may ask him, and none without end: he could reach nothing else. One that goes on
// asking hangs.
bool CKYHtmlCtrl::OnQuestion(const CString& text, bool hasChoice, const std::optional<CString>& stranger)
{
    constexpr int kMostRefusals = 100;
    if (IsWindowVisible() && IsWindowEnabled() && allowance_.questions > 0) {
        // Counted before the box opens, so that a question arriving while it stands finds the
        // lower number.
        --allowance_.questions;
        allowance_.refusals = 0;
        const unsigned kind = hasChoice ? MB_OKCANCEL | MB_ICONQUESTION : MB_ICONINFORMATION;
        const DialogResult answer = stranger ? ShowMessage(this, CutToScreen(text), NameStranger(*stranger), kind)
                                             : ShowMessage(this, text, kind);
        return answer == DialogResult::Ok;
    }
    // Once the questions are used up, 99 are refused in silence and the hundredth ends the page. A
    // press in the page or a new load starts the count again.
    if (++allowance_.refusals == kMostRefusals) {
        page_.reset();
        ShowFault(text::WebPageHangs);
    }
    return false;
}

// --- Input

void CKYHtmlCtrl::SetScroll(bool show)
{
    showsScrollBars_ = show;
    if (page_) page_->ShowScrollBars(show);
}

void CKYHtmlCtrl::SetBkColor(COLORREF color)
{
    background_ = color;
    if (page_) page_->SetBackground(color);
    // Without a page the control paints this color itself.
    Invalidate();
}

void CKYHtmlCtrl::Later(std::function<void()> work) { PostMessage(GetSafeHwnd(), WM_LATER(std::move(work))); }

void CKYHtmlCtrl::OnSetFocus()
{
    if (!refusesFocus_) return;
    // The focus may have moved on before the posted work runs, so it is asked for again.
    Later([this] {
        if (HasFocus()) GetParent()->SetFocus();
    });
}

// Forms are filled in with Tab and Enter. Escape ends the dialog, whatever page it shows.
bool CKYHtmlCtrl::TakesDialogKey(const Key& key) const
{
    return page_ && !refusesFocus_ && key.code != VK_ESCAPE && GetFaultText().empty();
}

bool CKYHtmlCtrl::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const bool isClick = msg.Get(WM_LBUTTONDOWN) || msg.Get(WM_RBUTTONDOWN);
    if (isClick) Later([this] { NotifyParent(HCN_ACTIVATED()); });
    // A held key repeats without a new decision of the user, so repeats do not renew the
    // allowance.
    if (isClick || msg.Get(WM_LBUTTONDBLCLK) || (pressed && !std::get<Key>(*pressed).isRepeated)) allowance_ = {};
    return false;
}

// The page tells of the right button, with what lies under it.
void CKYHtmlCtrl::OnRButtonUp(Keys keys, CPoint at)
{
    if (!handlesLinks_) CWnd::OnRButtonUp(keys, at);
}

void CKYHtmlCtrl::OnNewWindow(const CString& address)
{
    // The address is copied, as the reference need not outlive this call. handlesLinks_ is read
    // when the work runs, not when it is posted.
    Later([this, address] {
        if (handlesLinks_) NotifyParent(HCN_LINK(address));
        else GetWebTrust().openOutside(address);
    });
}

void CKYHtmlCtrl::OnEventLink(const CString& text, LinkClick click)
{
    if (!handlesLinks_) return;
    const auto& notice = click == LinkClick::Left     ? HCN_SYMBOLCLICK
                         : click == LinkClick::Double ? HCN_SYMBOLDBLCLK
                                                      : HCN_SYMBOLMENU;
    // notice refers to one of the global constants, so the reference still holds when the work
    // runs; the symbol is stored in the work itself.
    Later([this, &notice, symbol = GetSymbolOfLink(text)] { NotifyParent(notice(symbol)); });
}
