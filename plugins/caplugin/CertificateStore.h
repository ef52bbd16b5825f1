// The customer's personal certificates: a folder where each lies in clear form ("name.cer") beside the file that
// keeps its key ("name.p12"), so that only signing needs a password.
#pragma once

#include "core/Certificate.h"

#include <vector>

constexpr const char* kCertificateFolder = "User/Certificates"; // below the customer's writable folder

struct Certificate : CertificateInfo {
    CString keyFile;
};

// Those whose subject contains the text, whatever the letter case. Without its key one is good for nothing.
std::vector<Certificate> FindCertificates(std::string_view subject);

// The signature as base64. Empty when the password does not open the key.
CString SignText(const Certificate& certificate, const CString& password, std::string_view bytes, SignatureForm form);
