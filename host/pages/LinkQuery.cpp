/*
 * Reads the query of a link into its parts, writes it back, and hands it to the pages that the
 * link opens. ApplyLinkQuery first chooses the tabs, then the subject for the current page, and
 * then sets the parameters of the panes. GetPresentLink goes the other way and puts what the
 * content window shows now into the link's own query. The page context is a last word of the
 * query, which can be added, found and cut off as plain text.
 */
#include "pages/LinkQuery.h"

#include "RvProxy/Attributes.h"
#include "kyStock/StockAttr.h"
#include "model/Page.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"

#include <cstring>

namespace
{
constexpr const char* kComponentsPage = "SyncType:componentstocks";
constexpr const char* kPageWithoutQuery = "SyncType:NoInitParam";
constexpr const char *kPageTab = "PageTab,", *kPaneTab = "PaneTab,";
// The same text without its semicolon: the whole mark is sought in a link, the rest begins a word
// once the query is split.
constexpr const char *kContextMark = ";PG,", *kInherited = kContextMark + 1;

// "2330.TW|1,A" or one of both. Some panes know other words in place of a symbol.
struct LinkSubject {
    CString symbol;
    CString list;
};

struct LinkQuery {
    LinkSubject subject;
    std::optional<int> pageTab;
    std::optional<int> paneTab;
    std::vector<CString> settings; // that a kind of pane reads
    LinkSubject inherited;
};

// Without a bar, a comma behind the first character tells a list: "1,A" is one, "2330.TW" is a
// symbol.
LinkSubject ReadSubject(const CString& text)
{
    if (const std::size_t bar = text.find('|'); bar != CString::npos)
        return {text.substr(0, bar), text.substr(bar + 1)};
    return Find(text, ",") > 0 ? LinkSubject{.list = text} : LinkSubject{.symbol = text};
}

CString ToText(const LinkSubject& subject)
{
    const bool hasBoth = !subject.symbol.empty() && !subject.list.empty();
    return subject.symbol + (hasBoth ? "|" : "") + subject.list;
}

LinkQuery ReadQuery(const CString& text)
{
    LinkQuery query;
    const std::vector<CString> words = Split(text, ";");
    for (const CString& word : words) {
        // A word without a comma is its own value, since npos + 1 is 0.
        const CString value = word.substr(word.find(',') + 1);
        if (word.starts_with(kPageTab)) query.pageTab = ToInt(value);
        else if (word.starts_with(kPaneTab)) query.paneTab = ToInt(value);
        else if (word.starts_with(kInherited)) query.inherited = ReadSubject(value);
        else if (&word == &words.front()) query.subject = ReadSubject(word);
        else query.settings.push_back(word);
    }
    return query;
}

CString ToText(const LinkQuery& query)
{
    // The subject goes first even when it is empty, or ReadQuery would take the first setting for
    // it.
    std::vector<CString> words{ToText(query.subject)};
    if (query.pageTab) words.push_back(kPageTab + std::to_string(*query.pageTab));
    if (query.paneTab) words.push_back(kPaneTab + std::to_string(*query.paneTab));
    words.insert(words.end(), query.settings.begin(), query.settings.end());
    if (!query.inherited.symbol.empty()) words.push_back(kInherited + ToText(query.inherited));
    return Join(words, ";");
}

void ChooseTabs(PageModel& pages, const LinkQuery& query)
{
    const PageData* const page = pages.GetPage(query.pageTab.value_or(0));
    // A page number that does not exist leaves all tabs as they are.
    if (!page) return;
    pages.current = query.pageTab.value_or(pages.current);

    const auto place = std::ranges::find_if(page->panes, [](const auto& each) { return each->assignTab; });
    if (!query.paneTab || place == page->panes.end()) return;
    // A tab number from a link can be anything, so one out of range keeps the active tab.
    if (*query.paneTab >= 0 && *query.paneTab < std::ssize((*place)->tabs)) (*place)->active = *query.paneTab;
}

// "2330.TW" gives ".TW". Without a point rfind returns npos, which min turns into the length, so
// the result is empty.
CString GetMarket(const CString& symbol) { return symbol.substr(std::min(symbol.rfind('.'), symbol.size())); }

// Some pages are made for a single market, that of the symbol that they have already.
bool MayInherit(const PageData& page, const CString& symbol)
{
    constexpr int kOfSameMarket = 2;
    if (symbol.empty() || page.inherit == 0) return false;
    if (page.inherit != kOfSameMarket) return true;
    const CModeData* const settings = page.GetPagePaneInfo(page.activePane)->GetCurrentModeData();
    CString own;
    return settings && settings->GetSymbol(own) && GetMarket(own) == GetMarket(symbol);
}

// A symbol alone was meant; one before a list gives way to the inherited one.
LinkSubject ChooseSubject(const PageData& page, const LinkQuery& query)
{
    // With "2330.TW|1,A;PG,2317.TW" a page that may inherit gets "2317.TW|1,A"; with
    // "2330.TW;PG,2317.TW" it keeps 2330.TW.
    const auto& [symbol, list] = query.subject;
    const bool isMeant = !symbol.empty() && list.empty();
    if (isMeant || !MayInherit(page, query.inherited.symbol)) return query.subject;
    return {query.inherited.symbol, list.empty() ? query.inherited.list : list};
}

// The query is a copy because a page of components replaces the list in it, which must not reach
// the next page.
void GiveToPanes(const PageData& page, LinkQuery query)
{
    if (page.content == kPageWithoutQuery) return;
    if (const auto components = FindComponentList(page, query.subject.symbol))
        query.subject.list = components->ToString();
    // The tabs that share the active pane's group get the query, hidden ones too. If that pane is
    // in no group, every tab of the page does.
    const int group = page.GetPagePaneInfo(page.activePane)->syncID;
    for (const Owned<PagePane>& place : page.panes) {
        for (const Owned<CPaneDescriptor>& tab : place->tabs) {
            if (group == kNoSync || tab->syncID == group) tab->SetParamString(ToText(query));
        }
    }
}
} // namespace

CString AddPageContext(const CString& link, const CString& symbol, const CString& list)
{
    // An older context goes first, so a link never carries two. "?" is added only where none is
    // left: "page" becomes "page?;PG,2317.TW".
    const CString bare = RemovePageContext(link);
    return bare + (Find(bare, "?") < 0 ? "?" : "") + kContextMark + ToText(LinkSubject{symbol, list});
}

CString RemovePageContext(const CString& link)
{
    const std::size_t mark = link.find(kContextMark);
    if (mark == CString::npos) return link;
    // A "?" right before the mark was there only for the context and goes with it, so
    // "page?;PG,2317.TW" is "page" again. All behind the mark is cut, so the context must come
    // last.
    return link.substr(0, mark > 0 && link[mark - 1] == '?' ? mark - 1 : mark);
}

std::optional<CString> FindPageContext(const CString& link)
{
    const std::size_t mark = link.find(kContextMark);
    return mark != CString::npos ? std::optional(link.substr(mark + std::strlen(kContextMark))) : std::nullopt;
}

void ApplyLinkQuery(PageModel& pages, const CString& text)
{
    const LinkQuery query = ReadQuery(text);
    // The tabs come first, because ChooseSubject asks the page that is current by then.
    ChooseTabs(pages, query);
    // The tab numbers and the inherited subject have done their work here and are not passed on.
    // If nothing else remains, the panes keep their own parameters.
    const LinkQuery forPanes{.subject = ChooseSubject(*pages.GetCurrentPage(), query), .settings = query.settings};
    if (ToText(forPanes).empty()) return;
    for (const Owned<PageData>& page : pages.pages) {
        if (pages.syncSymbol || page.get() == pages.GetCurrentPage()) GiveToPanes(*page, forPanes);
    }
}

CString GetPresentLink(const CkyDoc& document)
{
    const CPageLink& link = document.GetLink();
    const PageData* const page = document.GetCurrentPage();
    if (!page) return link.GetUrl();
    LinkSubject shown;
    if (const CChildViewWnd* const content = document.GetContentWindow())
        shown = {content->GetSymbolText(), content->GetSymbolListText()};

    LinkQuery query = ReadQuery(link.GetQuery());
    // These refer into the query, so assigning to them below changes the text that is built at the
    // end.
    auto& [symbol, list] = query.subject;
    const bool hasInherited = symbol.empty() && !query.inherited.symbol.empty() && page->inherit != 0;
    // A page that lives on an inherited symbol gets the shown one as its context again. Otherwise
    // the context is dropped.
    query.inherited = hasInherited ? shown : LinkSubject();
    // Other words in place of a symbol have no point and stay as the link has them.
    const bool isSymbol = Find(symbol, ".") > 0; // it has its exchange behind a point
    if (isSymbol && !shown.symbol.empty()) symbol = shown.symbol;
    if (!list.empty() && !shown.list.empty()) list = shown.list;
    return BuildLinkUrl(link.GetKind(), link.GetUrlPath(), ToText(query));
}

std::optional<CListID> FindComponentList(const PageData& page, const CString& symbol)
{
    CString group;
    if (page.content == kComponentsPage) CStaticKey(symbol).GetExtAttrField(attribute::Components, "V1", group);
    if (group.empty()) return {};
    return CListID(kListGroup, group);
}
