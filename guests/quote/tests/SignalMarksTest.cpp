// The marks of strategies' signals in the last column of a quote table.
#include "alerts/signals/SignalAdapter.h"
#include "alerts/testing/SignalFeed.h"
#include "clock/Clock.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "quote/QuotePaneWnd.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char *kRising = "AL000002.TW", *kLarge = "AL000134.TW", *kUnusual = "AL000135.TW";
constexpr int kNow = 10 * 3600; // seconds

CString GetMark(const CQuotePaneSignalDataMgr& marks, const CString& symbol)
{
    // The "-" stands for a symbol without a mark, so that a missing mark can be compared like a
    // text.
    const std::optional<QuoteMessage> message = marks.GetSignalTextAndColor(symbol);
    return message ? message->text : CString("-");
}
} // namespace

TEST(SignalMarks, HoldForAMinuteAndNameTheNewestSignal)
{
    const auto feed = std::make_shared<SignalFeed>();
    feed->symbols = {MakeStock("2330.TW", "台積電"),
                     MakeStock("2317.TW", "鴻海"),
                     MakeStock("1101.TW", "台泥"),
                     MakeStock("2412.TW", "中华电")};
    feed->symbols.push_back({.id = kRising, .name = "敲进", .exchange = kExchTW, .type = 21, .subType = 0});
    feed->symbols.push_back({.id = kLarge, .name = "大於%1张", .exchange = kExchTW, .type = 21, .subType = 2});
    feed->symbols.push_back({.id = kUnusual, .name = "大於均量", .exchange = kExchTW, .type = 21, .subType = 2});
    CTestProgram program(feed);
    program.LogIn("2330.TW");
    feed->GetReceiver().OnClock(20261224, 100000);
    // Each signal has a base volume of 10, so its volume times ten is its percentage of the
    // average: 31 gives 310.
    const auto signal = [](const char* symbol, int time, int volume) {
        return AlertListItem{.time = time, .price = 100, .volume = volume, .symbol = symbol, .baseVolume = 10};
    };
    // The times are set around 10:00:00. 1101 is exactly 60 seconds old, which is already too old.
    // 2330 is in two lists, at 09:59:10 here and at 09:59:20 in the next, and the newer one must
    // win.
    feed->SetDay(
        {.list = kRising,
         .items = {signal("1101.TW", kNow - 60, 1), signal("2330.TW", kNow - 50, 1), signal("2317.TW", kNow, 1)}});
    // 501 is just above the limit of 500 set below. The 500 of 2317 cannot show whether the limit
    // itself counts, since that symbol has a newer signal in the first list anyway.
    feed->SetDay({.list = kLarge, .items = {signal("2330.TW", kNow - 40, 501), signal("2317.TW", kNow - 1, 500)}});
    // The second signal is newer but has exactly 300 percent, which is not enough, so the mark
    // must stay with the older one at 09:59:30.
    feed->SetDay({.list = kUnusual, .items = {signal("2412.TW", kNow - 30, 31), signal("2412.TW", kNow - 20, 30)}});

    CQuotePaneSignalDataMgr marks;
    CQuoteModeData::Signals settings{.showMessageField = true, .checkedAlertID = {kRising, kLarge, kUnusual}};
    settings.alertCondition = {{.market = kExchTW, .kind = kVolumeCondition, .isEnabled = true, .values = {500}},
                               {.market = kExchTW, .kind = kRatioCondition, .isEnabled = true, .values = {300}}};
    marks.SetModeData(settings);
    marks.SetActive(true);
    // One list is followed for each checked alert.
    EXPECT_EQ(feed->GetFollowed().size(), 3u);
    marks.ProcessSignals();
    EXPECT_EQ(GetMark(marks, "1101.TW"), "-") << "a minute ago";
    // The limit from the settings replaces the %1 in the name of the list.
    EXPECT_EQ(GetMark(marks, "2330.TW"), "09:59:20 大於500张(台湾)");
    EXPECT_EQ(GetMark(marks, "2412.TW"), "09:59:30 大於均量(台湾)") << "the later one is not three times the average";
    EXPECT_EQ(GetMark(marks, "2317.TW"), "10:00:00 敲进(台湾)");
    EXPECT_EQ(marks.GetSignalTextAndColor("2317.TW")->color, color::Rise);

    // Its signals came before it was made, so it has to find them in the lists that are already
    // there.
    CQuotePaneSignalDataMgr later; // of a table that is opened beside the first one
    later.SetModeData(settings);
    later.SetActive(true);
    later.ProcessSignals();
    EXPECT_EQ(GetMark(later, "2317.TW"), "10:00:00 敲进(台湾)");
    later.SetActive(false);
    // The new clock says 08:00, earlier than the signal's 10:00, so the time of day alone would
    // not show that it is old; the date must.
    feed->GetReceiver().OnClock(20261225, 80000); // the lists still have those of yesterday
    later.SetActive(true);
    later.ProcessSignals();
    EXPECT_EQ(GetMark(later, "2317.TW"), "-");
    later.SetActive(false);

    // The test moves no clock between these calls: three leave the marks as they are, and the
    // fourth takes them away and says so by returning true.
    for (int call = 1; call < 4; ++call)
        EXPECT_FALSE(marks.ExpireMarks());
    EXPECT_TRUE(marks.ExpireMarks());
    EXPECT_EQ(GetMark(marks, "2317.TW"), "-");
    // The other table has already been made inactive, so nothing may be followed once this one is
    // too.
    marks.SetActive(false);
    EXPECT_TRUE(feed->GetFollowed().empty());
}

TEST(SignalMarks, StandBehindTheColumnsOfTheTableAndOnPaper)
{
    // At 10:30 a mark made now begins with "10:", which is what the test looks for below. The
    // inner block ends the program and its market before the clock is reset.
    house::SetClock({.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000}, 0);
    {
        house::Market market;
        CTestProgram program(house::MakeFeed(market));
        program.GetFrame().SetWindowPlacement({.normal = {0, 0, 1500, 900}});
        program.LogIn("2330.TW");
        EXPECT_TRUE(program.GetFrame().OpenLink("page://[Kyro.RCFILE]\\SIGNAL"));
        input::Settle();
        CQuotePaneWnd& table = *FindWindow<CQuotePaneWnd>(program.GetFrame());
        // Fields are asked for by the index in the list, not by the row on the screen, so the row
        // is translated first.
        const auto read = [&table](int row) {
            return table.GetFieldEngine().GetFieldString(table.GetRows()[row].listIndex, field::Message);
        };
        // The first marked row is kept, because the printed page is read at the same row.
        int marked = -1;
        EXPECT_TRUE(Await([&] {
            for (int row = 0; row < table.GetRows().GetCount() && marked < 0; ++row)
                if (read(row).starts_with("10:")) marked = row;
            return marked >= 0;
        }));
        // The marks are expected in the last column. Its index is also the number of columns that
        // remain once it is gone.
        const int last = table.GetGrid(0).GetColumnCount() - 1;
        EXPECT_TRUE(Await([&] { // each can be read
            const CQuoteGridWnd& grid = table.GetGrid(0);
            for (int row = 0; row < table.GetRows().GetCount(); ++row)
                if (grid.GetColumn(last).width < grid.MeasureCell(field::Message, read(row))) return false;
            return true;
        }));
        input::Settle();
        input::SavePicture(program.GetFrame(), "signal-marks");
        EXPECT_EQ(table.GetGrid(0).GetColumn(last).title, "讯息");

        // The print is used through a pointer just below, so the test must stop here if there are
        // no pages.
        ASSERT_GT(table.GetPrintPageCount({3000, 2000}), 0);
        EXPECT_EQ(Find(table.GetPrint()->GetText(marked, last), "10:"), 0);
        table.OnPrintEnd();

        // The customer's own set of columns has none of it.
        CQuoteModeData settings = table.GetSettings();
        // Only the column is switched off; the checked alerts must still be in the settings
        // afterwards.
        settings.signals.showMessageField = false;
        table.ApplyModeSetting(settings);
        EXPECT_EQ(table.GetGrid(0).GetColumnCount(), last);
        EXPECT_TRUE(table.GetSettings().signals.checkedAlertID.size() > 1);
    }
    house::ResetClock();
}
