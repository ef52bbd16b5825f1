/*
 * Adds a table of four money rows to the stock side bar: the profit of the holding at the current
 * price, and the credit granted, used and available. SetHolding and OnPrice renew the profit,
 * SetCreditAmount the other three.
 */
#include "trade/quick/SideBar4.h"

#include "core/Missing.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/QuickTrade.h"

namespace
{
// The values are row numbers, so their order must be that of the texts in the constructor.
enum Row { kProfit, kGranted, kUsed, kAvailable };
}

CQTStkSideBar4::CQTStkSideBar4()
    : money_({{}, {}}, {{text::SideProfit}, {text::SideGranted}, {text::SideUsed}, {text::SideAvailable}})
{
}

bool CQTStkSideBar4::CreateTables() { return CQTSideBarStk5::CreateTables() && money_.Create(*this, 11079); }

std::vector<CWnd*> CQTStkSideBar4::GetTables()
{
    std::vector<CWnd*> tables = CQTSideBarStk5::GetTables();
    // The table goes in second place, which needs at least one table from the base class.
    tables.insert(tables.begin() + 1, &money_);
    return tables;
}

void CQTStkSideBar4::ShowMoney(bool shows)
{
    if (std::exchange(showsMoney_, shows) != shows) OnSize(GetClientRect().Size());
}

void CQTStkSideBar4::SetHolding(const std::optional<LMP_HOLDING_RECORD>& holding)
{
    CQTSideBarStk5::SetHolding(holding);
    OnPrice();
}

// Of what he has bought; a short sale earns when the price falls.
void CQTStkSideBar4::OnPrice()
{
    // With 1000 bought at 50 and a price of 52, the profit is 2000; the same amount sold short
    // gives -2000.
    const double price = GetCurrentPrice();
    double profit = 0;
    bool holds = false, isKnown = price > 0;
    if (holding_) {
        for (const auto& [part, way] : {std::pair(&holding_->Cash, 1),
                                        std::pair(&holding_->Margin, 1),
                                        std::pair(&holding_->Short, -1),
                                        std::pair(&holding_->OddLot, 1)}) {
            profit += way * part->today * (price - part->averagePrice);
            holds |= part->today != 0; // less than nothing is what he has sold first
            // One held part without an average price makes the whole sum unknown; a part with
            // nothing in it does not matter.
            isKnown &= part->today == 0 || part->averagePrice > 0;
        }
    }
    money_.SetValue(kProfit, 1, holds && isKnown ? COrderUtil::ConvertNumber(profit) : CString(kNoText));
}

void CQTStkSideBar4::SetCreditAmount(const std::optional<CreditAmount>& credit)
{
    const auto show = [&](int row, double CreditAmount::*amount) {
        money_.SetValue(row, 1, credit ? COrderUtil::ConvertNumber(*credit.*amount) : CString(kNoText));
    };
    show(kGranted, &CreditAmount::granted);
    show(kUsed, &CreditAmount::used);
    show(kAvailable, &CreditAmount::available);
}
