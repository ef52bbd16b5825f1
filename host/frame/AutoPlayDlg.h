// The customer chooses the pages that take turns, their order and their times.
#pragma once

#include "frame/AutoPlayList.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CAutoPlayDlg : public CDialog
{
public:
    CAutoPlayDlg(CWnd* owner, std::vector<CAutoPlayList::Entry> offered, CAutoPlayList list);
    ~CAutoPlayDlg() override;

    const CAutoPlayList& GetList() const { return list_; }

protected:
    bool OnInitDialog() override;

private:
    void Add();
    void Remove();
    void Move(int by);
    void OnDoubleClick(int) { Add(); }
    void OnSelChange(int) { ShowSelection(); }
    void OnSecondsChanged();
    void ShowList(int selected);
    void ShowSelection();

    const std::vector<CAutoPlayList::Entry> offered_;
    CAutoPlayList list_;
    CListBox available_;
    CListBox chosen_;
    CEdit seconds_;
};
