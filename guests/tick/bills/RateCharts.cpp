/*
 * Writes rates and data dates as text, and has the rate charts use them for prices, changes and
 * the page's date line. A new symbol or new data for it first goes through the base class and then
 * to TellDate, which sends the page WM_DATADATE when the day differs from the one last told.
 */
#include "tick/bills/RateCharts.h"

#include "kyStock/StockKey.h"
#include "resources/texts/Intraday.h"

namespace
{
const RuntimeClass<CTickChartModuleWnd> plainChart;
const RuntimeClass<CTickChartChequeSymbolRateModuleWnd> intervalChart;
const RuntimeClass<CTickChartChequeAccRateModuleWnd> totalChart;
} // namespace

CString WriteRate(const CStockAttr& symbol, int rate)
{
    // A rate of 12345 with six decimals is 0.012345, written "1.2345".
    return Format("%.4f", rate * 100.0 * std::pow(10, -symbol.GetDecimalPt()));
}

CString WriteDataDate(const CStockKey* key)
{
    const int date = key ? key->GetTradingDate() : kNoInt;
    return date > 0 ? Format("%04d/%02d/%02d", date / 10000, date / 100 % 100, date % 100) : kNoDate;
}

// --- Alone in its workspace

void CTickChartModuleWnd::OnInspectMode(bool on)
{
    if (on) GetOwnerPane()->SetFocus();
    CTickChartWnd::OnInspectMode(on);
}

void CTickChartModuleWnd::OnLButtonDown(Keys keys, CPoint at)
{
    GetOwnerPane()->SetFocus();
    CTickChartWnd::OnLButtonDown(keys, at);
}

// --- Rates

void CRateChartWnd::OnSymbolChanged()
{
    CTickChartModuleWnd::OnSymbolChanged();
    TellDate();
}

void CRateChartWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    CTickChartModuleWnd::OnRvDataNotify(notify, concernsSymbol);
    if (concernsSymbol) TellDate();
}

void CRateChartWnd::TellDate()
{
    const CString date = WriteDataDate(GetCurrentStockAttr());
    const CWnd* const page = GetOwnerPane() ? GetOwnerPane()->GetParent() : nullptr;
    // The exchange stores the new date and compares the old one. Without a page it is not reached,
    // so date_ stays as it was and a later call still tells the date.
    if (page && std::exchange(date_, date) != date) SendMessage(page->GetSafeHwnd(), WM_DATADATE(date));
}

CString CRateChartWnd::WritePrice(int price, PriceUse) const
{
    return price == kNoInt || price < 0 ? kNoText : WriteRate(GetKey(), price);
}

CString CRateChartWnd::WriteChange(int price, int reference) const
{
    const int change = CStockAttr::CalcPriceDiff(price, reference);
    // A fall brings its own minus from the number; zero gets no sign.
    return change == kNoInt ? kNoText : (change > 0 ? "+" : "") + WriteRate(GetKey(), change);
}

void CTickChartChequeSymbolRateModuleWnd::FillCursorInfo(std::vector<InspectRow>& rows, int subChart,
                                                         const ChartPoint& point) const
{
    CRateChartWnd::FillCursorInfo(rows, subChart, point);
    // Rows are known by their label here, so these must be the same texts with which the base
    // class fills them.
    std::erase_if(rows, [](const InspectRow& row) {
        return row.label == CString(text::InspectMinuteTime) || row.label == CString(text::InspectMinuteVolume);
    });
}
