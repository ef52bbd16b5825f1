#include "menus/SymbolMenu.h"

#include "RvProxy/Attributes.h"
#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "frame/ActivePane.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "kyUtil/DialogGuard.h"
#include "menus/MenuBuilder.h"
#include "panes/PaneWnd.h"
#include "panes/QuickOrder.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"

// Symbols that derive from another one, as that one's extended attributes name them.
struct CSymbolMenu::Related {
    int attribute;
    int urlType;
    TextId caption;
    CommandId command;
};
const CSymbolMenu::Related CSymbolMenu::kWarrants{
    .attribute = attribute::Warrants,
    .urlType = urltype::RelatedWarrants,
    .caption = text::RelatedWarrants,
    .command = cmd::RelatedWarrants,
};
const CSymbolMenu::Related CSymbolMenu::kFutures{
    .attribute = attribute::Futures,
    .urlType = urltype::RelatedFutures,
    .caption = text::RelatedFutures,
    .command = cmd::RelatedFutures,
};

void AppendAlertMenu(CMenu& menu) { menu.Append(text::AlertSettings, cmd::SymbolAlert); }

void AddToSymbolList(CPaneWnd& pane, const CString& symbol)
{
    CSingleDBChecker guard;
    if (symbol.empty() || !GetStockMgr() || !guard.Check(&pane)) return;
    CListID list;
    const bool isHis = list.FromString(pane.GetListText()) && list.GetType() == kListUser;
    GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(&pane, symbol, isHis ? list.GetID() : CString());
}

// The pages about the symbol are the main window's, and so are their commands.
void TrackSymbolMenu(CPaneWnd& pane, const CString& shown, CPoint onScreen)
{
    const CString symbol = shown;
    CMainFrame* const main = GetOwnerFrame(pane);
    if (!main) return;
    CMenu menu = main->GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(symbol));
    menu.AppendSeparator();
    menu.Append(text::AddToList, cmd::AddMenuSymbolToList);
    AppendAlertMenu(menu);
    const WndPtr<CPaneWnd> self(&pane);
    const std::optional<CommandId> chosen = menu.ChooseFromPopupMenu(onScreen, *main);
    if (!chosen || !self || !pane.IsReady()) return;
    if (chosen->value == cmd::AddMenuSymbolToList.value) AddToSymbolList(pane, symbol);
    else main->ExecuteCommand(*chosen);
}

CSymbolMenu::CSymbolMenu(CMainFrame& frame) : frame_(frame), links_(cmd::ChooseSymbolMenuLink)
{
    On(cmd::ChooseSymbolMenuLink, &CSymbolMenu::OpenItem);
    On(cmd::MyTrendPage, [this] { PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(cmd::OpenMyTrendPage)); });
    On(cmd::MyAnalysisPage, [this] { PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(cmd::OpenMyAnalysisPage)); });
    On(cmd::OpenMyTrendPage, [this] { OpenOwnPage(SymbolPage::Trend); });
    On(cmd::OpenMyAnalysisPage, [this] { OpenOwnPage(SymbolPage::Analysis); });
    On(cmd::AddMenuSymbolToList, [this] {
        const CString& symbol = frame_.GetMenuSymbol();
        if (CPaneWnd* const pane = GetActivePaneWnd(frame_)) AddToSymbolList(*pane, symbol.substr(0, symbol.find('|')));
    });
    On(cmd::RelatedWarrants, [this] { OpenRelated(kWarrants); });
    On(cmd::RelatedFutures, [this] { OpenRelated(kFutures); });
}

CMenu CSymbolMenu::CreateSymbolMenuForStock(const CStockAttr& stock)
{
    if (!stock.IsKnown()) return {};
    return CreateSymbolMenu(stock.GetSymbolType(), stock.GetSubType(), stock.GetReadID());
}

CMenu CSymbolMenu::CreateSymbolMenu(int type, int subType, const CString& symbol)
{
    const auto items = frame_.GetFrameManager().GetMenuConfig().BuildSymbolMenu(type, subType, symbol);
    links_.Clear();
    CMenu menu = items ? CMenuBuilder(frame_, links_).Build(*items) : CMenu();
    if (!GetSysParam().trendPage.empty()) menu.Append(text::MyTrendPage, cmd::MyTrendPage);
    if (!GetSysParam().analysisPage.empty()) menu.Append(text::MyAnalysisPage, cmd::MyAnalysisPage);
    for (const Related& each : {kWarrants, kFutures})
        if (frame_.GetLinks().CanOpenLink(GetRelatedLink(each, symbol))) menu.Append(each.caption, each.command);
    SendMessage(frame_.GetSafeHwnd(), WM_ADDORDERITEMS(symbol, menu));
    return menu;
}

std::optional<CString> CSymbolMenu::GetExplanation(CommandId command) const
{
    const CMenuCommandTable::Entry* const entry = links_.Lookup(command);
    return entry ? std::optional(entry->explanation) : std::nullopt;
}

void CSymbolMenu::OpenItem(int place)
{
    const CMenuCommandTable::Entry* const entry = links_.Lookup({cmd::ChooseSymbolMenuLink.first + place});
    if (!entry) return;
    const CString& symbol = frame_.GetMenuSymbol();
    const CPageMap& pages = frame_.GetFrameManager().GetMenuConfig().GetPageMap();
    const CString mapped = entry->caption == CString(text::SymbolTrend) ? pages.GetSymbolTrendLink(symbol) : CString();
    frame_.GetLinks().PostLink(mapped.empty() ? ExpandPlaceholders(entry->link, symbol) : mapped);
}

void CSymbolMenu::OpenOwnPage(SymbolPage page)
{
    frame_.GetSymbolInput().OpenSymbolPage(CString(frame_.GetMenuSymbol()), page);
}

// Empty when there are no such symbols, or no page for them.
CString CSymbolMenu::GetRelatedLink(const Related& related, const CString& symbol) const
{
    CString list;
    CStaticKey(symbol).GetExtAttrField(related.attribute, "V1", list);
    if (list.empty()) return {};
    return FillLink(frame_.GetFrameManager().GetMenuConfig().GetMenuUrlByType(related.urlType),
                    {Replace(list, ".", ",")});
}

void CSymbolMenu::OpenRelated(const Related& related)
{
    const CString& symbol = frame_.GetMenuSymbol();
    frame_.GetLinks().PostLink(GetRelatedLink(related, symbol.substr(0, symbol.find('|'))));
}
