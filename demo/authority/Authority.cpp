/*
 * Keeps certificates as files whose names hold the person and the serial, so that a file pattern
 * finds them by either one.
 */
#include "authority/Authority.h"

#include "core/File.h"

bool IssueCertificate(const CString& folder, const NewCertificate& order)
{
    CString certificate, key;
    CertificateInfo info;
    MakeCertificate(order, certificate, key);
    // The serial is read back from the finished certificate, so the file name agrees with what
    // FindSigner looks for.
    ReadCertificate(certificate, info);
    const CString path = folder + "/" + order.person + "-" + info.serial;
    // The key goes first: if it cannot be written, the certificate is not written either.
    return ReplaceFile(path + ".p12", key) && ReplaceFile(path + ".cer", certificate);
}

std::optional<CertificateInfo> FindNewestCertificate(const CString& folder, const CString& person)
{
    std::optional<CertificateInfo> newest;
    for (const FileInfo& file : ListFiles(folder + "/" + person + "-*.cer")) {
        CString certificate;
        CertificateInfo info;
        if (!ReadFile(folder + "/" + file.name, certificate) || !ReadCertificate(certificate, info)) continue;
        // The pattern for "a" also finds "a-b-12.cer", hence the look at the owner.
        if (info.BelongsTo(person) && (!newest || newest->notAfter < info.notAfter)) newest = info;
    }
    return newest;
}

std::optional<CertificateInfo> FindSigner(const CString& folder, const CString& serial, std::string_view bytes,
                                          const CString& signature)
{
    // The serial becomes part of a file pattern, so an empty one or one with "*" or "/" must not
    // get that far.
    const bool isSerial = !serial.empty() && serial.find_first_not_of("0123456789abcdef") == CString::npos;
    const auto files = isSerial ? ListFiles(folder + "/*-" + serial + ".cer") : std::vector<FileInfo>();
    CString certificate;
    CertificateInfo info;
    if (files.empty() || !ReadFile(folder + "/" + files[0].name, certificate) || !ReadCertificate(certificate, info))
        return {};
    if (!info.IsValid(CTime::GetCurrentTime()) || !CheckSignature(certificate, bytes, signature)) return {};
    return info;
}
