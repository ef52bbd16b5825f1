// Lets the customer change the order and the names of the pages of a set, or of the tabs of a place.
#pragma once

#include "ui/Dialog.h"
#include "ui/Lists.h"

class CReorderDlg : public CDialog
{
public:
    struct Entry {
        CString name;
        int formerIndex = 0;
    };

    CReorderDlg(CWnd* owner, const std::vector<CString>& names);
    ~CReorderDlg() override;

    const std::vector<Entry>& GetEntries() const { return entries_; } // in their new order

protected:
    // Another template with the same ids. Only one that has the button renames.
    CReorderDlg(DialogId id, CWnd* owner, const std::vector<CString>& names, int selected);
    bool OnInitDialog() override;

private:
    void Move(int by);
    void Rename();
    void Select(int row);
    void UpdateButtons(int row);

    std::vector<Entry> entries_;
    const int selected_; // at first
    CListBox names_;
    CButton up_;
    CButton down_;
};
