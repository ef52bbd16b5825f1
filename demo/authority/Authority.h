// The house's certificate authority: gives customers the certificates that sign their orders, and knows them again.
#pragma once

#include "core/Certificate.h"

// Writes "person-serial.cer" and beside it the key file into the folder. False when they cannot be written.
bool IssueCertificate(const CString& folder, const NewCertificate& order);

// Whether the owner of the certificate with this serial signed the bytes.
bool IsSignedBy(const CString& folder, const CString& serial, std::string_view bytes, const CString& signature);
