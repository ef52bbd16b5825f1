/*
 * Turns layout XML into plain structs for the windows that show views. CTradeLayout::Read takes
 * the menu of the active service and CTradeBarConfig::Find one set of views by its id; both read
 * their groups through CTradeGroupDoc::Read, which gets the sections and positions from the two
 * free functions. Nothing is kept between calls, so a result describes the login and service at
 * the time of the call and has to be read again when these change.
 */
#include "trade/views/TradeViewSet.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "kyTrade/TradeKeys.h"
#include "trade/views/ViewBase.h"

namespace
{
Lm_DEAL GetBarDeal(int barType)
{
    constexpr int kContracts = 3, kEmerging = 4, kOverseas = 5;
    switch (barType) {
    case kContracts: return Lm_DEAL::Futures;
    case kEmerging: return Lm_DEAL::Emerging;
    case kOverseas: return Lm_DEAL::Overseas;
    default: return Lm_DEAL::Stock;
    }
}
} // namespace

// The count comes from the layout and is held between 0 and the number of child nodes: 5 with
// three children gives 3 sections, -1 gives none.
std::vector<CXmlNode> GetViewSections(const CXmlNode& parent, int count)
{
    std::vector<CXmlNode> sections(std::clamp<std::size_t>(std::max(count, 0), 0, parent.GetChildren().size()));
    for (int index = 0; index < std::ssize(sections); ++index)
        sections[index] = parent.SelectSingleNode(tradekey::View + std::to_string(index));
    return sections;
}

CPoint ReadViewPosition(const CXmlNode& section, const CString& key, CPoint missing)
{
    // "501,2" becomes {501, 2}, view 2 of group 501. One part or three give the caller's fallback.
    const std::vector<CString> parts = Split(section.GetAttribute(key), ",");
    return parts.size() == 2 ? CPoint{ToInt(parts[0]), ToInt(parts[1])} : missing;
}

CTradeGroupDoc CTradeGroupDoc::Read(const CXmlNode& section, unsigned support)
{
    using namespace tradekey;
    // An absent position becomes {0, 0}. As its x matches no real group id, CVazViewWnd::HasKind
    // then says that the group lacks this kind.
    const auto position = [&section](const char* key) { return ReadViewPosition(section, key); };
    // A support of 0 means that the caller did not say, and keeps the last view. With id 513,
    // other markets supported and a ViewCount of 5, four sections are read.
    const bool dropsLast = section.GetInt(ID) == kTradeBookID && support != 0 && !(support & support::Overseas);
    // The positions must stand in the order of ViewKind, because GetPosition uses the kind as
    // their index.
    return {.id = section.GetInt(ID),
            .description = section.GetAttribute(Description),
            .tips = section.GetAttribute(Tips),
            .markets = static_cast<unsigned>(section.GetInt(MarketMask)),
            .isHtmlMode = section.GetInt(HtmlMode) == 1,
            .preCreates = section.GetInt("PreCreate") == 1,
            .initView = section.GetInt(InitView, -1),
            .positions = {position(QueryView),
                          position(MatchView),
                          position(OrderBucket),
                          position(OrderView),
                          position(TrackView),
                          position(PreOrderView)},
            .views = GetViewSections(section, section.GetInt(ViewCount) - (dropsLast ? 1 : 0))};
}

CTradeLayout CTradeLayout::Read()
{
    if (!DealMgr() || !DealMgr()->IsLoggedIn()) return {};
    const CXmlNode document =
        CLayoutBuilder::GetMenuXML(DealMgr()->GetAccountSupportTrade(), DealMgr()->GetActServiceTSID());
    const CXmlNode section = document.SelectSingleNode(tradekey::GroupDocs);
    CTradeLayout layout{.initDoc = section.GetInt(tradekey::InitDoc, kHomeID), .bmpBar = section.GetInt("BmpBar", 1)};
    // The id is passed in because the home section gets 508 whatever it says itself.
    const auto add = [&layout](const CXmlNode& entry, int id) {
        CTradeGroupDoc group = CTradeGroupDoc::Read(entry);
        group.id = id;
        if (std::ranges::any_of(group.views, CanCreateTradeView)) layout.groups.push_back(std::move(group));
    };
    // Home goes in first, so it leads the groups. Without a DefaultHome attribute it also replaces
    // the service's initDoc.
    if (const CXmlNode home = DealMgr()->GetHomeLayout()) {
        add(home, kHomeID);
        if (home.GetInt(tradekey::DefaultHome, 1) != 0) layout.initDoc = kHomeID;
    }
    for (const CXmlNode& entry : section.GetChildren(tradekey::GroupDoc))
        add(entry, entry.GetInt(tradekey::ID));
    return layout;
}

std::optional<CTradeBarConfig> CTradeBarConfig::Find(const CXmlNode& viewSets, int id)
{
    const std::vector<CXmlNode> sets = viewSets.SelectNodes(Format("TradeViewSet[@ID='%d']", id));
    if (sets.empty()) return std::nullopt;
    // Of several sets with the same id the last one counts.
    const CXmlNode& set = sets.back();
    const bool hasBar = set.GetInt(tradekey::TradeBar) != 0;
    return CTradeBarConfig{hasBar ? GetBarDeal(set.GetInt(tradekey::TradeBarType)) : Lm_DEAL::None,
                           CTradeGroupDoc::Read(set.SelectSingleNode(tradekey::GroupDoc))};
}
