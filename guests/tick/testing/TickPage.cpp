/*
 * Runs the whole program for a test and waits until its pane has caught up with the market. Open,
 * Show and Change each end in AwaitData, which polls for a pane whose key has its data, lets the
 * house market tell all it has, and then paints. ChooseKind brings up a view, if need be through
 * the settings.
 */
#include "tick/testing/TickPage.h"

#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
CTickPaneWnd* FindPaneIn(CWnd& window)
{
    // Searches depth first, a window before its children. A pane that is hidden or not ready is
    // passed over, but its children are still searched.
    auto* const pane = dynamic_cast<CTickPaneWnd*>(&window);
    if (pane && pane->IsReady() && pane->IsWindowVisible()) return pane;
    for (CWnd* const child : window.GetChildren()) {
        if (CTickPaneWnd* const found = FindPaneIn(*child)) return found;
    }
    return nullptr;
}

bool HasData(const CStockKey& key)
{
    const int last = key.GetTickCurrentIndex(tick::Trades) - 1;
    if (!key.IsQuoteValid()) return false;
    // A quote without a price needs no trades. Otherwise the last trade must bear the time of the
    // quote, which shows that the trades have caught up with it.
    return key.GetField(field::Price) == kNoInt ||
           key.GetTickField(tick::Trades, last, field::Time) == key.GetField(field::Time);
}
} // namespace

CTickPage::CTickPage(house::Time time, std::shared_ptr<IFeed> feed)
{
    // The clock is set before the program is built, so that it starts at the test's time.
    house::SetClock(time, 0);
    program_.emplace(feed ? std::move(feed) : house::MakeFeed(market_));
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
}

CTickPage::~CTickPage()
{
    // The program ends here, while the clock still stands as set and market_ still exists.
    program_.reset();
    house::ResetClock();
}

CTickPaneWnd* CTickPage::FindPane() const { return FindPaneIn(GetFrame()); }

CTickPaneWnd& CTickPage::Open(const CString& symbol)
{
    // Logs in with the part before the bar, or with the whole symbol if it has none.
    if (!GetFrame().IsLoggedIn()) program_->LogIn(symbol.substr(0, symbol.find('|')));
    if (symbol.ends_with(".HK")) EXPECT_TRUE(GetFrame().OpenLink("page://[Kyro.RCFILE]\\TREND?" + symbol));
    else EXPECT_TRUE(GetFrame().GetSymbolInput().OpenSymbolPage(symbol, SymbolPage::Trend));
    GetFrame().SetForegroundWindow();
    AwaitData();
    GetPane().SetFocus();
    return GetPane();
}

void CTickPage::Show(const CString& symbol)
{
    GetPane().SetSymbol(symbol, CTickPaneWnd::Lock::Ignore);
    AwaitData();
}

void CTickPage::AwaitData()
{
    // A pane without a key passes as well, since there is no data to wait for.
    EXPECT_TRUE(Await([this] { return FindPane() && (!GetPane().GetStockKey() || HasData(GetKey())); }));
    EXPECT_TRUE(Await(house::HasToldAll));
    GetFrame().UpdateWindow();
}

void CTickPage::Change(const std::function<void(CTickModeData&)>& edit)
{
    CTickModeData settings = *GetPane().GetModeData();
    edit(settings);
    GetPane().ApplyModeSetting(settings);
    AwaitData();
}

CTickChildWnd& CTickPage::ChooseKind(int kind)
{
    CTickChildWnd& view = *GetPane().GetView(kind);
    // If the pane refuses the kind, the settings are made to name it instead.
    if (!view.IsWindowVisible() && !GetPane().ChooseView(kind)) {
        Change([kind](CTickModeData& settings) {
            settings.selectRotatePaneID = {kind};
            settings.subchart = kind;
        });
    }
    AwaitData();
    return view;
}

void CTickPage::SavePicture(const CString& name)
{
    for (CTickChildWnd* const view : GetPane().GetShownViews())
        view->OnResumeUpdate();
    for (CWnd* const child : GetPane().GetChildren())
        child->Invalidate();
    input::Settle();
    input::SavePicture(GetFrame(), name);
}
