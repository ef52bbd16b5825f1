/*
 * Fetches and sends the customer's files on a worker thread and posts each outcome to the window
 * as a CloudAnswer. The reply's stamp header names the version, and ChooseCloudStep weighs it
 * against what the two sides last had in common.
 */
#include "kyCloud/KYCloud.h"

#include "core/Cipher.h"
#include "core/UrlText.h"

namespace
{
constexpr const char* kStamp = "Last-Update";
constexpr int kFound = 200, kMissing = 404;

CString GetStamp(const HttpReply& reply)
{
    const CString* const stamp = reply.headers.Find(kStamp);
    return stamp ? *stamp : CString();
}
} // namespace

CString GetCloudDigest(const CString& contents) { return ToHex(Sha256(contents)); }

CloudStep ChooseCloudStep(const CloudMemory& memory, const CString& own, const std::optional<CloudCopy>& copy)
{
    if (!copy) return own.empty() ? CloudStep::Nothing : CloudStep::Send;
    if (copy->contents == own) return CloudStep::Nothing;
    // Equal contents are settled by now. A new stamp wins over own changes, and an empty own file
    // never replaces the copy.
    if (copy->stamp != memory.stamp || own.empty()) return CloudStep::Take;
    return GetCloudDigest(own) != memory.digest ? CloudStep::Send : CloudStep::Nothing;
}

CKYCloud::CKYCloud(Access access, HWND window) : access_(std::move(access)), window_(window) { worker_.Start(); }

CKYCloud::~CKYCloud()
{
    // The jobs use this object, so the worker stops before the members go. Cancelling first keeps
    // a request under way from delaying that.
    client_.Cancel();
    worker_.Stop();
}

CString CKYCloud::GetFileName(kyCloudFileType type)
{
    return type == kyCloudFileType::SymbolList ? "SymbolList.xml" : "AlertList.xml";
}

HttpRequest CKYCloud::MakeRequest(kyCloudFileType type) const
{
    return {.address = access_.server + "/" + UrlEncode(access_.user) + "/" + GetFileName(type),
            .headers = access_.identity,
            .timeout = 30'000};
}

void CKYCloud::Fetch(kyCloudFileType type)
{
    worker_.Post([this, type] {
        HttpReply reply = client_.Send(MakeRequest(type));
        CloudAnswer answer{.type = type};
        const bool isThere = reply.error == HttpError::None && reply.status == kFound && !GetStamp(reply).empty();
        if (isThere) answer.copy = {GetStamp(reply), std::move(reply.body)};
        // Only a plain 404 means that there is no copy yet. A 200 without a stamp counts as
        // failed, since its version would be unknown.
        answer.hasFailed = !isThere && (reply.error != HttpError::None || reply.status != kMissing);
        PostMessage(window_, WM_CLOUDANSWER(std::move(answer)));
    });
}

void CKYCloud::Send(kyCloudFileType type, const CString& contents)
{
    worker_.Post([this, type, contents] {
        HttpRequest request = MakeRequest(type);
        request.body = contents;
        request.post = true;
        const HttpReply reply = client_.Send(request);
        // The copy is filled in even when sending failed, so hasFailed must be read first.
        CloudAnswer answer{.type = type, .wasSent = true, .copy = CloudCopy{GetStamp(reply), contents}};
        answer.hasFailed = reply.error != HttpError::None || reply.status != kFound || answer.copy->stamp.empty();
        PostMessage(window_, WM_CLOUDANSWER(std::move(answer)));
    });
}
