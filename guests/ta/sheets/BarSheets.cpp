/*
 * Answers spreadsheets with CSV tables of K bars. One child window registers itself as the topic
 * and keeps a link, with its own analysis, for each pair of symbol and period that was asked for.
 * A request goes through Answer to Read, which creates the link or finds it, and then to ListBars
 * or ListCloses for the table. Market notifications keep the links current, and Sweep drops those
 * that have gone unread for ten minutes.
 */
#include "ta/sheets/BarSheets.h"

#include "kyDDE/QuoteLink.h"
#include "kyUtil/Frequency.h"
#include "program/FrameMgr.h"
#include "resources/texts/Kchart.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr const char* kTopic = "bars.csv";
constexpr int kMostBars = 5000;
constexpr int kUnread = 10 * 60'000;

using Rows = std::vector<std::vector<CString>>;

// An old price would pass for a living one, so a dead line gives none of today.
KBars GetNewest(const CTAObj& bars, int count)
{
    const int there = CMarket::Get().IsAlive() ? bars.GetBarCount() : bars.GetPeriodBars().GetFirstOfToday();
    // With 97 bars there, a count of 250 shows all 97, and a negative count none.
    const int shown = std::min(there, std::clamp(count, 0, kMostBars));
    return bars.GetBars().subspan(there - shown, shown);
}

Rows ListBars(const CTAObj& bars, int count)
{
    Rows table{CTAObj::GetBarTitles()};
    for (const CKBar& bar : GetNewest(bars, count))
        table.push_back(bars.GetBarCells(bar));
    return table;
}

// A day on which one of them did not trade leaves its cell empty.
Rows ListCloses(const std::vector<const CTAObj*>& columns, int count)
{
    constexpr int kDay = 0, kClose = 5;
    // Keyed by the text of the date, so that the closes of all symbols for one day meet in one
    // row.
    std::map<CString, std::vector<CString>> days;
    std::vector<CString> titles{text::BarDate};
    for (std::size_t column = 0; column < columns.size(); ++column) {
        titles.push_back(columns[column]->GetKey().GetName());
        for (const CKBar& bar : GetNewest(*columns[column], count)) {
            const std::vector<CString> cells = columns[column]->GetBarCells(bar);
            std::vector<CString>& row = days[cells[kDay]];
            // If an earlier symbol has begun this row, resize leaves its cells as they are.
            row.resize(columns.size());
            row[column] = cells[kClose];
        }
    }
    Rows table{titles};
    for (const auto& [day, closes] : days) {
        table.push_back({day});
        table.back().insert(table.back().end(), closes.begin(), closes.end());
    }
    return table;
}
} // namespace

CBarSheets& CBarSheets::Get()
{
    static WndPtr<CBarSheets> sheets;
    if (!sheets) {
        sheets = &GiveToWindow(std::make_unique<CBarSheets>());
        sheets->Create({.parent = GetFrameMgr(), .style = WS_CHILD});
        SetSheetTopic(kTopic, sheets.get());
        GetStockMgr()->AddNotifyWnd(sheets->GetSafeHwnd());
    }
    return *sheets;
}

CString CBarSheets::GetAddress(Table table, const std::vector<CString>& symbols, int frequency, int count)
{
    return GetSheetAddress(kTopic, {symbols, {static_cast<int>(table), frequency, count}});
}

CBarSheets::CBarSheets() { On(WM_RVNOTIFY, &CBarSheets::OnRvNotify); }
CBarSheets::~CBarSheets() = default;

void CBarSheets::OnDestroy()
{
    SetSheetTopic(kTopic, nullptr);
    // The stock manager can be null by the time this window is destroyed.
    if (GetStockMgr()) GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    links_.clear();
}

SheetAnswer CBarSheets::Answer(const SheetRequest& request)
{
    constexpr std::size_t kNumbers = 3;
    // Table, period and count, in the order in which GetAddress writes them. Saved addresses rely
    // on that order.
    if (request.fields.size() != kNumbers || !CFrequencyUtility::IsValid(request.fields[1])) return {};
    std::vector<const CTAObj*> columns;
    bool isComplete = true;
    // The loop goes on after a missing history, so that all of them are requested at once and wait
    // side by side.
    for (const CString& symbol : request.symbols) {
        const Link* const link = Read(symbol, request.fields[1]);
        if (link) columns.push_back(&link->bars);
        isComplete &= link != nullptr;
    }
    if (!isComplete || columns.empty()) return {.contentType = "text/csv", .isComplete = isComplete};
    const int count = request.fields[2];
    const bool areBars = request.fields[0] == static_cast<int>(Table::Bars);
    return {.text = WriteSheet(areBars ? ListBars(*columns[0], count) : ListCloses(columns, count)),
            .contentType = "text/csv"};
}

CBarSheets::Link* CBarSheets::Read(const CString& symbol, int frequency)
{
    constexpr int kPatience = 5'000, kLook = 60'000;
    std::unique_ptr<Link>& link = links_[{symbol, frequency}];
    const std::int64_t now = GetTickCount();
    if (!link) {
        link = std::make_unique<Link>();
        link->waitsSince = now;
        link->bars.LoadHistory(symbol, frequency);
        sweeping_.Start(kLook);
    }
    link->lastRead = now;
    const bool isComing = link->bars.IsHistoryComing();
    // A history that had come can be on its way again, and its wait then starts anew.
    if (isComing && link->waitsSince == 0) link->waitsSince = now;
    // A wait that began at 1000 gives null up to 5999; from 6000 on, the link is served with the
    // bars it has.
    if (isComing) return now - link->waitsSince < kPatience ? nullptr : link.get();
    // It is there before anybody is told of it.
    if (std::exchange(link->waitsSince, 0) != 0) link->bars.LoadHistory(symbol, frequency);
    return link.get();
}

int CBarSheets::OnRvNotify(const RvNotify& notify)
{
    for (const auto& [key, link] : links_)
        link->bars.OnRvDataNotify(notify);
    return 0;
}

void CBarSheets::Sweep()
{
    std::erase_if(links_, [](const auto& each) { return GetTickCount() - each.second->lastRead > kUnread; });
    // Read starts the timer again with the next new link.
    if (links_.empty()) sweeping_.Stop();
}
