// A page that is a list: each of its panes shows one symbol of it, and keys turn to the next ones. The panes are made
// of the page's parameters; whoever changes these makes the page anew.
#pragma once

#include "pages/PageViewWnd.h"
#include "tick/split/SplitParameters.h"

class CStockList;
class CTickPaneWnd;
class RvNotify;

class CSplitPageView : public CPageViewWnd
{
public:
    CSplitPageView();
    ~CSplitPageView() override;

    void InitialUpdate() override;
    bool PreTranslateMessage(const Msg& msg) override;
    void LinkSymbol(CPaneWnd& sender, const SymbolLink& link) override;

    const SplitParameters& GetParameters() const { return parameters_; }
    bool IsSpecialPage() const { return parameters_.IsSpecial(); }
    CTickPaneWnd* GetSymbolPane(int place) const; // null where there is none

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    bool FollowsLink() const override { return false; } // it has a list of its own
    std::vector<CCmdTarget*> GetSubTargets() override;

private:
    // Concern the whole page here, before a pane would take them for itself.
    class CCommands;

    bool ReadParameters();
    void WriteParameters(PageChange change);
    void ReloadWatchList();
    bool HasSymbols() const;
    CString GetSymbolOf(int place) const; // empty beyond the list's end

    bool BuildPage();
    std::optional<std::vector<Owned<PagePane>>> MakePlaces(CSize& size) const;
    void Rebuild();
    void FeedPanes();
    void TellOrderPlaces(const CString& symbol);
    void TurnPage(int step);

    bool IsSecondRowActive() const;
    int& GetRowContent() { return IsSecondRowActive() ? parameters_.subChart2 : parameters_.subChart1; }
    void SetRowContent(int content);
    void StepContent(int step);
    void SetSymbolCount(int count);
    void ChangeFonts(CommandId command);
    void TakeFonts();
    void EditSettings();

    bool OnKey(const Key& key);
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);
    int OnDataNotify(const RvNotify& notify);
    void ShowPageMenu(CPaneFrame& frame, CPoint onScreen);

    SplitParameters parameters_;
    std::shared_ptr<CStockList> list_; // null: there is none
    const std::unique_ptr<CCommands> commands_;
};
