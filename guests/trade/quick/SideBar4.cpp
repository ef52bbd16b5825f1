/*
 * Fills a table of four money rows beside the stock ladder: what the holding has gained, and three
 * amounts of credit. The gain is worked out again from holding_ and the current price on each
 * SetHolding and OnPrice; the credit rows change only with SetCreditAmount. An amount that is not
 * known shows kNoText, never a zero.
 */
#include "trade/quick/SideBar4.h"

#include "core/Missing.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/QuickTrade.h"
#include "trade/accounts/Position.h"

namespace
{
// In the order of the rows that the constructor gives to money_, since SetValue finds a row by its
// index.
enum Row { kProfit, kGranted, kUsed, kAvailable };
}

CQTStkSideBar4::CQTStkSideBar4()
    : money_({{}, {}}, {{text::SideProfit, false, CCustomRecordItem5::Kind::Gain},
                        {text::SideGranted},
                        {text::SideUsed},
                        {text::SideAvailable}})
{
}

bool CQTStkSideBar4::CreateTables() { return CQTSideBarStk5::CreateTables() && money_.Create(*this, 11079); }

std::vector<CWnd*> CQTStkSideBar4::GetTables()
{
    std::vector<CWnd*> tables = CQTSideBarStk5::GetTables();
    // Second place: the base returns its table and then that table's button, so the money comes
    // between the two.
    tables.insert(tables.begin() + 1, &money_);
    return tables;
}

void CQTStkSideBar4::ShowMoney(bool shows)
{
    // The new value is stored before OnSize runs, and a call that changes nothing lays out
    // nothing.
    if (std::exchange(showsMoney_, shows) != shows) OnSize(GetClientRect().Size());
}

void CQTStkSideBar4::SetHolding(const std::optional<LMP_HOLDING_RECORD>& holding)
{
    CQTSideBarStk5::SetHolding(holding);
    // After the base, because OnPrice reads holding_.
    OnPrice();
}

void CQTStkSideBar4::OnPrice()
{
    const std::optional<double> gain = holding_ ? GetGain(*holding_, GetCurrentPrice()) : std::nullopt;
    money_.SetValue(kProfit, 1, gain ? COrderUtil::ConvertNumber(*gain) : CString(kNoText));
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
