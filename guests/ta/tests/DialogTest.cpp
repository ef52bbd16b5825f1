/*
 * Runs the chart dialogs the way a user would. Each test opens a page on a symbol, then hands
 * input::During a list of steps and an action that brings up a dialog, box or menu. The steps look
 * up their controls in whatever window is active when they run, so one list can pass from a dialog
 * to a message box above it and back. What counts afterwards is read from the page's settings and
 * analysis, the saved sets or the written file. Some tests also save pictures of the windows.
 */
#include "core/File.h"
#include "core/Table.h"
#include "frame/MainFrame.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Kchart.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Services.h"
#include "ta/dialogs/KChartSettingSheet.h"
#include "ta/dialogs/StyleDialogs.h"
#include "ta/testing/KChartPage.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>
#include <set>

namespace
{
// The first that is seen, below the dialog in front.
template <class Control>
Control* FindIn(CWnd& window, int id)
{
    // Depth first, and a hidden child is skipped with all it contains. Where tab pages reuse an
    // id, the control on the page in view is found.
    for (CWnd* const child : window.GetChildren()) {
        if (!child->IsWindowVisible()) continue;
        auto* const control = dynamic_cast<Control*>(child);
        if (control && child->GetDlgCtrlID() == id) return control;
        if (Control* const inner = FindIn<Control>(*child, id)) return inner;
    }
    return nullptr;
}

// The control class comes from the type of the id, so callers need not name it. The control must
// be visible in the active window at the time of the call, because the result is used without a
// check.
template <class Control>
Control& Get(ControlId<Control> id)
{
    return *FindIn<Control>(*GetActiveWindow(), id.value);
}

// Places count from 0. Passing a panel as `within` limits the search to that panel's own number
// boxes, as the first test does with Parameters3.
CKYSpinBox& GetNumber(CWnd& within, int place)
{
    return *FindIn<CKYSpinBox>(within, CSubChartParamPages::kFirstNumber + place);
}
CKYSpinBox& GetNumber(int place) { return GetNumber(*GetActiveWindow(), place); }
void PressOK() { Get(ControlId<CButton>{1}).Click(); }

// Picks the entry by its item data, not its position. Setting the selection from code sends no
// notification, so the dialog must be told separately or it would go on showing the old choice.
void Choose(CComboBox& box, int value)
{
    box.SetCurSel(box.FindItemData(value));
    box.NotifyParent(CBN_SELCHANGE());
}

void ShowTab(int tab) { OpenSettingsPage(dynamic_cast<CDialog&>(*GetActiveWindow()), tab); }

// Makes a step that answers a message box with OK and checks that its text contains the words.
// They are captured by value because the step runs after this function has returned.
std::function<void()> Told(const CString& words)
{
    return [words] { EXPECT_NE(input::AnswerBox(DialogResult::Ok).find(words), CString::npos); };
}
} // namespace

// Fills the week's five sub charts with varied settings, visits the week in the dialog, and edits
// two other periods before a single OK. The week must come back unchanged.
TEST(KChartDialogs, WhatOnePeriodHasSurvivesOKInAnother)
{
    using Subs = dialog::KChartSubChartPage;
    CKChartPage page;
    page.Open("2330.TW");
    page.Change([](CKChartModeData& settings) {
        auto& subs = settings.GetPeriod(kWeek).subs;
        subs[0] = {true, {.id = indicator::KDJ, .params = {5, 3, 3, 2}}};
        subs[1] = {true, {.id = 54, .params = {3, 2, 2, 2}, .text = "1000,9999"}};
        subs[2] = {true, {.id = 14, .params = {0, 2, 2, 2}}};
        subs[3] = {true, GetIndicatorDefault(1033, kWeek)};
        subs[4] = {true, GetIndicatorDefault(37, kWeek)};
    });
    // Has to be a copy: GetSettings gives access to the live settings, which OK changes.
    const CKChartModeData before = page.GetSettings();

    input::PictureSheet sheet;
    const auto look = [&] {
        EXPECT_EQ(input::FindCutTexts(*GetActiveWindow()), std::vector<CString>());
        sheet.Add(*GetActiveWindow());
    };
    // Two steps for each tab, show and then look, so ten in all. The tab number is captured by
    // value because the loop is over when the steps run, and the last tab stays open for the steps
    // that follow.
    std::vector<std::function<void()>> steps;
    for (int tab = 0; tab < 5; ++tab)
        steps.insert(steps.end(), {[tab] { ShowTab(tab); }, look});
    // The 44 is entered for five minutes and then left by switching to the day, without OK in
    // between. The page has to keep the edits of each period until OK takes them all.
    steps.insert(steps.end(),
                 {[] { Choose(Get(Subs::Period), kWeek); },
                  look,
                  [] { Choose(Get(Subs::Period), kMinute5); },
                  [] { GetNumber(Get(Subs::Parameters3), 0).SetValue(44); },
                  [] { Choose(Get(Subs::Period), kDay); },
                  [] { Choose(Get(Subs::Indicator2), indicator::KDJ); },
                  PressOK});
    input::During(steps, [&] { page.Do(cmd::PaneSettings); });
    sheet.Save("kchart_settings");

    // The controls count from 1 and the settings from 0: Parameters3 at place 0 is
    // subs[2].params[0], and Indicator2 is subs[1]. A newly chosen indicator is expected with its
    // defaults for that period. All periods are compared, so a stray change elsewhere shows too.
    CKChartModeData expected = before;
    expected.GetPeriod(kMinute5).subs[2].indicator.params[0] = 44;
    expected.GetPeriod(kDay).subs[1].indicator = GetIndicatorDefault(indicator::KDJ, kDay);
    for (const int frequency : CFrequencyUtility::GetAll())
        EXPECT_TRUE(page.GetSettings().GetPeriod(frequency) == expected.GetPeriod(frequency)) << frequency;
    EXPECT_EQ(page.GetAnalysis().GetSubChart(1)->GetSetting().id, indicator::KDJ);
}

TEST(KChartDialogs, OKLeavesAChartOfSingleTradesOne)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.Change([](CKChartModeData& settings) { settings.SetFreq(kTick); });
    // OK is pressed with nothing touched, so any change of period would come from the dialog
    // itself.
    input::During({[] { PressOK(); }}, [&] { page.Do(cmd::PaneSettings); });
    EXPECT_EQ(page.GetSettings().GetFreq(), kTick);
}

TEST(KChartDialogs, EnterBehindATypedCodeLooksItUpAndEndsNothing)
{
    using General = dialog::KChartGeneralPage;
    CKChartPage page;
    page.Open("2330.TW");
    // Selecting all first makes the typed code replace the old text. The second step finds the
    // symbol box again, which shows that Enter did not close the dialog; only PressOK does.
    input::During({[] {
                       Get(General::Symbol).SetFocus();
                       Get(General::Symbol).SelectAll();
                       input::Type("2317");
                       input::PressKey(VK_RETURN);
                   },
                   [] { EXPECT_TRUE(Get(General::Symbol).GetWindowText().starts_with("2317 ")); },
                   PressOK},
                  [&] { page.Do(cmd::PaneSettings); });
    EXPECT_EQ(page.GetPane().GetSymbolId(), "2317.TW");
}

TEST(KChartDialogs, OverlaysAreCheckedAndGoToAllPeriods)
{
    using Overlays = dialog::KChartOverlayPage;
    CKChartPage page;
    page.Open("2330.TW");
    // The ids are declared as plain edits, but the value has to go through the spin box class.
    const auto set = [](ControlId<CEdit> id, int value) { dynamic_cast<CKYSpinBox&>(Get(id)).SetValue(value); };
    // A start of 10 against a limit of 1 is refused and 9 is accepted, so ten units of the start
    // equal one of the limit. The refusal leaves the dialog open with its entries, and only the
    // start needs changing.
    input::During({[] { ShowTab(1); },
                   [&] {
                       Get(Overlays::SAR).Click();
                       set(Overlays::SARStart, 10);
                       set(Overlays::SARLimit, 1);
                   },
                   PressOK,
                   Told("起始值不能大於等於最高值"),
                   [&] { set(Overlays::SARStart, 9); },
                   [] { Get(Overlays::ApplyToAll).Click(); },
                   PressOK},
                  [&] { page.Do(cmd::IndicatorSettings); });
    // The month was not on show, so its SAR can only have come from ApplyToAll. The middle number,
    // 2, was never touched, and the averages keep the month's own defaults.
    const CKChartMainSetting& months = page.GetSettings().GetPeriod(kMonth).main;
    EXPECT_TRUE(months.IsOn(indicator::SAR));
    EXPECT_EQ(months.sar, (std::array{9, 2, 1}));
    EXPECT_EQ(months.averageDays, GetDefaultPeriod(kMonth).main.averageDays);
}

TEST(KChartDialogs, ASubChartIsAddedBelowTheSelectedChart)
{
    CKChartPage page;
    page.Open("2330.TW");
    input::PictureSheet sheet;
    const auto look = [&] { sheet.Add(*GetActiveWindow()); };
    const auto select = [](int row) { return [row] { Get(dialog::SubChartSetting::List).SetCurSel(row); }; };
    // Typing 30 selects row 29, as entries are numbered from 1 and rows from 0. Going back to row
    // 0 must still add the chart with the 20 set at the start, hence RSI20.
    input::During({[] { GetNumber(0).SetValue(20); },
                   [] { input::Type("30"); },
                   look,
                   [] { EXPECT_EQ(Get(dialog::SubChartSetting::List).GetCurSel(), 29); },
                   select(0),
                   PressOK},
                  [&] { page.Do(cmd::AddSubChart); });
    EXPECT_EQ(page.GetAnalysis().GetSubChart(0)->GetLines().front().name, "RSI20");
    EXPECT_EQ(page.GetAnalysis().GetSubChart(1)->GetSetting().id, indicator::Volume);
    EXPECT_EQ(page.GetSettings().GetSelectedChart(), 0);

    // The selection counts as GetSubChart does: choosing 2 here edits sub chart 2.
    page.GetSettings().SetSelectedChart(2);
    // With the first number at 30, the second is refused until it is raised to 40. The accepted
    // set is 30, 40 and the two untouched numbers, 9 and 2.
    input::During({look,
                   [] { GetNumber(0).SetValue(30); },
                   PressOK,
                   Told("30 到 360"),
                   [] { GetNumber(1).SetValue(40); },
                   PressOK},
                  [&] { page.Do(cmd::EditChartParameters); });
    EXPECT_EQ(page.GetAnalysis().GetSubChart(2)->GetSetting().params, (std::array{30, 40, 9, 2}));

    input::During({look, [] { input::Type("15"); }, PressOK}, [&] { page.Do(cmd::DataFrequency); });
    EXPECT_EQ(page.GetAnalysis().GetFrequency(), kWeek);
    page.Do(cmd::Daily);
    input::During({look, [] { input::Type("3"); }, PressOK},
                  [&] { EXPECT_TRUE(page.GetPane().HandleShortcut("*01")); });
    EXPECT_EQ(page.GetSettings().GetChartType(), ChartType::Sticks);

    // This addition brings the sub charts to five. The next command then shows only the message,
    // with no dialog to close.
    input::During({PressOK}, [&] { page.Do(cmd::AddSubChart); });
    input::During({Told("已存在五个副图")}, [&] { page.Do(cmd::AddSubChart); });
    sheet.Save("kchart_dialogs");
}

TEST(KChartDialogs, NamedSetsAreSavedAppliedAndManaged)
{
    using Manage = dialog::ManageStyles;
    CKChartPage page;
    page.Open("2330.TW");
    const auto name = [](const char* text) { return [text] { Get(dialog::StyleName::Name).SetWindowText(text); }; };
    input::During({name("Days"), PressOK}, [&] { page.Do(cmd::SaveChartStyle); });
    page.Do(cmd::Weekly);
    page.Do(cmd::ShowBBand);
    // A refused name leaves the dialog open for another try. "DAYS" counts as a repeat of "Days",
    // so names are compared without regard to case.
    input::During(
        {name(" "), PressOK, Told("不能为空白"), name("DAYS"), PressOK, Told("不能重复"), name("Weeks"), PressOK},
        [&] { page.Do(cmd::SaveChartStyle); });

    page.GetPane().ChooseSymbol("2317.TW");
    page.Change([](CKChartModeData& settings) { settings.SetCompareSymbolAll("2454.TW"); });
    // OK alone takes the first set, "Days". It was saved before the weekly bands were turned on,
    // so applying it turns them off even though the day is shown: a set covers the other periods
    // too. Symbol and comparison stay as they are.
    input::During({PressOK}, [&] { page.Do(cmd::ChooseChartStyle); });
    EXPECT_EQ(page.GetSettings().GetCompareSymbol(), "2454.TW") << "whatever the set was saved with";
    EXPECT_EQ(page.GetAnalysis().GetFrequency(), kDay);
    EXPECT_EQ(page.GetPane().GetSymbolId(), "2317.TW");
    EXPECT_FALSE(page.GetSettings().GetPeriod(kWeek).main.IsOn(indicator::Bands));

    // "Days" moves below "Weeks" and stays selected for renaming. Escape ends only the editing,
    // not the dialog. "weeks" clashes with the other set, while "DAYS" is accepted because it
    // differs only in case from the set's own name.
    input::During({[] { Get(Manage::MoveDown).Click(); },
                   [] { Get(Manage::Rename).Click(); },
                   [] { input::Type("Given up"); },
                   [] { input::PressKey(VK_ESCAPE); },
                   [] { Get(Manage::Rename).Click(); },
                   [] { input::Type("weeks"); },
                   [] { input::PressKey(VK_RETURN); },
                   Told("不能重复"),
                   [] { input::Type("DAYS"); }, // in its place, at once
                   [] { input::PressKey(VK_RETURN); },
                   [] { input::SavePicture(*GetActiveWindow(), "kchart_styles"); },
                   [] { input::PressKey(VK_RETURN); }}, // as in any dialog, once the name is typed
                  [&] { page.Do(cmd::ManageChartStyles); });
    // A fresh store is loaded, so this checks what was written and not what the page holds in
    // memory.
    CKChartStyleStore store;
    store.Load();
    ASSERT_EQ(store.GetCount(), 2);
    EXPECT_EQ(store.styles[0].name + store.styles[1].name, "WeeksDAYS");

    // The menu names them, and has commands for all else that it shows.
    const CPoint at = page.GetPlot().FindArea(1)->body.CenterPoint();
    // The message does not return while the menu is open, so the picture and the Escape that
    // closes it must be steps. WM_CONTEXTMENU carries screen coordinates, hence the conversion.
    input::During(
        {[&] { input::SavePicture(page.GetFrame(), "kchart_menu"); }, [] { input::PressKey(VK_ESCAPE); }},
        [&] { SendMessage(page.GetPane().GetSafeHwnd(), WM_CONTEXTMENU(page.GetChart().ClientToScreen(at))); });
    // Commands from ApplyChartStyle.first on follow the stored order: first is "Weeks", first + 1
    // is "DAYS".
    page.Do({cmd::ApplyChartStyle.first});
    EXPECT_EQ(page.GetAnalysis().GetFrequency(), kWeek);
    EXPECT_EQ(page.GetAnalysis().GetOverlays().back().GetSetting().id, indicator::Bands);

    page.Do(cmd::ShowSAR);
    page.Do({cmd::ApplyChartStyle.first});
    EXPECT_FALSE(page.GetSettings().GetPeriod().main.IsOn(indicator::SAR)) << "shown again by one click";
    // Fetches the number anew at each call, since applying a set can replace the settings around
    // it. The exchange puts in 7 and keeps the old value for the last check.
    const auto getDays = [&page]() -> int& { return page.GetSettings().GetPeriod(kWeek).main.averageDays[0]; };
    const int usual = std::exchange(getDays(), 7);
    input::During({PressOK, [] { input::AnswerBox(DialogResult::No); }}, [&] { page.Do(cmd::ChooseChartStyle); });
    const CString question = Format(text::ConfirmStyle, "DAYS");
    // The check at the top runs before each answer: first it covers the No given in the dialog
    // above, then the No given here. Only after Yes is the usual value back.
    for (const DialogResult answer : {DialogResult::No, DialogResult::Yes}) {
        EXPECT_EQ(getDays(), 7) << "what he has not saved goes only when he says so";
        input::During({[&] { EXPECT_EQ(input::AnswerBox(answer), question); }},
                      [&] { page.Do({cmd::ApplyChartStyle.first + 1}); });
    }
    EXPECT_EQ(getDays(), usual);
}

TEST(KChartDialogs, ExportsEveryBarWithItsLines)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.Change([](CKChartModeData& settings) {
        settings.GetPeriod().subs[0] = {true, GetIndicatorDefault(1013, settings.GetFreq())}; // its lines have signs
        IndicatorSetting volume = GetIndicatorDefault(indicator::Volume, settings.GetFreq());
        // With 7 used by the volume alone, a column titled plain "MA7" would mean that its average
        // had lost the chart's name.
        volume.params[0] = 7; // none of the prices' averages
        settings.GetPeriod().subs[1] = {true, volume};
    });
    const CString path = GetWritableFolder() + "/bars.csv";
    input::During({[&] { dynamic_cast<CEdit&>(*GetFocus()).SetWindowText(path); }, PressOK},
                  [&] { page.Do(cmd::ExportChart); });
    CString contents;
    ASSERT_TRUE(ReadFile(path, contents));
    // Trimming drops the final line break, which would otherwise count as an extra row. What
    // remains is one title row and one row for each bar.
    const std::vector<CString> rows = Split(Trim(contents), "\r\n");
    ASSERT_EQ(std::ssize(rows), page.GetAnalysis().GetBarCount() + 1);
    EXPECT_NE(rows.front().find("\"MA60\""), CString::npos);
    const std::vector<CString> titles = SplitCells(rows.front());
    EXPECT_EQ(std::set(titles.begin(), titles.end()).size(), titles.size()) << rows.front();
    EXPECT_EQ(std::ranges::count(titles, "MA7"), 0) << rows.front();
    EXPECT_EQ(std::ranges::count(titles, "成交量 MA7"), 1) << rows.front();
    EXPECT_EQ(rows.front().find('\''), CString::npos) << rows.front();
    // The sixth cell is the close, and the last row is the latest bar. Prices are held in
    // hundredths, so 58050 is written as "580.50", quotes included.
    EXPECT_EQ(Split(rows.back(), ",")[5], Format("\"%.2f\"", page.GetAnalysis().GetBars().back().GetClose() / 100.0));

    // No file can be created directly under /proc, whatever rights the test runs with, so the
    // export is certain to fail and must name the path in its message.
    const auto answer = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), Format(text::NotSaved, "/proc/bars.csv")); };
    input::During({[] { dynamic_cast<CEdit&>(*GetFocus()).SetWindowText("/proc/bars.csv"); }, PressOK, answer},
                  [&] { page.Do(cmd::ExportChart); });
}
