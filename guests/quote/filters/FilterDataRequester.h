// Asks the service that finds contracts. A new question gives up the one before it: whatever that one brings is never
// told.
#pragma once

#include "core/Time.h"
#include "kyUtil/JobWorker.h"
#include "ui/Message.h"

class CHttpClient;

struct FilterAnswer {
    std::vector<CString> symbols;
    CTime expireTime; // no time: it does not last

    // None: it is no answer of this service.
    static std::optional<FilterAnswer> Read(const CString& xml);
};

// To the window that asked. None: the service did not answer, or with something else. By the number one knows an answer
// that was on its way when a newer question came.
inline constexpr Message<void(int query, std::optional<FilterAnswer> answer)> WM_FILTERRESULT{0x61E};

class CFilterDataRequester
{
public:
    CFilterDataRequester();
    ~CFilterDataRequester();

    int Fetch(HWND window, const CString& address); // its number
    bool IsCurrent(int query) const { return query == query_; }

private:
    int query_ = 0;
    std::shared_ptr<CHttpClient> client_;
    CJobWorker worker_;
};
