// The base of the views of traded volume by price: which days they show, and in how many rows.
#pragma once

#include "tick/prices/PriceVolumes.h"
#include "tick/rows/TickRowsWnd.h"

class CTickPVHWnd : public CTickRowsWnd
{
public:
    static constexpr ControlId<CKYIconButton> kConverge{7601};
    static constexpr ControlId<CKYIconButton> kDiverge{7602};
    static constexpr ControlId<CKYIconButton> kRestore{7603};
    static constexpr ControlId<CKYTwoStateBtn> kOneDay{7604};
    static constexpr ControlId<CKYTwoStateBtn> kTenDays{7605};

    CTickPVHWnd();

    const std::vector<CSession>& GetSessions() const; // in their order; none while the pane has no key

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override { Reload(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    virtual SessionOrder GetOrder() const { return SessionOrder::Price; }
    virtual void DrawSessions(CDC& dc, CStockKey& key) = 0;
    bool IsSymbolSupported() const;
    int GetLastPrice() const; // kNoInt without one
    static bool Covers(const CSession& row, int price) { return row.low <= price && price <= row.high; }
    int FindLastPriceRow() const;

    // Whoever points at a row is told what was traded there.
    void AddRowTip(const CRect& rect, const CSession& row);
    CString GetVolumeText(double volume) const;

    void ShowNews() override;
    int CountRows() const override { return static_cast<int>(GetSessions().size()); }
    bool OnCreate() override;
    void OnPaintDraw(CDC& dc) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    CPriceVolumes::Period GetPeriod() const;
    void SetPeriod(CPriceVolumes::Period period);
    int GetZoom() const;
    void SetZoom(int zoom);
    void StepZoom(int step);
    void Reload(); // also what it has read
    void ListSessions();
    void UpdateSessions(Scroll scroll);

    CPriceVolumes volumes_;
    std::vector<CSession> sessions_;
    std::vector<std::pair<CRect, CSession>> tips_; // of the last paint
    bool isStale_ = false;                         // trades were corrected
    bool isPlaced_ = false;                        // the last price was in the middle

    CKYIconButton converge_, diverge_, restore_;
    CKYTwoStateBtn oneDay_, tenDays_;
};
