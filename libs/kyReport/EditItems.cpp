/*
 * Lets the user choose a side, a code or a broker, and type, step or pick a volume or a price.
 * Clicks, keys and list choices change the cell's own fields and then notify the control, with
 * RN_CONTROLCHANGED for a side or a price type and RN_VALUECHANGED for a code or a broker. Numbers
 * that are stepped or picked go through Take to the control's EnterText instead, so they follow
 * the path of typed text. What a cell may hold or offer comes from its row and its column's
 * picker, and either can be null. Drawing, hit testing and width of the spin cells all rest on
 * GetPartRect.
 */
#include "kyReport/EditItems.h"

#include "RvProxy/DataSets.h"
#include "kyReport/Columns.h"
#include "kyReport/StockTradeRec.h"
#include "kyStock/StockKey.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeColor.h"
#include "resources/texts/Rows.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
using Arrow = CXTPReportPaintManager::Arrow;
constexpr int kRadioWidth = 15;
constexpr int kPartWidth = 13;
constexpr int kButtonWidth = 20;

CString GetName(Lm_TT type) { return CStockTradeRec::GetTTString(type); }
CString GetName(Lm_OT credit) { return CTradeFormatUtil::GetCreditString(credit); }
CString GetName(Lm_COND condition) { return CTradeFormatUtil::GetCondString(condition); }
CString GetName(Lm_OFFSET offset) { return CTradeFormatUtil::GetOffserString(offset); }

// Null for a record of another class, so callers need a way to go on without a row.
const CStockTradeRec* GetRow(const ReportCell& cell) { return dynamic_cast<const CStockTradeRec*>(cell.record.get()); }

const CVazPicker* GetPicker(const ReportCell& cell)
{
    const auto* const column = dynamic_cast<const CZuzEravevOze*>(cell.column.get());
    return column ? column->GetPicker() : nullptr;
}
} // namespace

CString CVazRecItemRadio::GetCaption() const
{
    return side_ == Lm_BS::None ? CString() : CString(side_ == Lm_BS::Buy ? text::RowBuy : text::RowSell);
}

void CVazRecItemRadio::GetItemMetrics(const ReportCell&, ReportMetrics& metrics) { metrics.alignment = DT_LEFT; }

int CVazRecItemRadio::GetExtraWidth(const ReportCell& cell) const
{
    const int word = cell.control->GetPaintManager().MeasureCaption({.text = text::RowBuy});
    // A chosen side already has its word in GetCaption, so one more word is added; with no side
    // the caption is empty and both are.
    return 2 * kRadioWidth + (side_ == Lm_BS::None ? 2 : 1) * word;
}

void CVazRecItemRadio::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics&)
{
    const CXTPReportPaintManager& painter = cell.control->GetPaintManager();
    const auto draw = [&](int left, int right, Lm_BS side, TextId word, ColorIndexVaz index) {
        // Without a DealMgr the painter's text colour stands in for the side's.
        const COLORREF color = DealMgr() ? GetColor(index) : painter.colors.text;
        const bool isChosen = side == side_;
        if (!isChosen && !ReactsToUser(cell)) return; // nor does it look as if he could choose it
        const CRect mark{left + 2, cell.rect.top, left + 2 + kRadioWidth, cell.rect.bottom};
        painter.DrawRadio(dc, mark, {.isChecked = isChosen}, color);
        const ReportMetrics label{.text = word, .color = isChosen ? color : painter.colors.grey, .isBold = isChosen};
        painter.DrawItemCaption(dc, {mark.right - 3, mark.top, right + 3, mark.bottom}, label);
    };
    const int middle = cell.rect.CenterPoint().x;
    draw(cell.rect.left, middle, Lm_BS::Buy, text::RowBuy, ColorIndexVaz::Buy);
    draw(middle, cell.rect.right, Lm_BS::Sell, text::RowSell, ColorIndexVaz::Sell);
}

void CVazRecItemRadio::OnClick(const ReportCell& cell)
{
    // A click with a point takes the half it hit. Without a point it toggles: Buy becomes Sell,
    // while Sell and None become Buy.
    const bool sells = cell.point ? HitTest(cell) == 1 : side_ == Lm_BS::Buy;
    Choose(cell, sells ? Lm_BS::Sell : Lm_BS::Buy);
}

bool CVazRecItemRadio::OnKeyDown(const ReportCell& cell, Key key)
{
    if (!HasLetter(CString(1, static_cast<char>(key.code)))) return false;
    // The key's code is taken as the side unchanged, so the values of Lm_BS have to be the codes
    // of the letters B and S.
    Choose(cell, static_cast<Lm_BS>(key.code));
    return true;
}

bool CVazRecItemRadio::HasLetter(const CString& typed) const
{
    const CString letter = MakeUpper(typed);
    return letter == "B" || letter == "S";
}

void CVazRecItemRadio::Choose(const ReportCell& cell, Lm_BS side)
{
    // A cell that doesn't react to the user keeps its side, and choosing the present side again
    // notifies nobody.
    if (ReactsToUser(cell) && std::exchange(side_, side) != side) cell.control->Notify(RN_CONTROLCHANGED, cell);
}

void CVazRecItemCombo::GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics)
{
    const std::vector<ReportChoice>& choices = GetEditOptions(cell).choices;
    const auto chosen = std::ranges::find(choices, value_, &ReportChoice::value);
    // A value that is not among the choices leaves the text as it came in.
    if (chosen != choices.end()) metrics.text = chosen->text;
}

void CVazRecItemCombo::OnChosen(const ReportCell& cell, const ReportChoice& choice)
{
    // Unlike the radio cell, this one notifies even when the same choice is picked again.
    value_ = choice.value;
    cell.control->Notify(RN_VALUECHANGED, cell);
}

template <class Code>
void CVazRecItemComboOf<Code>::SetChoices(const std::vector<Code>& codes)
{
    // Cleared first, so that a second call replaces the choices instead of adding to them.
    GetEditOptions().choices.clear();
    for (const Code code : codes)
        GetEditOptions().AddConstraint(GetName(code), static_cast<int>(code));
}

template <class Code>
CString CVazRecItemComboOf<Code>::GetCaption() const
{
    return GetName(GetCode());
}

// The members of the template are defined in this source file, so a further code type needs its
// own line here, and a GetName overload above, or it won't link.
template class CVazRecItemComboOf<Lm_TT>;
template class CVazRecItemComboOf<Lm_OT>;
template class CVazRecItemComboOf<Lm_COND>;
template class CVazRecItemComboOf<Lm_OFFSET>;

std::vector<ReportChoice> CVazRecItemComboBroke::GetChoices(const ReportCell&) const
{
    std::vector<ReportChoice> choices;
    const CStockKey::Table brokers = CStockKey::GetInfoData(infoset::EmergingBrokers);
    for (const DataRow& broker : brokers->rows) {
        // OnChosen splits this text again at its first blank, so an id must not contain one; a
        // name may. Rows with fewer than two texts are passed over.
        if (broker.texts.size() >= 2) choices.push_back({broker.texts[0] + " " + broker.texts[1]});
    }
    return choices;
}

void CVazRecItemComboBroke::OnChosen(const ReportCell& cell, const ReportChoice& choice)
{
    // "12 North East" gives the id "12" and the name "North East".
    const int blank = Find(choice.text, " ");
    id_ = Left(choice.text, blank);
    name_ = Mid(choice.text, blank + 1);
    cell.control->Notify(RN_VALUECHANGED, cell);
}

CString CVazRecItemEdit::CheckValue(const ReportCell& cell, double value) const
{
    // A text returned here refuses the value; an empty one accepts it.
    if (value < 0 && !canMinus_) return text::RowNoNegative;
    if (value == 0 && !canZero_) return text::RowNoZero;
    return CXTPReportRecordItemNumber::CheckValue(cell, value);
}

CVazRecItemComboSpin::CVazRecItemComboSpin(double value, SpinKind kind) : CVazRecItemEdit(value), kind_(kind)
{
    // Zero and negative numbers are refused until SetCanZero or SetCanMinus allows them. The value
    // given to the constructor is not checked, so a cell may still start at 0.
    canMinus_ = canZero_ = false;
}

CString CVazRecItemComboSpin::CheckValue(const ReportCell& cell, double value) const
{
    if (kind_ == SpinKind::Volume && value != std::floor(value)) return text::RowWholeNumber;
    const CString refusal = CVazRecItemEdit::CheckValue(cell, value);
    // The row is asked last, and only about a value that has passed the general checks.
    return refusal.empty() && GetRow(cell) ? GetRow(cell)->CheckValue(kind_, value) : refusal;
}

bool CVazRecItemComboSpin::HasDropButton(const ReportCell& cell) const { return hasCombo_ && GetPicker(cell); }

CRect CVazRecItemComboSpin::GetPartRect(const ReportCell& cell, Part part) const
{
    CRect rest = cell.rect;
    // Cuts a part off the right end of what is left, so the order of the calls below is the order
    // of the parts from right to left. In a cell from 0 to 100 with everything shown, the button
    // gets 80 to 100, the drop arrow 67 to 80, the spin arrows 54 to 67 and the text 0 to 54.
    // Without a button the drop arrow moves to 87 to 100. A cell that doesn't react to the user
    // leaves all its room to the text.
    const auto take = [&](bool isThere, int width) {
        if (!isThere || !ReactsToUser(cell)) return CRect{};
        rest.right -= width;
        return CRect{rest.right, rest.top, rest.right + width, rest.bottom};
    };
    const CRect button = take(HasButton(cell), kButtonWidth);
    const CRect drop = take(HasDropButton(cell), kPartWidth);
    const CRect spin = take(true, kPartWidth);
    const int middle = spin.CenterPoint().y;
    // Indexed by Part, so these stand in the order of that enum.
    const CRect parts[] = {
        rest, {spin.left, spin.top, spin.right, middle}, {spin.left, middle, spin.right, spin.bottom}, drop, button};
    return parts[part];
}

int CVazRecItemComboSpin::GetExtraWidth(const ReportCell& cell) const
{
    // The width of the parts beside the text: 46 with all of them, 33 without the button, 0 where
    // the user can't act.
    return cell.rect.right - GetPartRect(cell, Text).right;
}

int CVazRecItemComboSpin::HitTest(const ReportCell& cell) const
{
    for (const Part part : {Up, Down, Drop, Button}) {
        if (cell.point && GetPartRect(cell, part).Contains(*cell.point)) return part;
    }
    // Also the answer when there is no point, which is why OnClick then opens the editor.
    return Text;
}

// Rows beside each other may count in shares and in lots.
void CVazRecItemComboSpin::GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics)
{
    const CStockTradeRec* const row = kind_ == SpinKind::Volume ? GetRow(cell) : nullptr;
    if (row && row->GetOrder()) metrics.text += row->GetOrder()->GetVolUnitTypeString();
}

void CVazRecItemComboSpin::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics)
{
    const CXTPReportPaintManager& painter = cell.control->GetPaintManager();
    OnDrawCaption(dc, cell, GetPartRect(cell, Text), metrics);
    // Button is left out because CVazRecItemComboSpinButton draws it after calling this.
    for (const Part part : {Up, Down, Drop}) {
        const CRect rect = GetPartRect(cell, part);
        if (rect.IsEmpty()) continue;
        const bool isHot = HitTest(cell) == part;
        if (part != Drop) painter.DrawButton(dc, rect, {}, {.isHot = isHot});
        painter.DrawArrow(
            dc, rect, part == Up ? Arrow::Up : Arrow::Down, isHot ? painter.colors.accent : painter.colors.grey);
    }
}

void CVazRecItemComboSpin::OnClick(const ReportCell& cell)
{
    const int part = HitTest(cell);
    if (part == Up || part == Down) Spin(cell, part == Up ? 1 : -1);
    else if (part == Drop) cell.control->ShowChoices(cell);
    else cell.control->EditItem(cell);
}

// Where a minus may begin a number, that key types.
bool CVazRecItemComboSpin::Spin(const ReportCell& cell, int direction)
{
    // A missing point tells the minus key from a click on the down arrow, which still steps.
    if (canMinus_ && direction < 0 && !cell.point) return false;
    const CStockTradeRec* const row = GetRow(cell);
    // A price of 0 that isn't allowed counts as not yet entered: the first step, up or down, goes
    // to the row's start price rather than away from 0.
    const bool begins = row && kind_ == SpinKind::Price && GetValue() == 0 && !canZero_;
    const double next = begins ? row->GetStartPrice()
                        : row  ? row->GetTableValue(kind_, GetValue(), direction)
                               : GetValue() + direction;
    // A step to a refused value is dropped without a message, yet counts as handled. Without a
    // row, a volume of 1 stepped down would be 0, so it stays 1.
    if (CheckValue(cell, next).empty()) Take(cell, next);
    return true;
}

std::vector<ReportChoice> CVazRecItemComboSpin::GetChoices(const ReportCell& cell) const
{
    // Also makes sure that there is a picker to ask in the next line.
    if (!HasDropButton(cell)) return {};
    std::vector<ReportChoice> choices = GetPicker(cell)->FillData(GetRow(cell), GetValue());
    // This cell holds just a number, and OnChosen would read a price type as one above 1e12.
    std::erase_if(choices, [](const ReportChoice& choice) { return CVazPicker::GetPriceType(choice).has_value(); });
    return choices;
}

void CVazRecItemComboSpin::OnChosen(const ReportCell& cell, const ReportChoice& choice)
{
    Take(cell, CVazPicker::GetNumber(choice));
}

std::vector<CString> CVazRecItemComboSpin::ListLongTexts(const ReportCell& cell) const
{
    constexpr const char* kLongPrice = "1234.56";
    const CStockTradeRec* const row = GetRow(cell);
    if (kind_ == SpinKind::Price || !row || !row->GetOrder()) return {kLongPrice};
    const COrder& order = *row->GetOrder();
    // Such an order is measured by its own maximum and not by the row's.
    const bool mayBeInShares = order.DealType == Lm_DEAL::Emerging;
    return {FormatNumber(mayBeInShares ? order.GetMaxVol() : row->GetMaxVolume()) + order.GetVolUnitTypeString()};
}

// As if it had been typed.
void CVazRecItemComboSpin::Take(const ReportCell& cell, double value)
{
    cell.control->EnterText(cell, FormatNumber(value));
}

void CVazRecItemComboSpinButton::SetEnablebyConstraintData(bool enable, Lm_PT type)
{
    // Disabling Market also takes away the market button, by way of HasButton. A type that is
    // already set stays set.
    if (enable) disabled_.erase(type);
    else disabled_.insert(type);
}

CString CVazRecItemComboSpinButton::GetCaption() const
{
    // For a type without a price of its own, the number stays stored underneath but is not shown.
    return HasOwnPrice(type_) ? CVazRecItemComboSpin::GetCaption() : CTradeFormatUtil::GetPriceTypeString(type_);
}

CString CVazRecItemComboSpinButton::GetEditText() const
{
    // Editing such a type starts with an empty field, not with the hidden number.
    return HasOwnPrice(type_) ? CVazRecItemComboSpin::GetEditText() : CString();
}

CString CVazRecItemComboSpinButton::OnEditChanged(const ReportCell& cell, const CString& text)
{
    const CString refusal = CVazRecItemComboSpin::OnEditChanged(cell, text);
    // Comes after the check, so that a refused text leaves the type alone: at Market, an accepted
    // 101.5 makes it Limit.
    if (refusal.empty() && !HasOwnPrice(type_)) type_ = Lm_PT::Limit;
    return refusal;
}

void CVazRecItemComboSpinButton::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics)
{
    CVazRecItemComboSpin::Draw(dc, cell, metrics);
    const CRect button = GetPartRect(cell, Button);
    const bool isLit = type_ == Lm_PT::Market || HitTest(cell) == Button;
    if (!button.IsEmpty())
        cell.control->GetPaintManager().DrawButton(dc, button.Inflate(-1, -1), text::RowMarket, {.isHot = isLit});
}

void CVazRecItemComboSpinButton::OnClick(const ReportCell& cell)
{
    if (HitTest(cell) != Button) return CVazRecItemComboSpin::OnClick(cell);
    // Any type but Market goes to Market, and from there to Limit: LimitUp clicked twice ends as
    // Limit, not as LimitUp.
    type_ = type_ == Lm_PT::Market ? Lm_PT::Limit : Lm_PT::Market;
    // Set before the notice, so that whoever hears it can ask IsPickerChoice how the type came
    // about. OnChosen keeps the same order.
    isPickerChoice_ = false;
    cell.control->Notify(RN_CONTROLCHANGED, cell);
}

std::vector<ReportChoice> CVazRecItemComboSpinButton::GetChoices(const ReportCell& cell) const
{
    if (!HasDropButton(cell)) return {};
    std::vector<ReportChoice> choices = GetPicker(cell)->FillData(GetRow(cell), GetValue());
    for (ReportChoice& choice : choices) {
        // Price types stay in the list here; disabled ones are shown but can't be taken.
        if (const std::optional<Lm_PT> type = CVazPicker::GetPriceType(choice))
            choice.isEnabled = !disabled_.contains(*type);
    }
    return choices;
}

void CVazRecItemComboSpinButton::OnChosen(const ReportCell& cell, const ReportChoice& choice)
{
    const std::optional<Lm_PT> type = CVazPicker::GetPriceType(choice);
    // A plain price goes the way of typed text and sends no RN_CONTROLCHANGED from here.
    if (!type) return CVazRecItemComboSpin::OnChosen(cell, choice);
    type_ = *type;
    isPickerChoice_ = true;
    cell.control->Notify(RN_CONTROLCHANGED, cell);
}
