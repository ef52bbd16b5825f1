// The running program, its customer at the house's brokerage, and the floating window of his order buckets.
#pragma once

#include "frame/MainFrame.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/buckets/BucketFloatDlg.h"
#include "trade/login/TraderFolder.h"
#include "trade/testing/TestTrader.h"

class Buckets : public testing::Test, public CTestTrader
{
protected:
    // One size for the main window in each test, since clicks and pictures go by places on the
    // screen.
    Buckets()
    {
        Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
        input::Settle();
    }

    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    // Tests call it again instead of keeping the reference when a login or closing may have
    // replaced the window or its list.
    CVazBucketWnd& Open()
    {
        auto* const window = dynamic_cast<CBucketFloatDlg*>(CTradeWindows::Get().Open(TradeWindow::Basket, Frame()));
        input::Settle();
        return window->GetBuckets();
    }
    // There is no active list while he is logged out.
    static CViewTradeM& List(CVazBucketWnd& window) { return *window.GetActiveList(); }
    // Copies, so a list that alters its orders leaves the caller's untouched.
    static OrderArray Share(const std::vector<COrder>& orders)
    {
        OrderArray shared;
        for (const COrder& order : orders)
            shared.push_back(std::make_shared<COrder>(order));
        return shared;
    }
    static void Press(CViewTradeM& list, int control)
    {
        const auto* const button = list.GetDlgItem(control);
        input::Click(*button, button->GetClientRect().CenterPoint());
    }
    // Looks the column up among those of the brokerage's stock list, so it fits no list with other
    // columns.
    static ReportCell Cell(CViewTradeM& list, int row, OrderCell cell)
    {
        return list.GetReport().GetCell(row, FindColumn(kBrokerageStockColumns, cell));
    }
    CString Path(const CString& name) const { return GetTraderFolder() + "\\" + name; }
};
