// The window that lists the brokerage's messages.
#pragma once

#include "resources/dialogs/Program.h"
#include "services/Pushes.h"
#include "ui/Dialog.h"
#include "ui/ReportControl.h"

void ShowMessageBoard();                              // in front, if it is open already
void AddToMessageBoard(const ServerMessage& message); // if it is open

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
