/*
 * Carries one request at a time to a web server with libcurl and collects the answer. Send reads
 * the address, lets Prepare set up the easy handle and has Run drive it; meanwhile curl calls back
 * on the same thread, and the callbacks fill the reply through a Receipt on Send's stack. Each
 * client keeps its own handles, while host names and TLS sessions lie in one store that all
 * clients share under locks. Cancel touches just the flag and curl's wakeup, so it can come from
 * another thread.
 */
#include "core/Http.h"

#include "core/Certificate.h"
#include "core/SocketOrder.h"

#include <curl/curl.h>
#include <openssl/x509_vfy.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <mutex>
#include <netinet/in.h>
#include <netinet/tcp.h>

namespace
{
struct FreeList {
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};
using HeaderList = std::unique_ptr<curl_slist, FreeList>;

struct FreeUrl {
    void operator()(CURLU* url) const { curl_url_cleanup(url); }
};
using Url = std::unique_ptr<CURLU, FreeUrl>;

CString GetPart(const Url& url, CURLUPart part)
{
    char* found = nullptr;
    curl_url_get(url.get(), part, &found, 0);
    const CString text = found ? found : "";
    curl_free(found);
    return text;
}

// Null without a scheme: left to itself the library would guess one, and send in clear to whatever looks like a host.
Url ReadAddress(const CString& address)
{
    Url url(curl_url());
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return nullptr;
    if (GetPart(url, CURLUPART_SCHEME) == "http" && GetPart(url, CURLUPART_PORT) == "443")
        curl_url_set(url.get(), CURLUPART_SCHEME, "https", 0);
    return url;
}

bool IsThisMachine(const CString& host)
{
    // The digits test keeps out a name like "127.example.com", which begins alike but can lead to
    // another machine.
    const bool isNumber = host.find_first_not_of("0123456789.") == CString::npos;
    return (isNumber && host.starts_with("127.")) || host == "[::1]" || CompareNoCase(host, "localhost") == 0;
}

HeaderList MakeList(const HttpHeaders& headers)
{
    curl_slist* list = curl_slist_append(nullptr, "Expect:"); // a body goes out without asking first
    // To curl "Name:" without a value means leaving that header out; "Name;" sends it empty.
    for (const auto& [name, value] : headers)
        list = curl_slist_append(list, value.empty() ? (name + ";").c_str() : (name + ": " + value).c_str());
    return HeaderList(list);
}

// What comes back, and to whom.
struct Receipt {
    HttpReply& reply;
    IHttpReceiver* receiver;
};

// curl gives the size of one item as 1, so the last number counts bytes. A refusal by the receiver
// becomes a write error, which ToError reports as cancelled.
std::size_t TakeBody(char* data, std::size_t, std::size_t size, void* target)
{
    KeepSocketOrder();
    const auto& [reply, receiver] = *static_cast<Receipt*>(target);
    if (!receiver) reply.body.append(data, size);
    else if (!receiver->OnBody(reply, {data, size})) return CURL_WRITEFUNC_ERROR;
    return size;
}

std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* target)
{
    HttpReply& reply = static_cast<Receipt*>(target)->reply;
    HttpHeaders& headers = reply.headers;
    const std::string_view line(data, size);
    if (line.starts_with("HTTP/")) {
        headers = {}; // an interim reply came before
        // For "HTTP/1.1 200 OK" the number is read from position 8. Without a space the minimum
        // gives the line's end, where substr would throw on npos.
        reply.status = ToInt(line.substr(std::min(line.find(' '), line.size())));
    }
    const auto colon = line.find(':');
    if (colon != std::string_view::npos && colon > 0) headers.Set(line.substr(0, colon), Trim(line.substr(colon + 1)));
    return size;
}

// The way there stands, and the first byte is next.
int NoteDeparture(void* target, char*, char*, int, int)
{
    static_cast<Receipt*>(target)->reply.mayHaveArrived = true;
    return CURL_PREREQFUNC_OK;
}

// Else the system goes on delivering what it holds for minutes, also after the connection was closed. A slow server is
// not concerned: its system confirms at once.
int LimitDelivery(void* milliseconds, curl_socket_t socket, curlsocktype)
{
    const unsigned limit = static_cast<unsigned>(*static_cast<const int*>(milliseconds));
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &limit, sizeof limit);
    return CURL_SOCKOPT_OK;
}

HttpError ToError(CURL* easy, CURLcode code)
{
    long certificateError = 0;
    curl_off_t connected = 0; // when
    curl_easy_getinfo(easy, CURLINFO_SSL_VERIFYRESULT, &certificateError);
    curl_easy_getinfo(easy, CURLINFO_CONNECT_TIME_T, &connected);
    switch (code) {
    case CURLE_OK: return HttpError::None;
    case CURLE_OPERATION_TIMEDOUT: return HttpError::TimedOut;
    case CURLE_URL_MALFORMAT: return HttpError::BadAddress;
    case CURLE_UNSUPPORTED_PROTOCOL: return connected > 0 ? HttpError::BadReply : HttpError::BadAddress;
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY: return HttpError::NameNotFound;
    case CURLE_COULDNT_CONNECT: return HttpError::CannotConnect;
    case CURLE_PEER_FAILED_VERIFICATION:
        return certificateError == X509_V_ERR_CERT_HAS_EXPIRED || certificateError == X509_V_ERR_CERT_NOT_YET_VALID
                   ? HttpError::ExpiredCertificate
                   : HttpError::WrongCertificate;
    case CURLE_WEIRD_SERVER_REPLY: return HttpError::BadReply;
    case CURLE_WRITE_ERROR: return HttpError::Cancelled;
    default: return HttpError::ConnectionLost;
    }
}

// Names and sessions that one connection learned serve the next, so that an order needs no full handshake.
class SharedKnowledge
{
public:
    // The comma sets curl up before the share is made. The lock functions are needed because
    // clients on several threads use the share at once.
    SharedKnowledge() : share_((curl_global_init(CURL_GLOBAL_DEFAULT), curl_share_init()))
    {
        curl_share_setopt(share_, CURLSHOPT_LOCKFUNC, &SharedKnowledge::Lock);
        curl_share_setopt(share_, CURLSHOPT_UNLOCKFUNC, &SharedKnowledge::Unlock);
        curl_share_setopt(share_, CURLSHOPT_USERDATA, this);
        curl_share_setopt(share_, CURLSHOPT_SHARE, CURL_LOCK_DATA_DNS);
        curl_share_setopt(share_, CURLSHOPT_SHARE, CURL_LOCK_DATA_SSL_SESSION);
    }
    CURLSH* Get() const { return share_; }

private:
    static void Lock(CURL*, curl_lock_data data, curl_lock_access, void* self)
    {
        static_cast<SharedKnowledge*>(self)->locks_[data].lock();
    }
    static void Unlock(CURL*, curl_lock_data data, void* self)
    {
        static_cast<SharedKnowledge*>(self)->locks_[data].unlock();
    }

    std::mutex locks_[CURL_LOCK_DATA_LAST];
    CURLSH* share_;
};

// Never destroyed: requests may still run while the process ends.
SharedKnowledge& Shared()
{
    static auto* const knowledge = new SharedKnowledge;
    return *knowledge;
}

// Of the machine's own files, whatever the user's folder holds.
CString ReadWhole(const char* path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
} // namespace

void HttpHeaders::Set(std::string_view name, std::string_view value)
{
    const auto known =
        std::ranges::find_if(headers_, [&](const auto& header) { return CompareNoCase(header.first, name) == 0; });
    if (known == headers_.end()) headers_.emplace_back(name, value);
    else known->second = value;
}

const CString* HttpHeaders::Find(std::string_view name) const
{
    const auto known =
        std::ranges::find_if(headers_, [&](const auto& header) { return CompareNoCase(header.first, name) == 0; });
    // Points into the list: a later Set that adds a name can move it.
    return known == headers_.end() ? nullptr : &known->second;
}

struct CHttpClient::Inside {
    // Has to stay first: Shared() sets curl up before the two handles below are made.
    CURLSH* share = Shared().Get();
    CURL* easy = curl_easy_init();
    CURLM* multi = curl_multi_init();
    std::atomic<bool> cancelled = false;

    ~Inside()
    {
        curl_easy_cleanup(easy);
        curl_multi_cleanup(multi);
    }

    void Prepare(const HttpRequest& request, const Url& url, const curl_slist* headers, Receipt& receipt)
    {
        // Options pass through a variadic call, so the type must be exactly what curl reads: 1L,
        // not 1. Texts are copied, and a temporary will do; the header list, the body and the
        // callbacks' data are not, and have to last until Send takes the handle out.
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
        curl_easy_reset(easy);
        set(CURLOPT_SHARE, share);
        set(CURLOPT_URL, GetPart(url, CURLUPART_URL).c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
        set(CURLOPT_FRESH_CONNECT, 1L); // a reused connection that breaks would make the request go out again
        set(CURLOPT_FORBID_REUSE, 1L);
        set(CURLOPT_NOSIGNAL, 1L);
        // With 0 and 120000 the way there gets 120000 milliseconds; if both are 0, curl's own
        // limit holds.
        const int patience = request.connectTimeout > 0 ? request.connectTimeout : request.timeout;
        set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(patience));
        set(CURLOPT_SOCKOPTFUNCTION, &LimitDelivery);
        set(CURLOPT_SOCKOPTDATA, &request.confirmTimeout);
        set(CURLOPT_PREREQFUNCTION, &NoteDeparture);
        set(CURLOPT_PREREQDATA, &receipt);
        set(CURLOPT_HTTPHEADER, headers);
        set(CURLOPT_WRITEFUNCTION, &TakeBody);
        set(CURLOPT_WRITEDATA, &receipt);
        set(CURLOPT_HEADERFUNCTION, &TakeHeader);
        set(CURLOPT_HEADERDATA, &receipt);
        const char* const authorities = std::getenv("SSL_CERT_FILE");
        // Only the literal address takes the server's own certificate, with the authorities of the
        // environment added behind it. The blob is copied, since the text ends with this block.
        if (GetPart(url, CURLUPART_HOST) == "127.0.0.1" && GetPart(url, CURLUPART_SCHEME) == "https") {
            CString trusted = GetLoopbackCertificate().certificate;
            if (authorities) trusted += "\n" + ReadWhole(authorities);
            curl_blob authority{trusted.data(), trusted.size(), CURL_BLOB_COPY};
            set(CURLOPT_CAINFO_BLOB, &authority);
        } else if (authorities) {
            set(CURLOPT_CAINFO, authorities);
        }
        if (IsThisMachine(GetPart(url, CURLUPART_HOST))) {
            set(CURLOPT_PROXY, ""); // not the system's either
        } else if (!request.proxy.empty()) {
            set(CURLOPT_PROXY, request.proxy.c_str());
            if (!request.proxyBypass.empty()) set(CURLOPT_NOPROXY, Replace(request.proxyBypass, ";", ",").c_str());
        }
        // The size goes along because the body may hold zero bytes, at which curl would otherwise
        // stop. An empty body still makes a POST.
        if (request.post) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.data());
        }
    }

    // Through the multi interface, because only its waiting can be woken.
    HttpError Run(int timeout)
    {
        using Clock = std::chrono::steady_clock;
        // Slices of at most a second, so that silence is noticed. A limit of 2500 on a quiet line
        // is checked at about 1000, 2000 and 3000, and ends the request near 3000 at the latest.
        const int wait = timeout > 0 ? std::min(timeout, 1000) : 1000;
        auto lastEvent = Clock::now();
        while (!cancelled) {
            int running = 0, events = 0;
            if (curl_multi_perform(multi, &running) != CURLM_OK) return HttpError::ConnectionLost;
            if (running == 0) break;
            if (curl_multi_poll(multi, nullptr, 0, wait, &events) != CURLM_OK) return HttpError::ConnectionLost;
            if (events > 0) lastEvent = Clock::now(); // a slow reply may take as long as it keeps coming
            else if (timeout > 0 && Clock::now() - lastEvent >= std::chrono::milliseconds(timeout))
                return HttpError::TimedOut;
        }
        if (cancelled) return HttpError::Cancelled;
        int left = 0;
        // Has to be read before Send removes the handle, which drops the message.
        const CURLMsg* message = curl_multi_info_read(multi, &left);
        if (!message || message->msg != CURLMSG_DONE) return HttpError::ConnectionLost;
        return ToError(easy, message->data.result);
    }
};

CHttpClient::CHttpClient() : inside_(std::make_unique<Inside>()) {}
CHttpClient::~CHttpClient() = default;

HttpReply CHttpClient::Send(const HttpRequest& request, IHttpReceiver* receiver)
{
    const Url url = ReadAddress(request.address);
    if (!url) return {.error = HttpError::BadAddress};

    HttpReply reply;
    Receipt receipt{reply, receiver};
    const HeaderList headers = MakeList(request.headers);
    inside_->Prepare(request, url, headers.get(), receipt);
    curl_multi_add_handle(inside_->multi, inside_->easy);
    KeepSocketOrder();
    reply.error = inside_->Run(request.timeout);
    KeepSocketOrder();
    // Also ends a transfer that Run gave up, so that curl lets go of the receipt and the headers
    // before they vanish, and the next Send can add the handle again.
    curl_multi_remove_handle(inside_->multi, inside_->easy);

    long status = 0;
    curl_easy_getinfo(inside_->easy, CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    return reply;
}

void CHttpClient::Cancel()
{
    // The flag comes first: woken before it was set, Run would find nothing and sleep on. A wakeup
    // between two polls is kept for the next one.
    inside_->cancelled = true;
    curl_multi_wakeup(inside_->multi);
}
