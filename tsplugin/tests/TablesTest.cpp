/*
 * Puts each entry of one list through the same steps: build an XML answer with a single row, pass
 * it to Ask, then check the outcome, the page asked for and the text of the records. An entry thus
 * needs no code of its own. Some rows own a further row, which arrives as a Subrow inside Detail
 * and is expected as a separate record after that of its owner. Since the checks compare whole
 * strings, a changed column order, a renamed attribute or a different conversion fails for the
 * entry concerned.
 */
#include "Asked.h"

namespace
{
// One full row for each table of futures, Hong Kong, money and settlement, and the columns that a caller expects.
struct Table {
    // A sub-command alone is not unique, so both numbers are needed: 24 occurs in groups 5, 4 and
    // 2, each time with another page and other columns. The pages of group 5 lie under hk/, and
    // those of group 4 begin with ef or, for sub-commands 38 to 40, with eI. Entries of one group
    // need not be adjacent; group 5 stands both before and after group 4.
    int group;
    // Several sub-commands can ask the same page and still read it differently. Sub-commands 7, 26
    // and 43 of group 4 go to efPosition.aspx; 7 and 43 expect the full record, while 26 gets much
    // the same row and expects just its first five attributes, a to e. Sub-commands 13, 36 and 44
    // of group 2 share eTransMoney.aspx, yet BAcc is the second column of the first, the fourth of
    // the second and absent from the third. The columns therefore cannot be derived from the page.
    int subCommand;
    // Relative path of the page, without a leading slash. It serves both as the expected value and
    // as the label in failure messages. As a label it may fit several entries, for example three
    // with efPosition.aspx, so look at the expected record as well. It can also be the one thing
    // that tells entries apart: sub-commands 15, 17 and 18 of group 5 have the same attributes and
    // the same record, so if one of them went to the page of another, nothing but this field would
    // show it.
    const char* endpoint;
    // Placed inside the Row tag as it stands, so it has to be valid XML; single quotes are allowed
    // there and need no escaping in a C++ literal. Values that are merely copied get a short mark,
    // a, b, c up to z and then a1, b1, often in the order of their columns, so a value in the
    // wrong column is easy to spot. Where the order differs, the marks show it: Mode='c' is sent
    // last to efIOrderSet.aspx but expected first. Values that get converted have a realistic form
    // instead, such as BS='S'.
    const char* attributes;
    // An empty string means that the row owns nothing. It must not be null, because the loop reads
    // its first character. The marks start again at a, so the same letter can occur in the row and
    // in its child. The child also has its own conversions: for efIQuery.aspx BS='S' becomes 2 in
    // the row but remains S in the child, and CreateTime is split into two columns in the row but
    // stays in one in the child.
    const char* detail; // attributes of what belongs to the row
    // The record of the row comes first, that of its child second with a space in front; an empty
    // detail goes with exactly one record. A column without a value keeps its place: the record of
    // hk/eHKMultiOrder.aspx starts with 0, made from an empty ErrCode, and two empty columns
    // before c. hk/eHKCancelPreDelete.aspx expects a dash in its fourth column, for which its row
    // sends nothing. A column added in the middle moves all those after it, so count the bars when
    // changing a record.
    std::vector<CString> records;
};

// Codes are translated, and the rule can differ from table to table. Among the sides B is 1 and S
// is 2, and in the child of efClosedPosition.aspx OB is 5 and OS is 6. In efQueryAll.aspx FOK
// becomes 1 and IOC 2, while efMatch.aspx keeps FOK as text. CanCancel='Y' stays Y for
// eQueryUnderwriting.aspx. Action='4' remains 4 in the child of efQueryAll.aspx but turns into 99
// in those of eSAQuery.aspx and eSAHisQuery.aspx. Compare the entries here before sharing a
// conversion between tables.
TEST(Tables, EveryValueComesIntoItsColumn)
{
    // Times and sums are worked out too. CreateTime='20261228 093015' fills a date and a time
    // column in the row of efQueryAll.aspx, whereas MatchTime of efMatch.aspx stays in one. For
    // hk/eHKMatch.aspx Price 1.5 times Qmatched 2 gives 3.00; hk/eHKHisMatch.aspx expects the same
    // and next to it 202612, the year and month of 20261228. For eTrans.aspx F7, F9 and F11 are
    // 33, 34 and 35 and appear only as their sum, 102. Such attributes need real numbers, as a
    // letter could not be multiplied or added.
    const Table kTables[] = {
        {5, 1, "hk/eHKOrder.aspx", "TDate='a' OID='b' OrderNo='c' Type='d' Mode='e'", "", {"a|b|c|d|e"}},
        {5, 2, "hk/eHKModifyOrder.aspx", "TDate='a' OID='b' ODID='c' OrderNo='d' Mode='e'", "", {"a|b|c|d|e"}},
        {5,
         5,
         "hk/eHKMatch.aspx",
         "TDate='a' TT='b' StockID='c' OT='d' Price='1.5' Qmatched='2' OrderNo='g' CID='h' Fee='i' OID='j' "
         "Session='k' Currency='l' Source='m' PriceType='n' OMID='o' UBID='p' AID='q' SettleCurrency='r' "
         "BS='S' MatchTime='20261228 093019' UpdateTime='20261228 093016'",
         "",
         {"a|b|c|2|d|1.5|2|3.00|g|20261228|093019|h|i|j|k|l|m|n|20261228|093016|o|p|q|r"}},
        {5,
         6,
         "hk/eHKTrans.aspx",
         "AID='a' UBID='b' ExchangeID='c' TDate='d' AccDate='e' StockID='f' Qty='g' Amount='h' Price='1.5' "
         "Currency='j' Fee1='k' OtherFee='l' Net='m' Fee2='n' Fee3='o' Fee4='p' Fee5='q' Fee6='r' Fee7='s' "
         "Source='t' TT='u' Fee='v' StockName='w' SettleCurrency='x' BS='S'",
         "",
         {"a|b|c|d|e|f|2|g|h|1.5|j|k|l|m|n|o|p|q|r|s|t|u|v|w|x"}},
        {5,
         8,
         "hk/eHKQueryHisOrder.aspx",
         "TDate='a' TT='b' StockID='c' OT='d' PriceType='e' Price='1.5' Qoriginal='10' OrderNo='h' Source='i' "
         "OID='j' Session='k' CodeMsg='l' Currency='m' StateMsg='n' Code='o' SettleCurrency='p' BS='S' "
         "IsPreOrder='y' Qmatched='2' Qnext='6' Qcurrent='7' CreateTime='20261228 093015' State='96'",
         "",
         {"a|b|c|2|d|e|1.5|10|h|0|0|i|20261228|093015|1|j|k|l|i|m|n|o|p"}},
        {5,
         9,
         "hk/eHKHisMatch.aspx",
         "TDate='a' TT='b' StockID='c' OT='d' Price='1.5' Qmatched='2' Session='g' Currency='h' Source='i' "
         "PriceType='j' SettleCurrency='k' BS='S' MatchTime='20261228 093019' CreateTime='20261228 093015'",
         "",
         {"a|b|c|2|d|1.5|2|3.00|202612|g|h|i|20261228|093015|j|k"}},
        {5,
         10,
         "hk/eHKMultiOrder.aspx",
         "ErrCode='' ErrMsg='' Type='c' OrderNo='d' OID='e' TDate='f' Mode='g'",
         "",
         {"0|||c|d|e|f|g"}},
        {5,
         11,
         "hk/eHKMultiCancelOrder.aspx",
         "ErrCode='' ErrMsg='' OrderNo='c' OID='d' TDate='e' ODID='f' Mode='g'",
         "",
         {"0|||0|c|d|e|f|g"}},
        {5, 23, "hk/eHKCancelPreDelete.aspx", "TDate='a' OID='b' OrderNo='c' Mode='d'", "", {"a|b|c|-|d"}},
        {5,
         24,
         "hk/eHKQueryAll.aspx",
         "TDate='a' TT='b' StockID='c' OT='d' PriceType='e' Price='1.5' Qoriginal='10' OrderNo='h' "
         "StateMsg='i' OID='j' Source='k' Session='l' CodeMsg='m' Currency='n' AvgPrice='o' AID='p' "
         "StopPrice='q' Fee='r' Qcurrent='7' Code='t' SettleCurrency='u' ord_type_id='v' ord_type_value='w' "
         "ord_type_name='x' trigger_price='y' exe_avg_price='z' GTD_Ord_No='a1' TIF='b1' BS='S' "
         "IsPreOrder='y' Qmatched='2' Qnext='6' CanCancel='Y' CanModify='N' CreateTime='20261228 093015' "
         "State='96' CanCancelPreDelete='Y'",
         "",
         {"a|b|c|2|d|e|1.5|10|h|2|4|9|20261228|093015|1|i|j|k|j|l|m|n|-|o|1|p|q|r|7|t|u|v|w|x|y|z|a1|b1"}},
        {4,
         3,
         "efQueryAll.aspx",
         "TDate='a' AID='b' OID='c' OrderNo='d' ProductType='e' CommID='f' CommName='g' CommID2='h' "
         "CommName2='i' PriceType='j' Price='1.5' Offset='l' Qoriginal='10' Qcurrent='7' Qmatched='2' "
         "StateMsg='p' Source='q' AvgPrice='r' CodeMsg='s' Code='t' Amt='u' CID='v' OrgPrice='w' "
         "OrgPriceType='x' BS='S' BS2='B' CreateTime='20261228 093015' Cond='FOK' State='96' IsPreOrder='y' "
         "UpdateTime='20261228 093016' CanCancel='Y' CanModify='N' ConfirmTime='20261228 093017' OrgCond='IOC'",
         "Qcancel='a' Qcurrent='7' PriceMatch='c' QtyMatch='d' PriceMatch2='e' QtyMatch2='f' Currency='g' "
         "CID='h' Source='i' PriceBefore='j' PriceAfter='k' PriceType='l' Price='1.5' Action='4' "
         "CreateTime='20261228 093015' ODID='p' TDate='q' ProductType='r' CommID='s' CommName='t' BS='S' "
         "CommID2='v' CommName2='w' BS2='B' Offset='y' OrderNo='z' MatchTime='20261228 093019' Fee='b1' "
         "Tax='c1' OID='d1' OMID='e1' ConfirmTime='20261228 093017' Cond='FOK'",
         {"a|b|c|d|e|f|g|2|h|i|1|j|1.5|20261228|093015|1|l|10|7|2|0|1|p|q|r|1|20261228|093016|1|d|s|t|u|v|"
          "20261228|093017|w|x|2|96",
          " 4|20261228|093015|a|7|c|d|e|f|g|h|i|20261228|093017|j|k|l|1|20261228 093019|1.5"}},
        {4,
         4,
         "efMatch.aspx",
         "TDate='a' ProductType='b' CommID='c' CommName='d' PriceMatch='e' QtyMatch='f' Offset='g' Cond='FOK' "
         "CommID2='i' CommName2='j' PriceMatch2='k' QtyMatch2='l' OrderNo='m' MatchTime='20261228 093019' "
         "OMID='o' Fee='p' Tax='q' AID='r' Currency='s' OID='t' Source='u' CID='v' BS='S' BS2='B'",
         "",
         {"a|b|c|d|2||e|f|g|FOK|i|j|1|k|l|m|20261228 093019|o|p|q|r|s|t|u|v"}},
        {4,
         5,
         "efQueryHisOrder.aspx",
         "TDate='a' ProductType='b' CommID='c' CommName='d' PriceType='e' Price='1.5' Qoriginal='10' "
         "Offset='h' CommID2='i' CommName2='j' OrderNo='k' Qmatched='2' Source='m' StateMsg='n' "
         "MatchPrice='o' Code='p' CodeMsg='q' OID='r' BS='S' BS2='B' Cond='FOK' Qcurrent='7' "
         "CreateTime='20261228 093015' State='96'",
         "",
         {"a|b|c|d|2|e|1.5|10|h|1|i|j|1|k|2|0|m|20261228|093015|1|n|o|p|q|r"}},
        {4,
         6,
         "efHisMatch.aspx",
         "TDate='a' ProductType='b' CommID='c' CommName='d' PriceMatch='e' QtyMatch='f' CommID2='g' "
         "CommName2='h' PriceMatch2='i' QtyMatch2='j' OrderNo='k' MatchTime='20261228 093019' Fee='m' Tax='n' "
         "Currency='o' OMID='p' Source='q' CID='r' Offset='s' AID='t' CommLongName='u' CommLongName2='v' "
         "BS='S' BS2='B'",
         "",
         {"a|b|c|d|2|e|f|g|h|1|i|j|k|20261228 093019|m|n|o|p|q|r|s|t|u|v"}},
        {4,
         7,
         "efPosition.aspx",
         "ProductType='a' CommID='b' CommName='c' CommID2='d' CommName2='e' Qty='f' AvgPrice='g' Gain='h' "
         "RefPrice='i' Deposit='j' TDate='k' Qty2='l' AvgPrice2='m' Gain2='n' RefPrice2='o' Deposit2='p' "
         "PreTDate='q' Cost='r' Cost2='s' Currency='t' Symb='u' Symb2='v' BQty='w' SQty='x' BMQty='y' "
         "SMQty='z' ChargeQty='a1' MixQty='b1' SetQty='c1' CID='d1' Source='e1' CurPrice='f1' Offset='g1' "
         "OrderNo='h1' OrderNo2='i1' MATCH_DATE1='j1' ORD_NO1='k1' MATCH_NO1='l1' SPILT_NO1='m1' "
         "MATCH_DATE2='n1' ORD_NO2='o1' MATCH_NO2='p1' SPILT_NO2='q1' BS='S' BS2='B'",
         "",
         {"a|b|c|2|d|e|1|f|g|h|i|j|k|l|m|n|o|p|q|r|s|t|u|v|w|x|y|z|a1|b1|c1|d1|e1|f1|g1|h1|i1|j1|k1|l1|m1|n1|"
          "o1|p1|q1"}},
        {4,
         20,
         "efClosedPosition.aspx",
         "ProductType='a' CommID='b' Qty='c' AvgPrice='d' Currency='e' RefPrice='f' Fee='g' Tax='h' Gain='i' "
         "BillPrice='j' CommName='k' OrderNo='l' OID='m' TDate='n' OffsetGain='o' OffsetType='p' CommID2='q' "
         "CommName2='r' CommLongName='s' CommLongName2='t' TransNo='u' CID='v' Source='w' Offset='x' "
         "MatchTime='20261228 093019' BS='S' BS2='B'",
         "OrgTDate='a' OrgTransNo='b' OrgOrderNo='c' OrgQty='d' OrgPrice='e' OrgCID='f' OrgSource='g' "
         "OrgCurrency='h' OrgFee='i' OrgTax='j' OrgBS='OB' OrgBS2='OS'",
         {"a|20261228|093019|b|2|c|d|e|f|g|h|i|j|k|l|m|n|o|p|q|r|1|s|t|u|v|w|x", " a|b|c|d|e|f|g|5|6|h|i|j"}},
        {4,
         24,
         "efCoverCall.aspx",
         "StockID='a' StockName='b' Qty='c' CommID='d' SellCall='e' Cost='f'",
         "",
         {"a|b|c|d|e|f"}},
        {4,
         26,
         "efPosition.aspx",
         "ProductType='a' CommID='b' CommName='c' CommID2='d' CommName2='e' BS='S' BS2='B' Qty='h' "
         "AvgPrice='i' Gain='j' RefPrice='k' Deposit1='l' TDate='m' Qty2='n' AvgPrice2='o' Gain2='p' "
         "RefPrice2='q' Deposit2='r' PreTDate='s' Cost='t' Cost2='u' Currency='v' Symb='w' Symb2='x' BQty='y' "
         "SQty='z' BMQty='a1' SMQty='b1' ChargeQty='c1' MixQty='d1' SetQty='e1' CID='f1' Source='g1' "
         "CurPrice='h1' Offset='i1' OrderNo='j1' OrderNo2='k1'",
         "",
         {"a|b|c|d|e"}},
        {4,
         36,
         "efQueryHisOrder.aspx",
         "CID='a' Currency='b' CommLongName='c' CommLongName2='d' OrgPrice='e' OrgPriceType='f' "
         "ConfirmTime='20261228 093017' OrgCond='IOC' TDate='i' ProductType='j' CommID='k' CommName='l' "
         "PriceType='m' Price='1.5' Qoriginal='10' Offset='p' CommID2='q' CommName2='r' OrderNo='s' "
         "Qmatched='2' Source='u' StateMsg='v' MatchPrice='w' Code='x' CodeMsg='y' OID='z' BS='S' BS2='B' "
         "Cond='FOK' Qcurrent='7' CreateTime='20261228 093015' State='96'",
         "Qcancel='a' Qcurrent='7' PriceMatch='c' QtyMatch='d' PriceMatch2='e' QtyMatch2='f' Currency='g' "
         "CID='h' Source='i' PriceBefore='j' PriceAfter='k' PriceType='l' Action='4' CreateTime='20261228 "
         "093015' ConfirmTime='20261228 093017' Cond='FOK'",
         {"i|j|k|l|2|m|1.5|10|p|1|q|r|1|s|2|0|u|20261228|093015|1|v|w|x|y|z|a|b|c|d|20261228|093017|e|f|2",
          " 4|20261228|093015|a|7|c|d|e|f|g|h|i|20261228|093017|j|k|l|1"}},
        {4, 41, "efQueryMargin.aspx", "CommID='a' CommName='b' Deposit='c' KeepDeposit='d'", "", {"a|b|c|d"}},
        {4,
         43,
         "efPosition.aspx",
         "ProductType='a' CommID='b' CommName='c' CommID2='d' CommName2='e' Qty='f' AvgPrice='g' Gain='h' "
         "RefPrice='i' Deposit='j' TDate='k' Qty2='l' AvgPrice2='m' Gain2='n' RefPrice2='o' Deposit2='p' "
         "PreTDate='q' Cost='r' Cost2='s' Currency='t' Symb='u' Symb2='v' BQty='w' SQty='x' BMQty='y' "
         "SMQty='z' ChargeQty='a1' MixQty='b1' SetQty='c1' CID='d1' Source='e1' CurPrice='f1' Offset='g1' "
         "OrderNo='h1' OrderNo2='i1' MATCH_DATE1='j1' ORD_NO1='k1' MATCH_NO1='l1' SPILT_NO1='m1' "
         "MATCH_DATE2='n1' ORD_NO2='o1' MATCH_NO2='p1' SPILT_NO2='q1' BS='S' BS2='B'",
         "",
         {"a|b|c|2|d|e|1|f|g|h|i|j|k|l|m|n|o|p|q|r|s|t|u|v|w|x|y|z|a1|b1|c1|d1|e1|f1|g1|h1|i1|j1|k1|l1|m1|n1|"
          "o1|p1|q1"}},
        {4,
         51,
         "efPositionSum.aspx",
         "ProductType='a' CommID='b' CommName='c' QtyPreB='d' QtyPreS='e' QtyOrderB='f' QtyOrderS='g' "
         "QtyMatchB='h' QtyMatchS='i' Qty='j' QtyB='k' QtyS='l' AvgCost='m' AvgCostB='n' AvgCostS='o' "
         "Gain='p' CommID2='q' CommName2='r' Qty2='s' AvgCost2='t' Gain2='u' CurPrice='v' Currency='w' "
         "MPrice1='x' MPrice2='y' BS='S' BS2='B'",
         "",
         {"a|b|c|2|d|e|f|g|h|i|j|k|l|m|n|o|p|q|r|1|s|t|u|v|w|x|y"}},
        {4, 32, "efIOrderSet.aspx", "IOID='a' Date='b' Mode='c'", "", {"c|a|b"}},
        {4,
         33,
         "efIQuery.aspx",
         "Date='a' AID='b' IOID='c' FromDate='d' ProductType='e' CommID='f' CommName='g' CommID2='h' "
         "CommName2='i' PriceType='j' Price='1.5' Offset='l' Qoriginal='10' Qcurrent='7' Qmatched='2' "
         "Qcancel='p' StateMsg='q' Source='r' AvgPrice='s' UpdateDate='t' UpdateTime='20261228 093016' "
         "CodeMsg='v' Code='w' EndDate='x' TTime='y' ComparePrice='z' CompareQty='a1' TQty='b1' TSec='c1' "
         "Exch='d1' Qfail='e1' State='96' TargetTime='g1' BS='S' BS2='B' CreateTime='20261228 093015' "
         "Cond='FOK' IsPreOrder='y' CanCancel='Y' CanExecute='N' CanSuspend='y' ReachType='10'",
         "AID='a' TDate='b' OrderNo='c' TT='d' ProductType='e' CommID='f' CommName='g' BS='S' CommID2='i' "
         "CommName2='j' BS2='B' PriceType='l' Price='1.5' CreateTime='20261228 093015' Cond='FOK' Offset='p' "
         "Qoriginal='10' Qcurrent='7' Qmatched='2' ConfirmTime='20261228 093017' Code='u' CodeMsg='v' "
         "Source='w' OrgID='x' UpdateTime='20261228 093016' State='96' StateMsg='a1' LastStatus='b1'",
         {"a|b|c|d|e|f|g|2|h|i|1|j|1.5|20261228|093015|1|l|10|7|2|p|1|q|r|s|1|t|20261228 093016|5|d|v|w|x|y|1|"
          "z|a1|b1|c1|d1|e1|96|g1",
          " a|b|c|d|e|f|g|S|i|j|B|l|1.5|20261228 093015|FOK|p|10|7|2|20261228 093017|u|v|w|x|20261228 093016|"
          "96|a1|b1"}},
        {4, 38, "eIExecute.aspx", "IOID='a' Date='b' Mode='c'", "", {"c|a|b"}},
        {4, 39, "eIOrderCancel.aspx", "IOID='a' Date='b' Mode='c'", "", {"c|a|b"}},
        {4, 40, "eIOrderMultiCancel.aspx", "ErrCode='' ErrMsg='' IOID='c' Date='d' Mode='e'", "", {"0|||e|c|d"}},
        {4,
         9,
         "efQueryWithdraw.aspx",
         "CID='a' Source='b' Action='4' Code='d' CodeMsg='e' AID='f' TDate='g' OID='h' WD='i' Amount='j' "
         "Currency='k' BankNo='l' BankAccount='m' Status='n' Type='o' TTime='p' CreateTime='20261228 093015' "
         "CanModify='N' State='96'",
         "",
         {"f|g|20261228|093015|h|i|j|k|l|m|n|o|p|0|a|b|4|1|d|e"}},
        {4, 13, "efWithdrawApply.aspx", "Code='a' Msg='b'", "", {"a|b"}},
        {4, 14, "efWithdrawCancel.aspx", "Code='a' Msg='b'", "", {"a|b"}},
        {4,
         22,
         "efHisEquity.aspx",
         "Date='a' Currency='b' F1='c' F2='d' F3='e' F4='f' F5='g' F6='h' F7='i' F8='j' F9='k' F10='l' F11='m'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k|l|m"}},
        {4,
         23,
         "efMarginpress.aspx",
         "AID='a' TDate='b' F1='c' F2='d' F3='e' F4='f' F5='g' F6='h' F7='i' Amount='j' Currency='k'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k"}},
        {4, 25, "efWithdrawAmount.aspx", "AID='a' Amount='b' Currency='c'", "", {"a|b|c"}},
        {4,
         27,
         "efTrans.aspx",
         "TDate='a' F1='b' F2='c' F4='d' F5='e' F6='f' F7='g' F8='h' Currency='i' BillPrice='j' OrderNo='k' "
         "F3='l'",
         "",
         {"a|b|c||d|e|f|g|h|i|j|k"}},
        {4,
         28,
         "efQueryHisWithdraw.aspx",
         "BankName='a' Action='4' CID='c' Source='d' Code='e' CodeMsg='f' AID='g' TDate='h' OID='i' WD='j' "
         "Amount='k' Currency='l' BankNo='m' BankAccount='n' Status='o' Type='p' TTime='q' "
         "CreateTime='20261228 093015' CanModify='N' State='96'",
         "",
         {"g|h|20261228|093015|i|j|k|l|m|n|o|p|q|0|a|4|c|d|1|e|f"}},
        {4,
         29,
         "efWithdrawBankAccount.aspx",
         "BankNo='a' BankAccount='b' Currency='c' BankName='d' AID='e' Amount='f'",
         "",
         {"a|b|c|d|e|f"}},
        {4,
         35,
         "efPayBankAccount.aspx",
         "BankNo='a' BankAccount='b' Currency='c' BankName='d' Amount='e'",
         "",
         {"a|b|c|d|e"}},
        {4,
         50,
         "efDeposit.aspx",
         "ClearDate='a' BrokerID='b' IB='c' ForeignNo='d' ForeignAgent='e' StockID='f' StockName='g' "
         "DepositAMT1='h' DepositAMT2='i' MarketValue='j' RefPrice='k'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k"}},
        {5,
         14,
         "hk/eHKBankID.aspx",
         "BrokerBankID='a' BrokerBankName='b' BrokerBankAcc='c' InvestBankID='d' InvestBankName='e' "
         "InvestBankAcc='f'",
         "",
         {"a|b|c|d|e|f"}},
        {5,
         15,
         "hk/eHKIOCashAction.aspx",
         "rtn_code='a' err_code='b' msg='c' branch_name='d' customer_id='e' customer_name='f' apply_date='g' "
         "currency='h' amount='i' channel='j' today_drow='k' today_deposit='l' Trans='m' bank='n' "
         "action_type='o'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k|l|m|n|o"}},
        {5,
         17,
         "hk/eHKIOCashQueryHisDetail.aspx",
         "rtn_code='a' err_code='b' msg='c' branch_name='d' customer_id='e' customer_name='f' apply_date='g' "
         "currency='h' amount='i' channel='j' today_drow='k' today_deposit='l' Trans='m' bank='n' "
         "action_type='o'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k|l|m|n|o"}},
        {5,
         18,
         "hk/eHKIOCashQuery.aspx",
         "rtn_code='a' err_code='b' msg='c' branch_name='d' customer_id='e' customer_name='f' apply_date='g' "
         "currency='h' amount='i' channel='j' today_drow='k' today_deposit='l' Trans='m' bank='n' "
         "action_type='o'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k|l|m|n|o"}},
        {5,
         26,
         "hk/eHKCurrencyRate.aspx",
         "Currency='a' CurrencyName='b' TEXRATE='c' CEXRATE='d' FIXPART='e' RATE='f' MDATE='g' MTIME='h'",
         "",
         {"a|b|c|d|e|f|g|h"}},
        {5, 27, "hk/eHKPayMoney.aspx", "TDate='a' NetPay='b' Currency='c'", "", {"a|b|c"}},
        {5,
         28,
         "hk/eHKBankBalance.aspx",
         "AID='a' Currency='b' Balance='c' BuyingPower='d' TWD1='e' TWD2='f' TWD3='g' BalanceTWD='h' "
         "OtherTradeBalance='i' TradeBalance='j' Payment='k'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k"}},
        {5,
         29,
         "hk/eHKQueryPPAccount.aspx",
         "customer_id='a' currency='b' balance_twd='c' bank_acc_twd='d'",
         "",
         {"a|b|c|d"}},
        {5,
         30,
         "hk/eHKUNHoldAmount.aspx",
         "err_code='a' err_msg='b' branch_name='c' customer_id='d' apply_date='e' currency='f' amount='g' "
         "msg='h'",
         "",
         {"a|b|c|d|e|f|g|h"}},
        {2,
         29,
         "eIQuery.aspx",
         "EndDate='a' TT='b' StockID='c' OT='d' PriceType='e' Price='1.5' Qoriginal='10' IOID='h' "
         "FromDate='i' Qcancel='j' StateMsg='k' Source='l' CodeMsg='m' AID='n' Qcurrent='7' PayType='p' "
         "AvgPrice='q' UpdateDate='r' UpdateTime='20261228 093016' Code='t' PromoteBroker='u' TTime='v' "
         "ComparePrice='w' CompareQty='x' TQty='y' TSec='z' Exch='a1' Date='b1' Qfail='c1' State='25' "
         "TargetTime='e1' BS='S' Qmatched='2' CanCancel='Y' CanExecute='N' CreateTime='20261228 093015' "
         "CanSuspend='y' ReachType='10'",
         "AID='a' CreateTime='20261228 093015' TDate='c' TT='d' OT='e' Closed='f' BS='S' StockID='h' "
         "Qoriginal='10' Price='1.5' PriceType='k' OrderNo='l' Qcurrent='7' Qnext='6' Qmatched='2' "
         "ConfirmTime='20261228 093017' Code='q' CodeMsg='r' Source='s' PayType='t' PromoteBroker='u' "
         "AvgPrice='v' UpdateTime='20261228 093016' State='25' LastStatus='y' StateMsg='z'",
         {"a|b|c|2|d|e|1.5|10|h|i|2|j|5|20261228|093015|0|k|h|l|m|h|n|7|p|q|r|20261228 093016|t|u|v|1|w|x|y|z|"
          "a1|b1|c1|25|e1",
          " a|20261228 093015|c|d|e|f|S|h|10|1.5|k|l|7|6|2|20261228 093017|q|r|s|t|u|v|20261228 093016|25|y|z"}},
        {2, 54, "eSAOrderSet.aspx", "SAOID='a' TDate='b' Mode='c'", "", {"c|a|b"}},
        {2, 55, "eSAOrderCancel.aspx", "SAOID='a' TDate='b' Mode='c'", "", {"c|a|b"}},
        {2, 56, "eSAOrderMultiCancel.aspx", "ErrCode='' ErrMsg='' SAOID='c' Date='d' Mode='e'", "", {"0|||e|c|d"}},
        {2,
         57,
         "eSAQuery.aspx",
         "AID='a' TDate='b' SAOID='c' TT='d' OT='e' StockID='f' Qtotal='g' Price='1.5' PriceType='i' "
         "Qexec='j' Qmatched='2' AvgPrice='l' Code='m' CodeMsg='n' Source='o' PayType='p' PromoteBroker='q' "
         "State='25' StateMsg='s' TTime='t' TQty='u' TSec='v' ServerID='w' PID='x' CreateTime='20261228 "
         "093015' ExecTime='20261228 093018' BS='S' UpdateTime='20261228 093016' CanCancel='Y'",
         "Qexec='a' OrderNo='b' Code='c' CodeMsg='d' Action='4' CreateTime='20261228 093015' "
         "UpdateTime='20261228 093016'",
         {"a|b|c|20261228|093015|20261228|093018|d|e|2|f|g|1.5|i|j|2|l|m|n|1|o|p|q|20261228|093016|25|s|t|u|v|"
          "w|x",
          " 99|20261228|093015|20261228|093016|a|b|c|d"}},
        {2,
         59,
         "eSAHisQuery.aspx",
         "AID='a' TDate='b' SAOID='c' TT='d' OT='e' StockID='f' Qtotal='g' Price='1.5' PriceType='i' "
         "Qexec='j' Code='k' CodeMsg='l' Source='m' PayType='n' PromoteBroker='o' State='25' StateMsg='q' "
         "TTime='r' TQty='s' TSec='t' ServerID='u' PID='v' CreateTime='20261228 093015' ExecTime='20261228 "
         "093018' BS='S' UpdateTime='20261228 093016'",
         "Qexec='a' OrderNo='b' Code='c' CodeMsg='d' Action='4' CreateTime='20261228 093015' "
         "UpdateTime='20261228 093016'",
         {"a|b|c|20261228|093015|20261228|093018|d|e|2|f|g|1.5|i|j|k|l|m|n|o|20261228|093016|25|q|r|s|t|u|v",
          " 99|20261228|093015|20261228|093016|a|b|c|d"}},
        {2,
         5,
         "eTrans.aspx",
         "TDate='a' StockID='b' TT='c' OT='d' Qty='e' Price='1.5' F2='g' F3='h' F1='i' Net='j' F8='k' F6='l' "
         "F5='m' F10='n' F13='o' StockName='p' ChargeNo='q' F4='r' PayDate='s' PayDate2='t' CID='u' "
         "EraseDate='v' EraseSeqNo='w' SID='x' OrgTDate='y' TakeDate='z' DayTradeGain='a1' InAmt='b1' "
         "OutAmt='c1' Source='d1' Cost='e1' Benefit='f1' BS='S' F7='33' F9='34' F11='35'",
         "",
         {"a||b|c|2|d|e|1.5|g|h|i|j|k|l|102|m|n|o|p|q|r|s|t|u|v|w|x|y|z|a1|b1|c1|d1|e1|f1"}},
        {2,
         13,
         "eTransMoney.aspx",
         "T='a' BAcc='b' BFee='c' BNet='d' SAcc='e' SFee='f' STax='g' SNet='h'",
         "",
         {"a|b|c|d|e|f|g|h"}},
        {2,
         24,
         "eUnGains.aspx",
         "TDate='a' StockID='b' StockName='c' TT='d' OT='e' InfoQty='f' Qty='g' WQty='h' avgCost='i' "
         "Benefit='j' CustName='k' MachAcc='l' Fee='m' Tax='n' SCost='o' ModifyTime='p' ModifyDate='q' "
         "ModifyTime2='r' ModifyCost='s' Cramt='t' Crrate='u' Dnamt='v' Gtamt='w' Dnint='x' Gtint='y' "
         "Bcost='z' Mrate='a1' Amt='b1' Price='1.5' CmioAmt='d1' CRSelfAmt='e1' BS='S'",
         "",
         {"a|b|c|d|e|2|f|g|h|i|j|k|l|m|n|o|p|q|r|s|t|u|v|w|x|y|z|a1|b1|1.5|d1|e1"}},
        {2,
         36,
         "eTransMoney.aspx",
         "TDate='a' PayDate='b' TakeDate='c' BAcc='d' BFee='e' BNet='f' SAcc='g' SFee='h' STax='i' SNet='j' "
         "Gains='k' T='l' Net='m'",
         "",
         {"a|b|c|d|e|f|g|h|i|j|k|l|m"}},
        {2,
         44,
         "eTransMoney.aspx",
         "TDate='a' StockID='b' StockName='c' OT='d' TT='e' OrderNo='f' Qty='g' Price='1.5' Fee='i' "
         "BuyAMT='j' SellAMT='k' Tax='l' Interest='m' DBGuarantee='n' CRDBAmount='o' DBFee='p' Net='q' "
         "DayTradeAmount='r' BS='S'",
         "",
         {"a|b|c|d|e|2|f|g|1.5|i|j|k|l|m|n|o|p|q|r"}},
        {3,
         1,
         "eQueryUnderwriting.aspx",
         "StockID='a' StockName='b' StockType='c' TDate='d' OID='e' Status='f' Msg='g' Memo='h' CanOrder='i' "
         "CanCancel='Y' Price='1.5' Price2='l' Qty1='m' Qty2='n' Qty3='o' Date1='p' Date2='q' Date3='r' "
         "Date4='s' Date5='t' Date6='u' Date7='v' Broker='w' CancelQty='x'",
         "",
         {"a|b|c|d|e|f|g|h|i|Y|1.5|l|m|n|o|p|q|r|s|t|u|v|w|x"}},
        {3,
         4,
         "eListUnderwriting.aspx",
         "StockID='a' StockName='b' StockType='c' Price='1.5' Price2='e' Qty1='f' Qty2='g' Qty3='h' Date1='i' "
         "Date2='j' Date3='k' Date4='l' Date5='m' Date6='n' Broker='o' CancelQty='p'",
         "",
         {"a|b|c|1.5|e|f|g|h|i|j|k|l|m|n|o|p"}},
    };
    // The six names bind to the fields of Table by position. As endpoint, attributes and detail
    // share one type, changing their order in the struct alone would still compile and mix them up
    // here. The same goes for the entries of kTables, which are filled by position as well.
    // Binding by reference spares a copy of the records vector on each pass.
    for (const auto& [group, subCommand, endpoint, attributes, detail, records] : kTables) {
        // With an empty detail no Detail element is sent at all, rather than one whose Subrow has
        // no attributes. CString is spelled out in both arms for a reason: in the first it makes +
        // join text, since two character pointers cannot be added, and in the second it gives both
        // arms the same type.
        const CString details = *detail ? CString("<Detail><Subrow ") + detail + "/></Detail>" : CString();
        // The row has a start and an end tag because details must sit between them; when details
        // is empty, this means the same in XML as a self-closing tag. Only the two numbers of the
        // request are set, so the expectations hold for a request whose accounts and parameter
        // rows are left at their defaults. Each pass makes its own asked, so the records compared
        // below come from this entry alone.
        const Asked asked = Ask({.group = group, .subCommand = subCommand},
                                CString("<Data><Row ") + attributes + ">" + details + "</Row></Data>");
        // Checked first because it helps to explain the rest: if the request did not end in Done,
        // missing records are a consequence and not a fault in the columns. EXPECT notes a failure
        // and goes on, so the other checks and the later entries still run, and a single run shows
        // how many tables a change has touched. An ASSERT would leave the test at the first bad
        // entry.
        EXPECT_EQ(asked.outcome, DUDObject::Done) << endpoint;
        // This ties the two numbers to a page. The answer is passed in by the test without regard
        // to the page, so a request that went to the wrong one could still yield the right
        // records. No label is needed, as a mismatch prints both paths.
        EXPECT_EQ(asked.endpoint, endpoint);
        // Number, order and text of the records must all match, so a lost child fails just as a
        // wrong value does. To find the column, follow the marks: if q stands where p is expected,
        // the value before it was skipped, and the later ones have probably moved too. When adding
        // a table, give each copied attribute a mark of its own, because two swapped columns with
        // equal values would pass unnoticed.
        EXPECT_EQ(asked.GetRecords(), records) << endpoint;
    }
}
} // namespace
