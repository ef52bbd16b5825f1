// What a customer sees of the real program, on a real display.
#include "core/File.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"
#include "testing/ProgramUser.h"
#include "testing/Steps.h"
#include "testing/VirtualScreen.h"

#include <sys/wait.h>

namespace
{
constexpr CSize kScreen{1920, 1080};
constexpr CRect kRows{0, 200, 900, 900}; // no clock stands here, and nothing that blinks

bool IsRiseOrFall(COLORREF color)
{
    constexpr int kBright = 200, kDark = 60;
    const int red = GetRValue(color), green = GetGValue(color);
    return GetBValue(color) < kDark && std::max(red, green) > kBright && std::min(red, green) < kDark;
}

// Where there are prices in the colours of rise and fall.
std::vector<CPoint> FindPrices(const CBitmap& picture)
{
    std::vector<CPoint> points;
    for (int y = kRows.top; y < kRows.bottom; y += 2) {
        for (int x = kRows.left; x < kRows.right; x += 2)
            if (IsRiseOrFall(picture.GetPixel({x, y}))) points.push_back({x, y});
    }
    return points;
}

// The bar that says why prices stand still, and above it the whole button.
bool OffersLogin(const CBitmap& picture)
{
    constexpr COLORREF kBar = RGB(255, 214, 64);
    constexpr int kToButton = 24, kToItsEnd = 50, kLight = 200;
    const int middle = kScreen.cx / 2;
    int bar = kScreen.cy / 2;
    while (bar < kScreen.cy && picture.GetPixel({middle, bar}) != kBar)
        ++bar;
    if (bar == kScreen.cy) return false;
    return std::ranges::all_of(std::array{middle - kToItsEnd, middle + kToItsEnd}, [&](int x) {
        const COLORREF color = picture.GetPixel({x, bar - kToButton});
        return std::min({GetRValue(color), GetGValue(color), GetBValue(color)}) > kLight;
    });
}

// Empty when the screen never looks so.
template <class Look>
CBitmap AwaitPicture(const VirtualScreen& screen, Look looksSo)
{
    for (const std::int64_t patience = GetTickCount() + 180'000; GetTickCount() < patience; CEvent().Wait(500))
        if (CBitmap picture = screen.TakePicture(); looksSo(picture)) return picture;
    return {};
}

TEST(Screen, ShowsPricesThatMoveAfterTheLoginAndTheWayBackAfterItsEnd)
{
    constexpr std::size_t kManyPrices = 1'000;
    const CTestFolder folder;
    const VirtualScreen screen(kScreen, folder.GetPath());
    ASSERT_FALSE(screen.GetName().empty());
    ProgramUser user(folder.GetPath() + "/user");
    OpenHouseMarket();
    user.LogInByItself("demo");
    user.SetDisplay(screen.GetName());
    user.Start();
    ASSERT_TRUE(user.Sees("First quotes"));

    const CBitmap before =
        AwaitPicture(screen, [](const CBitmap& now) { return FindPrices(now).size() > kManyPrices; });
    ASSERT_FALSE(before.IsEmpty());
    input::SavePicture(before, "screen-before");
    const CBitmap after = AwaitPicture(screen, [prices = FindPrices(before)](const CBitmap& now) {
        return FindPrices(now).size() > kManyPrices && FindPrices(now) != prices;
    });
    ASSERT_FALSE(after.IsEmpty());
    input::SavePicture(after, "screen-after");

    ReplaceFile("Demo\\Commands.txt", "double");
    const CBitmap loggedOut = AwaitPicture(screen, OffersLogin);
    input::SavePicture(loggedOut.IsEmpty() ? screen.TakePicture() : loggedOut, "screen-logged-out");
    EXPECT_FALSE(loggedOut.IsEmpty());
    EXPECT_EQ(user.End(), 0);
    EXPECT_EQ(user.CountInLog(" error "), 0);
}

// As when his desktop ends before the program does. The toolkit leaves in the middle of whatever is going on.
TEST(Screen, TakesNothingWithItWhenItGoesAway)
{
    const CTestFolder folder;
    auto screen = std::make_unique<VirtualScreen>(kScreen, folder.GetPath());
    ASSERT_FALSE(screen->GetName().empty());
    ProgramUser user(folder.GetPath() + "/user");
    OpenHouseMarket();
    user.LogInByItself("demo");
    user.SetDisplay(screen->GetName());
    user.Start();
    ASSERT_TRUE(user.Sees("First quotes"));
    screen.reset();
    constexpr int kNoSignal = 0;
    const int status = user.End(kNoSignal);
    EXPECT_TRUE(WIFEXITED(status)) << status;
    EXPECT_EQ(user.CountInLog("The display is gone"), 1);
}
} // namespace
