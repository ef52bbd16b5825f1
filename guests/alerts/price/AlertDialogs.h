// Where the customer sets his alerts, and where he sees those that were triggered today.
#pragma once

#include "KyAlert/AlertList.h"
#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "resources/dialogs/Alerts.h"
#include "ui/Dialog.h"
#include "ui/Edits.h"
#include "ui/Lists.h"
#include "ui/Timer.h"

class CKyAlertMgr;
class CStockKey;
class RvNotify;
enum class OrderSide;

// What he changes holds at once: an alert may be met while the dialog is open.
class CAlertSetupDlg : public CXTResizeDialog, private IZelkSymbolAlertDataSink
{
    using Item = dialog::AlertSetup;

public:
    CAlertSetupDlg(CWnd* owner, CKyAlertMgr& alerts, CString symbol, std::optional<double> price);
    ~CAlertSetupDlg() override;

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;
    bool PreTranslateMessage(const Msg& msg) override;

private:
    using Row = std::pair<CString, AlertCondition>; // symbol and alert, as it was when the list was filled

    void OnAlertArrived(const SymbolAlert&) override { renewal_.StartOnce(0); }
    void OnReset() override;
    void OnReload() override { renewal_.StartOnce(0); }

    void FollowTyped();
    void TakeSymbol(const CString& symbol);
    void ShowSymbol();
    void ShowQuote();
    int OnRvNotify(const RvNotify& notify);
    void SearchSymbol();
    bool IsOnPrice() const;
    void ChooseUsualRule();
    void Add();
    void Delete();
    void Switch(int row, bool on);
    void ShowChosen(int row);
    void ShowAlerts();

    CKyAlertMgr& alerts_;
    CString symbol_;              // empty: none was chosen yet
    std::optional<double> price_; // of that symbol, which he has pointed at
    std::unique_ptr<CStockKey> quote_;
    bool awaitsPrice_ = false; // for the value
    std::vector<Row> rows_;    // as they stand in the list
    std::optional<Row> added_; // last: Enter on the same once more closes the dialog
    bool isFilling_ = false;
    std::int64_t deletedAt_ = 0;                        // last
    CTimer renewal_{this, &CAlertSetupDlg::ShowAlerts}; // never while the list itself tells of a tick

    CEdit input_{this, Item::Symbol};
    CComboBox field_{this, Item::Field};
    CComboBox rule_{this, Item::Rule};
    CEntryEdit value_{this, Item::Value};
    CListCtrl list_{this, Item::Alerts};
};

class CAlertHistoryDlg : public CXTResizeDialog, private IZelkSymbolAlertDataSink
{
    using Item = dialog::AlertHistory;

public:
    CAlertHistoryDlg(CWnd* owner, CKyAlertMgr& alerts);
    ~CAlertHistoryDlg() override;
    void Show();                                       // beside the main window, which he can go on using
    CommandFace GetCommandFace(CommandId id) override; // a symbol's menu also has commands of the main window

protected:
    bool OnInitDialog() override;
    void OnOK() override { DestroyWindow(); }
    void OnCancel() override { DestroyWindow(); }
    void OnDestroy() override;

private:
    void OnAlertArrived(const SymbolAlert&) override { ShowAlerts(); }
    void OnReset() override { ShowAlerts(); }
    void OnReload() override { ShowAlerts(); }

    void ShowAlerts();
    SymbolAlert GetChosen() const;
    void OnDoubleClick(int, int) { ShowSymbol(); }
    void OnRightClick(int, int);
    void Order(OrderSide side);
    void ShowSymbol();

    CKyAlertMgr& alerts_;
    std::vector<SymbolAlert> shown_; // the newest first
    CListCtrl list_{this, Item::Alerts};
};
