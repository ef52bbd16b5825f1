// Carries requests to the trading server and brings back readable replies.
#pragma once

#include "protocol/Request.h"

#include <mutex>
#include <set>

struct DUDTransportSettings {
    bool encrypts = true;
    bool encryptsForOthers = false; // requests that somebody else sends
    CString method = "M1";
    CString codePage = "big5";
    CString proxy;
    CString proxyBypass;
};

class DUDTransport
{
public:
    explicit DUDTransport(DUDTransportSettings settings) : settings_(std::move(settings)) {}

    void SetProxy(const CString& address, const CString& bypass);

    enum class Encryption { AsSet, Never };

    // False leaves the reason in the request.
    bool Send(DUDRequest& request, Encryption encryption, const DUDCrypto& crypto, CTime serverTime);

    // The bytes and headers for somebody else's sending, and the reply that he got.
    bool Prepare(DUDRequest& request, const DUDCrypto& crypto, CTime serverTime, TSSocketRequest& prepared);
    bool Decode(DUDRequest& request, const DUDCrypto& crypto, CString bytes, const HttpHeaders& headers);

    // Ends all requests that still wait, and every later one.
    void Cancel();

private:
    bool Encrypt(const DUDCrypto& crypto, CTime serverTime, bool encrypts, CString& body, HttpHeaders& headers) const;
    HttpReply Post(const HttpRequest& request);

    std::mutex lock_;
    DUDTransportSettings settings_;
    std::set<CHttpClient*> running_;
    bool cancelled_ = false;
};
