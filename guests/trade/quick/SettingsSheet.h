// The dialog for the settings of a quick-trade window. Its pages write into a copy, which the window takes over when he
// agrees.
#pragma once

#include "trade/ladder/QTModeData.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CQTSettingPage : public CDialog
{
public:
    CQTSettingPage(DialogId id, CQTModeData& settings) : CDialog(id), settings_(settings) {}

    CString GetTitle() const { return CString(FindTemplate()->title); }
    bool PreTranslateMessage(const Msg&) override { return false; } // the keys are the sheet's
    virtual void EnableRows() {}                                    // after each click, and when another page was left

protected:
    bool OnInitDialog() override;
    void OnCommand(CommandId id) override;
    void OnOK() final {}
    void OnCancel() final {}
    virtual void SetDefaultSetting() = 0; // of what this page shows
    void RestoreDefaults();

    // A box that he must agree to. False: he has not, and it is empty again.
    bool AskFor(ControlId<CButton> box, TextId question);

    CQTModeData& settings_;
};

class CQTSettingSheet : public CDialog
{
public:
    bool Edit(CWnd& owner); // true: he has agreed
    const CQTModeData& GetSettings() const { return *settings_; }

protected:
    explicit CQTSettingSheet(std::unique_ptr<CQTModeData> settings);
    template <class Page>
    void AddPage()
    {
        pages_.push_back(std::make_unique<Page>(*settings_));
    }

    bool OnInitDialog() override;
    void OnOK() override;

private:
    void OnTabChosen(int tab);

    const std::unique_ptr<CQTModeData> settings_;
    std::vector<std::unique_ptr<CQTSettingPage>> pages_;
    CTabCtrl tabs_;
    int shown_ = 0;
};

class CQTSettingDlg5 : public CQTSettingSheet
{
public:
    explicit CQTSettingDlg5(const CQTModeData& settings);
};

class CQTSettingDlg4 : public CQTSettingSheet
{
public:
    explicit CQTSettingDlg4(const CQTModeData& settings);
};
