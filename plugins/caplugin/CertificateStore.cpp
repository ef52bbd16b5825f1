/*
 * Finds certificates in a folder and signs with the key file beside them. A certificate counts
 * only if it can be read, its subject contains the search text and its key file passes IsKeyFile.
 * SignText reads that key file anew on each call, and returns an empty text if it cannot.
 */
#include "caplugin/CertificateStore.h"

#include "core/File.h"

std::vector<Certificate> FindCertificates(std::string_view subject)
{
    constexpr std::string_view kEnding = ".cer";
    const CString folder = kCertificateFolder;
    std::vector<Certificate> found;
    for (const FileInfo& file : ListFiles(folder + "/*.cer")) {
        const CString path = folder + "/" + file.name;
        CString contents, key;
        Certificate certificate;
        if (!ReadFile(path, contents) || !ReadCertificate(contents, certificate)) continue;
        if (MakeLower(certificate.subject).find(MakeLower(subject)) == CString::npos) continue;
        // "x.cer" leads to "x.p12".
        certificate.keyFile = path.substr(0, path.size() - kEnding.size()) + ".p12";
        if (ReadFile(certificate.keyFile, key) && IsKeyFile(key)) found.push_back(std::move(certificate));
    }
    return found;
}

CString SignText(const Certificate& certificate, const CString& password, std::string_view bytes, SignatureForm form)
{
    CString key;
    return ReadFile(certificate.keyFile, key) ? SignBytes(key, password, bytes, form) : CString();
}
