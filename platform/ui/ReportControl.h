// A list of records in columns, which sorts, scrolls, ticks and edits in place.
//
//     report_.Create(*this, kReport.value);
//     report_.GetColumns().Add(0, text::Symbol, 80);
//     report_.GetRecords().Add(record);
//     report_.Populate();
//     On(kReport, RN_DBLCLK, &Me::OpenOrder);
//
// Rows are numbers, in the order in which they are shown; Populate numbers them anew.
//
// Keys: arrows, Home, End and the page keys move. Space clicks the cell, F2 or typing edits it, F4 drops its choices;
// plus and minus open and close a branch. The menu key asks the parents for their menu, as a right click does. With
// Control, Space sorts by the column and Left and Right change its width.
#pragma once

#include "ui/CutOff.h"
#include "ui/ReportPaintManager.h"
#include "ui/ScrollBar.h"
#include "ui/Timer.h"

#include <set>

// To the parent, never for what the program did itself. A click is told after the cell's own notice.
using ReportNotice = Message<void(const ReportCell& cell)>;
inline constexpr ReportNotice RN_CLICK{static_cast<unsigned>(-2)};
inline constexpr ReportNotice RN_DBLCLK{static_cast<unsigned>(-3)}; // also Enter
inline constexpr ReportNotice RN_SELCHANGED{static_cast<unsigned>(-52)};
inline constexpr ReportNotice RN_CHECKED{static_cast<unsigned>(-53)};
inline constexpr ReportNotice RN_HYPERLINK{static_cast<unsigned>(-54)};
inline constexpr ReportNotice RN_SORTORDERCHANGED{static_cast<unsigned>(-56)}; // in virtual mode the parent sorts
inline constexpr ReportNotice RN_VALUECHANGED{static_cast<unsigned>(-57)};
inline constexpr Message<bool(const ReportCell& cell, Key key)> RN_KEYDOWN{static_cast<unsigned>(-15)}; // true: taken
// Before a typed text is taken. An answer refuses it, and tells the user why.
inline constexpr Message<CString(const ReportCell& cell, const CString& text)> RN_CHECKEDIT{static_cast<unsigned>(-58)};
inline constexpr Message<void()> RN_SCROLLED{0x401};

class CXTPReportControl : public CWnd, public ICutOff
{
public:
    CXTPReportControl();
    ~CXTPReportControl() override;

    // Everything else may be called before it has its window.
    bool Create(CWnd& parent, int id, const CRect& rect = {});

    // --- What it shows.
    CXTPReportColumns& GetColumns() { return columns_; }
    const CXTPReportColumns& GetColumns() const { return columns_; }
    CXTPReportRecords& GetRecords() { return records_; }
    const CXTPReportRecords& GetRecords() const { return records_; }
    // Makes the rows of the records as they are now. Scrolling, selection and an open edit stay with their records.
    void Populate();
    void RedrawControl() { Invalidate(false); }
    void RedrawRow(int row) { InvalidateRect(GetRowRect(row), false); }

    // One record is asked for every cell that is drawn, and nothing is kept. Null ends that.
    void SetVirtualMode(std::shared_ptr<CXTPReportRecord> record, int rowCount);
    bool IsVirtualMode() const { return virtualRecord_ != nullptr; }

    // What a record is about, the same when it has been made anew: that one takes its former one's place, with focus
    // and selection. Empty: nobody can tell.
    std::function<CString(const CXTPReportRecord& record)> nameRecord;
    // The same where rows stand for something else than their records. By these names the report knows that another row
    // has come under the mouse, and that a press there does not mean it. Without them nothing is known to move.
    std::function<CString(int row)> nameRow;

    // --- Its order.
    void SetSortOrder(int itemIndex, int order); // 1 ascending, -1 descending, 0 as the records are
    int GetSortItemIndex() const { return sortOrder_ ? sortItem_ : -1; }
    int GetSortOrder() const { return sortOrder_; }
    void SetGroupColumn(int itemIndex);      // rows with one caption there stand under it; -1: none
    void SetPinnedRows(int first, int last); // so many at both ends neither scroll nor sort

    // --- Its look.
    CXTPReportPaintManager& GetPaintManager() const { return *painter_; }
    void SetPaintManager(std::shared_ptr<CXTPReportPaintManager> painter);
    struct Options {
        bool showsHeader = true;
        bool showsFooter = false;
        bool showsScrollBars = true;
        bool stretchesRows = false; // no row is cut off, and none leaves room below it
        bool selectsMany = false;   // with Control and Shift
        bool canBeUnsorted = false; // a third click on a title brings the records' own order back
        // He works in the rows: each stays where it is until he sorts again (no groups). While the mouse is over them,
        // what comes stands at the end, and what has gone keeps its room.
        bool keepsPlaces = false;
        bool beginsWithNew = false; // what comes then stands at the top: he looks there for what he has just sent
    };
    const Options& GetOptions() const { return options_; }
    void SetOptions(const Options& options);

    // Makes each column as wide as its texts. If that is too much, these give way in turn, each down to its least
    // width; room that is left is shared when the columns shall stretch. "Wider" makes none narrower: where texts come
    // and go, no column moves to and fro under the mouse. "Later" waits with it until the mouse is not over the list:
    // where he works in the rows, no button moves away from under his hand.
    struct Yielding {
        int itemIndex = -1;
        int leastWidth = 10;
    };
    enum class Fit { Tight, Stretch, Wider, Later };
    void FitColumns(Fit fit, const std::vector<Yielding>& yielding = {});

    // --- Rows and cells.
    int GetRowCount() const;
    CXTPReportRecord* GetRowRecord(int row) const;     // null for the row of a group
    int FindRow(const CXTPReportRecord& record) const; // -1: it has none
    ReportCell GetCell(int row, int itemIndex);
    ReportCell HitTest(CPoint at);
    CString GetCellText(int row, int itemIndex); // as it is drawn
    CRect GetRowRect(int row) const;             // empty while it is out of sight
    CRect GetHeaderRect() const;
    CRect GetReportRect() const;
    CRect GetColumnRect(int itemIndex) const; // of its title

    int GetFocusedRow() const;   // -1: none, or what stood there has gone
    void SetFocusedRow(int row); // selects it alone, and scrolls to it
    std::vector<int> GetSelectedRows() const { return {selected_.begin(), selected_.end()}; }
    int GetTopRow() const { return topRow_; } // the first of those that scroll
    void SetTopRow(int row);
    void EnsureVisible(int row);
    int GetPageRowCount() const; // those that scroll and are seen whole

    // --- Editing.
    void EditItem(const ReportCell& cell);
    void ShowChoices(const ReportCell& cell);
    bool IsEditing() const { return edited_.has_value(); }
    // Whoever acts on the values calls this first. False: what was typed last is refused, and the user is being told.
    bool CommitEdit();
    // And whoever acts on what is ticked: he may believe to have changed that by a click which did not count.
    bool CommitTicks();
    void CancelEdit();
    bool EnterText(const ReportCell& cell, const CString& text); // as if the user had typed it there
    void Refuse(const ReportCell& cell, const CString& reason);  // says it beside the cell for some seconds
    const CString& GetRefusal() const { return refusal_; }

    void Notify(const ReportNotice& notice, const ReportCell& cell);

    bool IsTabStop() const override { return true; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    // Whether the row at this height has lain there when he pressed, and so much longer; also where there is none.
    bool HasRowBeenSeen(CPoint at, int longer = 0) const;
    // And the same part of it: a column that gets wider moves those behind it, but most of each lies where it lay.
    bool HasCellBeenSeen(CPoint at);
    const std::optional<CPoint>& GetMouse() const { return hover_; } // none: it is elsewhere
    void ForgetRows();                                               // what comes into sight now is new, however alike

    virtual int GetRowHeight(int row) const;
    virtual void OnBeforeDraw(const ReportCell&) {} // also before its text is asked, and before it is clicked
    virtual void OnSorted(const ReportCell& title) { Notify(RN_SORTORDERCHANGED, title); }
    virtual bool ShowsHand(const ReportCell& cell) { return cell.item->ShowsHand(cell); }
    virtual void OnCellClick(const ReportCell& cell) { cell.item->OnClick(cell); }
    virtual void OnDraw(CDC& dc);

    bool OnCreate() override;
    void OnDestroy() override { CancelEdit(); }
    void OnSize(CSize) override { RecalcLayout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSetFocus() override { leftEdit_.reset(), Invalidate(); }
    void OnKillFocus() override { Invalidate(); }
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHover({}); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnRButtonDown(Keys keys, CPoint at) override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;
    bool OnSetCursor(CPoint at) override;
    void OnCaptureLost() override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;
    void OnKeyDown(Key key) override;
    void OnChar(const CString& text) override;

private:
    using RecordPtr = CXTPReportRecords::Ptr;
    using ColumnPtr = CXTPReportColumns::Ptr;
    struct Row {
        RecordPtr record; // none: it names a group
        int level = 0;
        CString group;
    };
    struct Line { // a row that is in sight
        int row;
        int top;
        int bottom;
        int cutAt; // where what is pinned below begins
    };
    struct Place { // a column that is shown
        ColumnPtr column;
        int left;
        int right;
        bool operator==(const Place&) const = default;
    };
    struct NamedRow {
        int top;
        int bottom;
        CString name;
        bool operator==(const NamedRow&) const = default;
    };
    struct Picture { // what has lain where
        std::vector<Place> places;
        std::vector<NamedRow> rows;
        std::int64_t until = 0;
        bool endedByHim = false; // he has scrolled

        const CString* FindName(int y) const; // null: no row lay there
        bool IsOver(int longer) const;        // so long before he pressed that he had seen what came after it
    };

    // ReportRows.cpp
    void Arrange(bool holds);
    void FollowFormer(std::vector<Row>& before);
    void MakeRows(const std::vector<Row>& held);
    std::vector<RecordPtr> Hold(const std::vector<RecordPtr>& sorted, const std::vector<Row>& held) const;
    void KeepPlaces(const std::vector<Row>& before);
    void AwaitRelease();
    void Release();
    std::vector<RecordPtr> Sort(std::vector<RecordPtr> records, int itemIndex, int order) const;
    void AddRows(const std::vector<RecordPtr>& records, int level);
    void AddGroups(const std::vector<RecordPtr>& records);
    std::optional<bool> IsExpanded(int row) const; // none: it has no branch
    void Expand(int row, bool expand);
    void SortBy(const ReportCell& title);

    // ReportLayout.cpp
    void RecalcLayout();
    void PlaceLines();
    void PlaceColumns();
    int FindPlace(int itemIndex) const; // -1: it is not shown
    CString GetRowName(int row) const;
    void NotePicture();
    bool HasNeighbourBeenSeen(int row); // beside the marked row, wherever both lie by now
    int GetEndOfScrolling() const;
    int SumHeights(int first, int end) const;
    int GetTopRowFor(int lastRow, int height) const;
    int GetScrollingHeight() const;
    int GetHeaderHeight() const;
    int GetPreviewHeight(int row) const;
    int GetLineAt(CPoint at) const; // its row; -1: there is none
    ReportCell MakeCell(int row, const Place& place, const CRect& rowRect);
    CRect GetBranchRect(int row) const;
    int MeasureColumn(const Place& place);
    void ScrollTo(int topRow, int left);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position + pinnedFirst_, left_); }
    void OnHScroll(ScrollCode code, int position);

    // ReportDrawing.cpp
    ReportMetrics GetMetrics(const ReportCell& cell);
    void SetBarColors();
    void DrawHeader(CDC& dc) const;
    void DrawFooter(CDC& dc) const;
    void DrawRow(CDC& dc, const Line& line, const CRect& clip);
    CRect GetRefusalRect() const; // empty without one
    void DrawRefusal(CDC& dc);

    // ReportInput.cpp
    void Select(int row, Keys keys);
    void SelectClicked(int row, Keys keys, bool isSeen);
    void FocusColumn(int step);
    ReportCell GetFocusedCell();
    void MoveFocus(Key key);
    bool ActOnColumn(Key key);
    bool ActOnCell(const ReportCell& cell, Key key);
    void Click(const ReportCell& cell);
    void SetHover(std::optional<CPoint> at);
    ColumnPtr FindSizer(CPoint at) const;
    void SetColumnWidth(CXTPReportColumn& column, int width);
    void CopySelection();

    // ReportEditing.cpp
    bool OnEditKey(Key key);
    void OnEditLeft();
    void OnCutOff() override;
    void PlaceEdit();
    void EditNext(int step);
    void ClearRefusal();
    bool HasReadRefusal(const ReportCell& cell) const;
    bool CanChoose(int index) const { return index < std::ssize(choices_) && choices_[index].isEnabled; }
    bool IsChosen(int index) const { return index == chosen_; }

    static constexpr CommandRange kChoices{10000, 19999};
    static constexpr ControlId<CScrollBar> kVertical{1};
    static constexpr ControlId<CScrollBar> kHorizontal{2};
    static constexpr ControlId<CEdit> kEdit{3};

    CXTPReportColumns columns_;
    CXTPReportRecords records_;
    RecordPtr virtualRecord_;
    int virtualCount_ = 0;
    std::shared_ptr<CXTPReportPaintManager> painter_;
    Options options_;

    std::vector<Row> rows_;
    bool hasBranches_ = false;
    CTimer release_{this, &CXTPReportControl::Release}; // runs while rows or columns are held
    std::optional<std::vector<Yielding>> heldFit_;      // of the columns
    int sortItem_ = -1;
    int sortOrder_ = 0;
    int groupItem_ = -1;
    std::set<CString> closedGroups_;
    int pinnedFirst_ = 0;
    int pinnedLast_ = 0;

    CRect inner_; // within border and scroll bars
    std::vector<Line> lines_;
    Picture picture_;
    std::vector<Picture> former_;
    bool hasScrolled_ = false; // since the picture was noted
    std::vector<Place> places_;
    int topRow_ = 0;
    int left_ = 0; // pixels that are scrolled out
    CScrollBar vertical_;
    CScrollBar horizontal_{CScrollBar::Direction::Horizontal};

    int focusedRow_ = -1;
    int lastFocused_ = 0; // without one, arrows go on from there: where its record was, or where he has clicked
    int focusedItem_ = -1;
    std::int64_t missedAt_ = 0; // his last click on a row that had only just come there
    int anchorRow_ = -1;        // of a selection with Shift
    std::set<int> selected_;
    std::optional<CPoint> hover_;
    std::optional<ReportCell> pressed_;
    RecordPtr clicked_; // by the first half of a double click
    ColumnPtr sized_;
    int sizedFrom_ = 0; // its left edge, as the mouse holds its right one

    CEdit edit_;
    std::optional<ReportCell> edited_;
    struct LeftEdit {
        ReportCell cell;
        CString before; // what stood there until then
    };
    std::optional<LeftEdit> leftEdit_; // as the keyboard went elsewhere, and has not come back since
    std::vector<ReportChoice> choices_;
    int chosen_ = -1;
    CString refusal_;
    ReportCell refused_; // it got its old value back
    std::int64_t refusedAt_ = 0;
    CTimer refusalEnd_{this, &CXTPReportControl::ClearRefusal};
};
