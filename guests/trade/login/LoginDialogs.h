// The dialogs in which a customer names himself to a trading service.
#pragma once

#include "kyTrade/TraderDialog.h"
#include "kyUI/SmallEdits.h"
#include "program/ChangePwdDlg.h"
#include "trade/login/MgrLm2.h"
#include "ui/Lists.h"

// It stays until he is logged in or gives up. Values that a web page has given log him in by themselves.
class CLoginTrade2Dlg : public CDialog
{
    using Item = dialog::TradingLogin;

public:
    CLoginTrade2Dlg(CWnd* owner, CMgrLm2& manager, int index, LoginPurpose purpose);

protected:
    void DoDataExchange(CDataExchange& dx) override;
    bool OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    void OnDestroy() override;

private:
    IdentityKind GetKind() const { return static_cast<IdentityKind>(1 << std::max(kind_, 0)); }
    void OnKindChosen();
    void OnWebSession();
    void Begin(const TradeCredentials& credentials);
    void OnOutcome(const CString& failure);
    void SetBusy(bool isBusy);

    CMgrLm2& manager_;
    const int index_;
    const LoginPurpose purpose_;
    int kind_ = 0;
    CString identity_;
    CString password_;
    bool remembers_ = false;
    bool isBusy_ = false;
    CBruxMaskEdit identityBox_{this, Item::Identity};
    CEdit report_{this, Item::Report};
};

// Logs a user id of the list in again, or the one that trades, and asks until that is done.
class CPasswordInputDlg : public CDialog
{
    using Item = dialog::PasswordInput;

public:
    CPasswordInputDlg(CWnd* owner, CMgrLm2& manager, int index, CString userID, LoginPurpose purpose);

protected:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnDestroy() override;

private:
    CMgrLm2& manager_;
    const int index_;
    const CString userID_;
    const LoginPurpose purpose_;
    CEdit password_{this, Item::Password};
    CButton ok_{this, Item::Ok};
};

class CChangeTradePwdDlg : public CTraderDialog<CChangePwdDlg>
{
public:
    CChangeTradePwdDlg(CWnd* owner, CMgrLm2& manager, int index, const ServiceUser& user);

protected:
    bool ChangePwd(const CString& password, CString& trouble) override;

private:
    CMgrLm2& manager_;
    const int index_;
    const CString userID_;
};

class CUserIdSettingsDlg : public CXTResizeDialog
{
    using Item = dialog::TradingUsers;

public:
    CUserIdSettingsDlg(CWnd* owner, CMgrLm2& manager, int index);

protected:
    bool OnInitDialog() override;

private:
    CServiceUIDStore* GetStore() const;
    const ServiceUser* GetChosen() const;
    void Fill();
    void OnChosen(int row);
    void Add();
    void LogIn();
    void LogOut();
    void MakePrimary();
    void Remove();
    void Save();

    CMgrLm2& manager_;
    const int index_;
    CListCtrl users_{this, Item::Users};
};

// With which account each market begins.
class CMultiAccountDlg : public CTraderDialog<CDialog>
{
public:
    CMultiAccountDlg(CWnd* owner, CString userID);
    static void ApplyDefaults(const CString& userID);

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    const CString userID_;
    std::map<AccountKind, std::vector<AccInfo>> accounts_;
};

// Lists the services that can't be used. Yes: one can after all.
class CTradeInitDlg : public CDialog
{
public:
    CTradeInitDlg(CWnd* owner, CMgrLm& trading);
    bool InitAll(); // false: there is something to show

protected:
    bool OnInitDialog() override;
    void OnOK() override { OnCancel(); }
    void OnCancel() override { EndDialog(usable_ > 0 ? DialogResult::Yes : DialogResult::Cancel); }

private:
    void Retry();

    CMgrLm& trading_;
    int usable_ = 0;
    std::vector<CString> failures_;
};
