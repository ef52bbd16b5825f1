/*
 * Reads certificates, signs bytes, checks signatures and makes new certificates with OpenSSL.
 * Bytes enter and leave it through memory BIOs, and Held frees what OpenSSL hands over. SignBytes
 * takes key and certificate from one PKCS#12 file, and CheckSignature tries both signature forms,
 * so its caller need not know which one was used. New personal certificates are signed by one key
 * that the process shares, the server's by its own. Reading, signing and checking clear OpenSSL's
 * error queue before they return, since a failed attempt is an ordinary answer there.
 */
#include "core/Certificate.h"

#include "core/Cipher.h"

#include <openssl/cms.h>
#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/x509v3.h>

#include <algorithm>
#include <memory>

namespace
{
// One overload for each OpenSSL type, so that a single deleter serves every Held. A type without
// an overload here does not compile as Held.
struct Free {
    void operator()(BIO* thing) const { BIO_free(thing); }
    void operator()(X509* thing) const { X509_free(thing); }
    void operator()(X509_NAME* thing) const { X509_NAME_free(thing); }
    void operator()(EVP_PKEY* thing) const { EVP_PKEY_free(thing); }
    void operator()(EVP_MD_CTX* thing) const { EVP_MD_CTX_free(thing); }
    void operator()(PKCS12* thing) const { PKCS12_free(thing); }
    void operator()(CMS_ContentInfo* thing) const { CMS_ContentInfo_free(thing); }
    void operator()(BIGNUM* thing) const { BN_free(thing); }
};
template <class Thing>
using Held = std::unique_ptr<Thing, Free>;

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

CString ReadAll(BIO* memory)
{
    char* data = nullptr;
    // The pointer leads into the BIO's own buffer, so the bytes are copied before the BIO goes.
    const long size = BIO_get_mem_data(memory, &data);
    return CString(data, static_cast<std::size_t>(size));
}

Held<BIO> Over(std::string_view bytes)
{
    // The BIO reads the given bytes in place, without a copy: they must outlive it.
    return Held<BIO>(BIO_new_mem_buf(bytes.data(), static_cast<int>(bytes.size())));
}

// Offices hand certificates out in both forms.
Held<X509> Open(const CString& certificateFile)
{
    // PEM is tried first, then DER. The second attempt needs a new BIO, because the first has
    // already read from its own. The failed attempt leaves an entry in the thread's error queue,
    // which a later OpenSSL call could take for its own failure.
    Held<X509> certificate(PEM_read_bio_X509(Over(certificateFile).get(), nullptr, nullptr, nullptr));
    if (!certificate) certificate.reset(d2i_X509_bio(Over(certificateFile).get(), nullptr));
    ERR_clear_error();
    return certificate;
}

CString ReadSerial(X509* certificate)
{
    // The number is written from its highest byte and without leading zero bytes: 0x0A1B becomes
    // "0a1b", and a serial of zero an empty text.
    const Held<BIGNUM> number(ASN1_INTEGER_to_BN(X509_get0_serialNumber(certificate), nullptr));
    CString bytes(static_cast<std::size_t>(BN_num_bytes(number.get())), '\0');
    BN_bn2bin(number.get(), reinterpret_cast<unsigned char*>(bytes.data()));
    return ToHex(bytes);
}

CTime ReadTime(const ASN1_TIME* time)
{
    // The time is measured as its distance from 1970, which keeps the local time zone out of it. 2
    // January 1970, 01:00:00 UTC is 1 day and 3600 seconds away, so 90000. The product is taken in
    // 64 bits, because from 24856 days on it no longer fits into an int.
    int days = 0, seconds = 0;
    std::unique_ptr<ASN1_TIME, void (*)(ASN1_TIME*)> start(ASN1_TIME_set(nullptr, 0), &ASN1_TIME_free);
    ASN1_TIME_diff(&days, &seconds, start.get(), time);
    return CTime(std::int64_t{days} * 24 * 60 * 60 + seconds);
}

CString ReadName(const X509_NAME* name)
{
    const Held<BIO> text(BIO_new(BIO_s_mem()));
    // Without ESC_MSB, bytes above 0x7F stay UTF-8; with it, a Chinese name would come out as
    // backslash escapes.
    X509_NAME_print_ex(text.get(), name, 0, XN_FLAG_ONELINE & ~static_cast<unsigned long>(ASN1_STRFLGS_ESC_MSB));
    return ReadAll(text.get());
}

CString ReadCommonName(const X509_NAME* name)
{
    // The search starts before the first entry, so the first common name counts. A name that has
    // none is given in full.
    const int index = X509_NAME_get_index_by_NID(name, NID_commonName, -1);
    if (index < 0) return ReadName(name);
    unsigned char* text = nullptr;
    // A failed conversion returns a negative size, which ends as an empty text. The buffer belongs
    // to OpenSSL's allocator and has to go back there.
    const int size = ASN1_STRING_to_UTF8(&text, X509_NAME_ENTRY_get_data(X509_NAME_get_entry(name, index)));
    const CString result(reinterpret_cast<char*>(text), static_cast<std::size_t>(std::max(size, 0)));
    OPENSSL_free(text);
    return result;
}

CString SignPlain(EVP_PKEY* key, std::string_view bytes)
{
    const Held<EVP_MD_CTX> signing(EVP_MD_CTX_new());
    // This is the largest size that the key's signatures can have. EVP_DigestSign takes it as the
    // room available and puts the true length there, which may be smaller for elliptic curves; the
    // text is then cut to it, or to nothing on failure.
    std::size_t size = static_cast<std::size_t>(EVP_PKEY_get_size(key));
    CString signature(size, '\0');
    auto* const target = reinterpret_cast<unsigned char*>(signature.data());
    const bool good = EVP_DigestSignInit(signing.get(), nullptr, EVP_sha256(), nullptr, key) == 1 &&
                      EVP_DigestSign(signing.get(), target, &size, Bytes(bytes), bytes.size()) == 1;
    signature.resize(good ? size : 0);
    return signature;
}

CString SignMessage(EVP_PKEY* key, X509* certificate, std::string_view bytes)
{
    // CMS_BINARY keeps line ends as they are, otherwise the signed text would differ from the
    // given bytes. As no flag asks for a detached signature, the text travels inside the message,
    // where CheckMessage finds it.
    const Held<CMS_ContentInfo> message(
        CMS_sign(certificate, key, nullptr, Over(bytes).get(), CMS_BINARY | CMS_NOSMIMECAP));
    const Held<BIO> written(BIO_new(BIO_s_mem()));
    if (!message || i2d_CMS_bio(written.get(), message.get()) != 1) return {};
    return ReadAll(written.get());
}

bool CheckPlain(EVP_PKEY* key, std::string_view bytes, const CString& signature)
{
    const Held<EVP_MD_CTX> check(EVP_MD_CTX_new());
    // Only 1 means a match; a wrong signature and an error give other values.
    return EVP_DigestVerifyInit(check.get(), nullptr, EVP_sha256(), nullptr, key) == 1 &&
           EVP_DigestVerify(check.get(), Bytes(signature), signature.size(), Bytes(bytes), bytes.size()) == 1;
}

bool CheckMessage(X509* owner, std::string_view bytes, const CString& message)
{
    const Held<CMS_ContentInfo> signedText(d2i_CMS_bio(Over(message).get(), nullptr));
    const Held<BIO> text(BIO_new(BIO_s_mem()));
    // The stack merely lists the certificate, which stays the caller's. Therefore sk_X509_free
    // releases the list alone.
    STACK_OF(X509)* const owners = sk_X509_new_null();
    sk_X509_push(owners, owner);
    // CMS_NOINTERN ignores certificates inside the message, so only the given owner can be the
    // signer. CMS_NO_SIGNER_CERT_VERIFY leaves out the chain to an authority, so no certificate
    // store is needed.
    const unsigned flags = CMS_BINARY | CMS_NOINTERN | CMS_NO_SIGNER_CERT_VERIFY;
    const bool good = signedText && CMS_verify(signedText.get(), owners, nullptr, nullptr, text.get(), flags) == 1;
    sk_X509_free(owners);
    // The message brings its own text, and a good signature only speaks for that one. It must
    // equal the bytes in question.
    return good && ReadAll(text.get()) == bytes;
}

Held<X509_NAME> MakeName(const CString& person)
{
    Held<X509_NAME> name(X509_NAME_new());
    X509_NAME_add_entry_by_txt(name.get(), "CN", MBSTRING_UTF8, Bytes(person), static_cast<int>(person.size()), -1, 0);
    return name;
}

EVP_PKEY* GetAuthorityKey()
{
    // Made at the first call and kept until the process ends, so all certificates from Issue share
    // one signer.
    static EVP_PKEY* const key = EVP_EC_gen("P-256");
    return key;
}

Held<X509> Issue(const NewCertificate& order, EVP_PKEY* key)
{
    constexpr long kDay = 24 * 60 * 60;
    CString serial = RandomBytes(8);
    // The first byte ends between 0x10 and 0x7F: 0x83 becomes 0x13. Without the set bit a leading
    // zero byte could get lost in the BIGNUM; so ReadSerial always gives 16 digits here.
    serial[0] = static_cast<char>((serial[0] & 0x7F) | 0x10); // positive, and never shorter
    const Held<BIGNUM> number(BN_bin2bn(Bytes(serial), static_cast<int>(serial.size()), nullptr));

    Held<X509> certificate(X509_new());
    X509* const x = certificate.get();
    BN_to_ASN1_INTEGER(number.get(), X509_get_serialNumber(x));
    X509_set_version(x, X509_VERSION_3);
    // Both limits are offsets in seconds from now; a negative day lies in the past.
    X509_gmtime_adj(X509_getm_notBefore(x), order.firstDay * kDay);
    X509_gmtime_adj(X509_getm_notAfter(x), order.lastDay * kDay);
    X509_set_subject_name(x, MakeName(order.person).get());
    X509_set_issuer_name(x, MakeName(order.issuer).get());
    X509_set_pubkey(x, key);
    // The signature covers all fields above, so it has to come last.
    X509_sign(x, GetAuthorityKey(), EVP_sha256());
    return certificate;
}
} // namespace

bool ReadCertificate(const CString& certificateFile, CertificateInfo& info)
{
    const Held<X509> certificate = Open(certificateFile);
    if (!certificate) return false;
    // Filled only after the file could be opened; on failure the caller's info stays as it was.
    info = {.serial = ReadSerial(certificate.get()),
            .notBefore = ReadTime(X509_get0_notBefore(certificate.get())),
            .notAfter = ReadTime(X509_get0_notAfter(certificate.get())),
            .issuer = ReadCommonName(X509_get_issuer_name(certificate.get())),
            .subject = ReadName(X509_get_subject_name(certificate.get())),
            .person = ReadCommonName(X509_get_subject_name(certificate.get()))};
    return true;
}

bool IsKeyFile(const CString& bytes)
{
    // Only the outer structure is parsed, which takes no password.
    const Held<PKCS12> packed(d2i_PKCS12_bio(Over(bytes).get(), nullptr));
    ERR_clear_error();
    return packed != nullptr;
}

CString SignBytes(const CString& keyFile, const CString& password, std::string_view bytes, SignatureForm form)
{
    const Held<PKCS12> packed(d2i_PKCS12_bio(Over(keyFile).get(), nullptr));
    EVP_PKEY* openKey = nullptr;
    X509* openCertificate = nullptr;
    // With a wrong password both pointers stay null. The signature then stays empty, and so does
    // its base64 text.
    if (packed) PKCS12_parse(packed.get(), password.c_str(), &openKey, &openCertificate, nullptr);
    const Held<EVP_PKEY> key(openKey);
    const Held<X509> owner(openCertificate);
    CString signature;
    if (key && owner)
        signature =
            form == SignatureForm::Plain ? SignPlain(key.get(), bytes) : SignMessage(key.get(), owner.get(), bytes);
    ERR_clear_error();
    return ToBase64(signature);
}

bool CheckSignature(const CString& certificateFile, std::string_view bytes, const CString& signature)
{
    CString given;
    const Held<X509> owner = Open(certificateFile);
    if (!owner || !FromBase64(signature, given)) return false;
    // The plain form is tried first; bytes that fail there may still be a message.
    const bool good =
        CheckPlain(X509_get0_pubkey(owner.get()), bytes, given) || CheckMessage(owner.get(), bytes, given);
    ERR_clear_error();
    return good;
}

void MakeCertificate(const NewCertificate& order, CString& certificateFile, CString& keyFile)
{
    const Held<EVP_PKEY> key(EVP_EC_gen("P-256"));
    const Held<X509> certificate = Issue(order, key.get());
    // The zeros choose the library's default encryption and iteration counts. The private key goes
    // into this file only, the PEM certificate holds just the public one.
    const Held<PKCS12> packed(PKCS12_create(
        order.password.c_str(), order.person.c_str(), key.get(), certificate.get(), nullptr, 0, 0, 0, 0, 0));
    const Held<BIO> clear(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(clear.get(), certificate.get());
    certificateFile = ReadAll(clear.get());
    const Held<BIO> secret(BIO_new(BIO_s_mem()));
    i2d_PKCS12_bio(secret.get(), packed.get());
    keyFile = ReadAll(secret.get());
}

ServerCertificate MakeServerCertificate(int firstDay, int lastDay)
{
    constexpr long kDay = 24 * 60 * 60;
    const Held<EVP_PKEY> key(EVP_EC_gen("P-256"));
    const Held<X509> certificate(X509_new());
    X509* const x = certificate.get();
    // The field counts from zero: 2 means version 3, which extensions require.
    X509_set_version(x, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(x), 1);
    X509_gmtime_adj(X509_getm_notBefore(x), firstDay * kDay);
    X509_gmtime_adj(X509_getm_notAfter(x), lastDay * kDay);
    X509_set_pubkey(x, key.get());
    X509_NAME* const name = X509_get_subject_name(x);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, Bytes("127.0.0.1"), -1, -1, 0);
    // Subject and issuer are the same name, as the certificate is signed with its own key. The
    // call copies the name.
    X509_set_issuer_name(x, name);
    // Clients look for an IP address among the alternative names, so the common name alone would
    // not do. X509_add_ext stores a copy, hence the release afterwards.
    X509_EXTENSION* const address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(x, address, -1);
    X509_EXTENSION_free(address);
    X509_sign(x, key.get(), EVP_sha256());

    const Held<BIO> certificateText(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(certificateText.get(), x);
    const Held<BIO> keyText(BIO_new(BIO_s_mem()));
    PEM_write_bio_PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    return {ReadAll(certificateText.get()), ReadAll(keyText.get())};
}

const ServerCertificate& GetLoopbackCertificate()
{
    constexpr int kYear = 365;
    // It starts a day back, so that a clock set back a little does not find it not yet valid.
    static const ServerCertificate certificate = MakeServerCertificate(-1, kYear);
    return certificate;
}
