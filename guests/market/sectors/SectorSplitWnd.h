// The parts of the pane for sectors: table and chart at the left; at the right the active sector's sub-industries, the
// stocks of one of these, and bubbles.
#pragma once

#include "market/sectors/SectorBoardWnd.h"
#include "market/sectors/SectorIdxInfo.h"
#include "market/sectors/SectorScatterWnd.h"
#include "panes/PaneSplitWnd.h"

class CSectorSplitWnd : public CPaneSplitWnd
{
public:
    explicit CSectorSplitWnd(CSectorPaneWnd& pane);
    ~CSectorSplitWnd() override;

    CSectorBoardWnd& GetBoard() const { return *board_; }
    CSectorIdxInfoFI& GetSubIndustries() const { return *subIndustries_; }
    CSectorIdxInfo& GetStocks() const { return *stocks_; }
    CSectorScatterWnd& GetBubbles() const { return *bubbles_; }

    void SetActive(bool active); // nobody sees an inactive one
    void FollowSettings();
    void OnRowsChanged();
    void OnOrderChanged();
    void OnTypeChanged();
    void OnActiveSectorChanged();
    void ShowMember(const CString& symbol);
    void OnDataNotify(const RvNotify& notify);

protected:
    bool OnCreate() override;
    void OnBarMoved(const CArea& former) override;

private:
    struct Shown {
        bool members = false;
        bool bubbles = false;
        std::vector<unsigned> rates;
        friend bool operator==(const Shown&, const Shown&) = default;
    };
    void PlaceParts(const Shown& shown);

    CSectorPaneWnd& pane_;
    const std::unique_ptr<CSectorBoardWnd> board_;
    const std::unique_ptr<CSectorIdxInfoFI> subIndustries_;
    const std::unique_ptr<CSectorIdxInfo> stocks_;
    const std::unique_ptr<CSectorScatterWnd> bubbles_;
    std::optional<Shown> shown_;
    bool isActive_ = false;
};
