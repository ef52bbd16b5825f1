/*
 * Picks the one certificate to use for a user and signs with it. Sign always goes through Choose,
 * which sets the error, serial and end date that the getters return. A failed choice changes only
 * the error, so serial and date still describe the previous one.
 */
#include "caplugin/CertificateControl.h"

#include <algorithm>

std::optional<Certificate> CCertificateControl::Choose(const CString& userId)
{
    const CTime now = CTime::GetCurrentTime();
    std::vector<Certificate> found = FindCertificates(userId);
    // The search also finds those of longer names.
    std::erase_if(found, [&](const Certificate& one) { return !one.BelongsTo(userId); });
    if (found.empty()) {
        error_ = NotFound;
        return {};
    }
    // A valid one goes before all others, then the one that lasts longest.
    const Certificate& best = *std::ranges::max_element(
        found, {}, [&](const Certificate& one) { return std::pair(one.IsValid(now), one.notAfter); });
    // Valid ones rank first, so an invalid best means that none is valid. If one has expired and
    // another has yet to start, the later end wins and the error is NotYetValid.
    if (!best.IsValid(now)) {
        error_ = now < best.notBefore ? NotYetValid : Expired;
        return {};
    }
    error_ = None;
    notAfter_ = best.notAfter.Format("%Y%m%d%H%M%S");
    serial_ = best.serial;
    return best;
}

CString CCertificateControl::Sign(const CString& userId, const CString& password, const CString& text,
                                  SignatureForm form)
{
    const std::optional<Certificate> certificate = Choose(userId);
    if (!certificate) return {};
    CString signature = SignText(*certificate, password, text, form);
    if (signature.empty()) error_ = WrongPassword;
    return signature;
}
