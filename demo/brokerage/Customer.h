// A customer as the brokerage knows him: his entry in the house's file, his accounts and his certificate.
#pragma once

#include "brokerage/TradingDesk.h"
#include "core/Certificate.h"

namespace brokerage
{
inline constexpr Venue kVenues[] = {Venue::Taiwan, Venue::Futures, Venue::HongKong};
inline constexpr const char* kCertificates = "User/Certificates"; // where the house authority puts them

CString GetAccountID(Venue venue, int number); // "9A01-0000001"

class CCustomer
{
public:
    explicit CCustomer(CXmlNode entry = {}) : entry_(std::move(entry)) {}
    // By his id, or by one of his accounts, with or without its dash.
    static CCustomer Find(const CString& name);
    static CCustomer FindByNumber(int number);

    explicit operator bool() const { return static_cast<bool>(entry_); }
    const CXmlNode& GetEntry() const { return entry_; }
    CString GetID() const { return entry_.GetAttribute("ID"); }
    CString GetName() const { return entry_.GetAttribute("Name", GetID()); }
    // Each has an account in each market. None: he has no accounts.
    std::vector<int> GetNumbers() const { return GetList("Number"); }
    int GetNumber() const { return GetNumbers().empty() ? 0 : GetNumbers().front(); } // the one he had first
    CString GetAccountID(Venue venue) const { return brokerage::GetAccountID(venue, GetNumber()); }
    bool Owns(const CString& account) const;
    std::vector<int> GetWatched() const { return GetList("Watches"); } // the numbers of those whom he looks after

    bool HasCredit() const { return entry_.GetInt("Credit", 1) != 0; }
    bool MustChangePassword() const { return entry_.GetInt("NewPassword") != 0; }
    bool MustSign() const { return entry_.GetAttribute("Certificate") != "waived"; }
    bool HasCertificateOnRecord() const { return entry_.GetAttribute("Certificate") != "none"; }

    // What a new customer gets, unless he has it. False when the book could not be written.
    bool OpenAccounts(CBook& book, CTradingDesk& desk, house::IPrices& prices) const;
    std::optional<CertificateInfo> ProvideCertificate(const CString& keyPassword) const;
    bool RenewCertificate(const CString& keyPassword) const; // for a year; false when it could not be written

private:
    std::vector<int> GetList(const char* attribute) const;

    CXmlNode entry_;
};

// Knows a password again without its slow check.
class CPasswordCheck
{
public:
    bool Accepts(const CCustomer& customer, const CString& password);

private:
    std::set<CString> accepted_; // digests of the stored hash and the password
};
} // namespace brokerage
