/*
 * Picks the view for a class name by trying its sources in turn: first the three tables of record
 * views, then the names that share one page command, then one query of holdings, and last the
 * names that get just a notice. The first match wins, so a name found in a record table never
 * reaches the later tests. The notice view is made without words; they come when its property node
 * is loaded, from the description that stands there.
 */
#include "trade/accounts/AccountViews.h"

#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderEntry.h"
#include "trade/accounts/AccountQueryView.h"
#include "trade/accounts/PageView.h"
#include "trade/accounts/RecordView.h"
#include "ui/Controls.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
// Both names below lead to a page view with this one command.
constexpr TSCommandID kEquity{4, 8};
constexpr const char* kEquityPages[] = {"CViewBruxInstantAccountAccess", "CViewBruxAfterHoursEquity"};

// Web pages of the brokerage and trades in warrants, for which its trading server has no query.
constexpr const char* kNotOffered[] = {"CViewBruxHKRealizedGainLoss",
                                       "CViewBruxHKSumOverseasIncome",
                                       "CViewBruxHKW8BEN",
                                       "CViewBruxHKUnblock",
                                       "CViewBruxAuctionTrust",
                                       "CViewBruxInternetBank",
                                       "CViewBruxStockApplyPrePayment",
                                       "CViewBruxStockAdvanceCollection",
                                       "CViewBruxETFTransfer",
                                       "CViewBruxStockTransfer",
                                       "CViewBruxStockBargainRemit",
                                       "CViewBruxDRsReceiveTransfer",
                                       "CViewBruxRemitBorrowBalance",
                                       "CViewBruxRemitControllStockDRs",
                                       "CViewBruxWarrantAgent",
                                       "CViewBruxWarrIntegrate",
                                       "CViewBruxWarrFolder",
                                       "CViewBruxWarrSettlementAmount",
                                       "CViewBruxWarrStockAgent",
                                       "CViewBruxWarrStockAgent1"};

// Says so, in place of an empty tab.
class CNotOfferedView : public CViewBase
{
public:
    // The window goes while this class still exists: later, in the base destructor, its overrides
    // would no longer be called and the label would be gone.
    ~CNotOfferedView() override { DestroyWindow(); }
    void DoPropExchange(CXTPPropExchangeXMLNode& px) override
    {
        // Saving adds nothing to the node. The notice needs the description, which OnCreate does
        // not have, so it is worded here.
        if (!px.IsLoading()) return;
        const CString name = px.GetNode().GetAttribute(tradekey::Description);
        notice_.SetWindowText(Format(text::NotOffered, name));
    }

protected:
    bool OnCreate() override { return CViewBase::OnCreate() && notice_.Create(*this, {.kind = ControlKind::Label}); }
    void OnSize(CSize size) override
    {
        constexpr int kMargin = 16, kHeight = 48;
        // The right edge never falls left of the margin: a width of 300 gives 284, a width of 20
        // gives 16, which is an empty label and not one of negative width.
        notice_.MoveWindow({kMargin, kMargin, std::max(size.cx - kMargin, kMargin), kMargin + kHeight});
    }
    void OnEraseBkgnd(CDC& dc) override { dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE)); }

private:
    CStatic notice_;
};
} // namespace

std::unique_ptr<CViewBase> MakeAccountView(const CString& className)
{
    for (const auto views : {GetStockRecords(), GetContractRecords(), GetOverseasRecords()})
        for (const RecordViewInfo& view : views)
            if (view.className == className) return std::make_unique<CRecordView>(view);
    // Each entry is compared with a CString, so the text counts and not the address of the
    // literal.
    if (std::ranges::count(kEquityPages, className) > 0) return std::make_unique<CPageView>(kEquity);
    if (className == "CViewBruxHKHoldingSell") return std::make_unique<CHKHoldingQueryView>();
    if (std::ranges::count(kNotOffered, className) > 0) return std::make_unique<CNotOfferedView>();
    return nullptr;
}
