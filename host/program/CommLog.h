// What happened to the connections today: a file for each day and connection, and a window that shows it.
#pragma once

#include "core/File.h"
#include "resources/dialogs/Program.h"
#include "services/Front.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

struct CCommLogEntry {
    CTime time;
    CString text;
};

class CCommLog
{
public:
    explicit CCommLog(Connection connection) : connection_(connection) {}

    void Add(const CCommLogEntry& entry);
    std::vector<CCommLogEntry> Load() const; // today's, the oldest first

private:
    Connection connection_;
    CFile file_; // stays open: to flush it for each entry would hold the windows up
    int date_ = 0;
};

class CCommLogDlg : public CXTResizeDialog
{
    using Item = dialog::CommunicationLog;

public:
    CCommLogDlg(CWnd* owner, Connection connection);

    void Show(); // in front, if it is open already
    void Add(const CString& text);

protected:
    bool OnInitDialog() override;

private:
    void ShowEntries();
    void ShowEntry(const CCommLogEntry& entry);
    void OnColumnClick(int column);

    Connection connection_;
    CCommLog log_;
    bool isNewestFirst_ = false;
    CListCtrl entries_{this, Item::Entries};
};
