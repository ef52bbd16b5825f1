// A symbol at one glance: K chart and asks above, bids and the chart of the day below. The prices of both sides stand
// in one column in the middle. The other one has figures in place of the charts.
#pragma once

#include "tick/views/TickGroupWnd.h"

class CIntegratedInfoWnd : public CTickGroupWnd
{
public:
    enum Place : int { UpperLeft, Asks, Bids, LowerRight, kPlaces };

    CIntegratedInfoWnd();
    ~CIntegratedInfoWnd() override;

    CTickChildWnd* GetView(Place place) const { return views_[static_cast<std::size_t>(place)].get(); }
    std::vector<CTickChildWnd*> GetShownViews() override;

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

protected:
    virtual std::string_view GetHostedViewClass(Place place) const;

    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaintDraw(CDC& dc) override;

private:
    void Layout();
    int CalcMiddleWidth() const;

    std::array<std::unique_ptr<CTickChildWnd>, kPlaces> views_;
    int middle_ = 0; // width of the prices
    bool isShown_ = false;
};

class CIntegratedInfoTwoWnd : public CIntegratedInfoWnd
{
protected:
    std::string_view GetHostedViewClass(Place place) const override;
};
