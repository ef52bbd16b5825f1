/*
 * Holds two comparisons that draw on the same 50,000 generated headlines: building a filtered list
 * against copying the titles, and moving a ticker by one step against drawing one line of text.
 * The headlines are made on the first call of GetHeadlines and kept for the rest of the run, so
 * the benchmarks share them and must not change them.
 */
#include "benchmarks/Comparison.h"
#include "news/pane/NewsMarqueeWnd.h"
#include "news/store/NewsHeadlineList.h"
#include "ui/DC.h"

namespace
{
constexpr int kHeadlines = 50'000;

const std::vector<HeadlinePtr>& GetHeadlines()
{
    static const std::vector<HeadlinePtr> headlines = [] {
        std::vector<HeadlinePtr> made;
        // Counts down, so the list begins with the highest sequence and time. Number 12,345, for
        // example, gets provider P1, the symbol 1345.TW and category C25.
        for (int number = kHeadlines; number > 0; --number) {
            NewsHeadlineRec headline{.provider = Format("P%d", number % 8), .date = 20260101 + number / 1000};
            headline.sequence = headline.time = number;
            headline.ids = {Format("%d.TW", 1000 + number % 2000), Format("C%d", number % 40)};
            headline.title = "公司單月營收年增";
            made.push_back(std::make_shared<NewsHeadlineRec>(std::move(headline)));
        }
        return made;
    }();
    return headlines;
}

// By providers, categories and a watch list of 200 symbols.
void FilterHeadlines(benchmark::State& state)
{
    CNewsFilterInfo filter{.providers = {{"P1", "P2", "P3", "P4", "P5"}}, .categories = {{}}, .symbols = {{}}};
    for (int number = 0; number < 30; ++number)
        filter.categories->push_back(Format("C%d", number));
    // Steps of 7 run from 1000.TW to 2393.TW, all within the 1000 to 2999 that the headlines use,
    // so each symbol of the watch list occurs in some of them.
    for (int number = 0; number < 200; ++number)
        filter.symbols->push_back(Format("%d.TW", 1000 + number * 7));
    for (auto _ : state) {
        // A new list each time, so no iteration finds the result of the one before; making and
        // destroying it is part of the time.
        CNewsHeadlineList list;
        list.Build(GetHeadlines(), filter);
        benchmark::DoNotOptimize(list.GetCount());
    }
}

void CopyTheirTitles(benchmark::State& state)
{
    for (auto _ : state) {
        std::vector<CString> titles;
        for (const HeadlinePtr& headline : GetHeadlines())
            titles.push_back(headline->title);
        benchmark::DoNotOptimize(titles.data());
    }
}

// A customer may wait 50 ms for it, which is some 20 times the baseline.
const Comparison filtering{"Filtering 50,000 headlines", 20, FilterHeadlines, CopyTheirTitles};

constexpr CRect kStrip{0, 0, 1600, 400};

void MoveTicker(benchmark::State& state)
{
    CWnd parent;
    parent.Create({.rect = kStrip, .style = WS_POPUP | WS_VISIBLE});
    CNewsMarqueeWnd ticker;
    ticker.Create(parent, 1);
    ticker.MoveWindow(kStrip);
    auto list = std::make_shared<CHeadlineRowList>();
    list->AddHeadlines(std::span(GetHeadlines()).first(100));
    ticker.AddHeadlines(list);
    ticker.SetMode(CMarqueeWnd::Mode::AutoStart);
    for (int step = 0; step < kStrip.right; ++step) // until it fills the window
        ticker.Tick();
    // Paints what the run-up has left to draw, so that the first timed step does not pay for it.
    ticker.UpdateWindow();
    for (auto _ : state) {
        ticker.Tick();
        ticker.UpdateWindow();
    }
    ticker.DestroyWindow();
    parent.DestroyWindow();
}

void DrawItsLine(benchmark::State& state)
{
    CMemDC dc({kStrip.right, 30});
    CString line;
    for (int index = 0; index < 8; ++index)
        line += "10:27  " + GetHeadlines()[index]->title;
    for (auto _ : state) {
        dc.FillSolidRect({0, 0, kStrip.right, 30}, {});
        dc.TextOut({}, line);
    }
}

// It moves 50 times a second, and may take 2 % of a core for that: 400 us for each step, some 10 times the baseline.
const Comparison moving{"Moving a ticker by a step", 10, MoveTicker, DrawItsLine};
} // namespace
