// The menus, commands and settings of a symbol's page.
#include "tick/pane/TickPaneWnd.h"

#include "alerts/price/KyAlertMgr.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "menus/SymbolMenu.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tick.h"
#include "resources/menus/Tick.h"
#include "resources/texts/Tick.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/GroupStripWnd.h"
#include "tick/pane/TickModeData.h"
#include "ui/Menu.h"

#include <algorithm>

namespace
{
// Turns the place of a command within its range into a kind of view: place 0 is tickview::Chart,
// place 2 the kind two after it. GetViewCommand goes the other way.
constexpr int KindAt(int place) { return place + tickview::Chart; }
// The valid price at that point of the screen; none beside a chart's prices.
std::optional<double> FindPriceAt(CPoint onScreen, const CStockKey& key)
{
    constexpr int kPrices = 0;
    const auto* const chart = dynamic_cast<const CTickChartWnd*>(WindowFromPoint(onScreen));
    // The window under the point may be of another class, or a chart that has no plan or no prices
    // yet; each of these gives no price.
    if (!chart || !chart->GetPlan() || !chart->GetPlan()->prices) return std::nullopt;
    const CPoint at = chart->ScreenToClient(onScreen);
    const std::optional<ChartPoint> point = chart->PointToChartPoint(kPrices, at);
    // A point can translate to chart values and still lie outside the price area, so the area is
    // tested as well.
    if (!point || !chart->GetPlan()->layout.price.Contains(at)) return std::nullopt;
    // The chart's price is a whole number without its decimal point. With two decimals, 1234.7 is
    // cut to 1234, and if the key's check leaves that as it is, the result is 12.34.
    return key.CheckLowerPrice(static_cast<int>(point->price)) / std::pow(10.0, key.GetDecimalPt());
}

constexpr CommandId GetViewCommand(int kind) { return {cmd::ChooseTickView.first + kind - tickview::Chart}; }
} // namespace

void CTickPaneWnd::HandleCommands()
{
    using Me = CTickPaneWnd;
    // Not offered beside the Hong Kong view, for which Layout gives the title no height whatever
    // the setting says.
    On(cmd::ShowPaneTitle, &Me::ToggleTitle)
        .When([this] { return IsReady() && !IsViewShown(tickview::HongKong - tickview::Chart); })
        .Checked([this] { return GetSettings().showTitle; });
    On(cmd::ChooseTickView, &Me::OnViewCommand).When(&Me::IsViewOffered).Checked(&Me::IsViewShown);
    On(cmd::SetPriceScale, &Me::SetPriceScale).When(&Me::IsReady).Checked(&Me::HasPriceScale);
    On(cmd::AddToList, [this] { AddToSymbolList(*this, GetSymbolId()); }).When([this] { return key_ != nullptr; });
    On(cmd::InsertSymbol,
       [this] { // one that this pane has refused, too
           AddToSymbolList(*this, GetOwnerFrame(*this)->GetSymbolInput().GetSymbol());
       })
        .When([this] { return key_ != nullptr; });
    On(cmd::SymbolAlert, &Me::SetUpAlert).When([this] { return key_ != nullptr; });
}

// For the symbol whose menu was opened: that of the page, or one of a list among its views.
void CTickPaneWnd::SetUpAlert()
{
    CKyAlertMgr* const alerts = GetKyAlertMgr();
    CMainFrame* const main = GetOwnerFrame(*this);
    // OnContextMenu and ShowSymbolMenu leave the symbol with the main window before they open a
    // menu; without a main window the pane's own symbol is used.
    const CString shown = main ? main->GetMenuSymbol() : GetSymbolId();
    // Keeps what stands before the first bar. The bar added to the searched text makes the search
    // succeed for a plain symbol too: "A|B" and "A" both give "A". The exchange empties
    // pointedPrice_, so a price serves for one alert.
    if (alerts) alerts->SetupAlert(Left(shown, Find(shown + "|", "|")), std::exchange(pointedPrice_, {}), main);
}

void CTickPaneWnd::OnViewCommand(int place) { ChooseView(KindAt(place)); }

// ResolveKind replaces a kind that is not offered by another one, so getting the same kind back
// means that it is offered.
bool CTickPaneWnd::IsViewOffered(int place) const { return IsReady() && ResolveKind(KindAt(place)) == KindAt(place); }

// shown_ holds no null pointers, so a kind for which no view exists counts as not shown.
bool CTickPaneWnd::IsViewShown(int place) const { return std::ranges::count(shown_, GetView(KindAt(place))) > 0; }

bool CTickPaneWnd::HasPriceScale(int place) const { return GetSettings().yScale == CTickModeData::BySymbol + place; }

void CTickPaneWnd::ToggleTitle()
{
    // Only places change with the title, so Layout is enough and the views need no rebuilding.
    GetSettings().showTitle = !GetSettings().showTitle;
    Layout();
    MarkPageModified(PageChange::Content);
}

void CTickPaneWnd::SetPriceScale(int place)
{
    if (HasPriceScale(place)) return;
    GetSettings().yScale = CTickModeData::BySymbol + place;
    TellChartOptions();
    MarkPageModified(PageChange::View);
}

void CTickPaneWnd::TellChartOptions()
{
    // An unfinished drawing action is cancelled before the views take over the new options, which
    // may change the scale it was begun on.
    if (activeChild_) activeChild_->CancelToolAction();
    for (CTickChildWnd* const view : shown_)
        view->OnChartOptionsChanged();
}

// --- Settings

void CTickPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    // Settings of another kind of pane fail the cast and are ignored.
    const auto* const edited = dynamic_cast<const CTickModeData*>(&changed);
    if (!edited || !GetModeData()) return;
    CTickModeData& settings = GetSettings();
    // A full copy, needed three times: to restore parts below, to detect a new layout, and for
    // ApplySettings to see what differs.
    const CTickModeData former = settings;
    settings.CopyFrom(*edited);
    // Assigns only the TickViewOptions part of the settings, which undoes what CopyFrom may have
    // done to it. It must therefore follow CopyFrom.
    static_cast<TickViewOptions&>(settings) = former;
    // Settings without a symbol mean that the pane keeps the one it has.
    if (settings.symbolID.empty()) settings.symbolID = former.symbolID;
    // A newly chosen layout ends the temporary single view; otherwise the override would go on
    // hiding it.
    if (settings.layout != former.layout) settings.layoutOverride = 0;
    MarkPageModified(PageChange::Content);
    // A pane that is not ready just keeps the settings.
    if (IsReady()) ApplySettings(former);
}

void CTickPaneWnd::ApplySettings(const CTickModeData& former)
{
    const CTickModeData& settings = GetSettings();
    const bool hasOtherList = settings.watchListID != former.watchListID;
    const bool hasOtherSymbol = settings.symbolID != former.symbolID;
    // The list is loaded before the symbol is bound, since BindSymbol takes the first entry of the
    // list when no symbol is set.
    if (hasOtherList) LoadList();
    if (hasOtherSymbol && IsActive()) BindSymbol();
    groups_->ReloadGroups();
    OnFontChanged();
    // The cast limits the comparison to the chart options, so a change elsewhere in the settings
    // does not disturb the charts.
    if (static_cast<const TickChartOptions&>(settings) != former) TellChartOptions();
    UpdateTimers();
    RefreshFrameTitles();

    // The calls below reach other windows and may end this pane, hence the test of self before
    // each further step. The two flags are locals and stay readable.
    const WndPtr<CTickPaneWnd> self(this);
    if (hasOtherList) LinkSymbolList();
    if (self && hasOtherSymbol) PublishSymbol();
    if (self && (hasOtherList || hasOtherSymbol)) SyncActiveFrame();
}

// --- Menus

void CTickPaneWnd::OnContextMenu(CPoint onScreen)
{
    if (!IsReady()) return;
    CMenu menu(menu::TickPane);
    menu.Find(cmd::ScaleFixed)->caption = Format(text::FixedScale, GetSettings().percent);
    CMenu views;
    // The submenu keeps the order of the tabs, as both come from offered_.
    for (const int kind : offered_)
        views.Append(GetViewName(kind), GetViewCommand(kind));
    // Without views to offer, the entry goes as a whole, so that no empty submenu opens.
    if (views.IsEmpty()) menu.Remove(cmd::TickViews);
    else menu.Find(cmd::TickViews)->popup = views;

    if (CMainFrame* const main = GetOwnerFrame(*this)) main->SetMenuSymbol(GetSymbolId());
    // Worked out before the menu opens, while the window under the point is still the chart.
    pointedPrice_ = key_ ? FindPriceAt(onScreen, *key_) : std::nullopt;
    const WndPtr<CTickPaneWnd> self(this);
    ShowContextMenu(std::move(menu), onScreen);
    // A price that no alert has taken is dropped, so that it cannot turn up in a later one. The
    // pane may have ended while the menu was open.
    if (self) pointedPrice_.reset();
}

void CTickPaneWnd::ShowSymbolMenu(const CString& shown, CPoint onScreen)
{
    // The reference may point into a view whose content changes while the menu is open; the copy
    // stays valid.
    const CString symbol = shown;
    CMainFrame* const main = GetOwnerFrame(*this);
    if (!main || !IsReady()) return;
    // The list's text is joined to the symbol except for a list of type kListSymbols, which
    // contributes an empty text.
    main->SetMenuSymbol(
        JoinSymbolText(symbol, GetSettings().watchListID.GetType() == kListSymbols ? CString() : GetListText()));
    TrackSymbolMenu(*this, symbol, onScreen);
}
