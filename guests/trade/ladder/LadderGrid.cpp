/*
 * Draws a ladder of prices and turns what the mouse does there into messages to the parent. Each
 * drawing leaves a record of which price stood in which rectangle, and hit tests read that record,
 * not the live rows. A press has to pass Counts, TakePress then keeps it, and the release hands it
 * to Tell; a double click goes to Tell at once. Marks live in the row items and are found again by
 * price when rows move. EndCalm tells the parent when the rows may move again.
 */
#include "trade/ladder/LadderGrid.h"

#include "RvProxy/Fields.h"
#include "trade/ladder/LadderRecords.h"
#include "trade/ladder/QTModeData.h"
#include "ui/DC.h"
#include "ui/Seen.h"

namespace
{
constexpr int kFlash = 500; // milliseconds
constexpr int kDoubleClick = 500;
constexpr int kSums = 1;
constexpr int kPinnedAtTop = 2, kPinnedAtEnd = 3;
} // namespace

CLadderGrid::CLadderGrid(const LadderLayout& layout, const CLadderRows& rows, const CLadderTrader& trader)
    : layout_(layout), rows_(rows), trader_(trader)
{
    for (int index = 0; index < std::ssize(layout_.columns); ++index) {
        const LadderColumn& column = layout_.columns[index];
        // A column has the same index here as in the layout, so the column of a Place serves for
        // both.
        CXTPReportColumn& added = GetColumns().Add(index, column.title, column.width);
        added.alignment = DT_CENTER;
        added.isSortable = added.isSizable = false;
    }
    nameRow = [this](int row) { return std::to_string(rows_.GetPrice(row)); };
    GetPaintManager().showsSelection = false;
    SetOptions({.showsScrollBars = true, .stretchesRows = true});
    PinEnds(false);
}

void CLadderGrid::CreateRows()
{
    // New records carry no marks. So marked_ is dropped below, and presses still under way are
    // marked again, in the rows where their prices now stand.
    GetRecords().RemoveAll();
    for (int row = 0; row < rows_.GetCount(); ++row) {
        if (&layout_ == &kLadder5) GetRecords().Add(std::make_shared<CQuickTradeRec5>());
        else GetRecords().Add(std::make_shared<CQuickTradeRec3>(layout_));
    }
    marked_.clear();
    Arrange();
    for (const Flash& flash : flashing_)
        ShowPressed(flash.cell, true);
}

void CLadderGrid::Forget()
{
    // With nothing drawn, FindPlace returns row -1 and price 0, which the left button's handlers
    // turn away.
    drawn_.clear();
    flashing_.clear();
    ForgetRows();
    pressed_.reset();
    aimed_ = {};
    approach_.Stop();
    isPointedAt_ = false;
}

void CLadderGrid::PinEnds(bool pin)
{
    pinned_ = pin ? kPinnedAtTop : 0;
    SetPinnedRows(pinned_, pin ? kPinnedAtEnd : kSums);
}

void CLadderGrid::ShowColumns(IQuickTradeHost& host)
{
    bool hasChanged = false;
    for (int index = 0; index < std::ssize(layout_.columns); ++index) {
        CXTPReportColumn& column = *GetColumns().Find(index);
        const bool isShown = layout_.IsShown(layout_.columns[index], host);
        // The exchange stores the new state and gives back the old one. With |= it runs for every
        // column, where || would stop at the first change.
        hasChanged |= std::exchange(column.isVisible, isShown) != isShown;
    }
    if (hasChanged) Arrange();
}

// The bar beside the rows takes room from the columns.
void CLadderGrid::Arrange()
{
    // The first pass settles whether the bar is there, and with it the width that StretchColumns
    // shares out; the second lays out the rows with the new widths.
    Populate();
    StretchColumns();
    Populate();
}

int CLadderGrid::GetUsualWidth(const CXTPReportColumn& column) const
{
    const LadderColumn& place = layout_.columns[column.itemIndex];
    const bool hasButtons = GetColumns().Find(layout_.Find(LadderCell::Cancel, Lm_BS::Buy))->isVisible;
    return hasButtons ? place.width : std::max(place.width, place.alone);
}

int CLadderGrid::GetBestWidth(int textHeight) const
{
    constexpr int kUsualText = 15, kBarAndFrame = 28;
    int width = 0;
    for (const auto& column : GetColumns().GetVisible())
        width += GetUsualWidth(*column);
    // The widths are meant for text 15 high and grow with it: a sum of 300 at height 20 gives 300
    // * 20 / 15 + 28 = 428.
    return width * textHeight / kUsualText + kBarAndFrame;
}

// What is left over goes to the price.
void CLadderGrid::StretchColumns()
{
    const auto columns = GetColumns().GetVisible();
    const int width = GetReportRect().Width(), count = static_cast<int>(columns.size());
    if (width <= 0 || count == 0) return;
    int usual = 0;
    for (const auto& column : columns)
        usual += GetUsualWidth(*column);
    int left = width;
    // The division rounds down, so something can be left over: three columns of usual width 30 in
    // a width of 100 get 33 each, and the price column ends with 34.
    for (const auto& column : columns)
        left -= column->width = GetUsualWidth(*column) * width / usual;
    GetColumns().Find(layout_.Find(LadderCell::Price, Lm_BS::None))->width += left;
}

void CLadderGrid::OnSize(CSize size)
{
    CRevUvezudAzev::OnSize(size);
    StretchColumns();
    CRevUvezudAzev::OnSize(size);
}

std::vector<int> CLadderGrid::GetVisibleRows() const
{
    std::vector<int> rows;
    const int count = GetRowCount(), top = GetTopRow();
    const auto add = [&](int first, int end) {
        for (int row = std::max(first, 0); row < std::min(end, count); ++row)
            if (!GetRowRect(row).IsEmpty()) rows.push_back(row);
    };
    // The pinned top rows, the scrolled page with one row more, then the last rows; the maxima
    // keep a row from coming twice where these meet. With 50 rows, 2 pinned, top row 10 and a page
    // of 20 they are 0 to 1, 10 to 30 and 47 to 49.
    add(0, pinned_);
    add(std::max(top, pinned_), top + GetPageRowCount() + 1);
    add(std::max(top + GetPageRowCount() + 1, count - kPinnedAtEnd), count);
    return rows;
}

// --- What the customer sees

void CLadderGrid::OnDraw(CDC& dc)
{
    CRevUvezudAzev::OnDraw(dc);
    const std::vector<DrawnRow> before = std::exchange(drawn_, {});
    for (const int row : GetVisibleRows())
        drawn_.push_back({GetRowRect(row), row, rows_.GetPrice(row)});
    // Hover redraws rows, so it is left to the timer and does not run inside the drawing.
    if (drawn_ != before && hovered_.row >= 0) renewal_.StartOnce(0);
}

CLadderGrid::Place CLadderGrid::FindPlace(CPoint at) const
{
    const auto line = std::ranges::find_if(drawn_, [at](const DrawnRow& row) { return row.rect.Contains(at); });
    if (line == drawn_.end()) return {};
    for (const auto& column : GetColumns().GetVisible()) {
        const CRect title = GetColumnRect(column->itemIndex);
        if (at.x >= title.left && at.x < title.right) return {column->itemIndex, line->row, line->price};
    }
    return {};
}

CQTReportItemText* CLadderGrid::GetText(int row, int column) const
{
    const CXTPReportRecord* const record = GetRowRecord(row);
    return record ? record->GetItem<CQTReportItemText>(column) : nullptr;
}

// Where its price stands now.
int CLadderGrid::FindRow(const Place& place) const
{
    return rows_.GetPrice(place.row) == place.price ? place.row : rows_.FindRow(place.price);
}

bool CLadderGrid::IsButtonThere(const Place& place) const
{
    const CXTPReportRecord* const record = GetRowRecord(FindRow(place));
    const auto* const button = record ? record->GetItem<CQTReportItemButton>(place.column) : nullptr;
    return button && button->IsShown();
}

std::vector<CLadderGrid::Place> CLadderGrid::GetMarked(const Place& place) const
{
    std::vector<Place> cells;
    for (const int price : trader_.GetOrderPrices(place.column, place.price))
        cells.push_back({place.column, price == place.price ? place.row : rows_.FindRow(price), price});
    return cells;
}

void CLadderGrid::Hover(const Place& place)
{
    // Off the rows it goes on even if the place is the same: RenewHover has emptied hovered_
    // before, and the old marks must still be taken away.
    if (std::exchange(hovered_, place) == place && place.row >= 0) return;
    for (const Place& cell : std::exchange(marked_, GetMarked(place))) {
        if (CQTReportItemText* const text = GetText(cell.row, cell.column)) text->isHovered = false;
        RedrawRow(cell.row);
    }
    for (const Place& cell : marked_) {
        if (CQTReportItemText* const text = GetText(cell.row, cell.column)) text->isHovered = true;
        RedrawRow(cell.row);
    }
}

void CLadderGrid::RenewHover()
{
    if (std::exchange(hovered_, {}).row >= 0) Hover(FindPlace(mouse_));
    if (HasJustMoved()) approach_.StartOnce(kFromAimToClick);
}

// Another price lies under the mouse. He must have a moment to see that and to get out.
bool CLadderGrid::HasJustMoved() const { return isPointedAt_ && !HasRowBeenSeen(mouse_, kFromAimToClick); }

void CLadderGrid::OnKillFocus()
{
    Hover({});
    GetParent()->Invalidate();
}

void CLadderGrid::ShowPressed(const Place& cell, bool isPressed)
{
    const int row = FindRow(cell);
    if (CQTReportItemText* const text = GetText(row, cell.column)) text->isPressed = isPressed;
    RedrawRow(row);
}

// What is on its way stays marked: else he would believe that his click was lost, and order once more.
void CLadderGrid::EndFlash()
{
    for (const Flash& flash : flashing_)
        if (flash.IsOver()) ShowPressed(flash.cell, false);
    std::erase_if(flashing_, &Flash::IsOver);
    // Two presses can mark the same cell. Taking the mark away for the one that is over would hide
    // the other, so those that remain are marked again.
    for (const Flash& flash : flashing_)
        ShowPressed(flash.cell, true);
    if (!flashing_.empty()) flash_.StartOnce(kFlash);
}

void CLadderGrid::KeepMarked(const CEvent& answered)
{
    // The numbers match while Tell is inside its NotifyParent, so this has an effect when called
    // from the parent's handling of the gesture.
    for (Flash& flash : flashing_)
        if (flash.press == press_) flash.answered = answered;
}

void CLadderGrid::EndCalm()
{
    // Both calm_ and approach_ end here. While a button is down nothing is sent; its release
    // starts calm_ again, which leads back here.
    if (HasJustMoved()) approach_.StartOnce(kFromAimToClick);
    else if (!HasCapture()) NotifyParent(LGN_FREE());
}

// --- What he does

void CLadderGrid::Press(const Place& place)
{
    if (GetText(place.row, place.column)) NotifyParent(LGN_POINTED(place.price));
}

void CLadderGrid::Tell(const Place& place, LadderGesture gesture)
{
    // The parent may destroy this window while it handles the gesture, so members are not touched
    // afterwards until this has been checked.
    const WndPtr<CLadderGrid> self(this);
    // Another gesture can come in while the parent handles this one. Each has its own number, and
    // the outer one is put back, so that KeepMarked finds the right marks.
    const int press = ++presses_, outer = std::exchange(press_, press);
    if (gesture != LadderGesture::Button && trader_.IsUsed(gesture)) {
        const bool isLeft = gesture == LadderGesture::Click || gesture == LadderGesture::DoubleClick;
        for (const Place& cell : isLeft ? GetMarked(place) : std::vector{place})
            flashing_.push_back({cell, press});
        EndFlash();
    }
    NotifyParent(LGN_GESTURE(place.column, place.price, gesture));
    if (!self || !GetSafeHwnd()) return;
    press_ = outer;
    for (Flash& flash : flashing_)
        if (flash.press == press) flash.press = 0;
}

void CLadderGrid::OnMouseMove(Keys keys, CPoint at)
{
    CRevUvezudAzev::OnMouseMove(keys, at);
    mouse_ = at;
    const Place place = FindPlace(at);
    const bool isUsable = trader_.IsClickable(place.column, place.price) || IsButtonThere(place);
    // This compares with hovered_ and so must come before Hover replaces it. Moving about within
    // one cell does not start the wait anew.
    if (place != hovered_ && isUsable) approach_.StartOnce(kFromAimToClick);
    isPointedAt_ = isUsable;
    Hover(place);
}

void CLadderGrid::OnMouseLeave()
{
    CRevUvezudAzev::OnMouseLeave();
    isPointedAt_ = false;
    Hover({});
}

// The rows follow the last price, and the wheel steps the price that is being typed.
bool CLadderGrid::OnMouseWheel(Keys keys, int steps, CPoint at)
{
    return pinned_ == 0 && CRevUvezudAzev::OnMouseWheel(keys, steps, at);
}

// A window hears of the click that activates it just before, within this time, or later when the machine is busy; then
// the timer waits as well.
void CLadderGrid::OnWindowActivated()
{
    constexpr int kOneClick = 100; // milliseconds
    aimed_ = {};                   // nor is this click half of a double click
    activation_.StartOnce(kOneClick);
    // A mouse that rests where the window has come to light is told only once it moves.
    if (const CPoint mouse = GetCursorPos(); WindowFromPoint(mouse) == this) OnMouseMove({}, ScreenToClient(mouse));
}

// Who trades by the keyboard clicks into the window to give it the keys, and not to order. A button does what it says.
bool CLadderGrid::OnlyActivates(CPoint at)
{
    // The timer covers a window that was activated just before the click, the comparison one that
    // is not yet the active window.
    return !IsButtonThere(FindPlace(at)) && trader_.HasHotKeys() &&
           (activation_.IsRunning() || GetActiveWindow() != GetTopLevel());
}

bool CLadderGrid::WouldCount(CPoint at) { return !OnlyActivates(at) && HasCellBeenSeen(at); }

// Whether the click, and what follows it, means the price that has been drawn there.
bool CLadderGrid::Counts(CPoint at, bool isMeantToAct)
{
    if (WouldCount(at)) return true;
    // A press that is refused must not serve as the first half of a double click.
    aimed_ = {};
    if (OnlyActivates(at)) return false;
    if (isMeantToAct) trader_.RefuseEarly();
    return IgnorePress();
}

// Where one click is enough, those that follow it there without a pause order or cancel nothing more. Where it takes
// two, the next two are an order of their own.
bool CLadderGrid::GoesOn(const Place& place, LadderGesture click)
{
    // The complement keeps the two buttons apart: with 11 columns, row 3 and column 4 give 37 for
    // the left button and -38 for the right.
    const int cell = place.row * static_cast<int>(std::ssize(layout_.columns)) + place.column;
    return run_.IsSecond(click == LadderGesture::RightClick ? ~cell : cell) && trader_.IsUsed(LadderGesture::Click);
}

void CLadderGrid::TakePress(const Place& place, LadderGesture gesture)
{
    SetCapture();
    calm_.StartOnce(kDoubleClick);
    pressed_ = aimed_ = place;
    gesture_ = gesture;
    // Without a gesture the release tells nothing, yet the capture and calm_ still hold the rows.
    // GoesOn is asked first so that run_ gets the presses of buttons too.
    if (GoesOn(place, gesture) && gesture != LadderGesture::Button) gesture_.reset();
}

void CLadderGrid::OnLButtonDown(Keys, CPoint at)
{
    const Place place = FindPlace(at);
    SetFocus();
    if (place.row < 0 || place.price <= 0) return;
    if (!Counts(at, layout_.columns[place.column].cell != LadderCell::Price)) return;
    TakePress(place, IsButtonThere(place) ? LadderGesture::Button : LadderGesture::Click);
    Press(place);
}

// What was pressed is what he meant; letting go beside it takes it back.
void CLadderGrid::OnLButtonUp(Keys, CPoint at)
{
    // Copied before ReleaseCapture, which brings OnCaptureLost, and that empties pressed_.
    const std::optional<Place> pressed = pressed_;
    const std::optional<LadderGesture> gesture = std::exchange(gesture_, std::nullopt);
    ReleaseCapture();
    calm_.StartOnce(kDoubleClick);
    // A Place includes the drawn price, so if another price has been drawn there since the press,
    // nothing is told.
    if (pressed && gesture && FindPlace(at) == *pressed) Tell(*pressed, *gesture);
}

void CLadderGrid::OnLButtonDblClk(Keys keys, CPoint at)
{
    const Place place = FindPlace(at);
    // Windows sends this message in place of the second press, so a button that is clicked fast
    // has to be pressed from here.
    if (IsButtonThere(place)) return OnLButtonDown(keys, at);
    if (GoesOn(place, LadderGesture::Click)) return;
    if (place.row < 0 || place.price <= 0 || place != aimed_) { // both clicks mean one price
        run_.Forget();
        if (place.price > 0 && trader_.IsUsed(LadderGesture::DoubleClick)) trader_.RefuseEarly();
        return void(IgnorePress());
    }
    Press(place);
    // Told on the press. The release of the first click has emptied gesture_, so the release after
    // this one adds nothing.
    Tell(place, LadderGesture::DoubleClick);
}

void CLadderGrid::OnRButtonDown(Keys, CPoint at)
{
    SetFocus();
    const bool cancels = trader_.IsUsed(LadderGesture::RightClick) || trader_.IsUsed(LadderGesture::RightDoubleClick);
    if (Counts(at, cancels)) TakePress(FindPlace(at), LadderGesture::RightClick);
}

// The release completes whatever gesture_ holds, so the same steps serve for the right button.
void CLadderGrid::OnRButtonUp(Keys keys, CPoint at) { OnLButtonUp(keys, at); }

void CLadderGrid::OnRButtonDblClk(Keys, CPoint at)
{
    const Place place = FindPlace(at);
    if (place.row < 0 || place.price <= 0) return;
    if (place != aimed_) {
        if (trader_.IsUsed(LadderGesture::RightDoubleClick)) trader_.RefuseEarly();
    } else if (!GoesOn(place, LadderGesture::RightClick)) Tell(place, LadderGesture::RightDoubleClick);
}
