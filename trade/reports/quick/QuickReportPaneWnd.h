// A pane with a quick report, or with order forms that exchange symbols with the page.
#pragma once

#include "panes/PaneWnd.h"
#include "trade/mini/OrderTabs.h"
#include "trade/reports/quick/QuickReportPane.h"

class CQuickReportPaneWnd : public CPaneWnd
{
public:
    CQuickReportPaneWnd();
    ~CQuickReportPaneWnd() override;

    CQuickReportPane* GetReport() const { return report_.get(); } // null while it shows the forms
    COrderTabs* GetOrderTabs() const { return forms_.get(); }

    void OnInitialUpdate() override;
    void ApplyModeSetting(const CModeData& changed) override;
    CString GetTitle(Title) const override;
    bool CanTakeSymbol(const CString& symbol) const override;

protected:
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override;
    void OnContextMenu(CPoint onScreen) override;

private:
    CQuickReportModeData& GetSettings() const;
    void ShowContent();
    void Layout();
    void OnSettingsChanged();
    void Reload();
    void SetSync(int place);
    bool HasSync(int place) const;
    bool HasForms() const { return forms_ != nullptr; }

    bool OnSetSymbol(const CString& symbol);
    void OnPageSymbol(const CString& symbol, PageSymbol use);
    bool OnOrderWish(OrderWish wish, COrder order);

    std::unique_ptr<CQuickReportPane> report_;
    std::unique_ptr<COrderTabs> forms_;
    bool isTaking_ = false; // the forms get a symbol, and do not give it back
};
