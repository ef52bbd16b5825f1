// The customer logs in: account, password and server. The dialog stays until he is logged in or gives up.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "resources/dialogs/Login.h"
#include "ui/Dialog.h"

class CMgrKys;
class CRefreshAllWorker;

class CLoginDlg : public CXTResizeDialog
{
    using Item = dialog::Login;

public:
    CLoginDlg(CMgrKys& service, CWnd* owner, CString account, CString password);

protected:
    void DoDataExchange(CDataExchange& dx) override;
    bool OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    void OnDestroy() override;

private:
    // --- Servers. Backup servers are offered after a failure, the last one first.
    void FillServerList();
    void FindBackups();
    bool ValidateServer();
    bool Refuse(const CString& reason, CEdit& where);
    void OnSelChangeServer();
    void OfferBackup();

    void OnChangeAccount();

    // --- One attempt
    void Begin();
    void GiveUp();
    void OnLoginStatus(LoginStatus status);
    void FinishLogin();
    void OnSettingsUpdated();
    void LetIn();
    void OnRefused(LoginStatus status);
    void SetLoginUiState(bool busy);

    void OnNetworkSettings();

    CMgrKys& service_;
    CString account_;
    CString password_;
    bool autoLogin_;
    std::vector<int> backups_;
    bool isBusy_ = false;
    WndPtr<CRefreshAllWorker> tables_; // that are being read, before he is let in

    CEdit accountEdit_{this, Item::Account};
    CEdit passwordEdit_{this, Item::Password};
    CComboBox servers_{this, Item::Server};
    CEdit address_{this, Item::Address};
    CButton autoLoginBox_{this, Item::AutoLogin};
    CEdit report_{this, Item::Report};
    CButton network_{this, Item::Network};
    CButton ok_{this, Item::Ok};
    CButton cancel_{this, Item::Cancel};
};
