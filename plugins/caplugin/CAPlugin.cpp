/*
 * Offers the certificate client to a host through a reference-counted interface. Signing calls
 * take the lock, convert the text to the chosen code page and pass it to the client, and
 * exceptions on that path become an error code and text. GetCertInfo picks an action by command
 * and writes the answer into the same structure that brought the question. Each plugin object
 * refers to the one process-wide client, so last error, record and remembered text are shared
 * between them.
 */
#include "LmProxy2/border/CAPlugin.h"

#include "caplugin/CAClient.h"
#include "core/CodePage.h"

#include <atomic>
#include <mutex>

namespace
{
class CCAPlugin final : public ICAPlugin
{
public:
    int AddRef() override { return ++references_; }
    int Release() override
    {
        // The count is kept in a local because no member may be read once the object has deleted
        // itself.
        const int left = --references_;
        if (left == 0) delete this;
        return left;
    }

    bool Init(const std::string&) override { return client_.CreateControl(); }

    bool GetStdSignString(const std::string& userId, const std::string& keyText, const std::string& caSpec,
                          ISignSource* source, std::string& signedText, std::string& signature) override
    {
        // Held while the source composes its text too. The mutex is not recursive, so a source
        // must not call a signing method of this object from ComposeSignText.
        const std::lock_guard guard(signLock_);
        if (!source) return false;
        try {
            if (!source->ComposeSignText(signedText)) {
                // A source that declines gives SetUpFailed, one that throws gives Failed.
                client_.SetError(CCAClient::SetUpFailed, "無法組成簽章字串");
                return false;
            }
        } catch (...) {
            client_.SetError(CCAClient::Failed, "GetStdSignString error!!");
            return false;
        }
        return Sign(userId, keyText, caSpec, signedText, signature);
    }

    int ReservedCall(int, int) override { return 0; }

    bool SignData(const std::string& userId, const std::string& keyText, const std::string& caSpec,
                  const std::string& data, std::string& signature) override
    {
        const std::lock_guard guard(signLock_);
        return Sign(userId, keyText, caSpec, data, signature);
    }

    bool GetLastError(std::string& text, int& code) override
    {
        text = client_.GetErrorText();
        code = client_.GetErrorCode();
        // True means that there is an error to report, not that the call succeeded.
        return code != CCAClient::NoError;
    }

    void Reset() override {}

    bool GetCertInfo(CAInfoData& data) override
    {
        // A known command returns true even if its search or check fails; the result is in
        // data.value.
        switch (data.command) {
        case CAInfoData::RememberText: Remember(data); return true;
        // The value goes in as the number of warning days and comes back as an Expiry.
        case CAInfoData::CheckExpiry: data.value = client_.CheckCertificateExpiry(data.text1, data.value); return true;
        case CAInfoData::FindCertificate: Find(data); return true;
        case CAInfoData::GetSerial:
            data.text1 = client_.GetRecord().serial;
            data.value = 1;
            return true;
        case CAInfoData::CheckIdentity: CheckIdentity(data); return true;
        default: return false;
        }
    }

    void SetEncoding(const std::string& codePage) override { codePage_ = codePage; }

private:
    // Expects the caller to hold signLock_. Only the copy handed to the client is converted, so
    // the caller's text keeps its encoding.
    bool Sign(const CString& userId, const CString& keyText, const CString& caSpec, const CString& text,
              CString& signature)
    {
        try {
            return client_.SignText(userId, keyText, caSpec, ToCodePage(text, codePage_), signature);
        } catch (...) {
            client_.SetError(CCAClient::Failed, "SignData error!!");
            return false;
        }
    }

    void Remember(CAInfoData& data)
    {
        // Value 1 stores text2. Value 0 reads it back, but only into an empty text2.
        if (data.value == 1) client_.remembered = data.text2;
        else if (data.value == 0 && data.text2.empty()) data.text2 = client_.remembered;
    }

    void Find(CAInfoData& data)
    {
        // On input, value 1 limits the search to valid certificates; on output it is 1 for found
        // and 0 for not found. The texts are replaced by the start and end dates only when one is
        // found.
        const bool found = client_.FindUserCertificate(data.text1, data.text2, data.value == 1);
        data.value = found;
        if (!found) return;
        data.text1 = client_.GetRecord().notBefore;
        data.text2 = client_.GetRecord().notAfter;
    }

    void CheckIdentity(CAInfoData& data)
    {
        const bool good = client_.VerifyCertificateData(data.text1, data.text2);
        data.value = good;
        data.text1 = good ? client_.GetRecord().serial : client_.GetErrorText();
        // This date has the control's form, such as 20261226 followed by the time, not the slashed
        // form that Find returns.
        if (good) data.text2 = client_.GetRecord().controlNotAfter;
    }

    // Starts at 0; GetCAPlugin adds the first reference, which the caller must give back with
    // Release.
    std::atomic<int> references_ = 0;
    std::mutex signLock_;
    CString codePage_ = "big5";
    CCAClient& client_ = CCAClient::Get();
};
} // namespace

extern "C" int GetCAPlugin(ICAPlugin** plugin)
{
    if (!plugin) return 0;
    *plugin = new CCAPlugin;
    (*plugin)->AddRef();
    return 1;
}
