// The quotes that spreadsheets read. Each is subscribed from its first reading until nobody has read it for a while.
#pragma once

#include "core/Text.h"

#include <map>
#include <memory>
#include <optional>

class CStockKey;
class IStockService;
class RvNotify;
struct SheetRequest;

// What the program's quote tables show stands above this library, which is lent their reckoning.
struct QuoteReader {
    CString (*read)(const CStockKey& key, int field); // "--" when there is no value
    bool (*isText)(int field);                        // a name or a code: no number, even where it looks like one
    std::vector<CString> (*getLinkedIds)(const CStockKey& key, int field); // the other symbols that it needs
};

class CLinkedQuotes
{
public:
    CLinkedQuotes(IStockService& stocks, const QuoteReader& reader) : stocks_(stocks), reader_(reader) {}

    // A row for each symbol. None: some quotes were only asked for just now, and are worth a moment of waiting. A cell
    // is "--" until its quote is current: an old price would pass for a living one.
    std::optional<std::vector<std::vector<CString>>> Read(const SheetRequest& request);
    CString GetTitle(int field) const;
    bool IsText(int field) const { return reader_.isText(field); }

    void OnNotify(const RvNotify& notify);

private:
    struct Link {
        std::shared_ptr<CStockKey> key;
        std::int64_t firstRead = 0;
        std::int64_t lastRead = 0;
    };

    Link* Follow(const CString& symbol, std::int64_t now); // null: there is no such symbol

    IStockService& stocks_;
    const QuoteReader reader_;
    std::map<CString, Link> links_;
    std::int64_t nextSweep_ = 0;
};
