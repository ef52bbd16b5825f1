// Personal certificates: what they say, and signatures by their keys. A certificate file is PEM or DER; a key file is
// PKCS#12 and opens with its password.
#pragma once

#include "core/Time.h"

struct CertificateInfo {
    CString serial; // hexadecimal
    CTime notBefore;
    CTime notAfter;
    CString issuer;  // who gave it
    CString subject; // whose it is, with all parts of the name
    CString person;  // the common name in it

    bool IsValid(CTime now) const { return notBefore <= now && now <= notAfter; }
    bool BelongsTo(std::string_view userId) const { return CompareNoCase(person, userId) == 0; }
};

// False when the bytes are no certificate.
bool ReadCertificate(const CString& certificateFile, CertificateInfo& info);

// Whether the bytes hold a key, whatever its password.
bool IsKeyFile(const CString& bytes);

// The bare signature, or a message that brings text and certificate along.
enum class SignatureForm { Plain, Message };

// As base64; empty when the password does not open the key.
CString SignBytes(const CString& keyFile, const CString& password, std::string_view bytes, SignatureForm form);

// Whether the certificate's owner made the signature, of either form.
bool CheckSignature(const CString& certificateFile, std::string_view bytes, const CString& signature);

// A new key and its certificate, given by an authority that lives as long as the process.
struct NewCertificate {
    CString person;
    CString issuer;
    CString password; // of the key
    int firstDay = 0; // counted from today
    int lastDay = 365;
};
void MakeCertificate(const NewCertificate& order, CString& certificateFile, CString& keyFile);

// A certificate that signs itself, for the address 127.0.0.1. Days count from now.
struct ServerCertificate {
    CString certificate; // both as PEM
    CString key;
};
ServerCertificate MakeServerCertificate(int firstDay, int lastDay);
// That of the servers within this process. Its own requests and web pages believe it, and nobody else has its key.
const ServerCertificate& GetLoopbackCertificate();
