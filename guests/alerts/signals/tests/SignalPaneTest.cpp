// The shipped page for signals, on the house market in the middle of a trading day.
#include "alerts/signals/SignalPaneWnd.h"

#include "alerts/signals/SignalAdapter.h"
#include "clock/Clock.h"
#include "draw/ColorSet.h"
#include "exchange/HouseFeed.h"
#include "exchange/Market.h"
#include "frame/MainFrame.h"
#include "kyUI/SpinBox.h"
#include "panes/ModePropertySheet.h"
#include "panes/PaneKinds.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Signals.h"
#include "resources/dialogs/Panes.h"
#include "testing/FindWindow.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/DC.h"
#include "ui/Wait.h"

#include <gtest/gtest.h>

namespace
{
constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

class SignalPage : public testing::Test
{
protected:
    SignalPage()
    {
        house::SetClock(kMorning, 0);
        program_.emplace(house::MakeFeed(market_));
        Frame().SetWindowPlacement({.normal = {0, 0, 1500, 900}});
        program_->LogIn("2330.TW");
        EXPECT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\SIGNAL"));
        Frame().SetForegroundWindow();
        AwaitSignals();
    }
    ~SignalPage() override
    {
        program_.reset();
        house::ResetClock();
    }

    CMainFrame& Frame() const { return program_->GetFrame(); }
    CSignalPaneWnd& GetPane(std::size_t index) const { return *FindWindows<CSignalPaneWnd>(Frame()).at(index); }
    CSignalPaneWnd& ListPane() const { return GetPane(0); }
    CSignalPaneWnd& TickerPane() const { return GetPane(1); }
    // They come in several batches, and each pane sorts them out.
    void AwaitSignals() const
    {
        const auto isSorting = [this](std::size_t pane) { return GetPane(pane).GetDataManager().IsSorting(); };
        EXPECT_TRUE(Await(house::HasToldAll));
        EXPECT_TRUE(Await([&] { return !isSorting(0) && !isSorting(1); }));
        input::Settle();
    }
    void PassMinutes(int minutes)
    {
        house::SetClock({.date = kMorning.date, .millisecond = kMorning.millisecond + minutes * 60'000}, 0);
    }

    house::Market market_;
    std::optional<CTestProgram> program_;
};
} // namespace

TEST_F(SignalPage, ShowsTheNewestSignalOnTopAndLetsHimRead)
{
    CSignalPaneWnd& pane = ListPane();
    const CSignalListWnd& list = pane.GetList();
    const auto time = [&list](int row) { return list.GetRow(row)->trade.time; };
    EXPECT_GT(time(0), (10 * 60 + 25) * 60);
    EXPECT_GE(time(0), time(1));
    EXPECT_EQ(list.GetSignalCount(), std::ssize(*pane.GetDataManager().GetItems()));
    input::SavePicture(Frame(), "signal-page");

    // The rows that he reads stay while others come in above.
    pane.SetFocus();
    input::PressKey(VK_NEXT);
    input::Settle();
    const int top = list.GetTopRow(), count = list.GetSignalCount(), read = time(0);
    EXPECT_EQ(top, list.GetVisibleRowCount());
    PassMinutes(5);
    AwaitSignals();
    ASSERT_TRUE(Await([&] { return list.GetSignalCount() > count; }));
    AwaitSignals();
    EXPECT_EQ(time(0), read);
    EXPECT_EQ(list.GetTopRow() - top, list.GetSignalCount() - count);
    input::PressKey(VK_HOME);
    input::Settle();
    EXPECT_GT(time(0), (10 * 60 + 30) * 60);
}

TEST_F(SignalPage, HasATabForEachCondition)
{
    CSignalPaneWnd& pane = ListPane();
    const CSignalListWnd& list = pane.GetList();
    const int all = list.GetSignalCount(), condition = signalcolumn::Condition;
    EXPECT_EQ(pane.GetTabs().GetTabCount(), 7);
    EXPECT_TRUE(list.GetColumn(condition).isShown);
    const CString message = list.GetCellText(0, condition);
    EXPECT_NE(Find(message, "("), -1) << "the market stands behind it";
    EXPECT_GT(list.GetColumn(condition).width, pane.GetFontRef(FontKind::Text).GetTextExtent(message).cx);

    pane.SetFocus();
    input::PressKey(VK_BACK); // to the last one, his own condition
    input::Settle();
    EXPECT_EQ(pane.GetTabs().GetCurSel(), 6);
    ASSERT_TRUE(Await([&] { return list.GetSignalCount() > 0 && list.GetSignalCount() < all; }));
    EXPECT_FALSE(list.GetColumn(condition).isShown);
    const SharedSignals shown = pane.GetDataManager().GetItems();
    for (const SignalPtr& signal : *shown)
        EXPECT_GT(signal->trade.volume, 30);
    input::SavePicture(pane, "signal-condition");
    input::PressKey(VK_SPACE);
    EXPECT_EQ(pane.GetTabs().GetCurSel(), 0);
}

TEST_F(SignalPage, ShiftedColumnsComeBackWithTheRoomForThem)
{
    CSignalPaneWnd& pane = ListPane();
    const auto showsPrices = [&pane] { return !pane.GetList().GetHeaderCellRect(signalcolumn::Price).IsEmpty(); };
    Frame().SetWindowPlacement({.normal = {0, 0, 800, 600}});
    input::Settle();
    for (int column = signalcolumn::kFixed; column < signalcolumn::kCount; ++column)
        pane.ExecuteCommand(cmd::ShiftColumnsRight);
    EXPECT_FALSE(showsPrices());
    Frame().SetWindowPlacement({.normal = {0, 0, 1900, 900}});
    input::Settle();
    EXPECT_TRUE(showsPrices());
}

TEST_F(SignalPage, RunsAsATickerAtTheChosenSpeed)
{
    CSignalPaneWnd& pane = TickerPane();
    EXPECT_FALSE(pane.GetSignalModeData().ShowsList());
    const CMarqueeWnd::Items& items = pane.GetTicker().GetItems();
    const auto hasSymbol = [](const auto& item) {
        return !static_cast<const CTradeMarqueeItem&>(*item).GetSymbol().empty();
    };
    ASSERT_TRUE(Await([&] { return !items.empty() && hasSymbol(items.back()); }));
    EXPECT_TRUE(hasSymbol(items.front())) << "there are none, it says";
    EXPECT_TRUE(Await([&pane] { return pane.GetTicker().GetScrollOffset() > -pane.GetClientRect().right / 2; }));
    input::SavePicture(pane, "signal-ticker");
    // What moves already is written anew when the customer takes a light ground.
    const CMarqueeItem& item = *pane.GetTicker().GetItems().back();
    const CRect name = item.GetPartRect(CTradeMarqueeItem::Name);
    CColorSet light;
    light.LoadScheme(2);
    CMemDC dc({name.right, name.bottom});
    dc.FillSolidRect(name, light.GetColor(color::Ground));
    item.Draw(dc, light, {}, 0, {pane.GetFontRef(FontKind::Text), pane.GetFontRef(FontKind::Digits)});
    int dark = 0;
    for (int x = name.left; x < name.right; ++x)
        dark += (dc.GetPixel({x, name.CenterPoint().y}).value & 0xff) < 0x80;
    EXPECT_GT(dark, 0);
    const int height = pane.GetClientRect().Height();
    pane.MoveWindow({0, 0, 1500, 20});
    for (int step = 0; step < 6; ++step)
        pane.ExecuteCommand(cmd::LargerFont);
    EXPECT_GT(pane.GetFontRef(FontKind::Text).GetHeight(), 20);
    EXPECT_LE(item.GetPartRect(CTradeMarqueeItem::Name).Height(), 20) << "cut";
    pane.MoveWindow({0, 0, 1500, height});
    EXPECT_TRUE(pane.ExecuteCommand(cmd::SignalsFast));
    EXPECT_EQ(pane.GetTicker().settings.GetSpeed(), CMarqueeData::kFast);
    EXPECT_FALSE(ListPane().ExecuteCommand(cmd::SignalsFast)) << "a list has no speed";
}

TEST_F(SignalPage, NothingStaysSubscribedBehindIt)
{
    EXPECT_FALSE(CSignalCallBackDataAdapter::GetInstance().IsIdle());
    EXPECT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\MONITOR"));
    input::Settle();
    EXPECT_TRUE(CSignalCallBackDataAdapter::GetInstance().IsIdle());
}

TEST_F(SignalPage, SettingsSurviveALookAndAddAConditionOfHisOwn)
{
    const CSignalModeData& settings = ListPane().GetSignalModeData();
    const std::unique_ptr<CModePropertySheet> sheet = MakeSettingsSheet(pane::Signal);
    const auto look = [&] {
        input::PictureSheet pictures;
        for (int page = 0; page < std::ssize(sheet->GetPages()); ++page) {
            OpenSettingsPage(*sheet, page);
            EXPECT_EQ(input::FindCutTexts(*sheet), std::vector<CString>());
            pictures.Add(*sheet);
        }
        pictures.Save("signal-settings");
    };
    const auto accept = [&] { sheet->GetDlgItem(dialog::PaneSettings::Ok)->Click(); };
    std::unique_ptr<CModeData> changed;
    input::During({look, accept}, [&] { changed = sheet->Edit(Frame(), settings); });
    ASSERT_TRUE(changed);
    const auto toText = [](const CModeData& data) {
        CAttrSet element(MakeXml("Mode"), CAttrSet::Use::Write);
        data.Save(element, kPageVersion);
        return element.GetNode().ToText();
    };
    EXPECT_EQ(toText(*changed), toText(settings));

    FieldListSpecs conditions = settings.choice.conditions;
    conditions.push_back({.market = 7, .kind = kRatioCondition, .isEnabled = true, .values = {50}});
    static_cast<CSignalModeData&>(*changed).SetConditions(conditions);
    ListPane().ApplyModeSetting(*changed);
    EXPECT_EQ(ListPane().GetTabs().GetTabCount(), 8);
    EXPECT_EQ(ListPane().GetDataManager().GetTabCaption(7), "单笔成交大於每分钟均量的50%(香港)");
}

TEST_F(SignalPage, TabsStandStillBehindTheSettingsWhichTakeFractions)
{
    constexpr int kLimitPage = 3, kLongerThanATurn = 1'500;
    CSignalPaneWnd& pane = ListPane();
    CSignalModeData turning = pane.GetSignalModeData();
    turning.rotate = true;
    turning.cycleTime = 1;
    pane.ApplyModeSetting(turning);
    const auto choose = [&pane] {
        WaitWithMessages({CEvent()}, kLongerThanATurn);
        EXPECT_EQ(pane.GetTabs().GetCurSel(), 0);
        auto& sheet = dynamic_cast<CDialog&>(*GetActiveWindow());
        for (CButton* const each : FindWindows<CButton>(sheet))
            if (each->GetKind() == ControlKind::CheckBox && each->IsWindowVisible()) each->Click();
        const std::vector<CKYSpinBox*> numbers = FindWindows<CKYSpinBox>(sheet);
        ASSERT_EQ(numbers.size(), 10u);
        numbers[0]->SetNumber(0.5);
        numbers[1]->SetNumber(1.25);
        sheet.GetDlgItem(dialog::PaneSettings::Ok)->Click();
    };
    input::During({[] { OpenSettingsPage(dynamic_cast<CDialog&>(*GetActiveWindow()), kLimitPage); }, choose},
                  [&pane] { EXPECT_TRUE(pane.ExecuteCommand(cmd::SignalSettings)); });
    const SignalLimits& limits = pane.GetSignalModeData().choice.limits[kTaiwan];
    EXPECT_EQ(limits.price, 50);
    EXPECT_EQ(limits.rise.from, 1.25);
    EXPECT_TRUE(Await([&pane] { return pane.GetTabs().GetCurSel() > 0; }));
}
