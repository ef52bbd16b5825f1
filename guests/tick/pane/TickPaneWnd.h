// The page of one symbol. It holds the symbol's key while it is active, and shows under its title up to three views:
// those that the layout fixes, and the one that the customer chooses among those that fit the symbol.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "panes/PaneWnd.h"
#include "ui/Timer.h"

class CGroupStripWnd;
class CStockKey;
class CTAStockKey;
class CTickChildWnd;
class CTickModeData;
class CTickTitleWnd;
class CTickViewTabCtrl;
class RvNotify;

class CTickPaneWnd : public CPaneWnd
{
public:
    CTickPaneWnd();
    ~CTickPaneWnd() override;

    // --- Its life (TickPaneWnd.cpp).
    void OnInitialUpdate() override;
    void Activate(bool active) override;
    virtual CTickModeData* GetModeData() const; // null once its window has gone
    virtual void MarkPageModified(PageChange change) { SetPageModified(change); }
    virtual bool IsUpdateSuspended() const { return IsSplitterTracking(); }
    void OnSplitterTracking(bool tracking) override;
    void OnFontChanged() override;
    bool PreTranslateMessage(const Msg& msg) override;
    CString GetTitle(Title) const override;

    // --- Symbol and list (TickPaneSymbols.cpp).
    CStockKey* GetStockKey() const; // null while it is inactive, or the market does not know its symbol
    CString GetSymbolId() const override;
    CStockList* GetStockList() const override { return list_.get(); }
    enum class Lock { Respect, Ignore };
    bool SetSymbol(const CString& symbol, Lock lock = Lock::Respect); // tells nobody. False: it stays as it is
    void TakeChosenSymbol(const CString& symbol);                     // by the customer, here: the page follows
    bool IsSymbolArriving() const;                                    // it is so new that its data still come in pieces
    virtual CString GetNotice() const;                                // why it shows no views; empty while it does

    // --- Views (TickPaneViews.cpp). Kinds are those of ViewKinds.h.
    CTickChildWnd* GetView(int kind) const; // null when the program lacks it
    const std::vector<CTickChildWnd*>& GetShownViews() const { return shown_; }
    const std::vector<int>& GetOfferedKinds() const { return offered_; }
    int ResolveKind(int kind) const; // that one if it is offered, else what is shown in its place
    bool ChooseView(int kind);
    bool IsKindConfigured(int kind) const;
    void BroadcastInspectIndex(int trade);
    CTickTitleWnd& GetTitleWnd() const { return *title_; }
    CGroupStripWnd& GetGroupStrip() const { return *groups_; }
    CTickViewTabCtrl& GetTabCtrl() const { return *tabs_; }

    // --- Settings and menus (TickPaneCommands.cpp).
    void ApplyModeSetting(const CModeData& changed) override;
    void ShowSymbolMenu(const CString& symbol, CPoint onScreen); // its own, or one of a list among its views

    // --- Keys and drawing tools (TickPaneInput.cpp).
    bool WantsKeyMessage(const Msg& msg) const override;
    bool HandleShortcut(const CString& code) override;
    HotKey OnHotKey(int key) override;
    CTickChildWnd* GetActiveChild() const; // the chart that takes the tools; null without any
    CToolWnd* GetToolWindow() const override;
    void SetActiveChild(CTickChildWnd& view);

protected:
    // --- For panes that show other views, or in other places.
    virtual bool HasTabs() const { return true; } // the customer chooses one of the views
    virtual std::string_view GetChildViewClass(int kind) const;
    virtual std::vector<int> GetKindsToShow() const;                             // in the order of their places
    virtual std::vector<CTickChildWnd*> GetInputViews() const { return shown_; } // keys and the wheel go to these
    virtual void Layout();
    virtual void OnColorsChanged();
    void UpdateTabCtrl();
    void ShowChildViews(); // and lays them out

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override;
    void DrawBody(CDC& dc) override;
    void OnContextMenu(CPoint onScreen) override;
    void OnKeyDown(Key key) override;
    void OnKeyUp(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    CTickModeData& GetSettings() const { return *GetModeData(); }
    std::vector<CTickChildWnd*> GetShownWindows() const; // the views, the title and the groups
    int OnRvDataNotify(const RvNotify& notify);
    void OnKysNews(const KYSNotify& notify);
    void OnProgramEvent(const KYSCommand& command);
    void OnReload();
    void UpdateTimers();
    bool MayRotate();
    void RotateView();
    void RotateSymbol();

    void HandleSymbols();
    void BindSymbol();
    void LoadList();
    void FollowList();
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);
    bool CanStepSymbol() const;
    CString GetNeighbour(int step) const;
    void StepSymbol(int step);
    void SearchSymbol();

    void CreateChildViews();
    std::vector<int> GetConfiguredKinds() const;
    bool CanOffer(int kind) const;
    void RebuildTabs();
    int GetChosenKind() const;
    bool IsFixedKind(int kind) const;
    void StepView(int step);
    void OnTabChosen(int tab);
    void OnTabRotation(bool rotates);

    void HandleCommands();
    void ToggleTitle();
    void OnViewCommand(int place);
    bool IsViewOffered(int place) const;
    bool IsViewShown(int place) const;
    bool HasPriceScale(int place) const;
    void SetPriceScale(int place);
    void TellChartOptions();
    void ApplySettings(const CTickModeData& former);
    void SetUpAlert();

    void HandleBenchmarks();
    void ApplyBenchmarkSettings();
    bool HasBenchmarks() const;
    bool HasIndicators() const;
    void ChooseBenchmarks();
    void ChooseIndicator();

    void HandleInput();
    std::vector<CTickChildWnd*> GetCharts() const; // that are shown, and take the tools
    void ToggleSingleView();
    void OpenCompanyPage();
    void OpenHongKongPage();
    void OnToolState(int kind, bool on);

    const std::unique_ptr<CTickTitleWnd> title_;
    const std::unique_ptr<CGroupStripWnd> groups_;
    const std::unique_ptr<CTickViewTabCtrl> tabs_;
    std::vector<std::unique_ptr<CTickChildWnd>> views_; // by kind
    std::vector<CTickChildWnd*> shown_;
    std::vector<int> offered_;
    WndPtr<CTickChildWnd> activeChild_;
    std::unique_ptr<CTAStockKey> key_;
    std::int64_t boundAt_ = 0; // tick count
    std::shared_ptr<CStockList> list_;
    CTimer viewRotation_{this, &CTickPaneWnd::RotateView};
    CTimer symbolRotation_{this, &CTickPaneWnd::RotateSymbol};
    CRect vacant_;                       // the place of a view that the customer may not see
    std::optional<double> pointedPrice_; // where the menu was opened on the intraday chart
};
