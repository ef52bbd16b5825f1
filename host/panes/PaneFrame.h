// The window of one place of a page: a border that shows whom it follows, a strip of tabs, and a pane for each tab.
// What it changes, it changes in the page's own record of the place.
#pragma once

#include "model/Owned.h"
#include "panes/PaneWnd.h"
#include "ui/Timer.h"

class CMsgWnd;
class CPageTabBar;
class CPaneFrameCommands;
class CZoomButton;
class PageData;
struct PagePane;
struct TabMenu;

inline constexpr int kMaxPlaceTabs = 16;

class CPaneFrame : public CWnd
{
public:
    using Tabs = std::vector<Owned<CPaneDescriptor>>;

    CPaneFrame();
    ~CPaneFrame() override;

    // Visible, with a pane for each tab. The place must outlive the window, and an IPaneHost be among its parents.
    bool Create(CWnd& parent, PagePane& place, const CRect& rect = {}, int id = 0);
    // Once it has its size: starts the current pane, unless that is ready, and the rotation of the tabs.
    void OnInitialUpdate();
    void SuspendAll();

    // --- Where it lies.
    PagePane& GetPlace() const { return *place_; }
    PageData* GetPageData() const;
    PageModel* GetPageModel() const;
    CWnd* GetPageView() const;
    IPaneHost* GetHost() const;
    bool IsActiveFrame() const;
    void ActivateFrame();
    void SetPageModified(PageChange change);

    // --- Tabs. Null where there is none.
    int GetTabCount() const { return static_cast<int>(panes_.size()); }
    int GetCurrentMode() const; // the index of the current tab
    CPaneWnd* GetPane(int index) const;
    CPaneWnd* GetCurrentPaneWnd() const { return GetPane(GetCurrentMode()); }
    CPaneDescriptor* GetDescriptorAt(int index) const;
    CPaneDescriptor* GetCurrentPaneDescriptor() const { return GetDescriptorAt(GetCurrentMode()); }
    void SwitchToIndex(int index);
    void RotateMode(); // to the next one, and from the last to the first

    // Gives the current tab another kind, unless the page is locked. Unless its settings are to be kept, it takes
    // symbol and list along, and an empty tab the symbol that page or place follow.
    enum class Settings { Follow, Keep };
    bool SelectMode(int kind, Settings settings = Settings::Follow);

    // The same with these settings, and with a new pane even if the kind stays.
    bool SetUpMode(const CModeData& settings, Settings rule);

    void RemoveCurrentMode(); // never the last one
    // For pasting: the place takes the tabs over, and names that are taken get a number. False: a pane could not be
    // made, and nothing changed.
    bool InsertModes(int after, Tabs tabs); // the first of them becomes the current one
    bool ReplaceModes(int current, Tabs tabs);
    bool ReplaceMode(int index, Owned<CPaneDescriptor> tab);
    void ReorderTabs(const std::vector<int>& formerIndexes);

    // --- Titles.
    CString GetTabTitle(int index, CPaneWnd::Title title = CPaneWnd::Title::Current) const;
    void RefreshTitles();

    // --- Symbols and lists within the place. A pane that is not ready finds them in its settings.
    bool IsMultiSync() const;
    void SyncModes(const CPaneDescriptor& source, int exceptIndex);
    void SyncCurrentSymbol();
    void SyncLists();
    // To the current tab, or to all in a place whose tabs follow each other; with a number only to those that have it.
    void SendSymbolToModes(const CString& symbol, const CPaneWnd* except = nullptr, std::optional<int> syncID = {});

    // --- Rotation.
    bool IsRotating() const;
    void UpdateRotateTimer(bool runs); // only a place that rotates has one

    // --- How it looks. It follows WM_COLORSCHANGED by itself.
    void RecalcLayout();
    bool IsTabBarShown() const;
    CPageTabBar& GetTabBar() const { return *tabBar_; }
    bool IsZoomed() const;                // it fills its page
    void ShowNotice(const CString& text); // in place of its content; an empty one brings that back

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { RecalcLayout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSetFocus() override;

private:
    using Panes = std::vector<CPaneWnd*>;

    CPaneWnd* MakePane(CPaneDescriptor& tab, int kind);
    std::optional<Panes> MakePanes(const Tabs& tabs);
    void ShowCurrentPane(CPaneWnd* former);
    bool ChangeMode(int kind, Settings settings);
    void InheritSymbol(const CModeData* former, CModeData& settings) const;
    void MakeUniqueTabName(CPaneDescriptor& tab) const;
    void OnRotationTimer();

    void OnTabSelected(int index);
    void OnTabMenuOpening(TabMenu& menu);

    CRect GetInnerRect() const;
    CRect LayOutTabBar(const CRect& inner);
    void OnColorsChanged();
    void OnClickedAside();

    PagePane* place_ = nullptr;
    Panes panes_; // one for each tab of the place, in their order; each ends with its window
    const std::unique_ptr<CPaneFrameCommands> commands_;
    const std::unique_ptr<CPageTabBar> tabBar_;
    const std::unique_ptr<CZoomButton> zoomButton_;
    const std::unique_ptr<CMsgWnd> notice_;
    CTimer rotation_{this, &CPaneFrame::OnRotationTimer};
};
