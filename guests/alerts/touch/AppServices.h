// What plug-ins may ask of the program without knowing its windows; alerts, and orders that wait for a price, ask for
// some of it. A hidden window of the frame manager; on the windows' thread.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "alerts/touch/AppTradeServices.h"
#include "alerts/touch/FontService.h"
#include "kyUtil/NotifyWndList.h"
#include "ui/Wnd.h"

class CColorService;
class CMenu;
class RvNotify;

// To its receivers: orders that wait for a price have come or gone.
inline constexpr Message<void()> WM_TASKSCHANGED{1518};

struct TouchTask {
    CString id;
    COrder order; // UserPrice is the price that it waits for
};

// Who keeps these orders stands above the alerts, and registers here.
class ITaskMgr
{
public:
    virtual void RemoveTasks(const std::vector<CString>& ids) = 0;
    virtual void RemoveAllTasks() = 0;
    virtual std::vector<TouchTask> ListTasks(const CString& account, const CString& symbol) const = 0; // empty: all
    virtual int CountWaiting() const = 0; // with those that are not armed yet

protected:
    ~ITaskMgr() = default;
};

class IAppListener
{
public:
    virtual void OnLoginState(bool isLoggedIn) = 0;       // to trade
    virtual void OnConnectionState(bool isConnected) = 0; // of the market data

protected:
    ~IAppListener() = default;
};

class CAlertAppServices : public CWnd
{
public:
    static CAlertAppServices& Get();
    CAlertAppServices();

    enum class LoginState { LoggedIn = 0, LoggedOut = 1, NoWindow = 2 };
    LoginState GetLoginState() const;

    // --- Whoever registers must end that before he is gone. False: he was there already, or not.
    bool AddListener(IAppListener& listener);
    bool RemoveListener(IAppListener& listener);

    // --- Symbols and links, in the main window where he works. False, or an empty menu: there is none, or he chose
    // nothing.
    CMenu CreateSymbolMenu(const CString& symbol) const; // its commands are the main window's
    bool OpenLink(const CString& text, int kind) const;  // 0 or 1
    bool SearchSymbol(CWnd& owner, CString& symbol, CString& name) const;
    void EditSymbolLists(CWnd& owner) const;
    void AddSymbol(CWnd& owner, const CString& symbol) const;
    void TrackMenu(const CMenu& menu, CPoint onScreen, CWnd& window) const;
    static bool CanShowDialog();

    // --- What to draw with
    CColorService* GetColorService() const; // of the first main window; null without one
    const CFontService& GetFontService() const { return fonts_; }

    // --- Trading
    const CAppTradeServices& GetOrderSink() const { return trading_; }

    // --- Orders that wait for a price
    void SetTaskMgr(ITaskMgr* manager) { taskMgr_ = manager; }
    ITaskMgr* GetTaskManager() const { return taskMgr_; }
    bool AddReceiver(HWND window) { return receivers_.Add(window); }
    bool RemoveReceiver(HWND window) { return receivers_.Remove(window); }
    void NotifyTasks() { receivers_.Send(WM_TASKSCHANGED()); }

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void OnKysNews(const KYSNotify& notify);
    int OnRvNotify(const RvNotify& notify);

    const CFontService fonts_{};
    const CAppTradeServices trading_{};
    std::vector<IAppListener*> listeners_;
    CNotifyWndList receivers_;
    ITaskMgr* taskMgr_ = nullptr;
};
