/*
 * Keeps the bars of one symbol and the indicators over them up to date. A load or a change that
 * may touch old bars goes through Reload, which rebuilds units, series, line breaks and indicators
 * in that order, each resting on the one before. Trades take the short way: the series tells the
 * first bar that changed, and line breaks and indicators are calculated from there. GetSeries
 * decides whether indicators see the real bars or the drawn lines, so bar numbers passed to
 * Calculate must belong to that same series. The Change that comes back tells the caller how much
 * has moved.
 */
#include "ta/analysis/TAObj.h"

#include "RvProxy/Market.h"
#include "kyUtil/Frequency.h"
#include "resources/texts/Kchart.h"
#include "ta/analysis/TADataBuffer.h"

namespace
{
BarUnits ReadUnits(const CStockKey& key)
{
    constexpr double kAmountUnit = 10'000;
    const bool countsAmounts = CStockKey::IsShowStockValueFieldAsVol(key.GetSymbolType());
    // A volume unit that is missing or zero counts as 1, otherwise all volumes would vanish.
    return {.decimals = std::clamp(key.GetDecimalPt(), 0, 8),
            .volume = countsAmounts ? kAmountUnit : std::max(key.GetField(field::VolumeUnit), 1)};
}

// A list of ticks other than trades; it concerns sub-charts at most, not the bars.
bool IsOfOtherSeries(const RvNotify& notify)
{
    return notify.code == RvCode::SymbolTickListChange && !notify.ConcernsKind(tick::Trades);
}
} // namespace

CTAObj::CTAObj() = default;
CTAObj::~CTAObj() = default;

void CTAObj::LoadHistory(const CString& symbol, int frequency, int lineBreaks)
{
    if (!key_.IsMyID(symbol)) key_.Setup(symbol);
    symbol_ = symbol;
    frequency_ = frequency;
    lineBreaks_ = lineBreaks;
    Reload();
}

void CTAObj::Clear()
{
    // Goes first, so that the reload with the empty symbol finds no period and makes no
    // indicators. The omitted argument also ends line breaks.
    RemoveAllIndicators();
    LoadHistory({}, frequency_);
}

void CTAObj::Reload()
{
    key_.UpdateTick(tick::Trades);
    // Date and decimals are remembered as they were at loading. NeedsReload compares the key with
    // them.
    tradingDate_ = key_.GetTradingDate();
    units_ = ReadUnits(key_);
    series_.Load(key_, frequency_);

    breaks_.reset();
    if (lineBreaks_ > 0) {
        breaks_.emplace(MendIndicatorSetting({.id = indicator::NewPriceLine, .params = {lineBreaks_}}, frequency_),
                        units_);
        DrawLineBreaks(0);
    }
    MakeIndicators();
}

void CTAObj::CreateIndicators(const KChartPeriod& period)
{
    period_ = period;
    MakeIndicators();
}

void CTAObj::RemoveAllIndicators()
{
    period_.reset();
    MakeIndicators();
}

// The former ones end last, so that what both want stays subscribed.
void CTAObj::MakeIndicators()
{
    const auto former = std::exchange(subCharts_, {});
    overlays_.clear();
    // The chosen period outlives a reload, which is how the indicators return after it. Without
    // one, nothing is made.
    if (!period_) return;
    for (int id = indicator::FirstAverage; id < indicator::FirstAverage + kOverlayCount; ++id) {
        if (period_->main.IsOn(id))
            overlays_.emplace_back(MendIndicatorSetting(period_->main.GetOverlay(id), frequency_), units_);
    }
    for (int slot = 0; slot < kSubChartCount; ++slot) {
        if (!period_->subs[slot].isShown) continue;
        const IndicatorSetting setting = MendSubChartSetting(period_->subs[slot].indicator, frequency_);
        const IndicatorEntry& entry = *CIndicatorCatalog::Find(setting.id);
        // An unknown symbol gets no buffer, and its indicator is calculated from the bars alone.
        const bool needsData = key_.IsKnown() && CTADataBuffer::IsNeededBy(entry);
        subCharts_[slot] =
            SubChart{CTAIndicator(setting, units_),
                     needsData ? std::make_unique<CTADataBuffer>(key_.GetID(), frequency_, entry, setting) : nullptr};
    }
    Calculate(0);
}

void CTAObj::Calculate(int from)
{
    for (CTAIndicator& overlay : overlays_)
        overlay.Calculate(GetSeries().GetPlaces(), GetBarCount(), from);
    for (std::optional<SubChart>& sub : subCharts_) {
        if (sub) Calculate(*sub, from);
    }
}

void CTAObj::Calculate(SubChart& sub, int from)
{
    // The buffer may answer with an earlier bar than asked, when its figures changed further back.
    // The indicator has to start there too.
    if (sub.data) from = sub.data->UpdateInstant(GetSeries(), from);
    sub.indicator.Calculate(sub.data ? sub.data->GetData() : GetBars(), GetBarCount(), from);
}

// A close may draw a line and the next one take it away again. Answers with the first line that may have changed.
int CTAObj::DrawLineBreaks(int from)
{
    enum Slot { Color = 2, Start = 3, End = 4 };
    constexpr double kNoLine = 3;
    const KBars bars = series_.GetBars();
    breaks_->Calculate(bars, series_.GetCount(), from);
    // Lines drawn by a bar from here on are dropped. With lines from bars 3, 7 and 12 and a start
    // at 7, one line is kept. The search needs lineBars_ in ascending order, and lines_ must keep
    // the same length.
    lineBars_.erase(std::ranges::lower_bound(lineBars_, from), lineBars_.end());
    const int kept = static_cast<int>(lineBars_.size());
    if (from == 0) lines_.Load(CStockKey(), frequency_);
    lines_.Truncate(kept);

    for (int i = from; i < series_.GetCount(); ++i) {
        const double color = breaks_->GetSlot(Color, i);
        if (color == kNoLine || color == kNoReal) continue;
        // Starts as a copy of the bar that draws the line and so keeps its date, time and volume.
        CKBar line = bars[i];
        line.SetOpen(static_cast<int>(breaks_->GetSlot(Start, i)));
        line.SetClose(static_cast<int>(breaks_->GetSlot(End, i)));
        line.SetHigh(std::max(line.GetOpen(), line.GetClose()));
        line.SetLow(std::min(line.GetOpen(), line.GetClose()));
        // Bars that drew nothing since the last line give their volume to this one. After a line
        // from bar 3, a line from bar 7 also gets the volumes of 4, 5 and 6.
        for (int quiet = lineBars_.empty() ? 0 : lineBars_.back() + 1; quiet < i; ++quiet)
            line.SetVolume(line.GetVolume() + bars[quiet].GetVolume());
        lines_.Append(line);
        lineBars_.push_back(i);
    }
    return kept;
}

CTAObj::Change CTAObj::OnRvDataNotify(const RvNotify& notify)
{
    // The key must take in the notification first, because the checks below read its new date and
    // decimals.
    const bool isMine = key_.OnRvSDataNotify(notify);
    // A symbol that was unknown when it was loaded is tried again whenever the symbols change.
    const bool isListedNow = notify.ConcernsSymbols() && !symbol_.empty() && !key_.IsKnown() && key_.Setup(symbol_);
    if (isListedNow || NeedsReload(notify, isMine)) {
        Reload();
        return Change::Reloaded;
    }
    // The recalculation after a trade also covers the sub-charts with data of their own. They are
    // asked separately just when the bars stayed as they were.
    if (const Change traded = isMine ? InstantDataUpdate() : Change::None; traded != Change::None) return traded;
    return IsOfOtherSeries(notify) ? Change::None : UpdateFigures(notify);
}

// Trades of this day only add to the newest bar. Whatever else concerns the symbol may have changed any of them.
bool CTAObj::NeedsReload(const RvNotify& notify, bool isMine) const
{
    // New history counts even if the key did not claim the notification.
    if (notify.code == RvCode::HistDataChange && key_.IsMyID(notify.GetSymbol())) return true;
    if (!isMine) return false;
    const bool isOtherDay = key_.GetTradingDate() != tradingDate_ || key_.GetDecimalPt() != units_.decimals;
    const bool isTraded = notify.code == RvCode::SymbolTick || notify.code == RvCode::SymbolChange;
    return isOtherDay || !(isTraded || IsOfOtherSeries(notify));
}

CTAObj::Change CTAObj::UpdateFigures(const RvNotify& notify)
{
    Change change = Change::None;
    for (std::optional<SubChart>& sub : subCharts_) {
        const auto news = sub && sub->data ? sub->data->Judge(notify) : CTADataBuffer::News::None;
        if (news == CTADataBuffer::News::History) {
            // Replaces all sub-charts, including those this loop runs over, so it must return at
            // once.
            MakeIndicators();
            return Change::Values;
        }
        if (news == CTADataBuffer::News::None) continue;
        // Beginning after the last bar asks for no bar at all; the sub-chart's buffer decides how
        // far back to go.
        Calculate(*sub, GetBarCount());
        change = Change::Values;
    }
    return change;
}

// Figures may come late for earlier bars, and line breaks may be taken back.
CTAObj::Change CTAObj::InstantDataUpdate()
{
    const int count = series_.GetCount();
    const std::optional<int> changed = series_.Update(key_);
    if (!changed) return Change::None;
    Calculate(breaks_ ? DrawLineBreaks(*changed) : *changed);
    const bool hasFigures = std::ranges::any_of(subCharts_, [](const auto& sub) { return sub && sub->data; });
    // With 300 bars before and after, a change at 299 touches the newest bar alone. A change at
    // 300 has added a bar, and line breaks or extra figures may alter earlier ones, so these count
    // as Values.
    return series_.GetCount() == count && *changed == count - 1 && !breaks_ && !hasFigures ? Change::NewestBar
                                                                                           : Change::Values;
}

void CTAObj::SetFirstShown(int bar)
{
    if (bar < 0 || bar >= GetBarCount()) return;
    // The first of January: 20240315 becomes 20240000 + 101 = 20240101. Moving within a year keeps
    // the same start, so nothing needs recalculating.
    const int start = FindBarByDate(GetBars()[bar].GetDate() / 10000 * 10000 + 101, 0);
    for (std::optional<SubChart>& sub : subCharts_) {
        if (sub && sub->indicator.SetAccumulationStart(start)) Calculate(*sub, 0);
    }
}

bool CTAObj::IsHistoryComing() const { return ::IsHistoryComing(key_, frequency_); }

bool CTAObj::HasTimes() const { return frequency_ == kTick || CFrequencyUtility::IsMin(frequency_); }

const CTAIndicator* CTAObj::GetSubChart(int slot) const
{
    return slot >= 0 && slot < kSubChartCount && subCharts_[slot] ? &subCharts_[slot]->indicator : nullptr;
}

const CTADataBuffer* CTAObj::GetSubChartData(int slot) const
{
    return GetSubChart(slot) ? subCharts_[slot]->data.get() : nullptr;
}

CString CTAObj::GetSubChartTitle(int slot) const
{
    // The slot must be shown; GetSubChart returns null for one that is not.
    const SubChart& sub = *subCharts_[slot];
    return sub.data && !sub.data->GetName().empty() ? sub.data->GetName() : CString(sub.indicator.GetEntry().name);
}

// The inner call writes the pattern: two decimals give "%.2f".
CString CTAObj::FormatPrice(double price) const { return Format(Format("%%.%df", units_.decimals), price); }

CString CTAObj::FormatVolume(const CKBar& bar) const
{
    return FormatIndicatorValue(bar.GetVolume() * units_.volume, 0);
}

CString CTAObj::FormatDate(const CKBar& bar) const
{
    const int year = bar.GetDate() / 10000;
    const int month = bar.GetDate() / 100 % 100;
    const int day = bar.GetDate() % 100;
    if (HasTimes()) return Format("%02d/%02d %02d:%02d", month, day, bar.GetTime() / 10000, bar.GetTime() / 100 % 100);
    if (frequency_ == kYear) return Format("%d", year);
    if (frequency_ == kQuarter || frequency_ == kHalfYear) return Format("%d/%02d", year, month);
    return Format("%d/%02d/%02d", year, month, day);
}

std::vector<CString> CTAObj::GetBarTitles()
{
    return {text::BarDate, text::BarClock, text::BarOpen, text::BarHigh, text::BarLow, text::BarClose, text::BarVolume};
}

std::vector<CString> CTAObj::GetBarCells(const CKBar& bar) const
{
    const int date = bar.GetDate(), time = bar.GetTime();
    // The time cell stays empty for bars of a day or longer, so that the cells still match
    // GetBarTitles.
    std::vector<CString> cells{Format("%d/%02d/%02d", date / 10000, date / 100 % 100, date % 100),
                               HasTimes() ? Format("%02d:%02d:%02d", time / 10000, time / 100 % 100, time % 100)
                                          : CString()};
    for (const int price : {bar.GetOpen(), bar.GetHigh(), bar.GetLow(), bar.GetClose()})
        cells.push_back(FormatPrice(units_.ToPrice(price)));
    cells.push_back(Format("%.0f", bar.GetVolume() * units_.volume));
    return cells;
}
