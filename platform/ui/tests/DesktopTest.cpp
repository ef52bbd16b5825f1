/*
 * Drives notices, pinned and passive windows, the clipboard, stray windows and the tray icon, and
 * reads the outcome from window rectangles, pixels, what lies on top and whether a topmost window
 * is left. The tests on notices share a fixture with an owner that records what was clicked and a
 * hidden window from which the notices have to keep clear. Moves and activations travel through
 * messages, so steps call input::Settle before they look at a result that needs them. Where
 * something has to happen while a menu or a message is open, input::During gets the steps first
 * and then the call that opens it; a step has to end that call, or it would not return.
 */
#include "testing/Desktop.h"
#include "testing/ForeignClipboard.h"
#include "testing/Steps.h"
#include "ui/Clipboard.h"
#include "ui/Controls.h"
#include "ui/Dialog.h"
#include "ui/FrameDrag.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Pointer.h"
#include "ui/Popup.h"
#include "ui/Screen.h"
#include "ui/Topmost.h"
#include "ui/TrayIcon.h"

namespace
{
// Records the item numbers that come with WM_POPUPNOTIFY, in their order. An item other than 0
// closes its popup, and that closing is told as well, with item 0.
class Owner : public CWnd
{
public:
    Owner()
    {
        On(WM_POPUPNOTIFY, &Owner::OnPopup);
        Create({});
    }
    // The body runs while told still exists, so a notification that arrives during the destruction
    // has a vector to go into.
    ~Owner() override { DestroyWindow(); }
    void OnPopup(CPopup& popup, int item)
    {
        told.push_back(item);
        // Closing leads to a further call with item 0. Without this condition that call would try
        // to close the popup once more.
        if (item) popup.Close();
    }
    // The title starts with no height and grows to fit its text. Add returns the rectangle that
    // came of it, and the link is put right below: a title that ends at 19 gives a link from 19 to
    // 39. The popup is moved into CPopup::Show, so a caller holds a mere reference, which is good
    // until that popup has closed.
    CPopup& Show(const CString& text, int height)
    {
        auto popup = std::make_unique<CPopup>(CSize{200, height});
        const CRect title = popup->Add({.rect = {5, 5, 195, 5}, .text = text, .fitsHeight = true});
        popup->Add({.rect = {5, title.bottom, 195, title.bottom + 20}, .text = "More", .id = 7, .isLink = true});
        return CPopup::Show(std::move(popup), *this, {});
    }
    std::vector<int> told;
};

// With a ladder in the corner where notices stand. It is hidden, and comes up without the keyboard.
class Popup : public testing::Test
{
protected:
    Popup()
    {
        // Without WS_VISIBLE the window exists but is not shown. A test that needs the corner
        // blocked calls ShowWindow(true) itself, and one that does not gets the corner free.
        ladder.Create({.rect = corner, .style = WS_POPUP, .passive = true});
        CPopup::KeepClearOf(ladder);
    }
    ~Popup() override { ladder.DestroyWindow(); }

    Owner owner;
    // Must stay declared before corner, whose initializer reads it: members are initialized in the
    // order of their declaration.
    const CRect screen = GetMonitors().front().workArea;
    // 250 wide and 300 high, so a notice of 200 by 100 in the corner lies wholly inside it. Out of
    // its way means a bottom edge at screen.bottom - 300.
    const CRect corner{screen.right - 250, screen.bottom - 300, screen.right, screen.bottom};
    CWnd ladder;
};

// The first notice fills the last 100 pixels above the bottom edge, so the second has its own
// bottom at screen.bottom - 100. When that one has closed, a third one gets the same bottom edge.
TEST_F(Popup, StandsOnTopOfTheOthersAndTellsWhatIsClicked)
{
    CPopup& first = owner.Show("Filled", 100);
    CPopup& second = owner.Show("A text that needs more than one line, because it is a long one", 120);
    input::Settle();
    EXPECT_EQ(first.GetWindowRect(), (CRect{screen.right - 200, screen.bottom - 100, screen.right, screen.bottom}));
    EXPECT_EQ(second.GetWindowRect().bottom, screen.bottom - 100);
    EXPECT_EQ(input::PixelOf(first, {2, 2}), RGB(255, 255, 255));

    const CRect link = second.GetItems()[1].rect;
    // The link follows the title, so a title that wraps pushes it down; 12 pixels more than in the
    // other notice show that there is at least a second line.
    EXPECT_GE(link.top, first.GetItems()[1].rect.top + 12); // below both lines
    // This point is on the title, which is no link, so nothing may be told and the notice stays.
    input::Click(second, {100, 6});
    EXPECT_TRUE(owner.told.empty());
    input::Click(second, link.CenterPoint());
    // The notice need not have left the list when the click returns, so this settles until the
    // first one is alone.
    while (CPopup::GetShown().size() > 1)
        input::Settle();
    // 7 is the link; 0 follows from the Close that OnPopup calls for it.
    EXPECT_EQ(owner.told, (std::vector{7, 0}));

    // The next one takes the place that has become free.
    EXPECT_EQ(owner.Show("Next", 90).GetWindowRect().bottom, screen.bottom - 100);
    // The notices go with their owner, including those that nobody has clicked.
    owner.DestroyWindow();
    EXPECT_TRUE(CPopup::GetShown().empty());
}

TEST_F(Popup, CoversNothingThatHeWorksInAsLongAsThereIsRoom)
{
    ladder.ShowWindow(true);
    EXPECT_EQ(owner.Show("Filled", 100).GetWindowRect().bottom, corner.top);
    ladder.ShowWindow(false);
    // The first notice was put above the ladder and leaves the corner itself empty, so the second
    // one can use it once the ladder is hidden.
    EXPECT_EQ(owner.Show("Filled", 100).GetWindowRect().bottom, screen.bottom);
}

// A bar that appears, and grows while it does, covers some of them wholly and others by an edge.
TEST_F(Popup, KeepsItsPlaceAmongTheOthersWhenTheyMakeWay)
{
    // From the lowest to the highest. The pointers hold for the whole loop because no notice is
    // closed in it.
    const std::array notices{&owner.Show("First", 100), &owner.Show("Second", 100), &owner.Show("Third", 100)};
    ladder.ShowWindow(true);
    // At 118 the bar covers the first notice and 18 pixels of the second; the bottoms have to
    // become 118, 218 and 318 above the screen's edge. At 20 they come down again, and at 250 the
    // third would be cut in half. The order stays the same throughout.
    for (const int height : {118, 20, 250}) {
        ladder.MoveWindow({corner.left, screen.bottom - height, corner.right, screen.bottom});
        input::Settle();
        for (int bottom = screen.bottom - height; const CPopup* const notice : notices) {
            EXPECT_EQ(notice->GetWindowRect().bottom, bottom) << height;
            bottom -= 100;
        }
    }
}

TEST_F(Popup, StandsBesideALadderWhereverThatBegins)
{
    // The two windows leave a gap of 210 pixels from here over the whole height. A notice of 200
    // fits in, and it has to stand at the right end of the gap, not at its start.
    const int free = screen.left + 50;
    CWnd left, right;
    left.Create({.rect = {screen.left, screen.top, free, screen.bottom}, .style = WS_POPUP | WS_VISIBLE});
    right.Create({.rect = {free + 210, screen.top, screen.right, screen.bottom}, .style = WS_POPUP | WS_VISIBLE});
    CPopup::KeepClearOf(left);
    CPopup::KeepClearOf(right);
    EXPECT_EQ(owner.Show("Filled", 100).GetWindowRect().right, free + 210);
    left.DestroyWindow();
    right.DestroyWindow();
}

TEST_F(Popup, GoesBackToTheCornerOnceThatIsFree)
{
    // This reference ends with the notice, which is closed further down as the front one of
    // GetShown. What is checked after that is the other one.
    const CPopup& notice = owner.Show("Announcement", 100);
    ladder.ShowWindow(true);
    input::Settle();
    EXPECT_EQ(notice.GetWindowRect().bottom, corner.top);
    ladder.ShowWindow(false);
    input::Settle();
    EXPECT_EQ(notice.GetWindowRect().bottom, screen.bottom);

    const CPopup& above = owner.Show("Update", 100);
    CPopup::GetShown().front()->Close();
    while (CPopup::GetShown().size() > 1)
        input::Settle();
    // One round more, because the remaining notice moves down only after the closed one has left
    // the list.
    input::Settle();
    EXPECT_EQ(above.GetWindowRect().bottom, screen.bottom);
}

// The form never moves within its parent. Its place on the screen changes because the parent is
// moved, and the notice has to follow that too.
TEST_F(Popup, MakesWayForAFormThatComesAlongWithItsWindow)
{
    CWnd window, form;
    window.Create({.rect = {screen.left, screen.top, screen.left + 250, screen.top + 300}, .style = WS_POPUP});
    form.Create({.parent = &window, .rect = {0, 0, 250, 300}, .style = WS_CHILD | WS_VISIBLE});
    CPopup::KeepClearOf(form);
    window.ShowWindow(true);
    input::Settle(); // it is active now
    const CPopup& notice = owner.Show("Announcement", 100);
    input::Settle();
    EXPECT_EQ(notice.GetWindowRect().bottom, screen.bottom);
    window.MoveWindow(corner);
    input::Settle();
    EXPECT_EQ(notice.GetWindowRect().bottom, corner.top);
    window.DestroyWindow();
}

// A second main window hides the forms of the first one, and a basket all of a ladder but an edge.
TEST_F(Popup, KeepsClearOnlyOfWhatHeSees)
{
    CWnd behind, form, front;
    behind.Create({.rect = screen, .style = WS_POPUP | WS_VISIBLE});
    // The rectangle counts from the corner of the parent, which fills the work area, so the form
    // lies where the ladder of the fixture would stand.
    form.Create({.parent = &behind,
                 .rect = {screen.Width() - 250, screen.Height() - 300, screen.Width(), screen.Height()},
                 .style = WS_CHILD | WS_VISIBLE});
    CPopup::KeepClearOf(form);
    front.Create({.rect = screen, .style = WS_POPUP | WS_VISIBLE});
    const CPopup& notice = owner.Show("Announcement", 100);
    const auto [left, top, right, bottom] = screen;
    // Each pair is a place of the front window and the bottom edge that the notice should get.
    // Covered wholly, the form does not count. With its upper 100 pixels in sight the notice still
    // fits below them. With 20 pixels left at the bottom it stands on those, and with the whole
    // form in sight it goes above it.
    for (const auto& [cover, expected] : {std::pair(screen, bottom),
                                          {{left, corner.top + 100, right, bottom}, bottom},
                                          {{left, top, right, bottom - 20}, bottom - 20},
                                          {{left, top, corner.left, bottom}, corner.top}}) {
        front.MoveWindow(cover);
        // Moving the front window changes nothing about the form itself. Hiding and showing the
        // form gives the notices an occasion to look for their place again.
        form.ShowWindow(false);
        form.ShowWindow(true);
        input::Settle();
        EXPECT_EQ(notice.GetWindowRect().bottom, expected) << cover.top << " to " << cover.bottom;
    }
    front.DestroyWindow();
    behind.DestroyWindow();
}

TEST_F(Popup, LeavesAnOpenMenuInFront)
{
    const CPopup& before = owner.Show("Announcement", 100);
    CMenu menu;
    menu.Append("Lock this page", CommandId{1});
    // Runs while the menu is open. The notice that was there before must not move, although the
    // ladder has come up in its place, and a new one has to stay above the menu, which begins
    // about 100 pixels from the bottom. Escape at the end lets TrackPopupMenu return.
    const auto look = [&] {
        ladder.ShowWindow(true);
        input::Settle();
        EXPECT_EQ(before.GetWindowRect().bottom, screen.bottom) << "it would come up with its new place";
        ladder.ShowWindow(false);
        EXPECT_LT(owner.Show("Filled", 20).GetWindowRect().bottom, screen.bottom - 100) << "it would cover the menu";
        ladder.ShowWindow(true);
        input::PressKey(VK_ESCAPE);
    };
    input::During({look}, [&] { menu.TrackPopupMenu({screen.right - 1, screen.bottom - 101}, owner); });
    input::Settle();
    // Only now does the earlier notice make way. It is enough that it is clear of the ladder,
    // since the second notice may stand there as well.
    EXPECT_LE(before.GetWindowRect().bottom, corner.top);
}

// A pinned window gives way only if it covers the very field that BringForward is told of. At
// first it ends at 300 while the field begins at 500, so it stays; moved to 400 to 700 it covers
// the field. Naming the frame without a field does not push it back.
TEST(Topmost, WhatHeIsLedToLiesInFrontOfAPinnedWindowUntilHeTurnsToThat)
{
    CWnd frame, pinned, other;
    CEdit volume;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    volume.Create(frame, {.kind = ControlKind::Edit, .rect = {500, 350, 560, 370}});
    pinned.Create({.parent = &frame, .rect = {0, 0, 300, 300}, .style = WS_VISIBLE, .topmost = true});
    BringForward(volume, &frame);
    EXPECT_TRUE(IsAnyTopmost()) << "it lies beside the field";
    pinned.MoveWindow({400, 300, 700, 500});
    pinned.SetForegroundWindow();
    BringForward(frame);
    EXPECT_TRUE(IsAnyTopmost()) << "he asked for no part of it";
    input::Settle();
    BringForward(volume, &frame);
    input::Settle();
    EXPECT_FALSE(IsAnyTopmost());
    EXPECT_EQ(GetActiveWindow(), &frame);
    other.Create({.rect = {0, 0, 100, 100}, .style = WS_VISIBLE, .topmost = true});
    input::Settle();
    for (CWnd* const window : {&pinned, &frame}) {
        BringForward(*window);
        input::Settle();
    }
    // With this one hidden, a topmost window can only be the first pinned one, which has got its
    // rank back by being turned to.
    other.ShowWindow(false);
    EXPECT_TRUE(IsAnyTopmost()) << "he has turned to it, and it is still pinned";
    other.DestroyWindow();
    pinned.DestroyWindow();
    frame.DestroyWindow();
}

// Page and form are two halves of one frame, and the pinned window lies over both fields of the
// form. What counts is therefore where the focus is inside the frame, not merely which window is
// active. The second round shows that being led there works again after everything was restored.
TEST(Topmost, APinnedWindowLiesInFrontAgainOnceHeLeavesTheFormToWhichHeWasLed)
{
    CWnd frame, page, form, pinned, other;
    CEdit volume, price;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    page.Create({.parent = &frame, .rect = {0, 0, 600, 300}, .style = WS_CHILD | WS_VISIBLE});
    form.Create({.parent = &frame, .rect = {0, 300, 600, 400}, .style = WS_CHILD | WS_VISIBLE});
    volume.Create(form, {.kind = ControlKind::Edit, .rect = {500, 50, 560, 70}});
    price.Create(form, {.kind = ControlKind::Edit, .rect = {430, 50, 490, 70}});
    pinned.Create({.parent = &frame, .rect = {400, 200, 700, 500}, .style = WS_VISIBLE, .topmost = true});
    other.Create({.rect = {0, 0, 100, 100}, .style = WS_VISIBLE});
    const auto turnTo = [](CWnd& window) {
        BringForward(window);
        input::Settle();
    };
    turnTo(frame);
    for (int round = 0; round < 2; ++round) {
        page.SetFocus();
        EXPECT_TRUE(IsAnyTopmost());
        BringForward(volume, &form);
        // Going from one field to the next inside the form is not leaving it, so the pinned window
        // stays down.
        for (CEdit* const field : {&volume, &price}) {
            field->SetFocus();
            input::Settle();
            EXPECT_FALSE(IsAnyTopmost()) << "it would cover what he fills in";
        }
        turnTo(other);
        EXPECT_TRUE(IsAnyTopmost()) << "he has pinned it to see it there";
        // The frame comes back with the focus still in the form, so the pinned window has to give
        // way without another call that names the field.
        turnTo(frame);
        EXPECT_FALSE(IsAnyTopmost()) << "he goes on in the form";
    }
    page.SetFocus();
    EXPECT_TRUE(IsAnyTopmost());
    EXPECT_EQ(GetActiveWindow(), &frame);
    other.DestroyWindow();
    pinned.DestroyWindow();
    frame.DestroyWindow();
}

TEST(Topmost, NoPinnedWindowComesBackIntoHisClickBesideTheFormToWhichHeWasLed)
{
    CWnd frame, page, form, pinned, other;
    CEdit volume;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    page.Create({.parent = &frame, .rect = {0, 0, 600, 300}, .style = WS_CHILD | WS_VISIBLE});
    form.Create({.parent = &frame, .rect = {0, 300, 600, 400}, .style = WS_CHILD | WS_VISIBLE});
    volume.Create(form, {.kind = ControlKind::Edit, .rect = {500, 50, 560, 70}});
    for (CWnd* const each : {&pinned, &other})
        each->Create({.rect = {400, 200, 700, 500}, .style = WS_VISIBLE, .topmost = true});
    // Both are places on the page. The first lies under the two pinned windows, which cover 400 to
    // 700 by 200 to 500; the second is clear of them.
    const CPoint beneath{450, 250}, beside{50, 50};
    // One row says where he was before he was led to the form, where he then clicks on the page,
    // and whether the pinned windows may be topmost again after the last click.
    const struct {
        const char* what;
        CWnd& from;
        std::vector<CPoint> clicks;
        bool comesBack;
    } cases[] = {{"they were in the way", page, {beside}, true},
                 {"they were in the way, and he clicks where they lay", page, {beneath}, false},
                 {"he has left one of them", pinned, {beside}, false},
                 {"he has left one of them, and orders from the page", pinned, {beside, beside}, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        // Ends with the window of the row in front: for the page that is the frame, for the other
        // rows the pinned window, which is then called twice.
        for (CWnd* const window : {&other, &pinned, each.from.GetTopLevel()}) {
            BringForward(*window);
            input::Settle();
        }
        EXPECT_TRUE(IsAnyTopmost()) << "he has called them";
        for (const CPoint at : each.clicks) {
            BringForward(volume, &form);
            volume.SetFocus();
            input::Settle();
            EXPECT_FALSE(IsAnyTopmost());
            // The pointer is put there first and the focus follows, which stands for a click. The
            // place of the pointer at that moment decides whether a window would come up under it.
            SetCursorPos(at);
            page.SetFocus();
            input::Settle();
        }
        EXPECT_EQ(IsAnyTopmost(), each.comesBack);
    }
    other.DestroyWindow();
    pinned.DestroyWindow();
    frame.DestroyWindow();
}

TEST(Topmost, WhatHeWorksInLiesInFrontOfPinnedWindowsForAsLong)
{
    CWnd frame, pinned, tool, question;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    pinned.Create({.rect = {0, 0, 300, 300}, .style = WS_VISIBLE, .topmost = true});
    tool.Create({.parent = &frame, .rect = {50, 50, 250, 250}, .style = WS_POPUP | WS_VISIBLE});
    question.Create({.parent = &tool, .rect = {100, 100, 200, 200}, .style = WS_POPUP | WS_VISIBLE});
    // Hides the pinned window before it asks, so that a true answer means another window is
    // topmost: the tool, its question or the frame. The windows are turned to one after the other,
    // and the last one is where he works.
    const auto isAnyOtherAbove = [&](std::initializer_list<CWnd*> turnedTo) {
        pinned.ShowWindow(true);
        for (CWnd* const window : turnedTo) {
            BringForward(*window);
            input::Settle();
        }
        pinned.ShowWindow(false);
        return IsAnyTopmost();
    };
    EXPECT_TRUE(isAnyOtherAbove({&tool}));
    EXPECT_FALSE(isAnyOtherAbove({&tool, &pinned}));
    EXPECT_FALSE(isAnyOtherAbove({&tool, &frame}));
    // The answer does not matter here; the call only brings him from the tool into its question.
    // When that is destroyed he is back in the tool, which has to be raised again.
    isAnyOtherAbove({&tool, &question});
    question.DestroyWindow();
    EXPECT_TRUE(IsAnyTopmost()) << "it asked about what he does there";
    // From here the rank is his own wish and outlasts his turning to the frame. Once it is taken
    // back, the tool is raised only while he works in it, as before.
    SetTopmost(tool, true);
    EXPECT_TRUE(isAnyOtherAbove({&frame})) << "he has pinned it meanwhile";
    SetTopmost(tool, false);
    EXPECT_FALSE(isAnyOtherAbove({&tool, &frame}));
    pinned.DestroyWindow();
    frame.DestroyWindow();
}

// It has come while he turned to another window, and he would take what it tells of for done.
TEST(Topmost, APinnedQuestionLiesAboveAllButTheOneThatHeAnswers)
{
    CWnd frame, ladder, other;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    for (CWnd* const each : {&ladder, &other})
        each->Create({.rect = {0, 0, 300, 300}, .style = WS_VISIBLE, .topmost = true});
    // Runs inside two nested messages: the front of the list is the question of the frame, the
    // back is the topmost one about the ladder, which came later. Turning to another window leaves
    // the later one on top, and turning to the earlier question puts that on top.
    const auto look = [&] {
        CWnd& asked = *GetOpenDialogs().front();
        CWnd& box = *GetOpenDialogs().back();
        const auto findTopIn = [](CWnd& window) {
            return input::FindTopAfter([&window] {
                BringForward(window);
                input::Settle();
                EXPECT_EQ(GetActiveWindow(), &window);
            });
        };
        EXPECT_EQ(findTopIn(other), &box);
        EXPECT_EQ(input::FindTopAfter([&] { input::Click(other, {290, 290}); }), &box) << "that has raised the other";
        EXPECT_EQ(findTopIn(asked), &asked);
        EXPECT_EQ(findTopIn(other), &box);
        // Both have to be ended, or neither of the two nested calls of During would return.
        for (CDialog* const each : GetOpenDialogs())
            each->EndDialog(DialogResult::Ok);
    };
    const auto refuse = [&] { input::During({look}, [&] { ShowMessage(&ladder, "Refused", MB_TOPMOST); }); };
    input::During({refuse}, [&] { ShowMessage(&frame, "Buy 1 lot?", MB_OKCANCEL); });
    for (CWnd* const each : {&other, &ladder, &frame})
        each->DestroyWindow();
}

// The reports lie over the basket in three places. Below the form, which ends at 50, they may
// cover the basket. Moved up to 0 they would hide the form and stay beneath. Moved to 350 they
// overlap the basket by only 50 of their 250 pixels, and nothing is raised at all.
TEST(PassiveWindow, ComesUpOverAllButHisOrderForm)
{
    CWnd frame, reports, basket, form;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    reports.Create({.rect = {150, 100, 350, 300}});
    ShowBesideWork(reports);
    reports.ShowWindow(true);
    basket.Create({.parent = &frame, .rect = {0, 0, 400, 300}, .style = WS_POPUP | WS_VISIBLE});
    form.Create({.parent = &basket, .rect = {0, 0, 400, 50}, .style = WS_CHILD | WS_VISIBLE});
    CPopup::KeepClearOf(form);
    basket.SetForegroundWindow();
    input::Settle();
    const auto bringUp = [&] { reports.BringWindowToTop(); };
    EXPECT_EQ(input::FindTopAfter(bringUp), &reports) << "else he would not see it";
    reports.MoveWindow({150, 0, 350, 200});
    EXPECT_EQ(input::FindTopAfter(bringUp), &basket);
    reports.MoveWindow({350, 100, 600, 300});
    EXPECT_EQ(input::FindTopAfter(bringUp), nullptr) << "he sees it, and it might cover what he has pinned";
    reports.DestroyWindow();
    frame.DestroyWindow();
}

// The symbols that fit what is typed stand in such a window.
TEST(PassiveWindow, LeavesTheKeyboardToTheEntryBesideIt)
{
    CWnd frame, list;
    CEdit entry;
    frame.Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    entry.Create(frame, {.kind = ControlKind::Edit, .id = 1, .rect = {0, 0, 100, 20}});
    input::Settle();
    entry.SetFocus();
    input::Type("23");
    list.Create({.parent = &frame, .rect = {0, 300, 100, 400}, .style = WS_POPUP | WS_VISIBLE, .passive = true});
    input::Settle();
    // A click on an ordinary window would take the keyboard. Here the digits typed before and
    // after it end up in the same field, in one row.
    input::Click(list, {10, 10});
    input::Type("30");
    EXPECT_EQ(entry.GetWindowText(), "2330");
    frame.DestroyWindow();
}

// He keeps the values of a chart in sight while he orders.
TEST(PassiveWindow, CoversNothingThatLiesAboveItsOwner)
{
    CWnd frame, values, other;
    frame.Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE});
    values.Create({.parent = &frame, .rect = {0, 0, 200, 600}, .style = WS_POPUP | WS_VISIBLE, .passive = true});
    other.Create({.rect = {0, 0, 600, 600}});
    // Filled in by the step below and read again after the message has closed.
    CPoint over, beside{100, 590};
    const auto look = [&] {
        CDialog& question = *GetOpenDialogs().back();
        const CRect place = question.GetWindowRect();
        over = {place.left + 5, place.CenterPoint().y};
        // Reaches 50 pixels into the dialog, while the point to test lies 5 pixels inside its left
        // edge, so both windows claim that point.
        values.MoveWindow({0, 0, place.left + 50, 600});
        EXPECT_FALSE(input::Fills(values, over));
        EXPECT_TRUE(input::Fills(values, beside));
        values.ShowWindow(false);
        values.ShowWindow(true);
        EXPECT_FALSE(input::Fills(values, over)) << "the market goes on meanwhile";

        // Belongs to the dialog and not to the frame, so it may cover the dialog, although it is
        // as passive as the other window.
        CWnd list;
        list.Create({.parent = &question, .rect = place, .style = WS_POPUP | WS_VISIBLE, .passive = true});
        EXPECT_TRUE(input::Fills(list, over)) << "of the dialog itself";
        list.DestroyWindow();

        // 100 pixels to the right is more than the overlap of 50, so the point belongs to the
        // passive window until the dialog returns.
        question.MoveWindow(place.Offset({100, 0}));
        EXPECT_TRUE(input::Fills(values, over));
        question.MoveWindow(place);
        EXPECT_FALSE(input::Fills(values, over));
        other.ShowWindow(true);
        other.SetForegroundWindow();
        EXPECT_FALSE(input::Fills(values, beside)) << "he works in another window";
        other.ShowWindow(false);
        EXPECT_TRUE(input::Fills(values, beside));
        question.EndDialog(DialogResult::Ok);
    };
    input::During({look}, [&] { ShowMessage(&frame, "Buy 1 lot?", MB_OKCANCEL); });
    EXPECT_TRUE(input::Fills(values, over));
    other.DestroyWindow();
    frame.DestroyWindow();
}

TEST(Clipboard, HoldsOneThingInSeveralForms)
{
    const CBitmap picture({1, 1}, {RGB(255, 0, 0)});
    // The length is given because the bytes contain a zero, at which a plain literal would end.
    // The comparison below shows that all three come back.
    const CString bytes("a\0b", 3);
    SetClipboard({.text = "晨曜電", .picture = picture, .own = {{"House 1.0 page", bytes}}});
    EXPECT_EQ(GetClipboardText(), "晨曜電");
    EXPECT_EQ(GetClipboardPicture().GetPixel({0, 0}), RGB(255, 0, 0));
    EXPECT_EQ(GetClipboardData("House 1.0 page"), bytes);
    // New contents replace the old ones as a whole: the picture and the own form must not outlive
    // the text they came with.
    SetClipboard({.text = "2330"});
    EXPECT_EQ(GetClipboardData("House 1.0 page"), "");
    EXPECT_TRUE(GetClipboardPicture().IsEmpty());
}

// A button asks whenever the program is at rest, and a program that hangs would hold up all windows each time.
TEST(Clipboard, IsAskedOnceForWhatAnotherProgramHas)
{
    int questions = 0;
    CWnd window;
    window.Create({.rect = {0, 0, 100, 100}, .style = WS_VISIBLE});
    input::Settle();
    // The counter goes up with each question, so three answers of 1 can only come from a copy that
    // was kept after the first.
    HoldClipboard([&questions] { return Format("answer %d", ++questions); });
    for (int times = 0; times < 3; ++times)
        EXPECT_EQ(GetClipboardData("House 1.0 page"), "answer 1");
    // Replaces what is held, so that the callback is not needed beyond the life of the counter to
    // which it refers.
    SetClipboard({});
    window.DestroyWindow();
}

// The floating ones of a monitor that was unplugged or has fewer lines now. Window managers leave some pixels of them
// on the screen.
TEST(Screen, BringsBackWhatHeCanHardlyReach)
{
    const CRect screen = GetMonitors().front().workArea;
    // 700 wide with 30 pixels on the screen. It has to come back by 670 to the left and keep its
    // size.
    const CRect gone{screen.right - 30, 100, screen.right + 670, 400};
    const struct {
        CRect before, after;
    } kWindows[] = {
        {gone, {screen.right - 700, 100, screen.right, 400}},
        {{gone.left, 100, gone.right, 4000}, {screen.right - 700, screen.top, screen.right, screen.bottom}},
        {{0, screen.top, 300, screen.bottom + 100}, {0, screen.top, 300, screen.bottom}},
        {gone.Offset({-400, 0}), gone.Offset({-400, 0})}, // most of it is there, as he left it
    };
    for (const auto& [before, after] : kWindows) {
        for (const bool isShown : {true, false}) {
            CWnd window;
            window.Create({.rect = before, .style = WS_POPUP});
            // The minimum equals the size before, and still the rows that are too high have to
            // shrink: the screen comes before the minimum.
            SetMinimumSize(window, before.Size());
            window.ShowWindow(isShown);
            FetchLostWindows();
            EXPECT_EQ(window.GetWindowRect(), after);
            window.DestroyWindow();
        }
    }
}

// Goes through the calls in an order that a program may use, with the tooltip set even before the
// icon is created. SetIcon ends an animation that is running, also where no icon can be seen.
TEST(TrayIcon, IsNoTroubleOnADesktopWithoutAPlaceForIt)
{
    Owner owner;
    const CBitmap picture({1, 1}, {RGB(255, 0, 0)});
    CTrayIcon icon;
    icon.SetToolTip("before it is made");
    icon.Create(owner, 1, picture, "House");
    icon.Animate({picture, picture}, 200);
    EXPECT_TRUE(icon.IsAnimated());
    icon.SetIcon(picture);
    EXPECT_FALSE(icon.IsAnimated());
    icon.ShowBalloon("House", "Filled");
    icon.Hide();
}
} // namespace
