/*
 * Fills the account reports from a table that pairs each view name with a request, the reader of
 * its answer and the columns to show. HandleResult lets the reader make rows of each account's
 * answer, puts their products into one list of quotes and then builds records upon those quotes.
 * Later quotes arrive in OnRvNotify, which does not recalculate at once but leaves that to
 * FollowMarket, by a timer or when the view is next seen. Identify gives every row a name made of
 * its contents, by which a folded row stays folded when new answers replace the records.
 */
#include "trade/accounts/AuthReportView.h"

#include "LmProxy2/Queries.h"
#include "kyTrade/DealMgr.h"
#include "kyTradeView/TradeViewParser.h"
#include "resources/texts/Deal.h"
#include "trade/TradeNotices.h"
#include "trade/reports/QuickQueries.h"
#include "ui/DC.h"

// One entry of the table of views. The reader has to understand the answer to the request beside
// it, so the two are changed together. A view keeps a reference to its entry, and the entry one to
// its kind, so both must outlive the view.
struct AuthViewInfo {
    const char* className;
    int viewData; // -1: any
    const AuthReportKind& kind;
    RequestPtr (*ask)(ITSObject& object);
    std::vector<CAuthDataRow> (*read)(const ResultPtr& result, const COrder& blank);
};

namespace
{
constexpr AccountKind kMarket = AccountKind::Securities;

// Loans have no number.
CString Identify(const CAuthDataRow& row)
{
    // Credit, day and the amount financed, rounded to a whole number, tell apart loans that agree
    // in account and stock.
    const CString start = Join({row.DealAcc, row.OID, row.OrderNo, row.ProdID}, " ");
    return Format("%s %d %d %.0f", start, static_cast<int>(row.OT), row.TDate.GetDate(), row.Financed);
}

RequestPtr AskOrders(ITSObject& object) { return LmpRequest_QueryAll(object, kMarket); }
RequestPtr AskHoldings(ITSObject& object) { return LmpRequest_QueryHolding(object, kMarket); }

// The command is a template argument because the table holds plain function pointers, which have
// no place for a further parameter.
template <int command>
RequestPtr AskLoans(ITSObject& object)
{
    return LmpRequest(object, {.id = {2, command}, .rows = {{}}});
}

std::vector<CAuthDataRow> ReadOrders(const ResultPtr& result, const COrder& blank)
{
    std::vector<CAuthDataRow> rows;
    for (const LMP_QUERYORDER_RECORD& record : LmpResult_QueryAll(result)) {
        // Each row starts as a copy of the blank order, which carries the account; the import then
        // adds what the record has.
        CAuthDataRow& row = rows.emplace_back(CAuthDataRow{blank});
        row.ImportQueryResData(record);
        // Emptied first, so that the row ends up with just the fills of this record.
        row.SubOrders.clear();
        for (const LMP_QUERYMATCH_RECORD& fill : record.Fills) {
            row.SubOrders.emplace_back(blank).ImportMatchResData(fill);
            // The row takes the time of its latest fill, in whatever order they come: 9:05 and
            // then 9:01 leaves 9:05. Without fills the imported time stays.
            row.MatchTime = std::max(row.MatchTime, row.SubOrders.back().MatchTime);
        }
        // Comes last, when the fills are in.
        CompleteOrder(row);
    }
    return rows;
}

std::vector<CAuthDataRow> ReadHoldings(const ResultPtr& result, const COrder& blank)
{
    std::vector<CAuthDataRow> rows;
    for (const LMP_HOLDING_RECORD& holding : LmpResult_QueryHolding(result))
        rows.emplace_back(CAuthDataRow{blank}).ImportStockHoldingRec(holding);
    return rows;
}

std::vector<CAuthDataRow> ReadLoans(const ResultPtr& result, const COrder& blank)
{
    std::vector<CAuthDataRow> rows;
    for (const CXmlNode& record : result->GetRecords()) {
        const auto text = [&record](int field) { return record.GetAttribute("F" + std::to_string(field)); };
        // The values are the numbers in the field names. Those not given count on from the one
        // before, so Stock is 2 and is read from "F2".
        enum { Kind, Day, Stock, Price = 4, Quantity = 6, Owed = 8, Rate = 13, Deposit = 27 }; // what is still open
        CAuthDataRow& row = rows.emplace_back(CAuthDataRow{blank});
        row.SetSymbol(CTradeViewParser::GetZelkID(text(Stock)));
        // Every kind that is not short counts as margin.
        row.OT = IsShort(static_cast<Lm_OT>(ToInt(text(Kind)))) ? Lm_OT::Short : Lm_OT::Margin;
        // This is the side that opened the loan, not the one that would close it.
        row.BS = row.OT == Lm_OT::Short ? Lm_BS::Sell : Lm_BS::Buy;
        row.TDate = CTime::FromDate(ToInt(text(Day)));
        row.Price = ToDouble(text(Price));
        row.Vol = ToInt(text(Quantity));
        row.Financed = ToDouble(text(Owed));
        row.Deposit = ToDouble(text(Deposit));
        row.Rate = ToDouble(text(Rate));
    }
    return rows;
}

// In the order in which they were sent; the server's own is another one. Of one moment their numbers tell it.
std::vector<CAuthDataRow> ReadEmergingOrders(const ResultPtr& result, const COrder& blank)
{
    std::vector<CAuthDataRow> rows = ReadOrders(result, blank);
    std::erase_if(rows, [](const CAuthDataRow& row) { return row.TT != Lm_TT::Emerging; });
    // An order sent 200 ms into a second comes before one sent at 450 ms, whatever their numbers
    // are.
    std::ranges::sort(
        rows, {}, [](const CAuthDataRow& row) { return std::tie(row.DealTime, row.DealTimeMs, row.OrderNo); });
    return rows;
}

std::vector<CAuthDataRow> ReadEmergingFills(const ResultPtr& result, const COrder& blank)
{
    // Removing rows keeps the others in their order, so the fills need no sorting of their own.
    std::vector<CAuthDataRow> rows = ReadEmergingOrders(result, blank);
    std::erase_if(rows, [](const CAuthDataRow& row) { return row.MatchVol == 0; });
    return rows;
}

// Of rows with one name the first that fits counts.
constexpr int kAny = -1, kEmerging = 4;
// The entry for 4 must stand before the one for any data, or it would never be reached.
// CViewBruxQueryMatch has no such second entry, so with other data there is no view for it.
const AuthViewInfo kViews[] = {
    {"CViewBruxOrderMatch", kEmerging, CMatchSortRec, AskOrders, ReadEmergingOrders},
    {"CViewBruxOrderMatch", kAny, CMatchTradeMergerRec, AskOrders, ReadOrders},
    {"CViewBruxQueryMatch", kEmerging, CMatchQueryRec, AskOrders, ReadEmergingFills},
    {"CViewBruxStockOrderEstimate", kAny, CStoreQueryBruxRec, AskHoldings, ReadHoldings},
    {"CBruxViewStockMarginHoldingDetail", kAny, CFinanceDetailPreRec, AskLoans<38>, ReadLoans},
    {"CBruxViewStockGuaranteeDetail", kAny, CFinanceQueryPreRec, AskLoans<38>, ReadLoans},
    {"CViewBruxStockMaintainRate", kAny, CFinanceQueryPreRec, AskLoans<7>, ReadLoans},
    {"CViewStockQueryCredit", kAny, CFinanceQueryPreRec, AskLoans<7>, ReadLoans},
};
} // namespace

CAuthReportView::CAuthReportView(const AuthViewInfo& info)
    : CViewStrategyTitleReport({.market = kMarket, .shown = shows::Orders | shows::Fills, .hasAllAccountsItem = true},
                               std::make_unique<CAuthMatchReportCtrl>()),
      info_(info)
{
    On(WM_RVNOTIFY, &CAuthReportView::OnRvNotify);
}

CAuthReportView::~CAuthReportView() { DestroyWindow(); }

bool CAuthReportView::OnCreate()
{
    constexpr int kWidth = 80;
    if (!CViewStrategyTitleReport::OnCreate()) return false;
    CXTPReportColumns& columns = GetReport().GetColumns();
    for (const AuthColumn& column : info_.kind.columns) {
        CXTPReportColumn& added = columns.Add(columns.GetCount(), column.title, kWidth);
        added.alignment = column.isNumber ? DT_RIGHT : DT_LEFT;
        if (column.group.value != 0) added.groupCaption = column.group;
    }
    // The account column is added last, so its index equals the number of columns of the kind.
    // HandleResult finds it by that number.
    columns.Add(columns.GetCount(), text::ConfirmAccount, kWidth).isVisible = false;
    return true;
}

RequestPtr CAuthReportView::MakeRequest(ITSObject& object) { return info_.ask(object); }

void CAuthReportView::HandleResult(const std::vector<Answer>& answers)
{
    // How the rows are folded is known only to the old records, so it is noted before they are
    // replaced.
    NoteFolded();
    // The account is worth a column only when more than one has answered.
    GetReport().GetColumns().Find(static_cast<int>(info_.kind.columns.size()))->isVisible = answers.size() > 1;
    MakeRowsAnew([&] { // the former ones are gone before the quotes that they read
        std::vector<CAuthMatchReportRec::RowPtr> rows;
        std::vector<CString> symbols;
        for (const auto& [account, result] : answers) {
            COrder blank;
            // Made anew for each answer, so its rows bear the account that they came from.
            blank.SetAccount(DealMgr()->GetActServiceTSID(), account);
            for (CAuthDataRow& row : info_.read(result, blank)) {
                // The product is noted before the next line moves the row away.
                symbols.push_back(row.ProdID);
                rows.push_back(std::make_shared<CAuthDataRow>(std::move(row)));
            }
        }
        // Zero means that no list exists yet. Later answers change the products of the same list
        // and do not open a second one.
        if (list_ == 0) list_ = quotes_.AddQuoteListWithData(Join(symbols, ","));
        else quotes_.UpdateQuoteListWithData(list_, Join(symbols, ","));
        for (const auto& row : rows) {
            // The keys are asked for only now, after the list has named these products to the
            // pool. This is why the rows were gathered first.
            const CStockKey* const key = quotes_.GetPoolStockKey(row->ProdID);
            const auto record = std::make_shared<CAuthMatchReportRec>(info_.kind, row, key, scheme_);
            // What he has not folded is open, new rows included.
            record->isExpanded = !folded_.contains(Identify(*row));
            GetReport().GetRecords().Add(record);
        }
    });
}

void CAuthReportView::NoteFolded()
{
    // Only rows now in the report are changed. A name that is missing from them keeps its mark, so
    // its row is still folded if it comes back.
    for (const auto& record : GetReport().GetRecords().GetAll()) {
        const CString id = Identify(*dynamic_cast<const CAuthMatchReportRec&>(*record).GetRow());
        if (record->isExpanded) folded_.erase(id);
        else folded_.insert(id);
    }
}

void CAuthReportView::ResetView()
{
    // Noted before the base class resets the view, since the records may not be there afterwards.
    NoteFolded();
    CViewStrategyTitleReport::ResetView();
}

CString CAuthReportView::IdentifyRecord(const CXTPReportRecord& record) const
{
    const auto* const row = dynamic_cast<const CAuthMatchReportRec&>(record).GetRow();
    return row ? Identify(*row) : CString();
}

// Not at each new price, but soon. Out of sight it shows nothing; all is caught up when it comes back.
int CAuthReportView::OnRvNotify(const RvNotify& notify)
{
    constexpr int kSoon = 500;
    CViewStrategyTitleReport::OnRvNotify(notify);
    // The pool is asked first and so sees every notice; a change of status counts even when the
    // pool has nothing new.
    const bool isNew = quotes_.DoRvSDataNotify(notify) || notify.code == RvCode::SystemStatus; // a dead line has none
    if (isNew && notify.code == RvCode::ExchSymbolChange) Requery(); // it has a name now, and a quote
    // Kinds that do not follow the market stop here, but only after a changed symbol has led to a
    // new query.
    if (!isNew || !info_.kind.followsMarket) return 0;
    if (!IsWindowVisible()) FollowOnceSeen();
    else if (!following_.IsRunning()) following_.StartOnce(kSoon);
    return 0;
}

void CAuthReportView::FollowMarket()
{
    for (const auto& record : GetReport().GetRecords().GetAll())
        dynamic_cast<CAuthMatchReportRec&>(*record).FollowMarket();
    GetReport().FitColumns(CXTPReportControl::Fit::Wider);
}

std::unique_ptr<CViewBase> MakeAuthReportView(const CString& className, int viewData)
{
    // The view gets a reference into the static table, which lasts as long as the program runs.
    for (const AuthViewInfo& view : kViews)
        if (view.className == className && (view.viewData == kAny || view.viewData == viewData))
            return std::make_unique<CAuthReportView>(view);
    return nullptr;
}
