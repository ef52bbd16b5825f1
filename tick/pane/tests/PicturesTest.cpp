/*
 * Opens one stock and saves a picture of its page.
 */
#include "tick/testing/TickPage.h"
#include "frame/MainFrame.h"
TEST(Smoke, Opens)
{
    CTickPage page;
    page.Open("2330.TW");
    page.SavePicture("TickStock");
}
