// The title set that one table shows, and what the table asks about it.
#pragma once

#include "kyTitle/Title.h"

class CTitleHolder
{
public:
    explicit CTitleHolder(const CKYTitleMgr& manager) : manager_(&manager) {}

    // The manager's default takes the place of one that it lacks.
    void SelectByIndex(int index) { Hold(manager_->GetTitle(index)); }
    void SelectByID(const CString& id) { Hold(manager_->GetTitle(id)); }

    const CKYTitleMgr& GetManager() const { return *manager_; }
    const CString& GetID() const { return held_.GetID(); }
    int GetTitleCount() const { return held_.GetCount(); }
    int GetCycleTime() const { return held_.GetCycleTime(); }
    int GetUsedSlotCount() const; // how many fields take turns in its fullest column
    bool HasField(int field) const;

    // The field of a column in this turn, or else in the nearest earlier one; 0 without any.
    int GetTitleFieldValue(int slot, int column) const;
    CString GetTitleFieldText(int slot, int column) const;

    // What the customer has changed since it was selected.
    struct Comparison {
        bool isEqual = false; // neither, when the manager has lost it
        bool cycleChanged = false;
        bool fieldsChanged = false;
    };
    Comparison CompareWithManager() const;

private:
    void Hold(const std::shared_ptr<const CKYTitle>& title) { held_ = title ? *title : manager_->GetDefault(); }

    const CKYTitleMgr* manager_;
    CKYTitle held_;
};
