/*
 * Shows a company's profile page under the quote strip and keeps both on the same symbol.
 * InitialUpdate and OpenSymbol build a ProfileLink and pass it to LoadProfile, which settles the
 * list, sets the strip, records the link in the document and then navigates or shows a notice. In
 * the other direction, OnBeforeNavigate and SetPageContext take the symbol from the page. A view
 * without a document works from its own address.
 */
#include "web/company/F10ProfileView.h"

#include "base/LoginInfo.h"
#include "core/UrlText.h"
#include "frame/LinkTexts.h"
#include "pages/Doc.h"
#include "pages/LinkQuery.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Web.h"
#include "symbols/SymbolTexts.h"

static const RuntimeClass<CF10ProfileView> record;

namespace
{
constexpr int kProfileLink = 8; // among the configuration's links

// A profile whose link names no list steps through that of the last one that did, for the same customer.
CString& GetCurrentList()
{
    static CString customer, list;
    const CString& now = GetLoginInfo().userName;
    // The exchange stores the present name and yields the former one, so the list is cleared once,
    // at the first call after the customer changed.
    if (std::exchange(customer, now) != now) list.clear();
    return list;
}

// Links name the kind of a symbol beside it.
bool HaveSamePages(const CString& symbol, const CString& other)
{
    const auto getKind = [](const CString& id) {
        const CStaticKey key(id);
        return std::tuple(GetSymbolArea(id), key.GetSymbolType(), key.GetSubType());
    };
    // An empty symbol matches nothing, which makes OpenSymbol start from the configured link.
    return !symbol.empty() && getKind(symbol) == getKind(other);
}
} // namespace

ProfileLink ProfileLink::Parse(const CString& text)
{
    // Drops the scheme but keeps "://"; a text without it stays whole, as the -1 of Find is raised
    // to 0. Removing "amp;" turns "&amp;b=" into "&b=", which the marks below can find.
    const CString link = Replace(Mid(text, std::max(Find(text, "://"), 0)), "amp;", "");
    for (const std::string_view mark : {"@symbolid=", "?b=", "&b="}) {
        if (Find(link, mark) < 0) continue;
        const std::size_t first = link.find(mark) + mark.size();
        // In "x?a=1&b=2330.TW&c=3" the symbol is 2330.TW, between "x?a=1&b=" and "&c=3". If
        // nothing follows the symbol, find gives npos, and min makes it the length, a valid start
        // for the last substr.
        const std::size_t end = std::min(link.find_first_of("&@#", first), link.size());
        // Decoded only after the cut, so an encoded "&" within the value does not end it.
        return {
            link.substr(0, first), ListedSymbol::Parse(UrlDecode(link.substr(first, end - first))), link.substr(end)};
    }
    return {.before = link};
}

CF10ProfileView::CF10ProfileView()
{
    On(cmd::PreviousSymbol, [this] { StepSymbol(-1); }).When(&CF10ProfileView::HasList);
    On(cmd::NextSymbol, [this] { StepSymbol(1); }).When(&CF10ProfileView::HasList);
}

CF10ProfileView::~CF10ProfileView() { DestroyWindow(); }

void CF10ProfileView::OnDestroy()
{
    strip_.Subscribe(false);
    CHtmlViewWnd::OnDestroy();
}

void CF10ProfileView::Layout()
{
    // Without a document the page takes the whole view and the strip gets no room.
    if (GetDocument()) strip_.LayOutAbove(GetHtmlCtrl());
    else CHtmlViewWnd::Layout();
}

bool CF10ProfileView::StaysFor(const CPageLink& link) const { return link.GetKind() == LinkKind::Profile && !IsWorn(); }

void CF10ProfileView::InitialUpdate()
{
    const CString text = GetDocument()->GetWebAddress();
    const std::optional<ListedSymbol> context = ListedSymbol::FromContext(text);
    ProfileLink link = ProfileLink::Parse(RemovePageContext(text));
    // The context names the list as well, so it replaces the symbol found in the address.
    if (context) link.symbol = *context;
    LoadProfile(link);
}

bool CF10ProfileView::OpenSymbol(const CString& symbol)
{
    const CString pattern = GetMenuUrl(kProfileLink);
    if (symbol.empty() || pattern.empty()) return false;
    ListedSymbol wanted = ListedSymbol::Parse(symbol);
    if (wanted.list.empty()) wanted.list = GetSymbolListText();
    ProfileLink link = ProfileLink::Parse(GetDocument() ? GetDocument()->GetWebAddress() : GetAddress());
    // For a symbol of the same kind the address at hand is kept and only its symbol exchanged, so
    // the customer stays on the same sort of page. Another kind starts from the configured link.
    if (!HaveSamePages(link.symbol.id, wanted.id))
        link = ProfileLink::Parse(FillSymbolLink(pattern, wanted.id, wanted.id));
    link.symbol = wanted;
    // Has to precede LoadProfile, which replaces the current history entry: without the new one,
    // the company seen before would be lost from the history.
    if (GetDocument()) GetDocument()->FollowLink(link.ToF10Link(), CkyDoc::History::Append);
    LoadProfile(link);
    return true;
}

void CF10ProfileView::LoadProfile(ProfileLink link)
{
    if (link.symbol.list.empty() && !link.symbol.id.empty()) link.symbol.list = GetCurrentList();
    else if (!link.symbol.list.empty()) GetCurrentList() = link.symbol.list;
    // Must come before the check below, which asks about the symbol in the strip.
    strip_.SetSymbol(link.symbol);
    if (GetDocument()) GetDocument()->FollowLink(link.ToF10Link(), CkyDoc::History::Replace);
    if (strip_.IsBasicAnalysisSupported() && IsSymbolAuthorized(link.symbol.id)) Navigate(link.ToHttpsUrl());
    else ShowNotice(text::NoBasicAnalysis);
    ShowTitle();
}

// A page about no company, or of somebody else, is an ordinary web page when he comes back to it.
CString CF10ProfileView::ToDocumentLink(const CString& address) const
{
    const CString plain = CHtmlViewWnd::ToDocumentLink(address);
    ProfileLink link = ProfileLink::Parse(plain);
    // Web addresses need not name a list, so the strip's is put in to keep stepping possible after
    // a return.
    link.symbol.list = GetSymbolListText();
    return link.symbol.id.empty() || !address.starts_with("https:") ? plain : link.ToF10Link();
}

// The strip never shows the quote of another company than the page.
void CF10ProfileView::OnBeforeNavigate(Text address)
{
    const CString symbol = ProfileLink::Parse(address).symbol.id;
    if (!symbol.empty() && symbol != GetSymbolText()) strip_.SetSymbol({symbol, GetSymbolListText()});
    CHtmlViewWnd::OnBeforeNavigate(address);
}

// A page may turn to another company by itself.
void CF10ProfileView::SetPageContext(Text area, Text symbol, Text mode)
{
    CHtmlViewWnd::SetPageContext(area, symbol, mode);
    // The same symbol is left alone, as setting it would only replace the strip's key.
    if (symbol.empty() || symbol == GetSymbolText()) return;
    strip_.SetSymbol({symbol, GetSymbolListText()});
    ShowTitle();
}

void CF10ProfileView::OnDocumentComplete(Text address)
{
    CHtmlViewWnd::OnDocumentComplete(address);
    ShowTitle();
}

void CF10ProfileView::ShowTitle()
{
    const CString title = text::CompanyProfile, code = StripExchangeSuffix(GetSymbolText());
    SetViewTitle(code.empty() ? title : Format("%s(%s)", title, code));
}

int CF10ProfileView::OnRvNotify(const RvNotify& notify)
{
    // True means that the strip has just got its key, so a page refused while the symbol was
    // unknown gets another try.
    if (strip_.OnRvNotify(notify)) LoadAgain();
    return CHtmlViewWnd::OnRvNotify(notify);
}

// Server and rights may be others now.
void CF10ProfileView::OnKysNews(const KYSNotify& notify)
{
    CHtmlViewWnd::OnKysNews(notify);
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (!command || command->event != ProgramEvent::ConnectionState) return;
    const auto state = static_cast<ConnectState>(ToInt(command->text));
    if (state == ConnectState::LoggedIn || state == ConnectState::DataConnected) LoadAgain();
}

void CF10ProfileView::LoadAgain()
{
    // The document's address is read anew; without a document the strip's symbol is opened again,
    // and OpenSymbol ignores an empty one.
    if (GetDocument()) InitialUpdate();
    else OpenSymbol(GetSymbolText());
}
