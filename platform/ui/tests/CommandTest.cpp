/*
 * Checks how a command finds its handler. A frame is asked to execute a command or give its face;
 * it consults its active sub-target first, then its own entries made with On and OnUpdate.
 * Target's handlers leave their traces in plain fields, which the tests compare with the returned
 * bool. The last tests send a notice from a child to its parent and make objects from class names.
 */
#include "ui/Wnd.h"

namespace
{
constexpr CommandId kPrint{100}, kSave{101}, kUnknown{102};
constexpr CommandRange kRecent{200, 215};

class Target : public CWnd
{
public:
    using CWnd::On;
    using CWnd::OnUpdate;

    void Do() { ++done; }
    void Open(int place) { opened = place; }
    // Returning false declines the command, so the search goes on as if this target had no entry.
    bool PassOn()
    {
        ++asked;
        return false;
    }
    bool IsReady() const { return isReady; }
    bool HasPlace(int place) { return place < 3; }

    bool isReady = true;
    int done = 0;
    int asked = 0;
    int opened = -1;
    CCmdTarget* active = nullptr;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override
    {
        return active ? std::vector{active} : std::vector<CCmdTarget*>{};
    }
};

TEST(Command, GoesToTheActivePartFirstAndOnWhenThatDeclines)
{
    Target frame, pane;
    frame.active = &pane;
    frame.On(kSave, &Target::Do);
    frame.On(kPrint, &Target::Do);
    pane.On(kSave, &Target::Do);
    pane.On(kPrint, &Target::PassOn);

    EXPECT_TRUE(frame.ExecuteCommand(kSave));
    // The pane is asked first and declines, then the frame's Do runs. kSave stopped at the pane,
    // hence frame.done is 1 and not 2.
    EXPECT_TRUE(frame.ExecuteCommand(kPrint));
    EXPECT_FALSE(frame.ExecuteCommand(kUnknown));
    EXPECT_EQ(pane.done, 1);
    EXPECT_EQ(pane.asked, 1);
    EXPECT_EQ(frame.done, 1);
}

TEST(Command, IsGreyWhenNobodyCarriesItOutOrNotNow)
{
    Target frame, pane;
    frame.active = &pane;
    frame.On(kPrint, &Target::Do);
    // The pane has no handler for kPrint, yet its state governs the command that the frame carries
    // out.
    pane.OnUpdate(kPrint).When(&Target::IsReady).Checked([] { return true; });
    EXPECT_TRUE(frame.GetCommandFace(kPrint).IsEnabled());
    EXPECT_TRUE(frame.GetCommandFace(kPrint).checked);
    EXPECT_FALSE(frame.GetCommandFace(kUnknown).IsEnabled());

    pane.isReady = false;
    EXPECT_FALSE(frame.GetCommandFace(kPrint).IsEnabled());
    EXPECT_FALSE(frame.ExecuteCommand(kPrint));
    EXPECT_EQ(frame.done, 0);
}

TEST(Command, OfARangeTellsItsPlace)
{
    Target frame;
    frame.On(kRecent, &Target::Open).When(&Target::HasPlace);
    // A handler gets the offset from the range's start: 202 - 200 = 2. For 203 HasPlace(3)
    // refuses, and 216 is past the end.
    EXPECT_TRUE(frame.ExecuteCommand({202}));
    EXPECT_EQ(frame.opened, 2);
    EXPECT_FALSE(frame.ExecuteCommand({203}));
    EXPECT_FALSE(frame.ExecuteCommand({216}));
}

// A control tells its parent, and the parent knows which of two grids it was.
TEST(Notice, ReachesTheLineOfItsControl)
{
    static constexpr Message<int(int row)> kCellClick{1200};
    class Grid : public CWnd
    {
    public:
        int Click(int row) { return NotifyParent(kCellClick(row)); }
    };
    class Page : public CWnd
    {
    public:
        Page()
        {
            On(ControlId<Grid>{7}, kCellClick, &Page::OnLeft);
            On(ControlId<Grid>{8}, kCellClick, &Page::OnRight);
        }
        ~Page() override { DestroyWindow(); }
        int OnLeft(int row) { return row; }
        int OnRight(int row) { return -row; }
    };
    Grid left, right;
    Page page;
    page.Create({});
    left.Create({.parent = &page, .id = 7, .style = WS_CHILD});
    right.Create({.parent = &page, .id = 8, .style = WS_CHILD});
    EXPECT_EQ(left.Click(5), 5);
    EXPECT_EQ(right.Click(5), -5);
}

class NamedPane : public CWnd
{
};
const RuntimeClass<NamedPane> record;

TEST(Object, IsMadeByTheNameOfItsClass)
{
    EXPECT_TRUE(CreateObject<CWnd>("NamedPane"));
    // A NamedPane is no Target, so asking for that type yields nothing.
    EXPECT_FALSE(CreateObject<Target>("NamedPane"));
    EXPECT_FALSE(CreateObject<CWnd>("NoSuchPane"));
}
} // namespace
