/*
 * Draws the gains of warrants as curves or as bars and turns clicks on a bar into messages to the
 * parent. New curves, another tab, selection, font or size go through Rebuild, which makes chart
 * records from curves_, lays the chart out and renews the tooltips; OnPaint only draws what is
 * ready. The records keep the order of curves_, so the index of a bar is also the index of its
 * curve, and hit tests, tips and messages rely on that.
 */
#include "quote/warrants/EffectChartWnd.h"

#include "draw/ColorSet.h"
#include "resources/texts/Warrants.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"

namespace
{
using Chart = plot::CPerformanceChart;

constexpr int kTabTop = 4;
constexpr int kTabGap = 5;
constexpr COLORREF kSelected = RGB(0, 255, 0);
constexpr COLORREF kMarker = RGB(255, 0, 0);
} // namespace

CEffectChartWnd::CEffectChartWnd(const CColorSet& colors) : colors_(colors)
{
    On(kTabs, KTN_SELCHANGE, &CEffectChartWnd::OnTabChange);
}

CEffectChartWnd::~CEffectChartWnd() = default;

bool CEffectChartWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD, .doubleClicks = true});
}

bool CEffectChartWnd::OnCreate()
{
    if (!tabs_.Create(*this, kTabs.value)) return false;
    // Inserted in the order of the enum Tab, because ShowsBars compares the index of the selected
    // tab with Bars.
    tabs_.InsertTab(-1, text::ProfitCurves);
    tabs_.InsertTab(-1, text::ProfitBars);
    tabs_.SetCurSel(Curves);
    tabs_.SetTabBitmap(CKYTabCtrl::Place::Above);
    chart_.SetTitle(Chart::Title::Value, text::ProfitPercent);
    return true;
}

void CEffectChartWnd::OnTabChange(int tab)
{
    Rebuild();
    // Only a change that comes from the tabs is reported. SelectTab does not send this message
    // itself.
    NotifyParent(ECN_TABCHOSEN(tab));
}

void CEffectChartWnd::SelectTab(int tab)
{
    // Any number other than Bars, such as one that names no tab, selects the curves.
    tabs_.SetCurSel(tab == Bars ? Bars : Curves);
    Rebuild();
}

void CEffectChartWnd::SetFonts(const CFont& font)
{
    SetFont(font);
    tabs_.SetTabFont(font);
    Rebuild();
}

void CEffectChartWnd::ApplyColours()
{
    tabs_.SetBKColor(colors_.GetKind(), colors_.GetColor(color::Ground));
    Invalidate();
}

void CEffectChartWnd::SetCurves(std::vector<ProfitCurve> curves)
{
    // The same curves again would only cost a new layout and clear the hovered bar.
    if (curves == curves_) return;
    curves_ = std::move(curves);
    Rebuild();
}

void CEffectChartWnd::SetUnit(const CString& unit) { chart_.SetTitle(Chart::Title::Horizontal, unit); }

void CEffectChartWnd::SelectSymbol(const CString& symbol)
{
    // The new symbol is already stored when Rebuild runs, which reads selected_.
    if (std::exchange(selected_, symbol) != symbol) Rebuild();
}

void CEffectChartWnd::OnSize(CSize size)
{
    tabs_.MoveWindow({0, kTabTop, size.cx, kTabTop + CPaneTabCtrl::kHeight});
    Rebuild();
}

// --- What is drawn

void CEffectChartWnd::Rebuild()
{
    std::vector<plot::ChartLineRecord> records;
    for (const ProfitCurve& curve : curves_) {
        // Without the first check a curve with an empty symbol would count as selected when
        // nothing is.
        const bool isSelected = !selected_.empty() && CompareNoCase(curve.symbol, selected_) == 0;
        records.push_back({.value = curve.GetCurrentGain(),
                           .color = isSelected ? kSelected : curve.color,
                           .name = GetSymbolName(curve.symbol),
                           .points = curve.points,
                           .highlighted = isSelected});
    }
    chart_.SetMode(ShowsBars() ? Chart::Mode::Bars : Chart::Mode::Lines);
    chart_.SetViewData(std::move(records));
    CRect room = GetClientRect();
    // In a window lower than the tabs the top stops at the bottom edge, so the room is empty and
    // not upside down.
    room.top = std::min(kTabTop + CPaneTabCtrl::kHeight + kTabGap, room.bottom);
    // Has to come before the tips, which are placed on the rectangles of this layout.
    chart_.Layout(GetFont(), room);

    // The index may belong to another curve now, or to none. It is found again when the mouse next
    // moves.
    hovered_ = -1;
    tips_.DelAllTools();
    if (ShowsBars()) AddBarTips();
    else AddPointTips();
    Invalidate();
}

void CEffectChartWnd::AddBarTips()
{
    for (int bar = 0; bar < std::ssize(curves_); ++bar) {
        // A curve without a gain still gets its tip, with a text in place of the number.
        const double gain = curves_[bar].GetCurrentGain();
        const CString name = ConvertSymbolID(curves_[bar].symbol, SymbolNaming::NameAndCode);
        tips_.AddTool(GetBarRect(bar),
                      name + "," + (gain == kNoReal ? CString(text::NoProfit) : Format(text::ProfitNow, gain)));
    }
}

// The marks of the chosen curve are its points that have a value, in their order. A name may hold anything, so it is
// no part of the pattern.
void CEffectChartWnd::AddPointTips()
{
    const std::vector<CRect> marks = chart_.GetViewHitRects();
    const auto chosen = std::ranges::find(curves_, selected_, &ProfitCurve::symbol);
    if (marks.empty() || chosen == curves_.end()) return;
    const CString name = ConvertSymbolID(chosen->symbol, SymbolNaming::NameAndCode);
    std::size_t mark = 0;
    for (const auto& [price, gain] : chosen->points) {
        // A point without a value has no mark and must not use one up. With gains of 5, none and 8
        // the second mark belongs to the third point. The last check keeps the index inside the
        // list of marks.
        if (price == kNoReal || gain == kNoReal || mark == marks.size()) continue;
        tips_.AddTool(marks[mark++], name + " " + Format(text::ProfitAt, price, gain));
    }
}

void CEffectChartWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CRect client = GetClientRect();
    // OnEraseBkgnd does nothing, so the whole ground has to be filled here, even when there is no
    // curve to draw.
    dc.FillSolidRect(client, colors_.GetColor(color::Ground));
    dc.FillSolidRect({0, 0, client.right, 1}, colors_.GetColor(color::Text));
    if (curves_.empty()) return;
    const auto getColor = [this](color::Slot slot) { return colors_.GetColor(slot); };
    chart_.Draw(dc,
                {.ground = getColor(color::ChartGround),
                 .text = getColor(color::ChartLabel),
                 .grid = getColor(color::ChartGrid),
                 .border = getColor(color::ChartFrame),
                 .marker = kMarker});
    // The rectangle is empty when no bar is hovered and on the tab of the curves, so no line is
    // drawn then.
    if (const CRect bar = GetBarRect(hovered_); !bar.IsEmpty())
        dc.FillSolidRect({bar.left, chart_.GetPlotRect().bottom, bar.right, chart_.GetPlotRect().bottom + 2},
                         getColor(color::ChartLabel));
}

// --- The mouse on a bar. It stands for its whole height, label included, so that a small gain can be hit.

CRect CEffectChartWnd::GetBarRect(int curve) const
{
    // On the tab of the curves the chart's rectangles are marks of points, not bars. With none
    // returned, FindBar gives -1 there and the mouse handlers fall back to their defaults.
    const std::vector<CRect> columns = ShowsBars() ? chart_.GetViewHitRects() : std::vector<CRect>();
    if (curve < 0 || curve >= std::ssize(columns)) return {};
    const CRect& column = columns[curve];
    return {column.left, chart_.GetPlotRect().top, column.right, chart_.GetAxisRect().bottom};
}

int CEffectChartWnd::FindBar(CPoint at) const
{
    for (int bar = 0; bar < std::ssize(curves_); ++bar)
        if (GetBarRect(bar).Contains(at)) return bar;
    return -1;
}

void CEffectChartWnd::Hover(int bar)
{
    // Called for each move of the mouse, so it repaints only when the bar changes.
    if (std::exchange(hovered_, bar) != bar) Invalidate();
}

void CEffectChartWnd::OnLButtonDown(Keys keys, CPoint at)
{
    const int bar = FindBar(at);
    if (bar < 0) return CWnd::OnLButtonDown(keys, at);
    // A copy, because the parent may set new curves while it handles the message, and a reference
    // into curves_ would then be left hanging.
    const CString symbol = curves_[bar].symbol;
    SendMessage(GetParent()->GetSafeHwnd(), WM_CHOOSEWARRANT(symbol));
}

std::function<void()> CEffectChartWnd::MakeDoubleClick(CPoint at)
{
    const int bar = FindBar(at);
    if (bar < 0) return {};
    // The symbol is taken now and not the index, which might mean another curve by the time this
    // runs.
    return [this, symbol = curves_[bar].symbol] { SendMessage(GetParent()->GetSafeHwnd(), WM_OPENWARRANT(symbol)); };
}

void CEffectChartWnd::OnContextMenu(CPoint onScreen)
{
    // The bar is looked up in client coordinates, but the parent gets the point on the screen.
    const int bar = FindBar(ScreenToClient(onScreen));
    if (bar < 0) return CWnd::OnContextMenu(onScreen);
    const CString symbol = curves_[bar].symbol;
    SendMessage(GetParent()->GetSafeHwnd(), WM_WARRANTMENU(symbol, onScreen));
}
