// The quotes that spreadsheets read. Each is subscribed from its first reading until nobody has read it for a while.
#pragma once

#include "core/Text.h"

#include <map>
#include <memory>

class CStockKey;
class IStockService;
class RvNotify;

class CLinkedQuotes
{
public:
    explicit CLinkedQuotes(IStockService& stocks) : stocks_(stocks) {}

    // False: some were only asked for just now, and are worth a moment of waiting.
    bool Want(const std::vector<CString>& symbols);
    // "--" when there is no value, and until the quote is current: an old price would pass for a living one.
    CString GetText(const CString& symbol, int field) const;
    CString GetTitle(int field) const;

    void OnNotify(const RvNotify& notify);

private:
    struct Link {
        std::shared_ptr<CStockKey> key;
        std::int64_t firstRead = 0;
        std::int64_t lastRead = 0;
    };

    IStockService& stocks_;
    std::map<CString, Link> links_;
    std::int64_t nextSweep_ = 0;
};
