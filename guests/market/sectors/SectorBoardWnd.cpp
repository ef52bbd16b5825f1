/*
 * Arranges the sector table, the column chart below it and the tabs that choose what is compared.
 * Settings stay with the pane: a chosen tab or the timer only hands it a new type, and
 * OnTypeChanged brings tabs, table and chart into line with it. Layout shares out the height and
 * decides which of the three are visible.
 */
#include "market/sectors/SectorBoardWnd.h"

#include "draw/ColorSet.h"
#include "market/sectors/SectorPaneWnd.h"
#include "panes/OwnerColors.h"
#include "panes/Turning.h"
#include "ui/DC.h"

namespace
{
using Data = CSectorModeData;
constexpr ControlId<CSectorChartTabCtrl> kTabs{8426};
} // namespace

CSectorBoardWnd::CSectorBoardWnd(CSectorPaneWnd& pane)
    : pane_(pane), table_(std::make_unique<CSectorGridWnd>(pane)), chart_(std::make_unique<CSectorBarChartWnd>(pane))
{
    On(kTabs, KTN_SELCHANGE, &CSectorBoardWnd::OnTabChosen);
    On(kTabs, KTN_ROTATE, &CSectorBoardWnd::OnRotate);
}

CSectorBoardWnd::~CSectorBoardWnd() { DestroyWindow(); }

bool CSectorBoardWnd::OnCreate()
{
    // The table and chart are created without WS_VISIBLE and stay hidden until Layout shows them.
    // The first failure ends the chain and makes OnCreate fail.
    return chart_->Create({.parent = this, .id = 8420, .style = WS_CHILD, .doubleClicks = true}) &&
           tabs_.Create(*this, kTabs.value) && table_->Create({.parent = this, .id = 8421, .style = WS_CHILD});
}

// Tabs count from 0, types from 1.
void CSectorBoardWnd::OnTabChosen(int tab) { pane_.SetType(tab + 1); }
void CSectorBoardWnd::OnRotate(bool rotates) { pane_.SetChartRotation(rotates); }

void CSectorBoardWnd::FollowSettings()
{
    constexpr int kSecond = 1000;
    const Data& settings = pane_.GetSectorModeData();
    const CColorSet& colors = GetOwnerColorSet(*this);
    tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
    tabs_.SetTabFont(pane_.GetFontRef(FontKind::Text).GetFont());
    tabs_.FillTabs(settings.nationalIndex);
    tabs_.SelectFromSettings(settings);
    tabs_.SetTabRotate(settings.chartRotate);
    // The cycle time is in seconds and the timer gets milliseconds; a time of 0 or less becomes
    // one second.
    if (settings.chartRotate) turn_.Start(std::max(settings.chartCycleTime, 1) * kSecond);
    else turn_.Stop();
    // The table goes first because Layout asks it for its heights, and the chart last so that it
    // measures the size Layout gave it.
    table_->FollowSettings();
    Layout();
    chart_->FollowSettings();
}

// Below the table the chart needs six lines of text, and gets twelve if the table can spare them.
void CSectorBoardWnd::Layout()
{
    constexpr int kLeastLines = 6, kUsualLines = 12;
    const Data& settings = pane_.GetSectorModeData();
    const bool isBelow = settings.layout == Data::kChartBelow;
    // When the chart is not below, it belongs to the table, which is then shown even if showTable
    // is off.
    const bool hasTable = settings.showTable || (settings.showChart && !isBelow);
    const int line = pane_.GetFontRef(FontKind::Text).GetHeight();
    CRect room = GetClientRect();
    bool hasTabs = settings.showChart && settings.showTab && !GetOwnerColorSet(*this).IsMainFrameStyle2();
    const int whole = room.bottom;
    if (hasTabs) room.bottom = std::max(room.bottom - CPaneTabCtrl::kHeight, 0);

    int tableEnd = hasTable ? room.bottom : 0;
    if (settings.showChart && isBelow && hasTable) {
        tableEnd = std::min(table_->GetFullHeight(), room.bottom);
        // With lines of 16, a room of 400 and a full table of 300, the remaining 100 is less than
        // 192, so the table shrinks to 208. A minimum height of 330 would stop it there, and the
        // 70 left are too few for a chart.
        if (room.bottom - tableEnd < kUsualLines * line)
            tableEnd = std::max(room.bottom - kUsualLines * line, std::min(table_->GetMinimumHeight(), room.bottom));
    }
    const bool hasChart = settings.showChart && isBelow && room.bottom - tableEnd > kLeastLines * line;
    // Without a chart its tabs have no use, so the table also takes over their strip.
    if (settings.showChart && isBelow && !hasChart && hasTable) {
        hasTabs = false;
        tableEnd = whole;
    }
    table_->MoveWindow({0, 0, room.right, tableEnd});
    table_->ShowWindow(hasTable);
    chart_->MoveWindow({0, tableEnd, room.right, room.bottom});
    chart_->ShowWindow(hasChart);
    tabs_.MoveWindow({0, room.bottom, room.right, whole});
    tabs_.ShowWindow(hasTabs);
    Invalidate();
}

void CSectorBoardWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
}

void CSectorBoardWnd::OnRowsChanged()
{
    table_->OnRowsChanged();
    chart_->Recompute();
}

void CSectorBoardWnd::OnOrderChanged()
{
    table_->OnOrderChanged();
    // Recompute would redraw only columns whose values differ and could leave the old names in
    // labels_.
    chart_->FollowSettings(); // other names below its bars
}

void CSectorBoardWnd::OnTypeChanged()
{
    tabs_.SelectFromSettings(pane_.GetSectorModeData());
    table_->FollowSettings(); // the title of its chart
    chart_->FollowSettings();
}

void CSectorBoardWnd::OnActiveSectorChanged()
{
    table_->ShowActiveRow();
    // Name colours are asked for while painting, so no new layout is needed.
    chart_->Invalidate();
}

void CSectorBoardWnd::ShowNextType()
{
    // Steps through the types in a circle: 1 leads to 2, and kShareGap, the last, back to 1.
    if (MayChangeByItself(*this)) pane_.SetType(pane_.GetSectorModeData().type % Data::kShareGap + 1);
}
