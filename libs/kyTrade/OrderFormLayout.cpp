// Which fields an order form has, where they stand, and how it looks.
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFormControls.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Reports.h"
#include "ui/DC.h"
#include "ui/Edits.h"
#include "ui/Font.h"
#include "ui/Popup.h"

using namespace orderform;
using Words = CTradeFormatUtil;

namespace
{
// These are pixels. Lines of controls follow each other every kLine + kLineGap = 26, those of text
// every 17.
constexpr int kMargin = 6;
constexpr int kLine = 22;
constexpr int kLineGap = 4;
constexpr int kTextLine = 17;
constexpr int kCellGap = 10;
constexpr int kPartGap = 2;
constexpr int kColumnCaption = 44;
// OnCreate also takes a button of up to kStepper + 4 wide for one that the tab key passes by, so a
// change here can alter the tab order.
constexpr int kStepper = 22;
} // namespace

// Deal type and shape alone decide the list, hidden controls included. OnCreate makes a window for
// just the controls named here, and Arrange places them from the same list, so a control left out
// gets neither. The order of the cells is both the order of creation and that of the layout.
std::vector<CMiniTradeBase::Cell> CMiniTradeBase::ListCells() const
{
    Controls& c = *controls_;
    const auto box = [](CComboBox& control, Control id, int width) {
        return Cell::Part{&control, id, ControlKind::DropDownList, width};
    };
    const auto figures = [](CEdit& control, Control id, int width) {
        return Cell::Part{&control, id, ControlKind::Figures, width};
    };
    const auto button = [](CButton& control, Control id, int width, CString words) {
        return Cell::Part{&control, id, ControlKind::Button, width, std::move(words)};
    };
    const bool isContract = DealKindToMarketGroup(deal_) == AccountKind::Futures;
    const bool isWhole = shape_ != Shape::Ladder;
    const bool hasLegSides = deal_ == Lm_DEAL::OptionM;
    const int symbolWidth = isContract ? 100 : 72;

    std::vector<Cell> cells;
    // A cell that is not wanted is dropped silently. Whoever then adds to cells.back() must repeat
    // a condition under which the cell was surely added, or the part lands in the cell before it.
    const auto add = [&cells](bool isWanted, CString caption, std::vector<Cell::Part> parts) {
        if (isWanted) cells.push_back({std::move(caption), std::move(parts)});
    };
    const auto addLeg = [&](TextId caption,
                            CEdit& symbol,
                            Control id,
                            CButton& search,
                            Control searchID,
                            CComboBox& side,
                            Control sideID) {
        add(true,
            caption,
            {{&symbol, id, ControlKind::Symbol, symbolWidth}, button(search, searchID, kStepper + 4, "...")});
        if (hasLegSides) cells.back().parts.push_back(box(side, sideID, 62));
    };
    add(true, text::ConfirmAccount, {box(c.account, Account, 214)});
    if (shape_ == Shape::Bar && deal_ == Lm_DEAL::Stock)
        cells.back().parts.push_back(button(c.allocate, Allocate, 44, text::FormAllocate));
    // A ladder shows the book of whole lots, and trades in that alone.
    const bool hasKinds = deal_ == Lm_DEAL::OddLot || (deal_ == Lm_DEAL::Stock && isWhole);
    add(hasKinds, text::ListSession, {box(c.tradeType, TradeType, 92)});
    // With two legs each has its own edit, search button and, for OptionM, side box. Otherwise
    // symbol2 and its companions stay without a window.
    if (HasTwoLegs(GetUsualTradeType(deal_))) {
        addLeg(hasLegSides ? text::FormFirstLeg : text::FormNearLeg,
               c.symbol,
               Symbol,
               c.search,
               Search,
               c.legSide,
               LegSide);
        addLeg(hasLegSides ? text::FormSecondLeg : text::FormFarLeg,
               c.symbol2,
               Symbol2,
               c.search2,
               Search2,
               c.legSide2,
               LegSide2);
    } else {
        addLeg(text::ConfirmProduct, c.symbol, Symbol, c.search, Search, c.legSide, LegSide);
    }
    // With a side box at each leg this pair would be a second answer to the same question.
    add(isWhole && !hasLegSides,
        text::ConfirmSide,
        {button(c.buy, Buy, 56, text::Buy), button(c.sell, Sell, 56, text::Sell)});
    add(deal_ == Lm_DEAL::Stock, text::ConfirmCondition, {box(c.credit, Credit, 92), box(c.condition, Condition, 62)});
    if (isWhole && deal_ == Lm_DEAL::Stock) cells.back().parts.push_back(button(c.quota, Quota, 44, text::FormQuota));
    // This cell and the one for stocks share one condition box. A deal type must get at most one
    // of them, or OnCreate would create the same control twice.
    add(isContract, text::ConfirmCondition, {box(c.offset, Offset, 66), box(c.condition, Condition, 62)});
    add(isWhole,
        text::ConfirmPrice,
        {box(c.priceType, PriceType, 80),
         figures(c.price, Price, 64),
         button(c.priceDown, PriceDown, kStepper, "-"),
         button(c.priceUp, PriceUp, kStepper, "+")});
    add(true,
        text::ConfirmVolume,
        {figures(c.volume, Volume, 56),
         button(c.volumeDown, VolumeDown, kStepper, "-"),
         button(c.volumeUp, VolumeUp, kStepper, "+")});
    if (deal_ == Lm_DEAL::Emerging)
        cells.back().parts.push_back({&c.inShares, InShares, ControlKind::CheckBox, 64, text::FormInShares});
    add(deal_ == Lm_DEAL::Emerging, text::FormBroker, {figures(c.broker, Broker, 56)});
    add(isWhole && deal_ == Lm_DEAL::Overseas,
        text::FormEndDate,
        {{&c.endDate, EndDate, ControlKind::DatePicker, 110}});
    // The send button starts without words, as ShowState writes them from the side and from
    // whether the form collects.
    add(isWhole, {}, {button(c.send, Send, 92, {}), button(c.toBucket, ToBucket, 92, text::FormToBucket)});
    return cells;
}

// The unit stands after the edit of the volume. A column that its place would cut off flows where there is room; in one
// that is too narrow the longest list of a line gives way to the buttons beside it.
CMiniTradeBase::Places CMiniTradeBase::Arrange(int width) const
{
    // Room for the unit's caption, which is no part of the cell and so has to be added wherever
    // widths are summed.
    constexpr int kUnit = 18;
    const std::vector<Cell> cells = ListCells();
    // Eight cells need 6 + 8 * 26 = 214. The text below them is not counted: a column that cuts
    // off just its text stays a column, and OnPaint copes with that.
    const int columnHeight = kMargin + static_cast<int>(cells.size()) * (kLine + kLineGap);
    const bool flows = GetClientRect().Height() < columnHeight && width > 3 * kColumnWidth / 2;
    const bool isColumn = shape_ == Shape::Column && !flows;
    Places places;
    CPoint at{kMargin, kMargin};
    // Braces evaluate from left to right, so the left edge is the old x and the right edge the one
    // already moved on. From (6, 6) a width of 44 gives 6, 6, 50, 28 and leaves x at 50.
    const auto take = [&at](int wide) { return CRect{std::exchange(at.x, at.x + wide), at.y, at.x, at.y + kLine}; };
    const auto breakLine = [&at] { at = {kMargin, at.y + kLine + kLineGap}; };
    // A copy, as hidden parts are taken out and a list may shrink for this width.
    for (Cell cell : cells) {
        std::erase_if(cell.parts, [this](const Cell::Part& part) { return IsHidden(part.id); });
        // In a column a fixed width lines the fields up; elsewhere each caption takes what its
        // words need.
        const int caption = isColumn ? kColumnCaption : GetTextExtent(GetFont(), cell.caption).cx + kLineGap;
        int wide = caption;
        for (const Cell::Part& part : cell.parts)
            wide += part.width + kPartGap + (part.id == Volume ? kUnit : 0);
        // Zero for other kinds, so that a cell without a list has nothing to give below.
        const auto getList = [](const Cell::Part& part) {
            return part.kind == ControlKind::DropDownList ? part.width : 0;
        };
        const auto list = std::ranges::max_element(cell.parts, {}, getList);
        // Both margins count, the gap behind the last part does not. A stock column's credit,
        // condition and quota make wide 44 + 94 + 64 + 46 = 248, which needs 258. At a width of
        // 240 the credit box gives 18 and keeps 74; it would give at most half, 46.
        const int missing = isColumn ? wide + 2 * kMargin - kPartGap - width : 0;
        if (list != cell.parts.end()) list->width -= std::clamp(missing, 0, getList(*list) / 2);
        // A cell that stands first in its line stays there even if it is too wide, as a break
        // would not help it.
        if (at.x > kMargin && (isColumn || at.x + wide > width - kMargin)) breakLine();
        // The first edit of the cell, even behind a list as with the price. A cell without one
        // leaves null, and a click on its caption finds no field.
        CEdit* field = nullptr;
        for (const Cell::Part& part : cell.parts)
            if (!field) field = dynamic_cast<CEdit*>(part.control);
        places.captions.emplace_back(cell.caption, take(caption), field);
        for (const Cell::Part& part : cell.parts) {
            places.controls.emplace_back(part.control, take(part.width));
            at.x += kPartGap;
            if (part.id != Volume) continue;
            COrder unit = GetOrder();
            if (unit.ProdID.empty()) unit.ProdID = ".TW"; // counted as it will be once there is a symbol
            // The unit names the same edit as the caption before it, so a click on either leads to
            // the volume.
            places.captions.emplace_back(unit.GetVolUnitTypeString(), take(kUnit), field);
        }
        at.x += kCellGap;
    }
    breakLine();
    const bool hasTextLines = shape_ == Shape::Column;
    // By the shape and not by isColumn, so a column that flows keeps its lines of text.
    const int lines = !hasTextLines ? 1 : HasTwoLegs(GetUsualTradeType(deal_)) ? 5 : 3;
    // Never left of the margin, so that a very narrow form gets empty rectangles and not inverted
    // ones.
    const int right = std::max(width - kMargin, kMargin), below = at.y + lines * kTextLine;
    places.quote = {kMargin, at.y, right, below};
    // After eight lines of a column with one leg the quote takes 214 to 265 and the trouble 265 to
    // 299, which makes the height 303. In other shapes both share one line, and OnPaint parts
    // them.
    places.trouble = hasTextLines ? CRect{kMargin, below, right, below + 2 * kTextLine} : places.quote;
    places.height = places.trouble.bottom + kLineGap;
    return places;
}

// Arrange also looks at the present client height, so the answer for a column may depend on more
// than the width given.
int CMiniTradeBase::GetHeight(int width) const { return Arrange(width).height; }

bool CMiniTradeBase::OnCreate()
{
    for (const Cell& cell : ListCells()) {
        for (const Cell::Part& part : cell.parts) {
            // Steppers and search buttons are known by their width, at most 26. The tab key thus
            // goes from field to field, while the buttons for side and sending keep their stop.
            const bool isForMouse = part.id == Quota || part.id == Allocate ||
                                    (part.kind == ControlKind::Button && part.width <= kStepper + 4);
            const ControlStyle style{
                .hidden = IsHidden(part.id), .noTabStop = isForMouse, .right = part.id == Price || part.id == Volume};
            // Position is zero for now, as OnSize gives each visible control its place. One
            // failure ends the creation of the form.
            if (!part.control->Create(*this, {part.kind, part.id, {0, 0, part.width, kLine}, part.text, style}))
                return false;
        }
    }
    if (!controls_->ground.Create({.parent = this, .style = WS_CHILD | WS_VISIBLE})) return false;
    Fill(controls_->offset, CDealMgr::GetOffSetAry(deal_), Words::GetOffserString);
    for (CComboBox* const sides : {&controls_->legSide, &controls_->legSide2})
        Fill(*sides, {Lm_BS::Buy, Lm_BS::Sell}, Words::GetSideString);
    CPopup::KeepClearOf(*this);
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    StockMgr()->AddNotifyWnd(GetSafeHwnd());
    FillAccounts();
    // Last, as Choose can find a code only in a box that has been filled.
    SetOrder({.DealType = deal_});
    return true;
}

void CMiniTradeBase::OnShowWindow(bool show)
{
    if (show) OpenOnLastAccount();
}

void CMiniTradeBase::OnSize(CSize size)
{
    // Hidden controls are not among these and keep their former place.
    for (const auto& [control, rect] : Arrange(size.cx).controls)
        control->MoveWindow(rect);
    // Captions, quote and trouble are painted and not windows, so they have to be drawn anew where
    // they now belong.
    Invalidate();
}

// What he types next is for the field whose name he has clicked, and beside them all for none: neither a code nor more
// figures of a price.
void CMiniTradeBase::OnLButtonDown(Keys, CPoint at)
{
    // Arranged anew with the same width as in OnPaint, so the rectangles are those he sees. A
    // field that is disabled, such as the price of an order without a limit, is passed over, and
    // the click counts as one beside the fields.
    for (const Places::Caption& caption : Arrange(GetClientRect().Width()).captions)
        if (caption.field && caption.field->IsWindowEnabled() && caption.rect.Contains(at))
            return GoToField(*caption.field);
    controls_->ground.SetFocus();
}

// Its ground tells the side from afar. In a bar a trouble stands before the quote, in a low column in its place.
void CMiniTradeBase::OnPaint()
{
    using enum ColorIndexVaz;
    constexpr unsigned kInLine = DT_SINGLELINE | DT_VCENTER;
    CPaintDC dc(*this);
    Places places = Arrange(GetClientRect().Width());
    dc.FillSolidRect(GetClientRect(),
                     GetColor(side_ == Lm_BS::Buy    ? WinBuy
                              : side_ == Lm_BS::Sell ? WinSell
                                                     : WinBuySellNull));
    // Arrange measures the captions with this font; another one here would not fit their
    // rectangles.
    dc.SelectObject(GetFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(GetColor(LabelText));
    for (const Places::Caption& caption : places.captions)
        dc.DrawText(caption.text, caption.rect, kInLine);
    const bool isColumn = shape_ == Shape::Column;
    if (!trouble_.empty()) {
        // The quote begins 20 behind the end of the trouble's words.
        if (!isColumn) places.quote.left += GetTextExtent(GetFont(), trouble_).cx + 2 * kCellGap;
        else if (places.trouble.bottom > GetClientRect().bottom) places.trouble = std::exchange(places.quote, {});
    }
    dc.DrawText(quote_, places.quote, isColumn ? DT_WORDBREAK : kInLine);
    dc.SetTextColor(GetColor(FormError));
    dc.DrawText(trouble_, places.trouble, isColumn ? DT_WORDBREAK : kInLine);
}
