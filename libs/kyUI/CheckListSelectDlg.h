// Lets the user tick at least one of some named things.
#pragma once

#include "ui/Dialog.h"
#include "ui/Lists.h"

#include <functional>

class CCheckListSelectDlg : public CDialog
{
public:
    enum class State { Disabled = -1, Unchecked, Checked };

    explicit CCheckListSelectDlg(CWnd* owner);
    ~CCheckListSelectDlg() override;

    void SetItems(std::vector<std::pair<CString, State>> items) { items_ = std::move(items); }
    // Called when he confirms with nothing ticked; the dialog stays open.
    void SetEmptyChoiceHandler(std::function<void()> handler) { onEmptyChoice_ = std::move(handler); }
    // All that are not disabled; once he has changed something, only the ticked ones.
    std::vector<std::pair<CString, bool>> GetResults() const;

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    CCheckListBox list_;
    std::vector<std::pair<CString, State>> items_;
    std::function<void()> onEmptyChoice_;
    bool isChanged_ = false;
};
