// The menus, links and start pages that the program's configuration describes: the file beside the program, or else the
// one in the language library. A login may bring menus of the customer's own, and the right to more items.
#pragma once

#include "core/Ids.h"
#include "core/Xml.h"
#include "menus/ModuleMapList.h"
#include "menus/PageMap.h"

#include <map>

// A link, a sub-menu when it has items or, without a text, a line between groups.
struct CMenuConfigItem {
    // One item may stand for many, which the market data bring. Its link takes the id of each.
    enum class Family { None = 0, SymbolGroups = 1, News = 2 };

    CString text;
    CString link;
    CString explanation;
    std::vector<CMenuConfigItem> items;
    std::optional<int> pageNumber;
    Family family = Family::None;
    CString parameter; // the key of the symbol groups
};

enum class SymbolChart { Trend = 0, Analysis = 1 };

// Some types of the configuration's table of links.
namespace urltype
{
inline constexpr int Company = 4;
inline constexpr int RelatedWarrants = 5;
inline constexpr int Industry = 10;
inline constexpr int HongKongStockTrend = 63;
inline constexpr int EmergingTrend = 68;
inline constexpr int EmergingAnalysis = 69;
inline constexpr int StockTrend = 76;
inline constexpr int MarketTrend = 77;
inline constexpr int IndexTrend = 80;
inline constexpr int IndexMembers = 81;
inline constexpr int StockAnalysis = 82;
inline constexpr int HongKongStockAnalysis = 83;
inline constexpr int MarketAnalysis = 86;
inline constexpr int HongKongAnalysis = 89;
inline constexpr int FuturesTrend = 92;
inline constexpr int FuturesAnalysis = 93;
inline constexpr int RelatedFutures = 108;
} // namespace urltype

class CMenuConfig
{
public:
    // For the customer who is logged in now. False, and everything stays, when there is nothing that can be read.
    bool Load();

    const std::vector<CMenuConfigItem>& GetTopMenus() const { return topMenus_; }
    // None when symbols of this kind have no menu.
    std::optional<std::vector<CMenuConfigItem>> BuildSymbolMenu(int type, int subType, const CString& symbol);

    const CXmlNode& GetConfiguration() const { return root_; } // for those who have a section of their own there

    std::optional<CModuleMap> GetModule(int id) const;
    void SetNewsLink(const CString& link) { newsLink_ = link; }
    // The numbers of the program's windows that the modules of this sales menu lead to.
    std::vector<int> GetStartPageCodes(int id) const;

    CString GetMenuUrlByType(int type); // with its placeholders; empty when there is none
    CString GetHomeUrl(int id) const;   // the page of a special workspace, in the same way
    const CPageMap& GetPageMap() const { return pageMap_; }
    // "1,2,3,5": what the tick page of such symbols can show. Empty when the configuration does not say.
    CString GetTickModes(int type, int subType) const;
    static CString GetDefaultTickModes() { return "1,2,3"; }

    // What the page behind a link, or behind its path, is called.
    std::optional<CString> GetLinkTitle(const CString& key) const;
    void SetLinkTitle(const CString& key, const CString& title);

private:
    struct TickMode {
        int type;
        int subType;
        CString modes;
    };

    void ReadTopMenus();
    void ReadUrlTitles();
    void ReadTickModes();
    void ReadHomeDocument();
    void ReadModules();
    void RegisterLinks(const CModuleMapList& list);
    CXmlNode FindSymbolMenu(int type, int subType, const CString& symbol) const;
    std::vector<CMenuConfigItem> GetChartItems(int type, int subType, const CString& symbol);

    CXmlNode root_;
    std::vector<CMenuConfigItem> topMenus_;
    std::map<CString, CString> linkTitles_;
    std::map<CString, CString> urlTitles_; // by their paths
    std::vector<TickMode> tickModes_;
    CPageMap pageMap_;
    CString homeDocument_;
    CString newsLink_;
    CModuleMapList modules_;
    CModuleMapList salesMenu_;
    CModuleMapList favorites_;
};

// Which link of the table shows this chart for symbols of that kind.
int GetSymbolUrlType(SymbolChart chart, int exchange, int type, int subType);

// "command://sz_Map_Notice" is a command of the program.
std::optional<CommandId> LookupCommandLink(const CString& link);
inline constexpr const char* kBrokerageMark = "[html]"; // in links to what the trading service offers on the web
