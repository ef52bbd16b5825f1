/*
 * Carries out certificate searches, expiry checks and signing for the plugin. Searches and expiry
 * checks read the store through FindCertificates, while signing and the identity check go through
 * control_, whose outcome TakeOutcome turns into the error and the record. Later calls overwrite
 * both, so a caller reads them right after the call they belong to. SignText does not create the
 * control itself: CreateControl, or a call that includes it, has to come first.
 */
#include "caplugin/CAClient.h"

namespace
{
constexpr const char* kTimeForm = "%Y/%m/%d %H:%M:%S";

CString ControlErrorText(int code)
{
    switch (code) {
    case CCertificateControl::NotFound: return "找不到指定憑證";
    case CCertificateControl::Expired: return "憑證已過期!請申請憑證或聯繫客服人員!";
    case CCertificateControl::NotYetValid: return "尚未到達憑證啟用時間!憑證異常請聯繫客服人員!";
    case CCertificateControl::WrongPassword: return "憑證密碼錯誤!";
    default: return "憑證異常請聯繫客服人員!";
    }
}

// "type|form": form 1 is the plain signature.
SignatureForm ReadForm(const CString& caSpec)
{
    // For "a|1|b" the bars stand at 1 and 3, so the form is the one character between them.
    // Without a second bar, npos makes the count huge and substr stops at the end, so "a|1" gives
    // "1" as well.
    const auto first = caSpec.find('|');
    if (first == CString::npos) return SignatureForm::Message;
    const CString form = caSpec.substr(first + 1, caSpec.find('|', first + 1) - first - 1);
    return form == "1" ? SignatureForm::Plain : SignatureForm::Message;
}
} // namespace

CCAClient& CCAClient::Get()
{
    static CCAClient client;
    return client;
}

void CCAClient::SetError(int code, CString text)
{
    errorCode_ = code;
    errorText_ = std::move(text);
}

bool CCAClient::CreateControl()
{
    if (!control_) control_.emplace();
    return true;
}

bool CCAClient::SignText(const CString& userId, const CString& keyText, const CString& caSpec, const CString& data,
                         CString& signature)
{
    return SignWithControl(userId, keyText, data, ReadForm(caSpec), signature);
}

bool CCAClient::SignWithControl(const CString& userId, const CString& keyText, const CString& data, SignatureForm form,
                                CString& signature)
{
    // The order matters: the first missing item decides the error text, and the control is tested
    // before anything below dereferences it.
    const std::pair<bool, const char*> kNeeded[] = {
        {control_.has_value(), "憑證元件尚未啟動"},
        {!userId.empty(), "未指定憑證的使用者"},
        {!keyText.empty(), "未輸入憑證密碼"},
        {!data.empty(), "沒有要簽章的資料"},
    };
    SetError(NoError, {});
    for (const auto& [given, text] : kNeeded) {
        if (!given) {
            SetError(Failed, text);
            return false;
        }
    }
    CString signedText = control_->Sign(userId, keyText, data, form);
    if (!TakeOutcome(!signedText.empty())) return false;
    // Assigned only on success, so after a failure the caller's signature is unchanged.
    signature = std::move(signedText);
    return true;
}

bool CCAClient::FindUserCertificate(const CString& subject, const CString& keyText, bool validOnly)
{
    if (keyText.empty()) {
        SetError(Failed, "未輸入憑證的搜尋條件");
        return false;
    }
    CreateControl();
    record_ = {};
    SetError(NoError, {});
    const std::vector<Certificate> certificates = FindCertificates(subject);

    const CTime now = CTime::GetCurrentTime();
    // Points into certificates, so that vector must stay alive and unchanged until the record is
    // filled.
    const Certificate* best = nullptr;
    for (const Certificate& one : certificates) {
        if (validOnly && !one.IsValid(now)) continue;
        if (!best || best->notAfter < one.notAfter) best = &one;
    }
    // Finding nothing returns false with the error still at NoError; only the return value tells
    // it.
    if (!best) return false;
    record_ = {.serial = best->serial,
               .notBefore = best->notBefore.Format(kTimeForm),
               .notAfter = best->notAfter.Format(kTimeForm),
               .issuerName = best->issuer,
               .subjectName = best->subject};
    return true;
}

CAInfoData::Expiry CCAClient::CheckCertificateExpiry(const CString& subject, int days)
{
    if (subject.empty()) {
        SetError(Failed, "未輸入憑證的搜尋條件");
        return CAInfoData::None;
    }

    const CTime now = CTime::GetCurrentTime();
    // A default CTime stands for "no valid certificate seen" and is tested as such after the loop.
    CTime last;
    bool anyExpired = false;
    for (const Certificate& one : FindCertificates(subject)) {
        if (one.IsValid(now)) last = std::max(last, one.notAfter);
        // One that is neither valid nor past its end adds nothing here, so if it is the only one
        // the answer is None.
        anyExpired |= one.notAfter < now;
    }
    if (last == CTime()) return anyExpired ? CAInfoData::Expired : CAInfoData::None;
    // With 30 days and an end on 31 December, the warning starts after the same time on 1
    // December. The product is 64-bit because a 32-bit int would overflow from 24,856 days on.
    const CTime warnFrom(last.GetTime() - std::int64_t{days} * 24 * 60 * 60);
    return warnFrom < now ? CAInfoData::ExpiresSoon : CAInfoData::Valid;
}

bool CCAClient::VerifyCertificateData(const CString& userId, const CString& keyText)
{
    CreateControl();
    record_ = {};
    if (userId.empty() || keyText.empty()) {
        SetError(Failed, userId.empty() ? "未指定憑證的使用者" : "未輸入憑證密碼");
        return false;
    }
    return TakeOutcome(control_->Choose(userId).has_value());
}

// Needs a filled control_. A failure keeps the control's number only in the text, as in "(5011)",
// while the error code becomes Failed. Success replaces just two fields of the record, so the
// others keep what an earlier search put there.
bool CCAClient::TakeOutcome(bool isDone)
{
    if (!isDone) {
        const int code = control_->GetErrorCode();
        SetError(Failed, Format("%s(%d)", ControlErrorText(code), code));
        return false;
    }
    SetError(NoError, {});
    record_.serial = control_->GetSerial();
    record_.controlNotAfter = control_->GetNotAfter();
    return true;
}
