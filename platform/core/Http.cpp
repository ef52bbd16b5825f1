#include "core/Http.h"

#include <curl/curl.h>
#include <openssl/x509_vfy.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <mutex>

namespace
{
struct FreeList {
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};
using HeaderList = std::unique_ptr<curl_slist, FreeList>;

HeaderList MakeList(const HttpHeaders& headers)
{
    curl_slist* list = curl_slist_append(nullptr, "Expect:"); // a body goes out without asking first
    for (const auto& [name, value] : headers)
        list = curl_slist_append(list, value.empty() ? (name + ";").c_str() : (name + ": " + value).c_str());
    return HeaderList(list);
}

std::size_t TakeBody(char* data, std::size_t, std::size_t size, void* reply)
{
    static_cast<HttpReply*>(reply)->body.append(data, size);
    return size;
}

std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* target)
{
    auto& headers = static_cast<HttpReply*>(target)->headers;
    const std::string_view line(data, size);
    if (line.starts_with("HTTP/")) headers = {}; // an interim reply came before
    const auto colon = line.find(':');
    if (colon != std::string_view::npos && colon > 0) headers.Set(line.substr(0, colon), Trim(line.substr(colon + 1)));
    return size;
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
    default: return HttpError::ConnectionLost;
    }
}

// Names and sessions that one connection learned serve the next, so that an order needs no full handshake.
class SharedKnowledge
{
public:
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
    return known == headers_.end() ? nullptr : &known->second;
}

struct CHttpClient::Inside {
    CURLSH* share = Shared().Get();
    CURL* easy = curl_easy_init();
    CURLM* multi = curl_multi_init();
    std::atomic<bool> cancelled = false;

    ~Inside()
    {
        curl_easy_cleanup(easy);
        curl_multi_cleanup(multi);
    }

    void Prepare(const HttpRequest& request, const curl_slist* headers, HttpReply& reply)
    {
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
        curl_easy_reset(easy);
        set(CURLOPT_SHARE, share);
        set(CURLOPT_URL, request.address.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
        set(CURLOPT_FRESH_CONNECT, 1L); // a reused connection that breaks would make the request go out again
        set(CURLOPT_FORBID_REUSE, 1L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout));
        set(CURLOPT_HTTPHEADER, headers);
        set(CURLOPT_WRITEFUNCTION, &TakeBody);
        set(CURLOPT_WRITEDATA, &reply);
        set(CURLOPT_HEADERFUNCTION, &TakeHeader);
        set(CURLOPT_HEADERDATA, &reply);
        if (const char* authorities = std::getenv("SSL_CERT_FILE")) set(CURLOPT_CAINFO, authorities);
        if (!request.proxy.empty()) set(CURLOPT_PROXY, request.proxy.c_str());
        if (!request.proxyBypass.empty()) {
            CString hosts = request.proxyBypass;
            std::ranges::replace(hosts, ';', ',');
            set(CURLOPT_NOPROXY, hosts.c_str());
        }
        if (request.post) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.data());
        }
    }

    // Through the multi interface, because only its waiting can be woken.
    HttpError Run()
    {
        int running = 1;
        while (running > 0 && !cancelled) {
            if (curl_multi_perform(multi, &running) != CURLM_OK) return HttpError::ConnectionLost;
            if (running > 0 && curl_multi_poll(multi, nullptr, 0, 1000, nullptr) != CURLM_OK)
                return HttpError::ConnectionLost;
        }
        if (cancelled) return HttpError::Cancelled;
        int left = 0;
        const CURLMsg* message = curl_multi_info_read(multi, &left);
        if (!message || message->msg != CURLMSG_DONE) return HttpError::ConnectionLost;
        return ToError(easy, message->data.result);
    }
};

CHttpClient::CHttpClient() : inside_(std::make_unique<Inside>()) {}
CHttpClient::~CHttpClient() = default;

HttpReply CHttpClient::Send(const HttpRequest& request)
{
    HttpReply reply;
    const HeaderList headers = MakeList(request.headers);
    inside_->Prepare(request, headers.get(), reply);
    curl_multi_add_handle(inside_->multi, inside_->easy);
    reply.error = inside_->Run();
    curl_multi_remove_handle(inside_->multi, inside_->easy);

    long status = 0;
    curl_easy_getinfo(inside_->easy, CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    return reply;
}

void CHttpClient::Cancel()
{
    inside_->cancelled = true;
    curl_multi_wakeup(inside_->multi);
}
