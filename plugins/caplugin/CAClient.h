// The one certificate client of the process: searches, checks and signs, and remembers the last error and the
// certificate that it last found or used.
#pragma once

#include "LmProxy2/border/CAPlugin.h"
#include "caplugin/CertificateControl.h"

#include <optional>

class CCAClient
{
public:
    enum ErrorCode { NoError = 0, SetUpFailed = -1, Failed = -4 };
    struct Record {
        CString serial;
        CString notBefore;
        CString notAfter;
        CString issuerName;
        CString subjectName;
        CString controlNotAfter; // as the control told it after the last signature
    };

    static CCAClient& Get();

    bool CreateControl();
    bool SignText(const CString& userId, const CString& keyText, const CString& caSpec, const CString& data,
                  CString& signature);
    // Fills the record from the certificate that lasts longest.
    bool FindUserCertificate(const CString& subject, const CString& keyText, bool validOnly);
    CAInfoData::Expiry CheckCertificateExpiry(const CString& subject, int days);
    // Whether the customer has a valid certificate with its key. The key stays closed: callers do not know its
    // password.
    bool VerifyCertificateData(const CString& userId, const CString& keyText);

    void SetError(int code, CString text);
    int GetErrorCode() const { return errorCode_; }
    const CString& GetErrorText() const { return errorText_; }
    const Record& GetRecord() const { return record_; }

    CString remembered;

private:
    bool TakeOutcome(bool isDone); // of what the control did last
    bool SignWithControl(const CString& userId, const CString& keyText, const CString& data, SignatureForm form,
                         CString& signature);

    std::optional<CCertificateControl> control_;
    int errorCode_ = NoError;
    CString errorText_;
    Record record_;
};
