// The page of a Hong Kong stock: ten modules in a fixed grid, all of one symbol. It has no place on a page and settings
// of its own; what it would ask of its place, it asks of the pane around it, or else of its module view.
#pragma once

#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"

class CHKModuleViewWnd;
class CTabContainerWnd;

namespace hkmodule
{
// From the left and the top. They are the windows' ids.
enum Module : int {
    Quote = 1,
    Information,
    Trades,
    InsideOutside,
    BestFive,
    PriceTabs,
    Ratings,
    Brokers,
    ChartTabs,
    News,
};
inline constexpr int kLast = News;
} // namespace hkmodule

class CHKPageWnd : public CTickPaneWnd
{
public:
    static constexpr int kId = 9676;

    CHKPageWnd();
    ~CHKPageWnd() override;

    bool Create(CHKModuleViewWnd& parent);
    void TakeFonts(const CModeData& settings); // those of the pane around it
    void TakeFontSize(int size);
    void ShowSymbol(const CString& symbol, const CListID& list); // the list is what previous and next step through

    // Which tab each container shows, for whoever comes back: "2;5,1#8,3#".
    CString GetTabStateText() const;
    void RestoreTabState(const CString& text);

    CTickPaneWnd* FindOuterPane() const; // null: the module view fills a workspace

    CString GetNotice() const override;

    // --- What its place answers for other panes.
    CTickModeData* GetModeData() const override { return &settings_; }
    bool IsActivePane() const override;
    CPaneDescriptor* GetPaneDescriptor() const override;
    void SetPageModified(PageChange change) override;
    void MarkPageModified(PageChange) override {} // nothing of its settings is stored
    bool IsUpdateSuspended() const override;
    void LinkSymbol(const SymbolLink& link) override;
    void RefreshFrameTitles() override;
    bool PreTranslateMessage(const Msg&) override { return false; }

protected:
    bool HasTabs() const override { return false; } // its modules have some of their own
    std::string_view GetChildViewClass(int kind) const override;
    std::vector<int> GetKindsToShow() const override;
    void Layout() override;
    std::vector<CTickChildWnd*> GetInputViews() const override; // where he points
    bool OnCreate() override;
    void OnContextMenu(CPoint onScreen) override { CWnd::OnContextMenu(onScreen); }
    void OnKeyDown(Key key) override;

private:
    CTabContainerWnd* GetTabs(int module) const;

    mutable CTickModeData settings_;
};

// Where its modules lie: the places of hkmodule::Module, from the first on. What has no room is empty.
std::vector<CRect> ArrangeHKPage(CSize size, int rowHeight);
