#include "pages/LinkQuery.h"

#include "frame/LinkTexts.h"
#include "kyStock/StockAttr.h"
#include "model/Page.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"

namespace
{
constexpr const char* kComponentsPage = "SyncType:componentstocks";
constexpr const char* kPageWithoutQuery = "SyncType:NoInitParam";
constexpr std::string_view kInheritedMark = ";PG,";
constexpr const char *kPageTab = "PageTab,", *kPaneTab = "PaneTab,";
constexpr int kComponentsAttribute = 10;

CString GetSymbolPart(const CString& query) { return query.substr(0, query.find_first_of("|;")); }

void ChooseTabs(PageModel& pages, CString& query)
{
    const CString pageTab = TakeLinkParameter(kPageTab, query);
    const CString paneTab = TakeLinkParameter(kPaneTab, query);
    const PageData* const page = pages.GetPage(ToInt(pageTab));
    if (!page) return;
    if (!pageTab.empty()) pages.current = ToInt(pageTab);

    const auto place = std::ranges::find_if(page->panes, [](const auto& each) { return each->assignTab; });
    if (paneTab.empty() || place == page->panes.end()) return;
    if (const int tab = ToInt(paneTab); tab >= 0 && tab < std::ssize((*place)->tabs)) (*place)->active = tab;
}

CString GetMarket(const CString& symbol) { return symbol.substr(std::min(symbol.rfind('.'), symbol.size())); }

// Some pages are made for a single market, that of the symbol that they have already.
bool MayInherit(const PageData& page, const CString& symbol)
{
    constexpr int kOfSameMarket = 2;
    if (page.inherit != kOfSameMarket) return page.inherit != 0;
    const CModeData* const settings = page.GetPagePaneInfo(page.activePane)->GetCurrentModeData();
    CString own;
    return settings && settings->GetSymbol(own) && GetMarket(own) == GetMarket(symbol);
}

void InheritSymbol(const PageData& page, CString& query)
{
    const std::size_t mark = query.find(kInheritedMark);
    if (mark == CString::npos) return;
    const CString inherited = query.substr(mark + kInheritedMark.size());
    query.erase(mark);
    const CString symbol = GetSymbolPart(inherited);
    if (symbol.empty() || !MayInherit(page, symbol)) return;

    if (const std::size_t bar = query.find('|'); bar != CString::npos) query.replace(0, bar, symbol);
    else if (query.empty()) query = inherited;
    else if (Find(query, ",") >= 0) query = symbol + "|" + query; // it names a list, and else a symbol of its own
}

void GiveQuery(const PageData& page, CString query)
{
    if (page.content == kPageWithoutQuery) return;
    if (const auto components = FindComponentList(page, GetSymbolPart(query)))
        query = GetSymbolPart(query) + "|" + components->ToString();
    const int group = page.GetPagePaneInfo(page.activePane)->syncID;
    for (const Owned<PagePane>& place : page.panes) {
        for (const Owned<CPaneDescriptor>& tab : place->tabs) {
            if (group == kNoSync || tab->syncID == group) tab->SetParamString(query);
        }
    }
}
} // namespace

void ApplyLinkQuery(PageModel& pages, CString query)
{
    ChooseTabs(pages, query);
    InheritSymbol(*pages.GetCurrentPage(), query);
    if (query.empty()) return;
    for (const Owned<PageData>& page : pages.pages) {
        if (pages.syncSymbol || page.get() == pages.GetCurrentPage()) GiveQuery(*page, query);
    }
}

CString GetPresentLink(const CkyDoc& document)
{
    const CString whole = document.GetLink().GetUrl();
    const PageData* const page = document.GetCurrentPage();
    if (!page) return whole;
    CString link = RemovePageContext(whole);
    const CChildViewWnd* const content = document.GetContentWindow();
    const CString symbol = content ? content->GetSymbolText() : CString();
    if (symbol.empty()) return link;
    const CString list = content->GetSymbolListText();
    const bool hasInherited = page->inherit && link != whole;

    const std::size_t begin = link.find('?') + 1;
    CString former = begin > 0 ? link.substr(begin, link.find(';', begin) - begin) : CString();
    if (former.starts_with(kPageTab) || former.starts_with(kPaneTab)) former.clear(); // it names neither
    const std::size_t bar = former.find('|');
    const bool namesList = bar != CString::npos || Find(former, ",") > 0;
    const CString head = namesList ? former.substr(0, bar == CString::npos ? 0 : bar) : former;
    // Other words may stand there too; a symbol has its exchange behind a point.
    CString present = Find(head, ".") > 0 ? symbol : head;
    if (namesList) present += list.empty() ? former.substr(head.size()) : (bar == CString::npos ? "" : "|") + list;
    if (!former.empty()) link.replace(begin, former.size(), present);
    return hasInherited && head.empty() ? AddPageContext(link, symbol, list) : link;
}

std::optional<CListID> FindComponentList(const PageData& page, const CString& symbol)
{
    CString group;
    if (page.content == kComponentsPage) CStaticKey(symbol).GetExtAttrField(kComponentsAttribute, "V1", group);
    if (group.empty()) return {};
    return CListID(kListGroup, group);
}
