// Editing in place. The edit belongs to a record, not to a row: it moves with that, and ends when that is gone.
#include "core/Thread.h"
#include "ui/ClickAside.h"
#include "ui/DC.h"
#include "ui/Menu.h"
#include "ui/ReportControl.h"
#include "ui/ReportTexts.h"
#include "ui/Seen.h"
#include "ui/inside/Presses.h"

namespace
{
// In milliseconds, for the timer that takes the refusal away.
constexpr int kRefusalTime = 6000;
constexpr int kF2 = VK_F1 + 1, kF4 = VK_F1 + 3;

bool CanType(const ReportCell& cell)
{
    return cell.item && cell.item->ReactsToUser(cell) && cell.item->TakesText(cell);
}
} // namespace

// Does nothing while another edit is open, so callers commit that first. Scrolling to the cell may
// move it, so it is fetched anew for its rectangle, and the edit is given up if another item is
// there by now.
void CXTPReportControl::EditItem(const ReportCell& wanted)
{
    if (IsEditing() || !CanType(wanted)) return;
    ClearRefusal();
    focusedItem_ = wanted.GetItemIndex();
    EnsureVisible(wanted.row);
    FocusColumn(0);
    const ReportCell cell = GetCell(wanted.row, focusedItem_);
    if (cell.item != wanted.item) return;

    const CXTPReportRecordItemEditOptions& options = std::as_const(*cell.item).GetEditOptions(cell);
    const ControlStyle style{.right = cell.column->alignment == DT_RIGHT,
                             .center = cell.column->alignment == DT_CENTER};
    const ControlKind kind = cell.item->GetNumber() ? ControlKind::Figures : ControlKind::Edit;
    if (!edit_.Create(*this, {.kind = kind, .id = kEdit.value, .rect = cell.rect, .style = style})) return;
    // Set only once the window exists, so a failed Create leaves IsEditing false.
    edited_ = cell;
    edit_.SetFont(painter_->GetTextFont());
    edit_.SetColors(painter_->colors.text, painter_->colors.ground);
    edit_.SetWindowText(cell.item->GetEditText());
    edit_.SetLimitText(options.maxLength);
    edit_.SetFocus();
    edit_.SelectAll();
}

void CXTPReportControl::PlaceEdit()
{
    if (!edited_) return;
    // A virtual record has no row of its own to be found by, so there the edit stays with its row
    // number.
    const ReportCell now = GetCell(IsVirtualMode() ? edited_->row : FindRow(*edited_->record), edited_->GetItemIndex());
    // Gone, hidden or scrolled out of sight: what was typed is dropped, not entered.
    if (now.item != edited_->item || now.rect.IsEmpty()) return CancelEdit();
    edited_ = now;
    // Cut to the report's area, else a row that is half scrolled out would put the edit over the
    // header or footer.
    edit_.MoveWindow(Intersect(now.rect, GetReportRect()));
}

void CXTPReportControl::CancelEdit()
{
    // Emptied before the focus moves and the window goes, so an OnEditLeft or a second CancelEdit
    // that comes meanwhile finds nothing to do.
    if (!std::exchange(edited_, {})) return;
    if (GetFocusIn(*GetTopLevel()) == &edit_) SetFocus(); // he may work in another window by now
    edit_.DestroyWindow();
}

bool CXTPReportControl::CommitEdit()
{
    if (!edited_) return HasBeenRead(refusedAt_); // else he believes that it was taken
    // Cell and text are copied first, as CancelEdit empties the one and destroys the window that
    // holds the other.
    const ReportCell cell = *edited_;
    const CString text = edit_.GetWindowText();
    CancelEdit();
    return EnterText(cell, text);
}

void CXTPReportControl::OnEditLeft()
{
    if (!edited_) return;
    // The old value is read before the commit changes it. OnCutOff puts it back if need be, until
    // the keyboard returns to the report and OnSetFocus forgets it.
    LeftEdit left{*edited_, edited_->item->GetEditText()};
    const WndPtr<CWnd> self(this);
    CommitEdit();
    if (self) leftEdit_ = std::move(left);
}

// Once the keyboard has gone, the record has what he had typed by then.
void CXTPReportControl::OnCutOff()
{
    // Still open: nothing has reached the record yet, so dropping the edit is enough.
    if (edited_) {
        const ReportCell cell = *edited_;
        CancelEdit();
        return Refuse(cell, framework::EntryCutOff);
    }
    const std::optional<LeftEdit> left = std::exchange(leftEdit_, {});
    if (!left || IsVirtualMode()) return;
    const ReportCell cell = GetCell(FindRow(*left->cell.record), left->cell.GetItemIndex());
    if (!cell.item) return;
    // The old value goes the same way as a typed one, with the parent's check and its notice. The
    // row is looked up anew, as the record may have moved since.
    EnterText(cell, left->before);
    Refuse(cell, framework::EntryCutOff);
}

bool CXTPReportControl::CommitTicks()
{
    if (HasBeenRead(missedAt_)) return CommitEdit();
    // Rows may have gone since the click: with lastFocused_ 9 and 5 rows left, the refusal stands
    // at row 4.
    Refuse(GetCell(std::min(lastFocused_, GetRowCount() - 1), focusedItem_), framework::RowsChanged);
    return false;
}

// The parent is asked first, then the item, and the first answer that is not empty refuses the
// text. An unchanged text or a removed record counts as taken, and nobody is told. The cell must
// have an item.
bool CXTPReportControl::EnterText(const ReportCell& cell, const CString& text)
{
    const WndPtr<CWnd> self(this);
    const CString before = cell.item->GetEditText();
    if (text == before || cell.record->IsRemoved()) return true;

    CString refusal = NotifyParent(RN_CHECKEDIT(cell, text));
    // The parent may have destroyed the report in its handler, so no member is touched after that.
    if (!self) return false;
    if (refusal.empty()) refusal = cell.item->OnEditChanged(cell, text);
    if (!refusal.empty()) Refuse(cell, refusal);
    else if (cell.item->GetEditText() != before) Notify(RN_VALUECHANGED, cell);
    // Asks the member, not the local text, so a Refuse from a handler of RN_VALUECHANGED makes
    // this false too.
    return self && refusal_.empty();
}

void CXTPReportControl::Refuse(const ReportCell& cell, const CString& reason)
{
    // There is one refusal at a time: a new one replaces the last and starts its time afresh.
    refusal_ = reason;
    refused_ = cell;
    refusedAt_ = GetTickCount();
    refusalEnd_.StartOnce(kRefusalTime);
    RedrawControl();
}

void CXTPReportControl::ClearRefusal()
{
    if (refusal_.empty()) return;
    // Must come before the text is cleared, as GetRefusalRect is empty without one. The time and
    // cell of the refusal are kept, for HasReadRefusal still asks for them.
    Presses::Get().OnChange(GetRefusalRect().Offset(ClientToScreen({}))); // what it has covered comes to light
    refusal_.clear();
    RedrawControl();
}

// Else he believes that the row has what he typed. There he may type it anew at once.
bool CXTPReportControl::HasReadRefusal(const ReportCell& cell) const
{
    const bool isForText = cell.item && cell.item->TakesText(cell);
    return isForText || cell.record != refused_.record || HasBeenRead(refusedAt_);
}

// Before a dialog around it takes Enter, Escape and Tab for its own, a frame the keys of its commands, and a page
// what is typed.
bool CXTPReportControl::PreTranslateMessage(const Msg& msg)
{
    // Tells whether the character ends here. Only the last way hands it on to OnChar.
    const auto takes = [this](const CString& text) {
        const ReportCell cell = GetFocusedCell();
        if (cell.item && cell.item->HasLetter(text)) return true;
        // He believes that he is in the field that he has clicked. Elsewhere it would begin a code.
        if (cell.row < 0 && !HasLookedSince(missedAt_) && CanType(GetCell(lastFocused_, focusedItem_))) return true;
        if (!CanType(cell) && !((text == "+" || text == "-") && IsExpanded(cell.row).has_value())) return false;
        OnChar(text);
        return true;
    };
    if (const auto* const typed = msg.Get(WM_CHAR)) return HasFocus() && takes(std::get<0>(*typed));
    const auto* const arguments = msg.Get(WM_KEYDOWN);
    if (!arguments) return false;
    const Key key = std::get<0>(*arguments);
    if (IsEditing()) return OnEditKey(key);
    const ReportCell cell = GetFocusedCell();
    // Called for OnBeforeDraw alone, so that the item is that of this row before it is asked what
    // it takes.
    if (cell.item) GetMetrics(cell);
    if (key.code == VK_ADD || key.code == VK_SUBTRACT)
        return !key.held.control && !key.held.alt && takes(key.code == VK_ADD ? "+" : "-");
    const bool opensEdit = (key.code == VK_RETURN || key.code == kF2) && CanType(cell);
    // Alt with Down, or F4 without Alt; Alt+F4 is left alone. If the cell is out of sight the key
    // only scrolls to it, as the list needs a place to hang from.
    const bool drops = key.code == (key.held.alt ? VK_DOWN : kF4) && cell.item && cell.item->ReactsToUser(cell);
    if (opensEdit) EditItem(cell);
    else if (drops && cell.rect.IsEmpty()) EnsureVisible(cell.row);
    else if (drops) ShowChoices(cell);
    return opensEdit || drops;
}

bool CXTPReportControl::OnEditKey(Key key)
{
    switch (key.code) {
    case VK_ESCAPE: CancelEdit(); return true;
    case VK_RETURN: CommitEdit(); return true;
    case VK_TAB:
        // After a refusal he stays at this cell, but the key is taken all the same, else a dialog
        // would move the focus on.
        if (CommitEdit()) EditNext(key.held.shift ? -1 : 1);
        return true;
    case VK_UP:
    case VK_DOWN:
        if (CommitEdit()) OnKeyDown(key);
        return true;
    default: return false;
    }
}

void CXTPReportControl::EditNext(int step)
{
    const int count = static_cast<int>(places_.size());
    // Cells are counted through all rows: with 4 columns, row 2 and place 3 give 11, and the next,
    // 12, is row 3, place 0. The search ends at the first and last cell without starting over.
    // Without columns the limit is 0, so nothing is divided by it.
    const int start = focusedRow_ * count + FindPlace(focusedItem_);
    for (int next = start + step; next >= 0 && next < GetRowCount() * count; next += step) {
        const ReportCell cell = GetCell(next / count, places_[next % count].column->itemIndex);
        if (!CanType(cell)) continue;
        // He has not seen this row beside his own, so it is not opened for typing, which could end
        // up in the wrong record.
        if (!HasNeighbourBeenSeen(cell.row)) return SelectClicked(cell.row, {}, IgnorePress());
        SetFocusedRow(cell.row);
        return EditItem(cell);
    }
}

// Rows may come and go while the list is open.
void CXTPReportControl::ShowChoices(const ReportCell& cell)
{
    if (!cell.item) return;
    GetMetrics(cell); // in virtual mode this makes the item that of this row
    if (!cell.item->ReactsToUser(cell)) return;
    // The copy keeps the order in which the menu was numbered, while choices_ may change under the
    // open menu. The third choice is command 10002, which leads back to index 2.
    const std::vector<ReportChoice> choices = choices_ = cell.item->GetChoices(cell);
    CMenu menu;
    chosen_ = -1;
    for (int index = 0; index < std::ssize(choices); ++index) {
        menu.Append(EscapeMenuText(choices[index].text), {kChoices.first + index});
        if (cell.item->IsChosen(choices[index])) chosen_ = index;
    }
    if (menu.IsEmpty()) return;

    const WndPtr<CWnd> self(this);
    const std::optional<CommandId> command =
        menu.ChooseFromPopupMenu(ClientToScreen({cell.rect.left, cell.rect.bottom}), *this);
    if (!self || !command) return;
    // Emptied while the menu was open: what he chose from no longer holds.
    if (choices_.empty()) return Refuse(cell, framework::RowsChanged);
    if (command->value - kChoices.first == chosen_ || cell.record->IsRemoved()) return;
    // The record may have moved while the menu was open, so its row is looked up again.
    const ReportCell now = GetCell(IsVirtualMode() ? cell.row : FindRow(*cell.record), cell.GetItemIndex());
    if (now.item != cell.item) return;
    // Painting under the open menu may have filled a virtual item for another row, so it is
    // readied again before it takes the choice.
    GetMetrics(now);
    now.item->OnChosen(now, choices[command->value - kChoices.first]);
}
