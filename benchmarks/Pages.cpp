// Pages of 12 quote tables with 50 symbols each, on a screen of 1920 by 1080, from the customer's action until all is
// drawn. The baseline is what the toolkit takes to draw one such screen of numbers.
#include "RvProxy/testing/TestFeed.h"
#include "base/UserFolders.h"
#include "benchmarks/Comparison.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageDocTemplate.h"
#include "pages/PageFiles.h"
#include "pages/PageTabBar.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <QImage>
#include <QPainter>
#include <chrono>

namespace
{
constexpr CSize kScreen{1920, 1080};
constexpr int kTablesAcross = 4, kTablesDown = 3, kTables = kTablesAcross * kTablesDown;
constexpr int kRows = 50;
// Enough for two pages without a list in common: SwitchPages puts lists 0 to 11 on one and 12 to
// 23 on the other.
constexpr int kLists = 2 * kTables;

// Unique for each pair as long as row stays below kRows: list 1, row 2 is 1052.TW, and the last
// one, list 23, row 49, is 2199.TW.
CString GetSymbol(int list, int row) { return Format("%d.TW", 1000 + list * kRows + row); }

// One top group with 24 lists below it, each with 50 symbols and their quotes.
std::shared_ptr<TestFeed> MakeFeed()
{
    const auto feed = std::make_shared<TestFeed>();
    feed->groups = {{.info = {1, "TOP", "台股", true}}};
    for (int list = 0; list < kLists; ++list) {
        FeedGroup group{.info = {1, Format("G%d", list), Format("类股%d", list)}, .parent = "TOP"};
        for (int row = 0; row < kRows; ++row) {
            // The reference holds only until the next emplace_back, which may move the strings, so
            // it is not kept beyond this row.
            const CString& symbol = group.symbols.emplace_back(GetSymbol(list, row));
            // Reads the number of symbols so far, so it must precede the push_back below. List 1,
            // row 2 finds 52 of them and gets 1000 + 37 * 52 = 2924. Its reference price is 10
            // higher, as row % 3 is 2; the rows thus take turns at having risen, stayed and
            // fallen.
            const int price = 1000 + 37 * static_cast<int>(feed->symbols.size());
            feed->symbols.push_back(MakeStock(symbol, Format("股票%d", feed->symbols.size())));
            feed->SetQuote(symbol,
                           {{field::Price, price},
                            {field::ReferencePrice, price + 10 * (row % 3 - 1)},
                            {field::BidPrice, price - 5},
                            {field::AskPrice, price + 5},
                            {field::TotalVolume, price * 3}});
        }
        feed->groups.push_back(std::move(group));
    }
    return feed;
}

// All in one group. The lists count on from the first by the step.
Owned<PageData> MakePage(int firstList, int step)
{
    // The page is laid out as 400 by 300, with a cell of 100 by 100 for each table and a margin of
    // 1 inside it. Table 6 is in column 2 of row 1, so its rectangle runs from 201, 101 to 299,
    // 199.
    constexpr int kSide = 100;
    Owned<PageData> page;
    page->size = {kTablesAcross * kSide, kTablesDown * kSide};
    for (int table = 0; table < kTables; ++table) {
        CPaneDescriptor& tab = *page->panes.emplace_back()->tabs.emplace_back();
        tab.rect =
            CRect{1, 1, kSide - 1, kSide - 1}.Offset({table % kTablesAcross * kSide, table / kTablesAcross * kSide});
        tab.mode = pane::Quote;
        tab.syncID = 0;
        // From list 12 with step 1, table 3 shows G15. With step 0 all tables show the same list,
        // which ChangeSymbol relies on.
        tab.NeedModeData(pane::Quote)->SetListID(CListID(kListGroup, Format("TOP,G%d", firstList + table * step)));
    }
    return page;
}

// A running program with the given pages saved to a file and opened from it. The constructor does
// not throw when a step fails, so callers must ask IsReady before they use the view.
class Desk
{
public:
    explicit Desk(std::vector<Owned<PageData>> pages)
    {
        program_.LogIn(GetSymbol(kLists - 1, kRows - 1));
        // The tables name their lists by group, so the groups have to be there before the page
        // opens.
        isReady_ = Await([] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; });
        program_.GetFrame().SetWindowPlacement({.normal = {0, 0, kScreen.cx, kScreen.cy}});
        path_ = GetUserPageFolder() + "\\tables.kyp";
        isReady_ = isReady_ && SavePageFile(path_, {.pages = std::move(pages), .showTab = true}, PagePlace::User);
        Open();
    }
    ~Desk() { Close(); }

    // The document is tested before GetView, which dereferences it without a check.
    bool IsReady() const { return isReady_ && document_ && !GetView().GetSymbolText().empty(); }
    CPageViewWnd& GetView() const { return static_cast<CPageViewWnd&>(*document_->GetContentWindow()); }
    void Open() { Show(kNewPageLink + path_); }
    // Opens the start link in place of the page, after which document_ no longer refers to the
    // page. GetView is meant for the time between Open and the next Close.
    void Close() { Show(kModuleStartLink); }

private:
    void Show(const CString& link)
    {
        // Clears the mark of unsaved changes, so that the old document does not count as modified
        // when the next one takes its place.
        if (document_) document_->SetModifiedLevel(ModifiedLevel::None);
        document_ = CPageDocTemplate(program_.GetFrame()).OpenInChild(link, 0);
        input::Settle();
    }

    CTestProgram program_{MakeFeed()};
    CString path_;
    CkyDoc* document_ = nullptr;
    bool isReady_ = false;
};

// Reports the time of the action alone, so a benchmark can prepare each iteration off the clock.
// It must be called exactly once per iteration, since a second call would replace the first time.
void Measure(benchmark::State& state, const std::function<void()>& action)
{
    const auto start = std::chrono::steady_clock::now();
    action();
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

void OpenPage(benchmark::State& state)
{
    Desk desk({MakePage(0, 1)});
    if (!desk.IsReady()) return state.SkipWithError("the page shows no symbols");
    for (auto _ : state) {
        // Closing is not timed. The Desk has already opened the page once, so each measured
        // opening is a repeated one, not the first since the start.
        desk.Close();
        Measure(state, [&desk] { desk.Open(); });
    }
}

void SwitchPages(benchmark::State& state)
{
    Desk desk({MakePage(0, 1), MakePage(kTables, 1)});
    if (!desk.IsReady()) return state.SkipWithError("the page shows no symbols");
    const auto showOther = [&desk] {
        CPageTabBar& tabs = desk.GetView().GetTabBar();
        // Turns 0 into 1 and 1 into 0, so it works for exactly two pages.
        tabs.SelectTab(1 - tabs.GetCurSel(), CPageTabBar::Notify::Yes);
        input::Settle();
    };
    // Shows the second page once beforehand, so the first timed switch does not include showing it
    // for the first time.
    showOther();
    for (auto _ : state)
        Measure(state, showOther);
}

// From one end of the list to the other, so that every table scrolls.
void ChangeSymbol(benchmark::State& state)
{
    Desk desk({MakePage(0, 0)});
    if (!desk.IsReady()) return state.SkipWithError("the page shows no symbols");
    int row = 0;
    for (auto _ : state) {
        // Alternates between 49 and 0, so each iteration asks for a symbol at the other end of the
        // list.
        row = kRows - 1 - row;
        Measure(state, [&] {
            SendMessage(desk.GetView().GetSafeHwnd(), WM_SETSYMBOL(GetSymbol(0, row)));
            input::Settle();
        });
    }
    // Checked once, after the loop, against the last symbol sent. It makes sure that the tables
    // really followed and that the time is not that of a message nobody heeded.
    if (desk.GetView().GetPaneFrame(kTables - 1)->GetCurrentPaneWnd()->GetSymbolId() != GetSymbol(0, row))
        state.SkipWithError("the last table did not follow");
}

void DrawPlainScreen(benchmark::State& state)
{
    // Cells of 72 by 20 give 27 columns and 54 rows, so a screen has 1,458 numbers. The last
    // column starts at 1,872 and is cut off by the edge of the picture.
    constexpr int kCellWidth = 72, kCellHeight = 20;
    QImage picture(kScreen.cx, kScreen.cy, QImage::Format_RGB32);
    QPainter painter(&picture);
    QFont font("DejaVu Sans");
    font.setPixelSize(14);
    painter.setFont(font);
    painter.setPen(Qt::red);
    int value = 10007;
    for (auto _ : state) {
        Measure(state, [&] {
            picture.fill(Qt::black);
            for (int y = 0; y < kScreen.cy; y += kCellHeight) {
                for (int x = 0; x < kScreen.cx; x += kCellWidth) {
                    // The value runs on from one screen to the next, so the texts keep changing.
                    // The first is 10,044, drawn as 100.44.
                    const QString text = QString::number((value += 37) % 100000 / 100.0, 'f', 2);
                    painter.drawText(QRect(x, y, kCellWidth, kCellHeight), Qt::AlignRight | Qt::AlignVCenter, text);
                }
            }
        });
    }
}

// The baseline takes about 4 ms, so these allow 60, 28 and 14. The three must stay within 150, 30 and 16.
using enum Comparison::Clock;
const Comparison opening{"Page of 12 tables: opening", 15, OpenPage, DrawPlainScreen, Own};
const Comparison switching{"Page of 12 tables: switching to it", 7, SwitchPages, DrawPlainScreen, Own};
const Comparison following{"Page of 12 tables: another symbol", 3.5, ChangeSymbol, DrawPlainScreen, Own};
} // namespace
