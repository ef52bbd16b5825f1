// The pane for what happens now: the alerts of the day, or the trades of a list as they are made, as a table or as a
// ticker. Each of these is a view (TSPaneView.h).
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "alerts/pane/DUDModeData.h"
#include "alerts/pane/NowPaneWnd.h"
#include "alerts/pane/TSPaneView.h"

class DUDPaneWnd : public CNowPaneWnd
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
    CString GetListTitle() const;                                              // "我的自选  成交明细"
    void Layout();
    void ShowTitleOnDoubleClick();
    void FollowSettings();            // a view has changed them: it begins anew
    void KeepFirstColumn(int column); // of those that scroll

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void DrawBody(CDC& dc) override;
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnKeyDown(Key key) override;
    bool SetFrozen(bool frozen) override { return view_ && view_->SetFrozen(frozen); }
    void PickMenuSymbol(const CString& symbol) override;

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
    void AddAllToList();

    std::shared_ptr<CStockList> list_;
    std::unique_ptr<ITSPaneView> view_;
    CString subscribed_; // the symbols whose trades are followed
    bool isCovered_ = false;
};
