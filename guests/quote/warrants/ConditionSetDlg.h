// The bar above the analysis of warrants: the underlying, and what the customer assumes of it. A value that he leaves
// alone is the market's, and follows it.
#pragma once

#include "kyUI/Buttons.h"
#include "quote/QuoteStripWnd.h"
#include "quote/warrants/TrialConditions.h"
#include "symbols/SymbolEditToolBar.h"

// To the parent: he wants to see what comes of these. They are valid.
inline constexpr Message<void(const TrialConditions& conditions)> WM_TRIALCONDITIONS{0x68A};

// For a number that is not negative.
class CUIEditBox : public CEdit
{
public:
    enum class Point { Allowed, Refused };
    explicit CUIEditBox(Point point = Point::Allowed) : point_(point) {}

protected:
    void OnContextMenu(CPoint) override {}
    bool PreTranslateMessage(const Msg& msg) override;

private:
    bool Takes(const CString& typed) const;
    const Point point_;
};

class CConditionSetDlg : public CQuoteStripWnd
{
public:
    static constexpr ControlId<CConditionSetDlg> kId{8160};
    static constexpr ControlId<CKYIconButton> kTrial{1101};
    static constexpr ControlId<CUIEditBox> kFirstEdit{1121}; // price, volatility, days

    explicit CConditionSetDlg(const CColorSet& colors);
    ~CConditionSetDlg() override;
    bool Create(CWnd& parent);

    void SetFonts(const CFont& font);
    void ApplyColours();
    int GetBarHeight() const;

    // The customer's own conditions, and in place of "--" what the market says now. What he is typing stays.
    void SetConditions(const TrialConditions& conditions);
    void SetMarketValues(const CString& price, const CString& volatility);
    TrialConditions GetConditions() const;

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { RecalcLayout(); }

private:
    enum class Source { Market, Customer };

    void RecalcLayout();
    void ShowField(int field, const CString& text, Source source);
    template <int field>
    void OnTyped() // an emptied box goes back to the market
    {
        sources_[field] = edits_[field].GetWindowText().empty() ? Source::Market : Source::Customer;
    }
    bool OnSymbolEntered();
    void OnTrialCalc();
    void SubmitConditions();

    CKYSymbolEditToolBar symbolBar_;
    std::array<CUIEditBox, TrialConditions::kFields> edits_{
        CUIEditBox(), CUIEditBox(), CUIEditBox(CUIEditBox::Point::Refused)};
    std::array<Source, TrialConditions::kFields> sources_{}; // of what stands in an edit
    CKYIconButton trial_;
    CString underlying_;
};
