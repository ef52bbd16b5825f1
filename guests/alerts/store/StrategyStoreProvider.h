// The store of strategies on the web: where its pages are, and the token with which the customer may see them.
#pragma once

#include "core/Text.h"

#include <vector>

class CStrategyStoreProvider
{
public:
    CStrategyStoreProvider(); // for the customer who is logged in

    void SetURLList(const CString& list) { urlList_ = list; } // "Token:...;Home:...;My:...;strategy:..."
    void SetStoreBase(const CString& base) { storeBase_ = base; }
    const CString& GetStoreBase() const { return storeBase_; }

    bool SplitURLList();                         // false: there is no store
    bool TakeTokenAnswer(const CString& answer); // of the token's address. False: the former token stays

    // Empty while the list is incomplete.
    CString GetTokenURL() const;
    CString GetHomeURL() const { return GetPageURL(1, "Home:"); }
    CString GetMyURL() const { return GetPageURL(2, "My:"); }
    const CString& GetLogoutURL() const { return logout_; }

private:
    CString GetPageURL(int part, const char* prefix) const;

    CString token_;
    CString home_;
    CString logout_;
    std::vector<CString> urls_;
    CString urlList_;
    CString storeBase_;
    CString userKey_;
};

// False: there is no seed to encrypt with.
bool EncryptForStrategyStore(const CString& message, const CString& seed, CString& encrypted);
