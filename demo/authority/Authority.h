// The house's certificate authority: gives a customer the certificate that signs his orders.
#pragma once

#include "core/Text.h"

struct CertificateOrder {
    CString userId;
    CString password; // of the key
    int firstDay = 0; // counted from today
    int lastDay = 365;
};

// Writes "userId-serial.cer" and beside it the key file into the folder. False when it cannot be written.
bool IssueCertificate(const CString& folder, const CertificateOrder& order);
