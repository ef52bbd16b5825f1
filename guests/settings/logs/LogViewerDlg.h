// Today's log of the program, the newest line first, while it is written; or another day's.
#pragma once

#include "resources/dialogs/Program.h"
#include "settings/logs/LogReader.h"
#include "ui/Dialog.h"
#include "ui/DialogKeys.h"
#include "ui/Lists.h"
#include "ui/Timer.h"

class CLogViewerDlg : public CXTResizeDialog, public ITakesEnter
{
    using Item = dialog::LogViewer;

public:
    CLogViewerDlg();

    void Show(CWnd* owner); // in front, if it is open already

protected:
    bool OnInitDialog() override;
    bool OnEnter() override;

private:
    void Follow();
    void OpenFile();
    void OpenLog(const CString& path);
    void Reload();
    void ShowNewLines();
    void TakeFilter();
    void Sort(int column);

    CTimer look_{this, &CLogViewerDlg::Follow};
    CLogReader log_;
    bool followsDay_ = true;    // else the customer has chosen a file
    bool isFolderGone_ = false; // told once; it may come back, or he opens another file
    LogFilter filter_;
    int sortColumn_ = -1; // -1: as they come
    bool isAscending_ = true;
    std::vector<LogEntry> entries_; // the newest first, as many as are shown
    CListCtrl list_{this, Item::Entries};
    CComboBox level_{this, Item::Level};
    CEdit source_{this, Item::Source};
    CEdit limit_{this, Item::Limit};
};
