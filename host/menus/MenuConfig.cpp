#include "menus/MenuConfig.h"

#include "KYSProxy/KYSTypes.h"
#include "base/LoginValues.h"
#include "base/UserFolders.h"
#include "core/Damage.h"
#include "core/File.h"
#include "core/IniFile.h"
#include "core/Library.h"
#include "core/Log.h"
#include "core/Resource.h"
#include "edition/Edition.h"
#include "frame/LinkTexts.h"
#include "menus/Configuration.h"
#include "menus/MenuReader.h"
#include "model/PageLink.h"
#include "model/PageNumbers.h"
#include "pages/LinkQuery.h"
#include "resources/commands/Alerts.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/OrderEntry.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Trading.h"
#include "resources/data/Files.h"
#include "resources/texts/Pages.h"
#include "symbols/StockMgr.h"

#include <algorithm>

namespace
{
constexpr int kMoreMenus = 9; // that a login may add

struct CommandName {
    std::string_view name;
    CommandId command;
};
constexpr CommandName kCommandNames[] = {
    {"sz_MAP_Favorite_Main", cmd::OpenFavoritesPage}, {"sz_Map_SymbolMgr", cmd::EditSymbolLists},
    {"sz_Map_TitleMgr", cmd::EditTitleLists},         {"sz_Map_SymbolColor", cmd::SymbolColors},
    {"sz_Map_FieldColor", cmd::TitleColors},          {"sz_Map_AlertSet", cmd::AlertSettings},
    {"sz_Map_AlertHist", cmd::ShowAlertHistory},      {"sz_Map_Notice", cmd::Notices},
    {"sz_Map_NetWork", cmd::ShowConnectionStatus},    {"sz_Map_SysUser", cmd::ShowUserDetails},
    {"sz_RT_US_APPLY", cmd::DownloadCompanion},       {"sz_MAP_CLOUDSYMBOLLISTSETTING", cmd::CloudSync},
    {"sz_Map_SysColor1", cmd::BlackScheme},           {"sz_Map_SysColor2", cmd::BlueScheme},
    {"sz_Map_SysColor3", cmd::WhiteScheme},           {"sz_Map_SysColor4", cmd::BlackProjector},
    {"sz_Map_SysColor5", cmd::BlueProjector},         {"sz_Map_SysColor6", cmd::WhiteProjector},
    {"sz_MAP_Report_Main", cmd::OpenReportWorkspace}, {"sz_MAP_Plugin", cmd::OpenPluginPage},
    {"sz_Map_NewsEmbed", cmd::OpenNewsPage},          {"sz_Map_TransferSymbol", cmd::TransferSymbols},
    {"sz_StrategyStore", cmd::OpenStrategyStore},     {"sz_MAP_Brux_FUNDWEB", {9615}},
};

// A damaged file that came with the program cannot be put aside, and is only passed over.
CXmlNode ReadConfigurationFile()
{
    const CString name(kEdition.configuration);
    CString contents;
    if (!ReadFile(name, contents)) return {};
    const CXmlNode root = ReadXml(contents);
    if (root) return root;
    if (!FindPath(name).starts_with(GetWritableFolder())) LogLine(Format("\"%s\" is damaged.", name));
    else KeepDamaged(name);
    return {};
}

CXmlNode ReadBuiltInConfiguration()
{
    const FileResource* const builtIn = FindResource(file::Configuration);
    return builtIn ? ReadXml(builtIn->content) : CXmlNode();
}

// What was downloaded for an earlier version must not hide the menus of this one.
bool IsOutdated()
{
    FileInfo file, program;
    return GetFileInfo(CString(kEdition.configuration), file) &&
           GetFileInfo(GetProgramFolder() + "\\" + CString(kEdition.executable), program) &&
           file.changed < program.changed;
}

// Behind "[html]" the query's first two digits name one of the brokerage's pages.
std::optional<CommandId> LookupBrokerageLink(const CString& link)
{
    constexpr std::pair<int, CommandId> kPages[] = {{1, {9618}},
                                                    {2, {9619}},
                                                    {3, {9621}},
                                                    {4, {9622}},
                                                    {5, {9623}},
                                                    {6, {9632}},
                                                    {7, {9634}},
                                                    {8, {9635}},
                                                    {10, {9628}},
                                                    {11, cmd::EnterOrder},
                                                    {12, {9640}},
                                                    {13, {9642}},
                                                    {14, {9643}},
                                                    {15, {9645}},
                                                    {16, {9646}}};
    if (Find(link, kBrokerageMark) < 0) return {};
    const int number = ToInt(link.substr(link.find('?') + 1, 2));
    const auto* const found = std::ranges::find(kPages, number, &std::pair<int, CommandId>::first);
    return found != std::end(kPages) ? std::optional(found->second) : std::nullopt;
}

CString GetPathOf(const CString& text)
{
    CPageLink link;
    return link.Parse(text) ? link.GetUrlPath() : CString();
}
// What follows the "?" of a command link names a command of the brokerage. Without a meaning here it does nothing.
CommandId HandleCommandLinkParams(const CString& parameters)
{
    const CString word = parameters.substr(std::min(parameters.find_first_not_of('?'), parameters.size()));
    const CString quickTrade = Trim(CIniFile("ky.ini").GetString("Plugin", "QuickTradeWord"));
    if (!quickTrade.empty() && CompareNoCase(word, quickTrade) == 0) return cmd::CheckQuickTradeAccount;
    return CompareNoCase(word, "MIT") == 0 ? cmd::CheckTouchAccount : CommandId{0};
}

} // namespace

CXmlNode LoadAppConfigXml()
{
    const CXmlNode root = IsOutdated() ? CXmlNode() : ReadConfigurationFile();
    return root ? root : ReadBuiltInConfiguration();
}

bool IsConfigurationRenewed(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    return command && command->event == ProgramEvent::FileRenewed &&
           command->text.starts_with(CString(kEdition.id) + ",");
}

CString CMenuConfig::GetHomeUrl(int id) const
{
    return root_.SelectSingleNode(Format("HomeUrl/*[@ID='%d']", id)).GetAttribute("Url");
}

bool CMenuConfig::Load()
{
    const CXmlNode root = LoadAppConfigXml();
    if (!root) return false;
    root_ = root;
    linkTitles_.clear();
    GetPageNumbers().ClearSecondSource();
    ReadTopMenus();
    ReadUrlTitles();
    ReadTickModes();
    pageMap_.Load(root_);
    ReadHomeDocument();
    ReadModules();
    return true;
}

// Those of the file are numbered without a gap; those of the login follow them.
void CMenuConfig::ReadTopMenus()
{
    const CMenuReader reader(root_);
    const CString path = ChooseVariant(root_, "/TopMenu/Menu", "[@ID='0']");
    const auto read = [&](const CXmlNode& root, int id) {
        const CXmlNode menu = root.SelectSingleNode(path + Format("[@ID='%d']", id));
        if (menu) topMenus_.push_back({.text = menu.GetAttribute("name"), .items = reader.ReadItems(menu)});
        return static_cast<bool>(menu);
    };
    topMenus_.clear();
    for (int id = 0; read(root_, id);)
        ++id;
    const CXmlNode ofLogin = ParseXml(GetLoginValue(LoginValue::TopMenus));
    for (int id = 0; ofLogin && id < kMoreMenus; ++id)
        read(ofLogin, id);
}

void CMenuConfig::ReadUrlTitles()
{
    urlTitles_.clear();
    for (const CXmlNode& item : root_.SelectSingleNode("Urls").GetChildren("Item")) {
        const CString path = GetPathOf(item.GetAttribute("Url"));
        const CString title = item.GetAttribute("Desc");
        if (!path.empty() && !title.empty()) urlTitles_.try_emplace(path, title); // the first is the most general
    }
}

void CMenuConfig::ReadTickModes()
{
    constexpr const char* kBranch = "/SymbolTickMode";
    const bool hasMoreExchanges = GetStockMgr() && GetStockMgr()->GetSymbolTableMgr()->IsSupportUJKExch();
    const CString path = hasMoreExchanges ? ChooseVariant(root_, kBranch) : GetCommonPath(kBranch);
    tickModes_.clear();
    for (const CXmlNode& node : root_.SelectSingleNode(path).GetChildren("TickMode")) {
        if (!node.FindAttribute("SymbolType")) continue;
        tickModes_.push_back({
            .type = node.GetInt("SymbolType"),
            .subType = std::max(node.GetInt("SubType"), 0),
            .modes = GetDefaultTickModes() + "," + node.GetText(),
        });
    }
}

void CMenuConfig::ReadHomeDocument()
{
    const CXmlNode home = root_.SelectSingleNode("//HomeDoc");
    homeDocument_ = home.GetAttribute("HomeDocModule");
    SetLinkTitle(homeDocument_, home.GetAttribute("Desc"));
    if (const std::optional<int> number = ReadDigits(home.GetAttribute("Code")))
        GetPageNumbers().SetSecondEntry(*number, homeDocument_, home.GetAttribute("Desc"));
}

void CMenuConfig::ReadModules()
{
    const CXmlNode own = FindVariant(root_).SelectSingleNode("Module");
    const CXmlNode common = root_.SelectSingleNode("Module");
    modules_.Load(own ? own : common ? common : root_.SelectSingleNode("//Module"));
    RegisterLinks(modules_);

    const CString version = GetUserExtra("SalesMenu");
    const CXmlNode sales = root_.SelectSingleNode("SalesMenu/*[name()=" + QuoteForPath(version) + "]");
    salesMenu_.Load(sales ? sales : root_.SelectSingleNode("SalesMenu/DefaultVersion"));
    RegisterLinks(salesMenu_);

    favorites_.BuildFolderModules(GetUserFavoriteFolder(), text::Favorites, moduleid::Favorites);
    for (const CModuleMap& folder : favorites_.GetModules())
        SetLinkTitle(MakeModuleLink(folder.id), folder.name);
}

void CMenuConfig::RegisterLinks(const CModuleMapList& list)
{
    for (const CModuleMap& module : list.GetModules()) {
        SetLinkTitle(module.name, module.explanation);
        for (const CModuleNode& item : module.items) {
            SetLinkTitle(item.link, item.explanation);
            if (item.pageNumber) GetPageNumbers().SetSecondEntry(*item.pageNumber, item.link, item.explanation);
        }
    }
}

std::optional<CModuleMap> CMenuConfig::GetModule(int id) const
{
    if (id == moduleid::News) return BuildNewsModule(newsLink_);
    if (id == moduleid::AllNews) {
        CModuleMap all = GetModule(moduleid::MoreNews).value_or(CModuleMap());
        const std::vector<CModuleNode> news = BuildNewsModule(newsLink_).items;
        all.items.insert(all.items.begin(), news.begin(), news.end());
        return all;
    }
    const bool isSales = id >= moduleid::FirstSales && id <= moduleid::LastSales;
    const CModuleMapList& list = isSales ? salesMenu_ : id >= moduleid::Favorites ? favorites_ : modules_;
    const CModuleMap* const module = list.FindModule(id);
    return module ? std::optional(*module) : std::nullopt;
}

std::vector<int> CMenuConfig::GetStartPageCodes(int id) const
{
    std::vector<int> codes;
    const CModuleMap* const menu = salesMenu_.FindModule(id);
    if (!menu) return codes;
    for (const CModuleNode& entry : menu->items) {
        const CModuleMap* const below = salesMenu_.FindModule(ParseModuleLink(entry.link).value_or(-1));
        if (!below) continue;
        for (const CModuleNode& item : below->items)
            if (!item.link.empty()) codes.push_back(ToInt(GetPathOf(item.link)));
    }
    return codes;
}

CString CMenuConfig::GetMenuUrlByType(int type)
{
    const CXmlNode item = root_.SelectSingleNode(Format("//Urls/Item[@Type='%d']", type));
    const CString link = item.GetAttribute("Url");
    // Several types may share a page, and the one that was asked for names it.
    SetLinkTitle(GetPathOf(link), item.GetAttribute("Desc"));
    return link;
}

CString CMenuConfig::GetTickModes(int type, int subType) const
{
    for (const TickMode& each : tickModes_)
        if (each.type == type && each.subType == subType) return each.modes;
    const auto ofType = std::ranges::find(tickModes_, type, &TickMode::type);
    return ofType != tickModes_.end() ? ofType->modes : CString();
}

std::optional<CString> CMenuConfig::GetLinkTitle(const CString& key) const
{
    const CString link = RemovePageContext(key);
    if (linkTitles_.contains(link)) return linkTitles_.at(link);
    if (urlTitles_.contains(link)) return urlTitles_.at(link);
    const CString withoutMarks = key.substr(0, key.find(';'));
    if (linkTitles_.contains(withoutMarks)) return linkTitles_.at(withoutMarks);
    return std::nullopt;
}

void CMenuConfig::SetLinkTitle(const CString& key, const CString& title)
{
    if (!key.empty() && !title.empty()) linkTitles_[key] = title;
}

std::optional<CommandId> LookupCommandLink(const CString& link)
{
    constexpr std::string_view kScheme = "command://";
    const int scheme = Find(link, kScheme);
    if (scheme < 0) return LookupBrokerageLink(link);
    const CString name = Mid(link, scheme + static_cast<int>(kScheme.size()));
    const std::size_t parameters = name.find('?');
    if (parameters != CString::npos) return HandleCommandLinkParams(name.substr(parameters));
    const auto* const found = std::ranges::find(kCommandNames, name, &CommandName::name);
    return found != std::end(kCommandNames) ? std::optional(found->command) : std::nullopt;
}
