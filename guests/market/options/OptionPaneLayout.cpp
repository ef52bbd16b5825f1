// Where the parts of an option chain stand.
#include "market/options/OptionPaneWnd.h"

#include "draw/ColorSet.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Options.h"

namespace
{
// Places the parts of the pane from the top down and keeps the rectangles in places_, which the
// painting of strikes and the scroll buttons share. Layout takes the strip off the top, lets
// LayoutQuotes cut its band off the bottom, takes the header and gives the rest to LayoutGrids.
// Each step shrinks the same area, so their order decides who gives way in a low pane. ShowRows
// then brings scroll bar, subscriptions and drawing in line with the rows in view.
constexpr int kMargin = 1;
constexpr int kSeparator = 4; // its height
constexpr int kArrowWidth = 16;

// The measure for strip, header and quotes alike: a font 14 high gives boxes of 20, a strip of 24
// and a header of 22.
int GetBoxHeight(const CModeFontSet& fonts) { return fonts.GetFont(FontKind::Text).GetHeight() + 6; }

// An empty rectangle hides the window, so callers pass CRect() for a part that has no place in the
// current view.
void Show(CWnd& window, const CRect& rect)
{
    window.MoveWindow(rect);
    window.ShowWindow(!rect.IsEmpty());
}
} // namespace

void COptionPaneWnd::OnSize(CSize)
{
    if (!IsReady()) return;
    Layout();
}

// By which rows are counted and placed.
COptionGridWnd& COptionPaneWnd::GetLeadingGrid() const
{
    // The T form and the calls view go by the call grid, the puts view by the put grid.
    const View view = GetOptionModeData().GetView();
    return view == View::Spreads ? *spreadGrid_ : GetGrid(view != View::Puts);
}

// --- From the top down

void COptionPaneWnd::Layout()
{
    // Without any area the former places stay as they are.
    if (GetClientRect().IsEmpty()) return;
    // LayoutQuotes may return without setting the separator, which must then be empty and not the
    // one of the last layout.
    places_ = {};
    CRect area = GetClientRect().Inflate(-kMargin, -kMargin);
    const int boxHeight = GetBoxHeight(fonts_);
    const CRect strip{area.left, area.top, area.right, std::min(area.top + boxHeight + 4, area.bottom)};
    strip_->LayoutStrip(strip, table_->IsPreMarketSimulation());
    area.top = strip.bottom;
    // Takes its band off the bottom of area, so it has to run before the header and the grids
    // share what is left.
    LayoutQuotes(area);
    places_.header = {area.left, area.top, area.right, std::min(area.top + boxHeight + 2, area.bottom)};
    area.top = places_.header.bottom;

    // Whether the rows need a scroll bar shows only once the grids have their height.
    LayoutGrids(area);
    // The page is the number of rows the leading grid can show, hence the first LayoutGrids above.
    view_.SetSize(table_->GetLineCount(), GetLeadingGrid().GetVisibleRowCount());
    const bool scrolls = view_.Overflows() && !GetColors().IsMainFrameStyle2();
    if (scrolls) {
        // The bar takes width only, so top and bottom of the grids stay as in the first pass. The
        // header gives up the same strip because the boxes and buttons are placed by it.
        area.right = std::max(area.right - CQuoteScrollWnd::kWidth, area.left);
        places_.header.right = area.right;
        LayoutGrids(area);
    }
    Show(*scroll_,
         scrolls ? CRect{area.right, places_.header.top, area.right + CQuoteScrollWnd::kWidth, area.bottom} : CRect());
    PlaceScrollButtons();
    if (!isSeen_) isCentred_ = false; // the page may get its bars only now
    // Needs the overflow that SetSize has just settled. Its result does not matter here, as
    // ShowRows follows in either case.
    CentreOnAtTheMoney();
    ShowRows();
}

// Below the separator, which stays where the customer has put it as long as both parts have room. Until he does, the
// quotes get what they need, but hardly more than half.
void COptionPaneWnd::LayoutQuotes(CRect& area)
{
    // Without a contract window no quotes are shown: the grids keep the whole area and the
    // separator stays empty.
    if (!contract_) return;
    const COptionModeData& settings = GetOptionModeData();
    const int least = 6 * GetBoxHeight(fonts_);
    constexpr int kQuoteLines = 16; // with the five best prices
    // A greater top means lower quotes, so they get the lesser of 16 lines and 53 percent of the
    // height. With a font 14 high and an area from 24 to 624, that is the greater of 384 and 306,
    // so 384.
    const int usual = std::max(area.bottom - kQuoteLines * (fonts_.GetFont(FontKind::Text).GetHeight() + 1),
                               area.top + area.Height() * 47 / 100);
    const int wanted = settings.separator.IsEmpty() ? usual : settings.separator.top;
    // The quotes keep at least half of least, the grids all of it, and the grids win where both
    // cannot be had. With least 120 and an area from 24 to 174, a wanted top of 94 becomes 144.
    // Only the place is limited, not the setting, so the customer's separator returns once there
    // is room again.
    const int top = std::max(std::min(wanted, area.bottom - least / 2), std::min(area.top + least, area.bottom));
    places_.separator = {area.left, top, area.right, std::min(top + kSeparator, area.bottom)};
    const CRect band{area.left, places_.separator.bottom, area.right, area.bottom};
    area.bottom = top;

    // The T form has calls, contract and puts side by side. A band 900 wide gives 0 to 300, 302 to
    // 598 and 600 to 900; with one side only, the quote gets two thirds and the contract the rest.
    const bool hasBoth = settings.GetView() == View::TForm;
    const int third = band.Width() / 3;
    if (callQuote_) Show(*callQuote_, {band.left, band.top, band.left + (hasBoth ? third : 2 * third), band.bottom});
    if (putQuote_)
        Show(*putQuote_,
             {hasBoth ? band.right - third : band.left,
              band.top,
              hasBoth ? band.right : band.left + 2 * third,
              band.bottom});
    Show(*contract_,
         {band.left + (hasBoth ? third : 2 * third) + 2,
          band.top,
          hasBoth ? band.right - third - 2 : band.right,
          band.bottom});
}

// Both grids end at the strikes: columns that leave room are not torn away from them.
void COptionPaneWnd::LayoutGrids(CRect area)
{
    const COptionModeData& settings = GetOptionModeData();
    const View view = settings.GetView();
    const bool isSpread = view == View::Spreads;
    // Narrow columns leave the rest of their room empty, at the left if isAtRight and otherwise at
    // the right. A grid without room or columns is hidden.
    const auto place = [](COptionGridWnd& grid, const CRect& room, bool isAtRight) {
        const int width = std::min(grid.GetColumnsWidth(), room.Width());
        const int left = isAtRight ? room.right - width : room.left;
        Show(grid, room.IsEmpty() || width == 0 ? CRect() : CRect{left, room.top, left + width, room.bottom});
    };
    const int width = isSpread ? 0 : std::min(MeasureGroupBox(), area.Width());
    // Sides that the view does not set stay empty, and place hides their grids.
    places_.calls = places_.puts = places_.strikes = {};
    switch (view) {
    case View::TForm: {
        // With 1000 pixels and strikes of 100, each side gets 450. If the grids have columns of
        // their own and do not lie on their side, the calls get 300 and the puts the other 600.
        const int side = (area.Width() - width) / (settings.ShowsOwnColumns() && !settings.IsOnItsSide() ? 3 : 2);
        // Without own columns an odd pixel goes to the strikes, so that both sides stay equally
        // wide; otherwise it falls to the puts.
        const int extra = settings.ShowsOwnColumns() ? 0 : area.Width() - width - 2 * side;
        places_.strikes = {area.left + side, area.top, area.left + side + width + extra, area.bottom};
        places_.calls = {area.left, area.top, places_.strikes.left, area.bottom};
        places_.puts = {places_.strikes.right, area.top, area.right, area.bottom};
        break;
    }
    case View::Calls:
    case View::Puts:
        places_.strikes = {area.left, area.top, area.left + width, area.bottom};
        (view == View::Calls ? places_.calls
                             : places_.puts) = {places_.strikes.right, area.top, area.right, area.bottom};
        break;
    case View::Spreads: break;
    }
    // Only in the T form do the strikes stand to the right of the calls; elsewhere a grid starts
    // at the left of its room.
    place(*callGrid_, places_.calls, view == View::TForm);
    place(*putGrid_, places_.puts, false);
    place(*spreadGrid_, isSpread ? area : CRect(), false);

    const CRect& header = places_.header;
    // The grid reckons from its own left edge, the pane from the client area, hence the offset.
    // Only left and right of this rectangle are used.
    const CRect group = isSpread
                            ? spreadGrid_->GetGroupRect(spread::BoughtStrike, spread::SoldStrike).Offset({area.left, 0})
                            : places_.strikes;
    Show(groupBox_, group.IsEmpty() ? CRect() : CRect{group.left, header.top + 1, group.right, header.bottom - 1});
    // A single side has its box above its own columns, moved right by 18 pixels to leave the left
    // arrow free. The T form and the spreads have none.
    const CRect side = view == View::Calls ? places_.calls : view == View::Puts ? places_.puts : CRect();
    const int sideWidth = std::min(MeasureGroupBox(), side.Width());
    Show(sideBox_,
         side.IsEmpty() ? CRect()
                        : CRect{side.left + kArrowWidth + 2,
                                header.top + 1,
                                side.left + kArrowWidth + 2 + sideWidth,
                                header.bottom - 1});
}

// At both ends of a side's title, where it has columns out of view. Without columns of its own both sides go together.
void COptionPaneWnd::PlaceScrollButtons()
{
    constexpr int kGrounds = 3;
    const CRect& header = places_.header;
    const bool isSpread = GetOptionModeData().GetView() == View::Spreads;
    for (int place = 0; place < std::ssize(scrollButtons_); ++place) {
        // Places 0 and 1 shift calls and puts to the right, 2 and 3 to the left. Spreads have one
        // grid under the whole header and use the even places only.
        const bool isCall = place % 2 == 0, isRight = place < 2;
        const CRect room = isSpread ? (isCall ? header : CRect()) : isCall ? places_.calls : places_.puts;
        const COptionGridWnd& grid = isSpread ? *spreadGrid_ : GetGrid(isCall);
        const bool isNeeded = !room.IsEmpty() && grid.GetColumnsWidth() > room.Width();
        const int left = isRight ? room.right - kArrowWidth : room.left;
        CKYIconButton& button = scrollButtons_[place];
        // The pictures lie in pairs, left before right, one pair for each ground: a right arrow on
        // kind 4 takes picture 3.
        button.SetBitmap(bitmap::ColumnArrows, (isRight ? 1 : 0) + 2 * (GetColors().GetKind() % kGrounds));
        button.SetToolTip(isRight ? text::ShiftRight : text::ShiftLeft);
        Show(button, isNeeded ? CRect{left, header.top + 1, left + kArrowWidth, header.bottom - 1} : CRect());
    }
}

// After the view or the rows have moved.
void COptionPaneWnd::ShowRows()
{
    COptionModeData& settings = GetOptionModeData();
    // RememberGroup reads this back: the group's name, a comma and the chosen row. Without a
    // group, activeItem may still name an earlier one, so nothing is written.
    if (group_ >= 0 && !settings.IsOnItsSide())
        settings.scrollPosInfo = Format("%s,%d", settings.activeItem, view_.GetChosen());
    CQuoteScrollWnd::State state{.isCycling = settings.cycleMode};
    // Rows that all fit leave the rows of the state at their defaults. 40 rows give a last
    // position of 39, as positions count from 0.
    if (view_.Overflows())
        state.rows = {.most = view_.GetCount() - 1, .page = view_.GetPage(), .position = view_.GetTop()};
    scroll_->Show(state);
    SubscribeVisibleRows();
    FollowTheMoney();
    for (CWnd* const grid : {static_cast<CWnd*>(callGrid_.get()),
                             static_cast<CWnd*>(putGrid_.get()),
                             static_cast<CWnd*>(spreadGrid_.get())})
        grid->Invalidate();
    Invalidate();
}

CRect COptionPaneWnd::GetStrikeRect(int line) const
{
    // The grid counts from its own top, which is also the top of the strikes, so adding that top
    // gives pane coordinates. Rows without a rectangle, and the spreads view, give an empty one.
    const CRect row = GetLeadingGrid().GetRowRect(line);
    if (row.IsEmpty() || places_.strikes.IsEmpty()) return {};
    return {
        places_.strikes.left, places_.strikes.top + row.top, places_.strikes.right, places_.strikes.top + row.bottom};
}

// --- Quotes of the chosen series

void COptionPaneWnd::CreateQuoteWindows()
{
    const COptionModeData& settings = GetOptionModeData();
    const View view = settings.GetView();
    const bool isShown = settings.showQuote && view != View::Spreads;
    // Makes a window exist exactly when it is wanted and leaves it alone if nothing changes. One
    // that cannot be created is dropped again, so the pointers may be null even while quotes are
    // shown, and users have to check them.
    const auto follow = [&](auto& window, bool isWanted) {
        using Window = typename std::remove_reference_t<decltype(window)>::element_type;
        if (isWanted == static_cast<bool>(window)) return;
        if (window) window->DestroyWindow();
        window = isWanted ? std::make_unique<Window>() : nullptr;
        if (!window || !window->Create(*this, Window::kId)) return window.reset();
        window->OnInitialUpdate();
    };
    follow(callQuote_, isShown && view != View::Puts);
    follow(putQuote_, isShown && view != View::Calls);
    if (isShown != static_cast<bool>(contract_)) {
        if (contract_) contract_->DestroyWindow();
        contract_ = isShown ? std::make_unique<COptCallPutContractWnd>() : nullptr;
        if (contract_ && !contract_->Create(*this)) contract_.reset();
    }
    // The contract window outlives a change between the T form and a single side, so it is told
    // the view each time.
    if (contract_) contract_->SetLayoutMode(view);
    // Windows made just now have not been given the pane's fonts yet.
    ApplyFonts();
}

const CTickPaneWnd* COptionPaneWnd::GetQuoteWnd(bool isCall) const
{
    return isCall ? static_cast<const CTickPaneWnd*>(callQuote_.get()) : putQuote_.get();
}
