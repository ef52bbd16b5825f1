// The customer's personal certificates: a folder where each lies in clear form ("name.cer") beside the file that
// keeps its key ("name.p12"), so that only signing needs a password.
#pragma once

#include "core/Text.h"
#include "core/Time.h"

#include <vector>

struct Certificate {
    CString serial; // hexadecimal, as printed
    CTime notBefore;
    CTime notAfter;
    CString issuer;  // who gave it
    CString subject; // whose it is, with all parts of the name
    CString keyFile;

    bool IsValid(CTime now) const { return notBefore <= now && now <= notAfter; }
};

constexpr const char* kCertificateFolder = "User/Certificates"; // below the customer's writable folder

// Those whose subject contains the text, whatever the letter case.
std::vector<Certificate> FindCertificates(const CString& folder, std::string_view subject);

// What a signature looks like: the bare one, or one that carries text and certificate with it.
enum class SignForm { Plain, Message };

// The signature as base64. Empty when the password does not open the key.
CString SignText(const Certificate& certificate, const CString& password, std::string_view text, SignForm form);
