/*
 * Serves sheet topics over HTTP from a window on the windows' thread. The server calls Reply on
 * its own thread, which checks the key, decodes the request and sends it to the window; AskTopic
 * looks up the topic there. The map of topics thus stays with one thread and needs no lock. An
 * incomplete answer keeps the request waiting until TellSheetQuoteCame or a short timeout has it
 * asked again. InitExcelServer must come before topics are set.
 */
#include "kyExcelAp/ExcelServer.h"

#include "core/Cipher.h"
#include "core/HttpServer.h"
#include "core/Thread.h"
#include "ui/Wnd.h"

#include <unistd.h>

namespace
{
constexpr const char* kKeyName = "SpreadsheetKey";
constexpr int kNotFound = 404;

// Users of one machine get ports of their own, the same at each start.
int GetPort() { return 20'000 + static_cast<int>(::getuid() % 10'000); }

// Ids may hold what means something else in an address.
CString Encode(const CString& symbol)
{
    // Commas and slashes part an address, so an id must not bring its own. "#001" becomes
    // "%23001". Longer letters are encoded byte by byte, and the cast keeps isalnum within its
    // range.
    CString encoded;
    for (const char letter : symbol) {
        const bool isPlain = std::isalnum(static_cast<unsigned char>(letter)) || letter == '.' || letter == '-';
        encoded += isPlain ? CString(1, letter) : "%" + ToHex({&letter, 1});
    }
    return encoded;
}

CString Decode(const CString& encoded)
{
    constexpr int kHex = 16;
    CString symbol;
    for (std::size_t place = 0; place < encoded.size(); ++place) {
        // A percent sign without two characters behind it stays as it is. In "%23001" the "23"
        // becomes "#", and the loop goes on at "001".
        if (encoded[place] != '%' || place + 2 >= encoded.size()) {
            symbol += encoded[place];
            continue;
        }
        symbol += static_cast<char>(std::strtol(encoded.substr(place + 1, 2).c_str(), nullptr, kHex));
        place += 2;
    }
    return symbol;
}

SheetRequest ReadRequest(const CString& symbols, const CString& fields)
{
    SheetRequest request;
    // Split before decoding: a comma that belongs to an id is still encoded here and does not cut
    // it in two.
    for (const CString& symbol : Split(symbols, ","))
        request.symbols.push_back(Decode(symbol));
    for (const CString& field : Split(fields, ","))
        request.fields.push_back(ToInt(field));
    return request;
}

// Takes a request from the server's thread to the windows' thread, and its answer back. No value:
// there is no such topic.
inline constexpr Message<std::optional<SheetAnswer>(const CString& topic, const SheetRequest&)> WM_ASKTOPIC{0x401};

// Its window answers on behalf of the thread that listens. An address is "/key/symbols/fields/topic".
class CExcelServer : public CWnd
{
public:
    explicit CExcelServer(CSettingsKey settings) : settings_(std::move(settings))
    {
        On(WM_ASKTOPIC, &CExcelServer::AskTopic);
        // The window must exist before the server, whose first request may come at once. A stored
        // key shows that links were made earlier, so these are served from the start.
        Create({});
        if (settings_.Find(kKeyName)) Listen();
    }

    // A request may be waiting for this thread, which goes on answering while the server ends on another one.
    ~CExcelServer() override
    {
        // Without topics, waiting requests are told that nothing is found and leave their loop, so
        // the server can end. The window goes last, since they still send to it until then.
        topics.clear();
        if (server_) CWorkerThread([this](const CEvent&) { server_.reset(); }).Stop(kForever);
        DestroyWindow();
    }

    CString GetRoot()
    {
        // Listen also sets the key, so it has to run before the address is put together.
        if (!server_) Listen();
        return server_->GetAddress() + key_ + "/";
    }

    // For user id 1000 GetPort gives 21000. An address without ":21000/" means that the server had
    // to take another port. False while nothing listens.
    bool IsPortTaken() const { return server_ && Find(server_->GetAddress(), Format(":%d/", GetPort())) < 0; }

    std::map<CString, ISheetTopic*> topics;
    const CEvent quoteCame;

private:
    void Listen()
    {
        constexpr int kKeyBytes = 16;
        // The key must be complete before the server starts, because Reply compares it on another
        // thread. A new one has 16 random bytes, written as 32 hex digits.
        key_ = settings_.GetSecret(kKeyName);
        if (key_.empty()) {
            key_ = ToHex(RandomBytes(kKeyBytes));
            settings_.Set(kKeyName, SettingSecret(key_));
        }
        server_ =
            std::make_unique<CHttpServer>([this](const WebRequest& request) { return Reply(request); }, GetPort());
    }

    WebReply Reply(const WebRequest& web) const
    {
        constexpr int kLookAgain = 100; // for quotes that never come
        const std::vector<CString> parts = Split(web.target, "/");
        // The leading slash makes an empty first part, so a full address has five. A wrong key
        // gets the same answer as a wrong form.
        if (parts.size() != 5 || parts[1] != key_) return {.status = kNotFound};
        const SheetRequest request = ReadRequest(parts[2], parts[3]);
        // The first question is asked without a wait. Later ones follow an event or the timeout:
        // CLinkedQuotes stops waiting by the clock, and no event tells of that.
        for (;; quoteCame.Wait(kLookAgain)) {
            const std::optional<SheetAnswer> answer = SendMessage(GetSafeHwnd(), WM_ASKTOPIC(parts[4], request));
            if (!answer) return {.status = kNotFound};
            if (!answer->isComplete) continue;
            WebReply reply{.body = answer->text};
            reply.headers.Set("Content-Type", answer->contentType + "; charset=utf-8");
            reply.headers.Set("Cache-Control", "no-store");
            return reply;
        }
    }

    std::optional<SheetAnswer> AskTopic(const CString& name, const SheetRequest& request)
    {
        const auto topic = topics.find(name);
        if (topic == topics.end()) return std::nullopt;
        return topic->second->Answer(request);
    }

    CSettingsKey settings_;
    CString key_;
    std::unique_ptr<CHttpServer> server_;
};

std::unique_ptr<CExcelServer> excelServer;
} // namespace

void InitExcelServer(CSettingsKey settings) { excelServer = std::make_unique<CExcelServer>(std::move(settings)); }
void FiniExcelServer() { excelServer.reset(); }
bool IsExcelPortTaken() { return excelServer && excelServer->IsPortTaken(); }

void SetSheetTopic(const CString& name, ISheetTopic* topic)
{
    // Without a server this does nothing, so a topic set too early is not remembered. The pointer
    // is not owned: the topic must be taken away before it dies.
    if (!excelServer) return;
    if (topic) excelServer->topics[name] = topic;
    else excelServer->topics.erase(name);
}

CString GetSheetAddress(const CString& topic, const SheetRequest& request)
{
    // An address is given only for a topic that is there, as another would find nothing. The
    // symbols "2330.TW" and fields 2 and 48 end it with "2330.TW/2,48/" and the topic, which
    // ReadRequest takes apart again.
    if (!excelServer || !excelServer->topics.contains(topic)) return {};
    std::vector<CString> symbols;
    for (const CString& symbol : request.symbols)
        symbols.push_back(Encode(symbol));
    std::vector<CString> fields;
    for (const int field : request.fields)
        fields.push_back(std::to_string(field));
    return excelServer->GetRoot() + Join(symbols, ",") + "/" + Join(fields, ",") + "/" + topic;
}

void TellSheetQuoteCame()
{
    if (excelServer) excelServer->quoteCame.SetEvent();
}
