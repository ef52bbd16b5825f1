/*
 * Shows server records, which come as XML attributes, in a report whose columns, filter, grouping
 * and totals are set by a table of data. An answer's rows are filtered, grouped where the table
 * asks for it, and turned into report records that keep their XML row and account. A click goes
 * the way back: the kept row is handed to the table's order function, and the order that comes out
 * is passed on or sent. The report's columns are added in the table's order, and buttons and
 * totals rely on that to find theirs.
 */
#include "trade/accounts/RecordView.h"

#include "LmProxy2/ContractTime.h"
#include "RvProxy/RvProxy.h"
#include "kyReport/Items.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTradeView/TradeViewParser.h"
#include "kyUtil/ServerTime.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "resources/texts/QuickTrade.h"
#include "trade/TradeNotices.h"
#include "trade/accounts/Closing.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/views/QueryItem.h"
#include "ui/DC.h"

namespace
{
using Words = CTradeFormatUtil;

// Odd codes buy and even ones sell: "1" and "3" are Buy, "2" is Sell. Whatever ToInt makes 0 or
// less has no side, so callers can skip a leg that is not there.
Lm_BS ReadSide(const CString& code)
{
    const int digit = ToInt(code);
    return digit <= 0 ? Lm_BS::None : digit % 2 == 1 ? Lm_BS::Buy : Lm_BS::Sell;
}

// The sum over several attributes. Callers that want a single one pass it in braces.
double ReadNumber(const CXmlNode& record, const std::vector<CString>& fields)
{
    double sum = 0;
    for (const CString& field : fields)
        sum += ToDouble(record.GetAttribute(field));
    return sum;
}

// A name that the record lacks is the market data's.
CString ReadProducts(const CXmlNode& record, const std::vector<CString>& fields, AccountKind market)
{
    const int exchange = market == AccountKind::HongKong ? kExchHK : kExchTW;
    std::vector<CString> products;
    // Steps over pairs of name and id. A last field without a partner is not read.
    for (std::size_t place = 0; place + 1 < fields.size(); place += 2) {
        const CString id = record.GetAttribute(fields[place + 1]);
        CString name = record.GetAttribute(fields[place]);
        // A name that merely repeats the id counts as lacking too. The market decides which
        // exchange the id is looked up on.
        if (name.empty() || name == id) name = CStaticKey(RvGetZelkID(exchange, id)).GetName();
        // A leg without an id is dropped, so a record with one leg shows no slash.
        if (!id.empty()) products.push_back(COrderUtil::FormatSymbolString(id, name));
    }
    return Join(products, "/");
}

CString ReadSides(const CXmlNode& record, const std::vector<CString>& fields)
{
    // Legs without a side are skipped: codes "1" and "2" give both words with a slash between
    // them, "1" and "0" just the first.
    std::vector<CString> sides;
    for (const CString& field : fields)
        if (const Lm_BS side = ReadSide(record.GetAttribute(field)); side != Lm_BS::None)
            sides.push_back(Words::GetSideString(side));
    return Join(sides, "/");
}

// What the server leaves open, or tells in words, is not 0.
bool IsTold(const CXmlNode& record, const std::vector<CString>& fields)
{
    // One digit in one of the fields is enough: "0" is told, while "--" or a blank is not.
    return std::ranges::any_of(fields, [&](const CString& field) {
        return record.GetAttribute(field).find_first_of("0123456789") != CString::npos;
    });
}

// An option may end at 0.
CString ReadPrices(const CXmlNode& record, const std::vector<CString>& fields, bool areOfTrades)
{
    // A price of 0 is shown for trades if the record really says 0, and is left out of other
    // prices. From "12.5" and "0" a trade column gets two prices, another column one.
    std::vector<CString> prices;
    for (const CString& field : fields)
        if (const double price = ReadNumber(record, {field}); price != 0 || (areOfTrades && IsTold(record, {field})))
            prices.push_back(Words::FormatAverage(price));
    return Join(prices, "/");
}

CString FormatDay(const CString& date)
{
    // If there are digits only, the search finds nothing and gives npos, which min turns into the
    // length. "20240315" counts 8 and becomes 2024/03/15; "2024/03/15" counts 4 and stays as it
    // is.
    const std::size_t digits = std::min(date.find_first_not_of("0123456789"), date.size());
    return digits != 8 ? date : Format("%s/%s/%s", Left(date, 4), Mid(date, 4, 2), Mid(date, 6, 2));
}

CString FormatClock(const CString& time)
{
    // What follows the seconds is cut off: "093015123" becomes 09:30:15. Text shorter than six
    // characters is shown unchanged.
    return time.size() < 6 ? time : Format("%s:%s:%s", Left(time, 2), Mid(time, 2, 2), Mid(time, 4, 2));
}

// The fields are the time, the trading day and perhaps the date, in this order, and the first two
// must be there. A time that is too short gives an empty CTime, which ReadText checks for.
CTime ReadMoment(const CXmlNode& record, const std::vector<CString>& fields)
{
    const CString time = record.GetAttribute(fields[0]);
    if (time.size() < 6) return {};
    // With a date of its own the record needs no trading day: date and time are joined and read as
    // one. Otherwise the moment is worked out from the trading day and the first six digits of the
    // time.
    if (fields.size() > 2) return ReadServerTime(record.GetAttribute(fields[2]) + time);
    return ReadContractTime(ToInt(record.GetAttribute(fields[1])), ToInt(Left(time, 6)));
}

bool HasButtons(FieldKind kind) { return kind == FieldKind::Button || kind == FieldKind::Subscription; }
// Relies on the order of FieldKind: whatever stands from Count to Ratio is aligned right and
// sorted by number. A new kind put between them becomes a number too.
bool IsNumber(FieldKind kind) { return kind >= FieldKind::Count && kind <= FieldKind::Ratio; }
// A ratio is here because its two parts are added up first and divided afterwards: 10 of 100 and
// 30 of 100 make 40 of 200, so 20%, not 40%.
bool IsSummed(FieldKind kind)
{
    return kind == FieldKind::Count || kind == FieldKind::Money || kind == FieldKind::Ratio;
}

// Gains have no kind of their own and are known by their titles. A gain column under another title
// would get no colour and would not ask for server prices.
bool IsGain(const RecordColumn& column)
{
    return column.title.value == text::AccountGain.value || column.title.value == text::AccountGainOfDay.value;
}

// The number that a cell is sorted by. With several legs the first price stands for the row, as a
// sum of prices would mean nothing.
double GetNumber(const CXmlNode& record, const RecordColumn& column)
{
    const std::vector<CString> fields = Split(column.fields, " ");
    if (column.kind == FieldKind::Moment) return static_cast<double>(ReadMoment(record, fields).GetTime());
    if (column.kind == FieldKind::OrderPrice || column.kind == FieldKind::Price) return ReadNumber(record, {fields[0]});
    if (column.kind != FieldKind::Ratio) return ReadNumber(record, fields);
    // 30 of 120 gives 25. Without a whole above 0 nothing is divided and the result is 0, for
    // which ReadText shows "--".
    const double whole = ReadNumber(record, {fields[1]});
    return whole > 0 ? ReadNumber(record, {fields[0]}) / whole * 100 : 0;
}

// Taiwan dollars are paid whole, all others with their cents.
int GetMoneyDecimals(const CXmlNode& record, const RecordColumn& column, const RecordViewInfo& info)
{
    if (column.title.value == text::AccountInTaiwanDollars.value) return 0;
    const auto getTitle = [](const RecordColumn& each) { return each.title.value; };
    // The currency is found through the list's own currency column, whose fields must therefore be
    // a single attribute. A list without such a column counts as one in Taiwan dollars, except for
    // Hong Kong.
    const auto currency = std::ranges::find(info.columns, text::AccountCurrency.value, getTitle);
    const bool isKnown = currency != info.columns.end();
    const bool isWhole = !isKnown || COrderUtil::IsStockTWD(record.GetAttribute(currency->fields));
    return info.market == AccountKind::HongKong || !isWhole ? 2 : 0;
}

CString ReadText(const CXmlNode& record, const RecordColumn& column, const RecordViewInfo& info)
{
    constexpr Lm_TT kProducts[] = {Lm_TT::Futures, Lm_TT::Options, Lm_TT::OptionCombination, Lm_TT::FuturesSpread};
    const std::vector<CString> fields = Split(column.fields, " ");
    const CString value = record.GetAttribute(fields.front());
    // Read before the kind is known, so a Ratio or Moment column with fewer than two fields fails
    // here already.
    const double number = GetNumber(record, column);
    switch (column.kind) {
    case FieldKind::Text:
    case FieldKind::State: return value;
    case FieldKind::Product: return ReadProducts(record, fields, info.market);
    case FieldKind::Side: return ReadSides(record, fields);
    case FieldKind::Credit: {
        const std::optional<Lm_OT> credit = ReadCredit(value);
        // A code that ReadCredit does not know is shown as it came.
        return credit ? Words::GetCreditString(*credit) : value;
    }
    case FieldKind::ProductType:
        // The code is the place in kProducts, from 0 for futures to 3 for spreads. Clamping keeps
        // a higher code inside the array: 7 is shown as 3.
        return Words::GetTradeTypeString(kProducts[std::clamp<std::size_t>(ToInt(value), 0, std::size(kProducts) - 1)]);
    case FieldKind::Day: return FormatDay(value);
    case FieldKind::Clock: return FormatClock(value);
    case FieldKind::Moment: {
        const CTime moment = ReadMoment(record, fields);
        const int day = ToInt(record.GetAttribute(fields[1]));
        // Without a readable moment the bare time is shown, in place of a made-up date.
        return moment == CTime() ? FormatClock(value) : moment.Format(GetMomentPattern(moment, day));
    }
    case FieldKind::Count:
    case FieldKind::Money: {
        const int decimals = column.kind == FieldKind::Money ? GetMoneyDecimals(record, column, info) : 0;
        // What is not told is shown as the server put it, so a blank stays blank and a word stays
        // a word, where formatting would turn both into a number.
        return IsTold(record, fields) ? COrderUtil::ConvertNumber(number, decimals) : value;
    }
    case FieldKind::Price: return ReadPrices(record, fields, column.title.value == text::AccountTradePrice.value);
    case FieldKind::OrderPrice: {
        const auto type = static_cast<Lm_PT>(ToInt(record.GetAttribute(fields[1])));
        // An order whose type has no price of its own shows the type's name, whatever stands in
        // the price field.
        if (!HasOwnPrice(type)) return Words::GetPriceTypeString(type);
        return IsTold(record, {fields[0]}) ? Words::FormatPrice(number) : value;
    }
    case FieldKind::Ratio: return ReadNumber(record, {fields[1]}) > 0 ? Format("%.2f%%", number) : CString("--");
    // The record holds the percentage itself, so 12.5 becomes 12.50%, unlike Share just below,
    // which is multiplied by 100. A zero is left blank.
    case FieldKind::Percent: return number == 0 ? CString() : Format("%.2f%%", number);
    case FieldKind::Share: return IsTold(record, fields) ? Format("%.0f%%", number * 100) : value;
    case FieldKind::YesNo: return CompareNoCase(value, "Y") == 0 || value == "1" ? text::AccountYes : text::AccountNo;
    case FieldKind::Stopped: return CompareNoCase(value, "Y") == 0 ? text::AccountStopped : text::AccountAllowed;
    case FieldKind::Button: return column.title;
    case FieldKind::Subscription: break;
    }
    return {};
}

std::vector<CXmlNode> GetRows(const ITSResult& result)
{
    const CXmlNode data = result.GetData(); // of commands that hand the server's own rows on
    return data ? data.GetChildren() : result.GetRecords();
}

bool IsWanted(const CXmlNode& record, const char* only)
{
    // "F5=5" keeps the records whose F5 is exactly "5". A rule that does not split into two parts
    // lets each record pass.
    const std::vector<CString> rule = Split(only, "=");
    return rule.size() != 2 || record.GetAttribute(rule[0]) == rule[1];
}

// The first record, with the sums of all.
CXmlNode AddUp(const std::vector<CXmlNode>& records, std::span<const RecordColumn> columns)
{
    // Needs at least one record, as fields that are not summed are copied from the first. The
    // result has the same attributes as a record, so it can be read and shown like one.
    const CXmlNode sum = MakeXml("Sum");
    for (const RecordColumn& column : columns) {
        for (const CString& field : Split(column.fields, " ")) {
            double number = 0;
            for (const CXmlNode& record : records)
                number += ReadNumber(record, {field});
            // If no record tells the field, the sum must not either: it keeps the first record's
            // text and does not turn into 0.0000.
            const bool isTold = std::ranges::any_of(records, [&](const auto& each) { return IsTold(each, {field}); });
            const bool isSum = IsSummed(column.kind) && isTold;
            CXmlNode(sum).SetAttribute(field, isSum ? Format("%.4f", number) : records.front().GetAttribute(field));
        }
    }
    return sum;
}

std::vector<CXmlNode> SumBy(const std::vector<CXmlNode>& records, const RecordViewInfo& info)
{
    // The map sorts the groups by their keys, so summed rows come in that order and not in the
    // server's.
    std::map<CString, std::vector<CXmlNode>> groups;
    for (const CXmlNode& record : records) {
        CString key;
        // The line break ends each part, so that "1" with "23" and "12" with "3" stay two groups.
        for (const CString& field : Split(info.sumBy, " "))
            key += record.GetAttribute(field) + "\n";
        groups[key].push_back(record);
    }
    std::vector<CXmlNode> sums;
    for (const auto& [key, group] : groups)
        sums.push_back(AddUp(group, info.columns));
    return sums;
}

// Keeps what a later click needs: MakeRowOrder builds the order from the XML row and the account,
// not from the texts shown.
class CFieldRecord : public CXTPReportRecord
{
public:
    CFieldRecord(CXmlNode row, AccInfo whose) : fields(std::move(row)), account(std::move(whose)) {}

    const CXmlNode fields;
    const AccInfo account;
};

CActionArgs GetActions(const CXmlNode& row, const RecordColumn& column)
{
    COrder order;
    // Asks just whether there is something to order; this order is dropped and OnButton makes a
    // new one. Without one the cell has no buttons. Columns of button kinds must have a makeOrder,
    // since it is called unchecked.
    if (!column.makeOrder(row, order)) return {};
    if (column.kind == FieldKind::Button) return {{.command = rowcommand::Send, .caption = column.title}};
    const std::vector<CString> fields = Split(column.fields, " ");
    // The first field allows subscribing, the second calling it off. The button that is not
    // allowed stays in place, disabled.
    const auto may = [&](int field) { return CompareNoCase(row.GetAttribute(fields[field]), "Y") == 0; };
    return {{.command = rowcommand::Send, .isEnabled = may(0), .caption = text::AccountSubscribe},
            {.command = rowcommand::CancelOrder, .isEnabled = may(1), .caption = text::AccountUnsubscribe}};
}
} // namespace

std::optional<Lm_OT> ReadCredit(const CString& code)
{
    if (CompareNoCase(code, "S") == 0) return Lm_OT::SellFirst;
    // A number is taken directly if it stands for SellFirst or DayTrade. Other codes, numbers
    // among them, are left to the parser.
    const auto kind = static_cast<Lm_OT>(ToInt(code));
    return kind == Lm_OT::SellFirst || kind == Lm_OT::DayTrade ? kind : CTradeViewParser::ParseOT(code);
}

// The view keeps a reference to info, which must outlive it. A list asked by endpoint offers no
// item for all accounts, and server prices are wanted only by lists of the present that have a
// gain column.
CRecordView::CRecordView(const RecordViewInfo& info)
    : CViewStrategyTitleReport(
          {.market = info.market,
           .shown = shows::Fills,
           .hasAllAccountsItem = !*info.endpoint,
           .hasDates = info.span == RecordViewInfo::Past,
           .hasServerPrices = info.span == RecordViewInfo::Now && std::ranges::any_of(info.columns, IsGain)}),
      info_(info)
{
    On(kReport, RN_BUTTONCLICK, &CRecordView::OnButton);
    On(kReport, RN_CLICK, &CRecordView::OnClick);
    On(kReport, RN_SELCHANGED, &CRecordView::OnMarked);
    On(WM_ORDERRESULTS, &CRecordView::OnOrderResults);
}

// The window has to go while this class still exists: once the base's destructor runs, virtual
// calls no longer reach the overrides here.
CRecordView::~CRecordView() { DestroyWindow(); }

bool CRecordView::OnCreate()
{
    constexpr int kWidth = 80;
    if (!CViewStrategyTitleReport::OnCreate()) return false;
    CXTPReportColumns& columns = GetReport().GetColumns();
    // The place in info_.columns becomes the column's index, which OnButton and ShowTotals use to
    // get back. The account column is added last so that it shifts none of them.
    for (const RecordColumn& field : info_.columns) {
        CXTPReportColumn& column = columns.Add(columns.GetCount(), field.title, kWidth);
        if (field.group.value != 0) column.groupCaption = field.group;
        column.alignment = IsNumber(field.kind) ? DT_RIGHT : DT_LEFT;
        // Marks the columns with buttons, which OnClick tells apart by this flag.
        column.isEditable = HasButtons(field.kind);
        column.isAutoSize = field.kind != FieldKind::Subscription; // both buttons show their words
    }
    columns.Add(columns.GetCount(), text::ConfirmAccount, kWidth).isVisible = !*info_.endpoint; // that is one account's
    CXTPReportControl::Options options = GetReport().GetOptions();
    options.showsFooter = info_.hasTotals;
    options.keepsPlaces = info_.span == RecordViewInfo::Now && OffersOrders(); // other days are another list
    GetReport().SetOptions(options);
    if (info_.makeOrder) FollowOrders();
    return true;
}

RequestPtr CRecordView::MakeRequest(ITSObject& object)
{
    // An endpoint takes precedence: command and dates are then not used.
    if (*info_.endpoint) return LmpRequest_MIXQueryData(object, info_.endpoint);
    DUDParamRow row;
    if (info_.span == RecordViewInfo::Past) {
        const auto [first, last] = GetDates();
        row = {std::to_string(first), std::to_string(last)};
    }
    return LmpRequest(object, {.id = info_.command, .rows = {row}});
}

void CRecordView::HandleResult(const std::vector<Answer>& answers)
{
    MakeRowsAnew([&] {
        std::vector<CXmlNode> all;
        for (const auto& [account, result] : answers) {
            std::vector<CXmlNode> rows = GetRows(*result);
            // Done before grouping and totals, so that records left out count in neither.
            std::erase_if(rows, [this](const CXmlNode& row) { return !IsWanted(row, info_.only); });
            all.insert(all.end(), rows.begin(), rows.end());
            // Grouped within one answer, so equal records of two accounts stay two rows.
            for (const CXmlNode& row : *info_.sumBy ? SumBy(rows, info_) : rows)
                AddRecord(row, account);
        }
        // The totals are added up from the single records of all answers, not from the grouped
        // rows.
        ShowTotals(all);
    });
}

void CRecordView::AddRecord(const CXmlNode& row, const AccInfo& account)
{
    const auto record = std::make_shared<CFieldRecord>(row, account);
    for (const RecordColumn& column : info_.columns) {
        if (HasButtons(column.kind)) {
            record->AddItem<CVazRecItemButton>(GetActions(row, column));
            continue;
        }
        // Sorted as text, "1,000" would come before "9", so numbers and moments bring their value
        // along.
        const bool isSortedByNumber = IsNumber(column.kind) || column.kind == FieldKind::Moment;
        const auto number = isSortedByNumber ? std::optional(GetNumber(row, column)) : std::nullopt;
        auto& item = record->AddItem<CQueryItem>(QueryCell{ReadText(row, column, info_), number});
        if (IsGain(column)) item.ColorGain();
        // With several legs the first one gives the colour.
        if (column.kind == FieldKind::Side) item.ColorSide(ReadSide(row.GetAttribute(Split(column.fields, " ")[0])));
    }
    // Added even while its column is hidden, since the items have to match the columns by place.
    record->AddItem<CXTPReportRecordItemText>(account.tradeID);
    GetReport().GetRecords().Add(record);
}

// By what it is about: its numbers and its state change.
CString CRecordView::IdentifyRecord(const CXTPReportRecord& record) const
{
    const auto& row = dynamic_cast<const CFieldRecord&>(record);
    // The account comes first, as two accounts may hold rows that are otherwise alike.
    CString id = row.account.tradeID;
    for (const RecordColumn& column : info_.columns)
        if (!IsNumber(column.kind) && !HasButtons(column.kind) && column.kind != FieldKind::State)
            id += "\n" + row.fields.GetAttribute(Split(column.fields, " ").front());
    return id;
}

void CRecordView::ResetView()
{
    // Clears the footers, which belong to the columns and would outlast the rows.
    ShowTotals({});
    CViewStrategyTitleReport::ResetView();
}

void CRecordView::ShowTotals(const std::vector<CXmlNode>& rows)
{
    if (!info_.hasTotals) return;
    for (const RecordColumn& column : info_.columns) {
        // The distance from the first column is the index given in OnCreate.
        CXTPReportColumn& shown = *GetReport().GetColumns().Find(static_cast<int>(&column - info_.columns.data()));
        // Counts are added up in grouped rows but get no total here. The check for rows also keeps
        // AddUp from being called without records.
        const bool isSummed = IsSummed(column.kind) && column.kind != FieldKind::Count && !rows.empty();
        shown.footer = isSummed ? ReadText(AddUp(rows, info_.columns), column, info_) : CString();
    }
    // Comes last and replaces whatever the loop has put under the first column.
    GetReport().GetColumns().GetAll().front()->footer = rows.empty() ? CString() : text::FillsTotal;
}

// --- Orders

std::optional<COrder> CRecordView::MakeRowOrder(int row, MakeOrder make)
{
    // A row without a record, such as when none has the focus, ends here with no order.
    const auto* const record = dynamic_cast<CFieldRecord*>(GetReport().GetRowRecord(row));
    if (!record || !make) return std::nullopt;
    COrder order;
    if (!make(record->fields, order)) return std::nullopt;
    order.SetAccount(DealMgr()->GetActServiceTSID(), record->account);
    // The checks below concern lists whose rows close a position; orders from other lists, such as
    // subscriptions, are done here.
    if (!info_.makeOrder) return order;
    // The list may be older than the last trade. An order for what may be closed already is
    // refused with a message.
    if (MayBeClosed(order)) return ShowStatus(text::QuickHeldOutdated), std::nullopt;
    if (order.BS == Lm_BS::Buy) order.HeldAt = GetAskedAt();
    return order;
}

void CRecordView::OnMarked(const ReportCell&) { SendMessage(GetParent()->GetSafeHwnd(), WM_ROWMARKED()); }

void CRecordView::ClearRows()
{
    // The rows go first, so that the parent, on being told, finds none and drops the order it had.
    ResetView();
    OnMarked({});
}

void CRecordView::OnClick(const ReportCell& cell)
{
    const bool isButton = cell.column && cell.column->isEditable; // which does more
    if (cell.row >= 0 && !isButton) OnMarked(cell);
}

void CRecordView::OnButton(const ReportCell& cell)
{
    const int place = cell.GetItemIndex();
    // The account column lies one past the table's end and is ruled out here too.
    if (place < 0 || place >= std::ssize(info_.columns)) return;
    const std::optional<COrder> order = MakeRowOrder(cell.row, info_.columns[place].makeOrder);
    if (!order) return;
    // A plain button hands the order over, while a subscription is sent from here. GetActions
    // makes just two commands, so what is not Send calls off.
    if (info_.columns[place].kind == FieldKind::Button) HandOverOrder(*this, *order);
    else Subscribe(*order, cell.hit == rowcommand::Send ? AUTH_OPTION::Subscribe : AUTH_OPTION::Unsubscribe);
}

// The list says what has become of it, also where the server's answer was lost.
void CRecordView::Subscribe(const COrder& issue, AUTH_OPTION option)
{
    const SendWay way{.owner = GetTopLevel(), .view = GetSafeHwnd(), .goesOn = true};
    // SendOrder gets a copy of its own, as the caller's order ends with OnButton.
    DealMgr()->SendOrder({std::make_shared<COrder>(issue)}, option, way);
}
