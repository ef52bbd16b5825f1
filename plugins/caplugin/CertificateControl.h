// Signs with the customer's certificate, which it picks itself.
#pragma once

#include "caplugin/CertificateStore.h"

class CCertificateControl
{
public:
    enum Error { None = 0, NotFound = 5010, Expired = 5011, NotYetValid = 5012, WrongPassword = 5013 };

    std::optional<Certificate> Choose(const CString& userId); // with which he would sign now
    // Empty when it does not sign; the other operations tell of the last call.
    CString Sign(const CString& userId, const CString& password, const CString& text, SignatureForm form);
    int GetErrorCode() const { return error_; }
    const CString& GetNotAfter() const { return notAfter_; } // begins with the day: 20261226
    const CString& GetSerial() const { return serial_; }

private:
    int error_ = None;
    CString notAfter_;
    CString serial_;
};
