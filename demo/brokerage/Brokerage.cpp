#include "brokerage/Brokerage.h"

#include "GzipKit2/GzipKit2.h"
#include "authority/Authority.h"
#include "brokerage/TradingDesk.h"
#include "core/Cipher.h"
#include "core/CodePage.h"
#include "core/HttpServer.h"
#include "protocol/FormWriter.h"

#include <algorithm>

namespace
{
constexpr Refusal kWrongIdentity{"E000", "帳號或密碼錯誤"};
constexpr Refusal kWrongSignature{"E007", "簽章驗證失敗"};
constexpr const char* kCertificates = "User/Certificates"; // where the house authority puts them

// What only this brokerage and its customers' programs know: made once, then kept with the book.
struct Keys {
    std::vector<CString> texts;
    CString field;
};

Keys LoadKeys(const CString& path)
{
    CString contents;
    if (!ReadFile(path, contents)) {
        contents = ToHex(RandomBytes(18));
        for (std::size_t i = 0; i < DUDCrypto::kKeyTexts; ++i)
            contents += "\n" + ToBase64(RandomBytes(30));
        ReplaceFile(path, contents);
    }
    Keys keys{.texts = Split(contents, "\n"), .field = {}};
    keys.field = keys.texts.front();
    keys.texts.erase(keys.texts.begin());
    return keys;
}

CString GetEndpoint(const CString& target)
{
    const CString name = target.substr(target.rfind('/') + 1);
    return name.substr(0, name.find('.'));
}

CString GetField(const CTradingDesk::Request& question, const char* name)
{
    const auto found = question.form.find(name);
    return found == question.form.end() ? CString() : found->second;
}

struct Signature {
    CString value; // empty: unsigned
    CString text;
    CString serial;
};

// That of the form, and that of each set of orders.
std::vector<Signature> GetSignatures(const CTradingDesk::Request& question)
{
    std::vector<Signature> signatures{
        {GetField(question, "ca1"), GetField(question, "ca2"), GetField(question, "ca3")}};
    for (const CXmlNode& set : question.orderSets.GetChildren("Data")) {
        const auto text = [&](const char* name) { return set.SelectSingleNode(name).GetText(); };
        signatures.push_back({text("CA1"), text("CA2"), text("CA3")});
    }
    return signatures;
}

// What was signed are the bytes of the text as they came.
std::optional<CertificateInfo> GetSigner(const Signature& signature, const CString& codePage)
{
    return FindSigner(kCertificates, signature.serial, ToCodePage(signature.text, codePage), signature.value);
}
} // namespace

struct CBrokerage::Inside {
    Inside(const CString& folder, IPrices& prices, std::vector<BrokerageCustomer> known)
        : customers(std::move(known)), keys(LoadKeys(folder + "/Keys.txt")), crypto(keys.texts, keys.field),
          book(folder + "/Book.txt"), desk(book, prices)
    {
        for (const BrokerageCustomer& customer : customers) {
            if (!book.FindAccount(customer.account)) book.OpenAccount(customer.account, customer.money * 100);
        }
    }

    std::vector<BrokerageCustomer> customers;
    Keys keys;
    DUDCrypto crypto;
    CBook book;
    CTradingDesk desk;
    CHttpServer server{[this](const WebRequest& request) { return Answer(request); }};

    WebReply Answer(const WebRequest& request)
    {
        const CString endpoint = GetEndpoint(request.target);
        if (endpoint == "check") return {};
        const auto text = crypto.Decrypt(request.body, request.headers);
        if (!text) return {.status = 400};

        const CString* const encoding = request.headers.Find("X-ZT-Encoding");
        const CString codePage = encoding ? *encoding : "big5";
        CTradingDesk::Request question{.form = ReadForm(*text, codePage)};
        const auto field = [&](const char* name) { return GetField(question, name); };
        question.accounts = Split(field("u0"), ",");
        // A reader of XML drops bare carriage returns, and a signed text must keep them.
        question.orderSets = ParseXml(Replace(field("p0"), "\r", "&#13;"));
        CXmlNode result = MakeXml("Result");
        const house::Time now = house::Now();
        result.SetAttribute("ServerTime", Format("%08d %06d", now.date, now.Clock()));
        if (endpoint == "eCASignCheck") {
            const bool good = GetSigner({field("p1"), field("p2"), field("p3")}, codePage).has_value();
            CXmlNode data = result.AppendChild("Data");
            data.SetAttribute("OK", good);
            data.SetAttribute("Msg", good ? "" : kWrongSignature.text);
        } else if (const Refusal refusal = CheckSender(question, codePage)) {
            CXmlNode error = result.AppendChild("Error");
            error.SetAttribute("Code", refusal.code);
            error.SetAttribute("Msg", refusal.text);
        } else {
            desk.Answer(endpoint, question, result);
        }
        return Pack(WriteXml(result, "big5"), request);
    }

    Refusal CheckSender(const CTradingDesk::Request& question, const CString& codePage) const
    {
        const BrokerageCustomer* const customer = FindCustomer(question, codePage);
        if (!customer) return kWrongIdentity;
        for (const Signature& signature : GetSignatures(question)) {
            if (signature.value.empty()) continue;
            const auto signer = GetSigner(signature, codePage);
            if (!signer || !signer->BelongsTo(customer->userId)) return kWrongSignature;
        }
        return {};
    }

    // Null unless every account belongs to the customer whose password made the digest.
    const BrokerageCustomer* FindCustomer(const CTradingDesk::Request& question, const CString& codePage) const
    {
        const CString stamp = GetField(question, "s2");
        const BrokerageCustomer* sender = nullptr;
        for (const CString& account : question.accounts) {
            const auto owner = std::ranges::find_if(customers, [&](const BrokerageCustomer& customer) {
                return customer.account == account &&
                       GetField(question, "s1") == ToBase64(Sha1(ToCodePage(customer.password, codePage) + stamp)) &&
                       GetField(question, "s0") == crypto.ProtectField(ToCodePage(customer.userId, codePage), stamp);
            });
            if (owner == customers.end()) return nullptr;
            sender = &*owner;
        }
        return sender;
    }

    // As the request came, so the reply goes: encrypted, and packed for those who can unpack.
    WebReply Pack(CString xml, const WebRequest& request) const
    {
        WebReply reply;
        if (request.headers.Find("X-ZT-EncMethod")) {
            if (auto secret = crypto.Encrypt(xml, CTime::GetCurrentTime(), reply.headers)) xml = std::move(*secret);
        }
        const CString* const packing = request.headers.Find("Accept-Encoding");
        if (packing && packing->find("gzip") != CString::npos) {
            xml = A2Gzip(xml);
            reply.headers.Set("Content-Encoding", "gzip");
        }
        reply.body = std::move(xml);
        return reply;
    }
};

CBrokerage::CBrokerage(CString folder, IPrices& prices, std::vector<BrokerageCustomer> customers)
    : inside_(std::make_unique<Inside>(folder, prices, std::move(customers)))
{
}

CBrokerage::~CBrokerage() = default;

CString CBrokerage::GetAddress() const { return inside_->server.GetAddress(); }

CString CBrokerage::GetConfiguration() const
{
    CXmlNode root = MakeXml("TSInitData");
    root.AppendChild("StockServer").SetText(GetAddress());
    root.AppendChild("HKStockServer").SetText(GetAddress());
    root.AppendChild("FieldKey").SetText(inside_->keys.field);
    CXmlNode texts = root.AppendChild("KeyTexts");
    for (const CString& text : inside_->keys.texts)
        texts.AppendChild("Text").SetText(text);
    return root.ToText();
}
