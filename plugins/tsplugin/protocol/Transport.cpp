#include "protocol/Transport.h"

#include "GzipKit2/GzipKit2.h"
#include "protocol/Log.h"
#include "protocol/Texts.h"

#include <algorithm>
#include <chrono>

namespace
{
bool Fail(DUDRequest& request, CString error)
{
    request.error = std::move(error);
    return false;
}

// A name that was cut leaves one broken character. Many mean that the text is in another set than it declares.
bool IsMostlyBroken(std::string_view text)
{
    int foreign = 0, broken = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if ((text[i] & 0xC0) != 0xC0) continue; // not the first byte of a foreign character
        ++foreign;
        broken += text.substr(i, 3) == "\xEF\xBF\xBD";
    }
    return broken > 1 && broken * 4 > foreign;
}
} // namespace

void DUDTransport::SetProxy(const CString& address, const CString& bypass)
{
    const std::lock_guard guard(lock_);
    settings_.proxy = address;
    settings_.proxyBypass = bypass;
}

bool DUDTransport::Encrypt(const DUDCrypto& crypto, CTime serverTime, bool encrypts, CString& body,
                           HttpHeaders& headers) const
{
    if (!encrypts || settings_.method != "M1") return true;
    const auto secret = crypto.Encrypt(body + "&Enc=" + settings_.method, serverTime, headers);
    if (secret) body = *secret;
    return secret.has_value();
}

bool DUDTransport::Send(DUDRequest& request, Encryption encryption, const DUDCrypto& crypto, CTime serverTime)
{
    HttpRequest post{.address = request.address,
                     .body = request.body,
                     .post = true,
                     .timeout = request.timeout * 1000,
                     .connectTimeout = request.connectTimeout * 1000};
    post.headers.Set("Accept-Encoding", "gzip");
    const bool encrypts = settings_.encrypts && encryption == Encryption::AsSet;
    if (!Encrypt(crypto, serverTime, encrypts, post.body, post.headers)) return Fail(request, texts::kEncryption);
    post.headers.Set("Content-Type", "application/x-www-form-urlencoded");
    post.headers.Set("X-ZT-Encoding", settings_.codePage);

    const auto start = std::chrono::steady_clock::now();
    HttpReply reply = Post(post);
    const auto duration = std::chrono::steady_clock::now() - start;
    request.duration = static_cast<int>(std::chrono::duration_cast<std::chrono::milliseconds>(duration).count());
    TransportLog.Info("TimeCost: %d ms, URL: %s?%s", request.duration, request.address, request.logText);

    request.mayHaveArrived = reply.mayHaveArrived;
    if (reply.error == HttpError::BadAddress) {
        TransportLog.Error("CrackUrl not http protocol");
        return Fail(request, Format(texts::kNetwork, 0));
    }
    if (reply.error != HttpError::None) {
        const int code = static_cast<int>(reply.error);
        if (reply.error == HttpError::Cancelled) TransportLog.Info("HttpPost given up: URL=%s", request.address);
        else TransportLog.Error("HttpPost Error: code= %d URL=%s", code, request.address);
        return Fail(request, Format(texts::kNetwork, code));
    }
    if (reply.status != 200) {
        TransportLog.Error("nHttpStatus != 200, nHttpStatus = %d", reply.status);
        return Fail(request, Format(texts::kStatus, reply.status));
    }
    return Decode(request, crypto, std::move(reply.body), reply.headers);
}

HttpReply DUDTransport::Post(const HttpRequest& request)
{
    CHttpClient client;
    HttpRequest own = request;
    {
        const std::lock_guard guard(lock_);
        if (cancelled_) return {.error = HttpError::Cancelled};
        own.proxy = settings_.proxy;
        own.proxyBypass = settings_.proxyBypass;
        running_.insert(&client);
    }
    HttpReply reply = client.Send(own);
    const std::lock_guard guard(lock_);
    running_.erase(&client);
    return reply;
}

bool DUDTransport::Prepare(DUDRequest& request, const DUDCrypto& crypto, CTime serverTime, TSSocketRequest& prepared)
{
    HttpHeaders headers;
    prepared.bytes = request.body;
    if (!Encrypt(crypto, serverTime, settings_.encryptsForOthers, prepared.bytes, headers))
        return Fail(request, texts::kEncryption);
    headers.Set("Accept-Encoding", "gzip");
    prepared.headers.assign(headers.begin(), headers.end());
    return true;
}

bool DUDTransport::Decode(DUDRequest& request, const DUDCrypto& crypto, CString bytes, const HttpHeaders& headers)
{
    const CString* const packing = headers.Find("Content-Encoding");
    if (packing && MakeLower(*packing).find("gzip") != CString::npos) {
        CString unpacked;
        if (!GzipKit2A(bytes, unpacked) || unpacked.empty()) return Fail(request, texts::kCompression);
        bytes = std::move(unpacked);
    }
    auto text = crypto.Decrypt(std::move(bytes), headers);
    if (!text) return Fail(request, texts::kDecryption);
    request.reply = DecodeXml(*text);
    return !IsMostlyBroken(request.reply) || Fail(request, texts::kBadFormat);
}

void DUDTransport::Cancel()
{
    const std::lock_guard guard(lock_);
    cancelled_ = true;
    for (CHttpClient* client : running_)
        client->Cancel();
}
