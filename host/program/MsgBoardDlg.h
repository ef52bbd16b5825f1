// The brokerage's messages: a file for each day, which stays for a week, and the window that lists them.
#pragma once

#include "resources/dialogs/Program.h"
#include "services/Pushes.h"
#include "ui/Dialog.h"
#include "ui/ReportControl.h"

// Also while nobody looks at the board, or no notice may be shown.
void KeepMessage(const ServerMessage& message);
std::vector<ServerMessage> LoadMsgRecords();
void ShowMessageBoard(); // in front, if it is open already

class CMsgBoardDlg : public CXTResizeDialog
{
    using Item = dialog::MessageBoard;

public:
    explicit CMsgBoardDlg(CWnd* owner);
    ~CMsgBoardDlg() override;

    void AddMessages(const std::vector<ServerMessage>& messages);
    CXTPReportControl& GetReport() { return report_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override { DestroyWindow(); }
    void OnCancel() override { DestroyWindow(); }

private:
    void OpenHistory();

    CXTPReportControl report_;
};
