#include "menus/MenuBuilder.h"

#include "RvProxy/RvProxy.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "model/PageNumbers.h"
#include "program/FrameMgr.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Panes.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "services/TradeSvcConfig.h"
#include "symbols/StockMgr.h"

#include <algorithm>

namespace
{
bool OffersFunction(int function)
{
    constexpr int kSwitch = 7;
    const CTradeSvcConfig* const config =
        DealMgr() ? GetServices()->GetMgrLm().GetTradeSvcConfig(DealMgr()->GetActServiceTSID()) : nullptr;
    return config && config->GetViewSettingValue(function, kSwitch) == 1;
}

// Some items are only for accounts with a right to them, or for services that offer them.
bool LacksTradingRight(const CString& caption)
{
    constexpr std::pair<TextId, AccountRight> kRights[] = {{text::MarginQuota, AccountRight::MarginQuota},
                                                           {text::GatedMenu3, AccountRight::Third},
                                                           {text::GatedMenu4, AccountRight::Fourth},
                                                           {text::GatedMenu5, AccountRight::Fifth}};
    constexpr std::pair<TextId, int> kFunctions[] = {
        {text::GatedMenu19, 9000019}, {text::GatedMenu20, 9000020}, {text::GatedMenu22, 9000022}};
    for (const auto& [id, right] : kRights)
        if (caption == CString(id)) return !HasAccountRight(right);
    for (const auto& [id, function] : kFunctions)
        if (caption == CString(id)) return !OffersFunction(function);
    if (caption == CString(text::DayTradeRatio))
        return !DealMgr() || !DealMgr()->GetTradeDefaultSetting().showsDayTradeRatio;
    return caption == "權證下單" && !HasAccountRight(AccountRight::WarrantOrder);
}

void AppendPopup(CMenu& menu, const CString& caption, CMenu popup)
{
    if (!popup.IsEmpty()) menu.AppendPopup(EscapeMenuText(caption)) = std::move(popup);
}
} // namespace

CMenuBuilder::CMenuBuilder(CMainFrame& frame, CMenuCommandTable& commands)
    : links_(frame.GetLinks()), config_(frame.GetFrameManager().GetMenuConfig()), commands_(commands)
{
}

CMenu CMenuBuilder::Build(const std::vector<CMenuConfigItem>& items)
{
    CMenu menu;
    for (const CMenuConfigItem& item : items)
        AppendItem(menu, item);
    if (!menu.IsEmpty() && menu.GetItems().back().IsSeparator()) menu.GetItems().pop_back();
    return menu;
}

void CMenuBuilder::AppendItem(CMenu& menu, const CMenuConfigItem& item)
{
    if (!item.items.empty()) return AppendPopup(menu, item.text, Build(item.items));
    if (item.text.empty()) return menu.AppendSeparator();
    if (LacksTradingRight(item.text) || !links_.CanOpenLink(item.link)) return;
    switch (item.family) {
    case CMenuConfigItem::Family::None: return AppendLink(menu, item);
    case CMenuConfigItem::Family::SymbolGroups: return BuildSymbolGroupMenu(menu, item);
    case CMenuConfigItem::Family::News: return BuildNewsMenu(menu, item.link);
    }
}

void CMenuBuilder::AppendLink(CMenu& menu, const CMenuConfigItem& item)
{
    CString caption = item.text;
    if (item.pageNumber && *item.pageNumber < kFirstUserPageNumber) {
        const CString& title = item.explanation.empty() ? item.text : item.explanation;
        GetPageNumbers().SetSystemEntry(*item.pageNumber, item.link, title);
        caption += Format(" [%02d]", *item.pageNumber);
    }
    AppendMenuCommand(menu, {item.link, caption, item.explanation});
}

void CMenuBuilder::BuildSymbolGroupMenu(CMenu& menu, const CMenuConfigItem& item)
{
    const CString& key = item.parameter;
    if (key.empty() || !GetStockMgr()) return;
    symbolGroups_.insert(key);
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    HKYGROUP group;
    if (!lists.GetGroupHandle(kMenuGroupType, key, group)) return;
    CString name;
    lists.GetGroupName(kMenuGroupType, key, name);
    for (int place = 0; place < lists.GetGroupCount(kMenuGroupType, group); ++place) {
        GroupInfo each;
        if (!lists.GetGroupInfo(kMenuGroupType, group, place, each) || each.key.empty() || each.name.empty()) continue;
        const CString list = CListID(kListGroup, key + "," + each.key).ToString();
        const CString explanation = name.empty() ? each.name : name + " - " + each.name;
        AppendMenuCommand(menu, {FillLink(item.link, {list}), each.name, explanation});
    }
}

void CMenuBuilder::BuildNewsMenu(CMenu& menu, const CString& link)
{
    const auto append = [&](CMenu& to, const CString& provider, const CString& name) {
        AppendMenuCommand(to, {FillLink(link, {provider}), name, Format(text::NewsOf, name)});
    };
    const std::vector<NewsProvider> providers = RvGetNewsProviderInfos();
    if (providers.size() == 1) {
        append(menu, text::AllProviders, text::AllNews);
    } else {
        CMenu popup;
        append(popup, text::AllProviders, text::AllNews);
        for (const NewsProvider& provider : providers)
            append(popup, provider.code, provider.name);
        AppendPopup(menu, text::NewsPane, std::move(popup));
    }
    menu.AppendSeparator();
    config_.SetNewsLink(link);
}

void CMenuBuilder::AppendMenuCommand(CMenu& menu, const CMenuCommandTable::Entry& entry)
{
    const CommandId command = commands_.Add(entry);
    if (!command.value) return;
    menu.Append(EscapeMenuText(entry.caption), command);
    config_.SetLinkTitle(entry.link, entry.explanation);
}
