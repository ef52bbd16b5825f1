/*
 * Fills, places and draws the line above an option chain. The boxes are filled from the product
 * and the settings, each beside a list of symbols in the same order, through which a chosen item
 * is turned back into a symbol. Layout then hands one shrinking rectangle from part to part, and
 * keeps the places of the quotes and labels that drawing and the search under the mouse use later.
 * It must therefore run again after a box, a font, the view or a reference has changed.
 */
#include "market/options/OptionStrip.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "market/options/OptionProducts.h"
#include "market/options/QuoteStrip.h"
#include "resources/texts/Options.h"
#include "symbols/MarketTables.h"
#include "ui/DC.h"

namespace
{
// The box of gaps offers 1 up to this.
constexpr int kMostGap = 5;
// The wide gap parts things that are independent of each other, the narrow one those that belong
// together.
constexpr int kGap = 12;
constexpr int kNarrowGap = 4;
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;

CString GetChosen(const CComboBox& box, const std::vector<CString>& values)
{
    // Without a choice the index is negative, and the answer is an empty symbol.
    const int chosen = box.GetCurSel();
    return chosen >= 0 && chosen < std::ssize(values) ? values[chosen] : CString();
}
} // namespace

void FillBox(CComboBox& box, const std::vector<CString>& texts, int chosen)
{
    box.ResetContent();
    for (const CString& text : texts)
        box.AddString(text);
    box.SetCurSel(chosen);
}

void ApplyBoxColors(CKYCustomizeComboBox& box, const CColorSet& colors)
{
    box.SetComboBackClr(colors.GetColor(color::HeaderGround));
    box.SetComboForeClr(colors.GetColor(color::HeaderText));
    box.SetComboBorderClr(colors.GetColor(color::HeaderLight));
}

bool COptionStrip::Create(CWnd& pane)
{
    // The ids follow one another in the order of the buttons, so an id less the first one gives
    // the place, as ShowStrategy and the layout count them.
    for (int place = 0; place < std::ssize(strategyButtons_); ++place)
        if (!strategyButtons_[place].Create(pane, kFirstStrategyButton + place)) return false;
    return productBox_.Create(pane, kProductBox.value) && underlyingBox_.Create(pane, kUnderlyingBox.value) &&
           gapBox_.Create(pane, kGapBox.value);
}

void COptionStrip::ApplyFonts()
{
    // PlaceBox measures the items with this same font. With another one the boxes would not fit
    // their texts.
    const CFont& font = fonts_.GetFont(FontKind::Text).GetFont();
    for (CWnd* const box : {&productBox_, &underlyingBox_, &gapBox_})
        box->SetFont(font);
    for (CKYTwoStateTextBtn& button : strategyButtons_)
        button.SetFont(font);
}

void COptionStrip::ApplyColors(const CColorSet& colors)
{
    for (CKYCustomizeComboBox* const box : {&productBox_, &underlyingBox_, &gapBox_})
        ApplyBoxColors(*box, colors);
    for (CKYTwoStateTextBtn& button : strategyButtons_)
        button.ColorSetChange(colors.GetKind());
}

// --- What there is to choose

void COptionStrip::FillProductCombo(const CString& product)
{
    products_.clear();
    std::vector<CString> names;
    for (const OptionProduct& sibling : GetSiblingProducts(product)) {
        products_.push_back(sibling.symbol);
        names.push_back(sibling.name);
    }
    const auto chosen = std::ranges::find(products_, product);
    // An unknown product has no siblings: the box is then empty with nothing chosen, and the next
    // layout hides it.
    FillBox(productBox_, names, chosen == products_.end() ? -1 : static_cast<int>(chosen - products_.begin()));
}

// Which future synthetic prices are compared with. The box keeps its choice as long as it offers the same.
void COptionStrip::FillUnderlyingCombo(const CString& product)
{
    // Only the chain's own columns need a future to compare with. Without them the list is empty,
    // which also hides the box.
    std::vector<CString> futures = settings_.ShowsOwnColumns() ? GetFuturesOfProduct(product) : std::vector<CString>();
    // Returning before the box is touched is what keeps the customer's choice. A changed list
    // starts again at its first future.
    if (futures == underlyings_) return;
    underlyings_ = std::move(futures);
    std::vector<CString> names;
    for (const CString& future : underlyings_)
        names.push_back(Replace(CStaticKey(future).GetName(), CString(text::NearMonth), ""));
    FillBox(underlyingBox_, names, underlyings_.empty() ? -1 : 0);
}

void COptionStrip::ShowStrategy()
{
    std::vector<CString> gaps;
    for (int gap = 1; gap <= kMostGap; ++gap)
        gaps.push_back(std::to_string(gap));
    // Items count from 0 and gaps from 1: a gap of 3 is item 2, and GetGap adds the 1 again.
    FillBox(gapBox_, gaps, settings_.GetStrikeGap() - 1);

    const bool isOfCalls = IsOfCalls(settings_.GetStrategy()), isBullish = IsBullish(settings_.GetStrategy());
    // Two pairs, in each of which exactly one button is down. LayoutSpreadControls relies on this
    // order to keep the pairs apart.
    const std::array<std::pair<TextId, bool>, 4> buttons = {{{text::CallOption, isOfCalls},
                                                             {text::PutOption, !isOfCalls},
                                                             {text::BullishSide, isBullish},
                                                             {text::BearishSide, !isBullish}}};
    for (int place = 0; place < std::ssize(strategyButtons_); ++place) {
        strategyButtons_[place].SetWindowText(buttons[place].first);
        strategyButtons_[place].SetCheck(buttons[place].second);
    }
}

CString COptionStrip::GetProduct() const { return GetChosen(productBox_, products_); }
CString COptionStrip::GetUnderlying() const { return GetChosen(underlyingBox_, underlyings_); }

// --- Where it stands

// The box of products, the quotes of spot and future, and what a view has beside them.
void COptionStrip::LayoutStrip(const CRect& place, bool isTrial)
{
    rect_ = place;
    CRect room = place;
    PlaceBox(productBox_, room, !products_.empty());

    // Draw takes an empty rectangle as a sign that there is no notice.
    notice_ = {};
    if (isTrial) {
        const int width = fonts_.GetFont(FontKind::Text, 1).GetTextExtent(CString(text::TrialPeriod)).cx;
        notice_ = {room.left, room.top, std::min(room.left + width, room.right), room.bottom};
        room.left = std::min(room.left + width + kGap, room.right);
    }
    // The controls take their share at the right end before the quotes are placed, so in a narrow
    // pane it is the quotes that are cut.
    LayoutSpreadControls(room);

    spot_ = PlaceQuote(references_.spot, room);
    const bool hasBox = settings_.ShowsOwnColumns() && !underlyings_.empty();
    PlaceBox(underlyingBox_, room, hasBox);
    const CString future = GetNameSymbol(Name::Underlying);
    if (const CStockKey* const key = references_.Find(future); key && !hasBox)
        room.left += std::max(room.Width() - MeasureStrip(fonts_, *key), 0) / 2;
    underlying_ = PlaceQuote(future, room);
}

void COptionStrip::PlaceBox(CKYCustomizeComboBox& box, CRect& room, bool isShown)
{
    // A hidden box uses up no room, so what follows moves to its place.
    if (!isShown) return box.ShowWindow(false);
    int width = 0;
    for (int item = 0; item < box.GetCount(); ++item)
        width = std::max(width, fonts_.GetFont(FontKind::Text).GetTextExtent(box.GetLBText(item)).cx);
    // The widest item decides. From 10, with a text of 60, the box reaches to 102 and the next
    // part begins at 114.
    const CRect rect{room.left, room.top + 1, std::min(room.left + width + kBoxArrow, room.right), room.bottom - 1};
    box.MoveWindow(rect);
    // When the room is used up, nothing is left of the box and it is hidden.
    box.ShowWindow(!rect.IsEmpty());
    room.left = std::min(rect.right + kGap, room.right);
}

CRect COptionStrip::PlaceQuote(const CString& symbol, CRect& room) const
{
    const CStockKey* const key = references_.Find(symbol);
    // A symbol without a key takes no room, and its empty place keeps it from being drawn or hit.
    if (!key) return {};
    const int right = std::min(room.left + MeasureStrip(fonts_, *key), room.right);
    const CRect place{room.left, room.top, right, room.bottom};
    room.left = std::min(right + kGap, room.right);
    return place;
}

// What is bought, for which market, and how far the strikes lie apart: at the right end.
void COptionStrip::LayoutSpreadControls(CRect& room)
{
    const bool isShown = settings_.GetView() == COptionModeData::Spreads;
    gapBox_.ShowWindow(isShown);
    for (CKYTwoStateTextBtn& button : strategyButtons_)
        button.ShowWindow(isShown);
    // Cleared before the early return, or the label would still be drawn after the view has
    // changed from spreads to another.
    gapLabel_ = {};
    if (!isShown) return;
    const int character = 2 * fonts_.GetFont(FontKind::Text).GetChineseWidth();
    // Cuts a piece from the right end of the room, so the controls are placed from right to left.
    // A piece whose rectangle is not used is a gap.
    const auto take = [&room](int width) {
        room.right = std::max(room.right - width, room.left);
        return CRect{room.right, room.top + 1, room.right + width, room.bottom - 1};
    };
    gapBox_.MoveWindow(take(50));
    gapLabel_ = take(4 * character + kNarrowGap);
    for (int place = 3; place >= 0; --place) {
        // The odd places end a pair and get the wide gap at their right, the even ones the narrow
        // gap. From the left this gives 0, 4 pixels, 1, 12 pixels, 2, 4 pixels, 3.
        take(place % 2 == 1 ? kGap : kNarrowGap);
        strategyButtons_[place].MoveWindow(take(3 * character));
    }
    take(kGap);
}

void COptionStrip::Draw(CDC& dc, const CColorSet& colors) const
{
    const auto draw = [&dc](COLORREF ink, TextId text, const CRect& place, unsigned flags) {
        const CColorText color(dc, ink);
        dc.DrawText(CString(text), place, flags);
    };
    if (!notice_.IsEmpty()) {
        // The same font as LayoutStrip measured the notice with.
        const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text, 1).GetFont());
        draw(colors.GetColor(color::TrialMatch), text::TrialPeriod, notice_, kLine);
    }
    if (!gapLabel_.IsEmpty()) draw(colors.GetColor(color::Text), text::StrikeGap, gapLabel_, kLine | DT_CENTER);
    for (const Name name : {Name::Spot, Name::Underlying}) {
        const CStockKey* const key = references_.Find(GetNameSymbol(name));
        const CRect& place = name == Name::Spot ? spot_ : underlying_;
        // The references may have changed since the last layout, so both the key and the place are
        // tested.
        if (!key || place.IsEmpty()) continue;
        DrawStrip(
            dc, colors, fonts_, *key, {.rect = place, .isHot = hotName_ == name, .hasTrialMarks = name == Name::Spot});
    }
}

// --- Its names

CString COptionStrip::GetNameSymbol(Name name) const
{
    if (name == Name::Spot) return references_.spot;
    // Spreads show no future, so it can be neither drawn nor clicked there.
    if (name == Name::None || settings_.GetView() == COptionModeData::Spreads) return {};
    // A future that was selected goes before the product's usual one.
    return references_.selected.empty() ? references_.future : references_.selected;
}

COptionStrip::Name COptionStrip::FindNameAt(CPoint at) const
{
    for (const Name name : {Name::Spot, Name::Underlying}) {
        const CStockKey* const key = references_.Find(GetNameSymbol(name));
        if (!key) continue;
        CRect place = name == Name::Spot ? spot_ : underlying_;
        // Only the name can be clicked, not the prices behind it: of a quote from 100 to 300 with
        // a name of 80, that is 100 to 180. A quote cut shorter than its name keeps its own end.
        place.right = std::min(place.right, place.left + MeasureStripName(fonts_, *key));
        if (place.Contains(at)) return name;
    }
    return Name::None;
}
