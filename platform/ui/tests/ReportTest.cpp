/*
 * Checks a table control as its user meets it: clicks, keys, edits, sorting, groups and column
 * widths, and above all that an input acts on the record that he saw at that place. The fixture is
 * test and parent window in one: it fills the control with 100 records, and the control's
 * notifications fill lists that the tests compare. Rows follow a change of the records with
 * Populate, and input::Settle lets them be painted. Many tests hold an input::Hurry, under which
 * the user acts sooner than he can have read a change, so that presses on what has just moved must
 * count for nothing.
 */
#include "core/Thread.h"
#include "testing/Desktop.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "ui/Clipboard.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/Pointer.h"
#include "ui/ReportControl.h"
#include "ui/ReportTexts.h"
#include "ui/inside/Presses.h"

namespace
{
constexpr ControlId<CXTPReportControl> kReport{7};
enum Column { Name, Number, Tick };
using Texts = std::vector<CString>;

// Short words for the control's own messages, so that a test can compare GetRefusal() with "cut
// off" or "moved".
constexpr TextResource kTexts[] = {{framework::NotANumber.value, "no number"},
                                   {framework::TooManyDecimals.value, "too fine"},
                                   {framework::EntryCutOff.value, "cut off"},
                                   {framework::RowsChanged.value, "moved"}};
constexpr Resources kResources{.texts = kTexts};
const LinkResources linked(kResources);

// Each has a ground of its own, by which the picture tells which record is drawn where.
std::shared_ptr<CXTPReportRecord> MakeRecord(int id)
{
    auto record = std::make_shared<CXTPReportRecord>();
    record->data = id;
    // Red is the id and green is 200, which ExpectClicksToHitWhatIsDrawn reads back from the
    // screen. Ids must stay below 256 for that, as a colour part is one byte.
    record->AddItem<CXTPReportRecordItemText>(Format("R%d", id)).backgroundColor = RGB(id, 200, 255);
    // As 101 is prime, ids from 0 to 100 get different numbers in a scattered order: 1 gives 37.0,
    // 2 gives 74.0, 3 gives 10.0. Sorting by this column therefore really mixes the records.
    record->AddItem<CXTPReportRecordItemNumber>(id * 37 % 101, "%.1f");
    record->AddItem<CXTPReportRecordItem>().hasCheckbox = true;
    return record;
}

class Report : public CWnd, public testing::Test
{
protected:
    Report()
    {
        On(kReport, RN_CLICK, &Report::OnClick);
        On(kReport, RN_DBLCLK, &Report::OnDoubleClick);
        // Ticks and typed numbers share one handler, so the list changed holds both in the order
        // in which they happened.
        On(kReport, RN_CHECKED, &Report::OnChanged);
        On(kReport, RN_VALUECHANGED, &Report::OnChanged);
        On(kReport, RN_CHECKEDIT, &Report::OnCheckEdit);
        Create({.rect = {0, 0, 360, 260}, .style = WS_POPUP | WS_VISIBLE});
        report.Create(*this, kReport.value, GetClientRect());
        // The widths 120, 100 and 60 take 280 of the window's 360, and tests rely on that when
        // they press at fixed x positions or ask for room behind the last column.
        report.GetColumns().Add(Name, "名称", 120);
        report.GetColumns().Add(Number, "数量", 100).isEditable = true;
        report.GetColumns().Add(Tick, "选", 60).isEditable = true;
        report.GetColumns().Find(Number)->alignment = DT_RIGHT;
        for (int id = 0; id < 100; ++id)
            report.GetRecords().Add(MakeRecord(id));
        report.Populate();
        SetForegroundWindow();
        input::Settle();
    }
    ~Report() override { DestroyWindow(); }

    // Works with the layout of the moment. A test that keeps the point in a variable goes on
    // pressing at the same place, whatever row comes there later.
    CPoint At(int row, int column) { return report.GetCell(row, column).rect.CenterPoint(); }
    void ClickTitle(int column) { input::Click(report, report.GetColumnRect(column).CenterPoint()); }
    // Goes from the shown row to its record and from there to the record's index, since sorting
    // makes row and index differ. The row stays on the screen until Populate is called.
    void Remove(int row) { report.GetRecords().RemoveAt(report.GetRecords().IndexOf(*report.GetRowRecord(row))); }
    // Goes down the rows in steps of 7 pixels, reads from the colour which record is drawn there,
    // clicks, and expects just that id. More than 25 hits are demanded at the end, so that an
    // empty picture cannot pass.
    void ExpectClicksToHitWhatIsDrawn()
    {
        input::Settle();
        int hits = 0;
        for (int y = report.GetReportRect().top; y < report.GetReportRect().bottom; y += 7) {
            const COLORREF drawn = input::PixelOf(report, {110, y});
            if (GetGValue(drawn) != 200) continue; // a line of the grid
            clicked.clear();
            input::Click(report, {110, y});
            EXPECT_EQ(clicked, std::vector{GetRValue(drawn)}) << y;
            ++hits;
        }
        EXPECT_GT(hits, 25);
    }

    void OnClick(const ReportCell& cell)
    {
        // In virtual mode one record stands for all rows, so its id would say nothing and the row
        // is noted instead.
        if (cell.record) clicked.push_back(report.IsVirtualMode() ? cell.row : static_cast<int>(cell.record->data));
        if (onClick) onClick();
    }
    void OnDoubleClick(const ReportCell& cell) { opened.push_back(static_cast<int>(cell.record->data)); }
    void OnChanged(const ReportCell& cell)
    {
        // Gives "3=75.0" for a number, and "99=" for a tick, whose item has no text.
        changed.push_back(Format("%d=%s", cell.record->data, cell.item->GetCaption()));
        if (onChanged) onChanged();
    }
    // The returned text is the reason for a refusal, and an empty one accepts the value.
    CString OnCheckEdit(const ReportCell&, const CString& text) { return text == "13" ? "unlucky" : ""; }

    // As a page and a frame do, for their symbols and commands.
    void OnContextMenu(CPoint onScreen) override { menus.push_back(report.ScreenToClient(onScreen)); }
    bool PreTranslateMessage(const Msg& msg) override
    {
        // While no cell is being edited, plus, minus and characters that get here are counted in
        // taken and go no further. VK_DELETE is counted too but passed on. During an edit nothing
        // is counted or held back.
        const auto* const pressed = msg.Get(WM_KEYDOWN);
        const bool isSign =
            pressed && (std::get<0>(*pressed).code == VK_ADD || std::get<0>(*pressed).code == VK_SUBTRACT);
        const bool takes = !report.IsEditing() && (isSign || msg.Get(WM_CHAR));
        taken += takes;
        deletes += pressed && std::get<0>(*pressed).code == VK_DELETE && !report.IsEditing();
        return takes;
    }

    CXTPReportControl report;
    std::vector<int> clicked;
    std::vector<int> opened;
    std::vector<CPoint> menus;
    int taken = 0;   // characters that the report has left to its parents
    int deletes = 0; // by which they would remove a row
    std::function<void()> onClick;
    Texts changed;
    std::function<void()> onChanged;
};

TEST_F(Report, AClickActsOnTheRecordThatIsDrawnThere)
{
    ClickTitle(Number);
    // The values are 0 to 100 without 64, which only id 100 would have, so row 2 must show 2.0.
    // Sorted as texts, 10.0 would follow 0.0 and 1.0.
    EXPECT_EQ(report.GetCellText(2, Number), "2.0") << "numbers do not sort as texts";
    ExpectClicksToHitWhatIsDrawn();

    input::Wheel(report, {50, 100}, -5);
    // One notch of the wheel moves three rows, so five move 15.
    EXPECT_EQ(report.GetTopRow(), 15);
    ExpectClicksToHitWhatIsDrawn();

    report.SetPinnedRows(1, 2);
    ClickTitle(Number);
    input::Wheel(report, {50, 100}, -7);
    // The first record and the last ones are pinned in the order of the records and not of the
    // sorting: 99 is at the bottom although its number is 27.0.
    EXPECT_EQ(report.HitTest({50, report.GetReportRect().top}).record->data, 0);
    EXPECT_EQ(report.HitTest({50, report.GetReportRect().bottom - 1}).record->data, 99);
    ExpectClicksToHitWhatIsDrawn();
    input::SavePicture(report, "report-pinned");

    // Kept as records and not as row numbers, because the 40 new ones are sorted in among the
    // others and shift the rows.
    const CXTPReportRecord* const top = report.GetRowRecord(report.GetTopRow());
    const CXTPReportRecord* const focused = report.GetRowRecord(report.GetFocusedRow());
    for (int id = 100; id < 140; ++id)
        report.GetRecords().InsertAt(5, MakeRecord(id));
    report.Populate();
    EXPECT_EQ(report.GetRowRecord(report.GetTopRow()), top);
    EXPECT_EQ(report.GetRowRecord(report.GetSelectedRows().at(0)), focused);
    ExpectClicksToHitWhatIsDrawn();

    report.SetOptions({.stretchesRows = true});
    ExpectClicksToHitWhatIsDrawn();
}

TEST_F(Report, ARowThatMovesUnderThePressedMouseIsNotClicked)
{
    // The new record on top pushes the pressed row down by one, so the release falls on another
    // record than the press and must tick neither.
    input::Press(report, At(2, Tick));
    report.GetRecords().InsertAt(0, MakeRecord(200));
    report.Populate();
    input::Release(report, At(2, Tick));

    input::Move(report, At(4, Tick));
    // The record is gone but its row is still drawn, so the click finds nothing to act on. The
    // small move after Populate must not turn it into a click on the row that has followed.
    Remove(4);
    input::Click(report, At(4, Tick)); // still drawn
    report.Populate();
    input::Move(report, At(4, Tick) + CPoint{1, 0});
    EXPECT_EQ(changed, Texts{});
    EXPECT_EQ(clicked, std::vector<int>{});
}

TEST_F(Report, ARowThatHasComeUnderAWaitingMouseIsClickedOnlyOnceItIsSeen)
{
    // Tells the control by what the user knows a row. The records are made anew below, and only by
    // this name can it see that the third row still shows R3.
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    input::Settle();
    report.RedrawControl();
    input::Settle();
    const CPoint at = At(3, Name);
    const auto populate = [this](int newId) { // as an answer does it: all records are made anew
        report.GetRecords().RemoveAll();
        for (int id = newId; id < newId + 50; ++id)
            report.GetRecords().Add(MakeRecord(id));
        report.Populate();
    };
    {
        input::Hurry customer;
        populate(0);
        input::Settle();
        input::Click(report, at);
        EXPECT_EQ(clicked, std::vector{3}) << "nothing has moved";
        // The ids begin at 1 now, so R4 lies where R3 was. Neither the click before the paint nor
        // the double click just after it may count.
        populate(1);
        input::Click(report, at); // not even painted yet
        input::Settle();
        input::DoubleClick(report, at);
        EXPECT_EQ(clicked, std::vector{3});
        EXPECT_EQ(opened, std::vector<int>());
        customer.Wait(0.6);
        // Row 6 comes under the mouse, which is record 7 while the ids begin at 1. It counts at
        // once, as he caused this movement himself. After populate(2) the same row is record 8,
        // and the click behind this block counts again because the hurry is over.
        input::Wheel(report, at, -1); // he moves them himself
        input::Click(report, at);
        EXPECT_EQ(clicked, (std::vector{3, 7}));
        populate(2);
    }
    input::Click(report, at);
    EXPECT_EQ(clicked, (std::vector{3, 7, 8}));
    for (const bool isDrawn : {false, true}) {
        const input::Standstill program(5'000); // he clicked on the rows that lay there before
        input::Wheel(report, at, -1);
        if (isDrawn) input::Settle();
        input::Click(report, at);
    }
    EXPECT_EQ(clicked, (std::vector{3, 7, 8}));
}

TEST_F(Report, WhatComesWhileTheMouseIsOverTheRowsStandsAsideUntilItHasLeft)
{
    CXTPReportControl::Options options = report.GetOptions();
    options.keepsPlaces = true;
    const auto getIds = [this] {
        std::vector<int> ids;
        for (int row = 0; row < report.GetRowCount(); ++row)
            ids.push_back(static_cast<int>(report.GetRowRecord(row)->data));
        return ids;
    };
    for (const bool beginsWithNew : {false, true}) {
        options.beginsWithNew = beginsWithNew;
        report.SetOptions(options);
        report.GetRecords().RemoveAll();
        for (const int id : {1, 2, 3})
            report.GetRecords().Add(MakeRecord(id));
        report.Populate();
        SetCursorPos(report.ClientToScreen(At(0, Name)));
        report.GetRecords().RemoveAt(1);
        report.GetRecords().InsertAt(1, MakeRecord(4));
        report.Populate();
        // Record 4 has replaced 2, but under the mouse 2 keeps its row and 4 stands at the end, or
        // in front with beginsWithNew. Rows 1, 2 and 3 thus keep their order in both cases.
        EXPECT_EQ(getIds(), beginsWithNew ? (std::vector{4, 1, 2, 3}) : (std::vector{1, 2, 3, 4}));
        SetCursorPos({GetWindowRect().right + 1, 0});
        // Nobody calls Populate here: the control has to notice by itself that the mouse has left,
        // and then takes over the order of the records.
        EXPECT_TRUE(Await([&] { return getIds() == std::vector{1, 4, 3}; }));
    }
}

TEST_F(Report, AColumnThatWouldMoveTheCellUnderTheMouseGrowsOnceItHasLeft)
{
    // Gives the first row a longer name and returns the width that the column has right
    // afterwards. It grows at once while the mouse is outside, and keeps its width while the mouse
    // is over the column behind it, which would be pushed aside.
    const auto fit = [this](std::size_t length) {
        report.GetCell(0, Name).item->SetCaption(CString(length, '8'));
        report.FitColumns(CXTPReportControl::Fit::Later);
        return report.GetColumnRect(Name).Width();
    };
    SetCursorPos({GetWindowRect().right + 1, 0});
    const int width = fit(30);
    EXPECT_LT(width, fit(40));
    const int wider = report.GetColumnRect(Name).Width();
    SetCursorPos(report.ClientToScreen(At(0, Number)));
    EXPECT_EQ(fit(50), wider);
    report.Populate(); // holds no row
    SetCursorPos({GetWindowRect().right + 1, 0});
    EXPECT_TRUE(Await([&] { return report.GetColumnRect(Name).Width() > wider; }));
}

// He has not looked since, for as long as he needs to read, unless he presses there once more as nothing has happened.
TEST_F(Report, WhoGoesOnBehindAClickOnARowThatHasJustComeStillMeansTheOneBefore)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    const CPoint at = At(3, Number), beside = At(3, Tick), above = At(1, Tick);
    // Marks a keystroke in the list of presses, as no cell lies at negative coordinates.
    constexpr CPoint kKey{-1, -1};
    // The press at 0.6 comes too early and is refused, and that refusal takes a time of its own:
    // going on elsewhere and back at 1.5 still does not count, but at 1.7 it does, as 0.6 + 1 is
    // 1.6. The same place pressed again at 1.2 counts, unless the two are so close that they make
    // a double click.
    const struct {
        const char* what;
        std::vector<std::pair<double, CPoint>> presses; // when, as a part of the time that he needs to see a change
        std::size_t counts;
    } cases[] = {{"there again", {{0.6, at}, {1.2, at}}, 1},
                 {"a double click, whose first half may still be for the row before", {{0.8, at}, {1.1, at}}, 0},
                 {"elsewhere", {{0.6, at}, {1.2, beside}}, 0},
                 {"behind a double click", {{0.6, at}, {0.8, at}, {1.2, beside}}, 0},
                 {"and on", {{0.6, at}, {1.1, beside}, {1.5, at}}, 0},
                 {"with what he types there", {{0.6, at}, {1.1, kKey}, {1.5, beside}}, 0},
                 {"and on, though he could read it by now", {{0.6, at}, {1.1, beside}, {1.7, at}}, 1},
                 {"where nothing has moved", {{0.6, at}, {0.9, above}}, 1}};
    for (const auto& [what, presses, counts] : cases) {
        input::Settle();
        input::Hurry customer;
        // The rows from 3 on move up by one and those above stay, which is why the press at row 1
        // counts in the last case.
        Remove(3);
        report.Populate();
        input::Settle();
        for (const auto& [wait, place] : presses) {
            customer.Wait(wait);
            if (place == kKey) input::Type("8");
            else input::Click(report, place);
        }
        // The list is emptied as it is read, so that the next case starts from nothing.
        EXPECT_EQ(std::exchange(clicked, {}).size(), counts) << what;
    }
    EXPECT_EQ(taken, 0) << "a number is no code for another window";
}

// It is for the one that he saw there, and not for the one that he has marked before.
TEST_F(Report, WhatFollowsAClickOnARowThatHasJustComeThereReachesNone)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    // Each case presses on a row that has just come and then goes on by keyboard: typing a number,
    // ticking with the space bar, opening with Return.
    const struct {
        Column column;
        input::Button button;
        std::function<void()> follow;
    } cases[] = {{Number, input::Button::Left, [] { input::Type("7"), input::PressKey(VK_RETURN); }},
                 {Number, input::Button::Right, [] { input::Type("7"), input::PressKey(VK_RETURN); }},
                 {Tick, input::Button::Left, [] { input::PressKey(VK_SPACE); }},
                 {Name, input::Button::Left, [] { input::PressKey(VK_RETURN); }}};
    for (const auto& [column, button, follow] : cases) {
        report.SetFocusedRow(1);
        input::Settle();
        {
            // Ends with this block, before the keys follow. It is the refused press, and no longer
            // the hurry, that keeps them from acting.
            const input::Hurry customer;
            Remove(3);
            report.Populate();
            input::Click(report, At(3, column), button);
        }
        follow();
        // The mark is taken from row 1 as well, since the keys would otherwise act on a row that
        // he has turned away from.
        EXPECT_EQ(report.GetSelectedRows(), std::vector<int>()) << column;
        EXPECT_EQ(std::tuple(changed, clicked, opened), std::tuple(Texts(), std::vector<int>(), std::vector<int>()));
        input::PressKey(VK_DOWN);
        EXPECT_EQ(report.GetSelectedRows(), std::vector{3}) << "it begins where he has clicked";
    }
}

// It is twice as high, and so lies partly where it lay before.
TEST_F(Report, ARowWithASecondLineIsClickedOnlyOnceItIsSeenWhereItHasMoved)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    const auto write = [this](int row, const char* line) { report.GetRecords().GetAt(row)->preview = line; };
    // Only record 1 has a second line at first. With h for the height of one line, it lies from
    // about h to 3h; when record 0 grows, it moves to 2h to 4h, and when record 0 goes, to 0 to
    // 2h. Both places overlap the old one, and still the press is refused.
    const struct {
        const char* what;
        std::function<void()> happen;
        int row; // where he clicks
        std::vector<int> counts;
        // Those that count come first: he has before his eyes what the others have moved.
    } cases[] = {{"it has none any more", [&] { write(1, ""); }, 1, {1}},
                 {"it has its second line from now on", [&] { write(0, "Refused"); }, 0, {0}},
                 {"it comes down", [&] { write(0, "Refused"); }, 1, {}},
                 {"it comes up", [this] { Remove(0); }, 0, {}}};
    for (const auto& each : cases) {
        report.GetRecords().RemoveAll();
        report.Populate();
        input::Settle();
        for (int id = 0; id < 3; ++id)
            report.GetRecords().Add(MakeRecord(id));
        write(1, "Refused");
        report.Populate();
        input::Settle();
        // Begins only after the first picture has been painted, so that just the change that
        // follows is new to him.
        const input::Hurry customer;
        each.happen();
        report.Populate();
        input::Settle();
        // The point is taken after the change, so it is the middle of the row where it lies now.
        input::Click(report, At(each.row, Name));
        EXPECT_EQ(std::exchange(clicked, {}), each.counts) << each.what;
    }
}

TEST_F(Report, AColumnThatComesUnderTheMouseIsClickedOnlyOnceItIsSeen)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    const CPoint at = At(3, Name);
    input::Click(report, at);
    EXPECT_EQ(std::exchange(clicked, {}), std::vector{3});
    {
        const input::Hurry customer;
        // The columns behind it move to the left, and another one comes to lie under the point.
        // The row has stayed the same, so it is the column alone that makes the two following
        // clicks void.
        report.GetColumns().Find(Name)->isVisible = false;
        report.Populate();
        input::Click(report, at);
        input::Settle();
        input::Click(report, at);
        EXPECT_EQ(clicked, std::vector<int>());
    }
    input::Click(report, at);
    EXPECT_EQ(clicked, std::vector{3});
}

// As wide as a price that the market has just told, it moves those behind it.
TEST_F(Report, AClickCountsWhereTheSameColumnHasLainThroughout)
{
    // Its left half means another thing than its right one.
    struct Side : CXTPReportRecordItem {
        int HitTest(const ReportCell& cell) const override { return cell.point->x >= cell.rect.CenterPoint().x; }
    };
    constexpr int kSide = 3;
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    for (const auto& record : report.GetRecords().GetAll())
        record->AddItem<Side>();
    report.GetColumns().Add(kSide, "买卖", 40);
    // Number is 100 wide, then 110, then 108. Tick begins at 220, 230 and 228, and the new column
    // spans 280 to 320, 290 to 330 and 288 to 328, with its middle at 300, 310 and 308. So 222 was
    // Tick and is now Number, 295 was in the left half throughout, and 302 was in the right half
    // at first and is now in the left one.
    const struct {
        const char* what;
        int x;
        bool counts;
    } cases[] = {{"it has not moved", 20, true},
                 {"it lies elsewhere, but here too", 250, true},
                 {"its neighbour lay here", 222, false},
                 {"half of it lies where it lay", 295, true},
                 {"its other half lay here", 302, false},
                 {"nothing lay here", 324, true}};
    report.Populate();
    input::Settle();
    const input::Hurry customer;
    for (const int width : {110, 108}) {
        report.GetColumns().Find(Number)->width = width;
        report.Populate();
        input::Settle();
    }
    for (const auto& [what, x, counts] : cases) {
        input::Click(report, {x, At(3, Name).y});
        // Makes a list with one 3 if the click counts, and an empty one if not.
        EXPECT_EQ(std::exchange(clicked, {}), std::vector<int>(counts, 3)) << what;
    }
}

// The program may turn to it by itself, and be busy with that when he presses what he still sees there.
TEST_F(Report, AListThatHasComeToLightOrMovedIsClickedOnlyOnceItIsSeen)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    const CPoint at = At(3, Name);
    // First the list is shown and pressed before it is painted, then after that. In the third
    // round it is visible from the start and is only moved, by 20 each way and with its size kept.
    for (const auto& [isPainted, moves] : {std::pair(false, false), {true, false}, {true, true}}) {
        report.ShowWindow(moves);
        input::Settle();
        {
            input::Hurry customer;
            customer.AwaitSlowProgram();
            if (moves)
                report.MoveWindow({20, 20, 20 + report.GetClientRect().right, 20 + report.GetClientRect().bottom});
            report.ShowWindow(true);
            if (isPainted) input::Settle();
            input::Click(report, at);
            EXPECT_EQ(clicked, std::vector<int>{});
        }
        input::Settle();
        input::Click(report, at);
        EXPECT_EQ(std::exchange(clicked, {}), std::vector{3});
    }
}

// The machine has stopped the program between the two.
TEST_F(Report, WhatHasMovedIsClickedOnlyOnceItIsOnTheScreen)
{
    // Static, as a local class cannot use the function's ordinary variables, and the lambda put
    // into measureDelay captures nothing.
    static std::int64_t drawn;
    static int first = 0;
    struct Slow : CWnd {
        ~Slow() override { DestroyWindow(); }
        void OnPaint() override
        {
            drawn = GetTickCount();
            while (GetTickCount() < drawn + 200) { // longer than the machine may take to hand on his press
            }
        }
    } slow;
    // Raising first renames the rows without moving a record, which stands for a change that the
    // user has not caused.
    report.nameRow = [](int row) { return std::to_string(first + row); };
    slow.Create({.parent = this, .rect = {0, 250, 360, 260}, .style = WS_CHILD | WS_VISIBLE});
    report.RedrawControl();
    input::Settle();
    const CPoint at = At(3, Name);
    for (const auto& [isHisDoing, isShown] : {std::pair{true, false}, {true, true}, {false, false}, {false, true}}) {
        if (isHisDoing) input::Wheel(report, at, -1);
        else ++first;
        report.RedrawControl();
        slow.Invalidate();
        input::Settle();
        // Makes the press as old as the moment at which the slow window began to paint. So it was
        // made before the new picture was complete, though the program handles it only afterwards.
        if (!isShown) Presses::measureDelay = [](std::uint64_t) { return static_cast<int>(GetTickCount() - drawn); };
        input::Click(report, at);
        // Put back at once, because it is shared and would falsify the next round and the tests
        // that follow.
        Presses::measureDelay = &Presses::MeasureDelay;
    }
    // Each round changes what lies under the mouse, and only those with a shown picture count.
    // After two notches row 9 lies where row 3 was; the renamings leave it there, so the last
    // click gives 9 again.
    EXPECT_EQ(clicked, (std::vector{9, 9}));
}

TEST_F(Report, ADoubleClickIsAboutTheRecordOfItsFirstHalf)
{
    // Runs between the two halves of the double click and pushes another record under the mouse.
    // What is opened must still be record 3.
    onClick = [this] {
        report.GetRecords().InsertAt(0, MakeRecord(200));
        report.Populate();
    };
    input::DoubleClick(report, At(3, Name));
    EXPECT_EQ(opened, std::vector{3});

    // Removes the very record that the first half has hit, so the second half has nothing left to
    // open.
    onClick = [this] {
        Remove(6);
        report.Populate();
    };
    input::DoubleClick(report, At(6, Name));
    EXPECT_EQ(opened, std::vector{3}) << "it is gone, and nobody meant the next one";
}

TEST_F(Report, AnEditFollowsItsRecordAndEndsWithIt)
{
    input::Click(report, At(3, Number));
    input::Type("7");
    for (int id = 200; id < 220; ++id)
        report.GetRecords().InsertAt(0, MakeRecord(id));
    report.Populate();
    // The window with the focus is the editor. Twenty records have come in above, so it must lie
    // on row 23 now and go on taking characters: 7 and 5 make 75.0 for record 3.
    EXPECT_EQ(GetFocus()->GetWindowRect(), report.GetCell(23, Number).rect.Offset(report.ClientToScreen({})));
    input::Type("5");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(changed, Texts{"3=75.0"});

    report.SetTopRow(0);
    input::Click(report, At(6, Number));
    input::Type("8");
    // The edit goes with its record: no value is reported, and the focus returns to the report.
    Remove(6);
    report.Populate();
    EXPECT_FALSE(report.IsEditing());
    EXPECT_TRUE(report.HasFocus());

    // The last insertions were made at the top, so row 1 is record 218. The click on row 2 ends
    // its edit, and the notification destroys the control in the midst of that click, so no tick
    // may follow.
    onChanged = [this] { report.DestroyWindow(); };
    input::Click(report, At(1, Number));
    input::Type("9");
    input::Click(report, At(2, Tick));
    EXPECT_EQ(changed, (Texts{"3=75.0", "218=9.0"}));
}

TEST_F(Report, ARefusedEditKeepsTheOldValueSaysWhyAndSwallowsTheClick)
{
    // The column shows one decimal, so 2.55 is too fine. 13 is a proper number that only
    // OnCheckEdit refuses.
    for (const char* typed : {"abc", "1,5", "1e3", "2.55", "nan", "13"}) {
        input::Click(report, At(1, Number));
        input::Type(typed);
        EXPECT_FALSE(report.CommitEdit()) << typed;
        EXPECT_EQ(report.GetCellText(1, Number), "37.0") << typed;
    }
    input::Click(report, At(1, Number));
    input::Type("13");
    // This click ends the edit with a refusal and is used up by that, so the tick in the same row
    // does not change.
    input::Click(report, At(1, Tick));
    EXPECT_EQ(report.GetRefusal(), "unlucky");
    EXPECT_EQ(changed, Texts{});
    input::SavePicture(report, "report-refusal");
    // With 60 the columns end at 280 of 360, and with 124 at 344, where the text no longer fits
    // behind them. In both cases the rows above and below must still take a click into their
    // number.
    for (const int width : {60, 124}) { // of the last column, with room behind it and without
        report.GetColumns().Find(Tick)->width = width;
        report.Populate();
        report.Refuse(report.GetCell(1, Number), "unlucky");
        for (const int row : {0, 2}) {
            input::Click(report, report.GetCell(row, Number).rect.TopLeft() + CPoint{5, 5});
            EXPECT_TRUE(report.IsEditing()) << "the refusal lies on row " << row;
            report.CancelEdit();
        }
    }

    input::Click(report, At(1, Number));
    input::Type("13");
    {
        const input::Hurry customer;
        input::PressKey(VK_RETURN);
        // As long as he cannot have read the refusal, CommitEdit keeps returning false, and the
        // click on the same row is dropped too. Once the hurry is over it returns true, with the
        // old value in place.
        EXPECT_FALSE(report.CommitEdit());
        input::Click(report, At(1, Tick));
    }
    EXPECT_TRUE(report.CommitEdit());
    EXPECT_EQ(changed, Texts{}) << "he believes that it has what he typed";

    input::Click(report, At(1, Number));
    // A comma before three digits is accepted as a separator of thousands, while "1,5" above is
    // refused.
    input::Type("1,200.5");
    EXPECT_TRUE(report.CommitEdit());
    EXPECT_EQ(changed, Texts{"1=1200.5"});
}

// 1 would stand there in place of 12.
TEST_F(Report, ANumberOfWhichAMessageHasTakenTheRestGivesTheOldOneBack)
{
    for (const bool isAhead : {false, true}) {
        input::Click(report, At(1, Number));
        input::Type("1");
        const auto typeOn = [&] { isAhead ? input::TypeAhead(*this, "2") : input::Type("2"); };
        // The steps run while the box is open. It takes the 2, or finds it typed ahead, so the
        // edit is left with 1 out of 12 and gives 37.0 back. The second box comes when no edit is
        // open, and the lost key changes nothing.
        input::During({typeOn, [] { input::AnswerBox(DialogResult::Ok); }}, [this] { ShowMessage(this, "told"); });
        EXPECT_EQ(report.GetCellText(1, Number), "37.0");
        EXPECT_EQ(report.GetRefusal(), "cut off");
        input::During({[] { input::Type("2"), input::AnswerBox(DialogResult::Ok); }},
                      [this] { ShowMessage(this, "told"); });
        EXPECT_EQ(report.GetCellText(1, Number), "37.0") << "he had typed nothing";
    }
}

// What he types behind it is not for the row that he has left either.
TEST_F(Report, AClickWhoseRowMovesByTheEndOfAnEditIsRefusedWithAWord)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    // The end of the edit itself removes the first row. A click on row 2, where record 2 was,
    // would then hit record 3, and a click on row 4 nothing, as only four records are left.
    onChanged = [this] {
        Remove(0);
        report.Populate();
    };
    for (const int row : {2, 4}) { // another one comes there, or none
        report.GetRecords().RemoveAll();
        for (int id = 0; id < 5; ++id)
            report.GetRecords().Add(MakeRecord(id));
        report.Populate();
        input::Settle();
        input::Click(report, At(1, Number));
        input::Type("7");
        input::Click(report, At(row, Number));
        EXPECT_EQ(report.GetRefusal(), "moved") << row;
        // The keys behind the refused click must not open an edit anywhere, so 1=7.0 remains the
        // only change.
        input::Type("8");
        input::PressKey(VK_RETURN);
        EXPECT_EQ(std::exchange(changed, {}), Texts{"1=7.0"}) << row;
    }
}

TEST_F(Report, OnlyTheRowOfARefusedValueWaitsUntilThatIsRead)
{
    // By this name the control knows record 1 again when it is made anew, and so keeps its
    // refusal.
    report.nameRecord = [](const CXTPReportRecord& record) { return Format("%d", record.data); };
    const struct {
        int row; // where he presses next
        bool byKey;
        Texts counts;
        bool isMadeAnew = false;
    } cases[] = {{1, false, {}}, {1, true, {}}, {1, false, {}, true}, {3, false, {"3="}}, {3, true, {"3="}}};
    for (const auto& [row, byKey, counts, isMadeAnew] : cases) {
        input::Click(report, At(1, Number));
        input::Type("13");
        const input::Hurry customer;
        input::PressKey(VK_RETURN);
        if (isMadeAnew) {
            Remove(1);
            report.GetRecords().InsertAt(1, MakeRecord(1));
            report.Populate();
        }
        if (byKey) {
            // Starts from row 1, where the refusal is, so row 3 takes two steps down and row 1
            // none.
            for (int step = 1; step < row; ++step)
                input::PressKey(VK_DOWN);
            input::PressKey(VK_RIGHT);
            input::PressKey(VK_SPACE);
        } else {
            input::Click(report, At(row, Tick));
        }
        EXPECT_EQ(std::exchange(changed, {}), counts) << row << byKey << isMadeAnew;
    }
}

TEST_F(Report, ADoubleClickOnARefusalPressesNothingBeneath)
{
    report.Refuse(report.GetCell(1, Tick), "it has no room beside a cell, so it lies on the next row");
    const input::Hurry customer;
    input::Click(report, At(2, Tick));
    // The first press takes the refusal away and does no more. The second one comes too soon to be
    // meant for the cell that has appeared beneath, so it does not tick either.
    EXPECT_EQ(report.GetRefusal(), "");
    input::Click(report, At(2, Tick));
    EXPECT_EQ(changed, Texts{});
}

TEST_F(Report, ARefusalMovesWithItsRowAndGoesWithIt)
{
    // The upper left pixel of a cell tells whether the refusal is marked there. It has to follow
    // the record from row 1 to row 2, and to vanish when that record is removed.
    const auto getEdge = [this](int row) {
        input::Settle();
        return input::PixelOf(report, report.GetCell(row, Number).rect.TopLeft());
    };
    report.Refuse(report.GetCell(1, Number), "unlucky");
    const COLORREF refused = getEdge(1);
    ASSERT_NE(getEdge(2), refused);
    report.GetRecords().InsertAt(0, MakeRecord(9));
    report.Populate();
    EXPECT_NE(getEdge(1), refused);
    EXPECT_EQ(getEdge(2), refused);
    Remove(2);
    report.Populate();
    EXPECT_NE(getEdge(2), refused) << "said of another one";
}

TEST_F(Report, WorksByKeyboardAlone)
{
    report.SetOptions({.selectsMany = true, .canBeUnsorted = true});
    report.SetFocus();
    // End leads to row 99, Up to 98, and Right from the name to the number.
    for (const int key : {VK_END, VK_UP, VK_RIGHT})
        input::PressKey(key);
    EXPECT_FALSE(report.GetRowRect(98).IsEmpty());
    input::Type("42");
    // Tab stores 42 and goes on to the number of row 99. There Escape drops the 1, which is why
    // 27.0 is copied below.
    input::PressKey(VK_TAB);
    input::Type("1");
    input::PressKey(VK_ESCAPE);
    input::PressKey(VK_RIGHT);
    input::PressKey(VK_SPACE);
    EXPECT_EQ(changed, (Texts{"98=42.0", "99="}));
    EXPECT_TRUE(report.GetCell(99, Tick).item->isChecked);

    input::PressKey(VK_UP, {.shift = true});
    input::PressKey('C', {.control = true});
    EXPECT_EQ(GetClipboardText(), "R98\t42.0\t\nR99\t27.0\t");

    input::PressKey(VK_LEFT);
    input::PressKey(VK_RIGHT, {.control = true});
    EXPECT_EQ(report.GetColumnRect(Number).Width(), 108);
    // The key goes through three states: ascending with 0 and 1 at the top, descending with 100
    // and 99, and then unsorted, where row 1 is record 1 with its 37.0.
    for (const char* second : {"1.0", "99.0", "37.0"}) {
        input::PressKey(VK_UP, {.control = true});
        EXPECT_EQ(report.GetCellText(1, Number), second);
    }
}

TEST_F(Report, ItsParentsMenuOpensByTheMouseAndByItsKeyAlsoWithoutARow)
{
    const CPoint at = At(2, Number);
    input::Click(report, at, input::Button::Right);
    input::PressKey(VK_APPS);
    report.GetRecords().RemoveAll();
    report.Populate();
    input::Click(report, at, input::Button::Right);
    input::PressKey(VK_APPS);
    // Mouse and key take turns, first with rows and then without. The mouse gives its own point,
    // and the key some point inside the report.
    ASSERT_EQ(menus.size(), 4);
    EXPECT_EQ(std::pair(menus[0], menus[2]), std::pair(at, at));
    EXPECT_TRUE(report.GetReportRect().Contains(menus[1]) && report.GetReportRect().Contains(menus[3]));
}

TEST_F(Report, NoKeyActsOnARowThatIsNotSeenToBeTheOne)
{
    input::Click(report, At(1, Name));
    // Scrolls the marked row out of sight. The first space only brings it back, and the second one
    // acts on it.
    report.SetTopRow(50);
    input::PressKey(VK_SPACE);
    EXPECT_EQ(clicked, std::vector{1});
    input::PressKey(VK_SPACE); // it has come into sight
    EXPECT_EQ(clicked, (std::vector{1, 1}));

    // With the mark not drawn he cannot tell which row is meant, so the key does nothing.
    report.GetPaintManager().showsSelection = false;
    input::PressKey(VK_SPACE);
    EXPECT_EQ(clicked, (std::vector{1, 1}));
}

TEST_F(Report, WhoComesBackToAFigureInARowRemovesNoneBeforeHeTurnsToIt)
{
    CWnd other;
    other.Create({.rect = {400, 0, 600, 200}, .style = WS_POPUP | WS_VISIBLE});
    SetForegroundWindow();
    input::Settle();
    const auto switchTo = [](CWnd& window) {
        input::PressKey(VK_CONTROL); // as he presses Alt
        input::SwitchTo(window);
        input::Settle();
    };
    // Presses Delete and returns how often it has reached the parent outside of an edit, where it
    // would remove a row. The count starts anew each time.
    const auto countDeletes = [this] { return input::PressKey(VK_DELETE), std::exchange(deletes, 0); };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"Alt+Tab", [&] { switchTo(other), switchTo(*this); }},
        {"a message", [this] {
             input::During({[] { input::PressKey(VK_RETURN); }}, [this] { ShowMessage(this, "Refused", MB_OK); });
         }}};
    const std::function<void()> turns[] = {[] { input::PressKey(VK_DOWN); },
                                           [this] { input::Click(report, At(3, Name)); },
                                           [] { input::Type("4"), input::PressKey(VK_RETURN); }};
    for (const auto& [way, comeBack] : ways)
        for (const std::function<void()>& turn : turns) {
            SCOPED_TRACE(Format("%s, %d", way, static_cast<int>(&turn - turns)));
            input::Click(report, At(2, Number));
            input::Type("45");
            ASSERT_TRUE(report.IsEditing());
            comeBack();
            ASSERT_TRUE(report.HasFocus());
            // He left while typing 45 and may believe that Delete still erases a digit, but the
            // edit is closed. It must not reach the parent, not even the second time, before he
            // turns to a row by an arrow, a click or a new number.
            EXPECT_EQ(countDeletes(), 0);
            EXPECT_EQ(countDeletes(), 0);
            turn();
            EXPECT_EQ(countDeletes(), 1);
            comeBack();
            EXPECT_EQ(countDeletes(), 1) << "he has typed none since";
        }
    other.DestroyWindow();
}

TEST_F(Report, ChoicesDropDown)
{
    CXTPReportColumn& names = *report.GetColumns().Find(Name);
    names.isEditable = true;
    // A cannot be chosen, so one step down leads to B.
    names.editOptions.choices = {{"A", 1, false}, {"B", 2}};
    const auto chooseFirst = [] { input::PressKey(VK_DOWN), input::PressKey(VK_RETURN); };
    input::During({chooseFirst}, [&] { input::Click(report, At(1, Name)); });
    // The row is removed while its list is open, so what he chooses there has no record to go to
    // and is not reported.
    input::During({[&] { Remove(2), report.Populate(), chooseFirst(); }}, [&] { input::Click(report, At(2, Name)); });
    EXPECT_EQ(changed, Texts{"1=B"});
}

TEST_F(Report, ArrowsGoOnFromWhereTheMarkedRowHasGone)
{
    report.SetFocus();
    report.SetFocusedRow(4);
    Remove(4);
    report.Populate();
    input::PressKey(VK_DOWN);
    // Row 4 itself is next and not row 5, since the record that followed the removed one has moved
    // up there.
    EXPECT_EQ(report.GetFocusedRow(), 4);

    report.SetVirtualMode(MakeRecord(0), 10);
    report.SetFocusedRow(6);
    report.SetFocusedRow(-1); // its owner knows that it has gone
    input::PressKey(VK_DOWN);
    EXPECT_EQ(report.GetFocusedRow(), 6);
}

TEST_F(Report, VirtualModeAsksOnlyForWhatIsSeen)
{
    struct Asked : CXTPReportRecord {
        // Notes which rows the control asks about, and paints the row number into the red part of
        // the ground. That is why the rows in sight have to stay below 256.
        void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override
        {
            rows.insert(cell.row);
            metrics.background = RGB(cell.row, 200, 255);
        }
        std::set<int> rows;
    };
    const auto record = std::make_shared<Asked>();
    record->AddItem<CXTPReportRecordItemText>();
    report.SetVirtualMode(record, 10'000);
    report.SetTopRow(200);
    input::Settle();
    EXPECT_EQ(*record->rows.begin(), 200);
    // One more than a page, as the last row may be visible only in part.
    EXPECT_LE(std::ssize(record->rows), report.GetPageRowCount() + 1);
    ExpectClicksToHitWhatIsDrawn();

    clicked.clear();
    input::Press(report, At(201, Name));
    // The number of rows changes between press and release, so the same row may stand for
    // something else, and the click is dropped.
    report.SetVirtualMode(record, 10'001);
    input::Release(report, At(201, Name));
    EXPECT_EQ(clicked, std::vector<int>{});
    report.SetVirtualMode(record, 3);
    EXPECT_EQ(report.GetTopRow(), 0);
}

TEST_F(Report, AmongThousandsOfSortedRowsOnlyThoseInSightHaveAllTheirItems)
{
    struct Late : CXTPReportRecord {
        Late(int id, char sortedBy, int& count) : key(sortedBy), made(count) { data = id; }
        // Called for an item when it is needed. A false says that there is none, which holds for
        // the number of records with the key '-'. Digits become numbers and letters become texts,
        // so that the sorting meets both kinds.
        bool MakeItem(CXTPReportRecord& record, int index) override
        {
            if (index > Number || (index == Number && key == '-')) return false;
            ++made;
            if (index == Number && key <= '9') record.AddItem<CXTPReportRecordItemNumber>(key - '0');
            else record.AddItem<CXTPReportRecordItemText>(CString(1, key));
            return true;
        }
        const char key;
        int& made;
    };
    constexpr int kRows = 7'000;
    constexpr std::string_view kKeys = "2b-1a2b";
    // Ascending puts texts before numbers, and descending turns that round, but records without
    // the item come last both times.
    for (const auto& [order, sorted] : {std::pair(1, "ab12-"), std::pair(-1, "21ba-")}) {
        int made = 0;
        report.GetRecords().RemoveAll();
        for (int id = 0; id < kRows; ++id)
            report.GetRecords().Add(std::make_shared<Late>(id, kKeys[id % kKeys.size()], made));
        report.SetSortOrder(Number, order);
        input::Settle();
        // Sorting needs one item of a record, which makes 7'000. Beyond that only the rows in
        // sight may have items made, at most two for each.
        EXPECT_LE(made, kRows + 2 * (report.GetPageRowCount() + 1));
        CString keys;
        for (int row = 0, before = 0; row < kRows; ++row) {
            const auto& record = dynamic_cast<Late&>(*report.GetRowRecord(row));
            const int id = static_cast<int>(record.data);
            // Takes up a key only where it differs from the one before, so thousands of rows
            // shrink to five characters. Within a run of equal keys the ids have to rise, in
            // descending order too.
            if (!keys.ends_with(record.key)) keys += record.key;
            else EXPECT_GT(id, before) << "equal ones keep their order";
            before = id;
        }
        EXPECT_EQ(keys, sorted);
    }
}

TEST_F(Report, BranchesAndGroupsOpenAndClose)
{
    report.GetRecords().GetAt(0)->GetChilds().Add(MakeRecord(200));
    report.GetRecords().GetAt(1)->preview = "第二行";
    report.GetColumns().Find(Number)->groupCaption = report.GetColumns().Find(Tick)->groupCaption = "委托";
    report.GetColumns().Find(Number)->footer = "4,950";
    report.SetOptions({.showsFooter = true});
    report.Populate();
    input::Click(report, {6, At(0, Name).y});
    EXPECT_EQ(report.GetCellText(1, Name), "R200");
    input::Type("-");
    report.SetFocusedRow(0);
    input::Type("-");
    EXPECT_EQ(report.GetCellText(1, Name), "R1");
    input::Type("+");

    report.SetGroupColumn(Number);
    input::SavePicture(report, "report-groups");
    // The 100 records have different numbers, so there are 100 groups, and with the open branch
    // 100 + 100 + 1 rows.
    EXPECT_EQ(report.GetRowCount(), 201);
    input::Click(report, {6, report.GetRowRect(0).CenterPoint().y});
    // The first group, of number 0, holds record 0 and its open branch, so closing it hides two
    // rows.
    EXPECT_EQ(report.GetRowCount(), 199);
}

TEST_F(Report, AKeyLeadsOnlyToTheRowThatHeSawBesideHis)
{
    report.nameRow = [this](int row) { return report.GetRowRecord(row)->GetItem(Name)->GetCaption(); };
    // Record 3 is marked each time. If the neighbour in the direction of the key has gone, the
    // first press marks nothing, as he meant the one that he saw, and the second leads to the one
    // behind it. Changes elsewhere do not matter, even if they move the rows.
    const struct {
        const char* what;
        int removed;
        int key;
        int reached; // -1: none, but the same key goes on to
        int next;
    } cases[] = {{"the next one has gone", 4, VK_DOWN, -1, 5},
                 {"the one above has gone", 2, VK_UP, -1, 1},
                 {"another one has gone, and all have moved", 0, VK_DOWN, 4, 5},
                 {"nobody is above", 5, VK_UP, 2, 1}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        report.GetRecords().RemoveAll();
        for (int id = 0; id < 100; ++id)
            report.GetRecords().Add(MakeRecord(id));
        report.Populate();
        for (const int steps : {-1, 1}) { // he knows what he scrolls to
            input::Wheel(report, {50, 100}, steps);
            input::Settle();
        }
        input::Click(report, At(3, Name));
        const input::Hurry customer;
        Remove(each.removed);
        report.Populate();
        input::Settle();
        for (const int expected : {each.reached, each.next}) {
            input::PressKey(each.key);
            const CXTPReportRecord* const marked = report.GetRowRecord(report.GetFocusedRow());
            // Written as -1 when no record is marked, which matches the table above.
            EXPECT_EQ(marked ? static_cast<int>(marked->data) : -1, expected);
        }
    }
}

TEST_F(Report, ColumnsFitTheirTextsAndKeepTheWidthThatTheUserGave)
{
    const int edge = report.GetColumnRect(Name).right;
    input::Press(report, {edge, 10});
    input::Move(report, {edge + 30, 10});
    input::Release(report, {edge + 30, 10});
    // The drag began and ended on the titles, but it must not count as a click that sorts.
    EXPECT_EQ(report.GetSortOrder(), 0);

    report.FitColumns(CXTPReportControl::Fit::Stretch);
    EXPECT_EQ(report.GetColumnRect(Name).Width(), 150);
    EXPECT_EQ(report.GetColumnRect(Tick).right, report.GetReportRect().right);

    CXTPReportColumn& number = *report.GetColumns().Find(Number);
    report.SetOptions({.showsFooter = true});
    number.footer = "123,456,789";
    report.FitColumns(CXTPReportControl::Fit::Tight);
    const int widthOfSum = number.width;
    // The footer's text moves into the caption, so the column has to come out as wide as it was
    // for the footer.
    number.caption = std::exchange(number.footer, {});
    report.FitColumns(CXTPReportControl::Fit::Tight);
    EXPECT_EQ(widthOfSum, number.width) << "both are drawn alike";
    number.caption = "1";
    // Wider does not shrink the column though "1" needs less room; only Tight below does.
    report.FitColumns(CXTPReportControl::Fit::Wider);
    EXPECT_EQ(widthOfSum, number.width);
    report.FitColumns(CXTPReportControl::Fit::Tight);
    EXPECT_LT(number.width, widthOfSum);

    report.GetCell(50, Number).item->SetCaption(CString(60, '8'));
    // The 60 digits need more than the window has. With 60 given for the column the table still
    // ends at the right edge; with 300 it is just that wide, and with the 150 of the first column
    // it reaches beyond the 360 of the window.
    report.FitColumns(CXTPReportControl::Fit::Tight, {{Number, 60}});
    EXPECT_EQ(report.GetColumnRect(Tick).right, report.GetReportRect().right);
    report.FitColumns(CXTPReportControl::Fit::Tight, {{Number, 300}});
    EXPECT_EQ(report.GetColumnRect(Number).Width(), 300);
    input::Click(report, At(0, Name));
    // Two steps lead to the last column, which has to be scrolled into view until its right edge
    // meets that of the report.
    input::PressKey(VK_RIGHT);
    input::PressKey(VK_RIGHT);
    EXPECT_EQ(report.GetColumnRect(Tick).right, report.GetReportRect().right);
}
} // namespace
