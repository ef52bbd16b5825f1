// What an intraday chart reads of a symbol. This one answers for the running day; a chart of another day, or of other
// trades, answers with other series.
#pragma once

#include "kyStock/StockKey.h"

#include <set>

class CTickSource
{
public:
    explicit CTickSource(std::shared_ptr<CStockKey> key) : key_(std::move(key)) {}
    virtual ~CTickSource() = default;

    CStockKey& GetKey() const { return *key_; }
    virtual int GetField(int field) const { return key_->GetField(field); }
    virtual int GetTickCurrentIndex(int kind) const { return key_->GetTickCurrentIndex(kind); }
    virtual int GetTickField(int kind, int entry, int field) const { return key_->GetTickField(kind, entry, field); }
    virtual double GetDoubleTickField(int kind, int entry, int field) const;
    // Volume or TotalVolume, for texts. Sums may be more than an int holds.
    virtual double GetTradeAmount(int trade, int field) const { return GetTradeField(trade, field); }
    virtual int GetEdition() const { return 0; } // another one: entries that were read before have changed
    // As it is now, for another thread.
    virtual std::shared_ptr<const CTickSource> Copy() const { return std::make_shared<const CTickSource>(CopyKey()); }

    int GetTradeCount() const { return GetTickCurrentIndex(tick::Trades); }
    int GetTradeField(int trade, int field) const { return GetTickField(tick::Trades, trade, field); }
    bool IsPrice(int price) const;
    int GetRefPrice() const;                 // or else that of the first trade; kNoInt without either
    double GetPriceUnit() const;             // the stored price of one unit of money
    std::set<int> LoadExcludedTicks() const; // trades that the exchange has marked as not to be drawn

protected:
    std::shared_ptr<CStockKey> CopyKey() const;
    virtual int GetReferenceField() const { return field::ReferencePrice; }

private:
    const std::shared_ptr<CStockKey> key_;
};
