// What the small trading windows show of a single symbol: its title, and a few views behind tabs.
#pragma once

#include "tick/hosted/MQTabContainerWnd.h"
#include "tick/pane/TickPaneWnd.h"

class CMiniTradeQuoteWnd : public CTickPaneWnd
{
public:
    CMQTabContainerWnd& GetContainer() const;

protected:
    virtual std::vector<CMQTabContainerWnd::ViewClass> GetViewClasses() const;

    std::string_view GetChildViewClass(int kind) const override;
    std::vector<int> GetKindsToShow() const override;
    void Layout() override;
    bool OnCreate() override;
    void OnContextMenu(CPoint) override {} // its commands are for the whole page of a symbol
};

class CMiniTradeOddQuoteWnd : public CMiniTradeQuoteWnd
{
protected:
    std::vector<CMQTabContainerWnd::ViewClass> GetViewClasses() const override;
};
