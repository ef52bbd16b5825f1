/*
 * Turns a submitted form into rows of order instructions, checks what was signed, and has the
 * trading desk carry each row out. AnswerOrders drives it: the endpoint table gives the shape of
 * the form, ReadBatches splits it into batches, and the signature of every batch is checked before
 * the first row is acted on. Act then finds the account, takes the action for its venue from the
 * table and hands it a Ticket. An action reads its values by fixed places, counted after the
 * account, and returns an Outcome that is either a refusal or the order to write into the reply.
 * AnswerOrders must be called with a name that IsOrderEndpoint accepts.
 */
#include "brokerage/endpoints/Orders.h"

#include "authority/Authority.h"
#include "core/CodePage.h"

namespace brokerage
{
namespace
{
// Any other text, also the empty one of a missing value, gives no side, and the callers refuse the
// order then.
std::optional<Side> ReadSide(const CString& text)
{
    if (text == "B" || text == "MB" || text == "OB") return Side::Buy;
    if (text == "S" || text == "MS" || text == "OS") return Side::Sell;
    return {};
}

// There is no refusal here: a code that is not listed, or a missing one, makes the order good for
// the day.
Duration ReadDuration(const CString& text)
{
    if (text == "3" || text == "I") return Duration::AtOnce;
    return text == "4" || text == "F" ? Duration::AllOrNothing : Duration::Day;
}

Price ReadPrice(const CString& type, const CString& price)
{
    // The number in the form becomes the enum value directly, so renumbering PriceType would
    // change what incoming orders mean.
    return {.type = static_cast<PriceType>(ToInt(type)), .shown = ReadMoney(price)};
}

// Regular and fixed-price orders for Taiwan stocks count in lots. 0 for what is no quantity.
int ReadQuantity(const CString& text, const Order& order, int lotSize)
{
    // The bound is on the shares, not on the number typed. With lots of 1,000, "100000" passes and
    // gives 100,000,000, while "100001" gives 0.
    constexpr int kMost = 100'000'000;
    // The answer depends on the venue, the session and whatever IsOddLots looks at, so the order
    // must have these before its quantity is read.
    const bool isInLots = order.venue == Venue::Taiwan && !order.IsOddLots() && order.session != Session::Emerging;
    const int unit = isInLots ? lotSize : 1;
    // Digits alone are accepted, so "-5", "1.5" and "1 000" all become 0.
    const bool isWhole = text.find_first_not_of("0123456789") == CString::npos;
    // Dividing the bound instead of multiplying the quantity keeps the comparison from
    // overflowing; the product is formed once it is known to fit.
    return isWhole && ToInt64(text) <= kMost / unit ? ToInt(text) * unit : 0;
}

// What one row asks of one account.
struct Ticket {
    Office& office;
    Account& account;
    Row values;

    // A place outside the row reads as empty text, also a negative one. Change relies on this for
    // an endpoint without a price type.
    CString operator[](int place) const { return At(values, place); }
    // The book is searched by the order's id alone, so the account is compared afterwards. An
    // order of another account is answered just like one that does not exist.
    Order* FindOrder(int place) const
    {
        Order* const order = office.book.FindOrder((*this)[place]);
        return order && order->account == account.id ? order : nullptr;
    }
};

// Checks side, product, session and credit in turn and returns the first refusal; the desk sees
// the order only when all of them pass.
Outcome PlaceStock(const Ticket& row)
{
    constexpr Session kSessions[] = {
        Session::Regular, Session::OddLotsAfterHours, Session::FixedPrice, Session::Emerging, Session::OddLots};
    const auto side = ReadSide(row[3]);
    if (!side) return kNoSide;
    CValuation prices = row.office.desk.Value(Venue::Taiwan);
    const house::Quotation* const stock = prices.Find(row[4]);
    if (!stock) return kUnknownProduct;

    // Either the credit type or one of three codes in another value can mark a day trade. The mark
    // by itself has no effect until it is combined with the side and the credit below.
    const bool isDayTrade = ToInt(row[2]) == kSellFirst || row[14] == "7" || row[14] == "10" || row[14] == "A";
    Order order{.venue = Venue::Taiwan,
                .date = ToInt(row[0]),
                .legs = {{stock->instrument, *side}},
                .price = ReadPrice(row[6], row[7]),
                .duration = ReadDuration(row[13]),
                .session = static_cast<Session>(ToInt(row[1])),
                .creditType = ToInt(row[2]),
                .broker = row[10],
                .customerId = row[9]};
    // Read after the order is built, because the session and the venue decide whether "2" means
    // two lots or two shares.
    order.quantity = ReadQuantity(row[5], order, stock->instrument.lotSize);
    // Set for a cash sale alone. A day trade that begins with a purchase, or one on credit, is
    // placed like any other order.
    order.sellsFirst = isDayTrade && *side == Side::Sell && order.GetCredit() == Credit::Cash;
    // The session was cast from a number in the form, so this is where a number outside the list
    // is refused.
    if (std::ranges::count(kSessions, order.session) == 0) return kWrongTerms;
    // Selling first needs the same permission as margin and short orders, although its credit is
    // cash.
    if ((order.GetCredit() != Credit::Cash || order.sellsFirst) && !row.office.customer.HasCredit()) return kNoCredit;
    return row.office.desk.Place(row.account, std::move(order));
}

// The contract is not looked up here. Its legs carry just a code and a side, and the desk gets
// them so. A second code is what makes the order a combination.
Outcome PlaceContract(const Ticket& row)
{
    const auto side = ReadSide(row[3]), secondSide = ReadSide(row[10]);
    const bool isCombination = !row[9].empty();
    // The second side is read in any case but matters only when there is a second contract, so a
    // single order may leave it empty.
    if (!side || (isCombination && !secondSide)) return kNoSide;
    // The kind of order and the second code must agree both ways: kind "2" without a second code
    // is refused, and so is kind "1" with one.
    if (isCombination != (row[1] == "2" || row[1] == "3")) return kWrongTerms;
    Order order{.venue = Venue::Futures,
                .date = ToInt(row[0]),
                .legs = {{{.code = row[2]}, *side}},
                .price = ReadPrice(row[4], row[5]),
                .duration = ReadDuration(row[8]),
                .offset = static_cast<Offset>(ToInt(row[7])),
                .customerId = row[12]};
    // The second leg goes behind the first, which keeps the contract that the form names first at
    // the front.
    if (isCombination) order.legs.push_back({{.code = row[9]}, *secondSide});
    order.quantity = ReadQuantity(row[6], order, 1);
    return row.office.desk.Place(row.account, std::move(order));
}

Outcome PlaceHongKong(const Ticket& row)
{
    const auto side = ReadSide(row[3]);
    if (!side) return kNoSide;
    if (ReadMoney(row[10]) != 0) return kWrongTerms; // the house keeps no stop orders
    Order order{.venue = Venue::HongKong,
                .date = ToInt(row[0]),
                .lastDate = ToInt(row[9]),
                .legs = {{{.code = row[4]}, *side}},
                .price = ReadPrice(row[6], row[7]),
                .settlement = row[8]};
    // The venue is not Taiwan, so ReadQuantity takes the number as it stands and the lot size
    // given here has no effect.
    order.quantity = ReadQuantity(row[5], order, 1);
    return row.office.desk.Place(row.account, std::move(order));
}

// The parameter is the place of the order's id. Having it in the template makes each variant a
// plain function that fits into the endpoint table.
template <int id>
Outcome Cancel(const Ticket& row)
{
    Order* const order = row.FindOrder(id);
    return order ? row.office.desk.Cancel(*order) : kUnknownOrder;
}

// Its first value tells what is changed. Without a place for the price type the order keeps its own.
template <int id, int quantity, int priceType, int price>
Outcome Change(const Ticket& row)
{
    Order* const order = row.FindOrder(id);
    if (!order) return kUnknownOrder;
    CTradingDesk& desk = row.office.desk;
    // "0" cancels, "1" takes a quantity off and "2" changes the price. Anything else is refused,
    // but only after the order was found, so an unknown order is reported first.
    if (row[0] == "0") return desk.Cancel(*order);
    // The quantity is counted in the unit of the order itself. For a regular order with lots of
    // 1,000, "2" takes off 2,000 shares; for an odd-lot order it takes off 2.
    if (row[0] == "1") return desk.TakeOff(*order, ReadQuantity(row[quantity], *order, order->GetInstrument().lotSize));
    if (row[0] != "2") return kWrongTerms;
    // Where priceType is -1 the type is read from empty text. The next line gives a lasting order
    // its own type back, since a new price alone must not end its lasting.
    Price wanted = ReadPrice(row[priceType], row[price]);
    if (priceType < 0 && order->price.type == PriceType::Lasting) wanted.type = PriceType::Lasting;
    return desk.ChangePrice(*order, wanted);
}
// Named because three endpoints share these places; the same form is read whether it comes alone
// or in sets.
constexpr auto ChangeStock = Change<4, 12, 13, 14>;

// The house cancels at once, so no deletion is ever pending.
Outcome KeepAfterAll(const Ticket& row) { return row.FindOrder(3) ? kWrongTerms : kUnknownOrder; }

using Action = Outcome (*)(const Ticket& row);

enum class Shape {
    Values, // the form is one row, for the account of the request
    Rows,   // their count, then each with "|" between its values, beginning with its account
    Sets,   // XML: for each account an element with its rows and their signature
};

struct Endpoint {
    std::string_view name;
    Shape shape;
    // The place in the array is the venue's number less one. Venues that are left out are null,
    // and Act answers them as an unknown account.
    std::array<Action, 3> actions; // by venue
};
// The places in the template arguments belong to the endpoint, not to the action: a stock
// cancellation has its id at 3 in the rows of eMultiCancelOrder but at 4 in the sets of
// eXMultiCancelOrder. The two underwriting names have no actions, as AnswerValues handles them by
// the end of their name.
constexpr Endpoint kEndpoints[] = {
    {"eOrder", Shape::Values, {PlaceStock}},
    {"eMultiOrder", Shape::Rows, {PlaceStock}},
    {"eModifyOrder", Shape::Values, {ChangeStock}},
    {"eMultiCancelOrder", Shape::Rows, {Cancel<3>}},
    {"efOrder", Shape::Values, {nullptr, PlaceContract}},
    {"efMultiOrder", Shape::Rows, {nullptr, PlaceContract}},
    {"efModifyOrder", Shape::Values, {nullptr, Change<2, 9, 11, 12>}},
    {"efMultiCancelOrder", Shape::Rows, {nullptr, Cancel<1>}},
    {"eHKOrder", Shape::Values, {nullptr, nullptr, PlaceHongKong}},
    {"eHKMultiOrder", Shape::Rows, {nullptr, nullptr, PlaceHongKong}},
    {"eHKModifyOrder", Shape::Values, {nullptr, nullptr, Change<3, 7, -1, 8>}},
    {"eHKMultiCancelOrder", Shape::Rows, {nullptr, nullptr, Cancel<2>}},
    {"eHKCancelPreDelete", Shape::Values, {nullptr, nullptr, KeepAfterAll}},
    {"eXMultiOrder", Shape::Sets, {PlaceStock, PlaceContract, PlaceHongKong}},
    {"eXMultiCancelOrder", Shape::Sets, {Cancel<4>, Cancel<2>, Cancel<4>}},
    {"eXMultiModifyOrder", Shape::Sets, {ChangeStock}},
    {"eWStkModifyOrder", Shape::Sets, {ChangeStock}},
    {"eOrderUnderwriting", Shape::Values, {}},
    {"eCancelUnderwriting", Shape::Values, {}},
};

// Rows under one signature.
struct Batch {
    // The head of the signed text. For a form of the Values shape it is also the id of the account
    // that acts.
    CString accounts;
    std::vector<Row> rows;
    Signature signature;
    // Stays empty unless the batch came from XML, and AnswerRows tests it for that.
    CXmlNode set;
};

Batch ReadSet(const CXmlNode& set)
{
    const auto text = [&](const char* name) { return set.SelectSingleNode(name).GetText(); };
    Batch batch{.signature = {text("CA1"), text("CA2"), text("CA3")}, .set = set};
    for (const CXmlNode& element : set.GetChildren("Row")) {
        Row& row = batch.rows.emplace_back(Row{element.GetAttribute("aid")});
        // The account already fills place 0, so size less one is the number of the next attribute:
        // p0 first, then p1. Reading ends at the first gap, so p0, p1, p3 gives two values.
        while (const auto value = element.FindAttribute(Format("p%d", row.size() - 1)))
            row.push_back(*value);
    }
    // The signed text names the account once for the whole set, and it is taken from the first
    // row. Act still looks up the account of each row by itself.
    if (!batch.rows.empty()) batch.accounts = batch.rows[0][0];
    return batch;
}

std::vector<Batch> ReadBatches(Shape shape, const Form& form)
{
    std::vector<Batch> batches;
    const Row values = GetValues(form);
    if (shape == Shape::Sets) {
        // XML without such elements gives no batches, which AnswerOrders refuses.
        for (const CXmlNode& set : ParseXml(At(values, 0)).GetChildren("Data"))
            batches.push_back(ReadSet(set));
        return batches;
    }
    Batch& batch = batches.emplace_back(GetField(form, "u0"));
    batch.signature = {GetField(form, "ca1"), GetField(form, "ca2"), GetField(form, "ca3")};
    // One row is made even if the form has no values at all, so AnswerValues may take rows[0]
    // without a test.
    if (shape == Shape::Values) batch.rows = {values};
    // Value 0 is the count and is skipped, not compared. With p0 "2", p1 "A|x" and p2 "B|y" the
    // rows are {A, x} and {B, y}.
    for (std::size_t i = 1; shape == Shape::Rows && i < values.size(); ++i)
        batch.rows.push_back(Split(values[i], "|"));
    return batches;
}

// An empty Refusal means that the batch may go on. A customer who need not sign may leave the
// signature out, but one that he does send is checked in full.
Refusal CheckSignature(const CCustomer& customer, const Batch& batch, const CString& codePage)
{
    if (batch.signature.value.empty()) return customer.MustSign() ? kUnsigned : Refusal();
    const auto signer = batch.signature.FindSigner(codePage);
    // A valid signature of somebody else is refused just like an invalid one.
    if (!signer || !signer->BelongsTo(customer.GetID())) return kWrongSignature;
    // The signed text is composed again from the values that will be acted on. Without this a
    // genuine signature could come with other orders than those it was made for.
    return batch.signature.text == ComposeSignedText(batch.accounts, batch.rows) ? Refusal() : kOtherThanSigned;
}

// Ownership is asked before the book, so an account of another customer gives null like one that
// does not exist.
Account* FindOwn(Office& office, const CString& id)
{
    return office.customer.Owns(id) ? office.book.FindAccount(id) : nullptr;
}

Outcome Act(Office& office, const Endpoint& endpoint, const CString& accountId, Row values)
{
    Account* const account = FindOwn(office, accountId);
    // Venue numbers begin at 1, hence the subtraction. The account decides the action, so a
    // futures account sent to a stock endpoint finds a null entry and is refused.
    const Action action = account ? endpoint.actions[static_cast<int>(account->venue) - 1] : nullptr;
    return action ? action({office, *account, std::move(values)}) : kUnknownAccount;
}

void AnswerValues(Office& office, const Endpoint& endpoint, const Batch& batch, CXmlNode result)
{
    if (endpoint.name.ends_with("Underwriting")) {
        const Account* const account = FindOwn(office, batch.accounts);
        const bool isWanted = endpoint.name == "eOrderUnderwriting";
        const Refusal refusal = account ? Subscribe(office, *account, batch.rows[0], isWanted) : kUnknownAccount;
        if (refusal) Refuse(result, refusal);
        else result.AppendChild("Data").SetText(isWanted ? "申购已受理" : "申购已取消");
        return;
    }
    const Outcome outcome = Act(office, endpoint, batch.accounts, batch.rows[0]);
    // The order pointer is followed only without a refusal; every action must return one or the
    // other.
    if (outcome.refusal) Refuse(result, outcome.refusal);
    else WriteOrder(*outcome.order, office.desk.GetTime(), result.AppendChild("Data").AppendChild("Row"));
}

// Answers are known by their places alone, so every row gets one.
void AnswerRows(Office& office, const Endpoint& endpoint, const Batch& batch, CXmlNode data)
{
    // The marks of the set go back unchanged, so that the sender can tell which answer belongs to
    // which set.
    if (batch.set) Put(data, {{"id", batch.set.GetAttribute("id")}, {"mk", batch.set.GetAttribute("mk")}});
    for (const Row& row : batch.rows) {
        const CXmlNode answer = data.AppendChild("Row");
        // A row without values has no account to read, so it is refused before row[0] is touched.
        // For the others the account is cut off, and the places of the actions count from the
        // value after it. A refused row does not keep the later ones from being carried out.
        const Outcome outcome =
            row.empty() ? kUnknownAccount : Act(office, endpoint, row[0], {row.begin() + 1, row.end()});
        if (outcome.refusal) Put(answer, {{"ErrCode", outcome.refusal.code}, {"ErrMsg", outcome.refusal.text}});
        else WriteOrder(*outcome.order, office.desk.GetTime(), answer);
    }
}

const Endpoint* FindEndpoint(std::string_view name)
{
    const auto endpoint = std::ranges::find(kEndpoints, name, &Endpoint::name);
    return endpoint == std::end(kEndpoints) ? nullptr : endpoint;
}
} // namespace

// A field that is missing and one that is empty cannot be told apart by the result.
CString GetField(const Form& form, const CString& name)
{
    const auto found = form.find(name);
    return found == form.end() ? CString() : found->second;
}

Row GetValues(const Form& form)
{
    Row values;
    // The number of values found so far is the number of the next field, so a gap ends the list:
    // with p0 and p2 only p0 is read.
    for (auto value = form.find("p0"); value != form.end(); value = form.find(Format("p%d", values.size())))
        values.push_back(value->second);
    return values;
}

std::optional<CertificateInfo> Signature::FindSigner(const CString& codePage) const
{
    // The signature covers bytes, so the text is brought back into the code page of the request
    // before it is verified.
    return ::FindSigner(kCertificates, serial, ToCodePage(text, codePage), value);
}

CString ComposeSignedText(const CString& accounts, const std::vector<Row>& rows)
{
    std::vector<CString> texts;
    for (const Row& row : rows) {
        const CString text = Join(row, ",");
        // Cuts the commas that empty values leave at the end: "1,,3,," becomes "1,,3". In a row of
        // nothing but empty values none is found, npos + 1 wraps to 0, and the text is empty.
        texts.push_back(text.substr(0, text.find_last_not_of(',') + 1));
    }
    // Account "A" with the rows {1, 2, ""} and {3} gives "A|1,2;3". The customer's program must
    // build exactly this text, so any change here makes existing signatures fail.
    return accounts + "|" + Join(texts, ";");
}

bool IsOrderEndpoint(std::string_view name) { return FindEndpoint(name) != nullptr; }

// One wrong signature refuses all that came with it.
void AnswerOrders(Office& office, std::string_view name, const Form& form, const CString& codePage, CXmlNode result)
{
    // Dereferenced without a test, which is why the name must be a known endpoint.
    const Endpoint& endpoint = *FindEndpoint(name);
    if (office.customer.MustChangePassword()) return Refuse(result, kOldPassword);
    const std::vector<Batch> batches = ReadBatches(endpoint.shape, form);
    if (batches.empty()) return Refuse(result, kWrongTerms);
    for (const Batch& batch : batches) {
        // A loop of its own, so that a bad signature in the last batch is found before orders of
        // the first are placed.
        if (const Refusal refusal = CheckSignature(office.customer, batch, codePage)) return Refuse(result, refusal);
    }
    for (const Batch& batch : batches) {
        if (endpoint.shape == Shape::Values) AnswerValues(office, endpoint, batch, result);
        else AnswerRows(office, endpoint, batch, result.AppendChild("Data"));
    }
}
} // namespace brokerage
