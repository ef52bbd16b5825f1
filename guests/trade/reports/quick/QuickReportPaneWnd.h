// A pane with a quick report, with what one account holds, or with order forms that exchange symbols with the page.
#pragma once

#include "panes/PaneWnd.h"
#include "trade/mini/OrderTabs.h"
#include "trade/reports/quick/QuickReportPane.h"
#include "trade/views/TitleViews.h"

class CQuickReportPaneWnd : public CPaneWnd
{
public:
    CQuickReportPaneWnd();
    ~CQuickReportPaneWnd() override;

    // Null while it shows something else.
    CQuickReportPane* GetReport() const { return report_.get(); }
    CViewStrategyTitleBase* GetAccountView() const { return account_.get(); }
    COrderTabs* GetOrderTabs() const { return forms_.get(); }

    void OnInitialUpdate() override;
    void ApplyModeSetting(const CModeData& changed) override;
    CString GetTitle(Title) const override;
    void OnViewShown(bool shown) override;
    bool CanTakeSymbol(const CString& symbol) const override;
    void PrintDraw(CDC& dc, int page) override;

protected:
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override;
    void OnContextMenu(CPoint onScreen) override;

private:
    CQuickReportModeData& GetSettings() const;
    CString DescribePlace();
    void ShowContent();
    void ShowAccount();
    void OnColorsChanged();
    void Layout();
    void OnSettingsChanged();
    void Reload();
    void SetSync(int place);
    bool HasSync(int place) const;
    bool HasForms() const { return forms_ != nullptr; }

    bool OnSetSymbol(const CString& symbol);
    void OnFormChosen(Lm_DEAL deal);
    void OnPageSymbol(const CString& symbol, PageSymbol use);
    bool OnOrderWish(OrderWish wish, COrder order);

    std::unique_ptr<CQuickReportPane> report_;
    std::unique_ptr<CViewStrategyTitleBase> account_;
    int accountLayout_ = -1; // for which it was made
    std::unique_ptr<COrderTabs> forms_;
    bool isPassing_ = false; // a symbol, to the forms or from them: it does not come back
};
