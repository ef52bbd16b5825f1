/*
 * Shows one page of a symbol list as a grid of day charts with a common scale and, if wanted, a
 * benchmark's line. The settings in the pane hold the list, the grid and the first symbol; the
 * pool here holds the keys of the symbols on the page. Initialise makes the list and calls
 * SubscribePage, which fills the pool, reads the cells and then computes scale and layout in that
 * order. Scrolling, turning and jumping to a symbol all end in ScrollTo and so take the same way.
 * Notifications read again only the cells they concern.
 */
#include "market/grid/MultiChartBase.h"

#include "draw/ColorSet.h"
#include "draw/SymbolStates.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "market/grid/MultiChartPaneWnd.h"
#include "panes/OwnerColors.h"
#include "panes/Turning.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Quotes.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"

namespace
{
constexpr int kBar = 16;
constexpr int kSmaller = -1;

// Room after the close, for trades that are told late.
int GetTailMinutes(const CStockKey& key, bool hasBenchmark)
{
    constexpr int kIndexes[] = {kTypeMarketIndex, kTypeSectorIndex, kTypeSubIndex, kTypeEmergingIndex, kTypeIndex};
    // Beside a benchmark a chart gets the same 10 minutes as an index, whatever its own type is.
    return hasBenchmark || std::ranges::count(kIndexes, key.GetSymbolType()) ? 10 : 7;
}
} // namespace

CMultiChartBase::CMultiChartBase(CMultiChartPaneWnd& pane) : pane_(pane)
{
    using Me = CMultiChartBase;
    // Both bars can share one handler because ComputeLayout shows at most one of them.
    On(kVertical, WM_VSCROLL, &Me::OnScroll);
    On(kHorizontal, WM_HSCROLL, &Me::OnScroll);
    On(kCycle, &Me::ToggleCycle);
}

// Done here so that OnDestroy still reaches this class and finds its members alive.
CMultiChartBase::~CMultiChartBase() { DestroyWindow(); }

bool CMultiChartBase::OnCreate()
{
    constexpr int kRotationImage = 6;
    const int kind = GetOwnerColorSet(*this).GetKind();
    if (!CToolPaneBase::OnCreate() || !vertical_.Create(*this, kVertical.value, kind) ||
        !horizontal_.Create(*this, kHorizontal.value, kind) || !cycle_.Create(*this, kCycle.value))
        return false;
    cycle_.InitBitmap(bitmap::ViewButtons, {kBar, kBar}, kRotationImage);
    cycle_.SetToolTip(text::Rotate);
    return true;
}

void CMultiChartBase::OnDestroy()
{
    // The marks are filed under the window's handle, so they are given up while the handle still
    // exists.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd());
    CToolPaneBase::OnDestroy();
}

// --- Its symbols

GridPages CMultiChartBase::GetPages() const
{
    const CMultiChartModeData& settings = pane_.GetMultiChartModeData();
    const int count = list_ ? list_->GetCount() : 0;
    // A stored start that lies outside the list, say 50 when only 40 symbols are left, counts as
    // 0; the setting itself is not touched.
    return {.count = count,
            .columns = settings.col,
            .rows = settings.row,
            .start = settings.screenStart >= 0 && settings.screenStart < count ? settings.screenStart : 0};
}

CString CMultiChartBase::GetCellSymbol(int cell) const
{
    // Cell 2 of a page that starts at 9 shows number 11 of the list. A cell beyond the visible
    // ones has an empty symbol.
    return cell < GetVisibleCount() ? list_->GetSymbolID(GetPages().start + cell) : CString();
}
CStockKey* CMultiChartBase::GetCellKey(int cell) const { return pool_.GetPoolStockKey(GetCellSymbol(cell)); }

CStockKey* CMultiChartBase::GetBenchmarkKey() const
{
    const CMultiChartModeData& settings = pane_.GetMultiChartModeData();
    // Null stands for no benchmark, and the callers test for it.
    return settings.mark ? pool_.GetPoolStockKey(settings.markID) : nullptr;
}

void CMultiChartBase::Initialise()
{
    CMultiChartModeData& settings = pane_.GetMultiChartModeData();
    // A copy is resolved and written back afterwards, so the settings name the list that was
    // really created.
    CListID found = settings.listID;
    GetStockMgr()->ResolveListID(found);
    list_ = GetStockMgr()->CreateList(found);
    settings.SetListID(found);
    // Only now, since the symbols of the cells are read from the new list.
    SubscribePage();
    UpdateCycleTimer();
}

void CMultiChartBase::Unsubscribe()
{
    // Keys and timer stop together; Initialise is what brings both back.
    pool_.ClearPoolStockKey();
    turn_.Stop();
}

void CMultiChartBase::FollowList()
{
    if (!list_ || list_->IsUpToDate()) return;
    // Must be read before Initialise replaces the list, for the page is to follow this symbol to
    // its new place.
    const CString first = GetCellSymbol(0);
    Initialise();
    const int place = list_ ? list_->FindSymbol(first) : -1;
    // If the symbol moved from 5 to 23 in a list of 30 with nine cells, its page starts at 23 / 9
    // * 9 = 18. If it has left the list, the first page is shown.
    ScrollTo(place < 0 ? 0 : GetPages().GetStartFor(place));
}

// The symbols of the next page are known before those of this one are left: one that stays keeps its data.
void CMultiChartBase::SubscribePage()
{
    const CMultiChartModeData& settings = pane_.GetMultiChartModeData();
    // Never read: the copy only holds the old page's keys until this method returns, so it must be
    // made before the pool is cleared.
    const CStockkeyPoolMgr former = pool_;
    pool_.ClearPoolStockKey();
    const auto follow = [this](const CString& symbol) {
        // An empty symbol, or one that the pool does not add, is passed over without a request.
        if (symbol.empty() || !pool_.AddPoolStockKey(symbol)) return;
        CStockKey& key = *pool_.GetPoolStockKey(symbol);
        key.UpdateQuote();
        key.UpdateTick(tick::Minutes);
    };
    for (int cell = 0; cell < GetVisibleCount(); ++cell)
        follow(GetCellSymbol(cell));
    if (settings.mark) follow(settings.markID);
    // The number belongs to a cell of the former page and would light up another symbol's name.
    hovered_.reset();
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd());
    // Runs over all cells, not just the visible ones, so that those without a symbol now are
    // cleared.
    for (int cell = 0; cell < std::ssize(cells_); ++cell)
        ReadCell(cell);
    benchmark_ = GetBenchmarkKey() ? ReadDayCourse(*GetBenchmarkKey()) : DayCourse();
    // The scale comes before the layout, which measures the width of the percent label by it.
    ComputeScale();
    ComputeLayout();
}

void CMultiChartBase::ReadCell(int cell)
{
    CMultiChartCell& chart = cells_[static_cast<std::size_t>(cell)];
    const CStockKey* const key = GetCellKey(cell);
    if (key) chart.SetSymbol(*key, GetTailMinutes(*key, pane_.GetMultiChartModeData().mark));
    else chart.Clear();
}

// A notification draws one chart again, unless it moves the scale of all, or the headers need other room.
void CMultiChartBase::OnDataNotify(const RvNotify& notify)
{
    if (!pool_.DoRvSDataNotify(notify)) return;
    // With other codes the notification counts for all cells that have a key.
    const bool isOfOneSymbol = notify.code == RvCode::SymbolChange || notify.code == RvCode::SymbolTick ||
                               notify.code == RvCode::SymbolTickListChange;
    const auto concerns = [&](const CStockKey* key) {
        return key && (!isOfOneSymbol || key->IsMyID(notify.GetSymbol()));
    };
    const bool isOfBenchmark = concerns(GetBenchmarkKey());
    if (isOfBenchmark) benchmark_ = ReadDayCourse(*GetBenchmarkKey());
    std::vector<int> changed;
    bool hasOtherHeader = false;
    for (int cell = 0; cell < GetVisibleCount(); ++cell) {
        if (!concerns(GetCellKey(cell))) continue;
        ReadCell(cell);
        changed.push_back(cell);
        // Only a need for more room counts here; headers that could shrink wait for the next full
        // layout.
        hasOtherHeader |= ComputeHeaderMode(cell) > headerMode_;
        // A badge that appears or vanishes changes the places inside its chart, and these are set
        // only by ComputeLayout.
        hasOtherHeader |= FindStateBadge(*GetCellKey(cell)).has_value() != GetCell(cell).HasBadge();
    }
    // Kept because ComputeScale overwrites it, and a new scale moves the lines of all charts.
    const double scale = halfScale_;
    ComputeScale();
    if (scale != halfScale_ || hasOtherHeader || !isOfOneSymbol) return ComputeLayout();
    // The benchmark's line may stand in several charts, so redrawing the changed cells alone would
    // not do.
    if (isOfBenchmark) return pane_.InvalidateOrDefer(*this, GetClientRect());
    for (const int cell : changed)
        pane_.InvalidateOrDefer(*this, GetCell(cell).GetRect());
}

// --- The scale that all share

// Only a benchmark that trades at the same hours stands in a chart.
bool CMultiChartBase::OverlapsBenchmark(const CStockKey& key) const
{
    const CStockKey* const benchmark = GetBenchmarkKey();
    if (!benchmark || benchmark->GetTradingDate() != key.GetTradingDate()) return false;
    const std::vector<SessionHours> own = CTimeAxis(BuildTradeSessions(key)).GetSessions();
    const std::vector<SessionHours> others = CTimeAxis(BuildTradeSessions(*benchmark)).GetSessions();
    return std::ranges::any_of(own, [&](const SessionHours& a) {
        // The ends count too: hours until 13:30 and others from 13:30 on overlap.
        return std::ranges::any_of(others, [&](const SessionHours& b) { return a.start <= b.end && b.start <= a.end; });
    });
}

void CMultiChartBase::ComputeScale()
{
    double largest = 0;
    bool hasCourse = false, hasBenchmark = false;
    for (int cell = 0; cell < GetVisibleCount(); ++cell) {
        const CStockKey* const key = GetCellKey(cell);
        const DayCourse& course = GetCell(cell).GetCourse();
        hasCourse |= !course.points.empty();
        hasBenchmark |= key && OverlapsBenchmark(*key);
        largest = std::max(largest, course.GetLargestChange());
    }
    // The benchmark widens the scale only if at least one visible chart draws it; otherwise a line
    // nobody sees would flatten the others.
    if (hasBenchmark) {
        hasCourse |= !benchmark_.points.empty();
        largest = std::max(largest, benchmark_.GetLargestChange());
    }
    // 0 means that there is no course to draw yet.
    halfScale_ = hasCourse ? GetWholePercentScale(largest) : 0;
}

// --- Places

void CMultiChartBase::OnColourSetChanged()
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    vertical_.ColorSetChange(colors.GetKind());
    horizontal_.ColorSetChange(colors.GetKind());
    cycle_.ColorSetChange(colors.GetKind());
}

void CMultiChartBase::ComputeLayout()
{
    // Below these sizes the charts shrink no further and run past the window's edge instead.
    constexpr int kLeastWidth = 30, kLeastHeight = 20;
    const GridPages pages = GetPages();
    const CMultiChartModeData& settings = pane_.GetMultiChartModeData();
    const CModeFontSet& fonts = pane_.GetFonts();
    const CFontRef& digits = fonts.GetFont(FontKind::Digits, kSmaller);
    CRect room = GetClientRect();

    // A single row scrolls across and several rows scroll down; when the whole list fits, neither
    // bar is shown.
    const bool isLevel = pages.IsPaged() && pages.IsLevel(), isUpright = pages.IsPaged() && !pages.IsLevel();
    horizontal_.ShowWindow(isLevel);
    vertical_.ShowWindow(isUpright);
    cycle_.ShowWindow(pages.IsPaged());
    CFlatScrollbar& bar = isLevel ? horizontal_ : vertical_;
    // For 50 symbols in nine cells the range ends at 49 with a page of 9, so the last position is
    // 41, the same as GetLastStart.
    bar.SetScrollInfo({.most = pages.count - 1, .page = pages.GetCellCount(), .position = pages.start});
    const CRect corner{room.right - kBar, room.bottom - kBar, room.right, room.bottom};
    cycle_.MoveWindow(corner);
    horizontal_.MoveWindow({room.left, corner.top, corner.left, room.bottom});
    vertical_.MoveWindow({corner.left, room.top, room.right, corner.top});
    // Just the side where a bar stands gives up room; the button's corner lies within that strip.
    if (isLevel) room.bottom = corner.top;
    if (isUpright) room.right = corner.left;

    room = room.Inflate(-1, -1);
    room.left += digits.GetTextExtent("0.").cx;
    // The scale counts hundredths of a percent: 300 gives "-3%". The lower label is measured
    // because its sign makes it the wider one.
    labelWidth_ = digits.GetTextExtent(Format("%.f%%", -halfScale_ / 100)).cx;
    // With the room starting at 15, a label of 25 and a time text of 30, the first column begins
    // at 15 + 25 - 15 + 1 = 26.
    const int left = room.left + labelWidth_ - digits.GetTextExtent("00:00").cx / 2 + 1;
    const int width = std::max((room.right - left) / pages.columns, kLeastWidth);
    const int height = std::max(room.Height() / pages.rows, kLeastHeight);
    // Begins at the smallest and grows with each cell, so the neediest header sets the mode for
    // all.
    headerMode_ = CMultiChartCell::OneRow;
    for (int cell = 0; cell < std::ssize(cells_); ++cell) {
        CMultiChartCell& chart = cells_[static_cast<std::size_t>(cell)];
        const CStockKey* const key = GetCellKey(cell);
        // In three columns cell 5 stands in column 5 % 3 = 2 and row 5 / 3 = 1, both counted from
        // 0.
        const CPoint at{left + cell % pages.columns * width, room.top + cell / pages.columns * height};
        const bool isShown = cell < pages.GetShownCount();
        chart.Layout(isShown ? CRect{at.x, at.y, at.x + width, at.y + height} : CRect(),
                     fonts,
                     key && FindStateBadge(*key),
                     settings.volChart);
        if (key) headerMode_ = std::max(headerMode_, ComputeHeaderMode(cell));
    }
    Invalidate();
}

CMultiChartCell::HeaderMode CMultiChartBase::ComputeHeaderMode(int cell) const
{
    // The cell must have a key; both callers make sure of it first.
    return GetCell(cell).ComputeHeaderMode(*GetCellKey(cell), pane_.GetFonts(), GetCellName(cell));
}

CString CMultiChartBase::GetCellName(int cell) const
{
    const bool hasCode = pane_.GetMultiChartModeData().showSymbolID;
    return ConvertSymbolID(GetCellSymbol(cell), hasCode ? SymbolNaming::NameAndCode : SymbolNaming::Name);
}

CRect CMultiChartBase::GetNameRect(int cell) const
{
    return GetCell(cell).GetNameRect(pane_.GetFonts(), GetCellName(cell));
}

// --- Pages

void CMultiChartBase::ScrollTo(int start)
{
    // Without this every call would empty the pool and subscribe to the same page again.
    if (start == GetPages().start) return;
    // Has to be stored before SubscribePage, which finds the page's symbols through this setting.
    pane_.GetMultiChartModeData().screenStart = start;
    pane_.SetPageModified(PageChange::View);
    SubscribePage();
}

void CMultiChartBase::ShowSymbol(const CString& id)
{
    const int place = list_ ? list_->FindSymbol(id) : -1;
    // A symbol that the list does not hold leaves the page as it is.
    if (place >= 0) ScrollTo(GetPages().GetStartFor(place));
}

void CMultiChartBase::ToggleCycle()
{
    // A reference, so the change lands in the pane's settings, from which UpdateCycleTimer then
    // reads.
    bool& cycles = pane_.GetMultiChartModeData().cycleMode;
    cycles = !cycles;
    pane_.SetPageModified(PageChange::Content);
    UpdateCycleTimer();
    // The click gave the focus to the button; the pane takes it back.
    pane_.SetFocus();
}

void CMultiChartBase::UpdateCycleTimer()
{
    constexpr int kSecond = 1000;
    const CMultiChartModeData& settings = pane_.GetMultiChartModeData();
    // Sets the button too, because Initialise comes here with settings that no click has changed.
    cycle_.SetCheck(settings.cycleMode);
    if (settings.cycleMode) turn_.Start(settings.cycleTime * kSecond);
    else turn_.Stop();
}

void CMultiChartBase::TurnPage()
{
    // The timer runs on even when all fits or a change is not allowed now; that turn is merely
    // left out.
    if (!GetPages().IsPaged() || !MayChangeByItself(*this)) return;
    // One row of four with 10 symbols goes from 4 to 6, the last full page, and from there back to
    // 0.
    ScrollTo(GetPages().GetStartAfterTurn());
    OnTurned();
}

// --- The mouse

std::optional<int> CMultiChartBase::FindCell(CPoint at) const
{
    for (int cell = 0; cell < GetVisibleCount(); ++cell) {
        // Only the name reacts to the mouse, and only where the symbol has a key.
        if (GetCellKey(cell) && GetNameRect(cell).Contains(at)) return cell;
    }
    return {};
}

void CMultiChartBase::SetHovered(std::optional<int> cell)
{
    // Stored before the comparison; moves within the same name then end here and paint nothing.
    const std::optional<int> former = std::exchange(hovered_, cell);
    if (former == cell) return;
    for (const std::optional<int>& changed : {former, cell}) {
        if (changed) InvalidateRect(GetNameRect(*changed));
    }
}

void CMultiChartBase::OnMouseMove(Keys keys, CPoint at)
{
    SetHovered(FindCell(at));
    CToolPaneBase::OnMouseMove(keys, at);
}

void CMultiChartBase::OnLButtonDown(Keys keys, CPoint at)
{
    // Activating the frame can destroy this window, and after that no member may be touched.
    const WndPtr<CMultiChartBase> self(this);
    pane_.ActivateFrame();
    if (!self) return;
    // A mark at this point takes the click before the name below it does.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr(); marks && marks->OnClick(*this, at)) return;
    if (const std::optional<int> cell = FindCell(at)) return pane_.LinkSymbol({.symbol = GetCellSymbol(*cell)});
    CToolPaneBase::OnLButtonDown(keys, at);
}

std::function<void()> CMultiChartBase::MakeDoubleClick(CPoint at)
{
    const std::optional<int> cell = FindCell(at);
    if (!cell) return {};
    // The target is put together now, so a page that turns before the call does not change which
    // symbol opens. The window itself must still exist then.
    return [this, target = CPaneWnd::JoinSymbolText(GetCellSymbol(*cell), pane_.GetListText())] {
        if (CMainFrame* const main = GetOwnerFrame(*this))
            main->GetLinks().OpenTypedLink(linktype::MyTrendPage, target);
    };
}

// Whose line it is, or why a symbol does not trade.
std::optional<ToolTip> CMultiChartBase::OnToolHitTest(CPoint at)
{
    for (int cell = 0; cell < GetVisibleCount(); ++cell) {
        const CMultiChartCell& chart = GetCell(cell);
        const CStockKey* const key = GetCellKey(cell);
        if (!key || !chart.GetRect().Contains(at)) continue;
        // The badge goes first, so its meaning is told even where a line passes beneath it.
        if (const auto badge = FindStateBadge(*key); badge && chart.GetBadgeRect().Contains(at))
            return ToolTip{chart.GetBadgeRect(), badge->meaning};
        CString names;
        if (chart.HitTestLine(chart.GetCourse(), halfScale_, at)) names = key->GetName();
        // True only with a benchmark, so its key can be used without a test. Where both lines
        // meet, the tip names both, one below the other.
        if (OverlapsBenchmark(*key) && chart.HitTestLine(benchmark_, halfScale_, at))
            names += (names.empty() ? "" : "\n") + GetBenchmarkKey()->GetName();
        // The tip holds for three by three pixels around the mouse, since a line has no larger
        // area of its own.
        if (!names.empty()) return ToolTip{{at.x - 1, at.y - 1, at.x + 2, at.y + 2}, names};
    }
    return {};
}
