// Price alerts. Their conditions, history and sounds are the work of an engine, which is made by its class name; this
// service starts it, feeds it, and takes its orders to the trading windows. A program without the engine has no alerts.
#pragma once

#include "services/Manager.h"
#include "services/RvObserver.h"
#include "ui/Object.h"

class CMgrAlert;
class IStockService;
struct SensorPush;
struct StrategyPush;

enum class OrderSide { Buy, Sell };

// For the customer to look at and send: nothing goes out by itself.
struct AlertOrder {
    CString symbol;
    CString name;
    int tradeType = 0;
    OrderSide side = OrderSide::Buy;
    std::optional<double> price; // none: he enters one, unless it is at the market
    bool isAtMarket = false;     // and to be filled at once or not at all
};
// The value is that of the field which set the alert off; none asks for the market's price. None for an unknown symbol.
std::optional<AlertOrder> MakeAlertOrder(const CString& symbol, int field, std::optional<double> value, OrderSide side);
inline constexpr Message<void(AlertOrder)> WM_ALERTORDER{0x537}; // to the main window in which he works

// A hidden window. It carries out the commands for alerts, wherever they come from.
class IAlertEngine : public CWnd
{
public:
    static constexpr const char* kClassName = "CKyAlertMgr";

    virtual bool Init(CMgrAlert& manager, CWnd& parent) = 0;
    virtual void ResetFolder(const CString& data, const CString& sounds) = 0; // after Init, and after each login
    virtual void LogOut() {}                                                  // nothing of his is watched any longer
    virtual void OnRvSDataNotify(const RvNotify& notify) = 0;
    virtual void OnPush(const StrategyPush& message) = 0;
    virtual void OnPush(const SensorPush& item) = 0;
    // What he has set for the symbol, or for all when it is empty; with a price a new alert stands ready.
    virtual void SetupAlert(const CString& /*symbol*/, std::optional<double> /*price*/, CWnd* /*owner*/) {}
};

class CMgrAlert : public CServiceMgr, public IRvObserver
{
public:
    explicit CMgrAlert(IStockService& stocks);
    ~CMgrAlert() override;

    bool InitPos(IFront& front) override;
    void Connect() override;
    void Disconnect() override;
    void TermPre() override;
    void OnNotify(const RvNotify& notify) override;

    IAlertEngine* GetEngine() const { return engine_.get(); }
    IStockService& GetStocks() const { return stocks_; }

    // From any thread.
    void OrderFromAlert(const CString& symbol, int field, std::optional<double> value, OrderSide side) const;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;

private:
    void OnOrder(AlertOrder order);

    IStockService& stocks_;
    std::unique_ptr<IAlertEngine> engine_;
};
