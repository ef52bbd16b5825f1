/*
 * Answers a table's questions from its own copy of a title set, so edits in the manager take
 * effect only when the table selects again.
 */
#include "kyTitle/TitleHolder.h"

int CTitleHolder::GetUsedSlotCount() const
{
    int count = 0;
    KYTitleField field;
    for (int column = 0; held_.GetTitleField(column, field); ++column) {
        // Starts behind the slots counted so far: {2, -1, -1} makes the count 1, then {78, 79, -1}
        // raises it to 2.
        for (int slot = count; slot < std::ssize(field.values); ++slot) {
            if (field.values[slot] > 0) count = slot + 1;
        }
    }
    return count;
}

bool CTitleHolder::HasField(int field) const
{
    KYTitleField each;
    for (int column = 0; field > 0 && held_.GetTitleField(column, each); ++column) {
        if (std::ranges::count(each.values, field) > 0) return true;
    }
    return false;
}

int CTitleHolder::GetTitleFieldValue(int slot, int column) const
{
    KYTitleField field;
    if (slot >= std::ssize(field.values) || !held_.GetTitleField(column, field)) return 0;
    // Slot 2 of {78, 79, -1} falls back to slot 1 and gives 79.
    while (slot >= 0 && field.values[slot] < 1)
        --slot;
    return slot < 0 ? 0 : field.values[slot];
}

CString CTitleHolder::GetTitleFieldText(int slot, int column) const
{
    const int field = GetTitleFieldValue(slot, column);
    return field == 0 ? CString() : manager_->GetFieldName(field);
}

CTitleHolder::Comparison CTitleHolder::CompareWithManager() const
{
    const std::shared_ptr<const CKYTitle> now = manager_->GetTitle(held_.GetID());
    if (!now) return {};
    // A new name alone makes isEqual false and leaves both flags false.
    return {.isEqual = *now == held_,
            .cycleChanged = now->GetCycleTime() != held_.GetCycleTime(),
            .fieldsChanged = now->GetFieldList() != held_.GetFieldList()};
}
