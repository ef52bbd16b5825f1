#include "ui/Frame.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "ui/Document.h"

namespace
{
class Bar : public CControlBar
{
public:
    Bar(CSize size, bool sharesRow = false) : size_(size), sharesRow_(sharesRow) {}
    CSize CalcFixedLayout(bool) const override { return size_; }
    bool SharesRow() const override { return sharesRow_; }
    CRect GetPlace() const { return GetClientRect().Offset(GetParent()->ScreenToClient(ClientToScreen({}))); }

private:
    CSize size_;
    bool sharesRow_;
};

class Frame : public CMDIFrameWnd
{
public:
    Frame() { Create({.rect = {0, 0, 400, 300}}); }
    ~Frame() override { DestroyWindow(); }
    void Add(Bar& bar, CControlBar::Side side)
    {
        bar.Create({.parent = this, .style = WS_CHILD});
        AddBar(bar, side);
    }
};

using Side = CControlBar::Side;

TEST(Frame, BarsTakeTheirRoomFromTheOutsideIn)
{
    Bar menu({400, 20}), first({100, 30}, true), second({200, 24}, true), third({200, 24}, true), status({400, 22});
    Frame frame;
    frame.Add(menu, Side::Top);
    frame.Add(first, Side::Top);
    frame.Add(second, Side::Top);
    frame.Add(third, Side::Top);
    frame.Add(status, Side::Bottom);
    EXPECT_EQ(first.GetPlace(), (CRect{0, 20, 100, 50}));
    EXPECT_EQ(second.GetPlace(), (CRect{100, 20, 400, 50}));
    EXPECT_EQ(third.GetPlace(), (CRect{0, 50, 400, 74}));
    EXPECT_EQ(frame.GetMiddle(), (CRect{0, 74, 400, 278}));

    frame.ShowControlBar(third, false);
    EXPECT_EQ(frame.GetMiddle(), (CRect{0, 50, 400, 278}));
    frame.FloatBar(second, {600, 100});
    EXPECT_EQ(first.GetPlace(), (CRect{0, 20, 400, 50}));
    EXPECT_NE(second.GetTopLevel(), &frame);
    frame.DockBar(second, Side::Bottom);
    EXPECT_EQ(second.GetPlace(), (CRect{0, 254, 400, 278}));
    EXPECT_EQ(frame.GetMiddle(), (CRect{0, 50, 400, 254}));
}

constexpr CommandId kShow{900};

// Links are numbers here; others do not open.
class NumberDocument : public CDocument
{
public:
    bool OnOpenDocument(const CString& link) override
    {
        number = std::atoi(link.c_str());
        return number > 0;
    }
    // Number 2 is kept open; number 1 closes another one while the user thinks.
    bool SaveModified() override
    {
        asked.push_back(number);
        if (number == 1 && closes) closes->DestroyWindow();
        return number != 2;
    }
    int number = 0;
    static inline std::vector<int> asked;
    static inline CWnd* closes = nullptr;
};

class NumberView : public CView
{
public:
    NumberView() { On(kShow, &NumberView::Show); }
    void Show() { shown = static_cast<NumberDocument*>(GetDocument())->number; }
    void OnLButtonDown(Keys, CPoint) override { ++pressed; }
    static inline int shown = 0;
    static inline int pressed = 0;
};

TEST(Frame, CommandsReachTheDocumentInFront)
{
    Frame frame;
    auto numbers = CMultiDocTemplate::Of<NumberDocument, CMDIChildWnd, NumberView>();
    ASSERT_TRUE(numbers.OpenDocumentFile(frame, "1"));
    CMDIChildWnd* const first = frame.MDIGetActive();
    ASSERT_TRUE(numbers.OpenDocumentFile(frame, "2"));
    EXPECT_TRUE(frame.ExecuteCommand(kShow));
    EXPECT_EQ(NumberView::shown, 2);

    frame.MDIActivate(*first);
    EXPECT_TRUE(frame.ExecuteCommand(kShow));
    EXPECT_EQ(NumberView::shown, 1);

    EXPECT_FALSE(numbers.OpenDocumentFile(frame, "no number"));
    EXPECT_EQ(frame.GetMDIChildren().size(), 2U);
    EXPECT_EQ(frame.MDIGetActive(), first);
    first->DestroyWindow();
    EXPECT_FALSE(frame.ExecuteCommand(kShow));
}

TEST(Frame, APageTakesNoClickThatMayBeForTheOneBefore)
{
    Frame frame;
    frame.ShowWindow(true);
    auto numbers = CMultiDocTemplate::Of<NumberDocument, CMDIChildWnd, NumberView>();
    for (const char* const link : {"4", "5"})
        ASSERT_TRUE(numbers.OpenDocumentFile(frame, link));
    const auto click = [&frame] {
        input::Click(*frame.MDIGetActive()->GetChildren().front(), {50, 50});
        return std::exchange(NumberView::pressed, 0);
    };
    input::Settle();
    {
        const input::Hurry customer;
        frame.MDIActivate(*frame.GetMDIChildren().front());
        EXPECT_EQ(click(), 0);
    }
    EXPECT_EQ(click(), 1);
}

TEST(Frame, AsksDocumentsBeforeItClosesUntilOneStays)
{
    Frame frame;
    auto numbers = CMultiDocTemplate::Of<NumberDocument, CMDIChildWnd, NumberView>();
    for (const char* const link : {"1", "5", "3"})
        ASSERT_TRUE(numbers.OpenDocumentFile(frame, link));
    NumberDocument::closes = frame.GetMDIChildren()[1];
    EXPECT_TRUE(frame.SaveAllModified());
    EXPECT_EQ(std::exchange(NumberDocument::asked, {}), (std::vector{1, 3}));

    NumberDocument::closes = nullptr;
    for (const char* const link : {"2", "4"})
        ASSERT_TRUE(numbers.OpenDocumentFile(frame, link));
    EXPECT_FALSE(frame.SaveAllModified());
    EXPECT_EQ(std::exchange(NumberDocument::asked, {}), (std::vector{1, 3, 2}));
}
} // namespace
