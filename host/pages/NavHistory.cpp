/*
 * Keeps the records of one workspace in a vector with an index to the current one, and copies of
 * left pages as the bytes of a page file. Steps are relative to that index, so whatever adds or
 * removes records has to adjust it too.
 */
#include "pages/NavHistory.h"

#include "model/Page.h"
#include "pages/PageFiles.h"

#include <algorithm>

CNavRecord::CNavRecord(CString linkText, CString titleText) : link(std::move(linkText)), title(std::move(titleText)) {}

bool CNavRecord::KeepPages(const PageModel& pages, ModifiedLevel level)
{
    std::optional<CString> bytes = WritePageFile(pages, PagePlace::User, title);
    if (!bytes) return false;
    kept_ = std::move(*bytes);
    level_ = level;
    return true;
}

std::unique_ptr<PageModel> CNavRecord::LoadKeptPages() const
{
    return kept_.empty() ? nullptr : ReadPages(kept_, PagePlace::User, title);
}

void CNavHistory::AddRecord(const CString& link, const CString& title)
{
    const auto isSaved = [](const auto& record) { return !record->isUnsaved; };
    // With A, B, C, D, B current and only D unsaved, C goes, D moves up behind B and the new
    // record follows it.
    records_.erase(std::remove_if(records_.begin() + (current_ + 1), records_.end(), isSaved), records_.end());
    const auto oldest = std::ranges::find_if(records_, isSaved);
    // If all records are unsaved none is dropped, and the list grows beyond its capacity.
    if (std::ssize(records_) >= kCapacity && oldest != records_.end()) records_.erase(oldest);
    current_ = static_cast<int>(records_.size());
    records_.push_back(std::make_unique<CNavRecord>(link, title));
}

void CNavHistory::Clear()
{
    records_.clear();
    current_ = -1;
}

CNavRecord* CNavHistory::GetRecord(int steps) const
{
    const int index = current_ + steps;
    return index >= 0 && index < std::ssize(records_) ? records_[index].get() : nullptr;
}

// Compares addresses only, so a record that is gone, or null, gives no steps.
std::optional<int> CNavHistory::GetStepsTo(const CNavRecord* record) const
{
    const auto found = std::ranges::find(records_, record, &std::unique_ptr<CNavRecord>::get);
    if (found == records_.end()) return {};
    return static_cast<int>(found - records_.begin()) - current_;
}

std::optional<int> CNavHistory::FindUnsaved() const
{
    for (const auto& record : records_) {
        if (record->isUnsaved && record.get() != GetCurrent()) return GetStepsTo(record.get());
    }
    return {};
}

void CNavHistory::Move(int steps)
{
    if (CanGo(steps)) current_ += steps;
}

void CNavHistory::Remove(int steps)
{
    if (!CanGo(steps)) return;
    records_.erase(records_.begin() + (current_ + steps));
    // What lay behind the removed record moved down by one. Removing the current one makes the one
    // before it current, or none if it was the first.
    if (steps <= 0) --current_;
}

std::vector<CString> CNavHistory::GetList(int direction) const
{
    std::vector<CString> captions;
    for (int steps = 1; steps <= kListLimit && CanGo(steps * direction); ++steps)
        captions.push_back(GetRecord(steps * direction)->GetCaption());
    return captions;
}
