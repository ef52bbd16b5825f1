// The alerts on prices, changes and volumes that the customer has set: it watches the market for him, tells him once
// when a condition is met, and keeps what was met for the lists of the day.
#pragma once

#include "KyAlert/AlertWatch.h"
#include "services/MgrAlert.h"
#include "ui/Timer.h"

class CAlertHistoryDlg;
class CPopup;
class CSymbolListSyncJob;
struct ZelkSymbolAlertCenterDataItem;

class CKyAlertMgr : public IAlertEngine
{
public:
    CKyAlertMgr();
    ~CKyAlertMgr() override;

    bool Init(CMgrAlert& manager, CWnd& parent) override;
    void ResetFolder(const CString& data, const CString& sounds) override;
    void LogOut() override;
    void OnRvSDataNotify(const RvNotify& notify) override;
    void OnPush(const StrategyPush& message) override;
    void OnPush(const SensorPush& item) override;
    void SetupAlert(const CString& symbol, std::optional<double> price, CWnd* owner) override;
    void AlertHistory();
    void OrderFromAlert(const CString& symbol, std::optional<double> price, OrderSide side) const;

    // --- His alerts. Each change holds at once, also for what is being watched, and is saved.
    const AlertMap& GetAlerts() const { return alerts_.GetMap(); }
    enum class Refusal { None, LoggedOut, UnknownSymbol, NoRight, BadValue, Exists, Full };
    Refusal AddAlert(const CString& symbol, AlertCondition condition);
    // Nothing where there is none.
    void RemoveAlert(const CString& symbol, const AlertCondition& condition);
    void SwitchAlert(const CString& symbol, const AlertCondition& condition, bool on);

protected:
    void OnDestroy() override;

private:
    void Forget();
    void OnSecond();
    void FollowDay();
    void ForgetWhatIsToCome();
    void OnSymbolsChanged();
    void TakeSensorAlert(std::shared_ptr<ZelkSymbolAlertCenterDataItem> alert);
    void TakeWaitingAlerts();
    void SyncSymbolList();
    void LookAt(std::string_view symbol);
    void LookAtAll();
    void ApplyChange();
    void Save(const FileStorer& store = WriteWaitingFile);
    void SaveMeanwhile();
    void Trigger(const CAlertWatch::Hit& hit);

    struct Shown {
        WndPtr<CPopup> popup;
        CString symbol;
        AlertCondition alert;
    };
    std::size_t CountNotices();
    void ShowUnread();
    void ShowPopup(const CString& symbol, const AlertCondition& alert);
    void MarkRead(const Shown& shown);
    void OnPopupNotify(CPopup& popup, int item);

    CMgrAlert* manager_ = nullptr;
    CAlertList alerts_;
    CAlertWatch watch_;
    std::vector<std::shared_ptr<ZelkSymbolAlertCenterDataItem>> waiting_; // for their symbols, or a login
    CString dataFolder_;
    CString soundFolder_;
    bool isLoggedIn_ = false;
    std::vector<Shown> popups_;                    // the oldest first
    WndPtr<CPopup> more_;                          // the one of all for which there was no room
    std::unique_ptr<CAlertHistoryDlg> history_;    // once he has asked for it
    std::shared_ptr<CSymbolListSyncJob> listSync_; // that is about to run
    CTimer listSyncDelay_{this, &CKyAlertMgr::SyncSymbolList};
    CTimer clock_{this, &CKyAlertMgr::OnSecond};
    CTimer saving_{this, &CKyAlertMgr::SaveMeanwhile};
};

// Null in a program without alerts, and after its end.
CKyAlertMgr* GetKyAlertMgr();
