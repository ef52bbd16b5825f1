// What a signal pane shows: it follows the lists of the pane's settings while the pane is seen, and has their signals
// ready for the window to draw. Windows' thread.
#pragma once

#include "alerts/signals/SignalItem.h"
#include "alerts/signals/SignalModeData.h"
#include "kyUtil/JobWorker.h"
#include "ui/Message.h"

class CSignalRun;

class CSignalUIDataManager
{
public:
    CSignalUIDataManager();
    ~CSignalUIDataManager();

    void SetObserver(HWND pane) { pane_ = pane; } // gets WM_SIGNALSCHANGED
    void ApplySettings(const CSignalModeData& settings);
    void Activate(bool active); // a pane that nobody sees follows nothing
    void SelectTab(int tab);
    int GetTab() const { return tab_; }
    void Refresh(); // the day's signals come anew, for all who follow them
    void Term();

    SharedSignals GetItems() const;                      // of the tab, the oldest first
    bool IsSorting() const { return !worker_.IsIdle(); } // what has come is not among them yet
    void SetSeen();
    CString GetTabCaption(int tab) const;
    CString GetCaption(const CSignalItem& signal) const; // the condition that it met
    bool HasTickerItems() const;
    SignalPtr NextTickerItem(); // the newest ones in turn, of all lists; null without any

private:
    void Start();
    void Stop();
    CString GetCurrentList() const; // empty: all of them

    HWND pane_;
    CSignalModeData settings_;
    bool isActive_ = false;
    int tab_ = 0;
    CJobWorker worker_;
    std::shared_ptr<CSignalRun> run_; // while it is active
    SignalPtr newest_;                // when the ticker last looked
    int tickerPosition_ = 0;
};
