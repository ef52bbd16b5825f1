/*
 * Keeps the rows that the views of price volumes draw. Volumes are gathered in volumes_, by Reload
 * from the start or by ShowNews with what was added; ListSessions joins them to the zoom and
 * orders them into sessions_, and UpdateSessions passes the result on to the buttons and the
 * scrolling. Period and zoom live in the mode data of the pane, not here; without it the view
 * shows one day and cannot be switched. Painting clears and refills tips_, from which
 * OnToolHitTest answers.
 */
#include "tick/prices/TickPVHWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Notify.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Kchart.h"
#include "tick/pane/TickModeData.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

#include <algorithm>

using Period = CPriceVolumes::Period;

CTickPVHWnd::CTickPVHWnd()
{
    On(kConverge, [this] { StepZoom(-1); });
    On(kDiverge, [this] { StepZoom(1); });
    On(kRestore, [this] { SetZoom(0); });
    On(kOneDay, [this] { SetPeriod(Period::OneDay); });
    On(kTenDays, [this] { SetPeriod(Period::TenDays); });
}

bool CTickPVHWnd::OnCreate()
{
    constexpr CSize kCell{16, 16};
    // The base comes first, and the first failure ends the chain before a button is set up.
    if (!CTickRowsWnd::OnCreate() || !tenDays_.Create(*this, kTenDays.value) || !oneDay_.Create(*this, kOneDay.value))
        return false;
    tenDays_.InitBitmap(bitmap::ViewButtons, kCell, 5);
    tenDays_.SetToolTip(text::TenDaysTip);
    oneDay_.InitBitmap(bitmap::ViewButtons, kCell, 4);
    oneDay_.SetToolTip(text::OneDayTip);
    AddButton(tenDays_);
    AddButton(oneDay_);

    struct Item {
        CKYIconButton& button;
        ControlId<CKYIconButton> id;
        int image;
        TextId tip;
    };
    // The items are const, but button is a reference member, so the buttons themselves can still
    // be changed.
    for (const auto& [button, id, image, tip] : {Item{restore_, kRestore, 3, text::ChartUsualWidth},
                                                 Item{diverge_, kDiverge, 2, text::ChartWider},
                                                 Item{converge_, kConverge, 1, text::ChartNarrower}}) {
        if (!button.Create(*this, id.value)) return false;
        button.SetBitmap(bitmap::ViewButtons, image);
        button.SetToolTip(tip);
        AddButton(button);
    }
    OnColorSetChanged();
    return true;
}

// --- What it shows

Period CTickPVHWnd::GetPeriod() const
{
    return GetPaneModeData() ? Period{GetPaneModeData()->pvhFreq} : Period::OneDay;
}

int CTickPVHWnd::GetZoom() const { return GetPaneModeData() ? GetPaneModeData()->pvhZoom : 0; }

void CTickPVHWnd::SetPeriod(Period period)
{
    if (!GetPaneModeData() || period == GetPeriod()) return;
    GetPaneModeData()->pvhFreq = static_cast<int>(period);
    // The other period has its own number of rows, so a zoom picked for the old one is dropped.
    GetPaneModeData()->pvhZoom = 0;
    SetOwnerModified();
    Reload();
}

// Nothing is read again: the rows are only joined anew from volumes_.
void CTickPVHWnd::SetZoom(int zoom)
{
    if (!GetPaneModeData() || zoom == GetZoom()) return;
    GetPaneModeData()->pvhZoom = zoom;
    SetOwnerModified();
    UpdateSessions(Scroll::Center);
}

// A step that would show the same rows is none.
void CTickPVHWnd::StepZoom(int step)
{
    const int rows = volumes_.GetRows(GetPeriod()).fnGetSize();
    // Zoom 0 means that none was picked, so the step starts from the one that fits the rows on
    // view.
    const int zoom = GetZoom() != 0 ? GetZoom() : CPriceVolumes::FindFittingZoom(CountRows());
    const int next = std::clamp(zoom + step, 1, CPriceVolumes::kMostZoom);
    // With 50 rows all on view, a larger zoom gives min(50, capacity) = 50 = CountRows(), and
    // nothing is stored.
    if (std::min(rows, CPriceVolumes::GetZoomCapacity(next)) != CountRows()) SetZoom(next);
}

bool CTickPVHWnd::IsSymbolSupported() const
{
    constexpr int kWithout[] = {5, 8, 21, 22, 23, 24, 25};
    const CStockKey* const key = GetCurrentStockAttr();
    return key && key->GetSymbolType() <= kTypeBond && std::ranges::count(kWithout, key->GetSymbolType()) == 0;
}

int CTickPVHWnd::GetLastPrice() const
{
    const CStockKey* const key = GetCurrentStockAttr(); // news may come while the page changes its symbol
    const int price = key ? key->GetField(field::Price) : 0;
    return price == 0 ? kNoInt : price;
}

// Gives 0 also when no row covers the last price or there are no rows, so 0 is no proof of a
// match.
int CTickPVHWnd::FindLastPriceRow() const
{
    const int last = GetLastPrice();
    const auto row = std::ranges::find_if(sessions_, [last](const CSession& each) { return Covers(each, last); });
    return row == sessions_.end() ? 0 : static_cast<int>(row - sessions_.begin());
}

// A pane out of sight has given up its key, and is still moved.
const std::vector<CSession>& CTickPVHWnd::GetSessions() const
{
    // Static, since a reference to it is returned.
    static const std::vector<CSession> none;
    return GetCurrentStockAttr() ? sessions_ : none;
}

void CTickPVHWnd::ListSessions()
{
    sessions_.clear();
    if (!IsSymbolSupported()) return;
    CSessionArray rows = volumes_.GetRows(GetPeriod());
    // Only the local array shrinks; volumes_ keeps its prices apart, so a wider zoom can bring
    // them back.
    rows.fnShrink(CPriceVolumes::GetZoomCapacity(GetZoom()));
    sessions_ = rows.fnGetSessions(GetOrder());
}

void CTickPVHWnd::UpdateSessions(Scroll scroll)
{
    ListSessions();
    oneDay_.SetCheck(GetPeriod() == Period::OneDay);
    tenDays_.SetCheck(GetPeriod() == Period::TenDays);
    // Once rows have been listed, ShowNews leaves the scroll position alone; while there are none,
    // it centres again.
    isPlaced_ = !sessions_.empty();
    UpdateRows(scroll);
}

void CTickPVHWnd::Reload()
{
    volumes_.Clear();
    isStale_ = false;
    if (const CStockKey* const key = GetCurrentStockAttr(); key && IsSymbolSupported()) {
        volumes_.AddTrades(*key);
        // One day needs just the trades of the key; the history is read for ten days only.
        if (GetPeriod() == Period::TenDays) volumes_.LoadHistory(*key);
    }
    UpdateSessions(Scroll::Center);
}

// --- What it is told

void CTickPVHWnd::OnShowView(bool shown)
{
    if (!shown) return;
    if (CStockKey* const key = GetCurrentStockAttr()) key->UpdateTick(tick::PriceVolumes);
    Reload();
}

void CTickPVHWnd::OnSymbolChanged()
{
    if (GetPaneModeData()) GetPaneModeData()->pvhZoom = 0;
    OnShowView(true);
}

void CTickPVHWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const CStockKey* const key = GetCurrentStockAttr();
    // The history of the symbol has come, which only the ten days use. Tested before
    // concernsSymbol, so it is taken whatever that flag says.
    if (key && notify.code == RvCode::DBDataChange && key->IsMyID(notify.GetSymbol()) &&
        GetPeriod() == Period::TenDays) {
        volumes_.LoadHistory(*key);
        return UpdateSessions(Scroll::Center);
    }
    if (!concernsSymbol) return;
    if (notify.code == RvCode::Sunrise) return OnSymbolChanged();
    // A corrected list cannot be caught up with by adding trades; the mark makes ShowNews read all
    // again.
    if (notify.code == RvCode::SymbolTickListChange) isStale_ = true;
    else if (notify.code == RvCode::SymbolTick && !notify.ConcernsKind(tick::PriceVolumes)) return;
    InvalidateSoon();
}

void CTickPVHWnd::ShowNews()
{
    if (isStale_) return Reload();
    if (const CStockKey* const key = GetCurrentStockAttr(); key && IsSymbolSupported()) volumes_.AddTrades(*key);
    UpdateSessions(isPlaced_ ? Scroll::Keep : Scroll::Center);
}

// --- Painting

CString CTickPVHWnd::GetVolumeText(double volume) const
{
    return FormatFieldValue(*GetCurrentStockAttr(), field::Volume, volume);
}

// Keeps a copy of the row, which outlives a later ListSessions.
void CTickPVHWnd::AddRowTip(const CRect& rect, const CSession& row) { tips_.emplace_back(rect, row); }

std::optional<ToolTip> CTickPVHWnd::OnToolHitTest(CPoint at)
{
    const auto tip = std::ranges::find_if(tips_, [at](const auto& each) { return each.first.Contains(at); });
    const CStockKey* const key = GetCurrentStockAttr();
    if (tip == tips_.end() || !key) return {};
    const auto& [rect, row] = *tip;
    const CString low = key->GetPriceString(row.low), volume = GetVolumeText(row.volume);
    return ToolTip{rect,
                   row.low == row.high ? Format(text::PriceTip, low, volume)
                                       : Format(text::PriceRangeTip, low, key->GetPriceString(row.high), volume)};
}

void CTickPVHWnd::OnPaintDraw(CDC& dc)
{
    // Before each early return, so that no rectangle of an earlier paint answers for a row that is
    // gone.
    tips_.clear();
    CStockKey* const key = GetCurrentStockAttr();
    if (!key || DrawDataNotice(dc, *key)) return;
    if (IsSymbolSupported()) DrawSessions(dc, *key);
    else DrawNotice(dc, CString(text::ProductLacks) + GetViewName(GetViewKind()));
}
