/*
 * Takes a link to the browser control and keeps address, page context and document history in step
 * with what the control reports back. A link passes through Navigate, for former services through
 * a posted Resolve, and then through Load; the browser's reports arrive in OnBeforeNavigate and
 * OnDocumentComplete. The counter navigations_ makes late answers for an abandoned link
 * recognizable, and isSettled_ tells a new page from a redirection of the one still loading.
 * Changes of symbol, customer and login end in the same path, while a notice takes the page's
 * place and empties the address.
 */
#include "web/html/HtmlViewWnd.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginValues.h"
#include "base/Placeholders.h"
#include "core/File.h"
#include "core/UrlText.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Quotes.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "web/html/FormerServices.h"
#include "web/html/RedirectUrlWnd.h"
#include "web/html/Style.h"

static const RuntimeClass<CHtmlViewWnd> record;

namespace
{
constexpr Message<void(CString address, int navigation)> WM_RESOLVE{0x52F};
constexpr int kSpecialSlot = 6;                    // its links are never those of former services
constexpr std::string_view kPlainScheme = "http2"; // https, without scroll bars
constexpr const char* kBlank = "about:blank";

bool IsWebAddress(const CString& address) { return address.starts_with("http://") || address.starts_with("https://"); }
bool IsSame(const CString& address, const CString& other) { return UrlDecode(address) == UrlDecode(other); }
bool IsPdf(const CString& address) { return MakeLower(address).ends_with(".pdf"); }
CString CutQuery(const CString& address) { return address.substr(0, address.find('?')); } // it may hold a key

// A list may stand behind the symbol, and is nothing to the server.
CString RemoveList(CString link)
{
    // "p?b=2330.TW|5&c=1" becomes "p?b=2330.TW&c=1". A link without "|", or without "&c" behind
    // it, is returned unchanged.
    const std::size_t list = link.find('|'), mode = link.find("&c");
    return list < mode && mode != CString::npos ? link.erase(list, mode - list) : link;
}
} // namespace

// It lies over the page, within the control: a hidden control could not tell of a page that fails to come.
class CHtmlViewWnd::CCover : public CWnd
{
    void OnEraseBkgnd(CDC& dc) override
    {
        dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
    }
};

CHtmlViewWnd::CHtmlViewWnd() : cover_(std::make_unique<CCover>())
{
    using Me = CHtmlViewWnd;
    On(WM_SETSYMBOL, &Me::OpenSymbol);
    On(WM_RELOAD, &Me::OnReload);
    On(WM_ANOTHERCUSTOMER, &Me::LeaveCustomer);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_RESOLVE, &Me::Resolve);
    On(WM_TRACKSYMBOLMENU, &Me::TrackSymbolMenu);
    On(kHtml, HCN_TITLE, &Me::OnTitle);
    On(kHtml, HCN_STATUSTEXT, &Me::OnStatusText);
    On(cmd::CopyPlace, [this] { GetHtmlCtrl().Copy(); });
    // The symbol is copied because opening it resets context_, where the original text lies.
    On(cmd::PreviousSymbol, [this] { OpenSymbol(CString(context_.previousSymbol)); }).When([this] {
        return !context_.previousSymbol.empty();
    });
    On(cmd::NextSymbol, [this] { OpenSymbol(CString(context_.nextSymbol)); }).When([this] {
        return !context_.nextSymbol.empty();
    });
    On(cmd::ShowInMyTrendPage, [this] { ShowInOwnPage(linktype::MyTrendPage); });
    On(cmd::ShowInMyAnalysisPage, [this] { ShowInOwnPage(linktype::MyAnalysisPage); });
}

// The window is destroyed while this class is still whole, so that OnDestroy runs in this version;
// from the base class's destructor it would no longer be reached.
CHtmlViewWnd::~CHtmlViewWnd() { DestroyWindow(); }

bool CHtmlViewWnd::OnCreate()
{
    GetHtmlCtrl().SetHtmlExternal(this);
    // The cover is a child of the control, so the base class has to succeed first. It is created
    // without WS_VISIBLE and stays hidden until Load shows it.
    return CBrowserViewWnd::OnCreate() && cover_->Create({.parent = &GetHtmlCtrl(), .style = WS_CHILD});
}

void CHtmlViewWnd::OnSize(CSize size)
{
    CBrowserViewWnd::OnSize(size);
    cover_->MoveWindow(GetClientRect());
}

bool CHtmlViewWnd::IsPageHidden() const { return cover_->IsWindowVisible(); }

void CHtmlViewWnd::OnDestroy()
{
    // The page hears of its end and loses its subscriptions before the base class takes the window
    // down.
    FireScriptEvent("OnKyroExternalonunload");
    ClearSubscriptions();
    CBrowserViewWnd::OnDestroy();
}

void CHtmlViewWnd::FireScriptEvent(const CString& function, const std::vector<CString>& arguments)
{
    GetHtmlCtrl().FireEvent(function, arguments);
}

// --- Going to a page

void CHtmlViewWnd::InitialUpdate()
{
    const CkyDoc& document = *GetDocument();
    GetHtmlCtrl().SetScroll(document.GetLink().GetKind() != LinkKind::Http2);
    Navigate(RemoveList(document.GetWebAddress()));
}

bool CHtmlViewWnd::StaysFor(const CPageLink& link) const
{
    using enum LinkKind;
    // Another link may reuse this window if it is plain http or https and fewer than 500
    // navigations were made; otherwise the caller is told that it does not stay.
    return (link.GetKind() == Http || link.GetKind() == Https) && !IsWorn();
}

void CHtmlViewWnd::Navigate(const CString& link, const CString& symbol)
{
    // The link is kept as given, with its placeholders, so that NavigateAgain can have them filled
    // with the values valid then.
    wanted_ = {link, symbol};
    CString address = Replace(link, kHelpMark, "");
    if (address.starts_with(kPlainScheme)) address.replace(0, kPlainScheme.size(), "https");
    address = ExpandPlaceholders(address, symbol);
    // Counting comes before the message is posted, so that it carries the new number and those
    // still on their way are out of date.
    ++navigations_;
    // The browser will report this address as well; with the flag down that report adds no second
    // entry to the history.
    isSettled_ = false;
    ClearSubscriptions();
    if (CRedirectUrlWnd::IsFormerLink(address) && GetFrame().GetActiveChildIndex() != kSpecialSlot)
        PostMessage(GetSafeHwnd(), WM_RESOLVE(address, navigations_));
    else Load(address);
}

// The answer takes a while, in which the customer may go elsewhere.
void CHtmlViewWnd::Resolve(CString address, int navigation)
{
    const WndPtr<CHtmlViewWnd> self(this);
    if (navigation != navigations_) return;
    const CString resolved = CRedirectUrlWnd::ResolveRedirectUrl(address);
    // Resolving may let other messages in, so the window may be gone or on another page by now. If
    // navigation 7 is answered when navigations_ is 8, the answer is dropped.
    if (self && GetSafeHwnd() && navigation == navigations_) Load(resolved);
}

void CHtmlViewWnd::Load(const CString& address)
{
    address_ = address;
    context_ = {};
    GetHtmlCtrl().Navigate(address);
    // The control is asked for a fault after it was told to navigate, since a cover would hide the
    // text of that fault.
    cover_->ShowWindow(HidesWhileLoading() && GetHtmlCtrl().GetFaultText().empty());
    cover_->BringWindowToTop();
}

void CHtmlViewWnd::GoTo(const CString& link, const CString& symbol)
{
    // The document gets the expanded link, but Navigate the original, which it must remember with
    // its placeholders. The entry is appended here; once the page arrives, Record replaces it with
    // the final address.
    if (GetDocument()) GetDocument()->FollowLink(ExpandPlaceholders(link, symbol), CkyDoc::History::Append);
    Navigate(link, symbol);
}

// The page may show what is that one's alone. For this one it is loaded once he is logged in.
void CHtmlViewWnd::LeaveCustomer()
{
    // An empty address means that no page is shown, so there is nothing to take away and nothing
    // new to wait for.
    if (address_.empty()) return;
    ShowNotice({});
    awaitsCustomer_ = true;
}

void CHtmlViewWnd::NavigateAgain()
{
    // With a document its present link counts, which has followed the customer through the
    // history; wanted_ may be older.
    if (GetDocument()) return InitialUpdate();
    // A copy is taken because Navigate writes to wanted_ while it still reads its arguments.
    const auto [link, symbol] = wanted_;
    Navigate(link, symbol);
}

void CHtmlViewWnd::ShowNotice(const CString& notice)
{
    // An address still being resolved would otherwise replace the notice when its answer comes.
    ++navigations_;
    ClearSubscriptions();
    // With the address empty, OnTitle ignores the notice's own title and ApplyStyle draws the
    // notice again.
    address_.clear();
    notice_ = notice;
    ShowBody(MakeNoticeBody(notice));
}

void CHtmlViewWnd::OnReload()
{
    menu_ = {};
    ResetHtmlData();
    GetHtmlCtrl().Refresh();
}

// --- What the browser tells

void CHtmlViewWnd::OnBeforeNavigate(Text address)
{
    // Notices and PDF files leave the address, context and subscriptions of the page as they are.
    if (!IsWebAddress(address) || IsPdf(address)) return;
    MainLog.Info("CHtmlViewWnd::OnBeforeNavigate() : Url = %s", CutQuery(address));
    ClearSubscriptions();
    context_ = {};
    // Foreign pages expect the white ground of any browser.
    GetHtmlCtrl().SetBkColor(IsTrustedAddress(address) ? GetColors().GetColor(color::Ground) : RGB(255, 255, 255));
    // The flag is read and lowered in one step. From a settled page A, going to B appends an
    // entry; if B redirects to C, the flag is already down and nothing is appended, and Record
    // later replaces B by C. The comparison needs the old address_, so it stands before the
    // assignment.
    const bool isNewEntry = std::exchange(isSettled_, false) && !IsSame(address, address_);
    address_ = address;
    if (!isNewEntry || !GetDocument()) return;
    GetDocument()->FollowLink(ToDocumentLink(address), CkyDoc::History::Append);
    SetViewTitle(text::Loading);
}

void CHtmlViewWnd::OnDocumentComplete(Text address)
{
    // This comes before the check of the address, so that the cover goes away for whatever the
    // browser has finished.
    cover_->ShowWindow(false);
    if (!IsWebAddress(address)) return;
    MainLog.Info("CHtmlViewWnd::OnDocumentComplete() : Url = %s", CutQuery(address));
    if (!IsExcludedService(address)) Record(address);
    if (const CString file = GetContentPageName(address); !file.empty()) {
        context_.title = file;
        menu_ = {};
    }
    const CString name = GetNameOf(CutQuery(address));
    // The title told by the page comes first, then the name in the address, and last the address
    // without its query.
    SetViewTitle(!context_.title.empty() ? context_.title : name.empty() ? CutQuery(address) : name);
    if (HasFocus()) OnSetFocus();
}

void CHtmlViewWnd::SetPageTitle(Text address, Text title)
{
    // A late report from the page before is recognized by its other address while the next one is
    // still loading.
    if (IsWebAddress(address) && (isSettled_ || IsSame(address, address_))) Record(address); // not a page that is left
    OnTitle(title);
}

void CHtmlViewWnd::OnTitle(const CString& title)
{
    // For an address ending in "/a.html" the title "a.html" is ignored. An empty title is ignored
    // too, as every text ends with an empty one.
    if (address_.empty() || title == kBlank || address_.ends_with(title))
        return; // the engine's name for a page without one
    context_.title = title;
    SetViewTitle(title);
}

void CHtmlViewWnd::OnStatusText(const CString& text) { GetFrame().SetMessageText(text); }

// A script may tell another address for a page that has changed in place.
void CHtmlViewWnd::Record(const CString& address)
{
    using enum CkyDoc::History;
    // The first report of a page finds the flag down and replaces the entry; a later one with
    // another address appends. Addresses that differ just in their percent encoding count as the
    // same.
    const bool isNewEntry = std::exchange(isSettled_, true) && !IsSame(address, address_);
    address_ = address;
    if (GetDocument()) GetDocument()->FollowLink(ToDocumentLink(address), isNewEntry ? Append : Replace);
}

// The server is another one after the next login.
CString CHtmlViewWnd::ToDocumentLink(const CString& address) const
{
    // The server's name gives way to its placeholder, so an entry in the history is expanded to
    // the server valid when it is opened. Callers must have checked that there is a document,
    // which is used below.
    const CString server = "https://" + KYSGetRvSInfo().html + "/";
    CString link = address.starts_with(server) ? "https://[Kyro.HTMLSERVER]/" + address.substr(server.size()) : address;
    // The browser knows the page as https. Putting the plain scheme back lets InitialUpdate turn
    // the scroll bars off again.
    if (GetDocument()->GetLink().GetKind() == LinkKind::Http2 && link.starts_with("https:"))
        link.replace(0, link.find(':'), kPlainScheme);
    return link;
}

// --- Symbols

CString CHtmlViewWnd::GetMenuUrl(int type)
{
    return GetFrame().GetFrameManager().GetMenuConfig().GetMenuUrlByType(type);
}

// The brokerage's pages hand over by their script what is typed for none of their fields, once they are there.
bool CHtmlViewWnd::AcceptsSymbolInput() const { return !IsTrustedAddress(address_) || !GetHtmlCtrl().IsComplete(); }

bool CHtmlViewWnd::CanAcceptSymbol(const CString& symbol) const { return GetSymbolArea(symbol).has_value(); }

bool CHtmlViewWnd::OpenSymbol(const CString& symbol)
{
    const std::optional<CString> area = GetSymbolArea(symbol);
    if (!GetDocument() || !area) return false;
    const auto path = context_.paths.find(GetSymbolExchangePart(symbol));
    // A mode has a meaning within its area, so it is handed on just when the new symbol belongs to
    // the same one.
    const CString mode = CompareNoCase(*area, context_.area) == 0 ? context_.mode : CString();
    // A path the page has given for the exchange goes before the configured link. The link is
    // complete before GoTo, which empties the map.
    const CString link = path != context_.paths.end() ? "https://[Kyro.HTMLSERVER]/KyroWeb/" + path->second
                                                      : FillLink(GetMenuUrl(urltype::Company), {*area, symbol, mode});
    if (link.empty()) return false;
    // The page before may have been opened without scroll bars.
    GetHtmlCtrl().SetScroll(true);
    GoTo(link, symbol);
    return true;
}

void CHtmlViewWnd::ShowInOwnPage(int linkType)
{
    // A page that has told no symbol, or an unknown one, makes the command do nothing.
    if (IsKnownSymbol(context_.symbol)) GetFrame().GetLinks().OpenTypedLink(linkType, context_.symbol);
}

// --- News

int CHtmlViewWnd::OnRvNotify(const RvNotify& notify)
{
    TellScript(notify);
    return 1;
}

void CHtmlViewWnd::OnKysNews(const KYSNotify& notify)
{
    const auto* const status = std::get_if<LoginStatus>(&notify);
    if (!status || *status != LoginStatus::Accepted) return;
    // Reading the flag also lowers it, so a further login does not load the page again. The menu
    // is asked for after every accepted login.
    if (std::exchange(awaitsCustomer_, false)) NavigateAgain();
    AskForMenu();
}

bool CHtmlViewWnd::FollowsFontSize() const { return GetDocument() && (context_.followsStyle || IsAlwaysStyled()); }

void CHtmlViewWnd::ApplyStyle()
{
    // A notice is built anew with the present style; a page gets an event instead and can then ask
    // for CSSTYPE.
    if (address_.empty() && !notice_.empty()) ShowBody(MakeNoticeBody(notice_));
    else if (context_.followsStyle || IsAlwaysStyled()) FireScriptEvent("OnSetCSS");
}

CString FillSymbolLink(const CString& pattern, const CString& first, const CString& symbol)
{
    const CStaticKey key(symbol);
    // This index is sent with -1 for both type and sub-type, whatever its key says.
    const bool hasOwnPages = symbol == CString(text::FuturesIndex);
    // The numbers are handed over as texts, hence the change to "%s". With first "x", type 1 and
    // sub-type 2, "p?a=%s&t=%d&s=%d" becomes "p?a=x&t=1&s=2".
    return FillLink(Replace(pattern, "%d", "%s"),
                    {first,
                     std::to_string(hasOwnPages ? -1 : key.GetSymbolType()),
                     std::to_string(hasOwnPages ? -1 : key.GetSubType())});
}
