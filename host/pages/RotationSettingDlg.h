// Asks whether pages, or the tabs of a place, are shown one after the other, and for how long each.
#pragma once

#include "ui/Dialog.h"

class CRotationSettingDlg : public CDialog
{
public:
    CRotationSettingDlg(CWnd* owner, bool rotates, int seconds);
    ~CRotationSettingDlg() override;

    bool Rotates() const { return choice_ == kOn; }
    int GetSeconds() const { return seconds_; }

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;

private:
    static constexpr int kOff = 0;
    static constexpr int kOn = 1;

    void EnableSeconds();

    int choice_;
    int seconds_;
    CButton on_;
    CEdit secondsEdit_;
};
