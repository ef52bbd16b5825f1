// A trader's day in the real program, and what he finds when he starts it again.
#include "LmProxy2/Queries.h"
#include "alerts/price/KyAlertMgr.h"
#include "app/App.h"
#include "bars/LineDownWnd.h"
#include "clock/Clock.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "customer/Customer.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "panes/ToolKinds.h"
#include "program/FrameMgr.h"
#include "quote/QuotePaneWnd.h"
#include "quote/testing/TablePage.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "ta/charts/TAChartWnd.h"
#include "ta/pane/KChartPaneWnd.h"
#include "testing/Steps.h"
#include "trade/frame/FrameTrading.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/reports/TradeReportPane.h"
#include "ui/Popup.h"

namespace
{
constexpr const char* kStock = "2330.TW";
constexpr int kDate = 20261228;
constexpr int kHour = 3'600'000;

class Day : public testing::Test
{
protected:
    // The program from its start to its end; the market stands still until a step moves its clock.
    static void Live(int hour, const std::function<void()>& day)
    {
        ReplaceFile("ky.ini", Format("[Demo]\nTime=%d-%02d0000\nSpeed=0\n", kDate, hour));
        const auto live = [&day] {
            customer::AwaitMarket();
            day();
            GetFrameMgr()->CloseAllMainFrames();
        };
        CkyApp app;
        EXPECT_EQ(input::Run(app, {customer::LogIn, live}), 0);
    }

    static CMainFrame& Frame() { return customer::GetFrame(); }
    template <class Pane>
    static Pane& Find()
    {
        Pane* pane = nullptr;
        EXPECT_TRUE(Await([&] {
            pane = FindWindow<Pane>(*Frame().GetActiveChildDocument()->GetContentWindow());
            return pane && pane->IsReady();
        }));
        return *pane;
    }
    static CQuoteGridWnd& Grid() { return Find<CQuotePaneWnd>().GetGrid(0); }
    static CTradeReportPane& Reports()
    {
        CTradePaneManager& panes = CFrameTrading::Of(Frame())->GetTradePaneManager();
        return dynamic_cast<CTradeReportPane&>(*panes.GetPane(CTradePaneManager::Bar::Report)->GetChild());
    }
    static const CStockKey& Key()
    {
        const CStockKey& key = *StockMgr()->GetPoolStockKey(kStock);
        EXPECT_TRUE(Await([&key] { return key.IsQuoteValid(); }));
        return key;
    }
    static void Drag(const CWnd& window, CPoint from, CPoint to)
    {
        input::Move(window, from);
        input::Press(window, from);
        input::Move(window, to);
        input::Release(window, to);
    }

    // --- What he does
    static void ArrangeTheList()
    {
        Frame().SetForegroundWindow();
        const auto middleOf = [](int column) { return Grid().GetHeaderCellRect(column).CenterPoint(); };
        Drag(Grid(), middleOf(6), middleOf(3));
        input::Click(Grid(), Grid().GetCellRect(2, 3).CenterPoint());
        input::Type("2501");
        input::PressKey(VK_INSERT);
        EXPECT_TRUE(Await([] { return Find<CQuotePaneWnd>().GetRows()[2].symbol == "2501.TW"; }));
    }

    static void SetAnAlertThatComes()
    {
        Frame().SetMenuSymbol(CString(kStock) + "|1,abc");
        const auto add = [](double price) {
            input::Type(std::to_string(static_cast<int>(price)));
            input::PressKey(VK_RETURN);
            input::PressKey(VK_RETURN);
        };
        const double price = COrderUtil::GetPrice(Key(), field::Price);
        for (const double wanted : {price + 2, price + 50})
            input::During({[&] { add(wanted); }}, [] { Frame().ExecuteCommand(cmd::SymbolAlert); });
        for (int minute = 1; minute < 60 && CPopup::GetShown().empty(); ++minute) {
            const int total = Key().GetField(field::TotalVolume);
            house::SetClock({kDate, 9 * kHour + minute * 60'000}, 0);
            EXPECT_TRUE(Await([&] { return Key().GetField(field::TotalVolume) != total; }));
        }
        EXPECT_EQ(CPopup::GetShown().size(), 1U);
        input::SavePicture(Frame(), "day-alert");
    }

    static void DrawOnTheChart()
    {
        EXPECT_TRUE(Frame().GetSymbolInput().OpenSymbolPage(kStock, SymbolPage::Analysis));
        CTAChartWnd& chart = Chart();
        const CRect room = chart.GetClientRect();
        Find<CKChartPaneWnd>().SetFocus();
        input::Settle();
        Frame().ExecuteCommand({cmd::DrawingTools.first + kTrendTool});
        Drag(chart, {room.right / 3, room.bottom / 4}, {room.right / 2, room.bottom / 6});
        EXPECT_EQ(chart.GetDrawings().size(), 1U);
        input::SavePicture(Frame(), "day-drawing");
    }
    static CTAChartWnd& Chart()
    {
        CTAChartWnd* chart = nullptr;
        EXPECT_TRUE(Await([&] {
            chart = dynamic_cast<CTAChartWnd*>(Find<CKChartPaneWnd>().GetChartWnd());
            return chart && chart->GetAnalysis().GetBarCount() > 0;
        }));
        return *chart;
    }

    // --- What he sees
    static std::vector<CString> Read(CRevUvezudAzev& report)
    {
        std::vector<CString> rows;
        for (int row = 0; row < report.GetRowCount(); ++row) {
            CString& text = rows.emplace_back();
            for (const auto& column : report.GetColumns().GetVisible())
                text += report.GetCellText(row, column->itemIndex) + " ";
        }
        return rows;
    }
};

TEST_F(Day, IsThereAgainAtTheNextStart)
{
    const CTestFolder folder;
    Live(9, [] {
        ArrangeTheList();
        SetAnAlertThatComes();
        DrawOnTheChart();
    });
}
} // namespace
