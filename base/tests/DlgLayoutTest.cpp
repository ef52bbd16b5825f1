/*
 * Checks how a layout row spreads real child windows over four widths, by comparing the left and
 * right edges of the first four controls with a written list.
 */
#include "base/DlgLayout.h"
#include "ui/Wnd.h"

namespace
{
using Align = CDlgLayoutItem::Align;

TEST(DlgLayoutRow, SharesItsWidthWithinTheBoundsOfItsControls)
{
    // At 300 the margins take 10, three fixed controls 150 and three gaps 15, which leaves 125 for
    // the first. At 170 margins and gaps are dropped and it gets 20. At 150 nothing would be left
    // for its minimum of 10, so all controls stay where they were created.
    constexpr std::pair<int, const char*> kCases[] = {
        {600, "5-217 275-325 545-595 490-540"}, // the first one is as wide as it may be
        {300, "5-130 135-185 245-295 190-240"},
        {170, "0-20 20-70 120-170 70-120"},
        {150, "0-50 0-50 0-50 0-50"}, // they do not fit
    };
    for (const auto& [width, expected] : kCases) {
        CWnd dialog;
        dialog.Create({});
        CWnd controls[5];
        for (int id = 1; CWnd & control : controls)
            control.Create({.parent = &dialog, .id = id++, .rect = {0, 0, 50, 20}, .style = WS_CHILD});
        CDlgLayoutRow row(dialog,
                          {{.id = 1, .minWidth = 10, .maxWidth = 212},
                           {.id = 5},
                           {.id = 2, .align = Align::Centre},
                           {.id = 3, .align = Align::Right},
                           {.id = 4, .align = Align::Right}});
        row.FindItem(5)->isVisible = false;
        EXPECT_EQ(row.Arrange({0, 0, width, 0}), 22);
        std::vector<CString> places;
        for (const CWnd& control : std::span(controls, 4)) {
            const int left = dialog.ScreenToClient(control.GetWindowRect().TopLeft()).x;
            places.push_back(Format("%d-%d", left, left + control.GetWindowRect().Width()));
        }
        EXPECT_EQ(Join(places, " "), expected) << width;
        dialog.DestroyWindow();
    }
}
} // namespace
