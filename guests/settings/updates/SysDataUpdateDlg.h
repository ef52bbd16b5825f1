// Exchanges, symbols, groups and news categories, read anew from the data server as the customer chooses.
#pragma once

#include "core/Thread.h"
#include "resources/dialogs/Program.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

// What can be chosen on a page, and what became of it.
struct UpdateCheck {
    CString name;
    int id = 0; // an exchange, or one of the parts that RvRefreshSetting knows
};

class CUpdateCheckListPage : public CDialog
{
    using Item = dialog::DataChecks;

public:
    enum class Kind { Settings, Symbols, Groups };
    explicit CUpdateCheckListPage(Kind kind);
    ~CUpdateCheckListPage() override { DestroyWindow(); }

    Kind GetKind() const { return kind_; }
    std::vector<UpdateCheck> GetChosen() const;

protected:
    bool OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}

private:
    void CheckAll();

    const Kind kind_;
    std::vector<UpdateCheck> checks_;
    CCheckListBox list_{this, Item::Checks};
};

// Reads what was chosen while the customer waits, and says what has come.
class CUpdateBusyDlg : public CDialog
{
    using Item = dialog::DataUpdating;

public:
    CUpdateBusyDlg(CWnd* owner, CUpdateCheckListPage::Kind kind, std::vector<UpdateCheck> chosen);

protected:
    bool OnInitDialog() override;
    void OnDestroy() override { worker_.Stop(kForever); }
    void OnOK() override { OnCancel(); }

private:
    void OnDone(std::vector<CString> names);

    const CUpdateCheckListPage::Kind kind_;
    const std::vector<UpdateCheck> chosen_;
    CWorkerThread worker_;
};

class CSysDataUpdateDlg : public CDialog
{
    using Item = dialog::DataUpdate;

public:
    explicit CSysDataUpdateDlg(CWnd* owner);

protected:
    bool OnInitDialog() override;

private:
    void Update();

    CUpdateCheckListPage settings_{CUpdateCheckListPage::Kind::Settings};
    CUpdateCheckListPage symbols_{CUpdateCheckListPage::Kind::Symbols};
    CUpdateCheckListPage groups_{CUpdateCheckListPage::Kind::Groups};
    CUpdateCheckListPage* const pages_[3] = {&settings_, &symbols_, &groups_};
    CTabCtrl tabs_{this, Item::Pages};
};
