// The page of the HTML server on which the customer chooses among the deals in short-term bills: their term, and the
// kinds of bills and deals. His choices are lists of numbers (tick/bills/BillDeals.h).
#pragma once

#include "web/html/HtmlViewWnd.h"

// To the window that shows the deals.
inline constexpr Message<void(const CString& choices)> WM_DEALCHOICES{0x700};

class CTickChartChequeRateHtmlWnd : public CHtmlViewWnd
{
public:
    CTickChartChequeRateHtmlWnd();
    ~CTickChartChequeRateHtmlWnd() override { DestroyWindow(); }

    // Goes to the page, with what he had chosen before. Empty: as it begins.
    void ShowChoices(const CString& former);
    CString GetChoices() const; // empty as long as one of the lists is

    // The script's.
    void SetChequeSelection(Text term, Text bills, Text kinds) override;
    CString GetChequeSelection() override { return GetChoices(); }

protected:
    struct Choices {
        CString term;
        CString bills;
        CString kinds; // that of the list ends with 0 for cancelled deals alone
    };
    CTickChartChequeRateHtmlWnd(const char* address, Choices choices);

    bool IsAlwaysStyled() const override { return true; }
    bool Check(const Choices& choices); // false: he is told what is missing
    const Choices& GetParams() const { return choices_; }
    void SetChequeParams(const Choices& choices) { choices_ = choices; }

private:
    void TellRefusal(TextId reason);

    const char* const address_;
    Choices choices_;
};

// Above the list of the deals.
class DUDChequeRateDetailHtmlWnd : public CTickChartChequeRateHtmlWnd
{
public:
    DUDChequeRateDetailHtmlWnd();

    void SetOwnerWnd(HWND list) { list_ = list; }
    void SetTradeDate(const CString& date);
    void SetDealKind(int kind); // that the page begins with; 0: all

    void SetChequeSelection(Text, Text, Text) override {}
    void SetChequeSelectionToOwner(Text term, Text bills, Text kinds) override;
    CString GetChequeSelection2() override { return GetChoices(); }

private:
    HWND list_;
};
