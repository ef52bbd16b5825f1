/*
 * Checks how typed messages reach a window: a sent one is answered by the handler registered for
 * it, a posted one waits until the window's thread runs its queue, here by input::Settle. A small
 * receiver window notes the numbers it was given and the thread that measured, and the tests
 * compare those notes. Several tests block the window's thread on purpose and expect that sent
 * messages still get through then, while posted ones stay queued.
 */
#include "core/File.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"
#include "testing/Steps.h"
#include "ui/MessageBox.h"
#include "ui/Timer.h"
#include "ui/Wait.h"
#include "ui/Wnd.h"

#include <thread>

namespace
{
inline constexpr Message<int(const CString& text)> WM_MEASURE{0x501};
inline constexpr Message<void(std::shared_ptr<int>)> WM_GIVE{0x502};
// Has the number of WM_GIVE but carries a double, so a test can send a message whose number fits
// and whose meaning does not.
inline constexpr Message<void(double)> WM_OTHERMEANING{0x502};

class Receiver : public CWnd
{
public:
    Receiver()
    {
        On(WM_MEASURE, &Receiver::OnMeasure);
        On(WM_GIVE, &Receiver::OnGive);
        Create({});
    }
    // Destroyed here because the handlers write to the fields below, which are already gone when
    // the base class's destructor runs.
    ~Receiver() override { DestroyWindow(); }

    std::vector<int> given;
    std::function<void(int)> onGive;
    std::thread::id measuredBy;

private:
    int OnMeasure(const CString& text)
    {
        measuredBy = std::this_thread::get_id();
        return static_cast<int>(text.size());
    }
    void OnGive(std::shared_ptr<int> number)
    {
        given.push_back(*number);
        if (onGive) onGive(*number);
    }
};

TEST(Message, IsAnsweredOnlyWhereNumberAndMeaningFit)
{
    Receiver window;
    EXPECT_EQ(SendMessage(window.GetSafeHwnd(), WM_MEASURE("four")), 4);
    SendMessage(window.GetSafeHwnd(), WM_OTHERMEANING(1.5));
    EXPECT_TRUE(window.given.empty());
}

TEST(Message, PostedOnesComeInOrderAndAreFreedWithTheirWindow)
{
    const auto number = std::make_shared<int>(7);
    HWND gone;
    {
        Receiver window;
        gone = window.GetSafeHwnd();
        PostMessage(gone, WM_GIVE(std::make_shared<int>(1)));
        std::thread([&] { PostMessage(gone, WM_GIVE(std::make_shared<int>(2))); }).join();
        EXPECT_TRUE(window.given.empty());
        input::Settle();
        EXPECT_EQ(window.given, (std::vector{1, 2}));
        // Stays queued when the window ends; the count of 2 is the local pointer and the one in
        // the message.
        PostMessage(gone, WM_GIVE(number));
        EXPECT_EQ(number.use_count(), 2);
    }
    PostMessage(gone, WM_GIVE(number));
    Receiver next; // in the place of the old one
    input::Settle();
    EXPECT_TRUE(next.given.empty());
    // Back to 1 means that both the queued message and the one posted to the ended window have let
    // go of their pointers.
    EXPECT_EQ(number.use_count(), 1);
    EXPECT_EQ(SendMessage(gone, WM_MEASURE("four")), 0);
}

TEST(Message, WhatItLeavesToATimerWithoutDelayHasHappenedOnceAllIsSettled)
{
    Receiver window;
    bool isDone = false;
    CTimer timer(&window, [&isDone] { isDone = true; });
    window.onGive = [&timer](int) { timer.StartOnce(0); };
    PostMessage(window.GetSafeHwnd(), WM_GIVE(std::make_shared<int>(1)));
    input::Settle();
    EXPECT_TRUE(isDone);
}

// A handler that opens a loop of its own must not hold up what was posted behind it.
TEST(Message, QueueGoesOnInsideALoopOfAHandler)
{
    Receiver window;
    window.onGive = [&](int number) {
        // Only 1 opens an inner loop, and 2 and 3 must arrive inside it, before the handler of 1
        // returns.
        if (number != 1) return;
        input::Settle();
        EXPECT_EQ(window.given, (std::vector{1, 2, 3}));
    };
    for (const int number : {1, 2, 3})
        PostMessage(window.GetSafeHwnd(), WM_GIVE(std::make_shared<int>(number)));
    input::Settle();
    EXPECT_EQ(window.given, (std::vector{1, 2, 3}));
}

TEST(Message, NoneIsTakenInAWaitForWhatHasHappenedAlready)
{
    Receiver window;
    PostMessage(window.GetSafeHwnd(), WM_GIVE(std::make_shared<int>(1)));
    EXPECT_EQ(WaitWithMessages({CEvent(), CEvent(CEvent::Reset::ByHand, true)}), 1);
    EXPECT_TRUE(window.given.empty());
}

TEST(Message, AnotherThreadWaitsForTheWindowsThread)
{
    Receiver window;
    std::atomic<int> answer = 0;
    std::thread sender([&] { answer = SendMessage(window.GetSafeHwnd(), WM_MEASURE("four")); });
    // The sender is blocked until this thread answers, so it must keep handling messages; 0 can
    // mean "not yet" since the real answer is 4.
    while (answer == 0)
        input::Settle();
    sender.join();
    EXPECT_EQ(answer, 4);
    EXPECT_EQ(window.measuredBy, std::this_thread::get_id());
}

// Else the program hangs as soon as a library that it waits for asks one of its windows.
TEST(Message, SentOnesAreAnsweredWhileTheWindowsThreadWaitsForTheirSender)
{
    Receiver window;
    const HWND hwnd = window.GetSafeHwnd();
    PostMessage(hwnd, WM_GIVE(std::make_shared<int>(1)));
    int answer = 0;
    CWorkerThread worker([&](const CEvent&) { answer = SendMessage(hwnd, WM_MEASURE("four")); });
    // Worker and window's thread wait for one another here. If sent messages were not answered
    // during the wait, neither would go on before the time limit.
    EXPECT_TRUE(worker.GetEnded().Wait(60'000));
    EXPECT_EQ(answer, 4);
    EXPECT_TRUE(window.given.empty());
    input::Settle();
    EXPECT_EQ(window.given, std::vector{1});
}

// On a slow disk, an order must not wait until a page is stored. What its steps save meanwhile is the newer state.
TEST(Message, SentOnesAreAnsweredWhileTheWindowsThreadWaitsForTheDisk)
{
    const CTestFolder folder;
    constexpr const char* kFile = "Data\\Orders.xml";
    const CEvent isAsked, isStored;
    Receiver window;
    window.onGive = [&](int) {
        isAsked.SetEvent();
        EXPECT_TRUE(ReplaceFile(kFile, "newer"));
        isStored.SetEvent();
    };
    const CWorkerThread step(
        [hwnd = window.GetSafeHwnd()](const CEvent&) { SendMessage(hwnd, WM_GIVE(std::make_shared<int>(1))); });
    // The handler asks to store "newer" before "older" is even written, yet isStored must still be
    // unset then, and "newer" must be what the file holds in the end.
    RunBeside([&] {
        EXPECT_TRUE(isAsked.Wait(60'000)) << "nobody was answered";
        EXPECT_FALSE(isStored.Wait(10)) << "the newer state came first";
        EXPECT_TRUE(ReplaceFile(kFile, "older"));
    });
    CString contents;
    EXPECT_TRUE(ReadFile(kFile, contents));
    EXPECT_EQ(contents, "newer");
}

// A library that fails at the start tells the user why, while the program waits for it.
TEST(Message, AWorkersMessageBoxCanBeAnsweredWhileTheWindowsThreadWaitsForIt)
{
    // Starts with an answer that a Yes/No box does not offer, so Yes can only come from the box.
    DialogResult answer = DialogResult::Cancel;
    const auto wait = [&] {
        const CWorkerThread worker([&](const CEvent&) { answer = ShowMessage(nullptr, "Go on?", MB_YESNO); });
        EXPECT_TRUE(worker.GetEnded().Wait(60'000));
    };
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, wait);
    EXPECT_EQ(answer, DialogResult::Yes);
}
} // namespace
