// A day of 50,000 trades in a chart that fills a screen, against two lines and their volume drawn by the toolkit.
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "testing/Steps.h"
#include "tick/testing/LoneChart.h"

#include <QImage>
#include <QPainter>

namespace
{
constexpr CSize kSize{1600, 800};
constexpr int kTrades = 50'000;
constexpr int kUntil = 13 * 3600;

void ShowBusyDay(CLoneChart& chart)
{
    chart.AddBusyDay(CLoneChart::kStock, kTrades, kUntil);
    chart.Change([](CTickModeData& settings) {
        settings.chart = 5;
        settings.showAvgLine = settings.showMaxMinPrice = true;
    });
    chart.Show(CLoneChart::kStock);
    chart.AwaitTrades(kTrades);
}

void PaintAll(benchmark::State& state)
{
    CLoneChart chart(kSize);
    ShowBusyDay(chart);
    for (auto _ : state) {
        chart.OnResumeUpdate();
        chart.UpdateWindow();
    }
}

// The middle one of some trades, each from when the market has it.
double PaintNewTrade()
{
    constexpr int kNewTrades = 60;
    CLoneChart chart(kSize);
    ShowBusyDay(chart);
    chart.market.onNotify = [](const RvNotify&) {};
    std::vector<double> times;
    for (int trade = 0; trade < kNewTrades; ++trade) {
        chart.market.feed.AddTrade(CLoneChart::kStock, kUntil + trade, 10200 + trade % 3 * 5, 0);
        chart.market.WaitFor([&] { return chart.GetDay()->GetSource().GetTradeCount() > kTrades + trade; });
        const auto began = std::chrono::steady_clock::now();
        chart.Refresh();
        input::Settle(); // as in the program, only what has changed goes to the screen
        times.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count());
    }
    std::ranges::sort(times);
    return times[kNewTrades / 2];
}

// The longest time for which the window answers nobody while a whole day's trades are gathered.
double GatherTrades()
{
    using namespace std::chrono_literals;
    constexpr int kVeryBusyDay = 300'000;
    CLoneChart chart(kSize);
    chart.AddBusyDay(CLoneChart::kStock, kVeryBusyDay, kUntil);
    chart.Show(CLoneChart::kStock);
    double longest = 0;
    const auto isGathered = [&chart] {
        const CTickDay* const day = chart.GetDay();
        return day && day->GetSource().GetTradeCount() == kVeryBusyDay && !day->IsWorking();
    };
    while (!isGathered()) {
        const auto began = std::chrono::steady_clock::now();
        RunFor(1ms);
        longest = std::max(longest, Seconds(std::chrono::steady_clock::now() - began));
    }
    return longest;
}

// As a plotting library does it: the trades are thinned out to the highest and the lowest of each column.
void PaintPlain(benchmark::State& state)
{
    std::vector<double> prices;
    for (int trade = 0; trade < kTrades; ++trade)
        prices.push_back(260 + 62 * std::sin(trade * 9.0 / kTrades) + 15 * std::sin(trade * 130.0 / kTrades) +
                         3 * std::sin(trade));
    QImage picture(kSize.cx, kSize.cy, QImage::Format_RGB32);
    for (auto _ : state) {
        const auto began = std::chrono::steady_clock::now();
        QPolygonF line, average;
        for (int x = 0; x < kSize.cx; ++x) {
            const auto [low, high] = std::minmax_element(prices.begin() + x * kTrades / kSize.cx,
                                                         prices.begin() + (x + 1) * kTrades / kSize.cx);
            line << QPointF(x, *low) << QPointF(x, *high);
            average << QPointF(x, (*low + 3 * 260) / 4);
        }
        QPainter painter(&picture);
        painter.fillRect(picture.rect(), Qt::black);
        painter.setPen(QPen(Qt::gray, 1, Qt::DotLine));
        for (int grid = 1; grid <= 10; ++grid) {
            painter.drawLine(0, grid * 70, kSize.cx, grid * 70);
            painter.drawText(0, grid * 70, QString::number(110 - grid * 2.0, 'f', 2));
            if (grid <= 6) painter.drawLine(grid * 250, 0, grid * 250, kSize.cy);
        }
        for (int minute = 0; minute < 240; ++minute)
            painter.fillRect(minute * 6, 780 - minute % 7 * 40, 1, minute % 7 * 40, Qt::yellow);
        painter.setPen(Qt::white);
        painter.drawPolyline(average);
        painter.setPen(QPen(Qt::white, 2));
        for (qsizetype point = 1; point < line.size(); ++point)
            painter.drawLine(line[point - 1], line[point]);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count());
    }
}

// The baseline takes about 1.4 ms, where a whole paint may take 3 and a trade 0.3.
const Comparison all{"Intraday chart painted anew", 2, PaintAll, PaintPlain};
const Comparison trade{
    "Intraday chart with a new trade", 0.2, MeasureOnce<PaintNewTrade>, PaintPlain, Comparison::Clock::Own};
const Comparison gathering{
    "Longest pause while trades are gathered", 1, MeasureOnce<GatherTrades>, LetPass<50>, Comparison::Clock::Own};
} // namespace
