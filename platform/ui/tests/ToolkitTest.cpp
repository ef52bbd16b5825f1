/*
 * Checks that numbers are read and written with a decimal point, and that the scale of the program
 * follows a chosen value or the desktop's settings within what the screen allows.
 */
#include "core/Text.h"
#include "ui/inside/DesktopScale.h"

#include <clocale>

namespace
{
// On a desktop with a decimal comma, a price of 7.5 would be read as 7.
TEST(Toolkit, LeavesNumbersToTheProgram)
{
    EXPECT_STREQ(std::setlocale(LC_NUMERIC, nullptr), "C");
    EXPECT_EQ(Format("%.2f", "7.5"), "7.50");
}

TEST(Toolkit, FollowsTheDesktopsScaleAsFarAsDialogsHaveRoom)
{
    // 192 / 96 = 2, which 1600 by 900 cuts to 1.5 and 1280 by 720 to 1. A chosen scale goes before
    // the desktop's and is cut likewise, but it alone may go below 1.
    const struct {
        const char *chosen, *settings;
        CSize screen;
        double scale;
    } kDesktops[] = {
        {"", "", {3840, 2160}, 1},
        {"", "*customization:\t-color\nXft.dpi:\t192\nXft.antialias:\t1\n", {3840, 2160}, 2},
        {"", "Xft.dpi:\t144", {1920, 1080}, 1.5},
        {"", "Xft.dpi:\t192", {1600, 900}, 1.5},
        {"", "Xft.dpi:\t192", {1280, 720}, 1},
        {"", "Xft.dpi:\t100", {1920, 1080}, 1}, // what a monitor measures is no wish
        {"", "Xft.dpi:\t72", {1920, 1080}, 1},
        {"", "Xft.dpi:\tnan", {1920, 1080}, 1},
        {"2", "", {3840, 2160}, 2},
        {"2", "Xft.dpi:\t96", {1600, 900}, 1.5},
        {"1", "Xft.dpi:\t192", {3840, 2160}, 1},
        {"0.9", "", {1280, 720}, 0.9},
    };
    for (const auto& [chosen, settings, screen, scale] : kDesktops)
        EXPECT_EQ(ChooseScale(chosen, settings, screen), scale) << chosen << settings << screen.cx;
}
} // namespace
