// Which rows a report has, and in which order.
#include "ui/ClickAside.h"
#include "ui/Pointer.h"
#include "ui/ReportControl.h"

#include <map>
#include <unordered_set>

CXTPReportControl::CXTPReportControl() : painter_(std::make_shared<CXTPReportPaintManager>())
{
    using Me = CXTPReportControl;
    On(kVertical, WM_VSCROLL, &Me::OnVScroll);
    On(kHorizontal, WM_HSCROLL, &Me::OnHScroll);
    On(kEdit, EN_KILLFOCUS, &Me::OnEditLeft);
    On(kChoices, [] {}).When(&Me::CanChoose).Checked(&Me::IsChosen);
    On(WM_CLICKEDASIDE, &Me::SetFocus);
}

CXTPReportControl::~CXTPReportControl() = default;

bool CXTPReportControl::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create(
        {.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true});
}

bool CXTPReportControl::OnCreate()
{
    if (!vertical_.Create(*this, kVertical.value) || !horizontal_.Create(*this, kHorizontal.value)) return false;
    Populate();
    return true;
}

void CXTPReportControl::Notify(const ReportNotice& notice, const ReportCell& cell)
{
    // Redrawn first, while the row number still fits: a handler may rearrange the rows.
    RedrawRow(cell.row);
    NotifyParent(notice(cell));
}

void CXTPReportControl::SetPaintManager(std::shared_ptr<CXTPReportPaintManager> painter)
{
    painter_ = std::move(painter);
    Populate();
}

void CXTPReportControl::SetOptions(const Options& options)
{
    options_ = options;
    RecalcLayout();
}

void CXTPReportControl::SetVirtualMode(RecordPtr record, int rowCount)
{
    virtualRecord_ = std::move(record);
    virtualCount_ = std::max(rowCount, 0);
    Populate();
}

void CXTPReportControl::SetSortOrder(int itemIndex, int order)
{
    sortItem_ = itemIndex;
    sortOrder_ = order;
    // With keepsPlaces Sort would go on using the keys of the former column. Only the top records
    // are sorted, so the ones below them need no reset.
    for (const RecordPtr& record : records_.GetAll())
        record->placedBy.reset();
    // Nothing is held here even with the mouse over the list, since a new order is what was asked
    // for.
    Arrange(false);
}

void CXTPReportControl::SetGroupColumn(int itemIndex)
{
    groupItem_ = itemIndex;
    Populate();
}

void CXTPReportControl::SetPinnedRows(int first, int last)
{
    pinnedFirst_ = std::max(first, 0);
    pinnedLast_ = std::max(last, 0);
    Populate();
}

int CXTPReportControl::GetRowCount() const { return IsVirtualMode() ? virtualCount_ : static_cast<int>(rows_.size()); }

CXTPReportRecord* CXTPReportControl::GetRowRecord(int row) const
{
    // The title of a group is a row too, but has no record, so null does not prove that the row is
    // missing.
    if (row < 0 || row >= GetRowCount()) return nullptr;
    return IsVirtualMode() ? virtualRecord_.get() : rows_[row].record.get();
}

int CXTPReportControl::FindRow(const CXTPReportRecord& record) const
{
    const auto found = std::ranges::find(rows_, &record, [](const Row& row) { return row.record.get(); });
    return found == rows_.end() ? -1 : static_cast<int>(found - rows_.begin());
}

void CXTPReportControl::Populate()
{
    // The mark is used up here: only the first Populate after RemoveAll ignores the places of the
    // old list.
    const bool isAnotherList = std::exchange(records_.isAnotherList_, false);
    Arrange(options_.keepsPlaces && !isAnotherList && IsMouseOver(*this));
}

void CXTPReportControl::Arrange(bool holds)
{
    // The order of these steps matters. The old rows are taken out first, then FollowFormer puts
    // new records in place of their former ones there, so that MakeRows can hold those places and
    // KeepPlaces can find focus, selection and scroll position again.
    std::vector<Row> before = std::exchange(rows_, {});
    FollowFormer(before);
    MakeRows(holds ? before : std::vector<Row>());
    if (IsVirtualMode()) {
        // Nobody knows what a row's number stands for now, so a click, an edit or a choice begun on it is given up.
        if (pressed_ && pressed_->row >= 0) pressed_.reset();
        CancelEdit();
        choices_.clear();
        // When the count shrinks from 10 to 6, the selected rows 6 to 9 drop out and a focus on 8
        // moves to 5; with no rows it becomes -1.
        selected_.erase(selected_.lower_bound(virtualCount_), selected_.end());
        focusedRow_ = std::min(focusedRow_, virtualCount_ - 1);
    } else {
        KeepPlaces(before);
        if (edited_) EnsureVisible(FindRow(*edited_->record));
    }
    anchorRow_ = focusedRow_;
    SetBarColors();
    RecalcLayout();
}

// A record that has been made anew stands for its former one from now on. Of several with one name, each for the next.
void CXTPReportControl::FollowFormer(std::vector<Row>& before)
{
    // Each name leads to the slot in the old rows, so writing through the pointer changes the row
    // itself. The old rows must not grow or shrink meanwhile.
    std::multimap<CString, RecordPtr*> gone;
    for (Row& row : before)
        if (nameRecord && row.record && row.record->IsRemoved()) gone.emplace(nameRecord(*row.record), &row.record);
    // An empty name stands for no one, so such a record gets no successor.
    gone.erase(CString());
    const auto follow = [&](const auto& self, const CXTPReportRecords& records) -> void {
        for (const RecordPtr& record : records.GetAll()) {
            // Also keeps nameRecord from being called where none is set, since then nothing was
            // collected.
            if (gone.empty()) return;
            if (const auto former = gone.extract(nameRecord(*record))) {
                // With the old key and the old room for a preview the new record sorts and
                // measures like its former one, and its row does not jump.
                record->placedBy = (*former.mapped())->placedBy;
                record->hasPreview = (*former.mapped())->hasPreview;
                // Both comparisons need the former record and so must come before the slot is
                // overwritten.
                if (refused_.record == *former.mapped()) refused_.record = record;
                if (leftEdit_ && leftEdit_->cell.record == *former.mapped()) leftEdit_->cell.record = record;
                *former.mapped() = record;
            }
            self(self, record->GetChilds());
        }
    };
    follow(follow, records_);
}

// At the very top it stays there, so that new records come into sight. The focus ends with its record: no key reaches
// another one before he has gone there.
void CXTPReportControl::KeepPlaces(const std::vector<Row>& before)
{
    const auto recordOf = [&](int row) {
        return row >= 0 && row < std::ssize(before) ? before[row].record.get() : nullptr;
    };
    const auto follow = [&](int row) { // where it has gone, the next one that is left
        for (int next = row; recordOf(next); ++next) {
            // The row's own record may be a removed one that is still held; those after it must be
            // alive. If row 3 has gone and 4 is only held, the search goes on to 5. At a group's
            // title or the end it gives up and keeps the number, at most the row count.
            const int now = next == row || !recordOf(next)->IsRemoved() ? FindRow(*recordOf(next)) : -1;
            if (now >= 0) return now;
        }
        return std::min(row, GetRowCount());
    };
    const CXTPReportRecord* const focused = recordOf(focusedRow_);
    const bool hasGone = focused && FindRow(*focused) < 0;
    // Remembers where the lost focus was, while focusedRow_ itself becomes -1.
    lastFocused_ = follow(hasGone ? focusedRow_ : lastFocused_);
    focusedRow_ = hasGone ? -1 : std::min(follow(focusedRow_), GetRowCount() - 1);
    if (topRow_ > pinnedFirst_) topRow_ = follow(topRow_);
    refused_.row = refused_.record ? FindRow(*refused_.record) : -1;

    std::unordered_set<const CXTPReportRecord*> chosen;
    // Numbers become records and then numbers again: a selected record that moves from row 2 to
    // row 5 stays selected there. The old rows keep these records alive, so an address cannot come
    // to mean another one. Titles of groups drop out as null.
    for (const int row : std::exchange(selected_, {}))
        chosen.insert(recordOf(row));
    chosen.erase(nullptr);
    for (int row = 0; !chosen.empty() && row < GetRowCount(); ++row) {
        if (chosen.erase(rows_[row].record.get())) selected_.insert(row);
    }
}

// No event tells it when he leaves from a scroll bar, or from what lay over the list.
void CXTPReportControl::AwaitRelease()
{
    constexpr int kOften = 100;
    release_.Start(kOften);
}

void CXTPReportControl::Release()
{
    if (IsMouseOver(*this)) return;
    // Stopped before Populate, which may start the wait again if the mouse has come back.
    release_.Stop();
    Populate();
    if (const auto yielding = std::exchange(heldFit_, {})) FitColumns(Fit::Wider, *yielding);
}

void CXTPReportControl::MakeRows(const std::vector<Row>& held)
{
    hasBranches_ = false;
    if (IsVirtualMode()) return;
    const std::vector<RecordPtr>& all = records_.GetAll();
    const auto first = all.begin() + std::min(pinnedFirst_, records_.GetCount());
    // The pinned parts may overlap. Of 3 records with 2 pinned at each end, first is 2 and the end
    // would be 1; max makes it 2, so that each record lands in exactly one part.
    const auto last = std::max(first, all.end() - std::min(pinnedLast_, records_.GetCount()));
    const std::vector<RecordPtr> sorted = Sort({first, last}, sortItem_, sortOrder_);
    const std::vector<RecordPtr> placed = held.empty() ? sorted : Hold(sorted, held);
    // While rows are held a preview that came or went changes no height; the room follows once
    // nothing is held.
    for (const RecordPtr& record : sorted)
        if (held.empty()) record->hasPreview = !record->preview.empty();
    const auto hasItsRoom = [](const RecordPtr& record) { return record->hasPreview != record->preview.empty(); };
    // Something still differs from how it should stand, so Release has to arrange it once the
    // mouse has left.
    if (placed != sorted || !std::ranges::all_of(sorted, hasItsRoom)) AwaitRelease();
    rows_.reserve(all.size());
    AddRows({all.begin(), first}, 0);
    if (groupItem_ < 0) AddRows(placed, 0);
    else AddGroups(Sort(sorted, groupItem_, groupItem_ == sortItem_ && sortOrder_ ? sortOrder_ : 1));
    AddRows({last, all.end()}, 0);
}

// He works down the rows, and none moves under his hand while the mouse is over the list, or over a box that lies
// there: what has gone keeps its room, greyed, and what comes stands at the end.
std::vector<CXTPReportControl::RecordPtr> CXTPReportControl::Hold(const std::vector<RecordPtr>& sorted,
                                                                  const std::vector<Row>& held) const
{
    std::unordered_set<RecordPtr> coming(sorted.begin(), sorted.end());
    std::vector<RecordPtr> placed;
    for (const auto& [record, level, group] : held)
        if (record && level == 0 && (coming.erase(record) > 0 || record->IsRemoved())) placed.push_back(record);
    // The gap is as wide as the number of records not placed yet, which requires that each is in
    // the list only once. With B, X, A held, X removed and A, B, C sorted, the result is B, X, A,
    // C, or C, B, X, A if new ones come first.
    const auto place = placed.insert(options_.beginsWithNew ? placed.begin() : placed.end(), coming.size(), nullptr);
    std::ranges::copy_if(sorted, place, [&](const auto& each) { return coming.contains(each); });
    return placed;
}

// Equal ones keep their order in both directions; records without the item come last.
std::vector<CXTPReportControl::RecordPtr> CXTPReportControl::Sort(std::vector<RecordPtr> records, int itemIndex,
                                                                  int order) const
{
    if (order == 0) return records;
    // With keepsPlaces a key once asked for stays, so a changed value does not move its row until
    // SetSortOrder clears the keys.
    for (const RecordPtr& record : records)
        if (!options_.keepsPlaces || !record->placedBy) record->placedBy = record->GetSortKey(itemIndex);
    std::ranges::stable_sort(records, [order](const RecordPtr& a, const RecordPtr& b) {
        if (!a->placedBy || !b->placedBy) return a->placedBy && !b->placedBy;
        // Downwards the operands change sides; turning the result round instead would call equal
        // records unequal and break the sort.
        return order > 0 ? *a->placedBy < *b->placedBy : *b->placedBy < *a->placedBy;
    });
    return records;
}

void CXTPReportControl::AddRows(const std::vector<RecordPtr>& records, int level)
{
    for (const RecordPtr& record : records) {
        // A filtered record takes all below it along, even children that are not filtered
        // themselves.
        if (record->IsFiltered()) continue;
        rows_.push_back({record, level});
        if (record->GetChilds().GetCount() == 0) continue;
        // Set for closed records too, since they can be opened.
        hasBranches_ = true;
        if (record->isExpanded) AddRows(record->GetChilds().GetAll(), level + 1);
    }
}

void CXTPReportControl::AddGroups(const std::vector<RecordPtr>& records)
{
    // Empty at first, which differs even from an empty caption, so the first group always gets its
    // title.
    std::optional<CString> group;
    for (const RecordPtr& record : records) {
        if (record->IsFiltered()) continue;
        const CXTPReportRecordItem* const item = record->GetItem(groupItem_);
        const CString caption = item ? item->GetGroupCaption() : CString();
        // A title comes only where the caption changes: a, a, b gives titles before the first and
        // the third. Filtered records were skipped before, so a group with nothing else has no
        // title.
        if (std::exchange(group, caption) != caption) rows_.push_back({.group = caption});
        if (!closedGroups_.contains(caption)) AddRows({record}, 0);
    }
}

std::optional<bool> CXTPReportControl::IsExpanded(int row) const
{
    if (row < 0 || row >= std::ssize(rows_)) return {};
    const Row& shown = rows_[row];
    // Groups are open unless listed as closed, and are known by caption, so their state outlasts
    // the rebuilding of the rows.
    if (!shown.record) return !closedGroups_.contains(shown.group);
    return shown.record->GetChilds().GetCount() > 0 ? std::optional(shown.record->isExpanded) : std::nullopt;
}

void CXTPReportControl::Expand(int row, bool expand)
{
    // Goes on only if the row is in the opposite state. A row that cannot open, or does not exist,
    // gives an empty optional, which differs from both, so the index below is valid.
    if (IsExpanded(row) != !expand) return;
    if (rows_[row].record) rows_[row].record->isExpanded = expand;
    else if (expand) closedGroups_.erase(rows_[row].group);
    else closedGroups_.insert(rows_[row].group);
    Populate();
}

void CXTPReportControl::SortBy(const ReportCell& title)
{
    if (!title.column || !title.column->isSortable) return;
    const int before = title.GetItemIndex() == sortItem_ ? sortOrder_ : 0;
    // Set before the rows are arranged, or KeepPlaces would scroll after the record that was on
    // top.
    topRow_ = 0;
    // Clicks on one title go 1, -1 and then 0 if the report can be unsorted, else 1 again; another
    // column starts at 1.
    SetSortOrder(title.GetItemIndex(), before > 0 ? -1 : before < 0 && options_.canBeUnsorted ? 0 : 1);
    OnSorted(title);
}
