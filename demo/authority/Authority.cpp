#include "authority/Authority.h"

#include "core/Cipher.h"
#include "core/File.h"

#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/x509v3.h>

#include <memory>

namespace
{
struct Free {
    void operator()(BIO* thing) const { BIO_free(thing); }
    void operator()(X509* thing) const { X509_free(thing); }
    void operator()(X509_NAME* thing) const { X509_NAME_free(thing); }
    void operator()(EVP_PKEY* thing) const { EVP_PKEY_free(thing); }
    void operator()(PKCS12* thing) const { PKCS12_free(thing); }
    void operator()(BIGNUM* thing) const { BN_free(thing); }
};
template <class Thing>
using Held = std::unique_ptr<Thing, Free>;

CString ReadAll(BIO* memory)
{
    char* data = nullptr;
    const long size = BIO_get_mem_data(memory, &data);
    return CString(data, static_cast<std::size_t>(size));
}

Held<X509_NAME> MakeName(const CString& person)
{
    Held<X509_NAME> name(X509_NAME_new());
    const auto add = [&](const char* part, const CString& value) {
        const auto* text = reinterpret_cast<const unsigned char*>(value.c_str());
        X509_NAME_add_entry_by_txt(name.get(), part, MBSTRING_UTF8, text, static_cast<int>(value.size()), -1, 0);
    };
    add("C", "TW");
    add("O", "Brux證券");
    add("CN", person);
    return name;
}

// One key for the life of the process, as authorities have.
EVP_PKEY* GetAuthorityKey()
{
    static EVP_PKEY* const key = EVP_RSA_gen(2048);
    return key;
}

Held<X509> MakeCertificate(const CertificateOrder& order, const CString& serial, EVP_PKEY* key)
{
    constexpr long kDay = 24 * 60 * 60;
    Held<X509> certificate(X509_new());
    X509* const x = certificate.get();
    const Held<BIGNUM> number(
        BN_bin2bn(reinterpret_cast<const unsigned char*>(serial.data()), static_cast<int>(serial.size()), nullptr));
    BN_to_ASN1_INTEGER(number.get(), X509_get_serialNumber(x));
    X509_set_version(x, X509_VERSION_3);
    X509_gmtime_adj(X509_getm_notBefore(x), order.firstDay * kDay);
    X509_gmtime_adj(X509_getm_notAfter(x), order.lastDay * kDay);
    X509_set_subject_name(x, MakeName(order.userId).get());
    X509_set_issuer_name(x, MakeName("Brux憑證中心").get());
    X509_set_pubkey(x, key);
    X509_sign(x, GetAuthorityKey(), EVP_sha256());
    return certificate;
}
} // namespace

bool IssueCertificate(const CString& folder, const CertificateOrder& order)
{
    CString serial = RandomBytes(8);
    serial[0] = static_cast<char>((serial[0] & 0x7F) | 0x10);
    const Held<EVP_PKEY> key(EVP_RSA_gen(2048));
    const Held<X509> certificate = MakeCertificate(order, serial, key.get());
    const Held<PKCS12> packed(PKCS12_create(
        order.password.c_str(), order.userId.c_str(), key.get(), certificate.get(), nullptr, 0, 0, 0, 0, 0));

    const Held<BIO> clear(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(clear.get(), certificate.get());
    const Held<BIO> secret(BIO_new(BIO_s_mem()));
    i2d_PKCS12_bio(secret.get(), packed.get());
    const CString path = folder + "/" + order.userId + "-" + ToHex(serial);
    return ReplaceFile(path + ".p12", ReadAll(secret.get())) && ReplaceFile(path + ".cer", ReadAll(clear.get()));
}
