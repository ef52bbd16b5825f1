/*
 * Reads certificates from a folder and signs text with the key that belongs to one of them.
 * FindCertificates needs no password: it parses each ".cer" file and notes the path of the key
 * file beside it. SignText later opens that path with the password, converts the text to Big5 and
 * passes the bytes to one of two signers. Files that cannot be read are left out, a failed
 * signature stays empty, and OpenSSL's error queue is cleared after use. Nothing is kept between
 * calls.
 */
#include "caplugin/CertificateStore.h"

#include "core/Cipher.h"
#include "core/CodePage.h"
#include "core/File.h"

#include <openssl/cms.h>
#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/x509.h>

#include <algorithm>
#include <memory>

namespace
{
// The overload is chosen by the type of the pointer. A further OpenSSL type needs its own overload
// here before Held can own it.
struct Free {
    void operator()(BIO* thing) const { BIO_free(thing); }
    void operator()(X509* thing) const { X509_free(thing); }
    void operator()(EVP_PKEY* thing) const { EVP_PKEY_free(thing); }
    void operator()(EVP_MD_CTX* thing) const { EVP_MD_CTX_free(thing); }
    void operator()(PKCS12* thing) const { PKCS12_free(thing); }
    void operator()(CMS_ContentInfo* thing) const { CMS_ContentInfo_free(thing); }
    void operator()(BIGNUM* thing) const { BN_free(thing); }
};
template <class Thing>
using Held = std::unique_ptr<Thing, Free>;

// The pointer leads into the BIO's own buffer, so the bytes are copied out before the BIO is
// freed. The size is passed along because DER data may contain zero bytes.
CString ReadAll(BIO* memory)
{
    char* data = nullptr;
    const long size = BIO_get_mem_data(memory, &data);
    return CString(data, static_cast<std::size_t>(size));
}

// The BIO does not copy the bytes: they must outlive it.
Held<BIO> Over(const CString& bytes)
{
    return Held<BIO>(BIO_new_mem_buf(bytes.data(), static_cast<int>(bytes.size())));
}

// Offices hand certificates out in both forms.
Held<X509> ReadCertificate(const CString& bytes)
{
    Held<X509> certificate(PEM_read_bio_X509(Over(bytes).get(), nullptr, nullptr, nullptr));
    // The second attempt needs a new BIO, since the first has already read from the other one.
    if (!certificate) certificate.reset(d2i_X509_bio(Over(bytes).get(), nullptr));
    // A good DER file still leaves the error of the PEM attempt behind.
    ERR_clear_error();
    return certificate;
}

CString ReadSerial(X509* certificate)
{
    // The bytes come out with the highest first and without leading zeros: serial 4660 gives 12
    // 34.
    const Held<BIGNUM> number(ASN1_INTEGER_to_BN(X509_get0_serialNumber(certificate), nullptr));
    CString bytes(static_cast<std::size_t>(BN_num_bytes(number.get())), '\0');
    BN_bn2bin(number.get(), reinterpret_cast<unsigned char*>(bytes.data()));
    return ToHex(bytes);
}

CTime ReadTime(const ASN1_TIME* time)
{
    int days = 0, seconds = 0;
    std::unique_ptr<ASN1_TIME, void (*)(ASN1_TIME*)> start(ASN1_TIME_set(nullptr, 0), &ASN1_TIME_free);
    // The difference from 1970 comes as whole days and the seconds left over: one day and one hour
    // give 1 and 3600, together 90000. The sum is made in 64 bits, as 32 would overflow in 2038.
    ASN1_TIME_diff(&days, &seconds, start.get(), time);
    return CTime(std::int64_t{days} * 24 * 60 * 60 + seconds);
}

CString ReadName(const X509_NAME* name)
{
    const Held<BIO> text(BIO_new(BIO_s_mem()));
    // Without the removed flag, characters beyond ASCII would be written as escapes, and a search
    // for a Chinese name would not find them.
    X509_NAME_print_ex(text.get(), name, 0, XN_FLAG_ONELINE & ~static_cast<unsigned long>(ASN1_STRFLGS_ESC_MSB));
    return ReadAll(text.get());
}

CString ReadCommonName(const X509_NAME* name)
{
    const int index = X509_NAME_get_index_by_NID(name, NID_commonName, -1);
    if (index < 0) return ReadName(name);
    unsigned char* text = nullptr;
    // OpenSSL allocates the text, so it is freed below. A failed conversion gives a negative size,
    // which counts as 0.
    const int size = ASN1_STRING_to_UTF8(&text, X509_NAME_ENTRY_get_data(X509_NAME_get_entry(name, index)));
    const CString result(reinterpret_cast<char*>(text), static_cast<std::size_t>(std::max(size, 0)));
    OPENSSL_free(text);
    return result;
}

CString SignPlain(EVP_PKEY* key, std::string_view text)
{
    const Held<EVP_MD_CTX> context(EVP_MD_CTX_new());
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    std::size_t size = 0;
    // The first EVP_DigestSign has no buffer and only asks how large the signature can become.
    if (EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, key) != 1 ||
        EVP_DigestSign(context.get(), nullptr, &size, bytes, text.size()) != 1)
        return {};
    CString signature(size, '\0');
    if (EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, bytes, text.size()) !=
        1)
        return {};
    // Some kinds of key, such as elliptic curves, may give fewer bytes than were asked for, so the
    // unused end is cut off.
    signature.resize(size);
    return signature;
}

CString SignMessage(EVP_PKEY* key, X509* certificate, std::string_view text)
{
    // CMS_BINARY keeps line ends as they are, so the signed bytes are those passed in. As
    // CMS_DETACHED is not set, the message carries the text. It is read before CMS_sign returns,
    // so the temporary copy lives long enough.
    const Held<CMS_ContentInfo> message(
        CMS_sign(certificate, key, nullptr, Over(CString(text)).get(), CMS_BINARY | CMS_NOSMIMECAP));
    const Held<BIO> bytes(BIO_new(BIO_s_mem()));
    if (!message || i2d_CMS_bio(bytes.get(), message.get()) != 1) return {};
    return ReadAll(bytes.get());
}
} // namespace

std::vector<Certificate> FindCertificates(const CString& folder, std::string_view subject)
{
    std::vector<Certificate> found;
    for (const FileInfo& file : ListFiles(folder + "/*.cer")) {
        const CString path = folder + "/" + file.name;
        CString bytes;
        const Held<X509> certificate = ReadFile(path, bytes) ? ReadCertificate(bytes) : nullptr;
        if (!certificate) continue;
        const CString name = ReadName(X509_get_subject_name(certificate.get()));
        // An empty subject matches every certificate.
        if (MakeLower(name).find(MakeLower(subject)) == CString::npos) continue;
        // The last four characters are the ".cer" of the search pattern: "a/one.cer" becomes
        // "a/one.p12". Whether that file exists shows only when signing.
        found.push_back({
            .serial = ReadSerial(certificate.get()),
            .notBefore = ReadTime(X509_get0_notBefore(certificate.get())),
            .notAfter = ReadTime(X509_get0_notAfter(certificate.get())),
            .issuer = ReadCommonName(X509_get_issuer_name(certificate.get())),
            .subject = name,
            .keyFile = Left(path, static_cast<int>(path.size()) - 4) + ".p12",
        });
    }
    return found;
}

CString SignText(const Certificate& certificate, const CString& password, std::string_view text, SignForm form)
{
    CString bytes;
    const Held<PKCS12> packed(ReadFile(certificate.keyFile, bytes) ? d2i_PKCS12_bio(Over(bytes).get(), nullptr)
                                                                   : nullptr);
    EVP_PKEY* openKey = nullptr;
    X509* openCertificate = nullptr;
    const bool opened =
        packed && PKCS12_parse(packed.get(), password.c_str(), &openKey, &openCertificate, nullptr) == 1;
    // The caller owns what PKCS12_parse hands out, so both are held before anything is tested.
    const Held<EVP_PKEY> key(openKey);
    const Held<X509> owner(openCertificate);
    CString signature;
    if (opened && key && owner) {
        // The server checks the bytes that reach it.
        const CString sent = ToCodePage(text, "big5");
        signature = form == SignForm::Plain ? SignPlain(key.get(), sent) : SignMessage(key.get(), owner.get(), sent);
    }
    ERR_clear_error();
    return ToBase64(signature);
}
