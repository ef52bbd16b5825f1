// What the brokerage allows the accounts of each user id. The user who is logged in has a file of his own, which only
// he can read.
#pragma once

#include "core/Text.h"

#include <map>

struct CAccountItem {
    CString id;
    bool mustChangePassword = false; // and may do nothing until then
    std::map<CString, int> statuses; // by account, or by account and function
};

// A function of the brokerage for one account.
struct AccountFunction {
    CString branch;
    CString account;
    int kind = 0; // 1 securities, 2 futures and options, 3 Hong Kong
    int code = 0;
};

class CAccountMgr
{
public:
    // Without a file it is empty. False, and empty too, when the file can't be read; it is kept under another name.
    bool Load(const CString& folder, const CString& userID);
    bool Save() const;

    const std::vector<CAccountItem>& GetItems() const { return items_; }
    CAccountItem& GetItem(const CString& userID); // a new one when there is none

    // 1: the function may be used; -1: nothing is known.
    int GetStatus(const CString& userID, const AccountFunction& function) const;
    void SetStatus(const CString& userID, const AccountFunction& function, int status);

private:
    CString path_;
    std::vector<CAccountItem> items_;
};
