// Menus, keys and typed codes of a K chart pane. There are two layouts of keys: the one whose codes begin with "*", and
// the one with "/".
#include "ta/pane/KChartPaneWnd.h"

#include "base/SysParam.h"
#include "frame/MainFrame.h"
#include "menus/SymbolMenu.h"
#include "pages/FreqCodeMap.h"
#include "panes/ToolMgr.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/menus/Technical.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "ta/charts/TABaseWnd.h"
#include "ta/indicators/IndicatorCatalog.h"
#include "ta/pane/PeriodMenu.h"

namespace
{
// VK_F1 and its successors are consecutive, so FunctionKey(5) is VK_F1 + 4, which is VK_F5.
constexpr int FunctionKey(int number) { return VK_F1 + number - 1; }

// Built anew for each context menu: one popup per group of the catalog, whose items carry the
// command that the catalog gives for their id.
CMenu MakeIndicatorMenu()
{
    CMenu menu;
    for (const IndicatorGroup& group : CIndicatorCatalog::GetGroups()) {
        CMenu& items = menu.AppendPopup(group.name);
        for (const IndicatorEntry& entry : group.entries)
            items.Append(entry.name, CIndicatorCatalog::GetCommand(entry.id));
    }
    return menu;
}

// The tools of the codes from 9 on. Two of them stand for other commands.
constexpr int kFirstToolCode = 9;
// Indexed by the code less kFirstToolCode, so the 23 entries serve codes 9 to 31. Code 11 gives
// entry 2, which is 12, and code 31 gives 20. The two -1 stand at codes 29 and 30, which
// HandleShortcut has to catch in cases of its own.
constexpr int kToolsOfCodes[] = {0, 1, 12, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 13, 14, 15, 16, 17, 18, 19, -1, -1, 20};
} // namespace

void CKChartPaneWnd::HandleInput()
{
    using Me = CKChartPaneWnd;
    // The command is passed on as well because its value is also the id of the button under which
    // the menu opens.
    On(cmd::ChartToolsMenu, [this] { ShowButtonMenu(CMenu(menu::KChartTools), cmd::ChartToolsMenu); });
    On(cmd::ChartPeriodMenu, [this] { ShowButtonMenu(MakePeriodMenu(key_), cmd::ChartPeriodMenu); });
    On(cmd::AddToList, [this] { AddToList(GetSymbolId()); }).When([this] { return key_.IsKnown(); });
    On(cmd::OpenPageByKey, &Me::OnChartCommand);
}

// --- Menus

// A click selects the chart under it, which the commands then mean.
void CKChartPaneWnd::OnContextMenu(CPoint onScreen)
{
    if (!IsReady() || !chart_) return;
    const CPoint at = chart_->ScreenToClient(onScreen);
    // The margin and the title of the compared symbol are tested before the charts: a click there
    // is about a symbol and leaves the selected chart as it was.
    if (chart_->GetMarginRect().Contains(at)) return ShowSymbolMenu(GetSymbolId(), onScreen);
    if (chart_->GetCompareTitleRect().Contains(at))
        return ShowSymbolMenu(GetKChartModeData().GetCompareSymbol(), onScreen);
    // A click that hits no chart keeps the former selection, and the general menu still opens.
    if (const std::optional<int> chart = chart_->HitChart(at)) {
        GetKChartModeData().SetSelectedChart(*chart);
        chart_->RecalcLayout();
    }

    CMenu menu(IsEODIntraday() ? menu::KChartWithoutData : menu::KChart);
    // The item from the resource is replaced whole and keeps only its caption, so that it opens a
    // popup. A menu without the item is left alone.
    if (CMenu::Item* const item = menu.Find(cmd::IndicatorMenu))
        *item = {.caption = item->caption, .popup = MakeIndicatorMenu()};
    if (CMenu::Item* const item = menu.Find(cmd::ChartStyleMenu))
        *item = {.caption = item->caption, .popup = MakeStyleMenu()};
    RemoveMissingPeriods(menu, key_);
    ShowContextMenu(std::move(menu), onScreen);
}

// The names are read again each time. A style's place in styleNames_ is its offset in the range of
// commands, so the third name gets ApplyChartStyle.first + 2, and the order must still be the same
// when the command is carried out.
CMenu CKChartPaneWnd::MakeStyleMenu()
{
    CMenu menu;
    ReadStyleNames();
    for (int place = 0; place < std::ssize(styleNames_); ++place)
        menu.Append(EscapeMenuText(styleNames_[place]), {cmd::ApplyChartStyle.first + place});
    menu.AppendSeparator();
    const CMenu fixed(menu::KChartStyles);
    std::ranges::copy(fixed.GetItems(), std::back_inserter(menu.GetItems()));
    return menu;
}

// The value of the button's command must be the id of a child of this pane, as CreateChildren
// arranges, since the result of GetDlgItem is used at once. The menu hangs from the lower left
// corner of the button. The main frame owns it, or the pane itself where there is no frame.
void CKChartPaneWnd::ShowButtonMenu(CMenu menu, CommandId button)
{
    ActivateFrame();
    const CRect below = GetDlgItem(button.value)->GetWindowRect();
    CMainFrame* const frame = GetOwnerFrame(*this);
    menu.TrackPopupMenu({below.left, below.bottom}, frame ? static_cast<CWnd&>(*frame) : *this);
}

// The pages about the symbol are the main window's, and so are their commands.
void CKChartPaneWnd::ShowSymbolMenu(const CString& symbol, CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame || symbol.empty()) return;
    ActivateFrame();
    // The frame learns the symbol before the menu is made, because ExecuteCommand below passes it
    // no symbol.
    frame->SetMenuSymbol(JoinSymbolText(symbol, GetListText()));
    CMenu menu = frame->GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(symbol));
    menu.AppendSeparator();
    // The clicked symbol may be the pane's own or the compared one, and this decides which of the
    // two the dialog replaces. If both are the same, it is the pane's own.
    menu.Append(text::ChartOtherSymbol, symbol == GetSymbolId() ? cmd::ChooseChartSymbol : cmd::ChooseComparedSymbol);
    menu.Append(text::AddToList, cmd::AddToList);
    AppendAlertMenu(menu);

    // The pane can be destroyed while the menu is open, so its members may be used again only
    // after self has been tested.
    const WndPtr<CKChartPaneWnd> self(this);
    const std::optional<CommandId> chosen = menu.ChooseFromPopupMenu(onScreen, *frame);
    if (!chosen || !self || !IsReady()) return;
    // Handled here because the handler in HandleInput would add the pane's own symbol, while the
    // click may have been on the compared one.
    if (chosen->value == cmd::AddToList.value) AddToList(symbol);
    else frame->ExecuteCommand(*chosen);
}

void CKChartPaneWnd::AddToList(const CString& symbol)
{
    GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(this, symbol, GetKChartModeData().GetListID()->GetID());
}

// --- Keys

bool CKChartPaneWnd::IsToolActive() { return GetToolMgr() && GetToolMgr()->GetActiveToolKind() != kPointerTool; }

// These would begin a symbol otherwise.
bool CKChartPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    // The text stays empty unless the chart itself has the focus, so characters typed elsewhere
    // are left to the base class. A space is wanted in both layouts, the three signs only in the
    // one with "/".
    const auto* const typed = chart_ && chart_->HasFocus() ? msg.Get(WM_CHAR) : nullptr;
    const CString text = typed ? std::get<CString>(*typed) : CString();
    return text == " " || (GetSysParam().hasSlashKeys && (text == "+" || text == "-" || text == "*")) ||
           CPaneWnd::WantsKeyMessage(msg);
}

// Only the code of the key is passed on, without held keys, so the bindings that need Control
// cannot fit here: F3 switches the marks of the overlays and not the grid.
CPaneWnd::HotKey CKChartPaneWnd::OnHotKey(int key)
{
    return GetSysParam().hasSlashKeys && OnKeyDownLayout1({.code = key}) ? HotKey::Taken : HotKey::PassOn;
}

bool CKChartPaneWnd::OnChartKey(Key key)
{
    // With Alt only F5 means something, and only while no tool is active. The other combinations
    // end here, or the layouts, which do not look at Alt, would take them for plain keys.
    if (key.held.alt) {
        if (key.code != FunctionKey(5) || IsToolActive()) return false;
        ToggleCoord();
        return true;
    }
    return GetSysParam().hasSlashKeys ? OnKeyDownLayout1(key) : OnKeyDownLayout0(key);
}

// While a tool is active, Control with plus or minus changes the width of the bars. Otherwise
// Control with the arrows does, so that the arrows stay free for the tool. The result is that of
// the command, unlike in OnKeyDownLayout1.
bool CKChartPaneWnd::OnKeyDownLayout0(Key key)
{
    const bool hasTool = IsToolActive();
    if (key.held.control && key.code == (hasTool ? VK_ADD : VK_LEFT)) return ExecuteCommand(cmd::WiderBars);
    if (key.held.control && key.code == (hasTool ? VK_SUBTRACT : VK_RIGHT)) return ExecuteCommand(cmd::NarrowerBars);
    return !hasTool && key.code == VK_HOME && ExecuteCommand(cmd::UsualBars);
}

// The first binding that fits decides. The key then counts as taken, whatever ExecuteCommand
// returns.
bool CKChartPaneWnd::OnKeyDownLayout1(Key key)
{
    // A binding either flips the setting that look points to or, where look is null, runs its
    // command.
    struct Binding {
        int key;
        CommandId command{0};
        bool CKChartModeData::*look = nullptr;
        bool needsControl = false;
        bool worksWithTool = false;
    };
    // The order matters: a binding without needsControl also fits when Control is held. Control+F3
    // must therefore meet the grid before the plain F3 entry, which would otherwise take both.
    static constexpr Binding kBindings[] = {
        {.key = VK_PRIOR, .command = cmd::PreviousSymbol, .worksWithTool = true},
        {.key = VK_NEXT, .command = cmd::NextSymbol, .worksWithTool = true},
        {.key = VK_ADD, .command = cmd::WiderBars, .worksWithTool = true},
        {.key = VK_SUBTRACT, .command = cmd::NarrowerBars, .worksWithTool = true},
        {.key = FunctionKey(2), .command = cmd::InspectChart, .worksWithTool = true},
        {.key = VK_HOME, .command = cmd::UsualBars, .needsControl = true, .worksWithTool = true},
        {.key = 'D', .look = &CKChartModeData::averageStartMarks, .needsControl = true},
        {.key = 'M', .look = &CKChartModeData::averageAxisMarks, .needsControl = true},
        {.key = FunctionKey(3), .look = &CKChartModeData::showGrid, .needsControl = true},
        {.key = FunctionKey(4), .command = cmd::ShowHighLowPrices, .needsControl = true},
        {.key = FunctionKey(10), .look = &CKChartModeData::titleExtra, .needsControl = true},
        {.key = FunctionKey(3), .look = &CKChartModeData::overlayAxisMarks},
        {.key = FunctionKey(6), .command = cmd::ChooseChartSymbol},
        {.key = FunctionKey(7), .command = cmd::AddSubChart},
        {.key = FunctionKey(8), .command = cmd::EditChartIndicator},
        {.key = FunctionKey(9), .command = cmd::EnlargeChart},
        {.key = FunctionKey(12), .command = cmd::EditChartParameters},
        {.key = VK_MULTIPLY, .command = cmd::DataFrequency},
    };
    // With an active tool only the first six bindings can fit, as they alone have worksWithTool.
    const auto fits = [&](const Binding& each) {
        return each.key == key.code && (key.held.control || !each.needsControl) &&
               (each.worksWithTool || !IsToolActive());
    };
    const auto binding = std::ranges::find_if(kBindings, fits);
    if (binding == std::end(kBindings)) return false;
    if (binding->look) Toggle(binding->look);
    else ExecuteCommand(binding->command);
    return true;
}

// In the layout with "/", the keys of the workspaces arrange the charts of the program's own pages.
bool CKChartPaneWnd::OnChartCommand(int place)
{
    // Places 0 to 8 show one to nine charts, place 9 switches the coordinates, and higher ones
    // switch the adjusted prices.
    constexpr int kCounts = 9;
    if (!GetSysParam().hasSlashKeys || !IsSystemPage() || HasSeveralPanes()) return false;
    if (place < kCounts) ShowCharts(place + 1);
    else if (place == kCounts) ToggleCoord();
    else ToggleAdjusted();
    return true;
}

// False means that the code is no chart code or the pane is not ready. Once a code is found the
// result is true, even if the command itself did nothing.
bool CKChartPaneWnd::HandleShortcut(const CString& code)
{
    const std::optional<int> index = CFreqCodeMap(CodeFamily::Chart).Lookup(code);
    if (!index || !IsReady()) return false;
    switch (*index) {
    case 0: AskForPeriod(); break;
    case 1: AskForChartType(); break;
    case 2: ExecuteCommand(cmd::EditChartIndicator); break;
    case 3: ExecuteCommand(cmd::EditChartParameters); break;
    case 4: ExecuteCommand(cmd::AddSubChart); break;
    case 5: ExecuteCommand(cmd::RemoveChart); break;
    case 6: Toggle(&CKChartModeData::showGrid); break;
    case 7: ExecuteCommand(cmd::ShowHighLowPrices); break;
    case 8: ExecuteCommand(cmd::InspectChart); break;
    case 29: Toggle(&CKChartModeData::overlayAxisMarks); break;
    case 30: ExecuteCommand(cmd::ChooseChartSymbol); break;
    // Code 12 takes entry 3 and so runs DrawingTools.first + 2. The table ends at code 31, so a
    // higher code in the map needs an entry there or a case above.
    default: SelectTool({cmd::DrawingTools.first + kToolsOfCodes[*index - kFirstToolCode]});
    }
    return true;
}
