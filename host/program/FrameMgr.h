// The window that lives as long as the program, and is never seen. It owns the main windows and whatever belongs to
// none of them; the services' windows live below it.
#pragma once

#include "menus/MenuConfig.h"
#include "program/AppServices.h"
#include "program/CommLog.h"
#include "program/ConnectionIcon.h"
#include "program/Notices.h"
#include "program/PageLaunch.h"
#include "program/ProcessWatch.h"
#include "program/ProgramPart.h"
#include "services/Front.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

class CMainFrame;
class CMenu;
class CPopup;
class CSplashWnd;
struct OrderResults;

// The system ends the program.
inline constexpr Message<void()> WM_ENDSESSION{0x16};
// Somebody started the program once more, with these arguments.
inline constexpr Message<void(std::vector<CString> arguments)> WM_STARTEDAGAIN{0x784};
// Another program of the user tells this one something: a command of a web session, or else a symbol.
inline constexpr Message<void(CString text)> WM_COPYDATA{0x4A};

// No browser has taken a page that the customer asked for.
inline constexpr Message<void()> WM_BROWSERFAILED{0x785};

// Told once a second, as long as the program has main windows: what blinks or shows a time.
class ITickSink
{
public:
    virtual void OnTick() = 0;

protected:
    ~ITickSink() = default;
};

class CFrameMgr : public IFront
{
public:
    CFrameMgr();
    ~CFrameMgr() override;

    bool Init();
    CZelkAppImpV2& GetAppServices() { return appServices_; }                           // for plug-ins
    HWND GetTradingWnd() const { return trading_ ? trading_->GetSafeHwnd() : HWND(); } // see TradingWnd.h

    // --- Main windows: at the start those that he had at the end, or one for each monitor; later one at a time.
    bool CreateMainFrames();
    bool CreateMainFrame();       // false when there are enough; the user was told
    void StoreOpenFrames();       // those that the next start opens
    bool IsOpen(int index) const; // a main window with this number
    int GetMainFrameCount() const { return static_cast<int>(mainFrames_.size()); }
    CMainFrame* GetMainFrame(int index) const; // in the order in which they were made; null when there is none
    // The one in which he works, also while he is in a window that belongs to none; else the first one.
    CMainFrame* GetActiveFrame() const;
    void OnFrameActivated(CMainFrame& frame);
    void RemoveMainFrame(CMainFrame& frame); // each one's last word
    // Asks about the pages of every main window. False: the customer wants to go on.
    bool SaveAllModified();
    // The end of the program. From now on nobody is asked whether he wants to leave.
    void CloseAllMainFrames();
    bool IsClosingAll() const { return isClosingAll_; }

    CMenuConfig& GetMenuConfig() { return menuConfig_; }

    // What the program does beside its pages; null when it lacks this part.
    template <class Part>
    Part* FindPart() const
    {
        for (const auto& part : parts_)
            if (auto* const wanted = dynamic_cast<Part*>(part.get())) return wanted;
        return nullptr;
    }

    // Whoever registers must end that before he is gone.
    void RegisterNotifyWnd(ITickSink& sink) { sinks_.push_back(&sink); }
    void UnregisterNotifyWnd(ITickSink& sink) { std::erase(sinks_, &sink); }

    // --- The page that somebody outside asks for waits here until pages can be opened; it is given once.
    void RequestPage(const std::vector<CString>& arguments);
    std::optional<PageLaunch> TakePageLaunch() { return std::exchange(pageLaunch_, std::nullopt); }

    // --- A dialog that concerns the whole program. Of each class only one is open at a time.
    DialogResult DoModalDialog(CDialog& dialog);
    bool HasModalDialog() const { return !dialogs_.empty(); }
    // Brings to the front what waits for the customer, in any main window. False: nothing does.
    bool ShowWaitingDialog() const;

    bool Login();    // asks for the account in a dialog. False: nobody is logged in
    void EndLogin(); // unless he wants to stay, which he is asked
    CNotices& GetNotices() { return notices_; }

    // --- For the services
    ConnectState GetConnectionState() const override { return connectionState_; }
    void SetConnectionState(ConnectState state) override;
    void ShowConnectionState() override;
    void AddCommLog(Connection connection, const CString& text) override;
    void Tell(const Notice& notice) override;
    CWnd* GetMainWindow() const override;
    bool AwaitTables() override;

    CommandFace GetCommandFace(CommandId id) override;
    bool WindowProc(const Msg& msg) override;
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnClose() override;
    void OnDestroy() override;

private:
    bool IsLoggedOut() const { return connectionState_ == ConnectState::LoggedOut; }
    bool IsLoggedIn() const { return !IsLoggedOut(); }
    void Logout();
    void OnStartedAgain(std::vector<CString> arguments);
    void OnCopyData(CString text);
    void Exit();
    void OpenHelp();
    void UploadLogs();
    void OnBrowserFailed();
    CRect ChooseMonitor(std::optional<CRect> preferred) const;
    bool OpenMainFrame(int index);
    int GetFreeIndex() const;
    std::vector<CDialog*> GetUnanswered() const;

    void OnSecond();
    void OnInitPopup(CMenu& menu, CommandId opener);
    void OnOrderResults(const OrderResults& results);
    void OnNewPassword(const CString& old);
    void OnTrayIcon(int icon, TrayClick click);
    void OnPopupNotify(CPopup& popup, int item) { notices_.OnPopupNotify(popup, item); }
    bool ShowsNotices() const;
    void ToggleNotices();
    void CloseNotices() { notices_.CloseAll(); }
    void LogEverywhere(const CString& text);
    void SetUpNetwork();
    void PassToMainFrame(CommandId command);
    void ShowQuoteLog() { quoteLog_.Show(); }
    void ShowReportLog() { reportLog_.Show(); }
    void ChangePassword();
    bool MayChangePassword() const;

    std::vector<CMainFrame*> mainFrames_;
    std::vector<int> withoutRoom_;  // that he had on more screens than today's
    HWND lastActive_;               // of those that are open
    std::vector<CDialog*> dialogs_; // the innermost last
    std::unique_ptr<CSplashWnd> exitSplash_;
    CMenuConfig menuConfig_; // as the last login left it
    CConnectionIcon icon_;
    CCommLogDlg quoteLog_{this, Connection::Quotes};
    CCommLogDlg reportLog_{this, Connection::Reports};
    std::vector<ITickSink*> sinks_;
    CTimer clock_{this, &CFrameMgr::OnSecond};
    std::optional<PageLaunch> pageLaunch_;
    CNotices notices_{*this};
    std::unique_ptr<CWnd> trading_;
    std::vector<std::unique_ptr<CProgramPart>> parts_;
    CProcessWatch watch_;
    CZelkAppImpV2 appServices_;
    bool isClosingAll_ = false;
    ConnectState connectionState_ = ConnectState::LoggedOut;
};

// Null before the program has one, and after its end.
CFrameMgr* GetFrameMgr();
