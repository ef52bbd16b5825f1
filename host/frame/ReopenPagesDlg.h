// Asks which of the pages that the workspaces had last time are to be opened again.
#pragma once

#include "frame/TitledLink.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

#include <set>
#include <span>

class CReopenPagesDlg : public CDialog
{
public:
    // One for each slot.
    CReopenPagesDlg(CWnd* owner, std::span<const TitledLink> pages);
    ~CReopenPagesDlg() override;

    bool IsChosen(int slot) const { return chosen_.contains(slot); } // none unless it ended with OK

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    const std::vector<TitledLink> pages_;
    std::set<int> chosen_;
    CCheckListBox list_;
};
