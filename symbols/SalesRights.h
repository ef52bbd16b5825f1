// The accounts whose reports a sales representative may watch, as his login and the verification service tell them.
#pragma once

#include "core/Text.h"

#include <set>

class CMgrMsg;
struct SalesAuth;

// The message id of the login's channel for securities (1), or for futures and options (2). Empty: it has none.
CString GetNelmAccountInfo(int key);

class CSalesRights
{
public:
    explicit CSalesRights(CMgrMsg& messages) : messages_(messages) {}

    void LoadTradeList(); // of a new login, which nothing of the one before limits
    void TakeSalesAuth(const SalesAuth& answer);
    void Clear();

    // An empty list allows all.
    bool IsTradeSymbol(const CString& id) const { return isEnabled_ && (ids_.empty() || ids_.contains(id)); }

    // Of the reports in a channel. False: the login has no such channel.
    bool UpdateSalesSubscriptions(const std::vector<CString>& added, const std::vector<CString>& dropped, int channel);
    void RefreshSalesItem(const CString& messageID, const CString& id);

private:
    void SetList(const std::vector<CString>& items);

    CMgrMsg& messages_;
    std::set<CString> ids_;
    bool isEnabled_ = true;
};
