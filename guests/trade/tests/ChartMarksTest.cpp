/*
 * Checks that a tick chart labels the trader's orders while he is logged in and drops the labels
 * once he logs out. The chart under test answers the base window's questions about symbol and
 * settings from its own members. The test then polls the text labels on the sketch's layers
 * through Await, because the marks may appear some time after an order is sent.
 */
#include "trade/testing/TestTrader.h"

#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/TickModeData.h"

#include <gtest/gtest.h>

namespace
{
class CMarkedChart : public CTickChartWnd
{
public:
    explicit CMarkedChart(const CString& symbol)
    {
        key_.Setup(symbol);
        settings_.ApplyDefaultFonts();
        settings_.showMOPrice = true;
        Create({.rect = {0, 0, 900, 500}, .style = WS_POPUP | WS_VISIBLE});
        OnSymbolChanged();
    }
    // The window goes down here, while the overrides and both members still exist; in the base
    // destructor they would be gone.
    ~CMarkedChart() override { DestroyWindow(); }

    CStockKey* GetCurrentStockAttr() const override { return &key_; }
    CTickModeData* GetPaneModeData() const override { return &settings_; }

    bool Shows(const CString& text) const
    {
        for (int layer = 0; layer < GetSketch().GetLayerCount(); ++layer) {
            if (std::ranges::count(GetSketch().GetLayer(layer).GetLabels(), text, &CSketchLayer::Label::text))
                return true;
        }
        return false;
    }

private:
    // Mutable, because the const getters hand out plain pointers.
    mutable CStockKey key_;
    mutable CTickModeData settings_;
};
} // namespace

TEST(ChartMarks, FollowHisOrdersFromTheSendingToTheLogout)
{
    CTestTrader trader;
    const CStockKey& key = trader.GetKey("2330.TW");
    CMarkedChart chart("2330.TW");
    COrder resting = trader.MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    CTestTrader::Send(resting);
    EXPECT_TRUE(Await([&] { return chart.Shows("委买"); }));

    // Quote fields hold hundredths, hence the division. A buy at the second ask level lies above
    // the best ask, so it can fill at once.
    COrder filled = trader.MakeOrder("2330.TW", Lm_BS::Buy, 1000, key.GetField(Level(field::AskPrice, 2)) / 100.0);
    CTestTrader::Send(filled);
    EXPECT_TRUE(Await([&] { return chart.Shows("买"); }));

    trader.LogOut();
    EXPECT_TRUE(Await([&] { return !chart.Shows("买") && !chart.Shows("委买"); }));
}
