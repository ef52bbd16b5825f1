/*
 * Shows the server's page of choices and holds what is chosen as three lists in text form. The
 * page's script hands over a selection, which is checked, kept and sent on as one text joined by
 * hyphens. The chart's page sends it to its parent window. The page above the list sends it to the
 * window named by SetOwnerWnd, and takes selections through SetChequeSelectionToOwner alone.
 */
#include "tick/bills/DealPage.h"

#include "resources/texts/Bills.h"
#include "tick/bills/BillDeals.h"
#include "ui/MessageBox.h"

namespace
{
const RuntimeClass<CTickChartChequeRateHtmlWnd> chartPage;
const RuntimeClass<DUDChequeRateDetailHtmlWnd> listPage;

// Posted: the page waits for its answer, not for the customer's.
constexpr Message<void(TextId)> WM_TELLREFUSAL{0x531};
} // namespace

CTickChartChequeRateHtmlWnd::CTickChartChequeRateHtmlWnd()
    : CTickChartChequeRateHtmlWnd("https://[Kyro.HTMLSERVER]/kyroweb/kyv1.aspx?a=S&c=10", {"10,1,30", "1,2,3,4", "1,2"})
{
}

CTickChartChequeRateHtmlWnd::CTickChartChequeRateHtmlWnd(const char* address, Choices choices)
    : address_(address), choices_(std::move(choices))
{
    On(WM_TELLREFUSAL, &CTickChartChequeRateHtmlWnd::TellRefusal);
}

void CTickChartChequeRateHtmlWnd::TellRefusal(TextId reason) { ShowMessage(this, reason, MB_ICONEXCLAMATION); }

void CTickChartChequeRateHtmlWnd::ShowChoices(const CString& former)
{
    if (!former.empty()) {
        if (ParseDealChoices(former)) {
            // "10,1,30-1,2,3,4-1,2" falls into "10,1,30", "1,2,3,4" and "1,2". The check before
            // matters, as the places 0 to 2 are read without another.
            std::vector<CString> lists = Split(former, "-");
            std::erase(lists, CString());
            choices_ = {lists[0], lists[1], lists[2]};
        }
        // Sent before the page is loaded, so the deals need not wait for the server. If the former
        // text could not be read, the present choices go out instead.
        SendMessage(GetParent()->GetSafeHwnd(), WM_DEALCHOICES(GetChoices()));
    }
    Navigate(address_);
}

CString CTickChartChequeRateHtmlWnd::GetChoices() const
{
    const auto& [term, bills, kinds] = choices_;
    return term.empty() || bills.empty() || kinds.empty() ? CString() : term + "-" + bills + "-" + kinds;
}

// The term may hold digits and commas only: "10,1,30" passes, "10,1,-5" does not. The other two
// lists just must not be empty. Of several faults only the first is told, in the order term,
// bills, deals.
bool CTickChartChequeRateHtmlWnd::Check(const Choices& choices)
{
    const bool isTerm = !choices.term.empty() && choices.term.find_first_not_of("0123456789,") == CString::npos;
    if (isTerm && !choices.bills.empty() && !choices.kinds.empty()) return true;
    const TextId missing = !isTerm                 ? text::BadTerm
                           : choices.bills.empty() ? text::NoBillChosen
                                                   : text::NoDealKindChosen;
    PostMessage(GetSafeHwnd(), WM_TELLREFUSAL(missing));
    return false;
}

void CTickChartChequeRateHtmlWnd::SetChequeSelection(Text term, Text bills, Text kinds)
{
    // A refused selection leaves the former choices in place and sends nothing.
    if (!Check({term, bills, kinds})) return;
    SetChequeParams({term, bills, kinds});
    SendMessage(GetParent()->GetSafeHwnd(), WM_DEALCHOICES(GetChoices()));
}

// --- Above the list

DUDChequeRateDetailHtmlWnd::DUDChequeRateDetailHtmlWnd()
    : CTickChartChequeRateHtmlWnd("https://[Kyro.HTMLSERVER]/kyroweb/kyv1.aspx?a=S&c=12",
                                  {"10,1,180", "1,2,3,4,5", "1,2,1"})
{
}

void DUDChequeRateDetailHtmlWnd::SetTradeDate(const CString& date) { FireScriptEvent("chgTradeDateChange", {date}); }

void DUDChequeRateDetailHtmlWnd::SetDealKind(int kind)
{
    // Kind 2 gives "2,1", and 0 gives "1,2,1". Term and bills stay, and the list gets no message:
    // the page's script reads the lists through GetChequeSelection2.
    SetChequeParams({GetParams().term, GetParams().bills, kind == 0 ? "1,2,1" : Format("%d,1", kind)});
}

void DUDChequeRateDetailHtmlWnd::SetChequeSelectionToOwner(Text term, Text bills, Text kinds)
{
    SetChequeParams({term, bills, kinds});
    if (Check({term, bills, kinds})) SendMessage(list_, WM_DEALCHOICES(GetChoices()));
}
