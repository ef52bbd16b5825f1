/*
 * Drives controls with simulated mouse and keyboard input, then checks what they hold, what they
 * tell their parent and how they look. A typical test creates a visible popup and its controls,
 * brings the popup to the foreground where keys matter, and calls input::Settle before it clicks,
 * types or reads pixels. Parents bind handlers with On by control id and note what arrives in
 * vectors or counters. Windows are destroyed explicitly at the end, while the control objects
 * still exist.
 */
#include "testing/Hurry.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/DialogKeys.h"
#include "ui/Edits.h"
#include "ui/FillAnew.h"
#include "ui/Lists.h"
#include "ui/ScrollBar.h"

namespace
{
constexpr COLORREF kRed = RGB(255, 0, 0);
constexpr COLORREF kBlue = RGB(0, 0, 255);

// Rows 0 to 99, ten of them visible. It follows the bar when it is told to.
class Rows : public CWnd
{
public:
    // Bound by id before the bar exists; the 7 has to match the id that OnCreate gives the bar.
    Rows() { On(ControlId<CScrollBar>{7}, WM_VSCROLL, &Rows::OnVScroll); }

    CScrollBar bar;
    bool follows = true;
    using Told = std::vector<std::pair<ScrollCode, int>>;
    Told told;

protected:
    bool OnCreate() override
    {
        if (!bar.Create(*this, 7, {100, 0, 116, 200})) return false;
        // Positions run from 0 to 99 - 10 + 1 = 90, so that the last page ends at row 99.
        bar.SetScrollInfo({.most = 99, .page = 10, .position = 50});
        return true;
    }

private:
    void OnVScroll(ScrollCode code, int position)
    {
        // Noted before the bar is moved, so the record also holds moves that the parent then
        // ignores.
        told.emplace_back(code, position);
        if (follows) bar.SetScrollPos(position);
    }
};

TEST(ScrollBar, MovesOnlyWhenItsParentSetsIt)
{
    Rows rows;
    ASSERT_TRUE(rows.Create({.rect = {0, 0, 116, 200}, .style = WS_POPUP | WS_VISIBLE}));
    input::Settle();
    // The first click hits the lower arrow, 50 to 51. The second hits the shaft above the thumb
    // and goes up by a page of 10, to 41.
    input::Click(rows.bar, {8, 196});
    input::Click(rows.bar, {8, 20});
    EXPECT_EQ(rows.bar.GetScrollPos(), 41);

    // From here on the parent is told the wished position, 40, but does not set it, so the bar has
    // to stay at 41.
    rows.follows = false;
    input::Click(rows.bar, {8, 4});
    EXPECT_EQ(rows.bar.GetScrollPos(), 41);
    EXPECT_EQ(rows.told, (Rows::Told{{SB_LINEDOWN, 51}, {SB_PAGEUP, 41}, {SB_LINEUP, 40}}));

    // New rows come while the user drags the thumb to the end: he keeps hold of it.
    rows.told.clear();
    input::Press(rows.bar, {8, 90});
    input::Move(rows.bar, {8, 150});
    // One more row while the thumb is held moves the furthest position from 90 to 100 - 10 + 1 =
    // 91. The release below must report 91, which shows that the drag reckons with the new range.
    rows.bar.SetScrollInfo({.most = 100, .page = 10, .position = 41});
    input::Move(rows.bar, {8, 199});
    input::Release(rows.bar, {8, 199});
    // At least one tracking notice and the final one must have come; how many lie between is left
    // open.
    ASSERT_GE(rows.told.size(), 2u);
    EXPECT_EQ(rows.told.front().first, SB_THUMBTRACK);
    EXPECT_EQ(rows.told.back(), (std::pair{SB_THUMBPOSITION, 91}));
    // The parent still does not follow, so after the release the bar is back at 41 in spite of the
    // 91 it reported.
    EXPECT_EQ(rows.bar.GetScrollPos(), 41);

    rows.bar.ShowWindow(false);
    // A hidden bar keeps its range and still limits what it is given: 1000 becomes 91.
    rows.bar.SetScrollPos(1000);
    EXPECT_EQ(rows.bar.GetScrollInfo(), (SCROLLINFO{.most = 100, .page = 10, .position = 91}));
    rows.DestroyWindow();
}

TEST(ListCtrl, WhatHeHasScrolledToStaysWhileRowsComeInAboveIt)
{
    CWnd window;
    ASSERT_TRUE(window.Create({.rect = {0, 0, 200, 200}, .style = WS_POPUP | WS_VISIBLE}));
    CListCtrl list;
    ASSERT_TRUE(list.Create(window, {.kind = ControlKind::ListView, .id = 1, .rect = {0, 0, 200, 200}}));
    list.InsertColumn(0, "名称", 150);
    for (int row = 0; row < 100; ++row)
        list.InsertItem(row, Format("R%d", row));
    // Selects the row at this height and returns its text. Text identifies a row here, because its
    // index changes when others are inserted above it.
    const auto clickAt = [&list](int y) {
        input::Click(list, {50, y});
        return list.GetItemText(list.GetCurSel(), 0);
    };
    input::Settle();
    // Scrolls down first, so that the rows inserted at index 0 come in above the visible part.
    input::Wheel(list, {50, 100}, -5);
    // Two heights must give two different rows; otherwise the comparison after the insertion could
    // succeed without proving anything.
    const CString upper = clickAt(80), lower = clickAt(120);
    ASSERT_NE(upper, lower);
    // Both go in at index 0, which shifts the old rows by two. The same height must still show the
    // same text.
    for (const char* const text : {"first", "second"})
        list.InsertItem(0, text);
    EXPECT_EQ(clickAt(80), upper);
    window.DestroyWindow();
}

TEST(ListCtrl, WhatHeReadsStaysWhenAllRowsAreFilledInAnew)
{
    CWnd window;
    ASSERT_TRUE(window.Create({.rect = {0, 0, 200, 200}, .style = WS_POPUP | WS_VISIBLE}));
    CListCtrl list;
    ASSERT_TRUE(list.Create(window, {.kind = ControlKind::ListView, .id = 1, .rect = {0, 0, 200, 200}}));
    list.InsertColumn(0, "名称", 150);
    // Emptying the list by itself would lose both the choice and the scroll position; FillAnew has
    // to bring them back around this call.
    const auto fill = [&list] {
        list.DeleteAllItems();
        for (int row = 0; row < 100; ++row)
            list.InsertItem(row, Format("R%d", row));
    };
    // Returns the index, not the text: the refilled list has the same rows in the same order, so
    // an index means the same row before and after.
    const auto clickAt = [&list](int y) {
        input::Click(list, {50, y});
        return list.GetCurSel();
    };
    fill();
    input::Settle();
    input::Wheel(list, {50, 100}, -5);
    const int chosen = clickAt(80);
    // Makes sure that the wheel has scrolled the list. Near the top, a lost scroll position might
    // go unnoticed.
    ASSERT_GT(chosen, 10);
    FillAnew(list, fill);
    EXPECT_EQ(list.GetCurSel(), chosen);
    // The choice alone could be restored without the view. Clicking the same height and getting
    // the same row proves that the view is back as well.
    EXPECT_EQ(clickAt(80), chosen);
    window.DestroyWindow();
}

// What the keyboard comes to has the focus, but looks like all others, and buttons beside it act on what is chosen.
TEST(Rows, NoneIsChosenBeforeItIsMarked)
{
    struct Owner : CWnd {
        Owner()
        {
            On(ControlId<CListCtrl>{1}, LVN_ITEMCHANGED, &Owner::OnChosen);
            On(ControlId<CListBox>{2}, LBN_SELCHANGE, &Owner::OnChosen);
            On(ControlId<CTreeCtrl>{3}, TVN_SELCHANGED, &Owner::OnItem);
            Create({.rect = {0, 0, 200, 300}, .style = WS_POPUP | WS_VISIBLE});
        }
        void OnChosen(int row) { told.push_back(row); }
        // The tree reports a handle, not a row. The item's data was set to its row number on
        // insertion, so all three controls can be compared by the same numbers.
        void OnItem(HTREEITEM item) { told.push_back(static_cast<int>(tree.GetItemData(item))); }
        CListCtrl table;
        CListBox list;
        CTreeCtrl tree;
        std::vector<int> told;
    } owner;
    ASSERT_TRUE(owner.table.Create(owner, {.kind = ControlKind::ListView, .id = 1, .rect = {0, 0, 200, 100}}));
    ASSERT_TRUE(owner.list.Create(owner, {.kind = ControlKind::ListBox, .id = 2, .rect = {0, 100, 200, 200}}));
    ASSERT_TRUE(owner.tree.Create(owner, {.kind = ControlKind::TreeView, .id = 3, .rect = {0, 200, 200, 300}}));
    owner.table.InsertColumn(0, "名称", 150);
    std::vector<HTREEITEM> items;
    for (const int row : {0, 1}) {
        owner.table.InsertItem(row, std::to_string(row));
        owner.list.AddString(std::to_string(row));
        items.push_back(owner.tree.InsertItem(std::to_string(row), row));
    }
    // Gives -1 when nothing is selected, to match what GetCurSel returns for the table and the
    // list.
    const auto getItem = [&owner] {
        const HTREEITEM chosen = owner.tree.GetSelectedItem();
        return chosen ? static_cast<int>(owner.tree.GetItemData(chosen)) : -1;
    };
    // Hides the different calls for choosing and reading behind functions, so that one loop puts
    // table, list and tree to the same test.
    const struct {
        CWnd& rows;
        std::function<void()> choose;
        std::function<int()> getChosen;
    } cases[] = {
        {owner.table, [&] { owner.table.SetCurSel(0); }, [&] { return owner.table.GetCurSel(); }},
        {owner.list, [&] { owner.list.SetCurSel(0); }, [&] { return owner.list.GetCurSel(); }},
        {owner.tree, [&] { owner.tree.SelectItem(items[0]); }, getItem},
    };
    owner.SetForegroundWindow();
    input::Settle();
    for (const auto& [rows, choose, getChosen] : cases) {
        // Settles first so that outstanding notices are in, then takes the record and leaves it
        // empty. Each step thereby sees its own notices and none from the step before.
        const auto look = [&](int chosen, const std::vector<int>& told) {
            input::Settle();
            EXPECT_EQ(getChosen(), chosen);
            EXPECT_EQ(std::exchange(owner.told, {}), told);
        };
        rows.SetFocus();
        // The focus alone neither chooses the first row nor tells the owner anything.
        look(-1, {});
        choose();
        // A choice made by code is told to the owner too, and exactly once.
        look(0, {0});
        input::PressKey(VK_DOWN);
        look(1, {1});
    }
    owner.DestroyWindow();
}

// Red, and blue where it is selected, but for a strip at the left that keeps the usual look.
template <class Control>
class Painted : public Control
{
protected:
    void DrawItem(CDC& dc, const DrawnItem& item) override
    {
        // Begins at x = 10 and so leaves the strip at the left untouched; the pixel checks rely on
        // that edge.
        dc.FillSolidRect({10, 0, item.rect.right, item.rect.bottom}, item.isSelected ? kBlue : kRed);
    }
    // Rows of unequal height, 20, 30 and 40 pixels for indexes 0 to 2, start at 0, 20 and 50. A
    // control that took one height for all would paint the wrong colour where the test looks.
    int GetItemHeight(int index) const override { return 20 + 10 * index; }
};

TEST(Edit, AnInputMethodTakesPartOnlyWhereHeWritesWords)
{
    CEdit name, password, price, seconds, symbol;
    CNumEdit number;
    CWnd pane;
    pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    name.Create(pane, {.kind = ControlKind::Edit, .rect = {0, 0, 100, 24}});
    password.Create(pane, {.kind = ControlKind::Figures, .rect = {0, 30, 100, 54}, .style = {.password = true}});
    price.Create(pane, {.kind = ControlKind::Figures, .rect = {0, 60, 100, 84}});
    number.Create(pane, {.kind = ControlKind::Number, .rect = {0, 90, 100, 114}});
    seconds.Create(pane, {.kind = ControlKind::Number, .rect = {0, 120, 100, 144}});
    symbol.Create(pane, {.kind = ControlKind::Symbol, .rect = {0, 150, 100, 174}});
    // Making the field read-only and writable again must not turn the input method on for figures.
    for (const bool isReadOnly : {true, false})
        price.SetReadOnly(isReadOnly);
    pane.SetForegroundWindow();
    // The pane stands for a window without any text entry. Of the six, the field of kind Edit is
    // the one where the input method may take part.
    for (CWnd* const each : std::initializer_list<CWnd*>{&name, &password, &price, &number, &seconds, &pane}) {
        each->SetFocus();
        input::Settle();
        // The top edge in the message tells which field failed, as the fields lie 30 pixels apart.
        EXPECT_EQ(input::TakesInputMethod(), each == &name) << each->GetWindowRect().top;
    }
    // A symbol field accepts the input method after a click, but not when code gives it the focus.
    // The third round shows that an earlier click has no lasting effect.
    for (const bool isClicked : {false, true, false}) {
        isClicked ? input::Click(symbol, {5, 5}) : symbol.SetFocus();
        input::Settle();
        EXPECT_EQ(input::TakesInputMethod(), isClicked);
        // Takes the focus away, so that the next round enters the field anew.
        pane.SetFocus();
    }
    pane.DestroyWindow();
}

// Else he presses Delete for the field, and it acts where he works.
TEST(EntryEdit, IsMarkedOnlyOnceItTakesHisKeys)
{
    CEntryEdit code;
    CWnd form, other;
    for (CWnd* const window : {&form, &other})
        window->Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    code.Create(form, {.kind = ControlKind::Symbol, .rect = {0, 0, 100, 24}});
    code.SetWindowText("2330");
    // The other window is in front, so the field in the form cannot receive keys yet when
    // GoToField is called.
    other.SetForegroundWindow();
    input::Settle();
    GoToField(code);
    // Marking has to wait until the form comes to the foreground; below, that alone brings it
    // about, without a second GoToField.
    EXPECT_FALSE(code.IsAllSelected());
    form.SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(code.IsAllSelected());
    other.DestroyWindow();
    form.DestroyWindow();
}

TEST(ComboBox, TheWheelOverAClosedOneChoosesNothing)
{
    CComboBox box;
    CEdit code;
    CWnd pane;
    pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    box.Create(pane, {.kind = ControlKind::DropDownList, .rect = {0, 0, 100, 24}});
    code.Create(pane, {.kind = ControlKind::Edit, .rect = {0, 30, 100, 54}});
    for (const char* kind : {"ROD", "IOC", "FOK"})
        box.AddString(kind);
    box.SetCurSel(0);
    pane.SetForegroundWindow();
    code.SetFocus();
    input::Settle();
    // The mouse is over the closed box while the code field has the keyboard. The wheel may
    // neither move the choice from 0 to 1 nor take the focus away.
    input::Wheel(box, {10, 12}, -1);
    EXPECT_EQ(box.GetCurSel(), 0);
    EXPECT_TRUE(code.HasFocus());
    pane.DestroyWindow();
}

TEST(ComboBox, InAListWithoutAChoiceTheFirstKeyLeadsToItsBeginningOrItsEnd)
{
    CComboBox box;
    CWnd pane;
    pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    box.Create(pane, {.kind = ControlKind::DropDownList, .rect = {0, 0, 100, 24}});
    for (const char* kind : {"ROD", "IOC", "FOK"})
        box.AddString(kind);
    pane.SetForegroundWindow();
    // With three entries and no choice, Down and Home lead to index 0 and End to index 2.
    for (const auto& [key, chosen] : {std::pair(VK_DOWN, 0), {VK_HOME, 0}, {VK_END, 2}}) {
        // Clears the choice of the round before; the keys would otherwise start from there.
        box.SetCurSel(-1);
        input::Settle();
        // The click opens the list, the key moves within it, and Return takes the entry reached.
        input::Click(box, {10, 12});
        input::PressKey(key);
        input::PressKey(VK_RETURN);
        EXPECT_EQ(box.GetCurSel(), chosen);
    }
    pane.DestroyWindow();
}

// Puts a date field above a time field in one foreground window. The test framework builds a new
// fixture for each test, so no date, time or focus carries over.
class DateTimeCtrl : public testing::Test
{
protected:
    void SetUp() override
    {
        pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
        date.Create(pane, {.kind = ControlKind::DatePicker, .rect = {0, 0, 120, 24}});
        time.Create(pane, {.kind = ControlKind::TimePicker, .rect = {0, 30, 120, 54}});
        pane.SetForegroundWindow();
        input::Settle();
    }
    void TearDown() override { pane.DestroyWindow(); }

    CDateTimeCtrl date, time;
    CWnd pane;
};

TEST_F(DateTimeCtrl, ItsCalendarIsChineseOnAnyMachineAndTurnsAMonthWithEachQuickClick)
{
    date.SetDate(20261228);
    // At x = 112 of 120 the click falls on the button at the right end, which opens the calendar.
    // Clicks further left go to the text.
    input::Click(date, {112, 12});
    EXPECT_EQ(input::ReadMonth(), "十二月");
    {
        const input::Hurry customer;
        // Four clicks in a row have to turn four months, from December back to August; none may be
        // lost for following too closely on another.
        for (const char* const month : {"十一月", "十月", "九月", "八月"}) {
            // The calendar lies outside the field, below its 24 pixels, so the point is given in
            // screen coordinates.
            input::ClickInMenu(date.ClientToScreen({12, 36}));
            EXPECT_EQ(input::ReadMonth(), month);
        }
    }
    input::SavePicture(pane, "ui-calendar");
    // Escape closes the calendar without taking anything: the date stays, although another month
    // was on show.
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(date.GetDate(), 20261228);

    input::Click(date, {112, 12});
    // Right goes one day on, from 28 to 29, and Return takes it.
    input::PressKey(VK_RIGHT);
    input::PressKey(VK_RETURN);
    EXPECT_EQ(date.GetDate(), 20261229);
    EXPECT_EQ(input::ReadMonth(), "") << "it has gone";
    // After the choice the whole date is replaced by what is typed. The text still lacks its
    // slashes because nothing has ended the entry yet.
    input::Type("20270108");
    EXPECT_EQ(date.GetWindowText(), "20270108");
}

TEST_F(DateTimeCtrl, ItsCalendarMarksTheDayThatEnterTakes)
{
    // Covers an empty field, a full date and an unfinished one; the calendar must open on a marked
    // day in all three.
    for (const CString text : {"", "2026/12/28", "2026/1"}) {
        date.SetWindowText(text);
        input::Click(date, {112, 12});
        const int marked = input::ReadMarkedDay();
        input::PressKey(VK_RETURN);
        // The date is one number, year, month and day in a row, so the remainder by 100 is the
        // day: 20261228 gives 28.
        EXPECT_EQ(date.GetDate() % 100, marked) << text;
        // Without this, no marked day and no date taken would agree as 0 and 0.
        EXPECT_NE(marked, 0) << text;
    }
}

// The toolkit reads each digit into the part at the caret: 2027/01/08 over 2026/12/28 made 2026/01/08.
TEST_F(DateTimeCtrl, WhatHeTypesOverAMarkedOneIsIt)
{
    // Marks the whole field by a click or by Ctrl+A. The pane takes the focus first, since a click
    // marks everything when it enters the field, not when the field is already being edited.
    const auto mark = [this](CDateTimeCtrl& field, bool byMouse) {
        pane.SetFocus();
        if (byMouse) return input::Click(field, {50, 12});
        field.SetFocus();
        input::PressKey('A', {.control = true});
    };
    // What is none stays as it is, for him to mend.
    const struct {
        // Holds the typed text, the date it makes, where 0 means none, and the text that remains
        // once the focus has left.
        CString typed;
        int date;
        CString left;
    } dates[] = {
        {"2027/01/08", 20270108, "2027/01/08"},
        {"20270108", 20270108, "2027/01/08"},
        {"2028-2-29", 20280229, "2028/02/29"},
        {"2027/02/29", 0, "2027/02/29"},
        {"202701", 0, "202701"},
        {"2027", 0, "2027"},
    };
    for (const bool byMouse : {false, true}) {
        for (const auto& [typed, expected, left] : dates) {
            SCOPED_TRACE(typed);
            date.SetDate(20261228);
            mark(date, byMouse);
            input::Type(typed);
            EXPECT_EQ(date.GetDate(), expected);
            // Leaving the field writes a valid date in full, so 2028-2-29 becomes 2028/02/29. As
            // 2027 is no leap year, 2027/02/29 is no date and keeps its text. The date itself must
            // be the same before and after leaving.
            pane.SetFocus();
            EXPECT_EQ(std::pair(date.GetDate(), date.GetWindowText()), std::pair(expected, left));
        }
        // Times count in minutes from midnight: 06:30 is 6 * 60 + 30 = 390, and 6:5 is 365.
        // Neither 24:00 nor a lone 6 gives a time.
        for (const auto& [typed, expected] : std::initializer_list<std::pair<CString, std::optional<int>>>{
                 {"06:30", 390}, {"0630", 390}, {"6:5", 365}, {"24:00", {}}, {"6", {}}}) {
            // Starts from 23:00, so that a part of the old time left standing would show in the
            // result.
            time.SetTime(23 * 60);
            mark(time, byMouse);
            input::Type(typed);
            EXPECT_EQ(time.GetTime(), expected) << typed;
        }
    }
}

TEST_F(DateTimeCtrl, ADateThatHeEndsByEnterIsReplacedByTheNextOne)
{
    date.SetFocus();
    for (const char* const typed : {"20261217", "20261220"}) {
        input::Type(typed);
        // Enter ends the entry while the focus stays. The click after it must mark the whole date
        // again, or the second one would be typed into the first.
        input::PressKey(VK_RETURN);
        input::Click(date, {60, 12});
    }
    EXPECT_EQ(date.GetWindowText(), "2026/12/20");
}

TEST_F(DateTimeCtrl, ArrowKeysStepThePartAtTheCaret)
{
    date.SetDate(20261231);
    time.SetTime(23 * 60 + 59);
    date.SetFocus();
    // Home and Up raise the year, giving 2027/12/31. End and Up then raise the day, which carries
    // over month and year to 2028/01/01.
    for (const int key : {VK_HOME, VK_UP, VK_END, VK_UP})
        input::PressKey(key);
    EXPECT_EQ(date.GetDate(), 20280101);
    time.SetFocus();
    // Up on the minutes takes 23:59 past midnight to 00:00, and Down on the hours goes back round
    // to 23:00. A minute that wrapped without carrying would end at 22:00.
    for (const int key : {VK_END, VK_UP, VK_HOME, VK_DOWN})
        input::PressKey(key);
    EXPECT_EQ(time.GetTime(), 23 * 60);
    input::SavePicture(pane, "ui-date-and-time");
}

// A point ends a word for the toolkit.
TEST(Edit, WhatHeTypesAfterADoubleClickOnAPriceIsThePrice)
{
    CEdit price;
    CNumEdit number;
    CComboBox box;
    CWnd pane;
    pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    price.Create(pane, {.kind = ControlKind::Edit, .rect = {0, 0, 100, 24}});
    number.Create(pane, {.kind = ControlKind::Number, .rect = {0, 30, 100, 54}});
    number.SetRule({.most = 10'000, .decimals = 2});
    box.Create(pane, {.kind = ControlKind::ComboBox, .rect = {0, 60, 100, 84}});
    pane.SetForegroundWindow();
    input::Settle();
    // Sets the text, double-clicks near its start and types 118 over what that marked. It takes a
    // CControl, so plain edit, number field and combo box share the steps.
    const auto replace = [](CControl& control, const CString& before) {
        control.SetWindowText(before);
        input::DoubleClick(control, {10, 12});
        input::Type("118");
        return control.GetWindowText();
    };
    EXPECT_EQ(replace(price, "120.5"), "118");
    // The point belongs to the price, but the space ends it: the words behind it have to survive.
    EXPECT_EQ(replace(price, "120.5 (bid)"), "118 (bid)");
    EXPECT_EQ(replace(number, "120.5"), "118");
    EXPECT_EQ(replace(box, "120.5"), "118");
    pane.DestroyWindow();
}

// 41 lots went out for 4.
TEST(Edit, AFigureStaysMarkedAtEachClickUntilHeBeginsToChangeIt)
{
    struct Pane : CWnd {
        bool isForm = false; // Enter is its own
        // Switches who gets Enter: with isForm set, IsDialogMessage sees the message first, as in
        // a dialog; otherwise it goes on to the field.
        bool PreTranslateMessage(const Msg& msg) override { return isForm && IsDialogMessage(*this, msg); }
    } pane;
    pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    CEdit volume, code, name;
    CEntryEdit price;
    CNumEdit percent;
    CComboBox box;
    // The bool says whether a click marks the whole content. It is false for the name alone, where
    // a click just places the caret.
    const std::tuple<CControl&, ControlKind, bool> fields[] = {{volume, ControlKind::Figures, true},
                                                               {price, ControlKind::Figures, true},
                                                               {percent, ControlKind::Number, true},
                                                               {box, ControlKind::ComboBox, true},
                                                               {code, ControlKind::Symbol, true},
                                                               {name, ControlKind::Edit, false}};
    for (int top = 0; const auto& [field, kind, _] : fields) {
        field.Create(pane, {.kind = kind, .rect = {0, top, 100, top + 24}});
        top += 30;
    }
    pane.SetForegroundWindow();
    input::Settle();
    for (const auto& [field, kind, isFigure] : fields) {
        SCOPED_TRACE(static_cast<int>(kind));
        const CPoint behind{60, 12}, inFront{5, 12};
        field.SetWindowText("1");
        // The second click must not undo the marking made by the first. Typing 4 over a marked 1
        // gives 4; in the name the caret is behind the 1, which gives 14.
        input::Click(field, behind);
        input::Click(field, behind);
        input::Type("4");
        EXPECT_EQ(field.GetWindowText(), isFigure ? "4" : "14");
        // The figure has been changed by now, so a click places the caret in front instead of
        // marking: 2 before 4 gives 24.
        input::Click(field, inFront);
        input::Type("2");
        EXPECT_EQ(field.GetWindowText(), isFigure ? "24" : "214");

        // Leaving the field ends the change, so the next click marks all again.
        pane.SetFocus();
        field.SetWindowText("12");
        input::Click(field, inFront);
        // End removes the marking and goes behind the last digit. Backspace then deletes just the
        // 2 of 12; with all still marked it would empty the field.
        input::PressKey(VK_END);
        input::PressKey(VK_BACK);
        EXPECT_EQ(field.GetWindowText(), "1");

        // Enter also ends a change, whether the field or the dialog handles it. A figure is
        // therefore replaced, first by 5 and then by 6, while the name grows from 1 to 15 and 156.
        for (const auto& [isForm, typed] : {std::pair(false, "5"), {true, "6"}}) {
            pane.isForm = isForm;
            const CString before = field.GetWindowText();
            input::PressKey(VK_RETURN);
            input::Click(field, behind);
            input::Type(typed);
            EXPECT_EQ(field.GetWindowText(), isFigure ? typed : before + typed);
        }
        pane.isForm = false;
    }
    // He marks a part of it, or his hand trembles.
    for (const auto& [from, to, expected] : {std::tuple(60, 11, "35"), std::tuple(5, 13, "5")}) {
        pane.SetFocus();
        price.SetWindowText("30");
        input::Click(price, {60, 12});
        // Dragging from 60 back to 11 marks just the 0 of 30, so 5 gives 35. From 5 to 13 is so
        // short that it counts as a click: the whole stays marked and 5 replaces it.
        input::Press(price, {from, 12});
        input::Move(price, {to, 12});
        input::Release(price, {to, 12});
        input::Type("5");
        EXPECT_EQ(price.GetWindowText(), expected);
    }
    pane.DestroyWindow();
}

TEST(Edit, ALetterWithAltThatNoMenuHasIsNotTyped)
{
    CEdit quantity;
    CWnd pane;
    pane.Create({.rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    quantity.Create(pane, {.kind = ControlKind::Edit, .rect = {0, 0, 100, 24}});
    pane.SetForegroundWindow();
    quantity.SetFocus();
    input::Settle();
    input::Type("5");
    // Without a menu that answers to Alt+O, the key must be dropped and not arrive in the field as
    // a letter.
    input::PressKey('O', {.alt = true});
    EXPECT_EQ(quantity.GetWindowText(), "5");
    pane.DestroyWindow();
}

// Sends by its button, which awaits the answer then.
class Form : public CWnd
{
public:
    // Ends with a click on the button, so a Form starts with sent at 1 and its button disabled,
    // waiting for Answer. The tests count from there.
    Form()
    {
        On(CommandId{kSend}, &Form::Send);
        Create({.rect = {0, 0, 200, 100}, .style = WS_POPUP | WS_VISIBLE});
        // A second button gives the dialog another control that could take the keyboard while the
        // first is disabled.
        for (CButton* const each : {&other_, &button})
            each->Create(*this,
                         {.kind = ControlKind::Button, .id = each == &button ? kSend : 2, .rect = {0, 0, 80, 20}});
        SetForegroundWindow();
        input::Settle();
        input::Click(button, {5, 5});
    }
    ~Form() override { DestroyWindow(); }
    // Stands for the arrival of the answer: the button works again, and the settling lets the
    // keyboard return to it before the test goes on.
    void Answer()
    {
        button.EnableWindow(true);
        input::Settle();
    }

    CButton button;
    int sent = 0;
    CString typed;

private:
    static constexpr int kSend = 1;
    void Send()
    {
        ++sent;
        // Disables the button inside its own command, at the moment when it has the focus.
        button.EnableWindow(false);
    }
    bool PreTranslateMessage(const Msg& msg) override
    {
        // Notes letters before IsDialogMessage can use them up. Get gives null for any other
        // message, which is then passed on unrecorded.
        if (const auto* const letter = msg.Get(WM_CHAR)) typed += std::get<CString>(*letter);
        return IsDialogMessage(*this, msg);
    }
    CButton other_;
};

TEST(Control, AButtonThatWasDisabledForAWhileHasTheKeyboardAgain)
{
    Form form;
    for (const int key : {VK_SPACE, VK_RETURN}) {
        // The key of the round before has sent and disabled the button again, so each key needs an
        // answer first. The count is read after it.
        form.Answer();
        const int sent = form.sent;
        input::PressKey(key);
        EXPECT_EQ(form.sent, sent + 1) << key;
    }
}

// He thinks that he types them elsewhere.
TEST(Control, WhatEndsLettersThatHeTypesAtAButtonDoesNotPressIt)
{
    for (const int key : {VK_SPACE, VK_RETURN}) {
        // All four letters come after the answer, two on either side of it, or all before it.
        // Letters typed while the button was disabled have to count as well.
        for (const std::size_t beforeTheAnswer : {0, 2, 4}) {
            const CString code = "2330";
            Form form;
            input::Type(code.substr(0, beforeTheAnswer));
            form.Answer();
            input::Type(code.substr(beforeTheAnswer));
            // Even a second press must not send: sent stays at the 1 from the constructor.
            for (int press = 0; press < 2; ++press)
                input::PressKey(key);
            EXPECT_EQ(std::pair(form.sent, form.typed), std::pair(1, code)) << beforeTheAnswer;
            // The mouse is a deliberate press and still works after the letters, bringing sent to
            // 2.
            input::Click(form.button, {5, 5});
            EXPECT_EQ(form.sent, 2);
        }
    }
}

TEST(Control, AFrameHasTheGroundOfTheControlsWithinIt)
{
    CWnd window;
    ASSERT_TRUE(window.Create({.rect = {0, 0, 200, 100}, .style = WS_POPUP | WS_VISIBLE}));
    CStatic frame, label;
    ASSERT_TRUE(frame.Create(window, {.kind = ControlKind::Frame, .id = 1, .rect = {0, 0, 200, 100}, .text = "商品"}));
    ASSERT_TRUE(label.Create(window, {.kind = ControlKind::Label, .id = 2, .rect = {50, 40, 150, 60}}));
    input::Settle();
    // Both points are bare ground: the first is left of the label, the second inside the label,
    // which has no text.
    EXPECT_EQ(input::PixelOf(frame, {30, 50}), input::PixelOf(label, {50, 10}));
    // At y = 99 lies the frame's bottom edge. A different colour there shows that the equality
    // above does not come from a picture of one colour.
    EXPECT_NE(input::PixelOf(frame, {30, 50}), input::PixelOf(frame, {30, 99})) << "its line";
    window.DestroyWindow();
}

TEST(Control, DrawsItsItemsItself)
{
    static constexpr std::string_view kItems[] = {"one", "two", "three"};
    CWnd window;
    ASSERT_TRUE(window.Create({.rect = {0, 0, 200, 200}, .style = WS_POPUP | WS_VISIBLE}));
    Painted<CListBox> list;
    Painted<CComboBox> box;
    Painted<CButton> button;
    // All three may share id 1, because this test looks at their pixels and handles no notices
    // from them.
    const auto create = [&window](CControl& control, ControlKind kind, const CRect& rect) {
        return control.Create(window,
                              {.kind = kind, .id = 1, .rect = rect, .style = {.ownerDrawn = true}, .items = kItems});
    };
    ASSERT_TRUE(create(list, ControlKind::ListBox, {0, 0, 100, 120}));
    ASSERT_TRUE(create(box, ControlKind::DropDownList, {0, 130, 100, 152}));
    ASSERT_TRUE(create(button, ControlKind::Button, {0, 160, 100, 184}));
    list.SetCurSel(1);
    box.SetCurSel(0);
    input::Settle();
    input::SavePicture(window, "owner-drawn");

    // With heights 20, 30 and 40, y = 10 falls in the first row, 25 and 48 near both ends of the
    // second, and 55 in the third. Only the second is chosen and blue.
    EXPECT_EQ(input::PixelOf(list, {50, 10}), kRed);
    EXPECT_EQ(input::PixelOf(list, {50, 25}), kBlue); // the second row, 30 pixels high
    EXPECT_EQ(input::PixelOf(list, {50, 48}), kBlue);
    EXPECT_EQ(input::PixelOf(list, {50, 55}), kRed);
    // x = 4 is in the strip that DrawItem leaves out, so the usual white must be there.
    EXPECT_EQ(input::PixelOf(list, {4, 90}), RGB(255, 255, 255));
    // The closed box shows its chosen entry, yet without the focus that entry is drawn as not
    // selected.
    EXPECT_EQ(input::PixelOf(box, {50, 11}), kRed);
    EXPECT_EQ(input::PixelOf(button, {50, 12}), kRed);
    // For a button, being selected means being checked. Click must not toggle it, or the last
    // pixel would be red again.
    button.SetCheck(true);
    button.Click(); // leaves it checked
    input::Settle();
    EXPECT_EQ(input::PixelOf(button, {50, 12}), kBlue);
    window.DestroyWindow();
}

TEST(Control, AnOpenListChoosesNothingOnceItsBoxHasGone)
{
    static constexpr std::string_view kItems[] = {"one", "two"};
    CWnd window;
    ASSERT_TRUE(window.Create({.rect = {0, 0, 200, 200}, .style = WS_POPUP | WS_VISIBLE}));
    window.SetForegroundWindow();
    auto box = std::make_unique<CComboBox>();
    ASSERT_TRUE(
        box->Create(window, {.kind = ControlKind::DropDownList, .id = 1, .rect = {0, 0, 100, 22}, .items = kItems}));
    input::Settle();
    input::Click(*box, {50, 11});
    ASSERT_TRUE(box->IsDropped());
    // Moves within the open list without taking an entry, so a choice is still pending when the
    // box goes.
    input::PressKey(VK_DOWN);
    box->DestroyWindow();
    // The object is freed as well as its window. Return must then find no list that would still
    // write its choice into the box; getting past this key unharmed is the whole check.
    box.reset();
    input::PressKey(VK_RETURN);
    window.DestroyWindow();
}
} // namespace
