// The reports of watched accounts as a table, the newest on top. In the bar and in the panes.
#pragma once

#include "draw/Fonts.h"
#include "draw/ListGridWnd.h"
#include "trade/reports/match/MatchReportStore.h"
#include "ui/ScrollBar.h"

// To the parent: he wants to see all reports of this one's account.
inline constexpr Message<void(const CMatchReportRec& report)> MRN_QUERY{1729};

class CMatchReportListWnd : public CListGridWnd
{
public:
    enum Column { Query, Time, OrderNo, Account, Event, Product, Kind, Price, Quantity };

    // Both must outlive the window.
    CMatchReportListWnd(const CColorSet& colors, const CModeFontSet& fonts);
    ~CMatchReportListWnd() override;

    void OfferQuery(bool offers) { offersQuery_ = offers; } // else the first column has nothing to lead to
    bool Create(CWnd& parent, int id) { return CListGridWnd::Create(parent, {}, id); }

    CMatchReportStore& GetStore() { return store_; }
    void ShowRows(); // after the store or the fonts have changed

    int GetTopRow() const { return topRow_; }
    bool HasRowsBelow() const { return topRow_ + GetPage() < store_.GetCount(); }
    int GetTextHeight() const override;
    bool IsTabStop() const override { return true; }

protected:
    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override;

    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHoverRow(-1); }
    std::function<void()> MakeDoubleClick(CPoint at) override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;
    void OnKeyDown(Key key) override;

private:
    const CMatchReportRec* GetReport(int row) const { return store_.GetAt(topRow_ + row); }
    bool NeedsScrollBar() const { return store_.GetCount() > GetVisibleRowCount(); }
    int GetPage() const { return std::max(GetVisibleRowCount(), 1); } // a low pane may have no room for one row
    int MeasureColumn(int column) const;
    void FitColumns();
    void ScrollTo(int row);
    void OnScroll(ScrollCode, int position) { ScrollTo(position); }
    void SetHoverRow(int row);

    static constexpr ControlId<CScrollBar> kScroll{9192};

    const CModeFontSet& fonts_;
    CMatchReportStore store_;
    CScrollBar scroll_;
    bool offersQuery_ = false;
    int topRow_ = 0;
    CString topReport_; // which report stands there, once he has scrolled
    int hoverRow_ = -1;
};
