// The grid of order lists, reports and ladders.
#pragma once

#include "kyReportBase/ReportHeader.h"
#include "kyReportBase/ReportLook.h"

// To the parent, beside those of every report.
inline constexpr ReportNotice RN_BUTTONCLICK{1376};    // its command is the cell's hit; 0 for a virtual check box
inline constexpr ReportNotice RN_CONTROLCHANGED{1377}; // a check box, a side, a price type
// In virtual mode, before a cell is drawn, pointed at or clicked: the parent sets its check, buttons or link.
inline constexpr ReportNotice RN_BEFOREDRAW{1383};

class CRevUvezudAzev : public CXTPReportControl
{
public:
    CRevUvezudAzev();

    CCustomReportHeader& GetReportHeader() { return header_; }

    // Each shows after Populate.
    enum class Where { Last, First };
    CXTPReportRecord& AddRecord2(CXTPReportRecords::Ptr record, Where where = Where::Last);

    void ToggleCheckItem(int row, int itemIndex);

    // He holds the mouse in it, or has only just aimed at a button, or another row has come under the mouse: his click
    // means the row that he sees there now.
    bool IsAtHand() const;

    void HandleFocusRow(int row) { SetFocusedRow(row); }
    void AdjustColWidth(Fit fit, Yielding yielding = {}) { FitColumns(fit, {yielding}); }

    // The kind of the frame's colors; none: it keeps to black on white.
    void SetColorSet(std::optional<int> colorKind);
    bool FollowsColorSet() const { return followsColorSet_; }

protected:
    static constexpr int kFromAimToClick = 500; // milliseconds in which the rows have to stand still

    void OnBeforeDraw(const ReportCell& cell) override;
    void OnMouseMove(Keys keys, CPoint at) override;

private:
    CCustomReportHeader header_{*this};
    bool followsColorSet_ = false;
    std::pair<int, int> aim_{-1, -1}; // the row and the button under the mouse
    std::int64_t aimedAt_ = 0;        // when it came there; 0: there is none
};

void SetKyColorSet(CWnd& window, std::optional<int> colorKind); // of all reports in it
