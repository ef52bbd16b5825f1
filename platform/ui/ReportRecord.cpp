/*
 * Reads, draws and changes the cells of a report, and keeps the lists of records they stand in. To
 * draw, an item cuts the check box and the drop button off its cell and leaves the remaining room
 * to OnDrawCaption. On input OnClick picks one reaction; typed text comes back through
 * OnEditChanged, which answers an empty string once it has taken the value, and a picked choice
 * comes back through OnChosen. A record may make its items late, at the first look at them. The
 * lists set and clear its removed mark.
 */
#include "ui/ReportRecord.h"

#include "ui/DC.h"
#include "ui/ReportControl.h"
#include "ui/ReportTexts.h"

#include <charconv>
#include <cmath>

namespace
{
constexpr int kCheckWidth = 18;
constexpr int kDropWidth = 14;

// Digits with a sign and a point; commas only where they part thousands, since "1,5" may mean one and a half.
std::optional<double> ParseTypedNumber(const CString& typed)
{
    const CString text = Trim(typed);
    // Without a point the end of the text serves as one, and each comma must stand a multiple of
    // four before it. In "1,234,567" the commas at 1 and 5 are 8 and 4 away from 9 and pass; in
    // "1,5" the distance is 2 and nothing is returned.
    const std::size_t point = std::min(text.find('.'), text.size());
    for (std::size_t comma = text.find(','); comma != CString::npos; comma = text.find(',', comma + 1)) {
        if (comma == 0 || comma > point || (point - comma) % 4 != 0) return {};
    }
    const CString digits = Replace(text, ",", "");
    const char* const last = digits.data() + digits.size();
    double number = 0;
    const auto [end, error] = std::from_chars(digits.data(), last, number, std::chars_format::fixed);
    // from_chars stops at the first character it cannot use, so without the test of end "12abc"
    // would count as 12. It also reads "inf" and "nan", which isfinite turns away.
    return error == std::errc() && end == last && std::isfinite(number) ? std::optional(number) : std::nullopt;
}
} // namespace

CXTPReportColumn& CXTPReportColumns::Add(int itemIndex, CString caption, int width)
{
    return Add(std::make_shared<CXTPReportColumn>(itemIndex, std::move(caption), width));
}

CXTPReportColumn* CXTPReportColumns::Find(int itemIndex) const
{
    const auto found = std::ranges::find(all_, itemIndex, &CXTPReportColumn::itemIndex);
    return found == all_.end() ? nullptr : found->get();
}

std::vector<CXTPReportColumns::Ptr> CXTPReportColumns::GetVisible() const
{
    std::vector<Ptr> visible;
    std::ranges::copy_if(all_, std::back_inserter(visible), &CXTPReportColumn::isVisible);
    return visible;
}

ReportSortKey CXTPReportRecordItem::GetSortKey() const
{
    const std::optional<double> number = GetNumber();
    // Beside a number the text stays empty, so that equal numbers tie and a stable sort keeps
    // their order.
    return {number, number ? CString() : GetSortText()};
}

CXTPReportRecordItemEditOptions& CXTPReportRecordItem::GetEditOptions()
{
    // These start from the defaults, not from the column's options, and replace those as a whole:
    // choices set on the column no longer reach this item.
    if (!editOptions_) editOptions_ = std::make_unique<CXTPReportRecordItemEditOptions>();
    return *editOptions_;
}

const CXTPReportRecordItemEditOptions& CXTPReportRecordItem::GetEditOptions(const ReportCell& cell) const
{
    return editOptions_ ? *editOptions_ : cell.column->editOptions;
}

std::vector<CString> CXTPReportRecordItem::ListLongTexts(const ReportCell& cell) const
{
    std::vector<CString> texts;
    if (!ReactsToUser(cell)) return texts;
    for (const ReportChoice& choice : GetEditOptions(cell).choices)
        texts.push_back(choice.text);
    return texts;
}

bool CXTPReportRecordItem::HasDropButton(const ReportCell& cell) const { return !GetEditOptions(cell).choices.empty(); }

CRect CXTPReportRecordItem::GetDropButtonRect(const ReportCell& cell) const
{
    if (!ReactsToUser(cell) || !HasDropButton(cell)) return {};
    return {cell.rect.right - kDropWidth, cell.rect.top, cell.rect.right, cell.rect.bottom};
}

int CXTPReportRecordItem::GetExtraWidth(const ReportCell& cell) const
{
    return (hasCheckbox ? kCheckWidth : 0) + (ReactsToUser(cell) && HasDropButton(cell) ? kDropWidth : 0);
}

void CXTPReportRecordItem::Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics)
{
    const CXTPReportPaintManager& painter = cell.control->GetPaintManager();
    CRect room = cell.rect;
    if (hasCheckbox) {
        CRect box = room;
        // Beside a text the box gets the left 18 and the text the rest; without one it keeps the
        // whole room and stands in its middle.
        if (!metrics.text.empty()) room.left = box.right = box.left + kCheckWidth;
        painter.DrawCheckBox(dc, box, {.isChecked = isChecked, .isEnabled = ReactsToUser(cell)});
    }
    if (const CRect button = GetDropButtonRect(cell); !button.IsEmpty()) {
        painter.DrawArrow(dc, button, CXTPReportPaintManager::Arrow::Down, painter.colors.grey);
        room.right = button.left;
    }
    OnDrawCaption(dc, cell, room, metrics);
}

void CXTPReportRecordItem::OnDrawCaption(CDC& dc, const ReportCell& cell, const CRect& room,
                                         const ReportMetrics& metrics)
{
    const CRect taken = cell.control->GetPaintManager().DrawItemCaption(dc, room, metrics);
    if (!isLink || taken.IsEmpty()) return;
    dc.FillSolidRect(Intersect({taken.left, taken.bottom - 2, taken.right, taken.bottom - 1}, room), metrics.color);
}

std::optional<ToolTip> CXTPReportRecordItem::GetToolTip(const ReportCell& cell) const
{
    return toolTip.empty() ? std::nullopt : std::optional(ToolTip{cell.rect, toolTip});
}

void CXTPReportRecordItem::OnClick(const ReportCell& cell)
{
    // Asked before ReactsToUser, so a link also works in a cell that cannot be edited.
    if (isLink) return cell.control->Notify(RN_HYPERLINK, cell);
    if (!ReactsToUser(cell)) return;
    if (hasCheckbox) return OnCheckClicked(cell);
    // The space bar brings no point and so is never on the button: an item that takes text is then
    // edited, even if it has choices too.
    const bool isOnButton = cell.point && GetDropButtonRect(cell).Contains(*cell.point);
    if (TakesText(cell) && !isOnButton) cell.control->EditItem(cell);
    else if (HasDropButton(cell)) cell.control->ShowChoices(cell);
}

void CXTPReportRecordItem::OnCheckClicked(const ReportCell& cell)
{
    // Turned before the notice goes out, so that its handler finds the new state.
    isChecked = !isChecked;
    cell.control->Notify(RN_CHECKED, cell);
}

CString CXTPReportRecordItemText::OnEditChanged(const ReportCell&, const CString& text)
{
    SetValue(text);
    return {};
}

void CXTPReportRecordItemText::OnChosen(const ReportCell& cell, const ReportChoice& choice)
{
    SetValue(choice.text);
    data = choice.value;
    cell.control->Notify(RN_VALUECHANGED, cell);
}

void CXTPReportRecordItemNumber::SetValue(double value)
{
    value_ = value;
    caption_.clear();
}

CString CXTPReportRecordItemNumber::FormatNumber(double value) const
{
    if (!format_.empty()) return Format(format_, value);
    CString text = Format("%.6f", value);
    // The point stops the search, so zeros of the whole part stay: "100.000000" becomes "100." and
    // then "100", "2.500000" becomes "2.5".
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

// What the format would round away is refused: the value is always the one that is seen.
CString CXTPReportRecordItemNumber::CheckValue(const ReportCell&, double value) const
{
    // With the format "%.2f" a typed 1.234 shows as 1.23 and is refused. A format whose result
    // does not read back as a number, say with a unit behind it, leaves nothing to compare, and
    // the value passes.
    const std::optional<double> shown = ParseTypedNumber(FormatNumber(value));
    return shown && *shown != value ? CString(framework::TooManyDecimals) : CString();
}

CString CXTPReportRecordItemNumber::OnEditChanged(const ReportCell& cell, const CString& text)
{
    const std::optional<double> number = ParseTypedNumber(text);
    if (!number) return framework::NotANumber;
    const CString refusal = CheckValue(cell, *number);
    if (refusal.empty()) SetValue(*number);
    return refusal;
}

// Some of a number's digits would read as another number.
void CXTPReportRecordItemNumber::OnDrawCaption(CDC& dc, const ReportCell& cell, const CRect& room,
                                               const ReportMetrics& metrics)
{
    if (cell.control->GetPaintManager().MeasureCaption(metrics) <= room.Width())
        return CXTPReportRecordItem::OnDrawCaption(dc, cell, room, metrics);
    ReportMetrics dots = metrics;
    dots.text = "...";
    CXTPReportRecordItem::OnDrawCaption(dc, cell, room, dots);
}

CXTPReportRecord& CXTPReportRecords::InsertAt(int index, Ptr record)
{
    // Must come before the move, which empties the pointer. It also drops the old sort key, so a
    // record that is put back is asked for a new one.
    record->MarkRemoved(false);
    return **all_.insert(all_.begin() + std::clamp(index, 0, GetCount()), std::move(record));
}

void CXTPReportRecords::RemoveAt(int index)
{
    if (!GetAt(index)) return;
    // Marked before it is erased, since the list may hold the last reference to it.
    all_[index]->MarkRemoved(true);
    all_.erase(all_.begin() + index);
}

void CXTPReportRecords::RemoveAll()
{
    for (const Ptr& record : std::exchange(all_, {}))
        record->MarkRemoved(true);
    isAnotherList_ = true;
}

int CXTPReportRecords::IndexOf(const CXTPReportRecord& record) const
{
    const auto found = std::ranges::find(all_, &record, &Ptr::get);
    return found == all_.end() ? -1 : static_cast<int>(found - all_.begin());
}

void CXTPReportRecord::MakeItems()
{
    // An override that answers true must have added an item, or the index never grows and this
    // never ends.
    while (MakeItem(*this, GetItemCount())) {
    }
}

std::optional<ReportSortKey> CXTPReportRecord::GetSortKey(int index)
{
    CXTPReportRecord alone;
    // While its items are not made, only the wanted one is, in a record that dies with this call:
    // sorting thousands by one column costs one item each. It is the first item there, whatever
    // its index here.
    if (items_.empty() && index >= 0) MakeItem(alone, index);
    const CXTPReportRecordItem* const item = items_.empty() ? alone.GetItem(0) : GetItem(index);
    return item ? std::optional(item->GetSortKey()) : std::nullopt;
}

void CXTPReportRecord::MarkRemoved(bool removed)
{
    isRemoved_ = removed;
    // On removal the key stays, because FollowFormer hands it on to the record that takes this
    // one's place.
    if (!removed) placedBy.reset();
    for (const CXTPReportRecords::Ptr& child : children_.GetAll())
        child->MarkRemoved(removed);
}
