// The pane for what happens now: the alerts of the day, or the trades of a list as they are made, as a table or as a
// ticker. Each of these is a view (TSPaneView.h).
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "alerts/pane/DUDModeData.h"
#include "alerts/pane/TSPaneView.h"
#include "draw/Fonts.h"
#include "panes/PaneWnd.h"

class DUDPaneWnd : public CPaneWnd
{
public:
    DUDPaneWnd();
    ~DUDPaneWnd() override;

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void ApplyModeSetting(const CModeData& changed) override;
    void OnFontChanged() override;
    CString GetTitle(Title title) const override;
    CStockList* GetStockList() const override { return list_.get(); }

    // --- For its views.
    DUDModeData& GetTSModeData() const;
    const std::shared_ptr<CStockList>& GetSymbolList() const { return list_; } // null where the settings need none
    const CFontRef& GetFontRef(FontKind kind, int steps = 0) const { return fonts_.GetFont(kind, steps); }
    const CColorSet& GetColorSet() const { return GetColors(); }
    CString GetListTitle() const; // "我的自选  成交明细"
    void Layout();
    void ShowTitleOnDoubleClick();
    void ShowSymbolMenu(const CString& symbol, CPoint onScreen);
    void ShowPaneMenu(CPoint onScreen);
    void FollowSettings(); // a view has changed them: it begins anew

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void DrawBody(CDC& dc) override;
    void OnContextMenu(CPoint onScreen) override { ShowPaneMenu(onScreen); }

private:
    void HandleCommands();
    void Rebuild();
    void DeleteView();
    void OpenList();
    bool IsShown() const { return IsActive() && !isCovered_; }
    void FollowVisibility();
    void UpdateSubscription();

    int OnRvDataNotify(const RvNotify& notify);
    void OnKysNews(const KYSNotify& notify);
    bool OnSetSymbolList(const CListID& list);
    void FollowList();
    void OnColorSetChanged();

    int GetHeaderHeight() const;
    void ToggleTitle();
    void SetColumns(int place);
    bool HasColumns(int place) const { return GetTSModeData().GetTableCount() == place + 1; }
    void SetSpeed(int place);
    bool HasSpeed(int place) const;
    void AddSymbolToList();
    void AddAllToList();

    std::shared_ptr<CStockList> list_;
    std::unique_ptr<ITSPaneView> view_;
    CString subscribed_; // the symbols whose trades are followed
    CString menuSymbol_;
    CModeFontSet fonts_;
    bool isCovered_ = false;
};
