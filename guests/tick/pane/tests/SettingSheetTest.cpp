/*
 * Drives the tick settings sheet the way a user would and checks what reaches the pane. The steps
 * handed to input::During work on the sheet that Edit has opened: a wrong symbol is refused first,
 * then good choices are made on three pages and confirmed. Edit gives back the changed settings,
 * and the pane is compared with them only after ApplyModeSetting has put them in.
 */
#include "frame/MainFrame.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Panes.h"
#include "resources/dialogs/Tick.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"
#include "tick/settings/TickSettingSheet.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
using General = dialog::TickGeneralPage;
using Chart = dialog::TickChartPage;
using Advanced = dialog::TickAdvancedPage;

TEST(TickSettingSheet, WhatIsSetOnItsPagesIsShownAndWhatIsWrongIsRefused)
{
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    CTickSettingSheet sheet;
    input::PictureSheet pictures;
    // The page is fetched after the turn to it has settled, so a step works on the controls of the
    // page in front.
    const auto open = [&](int index) -> CModePropertyPage& {
        OpenSettingsPage(sheet, index);
        input::Settle();
        return *sheet.GetPages()[index];
    };
    const auto look = [&](const CWnd& shown) {
        EXPECT_EQ(input::FindCutTexts(shown), std::vector<CString>());
        pictures.Add(sheet);
    };
    const auto confirm = [&] { sheet.GetDlgItem(dialog::PaneSettings::Ok)->Click(); };

    std::unique_ptr<CModeData> changed;
    input::During({
                      [&] {
                          // Confirming this raises a box that the next step answers. The sheet
                          // must stay open after it, because the third step goes on with the same
                          // sheet.
                          open(0).GetDlgItem(General::Symbol)->SetWindowText("9999");
                          confirm();
                      },
                      [&] { EXPECT_NE(input::AnswerBox(DialogResult::Ok).find("9999"), CString::npos); },
                      [&] {
                          const CModePropertyPage& general = open(0);
                          general.GetDlgItem(General::Symbol)->SetWindowText("1101");
                          general.GetDlgItem(General::Stacked)->Click();
                          general.GetDlgItem(General::ShowTitle)->Click();
                          look(general);

                          const CModePropertyPage& chart = open(1);
                          chart.GetDlgItem(Chart::Limits)->Click();
                          chart.GetDlgItem(Chart::Overlay)->Click();
                          look(chart);

                          const CModePropertyPage& advanced = open(2);
                          CListBox& available = *advanced.GetDlgItem(Advanced::Available);
                          // Quote is added first and BestFive second. The single Up below then
                          // moves BestFive ahead, which is the order expected at the end.
                          for (const int kind : {tickview::Quote, tickview::BestFive}) {
                              int row = 0;
                              while (row < available.GetCount() && available.GetItemData(row) != kind)
                                  ++row;
                              available.SetCurSel(row);
                              // Windows sends no LBN_SELCHANGE for a selection made by code, so
                              // the parent is told by hand.
                              available.NotifyParent(LBN_SELCHANGE(row));
                              advanced.GetDlgItem(Advanced::Add)->Click();
                          }
                          advanced.GetDlgItem(Advanced::Up)->Click();
                          look(advanced);
                          confirm();
                      },
                  },
                  [&] { changed = sheet.Edit(page.GetFrame(), *pane.GetModeData()); });
    // Saved before the assertion, which ends the test when Edit has returned nothing.
    pictures.Save("tick_settings");
    ASSERT_TRUE(changed);
    pane.ApplyModeSetting(*changed);

    EXPECT_EQ(pane.GetSymbolId(), "1101.TW");
    EXPECT_EQ(pane.GetOfferedKinds(), (std::vector<int>{tickview::BestFive, tickview::Quote}));
    const CTickModeData& settings = *pane.GetModeData();
    EXPECT_EQ(settings.layout, ticklayout::Stacked);
    EXPECT_FALSE(settings.showTitle);
    EXPECT_EQ(settings.yScale, TickChartOptions::Limits);
    EXPECT_EQ(settings.volume, TickChartOptions::VolumeOverlaid);
    // No step touches this option: a setting left alone must still be on.
    EXPECT_TRUE(settings.showAvgLine);
}
} // namespace
