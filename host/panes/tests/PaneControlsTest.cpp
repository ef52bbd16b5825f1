#include "model/MarketModeData.h"
#include "panes/MarqueeWnd.h"
#include "panes/ScrollContainerWnd.h"
#include "panes/SettingsPage.h"
#include "panes/ViewTabCtrl.h"
#include "panes/tests/Places.h"
#include "resources/texts/Controls.h"
#include "testing/Hurry.h"

namespace
{
class PaneControls : public PlaceTest
{
protected:
    PaneControls() { parent.Create({.rect = {0, 0, 300, 120}, .style = WS_POPUP | WS_VISIBLE}); }
    void TearDown() override { parent.DestroyWindow(); }
    CWnd parent;
};

class Sheet : public CModePropertySheet
{
public:
    Sheet() : CModePropertySheet(pane::Adv) { AddPage(page); }

    CSettingsPage page{"内容",
                       {setting::Frame("显示"),
                        setting::Check("栏框标题", &CAdvModeData::showTitle),
                        setting::IfChecked(setting::Number("线宽:", &CAdvModeData::lineWidth, {1, 5}, "点")),
                        setting::Choice("指标:", &CAdvModeData::advID, {{"腾落", 1}, {"涨跌比", 4}}),
                        setting::Frame("图形"),
                        setting::Radios(&CAdvModeData::type, {{"线图", 2}, {"柱图", 7}}),
                        setting::NextColumn(),
                        setting::Frame("字型"),
                        setting::Fonts()}};
};

TEST_F(PaneControls, ATableOfSettingsWritesWhatWasChangedAndNothingElse)
{
    const auto settings = MakeModeData(pane::Adv);
    static_cast<CAdvModeData&>(*settings).advID = 9; // which the box does not offer
    Sheet sheet;
    std::unique_ptr<CModeData> edited;
    const auto press = [](std::initializer_list<int> keys) {
        for (const int key : keys)
            input::PressKey(key);
    };
    const auto change = [&] {
        EXPECT_EQ(input::FindCutTexts(sheet.page), std::vector<CString>{});
        input::SavePicture(sheet, "settings-table");
        CWnd& number = *sheet.page.GetChildren()[3];
        sheet.page.GetChildren()[1]->SetFocus();
        press({VK_TAB, VK_UP});
        sheet.page.GetChildren()[1]->SetFocus();
        press({VK_SPACE});
        EXPECT_FALSE(number.IsWindowEnabled());
        press({VK_SPACE, VK_TAB, VK_TAB, VK_TAB, VK_DOWN, VK_RETURN});
    };
    input::During({change}, [&] { edited = sheet.Edit(parent, *settings); });

    const auto& result = dynamic_cast<CAdvModeData&>(*edited);
    EXPECT_TRUE(result.showTitle);
    EXPECT_EQ(result.lineWidth, 3);
    EXPECT_EQ(result.type, 7);
    EXPECT_EQ(result.advID, 9);
    EXPECT_EQ(result.fontSize, 0);
}

class ToldSheet : public CModePropertySheet
{
public:
    ToldSheet() : CModePropertySheet(pane::Adv) { AddPage(page); }

    static std::vector<setting::Option> List()
    {
        if (!std::exchange(isAsked, true)) return {};
        return {{"上市", 1}, {"上柜", 4}};
    }
    static inline bool isAsked = false;
    CSettingsPage page{"内容", {setting::Choice("类股:", &CAdvModeData::advID, List)}};
};

TEST_F(PaneControls, AChoiceThatTheMarketTellsOnlyWhenItWasAskedIsThereWhenItIsShown)
{
    const auto settings = MakeModeData(pane::Adv);
    static_cast<CAdvModeData&>(*settings).advID = 4;
    ToldSheet::isAsked = false;
    ToldSheet sheet;
    CString shown;
    const auto look = [&] {
        shown = sheet.page.GetChildren()[1]->GetWindowText();
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [&] { sheet.Edit(parent, *settings); });
    EXPECT_EQ(shown, "上柜");
}

class DaySheet : public CModePropertySheet
{
public:
    DaySheet() : CModePropertySheet(pane::Adv) { AddPage(page); }

    CSettingsPage page{"内容", {setting::Day("日期:", &CAdvModeData::lineWidth)}};
};

TEST_F(PaneControls, ADayThatDoesNotExistIsRefusedInWords)
{
    const auto settings = MakeModeData(pane::Adv);
    static_cast<CAdvModeData&>(*settings).lineWidth = 20261228;
    DaySheet sheet;
    const auto type = [&sheet](const CString& day) {
        auto& field = dynamic_cast<CEdit&>(*sheet.page.GetChildren()[1]);
        field.SetFocus();
        field.SelectAll();
        input::Type(day);
        input::PressKey(VK_RETURN);
    };
    CString refusal;
    std::unique_ptr<CModeData> edited;
    input::During(
        {[&] { type("2026/02/30"); }, [&] { refusal = input::AnswerBox(DialogResult::Ok); }, [&] { type("20260228"); }},
        [&] { edited = sheet.Edit(parent, *settings); });
    EXPECT_EQ(refusal, CString(text::NoSuchDay));
    ASSERT_TRUE(edited);
    EXPECT_EQ(dynamic_cast<CAdvModeData&>(*edited).lineWidth, 20260228);
}

TEST_F(PaneControls, TabsWithoutRoomAreReachedByButtonsAndShowTheirViews)
{
    CRarEvarEva tabs;
    CWnd view;
    tabs.Create(parent, 1, parent.GetClientRect());
    tabs.AllowReorder(true);
    view.Create({.parent = &parent, .style = WS_CHILD | WS_VISIBLE});
    for (int tab = 0; tab < 9; ++tab)
        tabs.InsertView(-1, Format("委托回报%d", tab), tab == 8 ? &view : nullptr, tab);
    EXPECT_FALSE(view.IsWindowVisible());
    CPaneTabCtrl& strip = tabs.GetStrip();
    for (int count = 0; count < 10; ++count)
        input::Click(strip, {295, 10});
    EXPECT_EQ(tabs.GetCurSel(), 8);
    EXPECT_TRUE(view.IsWindowVisible());
    input::SavePicture(parent, "view-tabs");

    // The slope between two tabs belongs to the chosen one, as far as that reaches.
    int edge = 0;
    while (edge < 300 && strip.HitTestTab({edge, 21}) != 8)
        ++edge;
    EXPECT_EQ(strip.HitTestTab({edge, 2}), 7);

    input::Press(strip, {edge + 30, 10});
    input::Release(strip, {edge - 30, 10});
    EXPECT_EQ(tabs.GetItemData(7), 8);
    EXPECT_EQ(tabs.GetView(tabs.GetCurSel()), &view);
    tabs.DestroyWindow();
}

TEST_F(PaneControls, TabsAreChosenAsSoonAsTheyHaveCome)
{
    CRarEvarEva tabs;
    tabs.Create(parent, 1, parent.GetClientRect());
    for (const char* const caption : {"orders", "deals"})
        tabs.InsertView(-1, caption);
    int second = 0;
    while (tabs.GetStrip().HitTestTab({second, 10}) != 1)
        ++second;
    const input::Hurry customer;
    tabs.ShowWindow(false);
    tabs.ShowWindow(true);
    input::Click(tabs.GetStrip(), {second, 10});
    EXPECT_EQ(tabs.GetCurSel(), 1);
    tabs.DestroyWindow();
}

TEST_F(PaneControls, ControlWithTabTakesTheKeyboardIntoTheNextView)
{
    class Owner : public CWnd
    {
    public:
        ~Owner() override { DestroyWindow(); }
        CRarEvarEva tabs;

    private:
        void OnSetFocus() override { tabs.GetView(tabs.GetCurSel())->SetFocus(); }
    };
    std::array<CWnd, 2> views;
    Owner owner;
    owner.Create({.parent = &parent, .rect = parent.GetClientRect(), .style = WS_CHILD | WS_VISIBLE});
    owner.tabs.Create(owner, 1, owner.GetClientRect());
    for (CWnd& view : views) {
        view.Create({.parent = &owner.tabs, .style = WS_CHILD});
        owner.tabs.InsertView(-1, "list", &view);
    }
    parent.SetForegroundWindow();
    input::Settle();
    owner.SetFocus();
    for (const std::size_t next : {1, 0}) {
        input::PressKey(VK_TAB, {.control = true});
        EXPECT_TRUE(views[next].HasFocus()) << next;
    }
}

TEST_F(PaneControls, AScrollContainerStopsAtItsLastPage)
{
    CScrollContainerWnd container;
    container.Create({.parent = &parent, .rect = {0, 0, 300, 15}, .style = WS_CHILD | WS_VISIBLE});
    container.SetRange({.least = 0, .most = 24, .position = 0, .page = 10});
    input::Settle();
    for (const int position : {10, 15}) {
        input::Click(container, {275, 7});
        EXPECT_EQ(container.GetPosition(), position);
    }
    container.DestroyWindow();
}

// Only the test makes it move.
class Ticker : public CMarqueeWnd
{
public:
    ~Ticker() override { DestroyWindow(); }
    void Step(int count)
    {
        SetMode(Mode::AutoStart);
        while (count-- > 0)
            Tick();
        SetMode(Mode::Stopped);
        UpdateWindow();
    }
    int supply = 0;
    int made = 0;
    CString clicked;

private:
    void AppendItems(Items& items) override
    {
        if (made < supply) items.push_back(std::make_shared<CMarqueeItem>(Format("新闻%02d", made++)));
    }
    const CFontRef& GetFontRef(FontKind) const override { return font_; }
    void OnItemClick(const Hit& hit) override { clicked = hit.item->OnNeedText(hit.part); }

    CFontRef font_;
};

TEST_F(PaneControls, ATickerMovesWithoutJumpsKeepsFewItemsAndStandsUnderTheMouse)
{
    Ticker ticker;
    ticker.Create(parent, 1);
    ticker.MoveWindow({0, 0, 300, 30});
    ticker.Step(200);
    ticker.supply = 40;
    ticker.Step(5);
    EXPECT_EQ(ticker.GetScrollOffset(), -290) << "the first news enters at the right, however late it is";

    for (int step = 0; step < 900; ++step) {
        const CMarqueeWnd::Hit before = ticker.HitTest({250, 12});
        ticker.Step(1);
        ASSERT_EQ(ticker.HitTest({248, 12}).item, before.item) << step;
    }
    EXPECT_GT(ticker.made, 30);
    EXPECT_LE(ticker.GetItems().size(), 10u);
    ticker.Step(2000);
    input::SavePicture(ticker, "ticker");

    CPoint at{100, 12};
    while (!ticker.HitTest(at).item)
        ++at.x;
    input::Move(ticker, at);
    const int offset = ticker.GetScrollOffset();
    ticker.Step(10);
    EXPECT_EQ(ticker.GetScrollOffset(), offset);
    const CString tip = input::Rest(ticker, at);
    input::Click(ticker, at);
    EXPECT_TRUE(tip.starts_with("新闻"));
    EXPECT_EQ(ticker.clicked, tip);
}

TEST_F(PaneControls, ATickerThatGrowsShowsNoNewsTwice)
{
    for (const int steps : {40, 400}) { // before and after the first news have passed
        Ticker ticker;
        ticker.supply = 40;
        ticker.Create(parent, 1);
        ticker.MoveWindow({0, 0, 200, 30});
        ticker.Step(steps);
        ticker.MoveWindow({0, 0, 900, 30});
        for (int step = 0; step < 300; ++step) {
            std::vector<CString> seen;
            std::optional<int> left; // of the one before
            for (int x = 0; x < 900; x += 5) {
                const CMarqueeWnd::Hit hit = ticker.HitTest({x, 12});
                if (hit.item && std::exchange(left, hit.rect.left) != hit.rect.left)
                    seen.push_back(hit.item->OnNeedText(1));
            }
            ASSERT_FALSE(seen.empty());
            ASSERT_EQ(std::ranges::adjacent_find(seen, std::greater_equal()), seen.end()) << steps << " " << step;
            ticker.Step(1);
        }
    }
}
} // namespace
