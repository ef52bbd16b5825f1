// The analysis of an underlying's warrants: the table lists them, the bar above it takes what the customer assumes, and
// the chart below it shows what each warrant in view would gain.
#pragma once

#include "quote/QuoteCompanion.h"
#include "quote/QuotePaneWnd.h"
#include "quote/warrants/ConditionSetDlg.h"
#include "quote/warrants/EffectChartWnd.h"

class CTAStockKey;

// Prices of the underlying from 10% below the assumed one to 10% above it.
ProfitCurve MakeProfitCurve(const CStockKey& warrant, const CStockKey& underlying, const WarrantTrial& trial);

class CWarrantAnalysis final : public CQuoteCompanion
{
public:
    explicit CWarrantAnalysis(CQuotePaneWnd& table);
    ~CWarrantAnalysis() override;

    bool Create() override;
    void Start() override;
    CRect Layout(CRect area) override;
    void SetFonts(const CFont& font) override;
    void ApplyColours() override;

    void OnRowsShown() override { BuildProfitCurves(); }
    void OnCursorMoved(const CString& symbol) override;
    void OnDataNotify(const RvNotify& notify) override;
    void OnListOffered(const CListID& list) override;
    void AdaptContextMenu(CMenu& menu) const override;
    std::optional<COLORREF> GetNameColor(const CString& symbol) const override; // its curve's

    CConditionSetDlg& GetBar() { return bar_; }
    CEffectChartWnd& GetChart() { return chart_; }

private:
    enum class Warn { No, Yes };

    TrialConditions GetStoredConditions() const;
    void OnConditions(const TrialConditions& conditions);
    void OnTabChosen(int tab);
    void LoadWarrantList(Warn warn);
    void RefreshConditionBar();
    void Follow();
    void BuildProfitCurves();
    void ChooseWarrant(const CString& symbol) { table_.ChooseSymbol(symbol); }
    void OpenWarrant(const CString& symbol) { table_.OpenSymbol(symbol); }
    void ShowWarrantMenu(const CString& symbol, CPoint onScreen);

    CConditionSetDlg bar_;
    CEffectChartWnd chart_;
    std::unique_ptr<CTAStockKey> underlying_; // null: the market does not know it
    bool hasWarrants_ = false;
    CTimer follow_{this, &CWarrantAnalysis::Follow};
};
