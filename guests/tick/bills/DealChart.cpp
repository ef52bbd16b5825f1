/*
 * Draws the average rate of the chosen deals minute by minute, under a title and a line with units
 * and date. CreateSource makes a CDealSource with the filter of the surrounding page and keeps it,
 * so that a notice about the symbol can have it sum the deals again. The sessions, the cursor's
 * rows and the lines read from that source. The header takes its room first and the chart gets
 * what is left below.
 */
#include "tick/bills/DealChart.h"

#include "draw/Formats.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Bills.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Quotes.h"
#include "tick/bills/DealSource.h"
#include "tick/bills/RatePages.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CTickChartChequeRateModuleWnd> record;

constexpr int kLarger = 1, kSmaller = -1;
constexpr int kMargin = 8;

// Whole numbers only: a height of 15 becomes 22.
int AddHalf(int height) { return height * 3 / 2; }
} // namespace

// --- Its data

std::shared_ptr<CTickSource> CTickChartChequeRateModuleWnd::CreateSource(const CString& symbol) const
{
    auto key = std::make_shared<CTAStockKey>();
    if (!key->Setup(symbol)) return nullptr;
    key->UpdateQuote();
    // Outside such a page the filter's own defaults hold, such as terms of 1 to 30 days.
    const auto* const page = dynamic_cast<const CTickChartChequeRateBaseModuleWnd*>(GetOwnerPane()->GetParent());
    source_ = std::make_shared<CDealSource>(std::move(key), page ? page->GetFilter() : CDealFilter());
    return source_;
}

// Any deal of the day may have changed.
void CTickChartChequeRateModuleWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    // The sums are renewed before the base class has its turn, so that it finds the new ones.
    if (source_ && concernsSymbol) source_->Reload();
    CRateChartWnd::OnRvDataNotify(notify, concernsSymbol);
}

// It ends at noon, and goes on by half hours as later deals come.
std::vector<SessionHours> CTickChartChequeRateModuleWnd::InitSessions() const
{
    constexpr int kNoon = 12 * 3600, kHalfHour = 1800;
    std::vector<SessionHours> sessions = CTimeAxis(BuildTradeSessions(GetKey())).GetSessions();
    // A first session that ends by noon stays as it is.
    if (sessions.empty() || sessions.front().end <= kNoon) return sessions;
    // The tail is turned into seconds and counts only where there is a single session.
    const int tail = sessions.size() == 1 ? GetSessionTailMinutes() * 60 : 0;
    const int last = GetSource().GetTradeField(GetSource().GetTradeCount() - 1, field::Time);
    int& end = sessions.front().end;
    const int real = std::exchange(end, kNoon);
    // With a real end at 15:00, no tail and a last deal at 12:40, the end goes from 12:00 to 12:30
    // and stops at 13:00. A deal exactly at the end, tail included, still moves it on, but never
    // beyond the real end.
    while (end < real && last >= end + tail)
        end = std::min(end + kHalfHour, real);
    return sessions;
}

// --- Title and date above it

int CTickChartChequeRateModuleWnd::GetTitleHeight() const { return AddHalf(GetFontHeight(FontKind::Text, kLarger)); }

// Keeps one pixel free at each side. If title and date do not both fit, neither is shown.
CRect CTickChartChequeRateModuleWnd::GetHeaderRect() const
{
    const CRect all = GetClientRect().Inflate(-1, -1);
    const int height = GetTitleHeight() + AddHalf(GetFontHeight(FontKind::Text, kSmaller));
    return height <= all.Height() ? CRect{all.left, all.top, all.right, all.top + height} : CRect{};
}

// An empty header has its bottom at 0, the top of the client area, so the chart then gets the
// whole window.
CRect CTickChartChequeRateModuleWnd::GetChartRoom() const
{
    const CRect all = GetClientRect();
    return {all.left, GetHeaderRect().bottom, all.right, all.bottom};
}

void CTickChartChequeRateModuleWnd::DrawHeader(CDC& dc) const
{
    CRect rect = GetHeaderRect();
    if (rect.IsEmpty()) return;
    const COLORREF ink = GetColor(color::Text);
    const int dateTop = rect.top + GetTitleHeight();
    const CRect title{rect.left, rect.top, rect.right, dateTop};
    DrawCellText(dc, GetModeFont(FontKind::Text, kLarger), CString(text::DealChartTitle), title, ink, DT_CENTER);
    // The date takes the row that begins where the title ends, and stops 8 short of the right
    // edge.
    rect = {rect.left, dateTop, rect.right - kMargin, rect.bottom};
    DrawCellText(dc,
                 GetModeFont(FontKind::Text, kSmaller),
                 CString(text::DealUnitsAndDate) + WriteDataDate(&GetKey()),
                 rect,
                 ink,
                 DT_RIGHT);
}

// --- Lines and values

void CTickChartChequeRateModuleWnd::DoDrawMinutePriceData(CSketchLayer& layer) const
{
    // The source answers the same average for open, high, low and close of a minute, so a line
    // through the closes leaves out nothing.
    DrawStrokes(layer, GetDay()->GetMinutes(), 1, {Joint::Close});
}

CString CTickChartChequeRateModuleWnd::WriteChange(int price, int reference) const
{
    const int change = CStockAttr::CalcPriceDiff(price, reference);
    // The mark for a missing value must not be written out as if it were a rate.
    return change == kNoInt ? kNoText : WriteRate(GetKey(), change);
}

void CTickChartChequeRateModuleWnd::FillCursorInfo(std::vector<InspectRow>& rows, int subChart,
                                                   const ChartPoint& point) const
{
    const CStockKey& key = GetKey();
    // The time of the point is the number of an entry in the source, not a time of day. That one
    // is read from the entry's Time field.
    const auto read = [&](int field) { return GetSource().GetTradeField(point.time, field); };
    // The reference is the middle between the lowest and the highest minute rate of the day, so it
    // can move with new deals.
    const int rate = read(field::Price), reference = GetSource().GetField(field::ReferencePrice);
    const COLORREF plain = GetColor(color::Even);
    rows.push_back({text::InspectName, key.GetName(), plain});
    rows.push_back({text::InspectTradeTime, FormatTime(read(field::Time), false), plain});
    rows.push_back(MakePriceRow(text::FillColumn, WritePrice(rate), rate, reference));
    rows.push_back(MakePriceRow(text::ChangeColumn, WriteChange(rate, reference), rate, reference));
    rows.push_back(
        MakePriceRow(text::ChangePercentColumn, key.GetPriceChangeRatioString(rate, reference), rate, reference));
    if (!GetPlan()->layout.volume.IsEmpty()) {
        // Amounts are read as double, since the source cuts its int fields off at the largest int:
        // 3,000,000,000 would show as 2,147,483,647.
        const auto write = [&](int field) { return WriteVolume(field, GetSource().GetTradeAmount(point.time, field)); };
        rows.push_back({text::InspectMinuteVolume, write(field::Volume), plain});
        rows.push_back({text::VolumeColumn, write(field::TotalVolume), plain});
    }
    // This is the value at the height of the cursor, not that of the minute. Other subcharts get
    // no such row.
    const CString cursor = FormatValue(subChart, point.price);
    if (subChart == kPrices) rows.push_back(MakePriceRow(text::InspectCursor, cursor, point.price, reference));
    if (subChart == kVolumes) rows.push_back({text::InspectCursor, cursor, plain});
}
