// The pane for the flow of money by sector: a table and a chart of the sectors, and beside them what the active one is
// made of, down to its stocks.
#pragma once

#include "market/pane/OverviewPaneWnd.h"
#include "market/sectors/SectorList.h"
#include "market/sectors/SectorModeData.h"
#include "market/sectors/SectorSplitWnd.h"

class CSectorPaneWnd : public COverviewPaneWnd
{
public:
    CSectorPaneWnd();
    ~CSectorPaneWnd() override;

    void ApplyModeSetting(const CModeData& changed) override;
    CString GetTitle(Title title) const override;
    bool WantsKeyMessage(const Msg& msg) const override;

    // --- For its views.
    CSectorModeData& GetSectorModeData() const;
    const CSectorList& GetList() const { return list_; }
    const CSectorSplitWnd& GetSplit() const { return split_; }
    const CString& GetActiveSector() const { return GetSectorModeData().GetActiveSymbol(CSectorModeData::kSectors); }
    void SelectSector(const CString& symbol); // its members are shown, and the page follows
    void ShowStock(const CString& symbol);    // among the members, if it is one
    void SetType(int type);                   // by what the sectors are compared
    void SortBy(int column);                  // downwards, upwards, and as they were told
    void SetTableRotation(bool rotates);
    void SetChartRotation(bool rotates);
    void KeepSeparateRate(std::vector<unsigned> rates);
    COLORREF GetNameColor(const CString& symbol) const; // as the customer chose it for its market
    void ShowSymbolMenu(const CString& symbol, CPoint onScreen);

protected:
    void Subscribe() override;
    void Unsubscribe() override;
    void OnNews(const RvNotify& notify) override;
    bool* GetShowTitle() const override { return &GetSectorModeData().showTitle; }
    void Layout() override;
    bool OnCreate() override;
    void DrawBody(CDC& dc) override;
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    template <bool CSectorModeData::*Value>
    void OnToggle(CommandId command);
    template <bool CSectorModeData::*Value>
    void Toggle();
    int GetTitleHeight() const;

    CSectorList list_;
    CSectorSplitWnd split_;
    CString menuSymbol_; // of the last menu
};
