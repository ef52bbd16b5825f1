// The customer's view of the history schedule: for each kind of symbols its groups, with their hours, their last and
// next run and how far they are.
#pragma once

#include "resources/dialogs/Schedule.h"
#include "settings/schedule/HistScheduler.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CHistScheduleDlg : public CXTResizeDialog
{
    using Item = dialog::HistorySchedule;

public:
    explicit CHistScheduleDlg(CHistScheduler& scheduler);
    ~CHistScheduleDlg() override { DestroyWindow(); }

    void Show(CWnd* owner);
    void RefreshGroup(const CHistSchGroup& group);
    void Reload();                            // the groups are others
    bool IsInUse() const { return isInUse_; } // a menu or a dialog is about them

protected:
    bool OnInitDialog() override;

private:
    void FillKinds();
    void ShowKind();
    void FillGroupList();
    void RefreshRow(int row);
    CHistSchGroup* GetGroup(int row) const; // null: there is no such row
    CHistSchGroup* GetChosenGroup() const { return GetGroup(list_.GetCurSel()); }

    void OnKindChosen(HTREEITEM) { FillGroupList(); }
    void OnRightClick(int row, int) { ShowGroupMenu(row); }
    void ShowGroupMenu(int row);
    void ScheduleAll();
    void ChooseTime(bool adds);
    void RemoveFromSchedule();

    CHistScheduler& scheduler_;
    bool isInUse_ = false;
    CTreeCtrl kinds_{this, Item::Kinds};
    CListCtrl list_{this, Item::Groups};
};

// The hours of one group, within those that are allowed.
class CHistScheduleTimeDlg : public CDialog
{
    using Item = dialog::HistoryTime;

public:
    CHistScheduleTimeDlg(CWnd* owner, CHistSchGroup& group, bool adds);

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    CHistSchGroup& group_;
    const bool adds_;
};

// The same hours for many groups; each takes the part that it is allowed.
class CHistDefaultSchDlg : public CDialog
{
    using Item = dialog::HistoryDefaults;

public:
    CHistDefaultSchDlg(CWnd* owner, CHistScheduler& scheduler);

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    template <class Rule>
    void Check(Rule rule);

    CHistScheduler& scheduler_;
    CCheckListBox list_{this, Item::Groups};
};
