// The pages with rates of short-term bills: "module://18" has all deals, "module://20" and "module://21" the rate of
// one term. A link may name the symbol.
#pragma once

#include "tick/bills/BillDeals.h"
#include "tick/bills/DealPage.h"
#include "tick/bills/PaneModuleWnd.h"
#include "tick/bills/TermStrips.h"

// What a page shows: the class of its chart, and the symbol without a link's.
struct RateKind {
    std::string_view chart;
    const char* symbol; // empty: none
};

class CTickChartPaneModuleWnd : public CModulePaneWnd
{
public:
    explicit CTickChartPaneModuleWnd(RateKind kind) : kind_(kind) {}
    const RateKind& GetRateKind() const { return kind_; }

protected:
    std::string_view GetChildViewClass(int kind) const override { return kind == tickview::Chart ? kind_.chart : ""; }

private:
    const RateKind kind_;
};

class CTickChartBaseModuleWnd : public CPaneModuleWnd
{
public:
    explicit CTickChartBaseModuleWnd(RateKind kind = {"CTickChartModuleWnd", ""});
    ~CTickChartBaseModuleWnd() override { DestroyWindow(); }

    void InitialUpdate() override;
    CModulePaneWnd& GetPane() const override { return pane_; }

private:
    mutable CTickChartPaneModuleWnd pane_;
};

// --- All deals, below the customer's choices among them.

class CTickChartChequeRateBaseModuleWnd : public CTickChartBaseModuleWnd
{
public:
    CTickChartChequeRateBaseModuleWnd();
    ~CTickChartChequeRateBaseModuleWnd() override { DestroyWindow(); }

    const CDealFilter& GetFilter() const { return filter_; }
    CString GetFilterText() const { return choices_.GetChoices(); }

    void InitialUpdate() override;
    CString GetViewState() const override { return GetFilterText(); }

protected:
    void Layout() override;
    void OnFontChanged() override;
    bool OnCreate() override;

private:
    void OnChoices(const CString& choices);

    CDealFilter filter_;
    CTickChartChequeRateHtmlWnd choices_;
};

// --- One term.

class CTermRateModuleWnd : public CTickChartBaseModuleWnd
{
public:
    CTermRateModuleWnd(RateKind kind, const char* symbols, CTermStripWnd& strip);

    void InitialUpdate() override;
    CTermStripWnd& GetStrip() const { return strip_; }

protected:
    void Layout() override;
    bool OnCreate() override;

private:
    void SelectTenor(int term);
    void OnDataDate(const CString& date);

    const char* const symbols_; // takes the months
    CTermStripWnd& strip_;
};

class CTickChartChequeSymbolRateBaseModuleWnd : public CTermRateModuleWnd
{
public:
    CTickChartChequeSymbolRateBaseModuleWnd();
    ~CTickChartChequeSymbolRateBaseModuleWnd() override { DestroyWindow(); }

    void InitialUpdate() override;

private:
    CCtrlWnd strip_;
};

class CTickChartChequeAccRateBaseModuleWnd : public CTermRateModuleWnd
{
public:
    CTickChartChequeAccRateBaseModuleWnd();
    ~CTickChartChequeAccRateBaseModuleWnd() override { DestroyWindow(); }

private:
    CbtnWnd strip_;
};
