// The pane for the signals of strategies: a list with a tab for each condition, or a ticker.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "alerts/pane/NowPaneWnd.h"
#include "alerts/pane/TableSides.h"
#include "alerts/signals/SignalListWnd.h"
#include "alerts/signals/SignalMarqueeWnd.h"
#include "alerts/signals/SignalTabCtrl.h"
#include "alerts/signals/SignalUIDataManager.h"
#include "ui/Timer.h"

// Owns the data manager, both views, the tabs and the timer. The settings stay with the page and
// are fetched anew through GetSignalModeData, so no copy here can go stale.
class CSignalPaneWnd final : public CNowPaneWnd
{
public:
    CSignalPaneWnd();
    ~CSignalPaneWnd() override;

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void ApplyModeSetting(const CModeData& changed) override;
    void OnFontChanged() override;
    bool CanEditSettings() const override { return GetSignalModeData().showDB; }
    CString GetTitle(Title) const override { return GetKindName(); }
    bool WantsKeyMessage(const Msg& msg) const override;
    void OnSplitterTracking(bool tracking) override;

    CSignalModeData& GetSignalModeData() const;
    CSignalUIDataManager& GetDataManager() { return signals_; }
    // Valid after OnCreate has made the list; before that the pointer is null. The same holds for
    // GetTicker.
    const CSignalListWnd& GetList() const { return *list_; }
    CSignalTabCtrl& GetTabs() { return tabs_; }
    CSignalMarqueeWnd& GetTicker() { return *ticker_; }

private:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void DrawBody(CDC& dc) override;
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;
    bool SetFrozen(bool frozen) override;

    // --- What it shows
    void Configure(); // anew, after anything in its settings has changed
    // Applies the settings at once and renews the frame's titles; does nothing before the pane is
    // ready.
    void FollowSettings();
    // For changes from outside: applied at once when shown, otherwise remembered.
    void FollowChange();
    void ShowSignals();
    // Two independent reasons can hide the pane: it isn't active, or something covers it. Activate
    // and OnViewShown report them separately, and both lead to FollowVisibility.
    bool IsShown() const { return IsActive() && !isCovered_; }
    void FollowVisibility();

    int OnRvDataNotify(const RvNotify& notify);
    void OnKysNews(const KYSNotify& notify);
    bool OnSetSymbolList(const CListID& list);
    void OnReload() { signals_.Refresh(); }
    void OnColorSetChanged();

    void Layout();
    bool ShowsTabs() const;
    CString GetHeader() const; // empty: the tabs say enough
    int GetHeaderHeight() const;

    // --- What the customer does: SignalPaneCommands.cpp
    void HandleCommands();
    void OnTab(int tab);
    void OnRotate(bool rotates);
    void ShowNextTab();
    void StartRotation();
    void SetSpeed(int place);
    // Speeds are counted from kFast, so place 0 is the fast one. SetSpeed uses the same sum and
    // must stay in step.
    bool HasSpeed(int place) const { return GetSignalModeData().speed == CSignalModeData::kFast + place; }
    void ScrollTo(int row);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }
    void ScrollColumns(CListGridWnd::Page page);
    void OnColumnResized(int column, int width);
    void FitColumn(int column);
    void FitColumns();
    void FollowColumns();

    // Has to stand before tabs_, which is made from it; members are built in this order and
    // destroyed in reverse.
    CSignalUIDataManager signals_;
    // Null until OnCreate, like the ticker.
    std::unique_ptr<CSignalListWnd> list_;
    std::unique_ptr<CSignalMarqueeWnd> ticker_;
    CSignalTabCtrl tabs_{signals_};
    CTableSides sides_;
    bool isCovered_ = false;
    // While set, ShowSignals returns without doing anything; SetFrozen calls it again once the
    // flag is cleared.
    bool isFrozen_ = false;
    // Declared last and so destroyed first, before the tabs that ShowNextTab turns.
    CTimer rotation_{this, &CSignalPaneWnd::ShowNextTab};
};
