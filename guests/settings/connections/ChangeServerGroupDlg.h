// Moves the customer's login to another server group, and says how far that is.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "resources/dialogs/Login.h"
#include "services/ServerGroupChange.h"
#include "ui/Dialog.h"
#include "ui/Timer.h"

class CChangeServerGroupDlg : public CDialog
{
    using Item = dialog::ServerGroup;

public:
    explicit CChangeServerGroupDlg(CWnd* owner) : CDialog(Item::Id, owner) {}

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    CComboBox list_{this, Item::Groups};
    std::vector<ServerGroupName> groups_; // in the order of the list
};

// Stays for a moment after the data flow again.
class CServerGroupProgressDlg : public CDialog
{
    using Item = dialog::ServerGroupProgress;

public:
    CServerGroupProgressDlg() : CDialog(Item::Id) {}

    void Begin(CWnd* owner, const CString& group);
    void SetConnState(ConnectState state);

protected:
    void OnOK() override {}

private:
    void Show(TextId pattern);

    CString group_;
    CTimer end_{this, &CServerGroupProgressDlg::DestroyWindow};
};
