// The small K chart of a symbol's page: candles with the usual averages, the volume below, and a button for the period.
#pragma once

#include "kyUI/Buttons.h"
#include "ta/charts/TAChartOf.h"
#include "tick/views/TickChildWnd.h"

class CTickKWnd : public CTAChartOf<CTickChildWnd>
{
public:
    CTickKWnd();
    ~CTickKWnd() override;

    int GetViewFrequency() const; // that of the settings, or the nearest in which the symbol can be shown

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override { LoadData(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnDataReload() override { LoadData(); }
    void OnSettingsChanged() override { LoadData(); }
    void OnColorSetChanged() override;
    void OnPaneActivate(bool active) override { OnShowView(active && IsWindowVisible()); }

    PaneMask GetPaneMask() const override { return PaneMask::TickChart; }
    bool UsesDrawingTools() const override { return true; }
    bool AllowsPlacement() const override { return IsAvailable(); }
    void OnInspectMode(bool on) override;
    void InitToolFont(CModeFontSet& fonts) const override;

protected:
    bool IsAvailable() const; // not the minutes of an exchange that gives only days
    void LoadData();

    bool OnCreate() override;
    void OnSize(CSize) override { CalcLayout(); }
    void OnPaintDraw(CDC& dc) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;

private:
    void CalcLayout();
    void ShowPeriodMenu();
    bool IsPeriodChosen(int place) const;
    void ChoosePeriod(int place);

    CKYIconButton button_;
};
