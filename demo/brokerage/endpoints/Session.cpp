/*
 * Answers a login with the customer's accounts, certificates and trading days, handles passwords
 * and certificates, and writes the web pages that the brokerage serves itself. GrantLogin writes
 * the accounts through AddAccount, whose flags depend on agreements kept as marks on the
 * customer's Taiwan account; the service queries at the signing centre and for the order amount
 * set these marks, so a later login shows them as signed. One table of pages feeds both the
 * queries that name a page's address and WritePage, which composes its text.
 */
#include "brokerage/endpoints/Session.h"

#include "brokerage/Reports.h"
#include "core/Cipher.h"
#include "directory/Customers.h"

namespace brokerage
{
namespace
{
constexpr Refusal kNoAccounts{"E012", "尚未开立交易帐户，请洽营业员"};
constexpr Refusal kNoCertificate{"-9100", "查无凭证，请先申请凭证"};
constexpr Refusal kPoorPassword{"E013", "新密码须为 4 至 20 个字元，且不得与旧密码相同"};

constexpr const char* kAgreed = "agreements";
constexpr const char* kAmountAgreed = "amount";

// These numbers differ from the venue's own, which the replies give as Kind, so the two must not
// be exchanged.
int GetMarketKind(Venue venue) { return venue == Venue::Taiwan ? 0 : venue == Venue::Futures ? 3 : 100; }

// Whether an agreement still waits for the customer's signature. His entry must ask for agreements
// at all, and the mark must not be set yet.
bool IsDue(const Office& office, const char* mark)
{
    // Marks are kept on the Taiwan account for every venue. A customer whose entry asks for
    // agreements must have that account in the book, as it is used below without a test.
    const Account* const account = office.book.FindAccount(office.customer.GetAccountID(Venue::Taiwan));
    return office.customer.GetEntry().GetInt("Agreements") != 0 && !account->marks.contains(mark);
}

bool Agree(Office& office, const char* mark)
{
    // False when the book could not keep the mark; the callers report that to the customer.
    return office.book.SetMark(*office.book.FindAccount(office.customer.GetAccountID(Venue::Taiwan)), mark, true);
}

// The flag of agreement says "due" for futures, and "signed" for Hong Kong.
void AddAccount(const Office& office, Venue venue, int number, CXmlNode data)
{
    constexpr const char* kMarkets[] = {"", "证券", "期权", "复委托"};
    const CCustomer& customer = office.customer;
    const CXmlNode& entry = customer.GetEntry();
    const CString id = GetAccountID(venue, number);
    const bool isDue = IsDue(office, kAgreed);
    // The amount is asked for futures accounts alone. While it is due the reply suggests 500,000,
    // and once it is signed the flag and the amount are both 0.
    const bool asksAmount = venue == Venue::Futures && IsDue(office, kAmountAgreed);
    // The Agreement flag follows isDue for futures, its opposite for Hong Kong, and is false for
    // Taiwan. With something still due, the three accounts thus say 1, 0 and 0.
    Put(data.AppendChild("Acc"),
        {{"Kind", static_cast<int>(venue)},
         {"ID", id},
         {"ID2", Left(id, 4)},
         {"Name", Format("%s %s %s", kMarkets[static_cast<int>(venue)], id, customer.GetName())},
         {"Text3", Right(id, 7)},
         {"Text4", customer.GetName()},
         {"UserID", customer.GetID()},
         {"Number", number},
         {"MsgServer", "house"},
         {"MsgServerName", "示范回报"},
         {"MsgID", GetReportChannel(venue)},
         {"MustChangePwd", customer.MustChangePassword()},
         {"PwdRemind", entry.GetInt("Remind")},
         {"ShowBanner", isDue},
         {"Agreement", venue == Venue::Futures ? isDue : venue == Venue::HongKong && !isDue},
         {"OrderAmountFlag", asksAmount},
         {"OrderAmount", asksAmount ? 500'000 : 0},
         {"Credit", venue == Venue::Taiwan && customer.HasCredit()},
         {"CreditData", venue == Venue::Taiwan && customer.HasCredit()},
         {"State", entry.GetInt("State")},
         {"Rights", entry.GetAttribute("Rights", "1,2,3,4,5")},
         {"Quota", 1}});
}

struct Page {
    const char* name;
    const char* title;
};
// A page added here gets its query and its text without further code, since MakeQueries goes
// through the whole table by index.
constexpr Page kPages[] = {
    {kPasswordPage, "更改密码"},
    {"eSignCenterTrust", "线上签署中心"},
    {"eAuthPublicAcquisition", "公开收购"},
    {"eAuthSTKAdvanceCollection", "预收款券"},
    {"eBankSettlementAccountTrust", "交割帐户"},
    {"eBillHunterTrust", "电子帐单"},
    {"eBruxBankActSettingTrust", "银行帐户设定"},
    {"eBruxBankTrust", "网路银行"},
    {"eESmartTrust", "触价单"},
    {"eHawkeyeTrust", "选股服务"},
    {"eLendMmoneyTrust", "款项借贷"},
    {"eLoginPwmtrade", "财富管理"},
    {"eSecloanTrust", "证券借贷"},
    {"eSmfpmtTrust", "定期定额"},
    {"eW8BenWriteNote", "海外税务声明"},
    {"eWMCloudTrust", "云端理财"},
};

// The title is passed twice, for the window and for the heading. The arguments must keep the order
// of the %s in the text.
CString FramePage(const char* title, const CString& message, const char* body)
{
    return Format(
        R"(<!DOCTYPE html><html lang="zh-CN"><meta charset="utf-8"><title>%s</title><h2>示范证券 %s</h2><p>%s</p>%s)",
        title,
        title,
        message,
        body);
}

// To open the signing centre is to sign all that is due.
template <std::size_t page>
void NamePage(Question& question)
{
    const CString name = kPages[page].name;
    // The tests stand in this order so that Agree runs only for the signing centre and only while
    // something is due. If the mark cannot be kept, no address is given and the error goes beside
    // the Data element, into the reply itself.
    if (name == "eSignCenterTrust" && IsDue(question.office, kAgreed) && !Agree(question.office, kAgreed))
        return Refuse(question.data.GetParent(), kBookFailed);
    question.data.SetText(question.office.openPage(name));
}

void SignOrderAmount(Question& question)
{
    // Marks the amount without asking whether it is due, so repeating the request gives the same
    // answer. A failure is told in the row, not by Refuse, because this reply has its own fields
    // for it.
    const bool isSigned = Agree(question.office, kAmountAgreed);
    question.AddRow({{"ErrCode", isSigned ? "0000" : kBookFailed.code},
                     {"RStatus", "D000"},
                     {"ErrMsg", isSigned ? "" : kBookFailed.text}});
}

// Answers that the old password stays in use, and changes nothing.
void KeepPassword(Question& question) { question.AddRow({{"Code", ""}, {"MsgID", 0}, {"Msg", "沿用原密码"}}); }

void ListAccounts(Question& question)
{
    const CCustomer& customer = question.office.customer;
    // Hong Kong accounts are left out here, while GrantLogin lists the accounts of every venue in
    // kVenues.
    for (const Venue venue : {Venue::Taiwan, Venue::Futures}) {
        for (const int number : customer.GetNumbers())
            question.AddRow({{"UserID", customer.GetID()},
                             {"AID", GetAccountID(venue, number)},
                             {"Kind", static_cast<int>(venue)},
                             {"Enabled", 1}});
    }
}

void NameNoPage(Question&) {}

// A Query holds a plain function pointer, which can carry no data, so every page gets its own
// NamePage with the index built in. The result is the four queries written out, followed by one
// for each page.
template <std::size_t... pages>
constexpr auto MakeQueries(std::index_sequence<pages...>)
{
    return std::array{Query{"eSignFutureAgreement", {}, SignOrderAmount},
                      Query{"eChangePwdMark", {}, KeepPassword},
                      Query{"eLoginInfo", {}, ListAccounts},
                      Query{"eBruxtwInfCustActivePermission", {}, NameNoPage}, // every customer is active
                      Query{kPages[pages].name, {}, NamePage<pages>}...};
}
constexpr auto kQueries = MakeQueries(std::make_index_sequence<std::size(kPages)>());
} // namespace

void GrantLogin(const Office& office, const CString& keyPassword, CXmlNode data)
{
    constexpr int kWarningDays = 14;
    const CCustomer& customer = office.customer;
    const CXmlNode& entry = customer.GetEntry();
    // Both refusals come before anything is written, so a refused login holds no part of a granted
    // one.
    if (customer.GetNumber() == 0) return RefuseLogin(kNoAccounts, data);
    if (!customer.HasCertificateOnRecord()) return RefuseLogin(kNoCertificate, data);
    // There may be no certificate for this password. The login goes on all the same, with 0 for
    // the end date and the warning date.
    const auto certificate = customer.ProvideCertificate(keyPassword);
    const int endDate = certificate ? certificate->notAfter.GetDate() : 0;
    // Session and keys are drawn at random for each login, so two logins of the same customer
    // differ.
    Put(data,
        {{"Code", 0},
         {"UserID", customer.GetID()},
         {"Session", ToHex(RandomBytes(8))},
         {"AuthKey", ToHex(RandomBytes(16))},
         {"LoginExtra", Format("<Extra><Birthday>%s</Birthday></Extra>", entry.GetAttribute("Birthday", "N"))},
         {"TradeExtra", "<Extra><MultiUID>1</MultiUID></Extra>"}});
    // Each venue gives an Acc and a CA element for each account number, and after these a single
    // TDate for the market.
    for (const Venue venue : kVenues) {
        for (const int number : customer.GetNumbers()) {
            AddAccount(office, venue, number, data);
            // The certificate belongs to the customer, not to the account, so its dates are
            // repeated for each one. The warning begins 14 days before the end: for 20250131 it is
            // 20250117.
            Put(data.AppendChild("CA"),
                {{"Kind", static_cast<int>(venue)},
                 {"ID", GetAccountID(venue, number)},
                 {"Type", 1},
                 {"Required", customer.MustSign()},
                 {"Plugin", "CaBrux"},
                 {"Signer", customer.GetID()},
                 {"Key", keyPassword},
                 {"InitSign", customer.GetID() + " " + ToStamp(office.desk.GetTime())},
                 {"Msg", entry.GetAttribute("CertificateNotice")},
                 {"Tag", 2},
                 {"Number", 1},
                 {"EndDate", endDate},
                 {"WarnDate", certificate ? AddDays(endDate, -kWarningDays) : 0}});
        }
        // The trading day comes from the desk's clock and may differ from the calendar day;
        // LastDate is the trading day before it.
        const int date = GetTradingDate(venue, office.desk.GetTime());
        Put(data.AppendChild("TDate"),
            {{"Market", GetMarketKind(venue)},
             {"Date", date},
             {"LastDate", AddTradingDays(date, -1)},
             {"State", IsBetweenSessions(venue, office.desk.GetTime())}});
    }
    if (const auto notice = entry.FindAttribute("Notice")) Put(data.AppendChild("Msg"), {{"Text", *notice}});
    // What a program needs whose only login this is.
    Put(data.AppendChild("Quote"), {{"UserID", customer.GetID()}, {"Key", ToHex(RandomBytes(16))}})
        .AppendCopy(house::ReadCustomers().SelectSingleNode("Data"));
}

void RefuseLogin(const Refusal& refusal, CXmlNode data)
{
    // Code 1 means refused, where GrantLogin writes 0.
    Put(data, {{"Code", 1}, {"ErrCode", refusal.code}, {"Msg", refusal.text}});
}

void ListTradingDays(Time now, CXmlNode data)
{
    for (const Venue venue : kVenues) {
        const int date = GetTradingDate(venue, now);
        // The moment of the next change. The Next values below come from asking the same functions
        // again for that moment, so they cannot disagree with what a request at that time would be
        // told.
        const Time change = GetNextChange(venue, now);
        Put(data.AppendChild("Row"),
            {{"TT", GetMarketKind(venue)},
             {"TradeTime", "083000-" + ToClock(GetDayEnd(venue, date))},
             {"TDate", date},
             {"LastTDate", AddTradingDays(date, -1)},
             {"State", IsBetweenSessions(venue, now)},
             {"NextChangTime", ToStamp(change)},
             {"NextTDate", GetTradingDate(venue, change)},
             {"NextState", IsBetweenSessions(venue, change)},
             {"Type", 0}});
    }
}

Refusal ChangePassword(const CCustomer& customer, const CString& old, const CString& wanted)
{
    // The old password is checked first; with a wrong one, nothing is said about the new one.
    if (!house::IsPasswordOf(customer.GetEntry(), old)) return kWrongIdentity;
    // Both ends are allowed, so 4 and 20 pass while 3 and 21 do not. The text of kPoorPassword
    // names the same bounds and must change with them.
    if (MbLength(wanted) < 4 || MbLength(wanted) > 20 || wanted == old) return kPoorPassword;
    return house::SetPassword(customer.GetID(), wanted) ? Refusal() : kBookFailed;
}

Refusal RenewCertificate(const CCustomer& customer, const CString& keyPassword)
{
    // Without a trading account there is nothing to sign for, so no certificate is made.
    if (customer.GetNumber() == 0) return kNoAccounts;
    return customer.RenewCertificate(keyPassword) ? Refusal() : kBookFailed;
}

CString WritePage(const CString& name, const CString& message)
{
    // Compared as text, since name is a CString. A name that is not in the table gives an empty
    // page, which the caller can test for.
    const auto page = std::ranges::find(kPages, name, &Page::name);
    if (page == std::end(kPages)) return {};
    // The text for services that are not offered; the two pages that do something replace it
    // below.
    const char* body = "<p>示范证券不办理此项业务。</p>";
    if (name == "eSignCenterTrust") body = "<p>您的文件均已签署完成。</p>";
    if (name == kPasswordPage) {
        // The form has no action, so it is posted to the address of the page itself. Its field
        // names must stay as the receiver of the form expects them.
        body = R"(<form method="post"><p>旧密码 <input type="password" name="old"></p>)"
               R"(<p>新密码 <input type="password" name="new"></p><button>更改</button></form>)";
    }
    return FramePage(page->title, message, body);
}

CString WriteAboutPage()
{
    return FramePage("关於本公司",
                     "本公司在这台电脑上受理委托，以示范行情成交。",
                     "<p>所有帐户、款项与股票均为虚拟，与任何交易所或公司无关。</p>");
}

CString WriteCertificatePage(const CString& message)
{
    // This form too is posted to its own address, and message is where the result of such a post
    // can be shown.
    return FramePage("凭证申请与展延",
                     message,
                     R"(<form method="post"><p>帐号 <input name="id"></p>)"
                     R"(<p>密码 <input type="password" name="password"></p><button>取得新凭证</button></form>)");
}

Queries GetServiceQueries() { return kQueries; }
} // namespace brokerage
