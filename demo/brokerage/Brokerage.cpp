/*
 * Answers the requests of the trading plug-in and of the brokerage's own web pages over HTTP. A
 * request passes through Answer, where the staged losses come first, then the lock, then either a
 * page in plain HTML or the path of decrypting, Serve and Pack. Serve finds out the customer,
 * opens his accounts where they are lacking, and hands him on to login, orders or queries. The
 * server's threads and the watcher's thread share the book, the desk, the password check and the
 * page tickets, so these are touched only under gate_. A served request wakes the watcher, which
 * publishes the reports that it caused.
 */
#include "brokerage/Brokerage.h"

#include "GzipKit2/GzipKit2.h"
#include "brokerage/Reports.h"
#include "brokerage/endpoints/Orders.h"
#include "brokerage/endpoints/Session.h"
#include "core/Cipher.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "protocol/FormWriter.h"

#include <atomic>

using namespace brokerage;
using house::Loss;

namespace
{
constexpr int kWatchPeriod = 100; // milliseconds
constexpr int kBadGateway = 502;
constexpr int kAboutView = 90100;
constexpr int kCertificateView = 90102;

// What only this brokerage and its customers' programs know: made once, then kept with the book.
struct Keys {
    // The field key stands on the first line of the file and the texts follow, so a good file has
    // kKeyTexts + 1 lines.
    std::vector<CString> texts;
    CString field;
};

// A missing file, or one with another count of lines, is replaced by a new set of keys. Programs
// that were set up with the former keys then need the new configuration.
Keys LoadKeys(const CString& path)
{
    CString contents;
    if (!ReadFile(path, contents) || Split(contents, "\n").size() != DUDCrypto::kKeyTexts + 1) {
        contents = ToHex(RandomBytes(18));
        // 30 bytes make exactly 40 characters of Base64, without padding.
        for (std::size_t i = 0; i < DUDCrypto::kKeyTexts; ++i)
            contents += "\n" + ToBase64(RandomBytes(30));
        ReplaceFile(path, contents);
    }
    Keys keys{.texts = Split(contents, "\n"), .field = {}};
    // The first line must be copied before it is erased; what remains are the texts alone.
    keys.field = keys.texts.front();
    keys.texts.erase(keys.texts.begin());
    return keys;
}

// Takes what lies between the last slash and the next dot: "/a/etdate.x" gives "etdate". Without a
// slash, npos + 1 wraps round to 0 and the name begins at the start.
CString GetEndpoint(const CString& target)
{
    const CString name = target.substr(target.rfind('/') + 1);
    return name.substr(0, name.find('.'));
}

WebReply ReplyWithPage(CString html)
{
    WebReply reply{.body = std::move(html)};
    reply.headers.Set("Content-Type", "text/html; charset=utf-8");
    // An empty text stands for a page that does not exist.
    if (reply.body.empty()) reply.status = 404;
    return reply;
}

// The result points into the list itself, so the lists must outlive the call. Where two lists
// share a name, the earlier list wins.
const Query* FindQuery(const CString& name)
{
    for (const Queries queries :
         {GetOrderLists(), GetStockQueries(), GetFuturesQueries(), GetHongKongQueries(), GetServiceQueries()}) {
        if (const auto query = std::ranges::find(queries, name, &Query::name); query != queries.end()) return &*query;
    }
    return nullptr;
}

// All accounts are looked up before the first is answered, so a refusal never follows rows that
// were already written. One bad account refuses the whole query.
void AnswerQuery(Office& office, const Query& query, const Form& form, CXmlNode result)
{
    std::vector<const Account*> accounts;
    // Queries without a venue are about the customer and not about an account that he names; his
    // first Taiwan account stands in. Without any number this becomes an id ending in 0000000,
    // which he does not own, and he is refused.
    const CString own = office.customer.GetAccountID(Venue::Taiwan);
    for (const CString& id : Split(query.venue ? GetField(form, "u0") : own, ",")) {
        const Account* const account = office.customer.Owns(id) ? office.book.FindAccount(id) : nullptr;
        // For a query without a venue, value_or compares the account's venue with itself, so any
        // venue passes.
        if (!account || account->venue != query.venue.value_or(account->venue)) return Refuse(result, kUnknownAccount);
        accounts.push_back(account);
    }
    if (accounts.empty()) return Refuse(result, kUnknownAccount);
    const Row values = GetValues(form);
    const CXmlNode data = result.AppendChild("Data");
    for (const Account* account : accounts) {
        Question question{office, *account, values, data};
        query.answer(question);
    }
}
} // namespace

// The order of the members matters. crypto_ is built from keys, and desk_ from book_ and prices_.
// The watcher and the server come last because their threads use everything above them as soon as
// they start, and being last they are also destroyed first.
class CBrokerage::Inside
{
public:
    Inside(const CString& folder, house::IPrices& prices)
        : keys(LoadKeys(folder + "/Keys.txt")), prices_(prices), book_(folder + "/Journal.txt")
    {
    }

    std::vector<house::IAccountReports::Row> ListWatchedReports(Venue venue, int customerNumber);
    void BreakReports(int milliseconds);

    const Keys keys;
    CReportLines reports;
    // Set from any thread and read before gate_ is taken, hence atomic.
    std::atomic<Loss> loss = Loss::None;
    std::atomic<int> lateness = 0; // milliseconds

private:
    WebReply Answer(const WebRequest& request);
    void Serve(const CString& endpoint, const Form& form, const CString& codePage, CXmlNode result);
    CCustomer Identify(const Form& form, const CString& codePage);
    CString OpenPage(const CCustomer& customer, const CString& name);
    WebReply ShowPage(const WebRequest& request);
    WebReply ShowCertificatePage(const WebRequest& request);
    // Depends on nothing but the field key and the id, so a customer gets the same password each
    // time until the keys are made anew.
    CString GetKeyPassword(const CCustomer& customer) const { return ToHex(Sha256(keys.field + customer.GetID())); }
    WebReply Pack(CString xml, const WebRequest& request) const;
    void Watch(const CEvent& stop);
    void TellReports();

    const DUDCrypto crypto_{keys.texts, keys.field};
    house::IPrices& prices_;

    std::mutex gate_; // guards what follows
    CBook book_;
    CTradingDesk desk_{book_, prices_};
    CPasswordCheck passwords_;
    std::map<CString, CString> visitors_; // of its pages: the customers' ids by the tickets in their addresses

    CWorkerThread watcher_{[this](const CEvent& stop) { Watch(stop); }};

public:
    CHttpServer server{[this](const WebRequest& request) { return Answer(request); }};
};

WebReply CBrokerage::Inside::Answer(const WebRequest& request)
{
    const CString endpoint = GetEndpoint(request.target);
    if (loss == Loss::Everything) return {.status = kBadGateway};
    // Only an order endpoint uses up a staged loss. The exchange makes it happen once, while
    // queries in between leave it waiting for the next order; Loss::Everything stays until Lose
    // sets something else.
    const Loss lost = IsOrderEndpoint(endpoint) ? loss.exchange(Loss::None) : Loss::None;
    // Returns before anything is read or booked, whereas Loss::Reply lets the order run through
    // and drops only the finished answer below.
    if (lost == Loss::Request) return {.status = kBadGateway};
    // Answered before the lock, so it does not wait for a request that is being served.
    if (endpoint == "check") return {};

    // ShowPage, ShowCertificatePage and Serve rely on this lock and do not take it themselves.
    std::unique_lock guard(gate_);
    if (endpoint == kAboutPage) return ReplyWithPage(WriteAboutPage());
    if (endpoint == kCertificatePage) return ShowCertificatePage(request);
    if (request.target.starts_with("/pages/")) return ShowPage(request);
    const auto text = crypto_.Decrypt(request.body, request.headers);
    if (!text) return {.status = 400};
    const CString* const encoding = request.headers.Find("X-ZT-Encoding");
    const CString codePage = encoding ? *encoding : "big5";

    // Comes before the time stamp and the answer, so that both rest on the desk's present state.
    desk_.CatchUp();
    CXmlNode result = MakeXml("Result");
    result.SetAttribute("ServerTime", ToStamp(desk_.GetTime()));
    Serve(endpoint, ReadForm(*text, codePage), codePage, result);
    guard.unlock(); // to write a long list takes time, and reports must not wait for it
    // Set after the lock is released, as the watcher needs gate_ to publish.
    reports.due.SetEvent();
    WebReply reply = lost == Loss::Reply ? WebReply{.status = kBadGateway} : Pack(WriteXml(result, "big5"), request);
    reply.delay = lateness;
    return reply;
}

void CBrokerage::Inside::Serve(const CString& endpoint, const Form& form, const CString& codePage, CXmlNode result)
{
    const Row values = GetValues(form);
    // These first three endpoints are answered without an identity; all below them need one.
    if (endpoint == "etdate") return ListTradingDays(desk_.GetTime(), result.AppendChild("Data"));
    if (endpoint == "eLogout") return result.AppendChild("Data").SetAttribute("Code", 0);
    if (endpoint == "eCASignCheck") {
        const bool isGood = Signature{At(values, 1), At(values, 2), At(values, 3)}.FindSigner(codePage).has_value();
        Put(result.AppendChild("Data"), {{"OK", isGood}, {"Msg", isGood ? "" : kWrongSignature.text}});
        return;
    }

    const CCustomer customer = Identify(form, codePage);
    // The function for pages refers to the local customer, so it must not be kept beyond this
    // call.
    Office office{book_, desk_, prices_, customer, [&](const CString& page) { return OpenPage(customer, page); }};
    // The identity is tested first, so accounts are opened only for a customer who is known. An
    // empty Refusal means that he may go on.
    const Refusal refusal = !customer                                       ? kWrongIdentity
                            : !customer.OpenAccounts(book_, desk_, prices_) ? kBookFailed
                                                                            : Refusal();
    if (endpoint == "eLogin") {
        if (refusal) RefuseLogin(refusal, result.AppendChild("Data"));
        else GrantLogin(office, GetKeyPassword(customer), result.AppendChild("Data"));
    } else if (endpoint == "eChangePwd") {
        // Values 3 and 4 are the old and the new password, in the order in which ShowPage passes
        // them too.
        const Refusal why = refusal ? refusal : ChangePassword(customer, At(values, 3), At(values, 4));
        if (why) RefuseLogin(why, result.AppendChild("Data"));
        else result.AppendChild("Data").SetAttribute("Code", 0);
    } else if (refusal) {
        // Login and password change report a refusal through RefuseLogin in their Data; the other
        // endpoints get it on the result itself.
        Refuse(result, refusal);
    } else if (IsOrderEndpoint(endpoint)) {
        AnswerOrders(office, endpoint, form, codePage, result);
    } else if (const Query* const query = FindQuery(endpoint)) {
        AnswerQuery(office, *query, form, result);
    } else {
        Refuse(result, kNotOffered);
    }
}

// Every request brings id and password in protected fields, so none depends on an earlier one.
CCustomer CBrokerage::Inside::Identify(const Form& form, const CString& codePage)
{
    const CString stamp = GetField(form, "s2");
    const CString password = crypto_.ReadField(GetField(form, "u4"), {});
    const CCustomer customer = CCustomer::Find(FromCodePage(crypto_.ReadField(GetField(form, "s0"), stamp), codePage));
    // The digest binds the password to this request's stamp and is taken over the bytes as sent,
    // before they are converted from the code page. It also comes before the password check, which
    // can be slow.
    const bool isKnown = GetField(form, "s1") == ToBase64(Sha1(password + stamp)) &&
                         passwords_.Accepts(customer, FromCodePage(password, codePage));
    return isKnown ? customer : CCustomer();
}

// Runs under gate_, through the Office that Serve builds. The address carries the 32 digits of the
// ticket, and ShowPage takes it apart again.
CString CBrokerage::Inside::OpenPage(const CCustomer& customer, const CString& name)
{
    const CString ticket = ToHex(RandomBytes(16));
    visitors_[ticket] = customer.GetID();
    return Format("%spages/%s/%s.html", server.GetAddress(), ticket, name);
}

WebReply CBrokerage::Inside::ShowPage(const WebRequest& request)
{
    // The target begins with a slash, so part 0 is empty, part 1 is "pages" and part 2 the ticket.
    const auto visitor = visitors_.find(At(Split(request.target, "/"), 2));
    if (visitor == visitors_.end()) return {.status = 403};
    const CString name = GetEndpoint(request.target);
    CString message;
    // Without a body the page is only shown. With one, the ticket tells whose password is to
    // change, so the form needs no id.
    if (name == kPasswordPage && !request.body.empty()) {
        const Form form = ReadForm(request.body, "utf-8");
        const Refusal refusal =
            ChangePassword(CCustomer::Find(visitor->second), GetField(form, "old"), GetField(form, "new"));
        message = refusal ? refusal.text : "密码已更改，请以新密码重新登入。";
    }
    return ReplyWithPage(WritePage(name, message));
}

// It needs no ticket: who has no certificate may not be able to log in.
WebReply CBrokerage::Inside::ShowCertificatePage(const WebRequest& request)
{
    if (request.body.empty()) return ReplyWithPage(WriteCertificatePage());
    const Form form = ReadForm(request.body, "utf-8");
    const CCustomer customer = CCustomer::Find(GetField(form, "id"));
    // The key password is derived as for GrantLogin; if the two differed, the login would hand out
    // one that does not fit the new certificate.
    const Refusal refusal = passwords_.Accepts(customer, GetField(form, "password"))
                                ? RenewCertificate(customer, GetKeyPassword(customer))
                                : kWrongIdentity;
    return ReplyWithPage(WriteCertificatePage(refusal ? refusal.text : "新凭证已安装，效期一年。请重新登入。"));
}

// As the request came, so the reply goes: encrypted, and packed for those who can unpack.
WebReply CBrokerage::Inside::Pack(CString xml, const WebRequest& request) const
{
    WebReply reply;
    // Encryption comes before packing, so the receiver has to unpack first and decrypt then.
    const bool isSecret = request.headers.Find("X-ZT-EncMethod");
    if (isSecret) {
        if (auto secret = crypto_.Encrypt(xml, CTime::GetCurrentTime(), reply.headers)) xml = std::move(*secret);
    }
    const CString* const packing = request.headers.Find("Accept-Encoding");
    if (packing && packing->find("gzip") != CString::npos) {
        xml = A2Gzip(xml, isSecret ? Packing::Plain : Packing::Small);
        reply.headers.Set("Content-Encoding", "gzip");
    }
    reply.body = std::move(xml);
    return reply;
}

void CBrokerage::Inside::Watch(const CEvent& stop)
{
    // Index 0 is stop, which must therefore stay first in the list. Both a due report and the end
    // of the waiting time lead to another round.
    while (WaitForAny({stop, reports.due}, kWatchPeriod) != 0)
        TellReports();
}

// Takes gate_ itself, and a std::mutex cannot be locked twice by one thread, so no caller may hold
// it already.
void CBrokerage::Inside::TellReports()
{
    const std::scoped_lock guard(gate_);
    desk_.CatchUp();
    reports.Publish(book_, passwords_);
}

// What has happened by now still goes out, however late the watcher is.
void CBrokerage::Inside::BreakReports(int milliseconds)
{
    TellReports();
    reports.Break(milliseconds);
}

std::vector<house::IAccountReports::Row> CBrokerage::Inside::ListWatchedReports(Venue venue, int customerNumber)
{
    // An unwatched number gives an empty list, as does an account that is not open yet. The rows
    // come in the reverse of the account's own order.
    if (!reports.IsWatched(customerNumber)) return {};
    const std::scoped_lock guard(gate_);
    std::vector<house::IAccountReports::Row> rows;
    if (const Account* const account = book_.FindAccount(GetAccountID(venue, customerNumber)))
        for (const Report& report : account->reports | std::views::reverse)
            rows.push_back(WriteReportRow(report));
    return rows;
}

CBrokerage::CBrokerage(const CString& folder, house::IPrices& prices)
    : inside_(std::make_unique<Inside>(folder, prices))
{
}
// Stands here because unique_ptr can delete Inside only where that class is complete.
CBrokerage::~CBrokerage() = default;

CString CBrokerage::GetAddress() const { return inside_->server.GetAddress(); }

// The keys written here are the ones that crypto_ works with, so a program set up with this text
// and the server understand each other.
CString CBrokerage::GetConfiguration() const
{
    CXmlNode root = MakeXml("TSInitData");
    root.AppendChild("StockServer").SetText(GetAddress());
    root.AppendChild("HKStockServer").SetText(GetAddress());
    for (const char* level : {"StockPwdLevel", "FuturePwdLevel", "HKPwdLevel"})
        root.AppendChild(level).SetText("1");
    root.AppendChild("FieldKey").SetText(inside_->keys.field);
    CXmlNode texts = root.AppendChild("KeyTexts");
    for (const CString& text : inside_->keys.texts)
        texts.AppendChild("Text").SetText(text);
    // GetAddress ends with a slash, so the page's name follows directly; GetEndpoint later cuts
    // the address back to that name.
    for (const auto& [view, page] : {std::pair(kAboutView, kAboutPage), std::pair(kCertificateView, kCertificatePage)})
        Put(root.AppendChild("View"), {{"ID", view}, {"V2", GetAddress() + page + ".html"}});
    root.AppendChild("WebLoginPath").SetText(GetAddress() + kAboutPage + ".html?");
    return root.ToText();
}

IMessageSource& CBrokerage::GetReports() { return inside_->reports; }
void CBrokerage::Watch(int customerNumber, bool isWanted) { inside_->reports.Watch(customerNumber, isWanted); }
std::vector<house::IAccountReports::Row> CBrokerage::ListWatchedReports(Venue venue, int customerNumber)
{
    return inside_->ListWatchedReports(venue, customerNumber);
}
void CBrokerage::Lose(Loss loss) { inside_->loss = loss; }
void CBrokerage::AnswerLate(int milliseconds) { inside_->lateness = milliseconds; }
void CBrokerage::BreakReports(int milliseconds) { inside_->BreakReports(milliseconds); }
