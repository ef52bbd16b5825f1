/*
 * Checks the commands about money: balances, withdrawals, bank accounts, profits and
 * subscriptions. Ask plays the server with a given answer and returns what was sent, the result
 * text, the records and the outcome, so one call shows both sides of a command. Most commands are
 * plain tables and are covered by one list of column names. The tests after it cover what such a
 * list cannot express: whole pages, the signature, and the balance that a bank may deliver only
 * when it is asked again with a cookie.
 */
#include "Asked.h"

#include "core/Xml.h"
#include "protocol/Result.h"

#include <gtest/gtest.h>

namespace
{
TEST(Money, EveryTablePutsEachValueIntoItsColumn)
{
    // Four commands of group 5 share these columns, so a change for one of them needs a list of
    // its own.
    constexpr const char* kCash =
        "rtn_code err_code msg branch_name customer_id customer_name apply_date currency amount channel today_drow "
        "today_deposit Trans bank action_type";
    constexpr const char* kTrade =
        "TDate StockID StockName OT TT BS=S>2 OrderNo Qty Price Fee BuyAMT SellAMT Tax Interest DBGuarantee CRDBAmount "
        "DBFee Net DayTradeAmount";
    // An entry gives the attribute, optionally its value after =, and the expected column after >
    // where it differs, so BS=B>1 sends B and expects 1. With + in front the attribute has no
    // column of its own. In command 2/5 the values F7=10, F9=x5 and F11=-3 give the one column 7,
    // with x5 counting as nothing. A CreateTime of fourteen digits without a separator leaves both
    // its columns empty. Commands 13, 36 and 44 share an endpoint, so the columns depend on the
    // command and not on the address.
    const TableCase kTables[] = {
        {4, 22, "efHisEquity.aspx", "Date Currency F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11"},
        {4, 23, "efMarginpress.aspx", "AID TDate F1 F2 F3 F4 F5 F6 F7 Amount Currency"},
        {4,
         50,
         "efDeposit.aspx",
         "ClearDate BrokerID IB ForeignNo ForeignAgent StockID StockName DepositAMT1 DepositAMT2 MarketValue RefPrice"},
        {4, 35, "efPayBankAccount.aspx", "BankNo BankAccount Currency BankName Amount"},
        {4, 27, "efTrans.aspx", "TDate F1 F2 F3=MS>4 F4 F5 F6 F7 F8 Currency BillPrice OrderNo"},
        {4, 25, "efWithdrawAmount.aspx", "AID Amount Currency"},
        {4, 29, "efWithdrawBankAccount.aspx", "BankNo BankAccount Currency BankName AID Amount"},
        {4, 13, "efWithdrawApply.aspx", "Code Msg"},
        {4, 14, "efWithdrawCancel.aspx", "Code Msg"},
        {4,
         9,
         "efQueryWithdraw.aspx",
         "AID TDate CreateTime=20261228~093015>20261228 >093015 OID WD Amount Currency BankNo BankAccount Status Type "
         "TTime CanModify=y>1 CID Source Action State=04>0 Code CodeMsg"},
        {4,
         28,
         "efQueryHisWithdraw.aspx",
         "AID TDate CreateTime=20261228093015> > OID WD Amount Currency BankNo BankAccount Status Type TTime "
         "CanModify=N>0 BankName Action CID Source State=5>1 Code CodeMsg"},
        {5,
         14,
         "hk/eHKBankID.aspx",
         "BrokerBankID BrokerBankName BrokerBankAcc InvestBankID InvestBankName InvestBankAcc"},
        {5, 15, "hk/eHKIOCashAction.aspx", kCash},
        {5, 16, "hk/eHKIOCashAction.aspx", kCash},
        {5, 17, "hk/eHKIOCashQueryHisDetail.aspx", kCash},
        {5, 18, "hk/eHKIOCashQuery.aspx", kCash},
        {5, 26, "hk/eHKCurrencyRate.aspx", "Currency CurrencyName TEXRATE CEXRATE FIXPART RATE MDATE MTIME"},
        {5, 27, "hk/eHKPayMoney.aspx", "TDate NetPay Currency"},
        {5, 29, "hk/eHKQueryPPAccount.aspx", "customer_id currency balance_twd bank_acc_twd"},
        {5, 30, "hk/eHKUNHoldAmount.aspx", "err_code err_msg branch_name customer_id apply_date currency amount msg"},
        {2,
         5,
         "eTrans.aspx",
         "TDate > StockID TT BS=B>1 OT Qty Price F2 F3 F1 Net F8 F6 +F7=10 +F9=x5 F11=-3>7 F5 F10 F13 StockName "
         "ChargeNo F4 PayDate PayDate2 CID EraseDate EraseSeqNo SID OrgTDate TakeDate DayTradeGain InAmt OutAmt Source "
         "Cost Benefit"},
        {2, 13, "eTransMoney.aspx", "T BAcc BFee BNet SAcc SFee STax SNet"},
        {2, 36, "eTransMoney.aspx", "TDate PayDate TakeDate BAcc BFee BNet SAcc SFee STax SNet Gains T Net"},
        {2, 44, "eTransMoney.aspx", kTrade},
        {2,
         24,
         "eUnGains.aspx",
         "TDate StockID StockName TT OT BS=B>1 InfoQty Qty WQty avgCost Benefit CustName MachAcc Fee Tax SCost "
         "ModifyTime ModifyDate ModifyTime2 ModifyCost Cramt Crrate Dnamt Gtamt Dnint Gtint Bcost Mrate Amt Price "
         "CmioAmt CRSelfAmt"},
        {3,
         1,
         "eQueryUnderwriting.aspx",
         "StockID StockName StockType TDate OID Status Msg Memo CanOrder CanCancel Price Price2 Qty1 Qty2 Qty3 Date1 "
         "Date2 Date3 Date4 Date5 Date6 Date7 Broker CancelQty"},
        {3,
         4,
         "eListUnderwriting.aspx",
         "StockID StockName StockType Price Price2 Qty1 Qty2 Qty3 Date1 Date2 Date3 Date4 Date5 Date6 Broker "
         "CancelQty"},
    };
    for (const TableCase& table : kTables)
        ExpectColumns(table);
}

// A page that ends character data itself must neither end the result nor lose anything.
TEST(Money, PagesReachTheCustomerWhole)
{
    // The nested index ends in two closing brackets right before the greater-than sign, which is
    // the sequence that closes a CDATA section. The two ampersands would break the XML if they
    // were copied unescaped.
    const CString page = "<script>if (a[b[0]]>1 && c) d();</script>";
    // Only the first pair names its type. The compiler deduces the type of the list from it, and
    // the braces that follow rely on that.
    for (const auto& [group, subCommand] : {std::pair(4, 8), {4, 12}, {4, 42}, {3, 2}, {3, 3}}) {
        // The page is escaped once in the answer and must equal the original after one parse of
        // the result, so neither a lost nor a doubled escape passes.
        const Asked asked = Ask({.group = group, .subCommand = subCommand}, XmlEscape(page));
        EXPECT_EQ(ParseXml(asked.result).SelectSingleNode("Data/Info/Data").GetText(), page)
            << group << "/" << subCommand;
    }
}

// Money leaves an account only with the customer's signature and password.
TEST(Money, WithdrawalsAndSubscriptionsAreSigned)
{
    const DUDSignature signature = {.signature = "s"};
    // Returns the form by value, so the index operator may be used on it below. A field that was
    // not sent then reads as empty and fails the comparison instead of throwing.
    const auto ask = [&](int group, int subCommand) {
        return Ask({.group = group, .subCommand = subCommand, .signature = signature}, "").form;
    };
    for (const auto& [group, subCommand] : {std::pair(4, 13), {4, 14}, {3, 2}, {3, 3}}) {
        EXPECT_EQ(ask(group, subCommand)["ca1"], "s");
        EXPECT_TRUE(ask(group, subCommand).contains("u4"));
    }
    // These commands of group 5 carry the signature but must not carry the password field.
    for (const int subCommand : {15, 16, 30}) {
        EXPECT_EQ(ask(5, subCommand)["ca1"], "s");
        EXPECT_FALSE(ask(5, subCommand).contains("u4"));
    }
    // The signature is handed over here too, yet neither field may go out with a command that does
    // not need it.
    EXPECT_FALSE(ask(4, 25).contains("ca1"));
    EXPECT_FALSE(ask(4, 25).contains("u4"));
}

TEST(Money, BalancesOfSeveralAccountsLeaveRecords)
{
    // Eleven columns stand against members 5 to 15, so the record for the caller must hold the
    // same values in the same order as the text.
    const ShortRow row = ReadShortRow(
        "AID Currency Balance BuyingPower TWD1 TWD2 TWD3 BalanceTWD OtherTradeBalance TradeBalance Payment");
    const Asked asked = Ask({.group = 5, .subCommand = 28, .accounts = {{.accountId = "A1"}, {.accountId = "A2"}}},
                            "<Data><Row " + row.attributes + "/></Data>");
    EXPECT_EQ(asked.endpoint + " " + asked.form.at("u0"), "hk/eHKBankBalance.aspx A1,A2");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{row.record});
    EXPECT_EQ(Members(*asked.items.records.at(0), 5, 15), row.record);
}

// The values differ from one another, so two swapped columns show up in the comparison. The tests
// below share this row and rename or add to it.
constexpr const char* kBalance =
    "<Row AID='A' Market='M' Currency='HKD' Balance='b' BuyingPower='p' ConfirmDate='d' ConfirmTime='t' Type='y' "
    "TDate='D' T1='1' T2='2' T3='3' T4='4' T5='5' T6='6' T7='7' T8='8' T9='9' T10='10' Amount2='a2' Amount3='a3' "
    "T-1='-1' T-2='-2' BankAccount='k'/>";

TEST(Money, TheBankAnswersAtOnce)
{
    // The second row reports an error. It still takes its place in the result, but with its 24
    // columns empty, even the one for the AID that it names.
    const Asked first = Ask({.group = 5, .subCommand = 19},
                            CString("<Data>") + kBalance + "<Row ErrCode='E' AID='x'/></Data><Account><Row " +
                                "BrokerBankID='1' BrokerBankName='2' BrokerBankAcc='3' InvestBankID='4' "
                                "InvestBankName='5' InvestBankAcc='6' BankUrl='7'/></Account>");
    EXPECT_EQ(first.endpoint, "hk/eHKBankBalance.aspx");
    EXPECT_EQ(first.form, (std::map<CString, CString>{{"u0", "9A01-0012345"}}));
    // T2 and T1 come in this order before the balance, while T3 to T10 follow the date. The 23
    // bars are the separators of 24 empty columns.
    EXPECT_EQ(first.GetRecords(),
              (std::vector<CString>{"A|M|HKD|2|1|b|p|d|t|y|D|3|4|5|6|7|8|9|10|a2|a3|-1|-2|k", CString(23, '|')}));
    // The bank accounts come from the Account part of the answer and go into the summary as F0 to
    // F6. The text is compared literally, so the spacing counts as well.
    EXPECT_NE(first.result.find("<Summary   F0='1'  F1='2'  F2='3'  F3='4'  F4='5'  F5='6'  F6='7'"), CString::npos)
        << first.result;

    // Asked with a cookie, the same row loses Market and Type, and the result has no summary.
    const Asked next =
        Ask({.group = 5, .subCommand = 20, .rows = {{"0", "c"}}}, CString("<Data>") + kBalance + "</Data>");
    EXPECT_EQ(next.GetRecords(), std::vector<CString>{"A||HKD|2|1|b|p|d|t||D|3|4|5|6|7|8|9|10|a2|a3|-1|-2|k"});
    EXPECT_EQ(next.result.find("<Summary"), CString::npos);
}

// An amount whose account or currency is unknown is not shown.
TEST(Money, ABalanceCountsUpToTheFirstValueThatItNeedsAndLacks)
{
    // Without BuyingPower the account, currency and balance stay, but Market, T1 and T2 are
    // dropped although the row has them. The confirmation behaves differently: a missing date
    // takes the time with it, a missing time leaves the date, and the later columns are filled in
    // both cases.
    const std::pair<CString, const char*> kCases[] = {
        {"AID", "|||||||||||||||||||||||"},
        {"Currency", "A|||||||||||||||||||||||"},
        {"BuyingPower", "A||HKD|||b||||||||||||||||||"},
        {"ConfirmDate", "A|M|HKD|2|1|b|p|||y|D|3|4|5|6|7|8|9|10|a2|a3|-1|-2|k"},
        {"ConfirmTime", "A|M|HKD|2|1|b|p|d||y|D|3|4|5|6|7|8|9|10|a2|a3|-1|-2|k"},
    };
    for (const auto& [lacking, record] : kCases) {
        // Renaming the attribute makes it missing while the rest of the row stays as it was.
        const Asked asked = Ask({.group = 5, .subCommand = 19}, "<Data>" + Replace(kBalance, lacking, "X") + "</Data>");
        EXPECT_EQ(asked.GetRecords(), std::vector<CString>{record}) << lacking;
    }
}

TEST(Money, WithoutBalancesNoBanksAreNamed)
{
    const Asked asked = Ask({.group = 5, .subCommand = 19}, "<Data/><Account><Row BrokerBankID='1'/></Account>");
    EXPECT_NE(asked.result.find("<Summary   F0=''  F1=''  F2=''  F3=''  F4=''  F5=''  F6=''"), CString::npos)
        << asked.result;
}

// While the bank is still at work its answer is a cookie, with which the caller asks again.
TEST(Money, TheBankAnswersLater)
{
    for (const int subCommand : {19, 20}) {
        // The cookie row decides the outcome even though a complete balance stands before it. The
        // result is then not a table but the next request, command 5/20, whose text ends in the
        // new cookie.
        const Asked asked = Ask({.group = 5, .subCommand = subCommand, .rows = {{"0", "a+b/c=="}}},
                                CString("<Data>") + kBalance + "<Row Cookie='d+e=='/></Data>");
        EXPECT_EQ(asked.outcome, DUDObject::AskAgain);
        const CXmlNode request = ParseXml(asked.result);
        EXPECT_EQ(request.GetAttribute("Cmd") + "/" + request.GetAttribute("SubCmd"), "5/20");
        EXPECT_EQ(request.GetText(), "0d+e==");
        // Command 19 ignores the row and sends the account. Command 20 sends the row, with the
        // plus, slash and equals signs of the cookie left unescaped.
        EXPECT_EQ(asked.body, subCommand == 19 ? "u0=9A01-0012345" : "p0=0&p1=a+b/c==");
    }
    // Two rows leave the body empty.
    EXPECT_EQ(Ask({.group = 5, .subCommand = 20, .rows = {{"0"}, {"1"}}}, "<Data/>").body, "");
    EXPECT_EQ(Ask({.group = 5, .subCommand = 21, .rows = {{"0", "c"}}}, "<Data/>").outcome, DUDObject::Done);
    // Commands 21 and 22 differ in how the waiting ends: with the same empty answer 21 is done,
    // while 22 reports a timeout under code 8200.
    const Asked late = Ask({.group = 5, .subCommand = 22, .rows = {{"0", "c"}}}, "<Data/>");
    EXPECT_EQ(std::to_string(late.items.code) + late.items.description, "8200Time Out");
}
} // namespace
