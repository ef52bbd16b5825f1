/*
 * Builds the main frame's menu bar from the resource menu, the configured top menus, the pane
 * kinds and what guest parts add, and opens the links behind its items. RebuildMenus puts together
 * the complete menu in whole_ and notes in useless_ the commands to leave out; FillBar derives
 * menu_, the one on show, from these two. Notifications about the configuration or symbol groups
 * start a rebuild, which waits for idle time if a menu is open. A chosen item comes back as a
 * place in a command range, is looked up in topLinks_ or the stock pages, and has its placeholders
 * filled before the frame opens it.
 */
#include "menus/MainMenus.h"

#include "KYLog/KYLog.h"
#include "bars/BarCommands.h"
#include "base/Placeholders.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "menus/Configuration.h"
#include "menus/MenuBuilder.h"
#include "menus/MenuReader.h"
#include "menus/UsableMenu.h"
#include "model/PageLink.h"
#include "model/PageNumbers.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "panes/PaneKinds.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/menus/Frame.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/OpenMenu.h"

namespace
{
constexpr int kBarId = 1;
// Both ends of the range are in use, hence the 1: commands 100 to 109 would give ten places.
constexpr int kTopMenuCount = cmd::TopMenus.last - cmd::TopMenus.first + 1;

bool IsWebPage(const CString& key)
{
    CPageLink link;
    return link.Parse(key) && (link.GetKind() == LinkKind::Http || link.GetKind() == LinkKind::Https);
}

// The web server has pages for the exchanges that a link names, and always for those of Taiwan.
bool TakesSymbolOf(const CString& key, const CString& exchange)
{
    // An unknown exchange takes no symbol unless the link has TW in it. A known one does if the
    // link names it, or if the link does not go through the HTML server placeholder at all.
    const auto has = [&key](std::string_view text) { return Find(key, text) >= 0; };
    if (has("TW") || CompareNoCase(exchange, "TE") == 0) return true;
    return !exchange.empty() && (has(exchange) || !has("[Kyro.HTMLSERVER]"));
}
} // namespace

// topLinks_ gives out commands from the same range that is routed to OpenTopMenuLink below, so the
// place received there leads back to its entry.
CMainMenus::CMainMenus(CMainFrame& frame) : frame_(frame), topLinks_(cmd::OpenTopMenuLink)
{
    using Me = CMainMenus;
    On(cmd::OpenTopMenuLink, &Me::OpenTopMenuLink);
    On(cmd::OnStockPageCommand, &Me::OnStockPageCommand);
    On(WM_PAGESHOWN, &Me::AddNewItems);
    On(WM_IDLEUPDATECMDUI, &Me::BringUpToDate);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
}

bool CMainMenus::Create()
{
    if (!bar_.Create(frame_, kBarId)) return false;
    frame_.AddBar(bar_, CControlBar::Side::Top);
    return true;
}

void CMainMenus::Reload()
{
    // With a menu open the flag outlasts this call, and the rebuild at idle time does the reading.
    isUnread_ = true;
    RebuildMenus();
}

void CMainMenus::RebuildMenus()
{
    // What he sees in an open menu must be what he gets from it. After a logout he gets nothing.
    isOutdated_ = frame_.IsLoggedIn() && IsMenuOpen();
    if (isOutdated_) return;
    // The flag is cleared even if loading fails, so the next attempt comes with the next Reload
    // and not with each rebuild.
    if (std::exchange(isUnread_, false) && !frame_.GetFrameManager().GetMenuConfig().Load())
        MainLog.Error("The menus cannot be read");
    whole_ = CMenu(menu::MainFrame);
    // The resources keep a place for each of them.
    for (const CMenu::Item& top : BuildTopMenus())
        *whole_.Find(top.command) = top;
    if (!frame_.IsLoggedIn()) whole_.Remove(cmd::Refresh); // its key serves the pages that stay after a logout

    CMenu& kinds = whole_.Find(cmd::PaneKinds)->popup.emplace();
    for (const int kind : GetOfferedPaneKinds())
        kinds.Append(GetPaneKindName(kind), GetPaneKindCommand(kind));

    // Guest parts add their items before the search for useless ones, so that theirs are judged
    // too.
    for (const auto& part : frame_.GetGuestParts())
        part->FillMenus(whole_);

    useless_ = FindUseless(whole_, frame_);
    // menu_ is still the menu shown so far. What it has stays through a rebuild while he is logged
    // in, so this must come before FillBar overwrites it. After a logout nothing is kept.
    if (frame_.IsLoggedIn()) std::erase_if(useless_, [this](CommandId each) { return menu_.Find(each) != nullptr; });
    FillBar();
    frame_.GetToolBars().Rebuild();
}

void CMainMenus::BringUpToDate()
{
    if (IsMenuOpen()) return;
    if (isOutdated_) RebuildMenus();
    AddNewItems();
}

// Pages and panes bring commands of their own. Such an item stays as long as his login, and is grey meanwhile on other
// pages.
void CMainMenus::AddNewItems()
{
    // Commands only leave useless_ here, so items can appear but not vanish. The bar is filled
    // again only if one did, as this runs at idle time too.
    const auto isHandled = [this](CommandId each) { return frame_.GetCommandFace(each).isHandled; };
    if (std::erase_if(useless_, isHandled) > 0) FillBar();
}

void CMainMenus::FillBar()
{
    // Starts from the complete menu each time, since an item removed from menu_ could not be put
    // back in its place.
    menu_ = whole_;
    for (const CommandId each : useless_)
        menu_.Remove(each);
    bar_.SetMenu(menu_);
}

// Those that have something to offer.
CMenu::Items CMainMenus::BuildTopMenus()
{
    // Cleared ahead of the login check, so that no link or symbol group outlives a logout.
    topLinks_.Clear();
    symbolGroups_.clear();
    if (!frame_.IsLoggedIn()) return {};
    CMenu::Items topMenus;
    GetPageNumbers().ClearSystemEntries();
    CMenuBuilder builder(frame_, topLinks_);
    for (const CMenuConfigItem& top : frame_.GetFrameManager().GetMenuConfig().GetTopMenus()) {
        // Counts the menus kept, not those read: if the second of three is empty, the third gets
        // first + 1 and no gap is left.
        const int place = static_cast<int>(topMenus.size());
        if (place == kTopMenuCount) break;
        CMenu popup = builder.Build(top.items);
        if (popup.IsEmpty()) continue;
        topMenus.push_back({EscapeMenuText(top.text), {cmd::TopMenus.first + place}, std::move(popup), {}});
    }
    symbolGroups_ = builder.GetSymbolGroups();
    return topMenus;
}

std::vector<TitledLink> CMainMenus::GetPages() const
{
    std::vector<TitledLink> pages;
    for (const CMenuCommandTable::Entry& entry : topLinks_.GetEntries()) {
        CPageLink link;
        // Links with the menu symbol are left out, as they depend on what is in the symbol box
        // when they are opened.
        if (!link.Parse(entry.link) || !CkyDoc::CanShowLink(link) || Find(entry.link, kMenuSymbol) >= 0) continue;
        pages.push_back({entry.explanation.empty() ? entry.caption : entry.explanation, entry.link});
    }
    return pages;
}

CMenu::Items CMainMenus::GetTopMenus() const
{
    // Taken from menu_, so a menu that is not on the bar is not offered here either.
    CMenu::Items menus = menu_.GetItems();
    std::erase_if(menus, [](const CMenu::Item& menu) {
        return menu.command.value < cmd::TopMenus.first || menu.command.value > cmd::TopMenus.last;
    });
    return menus;
}

std::optional<CString> CMainMenus::GetExplanation(CommandId command) const
{
    // No value means that the command is not a top menu link; an entry without an explanation
    // gives an empty text.
    const CMenuCommandTable::Entry* const entry = topLinks_.Lookup(command);
    return entry ? std::optional(entry->explanation) : std::nullopt;
}

void CMainMenus::OpenTopMenuLink(int place)
{
    // The place counts from the start of the range, so place 3 is looked up as first + 3.
    const CMenuCommandTable::Entry* const entry = topLinks_.Lookup({cmd::OpenTopMenuLink.first + place});
    if (!entry) return;
    const CString& link = entry->link;
    const CString key = Find(link, kMenuSymbol) >= 0 ? ExpandMenuSymbol(link) : ExpandPlaceholders(link);
    frame_.OpenLink(frame_.GetLinks().AppendPageContext(key));
}

// The link is about the symbol in the symbol box.
CString CMainMenus::ExpandMenuSymbol(const CString& key) const
{
    const CString symbol = LookUpTypedSymbol(frame_.GetSymbolInput().GetSymbolText()).value_or(CString());
    const CString exchange = GetStockMgr()->GetSymbolTableMgr()->GetSymbolAndExchID(symbol).second;
    if (!TakesSymbolOf(key, exchange)) return ExpandPlaceholders(Replace(key, kMenuSymbol, ""));
    // The right to CN covers both mainland exchanges: "CN;HK" becomes "SZ;SH;HK", in which SH is
    // found. Without the right the page still opens, but with an empty symbol.
    const bool hasRight = Find(Replace(GetUserHtmlKeys(), "CN", "SZ;SH"), exchange) >= 0;
    return FillMenuSymbol(key, hasRight ? symbol : CString());
}

// Web pages among them are about the symbol that he works with.
void CMainMenus::OnStockPageCommand(int place)
{
    const std::optional<CModuleMap> pages = frame_.GetFrameManager().GetMenuConfig().GetModule(moduleid::StockPages);
    // The node belongs to the map in pages, which must live as long as page is used.
    const CModuleNode* const page = pages ? pages->GetItemOrFirst(place) : nullptr;
    if (!page) return;
    CString key = ExpandPlaceholders(page->link);
    // Tested after the expansion, since the placeholders can be part of the address.
    if (IsWebPage(key)) {
        const CString symbol = frame_.GetSymbolInput().GetSymbol();
        // Without an area the symbol is left out too, and the page gets A-CN with no symbol.
        const std::optional<CString> area = GetSymbolArea(symbol);
        key = Replace(key, "[KyroSTKPAGE.AREA]", area.value_or("A-CN"));
        key = Replace(key, "[KyroSTKPAGE.SYMBOL]", area ? symbol : CString());
    }
    frame_.OpenLink(frame_.GetLinks().AppendPageContext(key));
}

void CMainMenus::OnKysNews(const KYSNotify& notify)
{
    if (IsConfigurationRenewed(notify) && frame_.IsLoggedIn()) Reload();
}

int CMainMenus::OnRvNotify(const RvNotify& notify)
{
    if (!frame_.IsLoggedIn()) return 0;
    switch (notify.code) {
    case RvCode::DirectoryChange:
    case RvCode::NewsProviderChange: Reload(); break;
    case RvCode::GroupTypeChange:
        // A change of group types matters only if the menus show groups, and a change of one group
        // only if it is among them. The configuration is the same, so RebuildMenus is enough
        // without reading it again.
        if (notify.GetGroupType() == kMenuGroupType && !symbolGroups_.empty()) RebuildMenus();
        break;
    case RvCode::GroupChange:
        if (notify.GetGroupType() == kMenuGroupType && symbolGroups_.contains(CString(notify.GetGroupKey())))
            RebuildMenus();
        break;
    default: break;
    }
    return 0;
}
