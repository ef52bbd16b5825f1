// The house's certificate authority: gives customers the certificates that sign their orders, and knows them again.
#pragma once

#include "core/Certificate.h"

#include <optional>

// Writes "person-serial.cer" and beside it the key file into the folder. False when they cannot be written.
bool IssueCertificate(const CString& folder, const NewCertificate& order);

// Of a person's certificates the one that lasts longest, valid or not.
std::optional<CertificateInfo> FindNewestCertificate(const CString& folder, const CString& person);

// The certificate with this serial, if it is valid now and its owner signed the bytes.
std::optional<CertificateInfo> FindSigner(const CString& folder, const CString& serial, std::string_view bytes,
                                          const CString& signature);
