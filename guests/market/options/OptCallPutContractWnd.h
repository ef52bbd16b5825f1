// What the chosen call and put are worth: their greeks and the parts of their prices, beside each other.
#pragma once

#include "draw/TextBlocks.h"
#include "kyStock/StockkeyPool.h"
#include "market/options/OptionModeData.h"
#include "ui/Wnd.h"

class CModeFontSet;

class COptCallPutContractWnd : public CWnd
{
public:
    static constexpr int kId = 9142;
    static constexpr int kRows = 10;

    COptCallPutContractWnd();
    ~COptCallPutContractWnd() override;
    bool Create(CWnd& parent);

    void SetLayoutMode(COptionModeData::View view); // one side alone, or both
    void SetFonts(const CModeFontSet& fonts);
    void SetSeries(const CString& call, const CString& put); // empty: none; it is subscribed from now on
    CString GetValueText(bool isCall, int row) const { return (isCall ? callTexts_ : putTexts_)[row]; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Invalidate(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

private:
    // The titles are as wide as they need, and the values share the rest.
    class CTable : public CTextCellGrid
    {
    public:
        std::vector<int> LayoutNaturalWidths(const CRect& rect) const override;

        int columns = 3;
        int titleColumn = 0;
        int titleWidth = 0;
    };
    using Texts = std::array<CString, kRows>;

    int OnRvDataNotify(const RvNotify& notify);
    void Recalculate();
    Texts ReckonSide(const CString& symbol) const;

    COptionModeData::View view_ = COptionModeData::TForm;
    CString call_;
    CString put_;
    CStockkeyPoolMgr pool_;
    Texts callTexts_;
    Texts putTexts_;
    CTable table_;
    CFont titleFont_;
    CFont valueFont_;
};
