// What the small trading windows show of a single symbol: a box to enter another one, its title, and a few views behind
// tabs.
#pragma once

#include "kyUI/Buttons.h"
#include "symbols/SymbolComboBox.h"
#include "tick/hosted/MQTabContainerWnd.h"
#include "tick/pane/TickPaneWnd.h"

class CMiniTradeQuoteWnd : public CTickPaneWnd
{
public:
    CMiniTradeQuoteWnd();

    CMQTabContainerWnd& GetContainer() const;
    CSymbolComboBox& GetSymbolBox() { return symbol_; }

protected:
    virtual std::vector<CMQTabContainerWnd::ViewClass> GetViewClasses() const;

    std::string_view GetChildViewClass(int kind) const override;
    std::vector<int> GetKindsToShow() const override;
    void Layout() override;
    void OnColorsChanged() override;
    bool OnCreate() override;
    void OnContextMenu(CPoint) override {} // its commands are for the whole page of a symbol

private:
    bool OnSymbolEntered();
    void ColorControls();

    CTSAPSymbolComboBox symbol_;
    CKYIconButton search_;
};

class CMiniTradeOddQuoteWnd : public CMiniTradeQuoteWnd
{
protected:
    std::vector<CMQTabContainerWnd::ViewClass> GetViewClasses() const override;
};
