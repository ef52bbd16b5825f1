// The two ways to make the program small: the mini mode leaves a little window with quotes, the hidden mode nothing at
// all. Each has a key that works on the whole desktop, together with Control.
#pragma once

#include "FwHOOK/KeyHook.h"
#include "miniZelkApp/MiniMode.h"
#include "program/ProgramPart.h"
#include "ui/Wnd.h"

enum class MiniState { Normal, Mini, Hidden };

// The window of the mini mode. The guest that has one brings the class "CMiniZelkApp"; without it there is no such
// mode.
class IMiniApp
{
public:
    static constexpr const char* kClassName = "CMiniZelkApp";
    virtual ~IMiniApp() = default;

    virtual bool ShowMini(CWnd& owner) = 0; // makes it first, if need be
    virtual void HideMini() = 0;
    virtual void ShowStandstill(const CString& reason) = 0; // of its prices; empty: they live
    virtual void CloseMini() = 0;                           // for good
};

class CMiniMode : public CProgramPart
{
public:
    explicit CMiniMode(CFrameMgr& manager);
    ~CMiniMode() override;

    MiniState GetState() const { return state_; }
    IMiniApp* GetMiniApp() const { return app_.get(); } // null until the mini mode was on
    void SetMiniModeState(MiniState state);             // without a customer it stays normal
    void Hide();                                        // as the customer does: refused without a key that ends it
    void WhenSeen(std::function<void()> show);          // now or, in the hidden mode, once that is over
    std::int64_t GetTimeSeen(std::int64_t since) const; // since that tick, without the time in either mode

    int GetMiniHotKey(MiniHotKey which) const { return keys_[static_cast<int>(which)]; }
    void SetMiniHotKey(MiniHotKey which, int key); // VK_F1 to VK_F12
    void ReloadMiniHotKeys();                      // the customer's own

    void OnConnectionState(ConnectState state) override;
    void OnProgramEnd() override;

private:
    void OnMiniHotKey(int key);
    bool IsLoggedIn() const;
    bool IsAllowed(CWnd& window) const;
    void ApplyMiniMode();
    void EndMiniApp();
    CString GetMenuText(CommandId command, MiniHotKey which) const;

    CFrameMgr& manager_;
    CKeyHook hook_;
    std::array<int, 2> keys_;
    MiniState state_ = MiniState::Normal;
    MiniState beforeHidden_ = MiniState::Normal;
    std::unique_ptr<IMiniApp> app_;
    std::vector<WndPtr<CWnd>> hidden_; // what comes back, owners first
    WndPtr<CWnd> left_;                // where he worked before
    std::vector<std::function<void()>> waiting_;
    std::vector<std::pair<std::int64_t, std::int64_t>> away_; // from and until these ticks
};
