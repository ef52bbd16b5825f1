// What a help desk asks first: the customer's computer and his connections, beside what the brokerage recommends.
#pragma once

#include "kyReport/ReportCtrl.h"
#include "resources/dialogs/Program.h"
#include "ui/Dialog.h"

struct EnvTestingData {
    CString item;
    CString value;
    CString advice;
};
std::vector<EnvTestingData> TestEnvironment(bool isLoggedIn);

class CEnvTestDlg : public CXTResizeDialog
{
    using Item = dialog::EnvironmentTest;

public:
    CEnvTestDlg(CWnd* owner, bool isLoggedIn);

protected:
    bool OnInitDialog() override;

private:
    void OpenSpeedTest(const ReportCell& cell);

    const bool isLoggedIn_;
    CRevUvezudAzev report_;
};
