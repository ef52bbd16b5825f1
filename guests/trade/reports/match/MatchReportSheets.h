// The settings of match-report panes and of the bar. Each account is verified with its owner's password before it is
// taken.
#pragma once

#include "NelmProxy/NelmProxy.h"
#include "panes/SettingsPage.h"

class CMatchAccountPage : public CModePropertyPage
{
public:
    CMatchAccountPage();
    ~CMatchAccountPage() override;

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void InitControls() override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;
    void OnDestroy() override;

private:
    void Add();
    void EndVerification();
    void Delete();
    void OnNelmNotify(const NelmAnswer& answer);
    void OnAccountChosen(int) { ShowState(); }
    void ShowState();

    CEdit account_;
    CEdit password_;
    CButton add_;
    CButton delete_;
    CListCtrl accounts_;
    CStatic status_;
    int request_ = 0;  // 0: none runs
    CString verified_; // the account that it asks for
};

class CMatchReportModeSheet : public CModePropertySheet
{
public:
    CMatchReportModeSheet();
    ~CMatchReportModeSheet() override;

private:
    CSettingsPage display_;
    CMatchAccountPage accounts_;
};

class CMatchReportBarDlg : public CModePropertySheet
{
public:
    CMatchReportBarDlg();
    ~CMatchReportBarDlg() override;

protected:
    bool OnInitDialog() override;

private:
    CSettingsPage display_;
    CMatchAccountPage accounts_;
};
