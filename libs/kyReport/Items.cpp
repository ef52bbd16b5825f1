/*
 * Shows numbers with a prefix and suffix, check boxes, rows of action buttons and coloured texts
 * that shrink to fit their cell. A button cell works from its list of actions: GetButtonRect
 * divides the cell among them, and drawing, hit testing and tooltips share that division. A click
 * or a choice from the list ends in OnChosen, which puts the command into the cell's hit field and
 * sends RN_BUTTONCLICK. The other cells mostly adjust the text, colours or font just before they
 * are drawn.
 */
#include "kyReport/Items.h"

#include "core/Missing.h"
#include "core/Resource.h"
#include "resources/texts/Rows.h"
#include "ui/DC.h"

namespace
{
struct CommandName {
    int command;
    TextId name;
    int sign; // which of its two characters stands for it
};
constexpr CommandName kNames[] = {
    {rowcommand::CancelTouched, text::RowCancelOrder, 0},
    {rowcommand::CancelOrder, text::RowCancelOrder, 0},
    {rowcommand::ChangeVolume, text::RowChangeVolume, 1},
    {rowcommand::ChasePrice, text::RowChasePrice, 1},
    {rowcommand::Delete, text::RowDelete, 0},
    {rowcommand::Send, text::RowSend, 0},
    {rowcommand::SameWay, text::RowSameWay, 0},
    {rowcommand::Details, text::RowDetails, 0},
    {rowcommand::Edit, text::RowEdit, 0},
    {rowcommand::KeepOrder, text::RowKeepOrder, 0},
    {rowcommand::Product, text::RowProduct, 0},
};

CString GetName(const RowAction& action)
{
    if (!action.caption.empty()) return action.caption;
    // Has to come before the table, which has an ordinary name for Send.
    if (action.command == rowcommand::Send && action.look == RowAction::kDirectionLook) return text::RowReverse;
    const auto known = std::ranges::find(kNames, action.command, &CommandName::command);
    // For a command outside the table, its number serves as the id of a string resource.
    return known == std::end(kNames) ? LoadString(action.command) : CString(known->name);
}

CString GetSign(const RowAction& action)
{
    const auto known = std::ranges::find(kNames, action.command, &CommandName::command);
    const CString name = GetName(action), first = MbCut(name, 2);
    // The table's sign is found by the command, even where the name is the action's own caption; a
    // command outside the table takes the beginning of its name.
    return known != std::end(kNames) && known->sign == 1 ? MbCut(name.substr(first.size()), 2) : first;
}
} // namespace

CReportRecordItemNumber::CReportRecordItemNumber(double value, int decimals, CString suffix, CString prefix)
    : CXTPReportRecordItemNumber(value, decimals < 0 ? CString() : Format("%%.%df", decimals)),
      suffix_(std::move(suffix)), prefix_(std::move(prefix))
{
}

CString CReportRecordItemNumber::GetCaption() const
{
    // A caption that was set wins over the number. Otherwise blanksInvalid_ empties both 0 and
    // kNoReal; without it 0 is shown as a number, and kNoReal as kNoText with neither prefix nor
    // suffix.
    if (!caption_.empty()) return caption_;
    if (blanksInvalid_ && (GetValue() == 0 || GetValue() == kNoReal)) return {};
    return GetValue() == kNoReal ? kNoText : prefix_ + GroupDigits(FormatNumber(GetValue())) + suffix_;
}

void CQuickRecordItemNumber::GetItemMetrics(const ReportCell&, ReportMetrics& metrics)
{
    CString& text = metrics.text;
    // Without a decimal point the zeros count: 100 would become 1. With one, 12.50 becomes 12.5,
    // and 12.00 first 12. and then 12.
    if (!trims_ || text.find('.') == CString::npos) return;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
}

CVazRecItemCheck::CVazRecItemCheck(bool checked, CString text)
{
    hasCheckbox = true;
    isChecked = checked;
    SetCaption(std::move(text));
}

void CVazRecItemCheck::OnCheckClicked(const ReportCell& cell)
{
    // The base class's handler may lead to the report being destroyed or the row removed, so both
    // are checked before the notice goes out.
    const WndPtr<CWnd> report(cell.control);
    CXTPReportRecordItem::OnCheckClicked(cell);
    if (report && !cell.record->IsRemoved()) cell.control->Notify(RN_CONTROLCHANGED, cell);
}

CRect CVazRecItemButton::GetButtonRect(const ReportCell& cell, int index) const
{
    const CRect room = cell.rect.Inflate(-1, -1);
    const auto edge = [&](int place) {
        // Multiplying before dividing spreads the remainder over the buttons. A room from 1 to 61
        // with two actions has edges at 1, 31 and 62, so the buttons span 1 to 30 and 31 to 61:
        // one pixel apart, the last ending exactly at the room's edge. Needs at least one action,
        // as it divides by their number.
        return room.left + (room.Width() + 1) * place / static_cast<int>(actions.size());
    };
    return {edge(index), room.top, edge(index + 1) - 1, room.bottom};
}

int CVazRecItemButton::GetExtraWidth(const ReportCell& cell) const
{
    const int sign = GetTextExtent(cell.control->GetPaintManager().GetTextFont(), CString(text::RowBuy)).cx;
    // A single button gets room for two characters, several get one each. With a sign 12 wide, one
    // action takes 31 and three take 57.
    return static_cast<int>(actions.size()) * ((actions.size() == 1 ? 2 : 1) * sign + 7);
}

int CVazRecItemButton::HitTest(const ReportCell& cell) const
{
    for (int index = 0; cell.point && index < std::ssize(actions); ++index) {
        if (GetButtonRect(cell, index).Contains(*cell.point)) return index;
    }
    return -1;
}

void CVazRecItemButton::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics&)
{
    const CXTPReportPaintManager& painter = cell.control->GetPaintManager();
    const int hot = HitTest(cell);
    for (int index = 0; index < std::ssize(actions); ++index) {
        const RowAction& action = actions[index];
        const CRect rect = GetButtonRect(cell, index);
        const CString name = GetName(action);
        // A name that doesn't fit with two pixels to spare gives way to its sign; the tooltip
        // still tells the full name.
        const bool fits = GetTextExtent(painter.GetTextFont(), name).cx + 2 <= rect.Width();
        painter.DrawButton(dc,
                           rect,
                           fits ? name : GetSign(action),
                           {.isEnabled = isEnabled && action.isEnabled, .isHot = index == hot});
    }
}

std::optional<ToolTip> CVazRecItemButton::GetToolTip(const ReportCell& cell) const
{
    const int index = HitTest(cell);
    return index < 0 ? std::nullopt : std::optional(ToolTip{GetButtonRect(cell, index), GetName(actions[index])});
}

std::vector<ReportChoice> CVazRecItemButton::GetChoices(const ReportCell&) const
{
    std::vector<ReportChoice> choices;
    // Keeps the order of the actions, as OnClick picks from this list by button index.
    for (const RowAction& action : actions)
        choices.push_back({GetName(action), action.command, action.isEnabled});
    return choices;
}

void CVazRecItemButton::OnClick(const ReportCell& cell)
{
    // Without a point there is no telling which button is meant, so the list opens, unless there
    // is exactly one action, which then runs at once.
    if (!cell.point && actions.size() != 1) return cell.control->ShowChoices(cell);
    const int index = cell.point ? HitTest(cell) : 0;
    if (index >= 0) OnChosen(cell, GetChoices(cell)[index]);
}

void CVazRecItemButton::OnChosen(const ReportCell& cell, const ReportChoice& choice)
{
    // Disabled buttons can still be hit, so this is where their clicks end.
    if (!isEnabled || !choice.isEnabled) return;
    ReportCell clicked = cell;
    // From here on hit holds the command, no longer the index of the button.
    clicked.hit = static_cast<int>(choice.value);
    cell.control->Notify(RN_BUTTONCLICK, clicked);
}

void CQTReportItemButton::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics)
{
    if (IsShown()) CVazRecItemButton::Draw(dc, cell, metrics);
}

std::optional<ToolTip> CQTReportItemButton::GetToolTip(const ReportCell& cell) const
{
    return IsShown() ? CVazRecItemButton::GetToolTip(cell) : std::nullopt;
}

CQTReportItemText::CQTReportItemText(COLORREF color, COLORREF ground, COLORREF frame, CString text) : frame_(frame)
{
    textColor = color;
    backgroundColor = ground;
    SetCaption(std::move(text));
}

void CQTReportItemText::GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics)
{
    metrics.isBold |= isEmphasized;
    if (!isPressed) return;
    const COLORREF ground = metrics.background.value_or(cell.control->GetPaintManager().colors.ground);
    // Swaps the two colours: the text takes the ground's and the ground the text's. The ground is
    // read first, with the painter's as fallback, because this line overwrites it.
    metrics.background = std::exchange(metrics.color, ground);
}

// Cut short, a number would be another one.
void CQTReportItemText::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics)
{
    constexpr int kLeastHeight = 9;
    const CXTPReportPaintManager& painting = cell.control->GetPaintManager();
    ReportMetrics fitting = metrics;
    LOGFONT font = painting.GetFont(metrics).GetLogFont();
    // The height is negative here, so adding one makes the font smaller: -12 goes to -11 and at
    // the least to -9. A text that is still too wide then is drawn at that size.
    while (painting.MeasureCaption(fitting) > cell.rect.Width() && -font.height > kLeastHeight) {
        ++font.height;
        fitting.font = CFont(font);
    }
    OnDrawCaption(dc, cell, cell.rect, fitting);
    if (isHovered || isEmphasized) dc.FrameRect(cell.rect, CBrush{frame_});
    // A second frame inside the first makes an emphasized cell's border two pixels thick, against
    // one for a hovered cell.
    if (isEmphasized) dc.FrameRect(cell.rect.Inflate(-1, -1), CBrush{frame_});
}
