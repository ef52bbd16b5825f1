/*
 * Builds menus from the service's XML and remembers where each entry leads. AddTradeMenuItems
 * walks nested items, drops dead entries and empty submenus, and gives each kept leaf a command id
 * that is its index in targets_ plus the first id of the range. FindTarget goes the way back from
 * index to target.
 */
#include "trade/frame/TradeMenus.h"

#include "kyTrade/TradeKeys.h"
#include "resources/commands/Trading.h"
#include "trade/views/ViewBase.h"

namespace
{
constexpr const char* kItem = "MenuItem";

bool LeadsSomewhere(const CTradeMenus::Target& target, const CXmlNode& layout)
{
    if (!target.IsView()) return target.IsCommand() || runtime::HasClass(target.handler);
    const CString view = Format("GroupDocs/GroupDoc[@ID='%d']/View-%d", target.view.x, target.view.y);
    const CXmlNode section = target.view.y >= 0 ? layout.SelectSingleNode(view) : CXmlNode();
    // Example: view (3, 2) with param "1" means View-2 in the group with ID 3, then View-1 inside
    // it; if that inner node is missing, the outer one is judged.
    const CXmlNode inner =
        target.param.empty() ? CXmlNode() : section.SelectSingleNode(Format("View-%d", ToInt(target.param)));
    return CanCreateTradeView(inner ? inner : section);
}
} // namespace

CMenu::Items CTradeMenus::BuildTradeMenu(const CXmlNode& layout)
{
    // Ids are given out anew from here, so a menu built earlier no longer fits the targets.
    targets_.clear();
    return AddTradeMenuItems(layout.SelectSingleNode(tradekey::TradeMenu2007), layout);
}

CMenu::Items CTradeMenus::AddTradeMenuItems(const CXmlNode& parent, const CXmlNode& layout)
{
    CMenu::Items items;
    for (const CXmlNode& item : parent.GetChildren(kItem)) {
        const CString caption = EscapeMenuText(item.GetAttribute(tradekey::Text));
        if (!item.GetChildren(kItem).empty()) {
            CMenu popup;
            popup.GetItems() = AddTradeMenuItems(item, layout);
            if (!popup.IsEmpty()) items.push_back({.caption = caption, .popup = std::move(popup)});
            continue;
        }
        const Target target{.view = ReadViewPosition(item, tradekey::Url, {-1, -1}),
                            .param = item.GetAttribute(tradekey::Param),
                            .function = item.GetInt(tradekey::Footer, -1),
                            .handler = item.GetAttribute(tradekey::Class)};
        // Counts kept targets, not items: after five kept leaves the next gets first + 5, and a
        // skipped one uses up no id.
        const CommandId command{cmd::TradeMenuEntries.first + static_cast<int>(targets_.size())};
        if (command.value > cmd::TradeMenuEntries.last || !LeadsSomewhere(target, layout)) continue;
        targets_.push_back(target);
        items.push_back({.caption = caption, .command = command});
    }
    return items;
}

const CTradeMenus::Target* CTradeMenus::FindTarget(int place) const
{
    // The pointer goes into the vector and holds until the next BuildTradeMenu.
    return place < std::ssize(targets_) ? &targets_[place] : nullptr;
}
