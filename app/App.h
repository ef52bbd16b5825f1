// The application object: it owns the process from its first line to its last. The order of the start is binding.
#pragma once

#include "core/Instance.h"
#include "core/Termination.h"
#include "program/SplashWnd.h"
#include "ui/WinApp.h"

#include <atomic>
#include <limits>

class CFrameMgr;
class CKywMgr;
namespace house
{
class Market;
class WebServer;
} // namespace house

class CkyApp : public CWinApp
{
public:
    CkyApp();
    ~CkyApp() override;

    bool InitInstance() override;
    int ExitInstance() override;
    void OnDisplayGone() override;

    // What the program was started with, without its own name.
    void SetArguments(std::vector<CString> arguments) { arguments_ = std::move(arguments); }

private:
    bool LoadLanguage();
    void InitLog() const;
    bool IsFirstInstance();
    bool TakeOver(const CString& id);
    bool StartServices();

    std::vector<CString> arguments_;
    CString region_; // "TW" or "CN"
    // Whoever clicks twice, or again while nothing is to be seen yet, wants no second window.
    std::atomic<std::int64_t> endOfStart_ = std::numeric_limits<std::int64_t>::max();
    CSingleInstance instance_;
    bool isDone_ = false; // without a window: by a set-up command, or by the program that runs already
    std::unique_ptr<CTerminationWatch> termination_;
    std::unique_ptr<house::Market> market_;
    std::unique_ptr<house::WebServer> web_;
    std::unique_ptr<CKywMgr> services_;
    std::unique_ptr<CFrameMgr> frameManager_;
    std::unique_ptr<CSplashWnd> splash_;
};
