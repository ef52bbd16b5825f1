// The status bar of a main window: the tabs of its workspaces, what there is to explain, the states of the login and of
// the market data, the time.
#pragma once

#include "bars/WarningFlashWnd.h"
#include "program/FrameMgr.h"
#include "ui/Lists.h"
#include "ui/StatusBar.h"

namespace statuspane
{
inline constexpr int Tabs = 5061;
inline constexpr int Warning = 5078;
inline constexpr int Login = 5075;
inline constexpr int Quotes = 5065;
inline constexpr int Clock = 5066;
} // namespace statuspane

class CMainStatusBar : public CStatusBar, public ITickSink
{
public:
    explicit CMainStatusBar(CFrameMgr& manager);

    bool Create(CWnd& frame, int tabCount);
    void ShowState(ConnectState state);
    void ShowWarnings(bool areRaised); // for a customer who chose the small form
    void OnTick() override;

    // Tabs stand in the order of their slots. A click sends the frame the command that switches to it; choosing one
    // here does not.
    void AddPageTab(int slot, const CString& caption);
    void RemovePageTab(int slot);
    bool HasPageTab(int slot) const { return captions_.contains(slot); }
    void SelectPageTab(int slot);
    void SetPageTabCaption(int slot, const CString& caption); // empty: by its number
    const CString& GetPageTabCaption(int slot) const { return captions_.at(slot); }

    void SetWindowText(const CString& text) override;
    bool LeavesKeyboard(const CWnd& clicked) const override { return &clicked != &tabs_; } // which turn pages

protected:
    void OnContextMenu(CPoint onScreen) override;
    void OnDestroy() override;

private:
    bool CreateTabs(int count);
    void ShowTabs();
    void OnTabChosen(int tab);
    void ShowLight(int pane, bool isOn, const CString& toolTip);
    void ShowNextPicture();
    void SetClock();

    CFrameMgr& manager_;
    CTabCtrl tabs_;
    CWarningFlashWnd warning_{manager_};
    std::map<int, CString> captions_; // by slot
    std::vector<CBitmap> connecting_;
    std::size_t picture_ = 0;
    CTimer animation_{this, &CMainStatusBar::ShowNextPicture};
    int secondsToNotice_;
};
