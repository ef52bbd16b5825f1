// The quick-trade window whose orders may wait until the market touches their price.
#pragma once

#include "trade/quick/QuickTradeWnd.h"
#include "trade/touch/MITTask.h"

class CQuickTradeWnd5 : public CQuickTradeWnd
{
public:
    CQuickTradeWnd5();

    CString DescribeAsked() const; // what awaits his rights, and ends with this window. Empty: nothing does

private:
    bool OnCreate() override;
    void OnDestroy() override;

    bool RunSettingsDialog() override;
    void OnOrdersChanged(const SharedOrders& all) override;
    void OnFill() override;
    void OnPositionsDue();

    bool DoTradeMIT(Lm_BS side, int price) override;
    bool CancelMITTasks(Lm_BS side, std::optional<int> price) override;
    // Also those that he has armed before he has switched them off, or in another window.
    bool ShowsMITOrders() const override { return GetSettings().mitEnable || keepsColumns_; }
    int GetMITVolume(Lm_BS side, std::optional<int> price) const override;
    bool AwaitsMITRights(Lm_BS side, int price) const override;
    std::set<int> ListOwnPrices() const override;
    static CString DescribeUnset(TextId why, const UnarmedOrders& orders);
    TextId FindTouchObstacle(const COrder& order) const; // none: it may be armed now
    void AskForRights(const COrder& order, TouchCondition condition);
    void BeginAsking(UnarmedOrders orders);
    bool ForgetAsked(const std::function<bool(const COrder& order)>& isMeant);
    CString GiveUpAsked(); // empty: there was nothing
    UnarmedOrders TakeAsked();
    void ArmAsked();
    bool Arm(COrder order, TouchCondition condition); // false: he has read why not
    bool RefuseTouch(const CString& why);             // false
    void LoadTasks();
    void OnTasksChanged();

    struct Task {
        CString id; // empty: it awaits his rights
        Lm_BS side;
        int price; // that it waits for, as the market data have it
        int volume;
    };
    LadderProduct product_;
    std::vector<Task> tasks_;   // of that
    bool keepsColumns_ = false; // also once the last one has ended: no button moves under his finger
    // The question about his rights holds them, and they are gone with it: when it has failed, which he has read, and
    // when it is cancelled because his trading begins anew, as with a new password. No later answer arms them.
    std::weak_ptr<UnarmedOrders> asked_;
    bool isFilled_ = false; // since the positions were last due
    CTimer positionsDue_{this, &CQuickTradeWnd5::OnPositionsDue};
};
