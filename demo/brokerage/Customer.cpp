/*
 * Looks up customers in the house's file, fills the book with their accounts and past trades, and
 * provides their certificates. Account ids are never stored with a customer but derived from venue
 * and number, and Find, Owns and OpenAccounts all rely on that one form. OpenAccounts may be
 * called again and again, as it passes over what exists. CPasswordCheck stands apart and remembers
 * which passwords have already passed the slow check.
 */
#include "brokerage/Customer.h"

#include "authority/Authority.h"
#include "brokerage/Hours.h"
#include "core/Cipher.h"
#include "directory/Customers.h"

namespace brokerage
{
namespace
{
constexpr int kYear = 365;

// Before the first past trade, and where deposits are listed within the month that their lists begin with.
int GetDaysSinceOpened(Venue venue) { return venue == Venue::Taiwan ? 30 : venue == Venue::Futures ? 10 : 19; }

// The side comes from the sign of lots, so a trade given in shares is a purchase: 0 lots and 300
// shares buy 300 as odd lots.
struct PastTrade {
    Venue venue;
    int daysAgo;
    const char* code; // of futures and options the family, whose second month is meant
    int lots;         // less than 0: sold
    Credit credit = Credit::Cash;
    int shares = 0; // in place of lots
};
// Each daysAgo has to stay below GetDaysSinceOpened of its venue, so that the account exists by
// then: 25 of 30, 6 of 10, 18 of 19. Sales for cash follow their purchases: of 10 lots of 2303, 4
// are sold later and 6 remain.
constexpr PastTrade kPastTrades[] = {
    {Venue::Taiwan, 25, "2330", 2},
    {Venue::Taiwan, 22, "2303", 10},
    {Venue::Taiwan, 20, "2317", 5},
    {Venue::Taiwan, 15, "0050", 3},
    {Venue::Taiwan, 12, "2317", 0, Credit::Cash, 300},
    {Venue::Taiwan, 9, "2881", 4, Credit::Margin},
    {Venue::Taiwan, 7, "7501", 2},
    {Venue::Taiwan, 5, "2603", -2, Credit::Short},
    {Venue::Taiwan, 1, "2303", -4},
    {Venue::Futures, 6, "FIMTXN", 3},
    {Venue::Futures, 3, "TXO", 2},
    {Venue::Futures, 1, "FIMTXN", -1},
    {Venue::HongKong, 18, "00001", 6},
    {Venue::HongKong, 10, "00005", 4},
    {Venue::HongKong, 1, "00001", -2},
};

// Of options the call at the money.
CString ChooseContract(house::IPrices& prices, const CString& family, int date)
{
    std::vector<Instrument> contracts = prices.ListContracts();
    std::erase_if(contracts, [&](const Instrument& one) {
        return one.family != family || (one.product == Product::Option && !one.isCall);
    });
    if (contracts.empty()) return {};
    // Takes the first contract for the nearest, which needs a list that runs by expiry.
    const int nearest = contracts.front().expiry;
    const Money level = prices.GetClose(contracts.front().underlying, date);
    // False sorts before true, so the nearest month comes last and the second month wins; if there
    // is only one month, that one is taken. Within the month the strike closest to the close of
    // that day decides: at 20130, the strike 20100 goes before 20200.
    const auto rank = [&](const Instrument& one) {
        return std::tuple(one.expiry == nearest, one.expiry, std::abs(one.strike - level));
    };
    return std::ranges::min(contracts, {}, rank).code;
}

void BookPastTrade(const PastTrade& trade, const Account& account, CTradingDesk& desk, house::IPrices& prices)
{
    // Half past ten, in milliseconds since midnight.
    constexpr int kMorning = (10 * 60 + 30) * 60'000;
    const Time time{AddTradingDays(desk.GetTime().date, -trade.daysAgo), kMorning};
    const CString code = trade.venue == Venue::Futures ? ChooseContract(prices, trade.code, time.date) : trade.code;
    const auto quotation = prices.GetQuotation({trade.venue, code, time.date}, time);
    // A trade without a price on that day is left out, and the rest of the history is still
    // booked.
    if (!quotation) return;
    const Instrument& instrument = quotation->instrument;
    const Session session = instrument.product == Product::EmergingStock ? Session::Emerging : Session::Regular;
    desk.Book(account,
              {.legs = {{instrument, trade.lots < 0 ? Side::Sell : Side::Buy}},
               .quantity = std::abs(trade.lots) * instrument.lotSize + trade.shares,
               .session = trade.shares != 0 ? Session::OddLots : session,
               .creditType = static_cast<int>(trade.credit)},
              quotation->last,
              time);
}

// The first match in the file wins. Without one the result is an empty customer, which tests as
// false.
template <class Test>
CCustomer FindEntry(Test test)
{
    for (const CXmlNode& entry : house::ReadCustomers().GetChildren("Customer")) {
        if (const CCustomer customer(entry); test(customer)) return customer;
    }
    return CCustomer();
}
} // namespace

// Pads the number to seven digits: number 12 in futures gives "F901-0000012".
CString GetAccountID(Venue venue, int number)
{
    return Format("%s-%07d",
                  venue == Venue::Taiwan    ? house::kBranch
                  : venue == Venue::Futures ? "F901"
                                            : "H901",
                  number);
}

CCustomer CCustomer::Find(const CString& name)
{
    // Brings an account into the form of GetAccountID: "9a010000001" and "9a01-0000001" both
    // become "9A01-0000001". Owns compares exactly and would miss the other forms.
    const CString account = MakeUpper(Left(name, 4) + "-" + Replace(Mid(name, 4), "-", ""));
    return FindEntry([&](const CCustomer& one) { return CompareNoCase(one.GetID(), name) == 0 || one.Owns(account); });
}

CCustomer CCustomer::FindByNumber(int number)
{
    return FindEntry([&](const CCustomer& one) { return std::ranges::count(one.GetNumbers(), number) > 0; });
}

// Works from the numbers alone and does not ask the book, so it also holds for an account that has
// yet to be opened.
bool CCustomer::Owns(const CString& account) const
{
    const std::vector<int> numbers = GetNumbers();
    return std::ranges::any_of(kVenues, [&](Venue venue) {
        return std::ranges::any_of(numbers,
                                   [&](int number) { return brokerage::GetAccountID(venue, number) == account; });
    });
}

std::vector<int> CCustomer::GetList(const char* attribute) const
{
    std::vector<int> numbers;
    for (const CString& number : Split(entry_.GetAttribute(attribute), ","))
        numbers.push_back(ToInt(number));
    return numbers;
}

bool CCustomer::OpenAccounts(CBook& book, CTradingDesk& desk, house::IPrices& prices) const
{
    constexpr int kUsualMoney = 10'000'000;
    const std::vector<int> numbers = GetNumbers();
    std::vector<int> money = GetList("Money"), holdings = GetList("Holdings");
    // Money and Holdings belong to the numbers by their place. With three numbers and one sum, the
    // second and third get the usual money; missing holdings become 0, which means no past trades.
    money.resize(numbers.size(), kUsualMoney);
    holdings.resize(numbers.size());
    for (std::size_t place = 0; place < numbers.size(); ++place) {
        for (const Venue venue : kVenues) {
            const CString id = brokerage::GetAccountID(venue, numbers[place]);
            // Makes repeated calls harmless. After a failure halfway, the next call goes on with
            // the accounts that are still lacking.
            if (book.FindAccount(id)) continue;
            // Outside Taiwan he gets half: of 10,000,000 there remain 5,000,000.
            const Money deposit = money[place] * kDollar / (venue == Venue::Taiwan ? 1 : 2);
            if (!book.OpenAccount(id, venue, AddTradingDays(desk.GetTime().date, -GetDaysSinceOpened(venue)), deposit))
                return false;
            if (holdings[place] == 0) continue;
            for (const PastTrade& trade : kPastTrades) {
                if (trade.venue == venue) BookPastTrade(trade, *book.FindAccount(id), desk, prices);
            }
        }
    }
    return true;
}

// One that is meant to be valid is renewed when it has ended.
std::optional<CertificateInfo> CCustomer::ProvideCertificate(const CString& keyPassword) const
{
    const int lastDay = ToInt(entry_.GetAttribute("Certificate", std::to_string(kYear)));
    const auto newest = FindNewestCertificate(kCertificates, GetID());
    // With 0 days nothing is ever issued. A negative number asks for a certificate that has
    // already ended, so an existing one is kept; otherwise every call would issue another.
    if (lastDay == 0 || (newest && (lastDay < 0 || newest->IsValid(CTime::GetCurrentTime())))) return newest;
    // The term spans a year but starts yesterday at the latest: 30 days left give -335 to 30, and
    // 365 give -1 to 365.
    IssueCertificate(kCertificates, {GetID(), "Brux", keyPassword, std::min(lastDay - kYear, -1), lastDay});
    return FindNewestCertificate(kCertificates, GetID());
}

bool CCustomer::RenewCertificate(const CString& keyPassword) const
{
    // The new term is recorded only after the certificate has been written. A waived customer is
    // left out, since a number of days would overwrite his waiver.
    return IssueCertificate(kCertificates, {GetID(), "Brux", keyPassword, -1, kYear}) &&
           (!MustSign() || house::SetCertificateDays(GetID(), kYear));
}

bool CPasswordCheck::Accepts(const CCustomer& customer, const CString& password)
{
    // The stored hash is part of the digest, so after a change of password the former one is no
    // longer found here.
    const CString digest = Sha256(customer.GetEntry().GetAttribute("Hash") + password);
    if (customer && accepted_.contains(digest)) return true;
    // Only a password that passed is remembered; a wrong one goes through the slow check each
    // time.
    return house::IsPasswordOf(customer.GetEntry(), password) && accepted_.insert(digest).second;
}
} // namespace brokerage
