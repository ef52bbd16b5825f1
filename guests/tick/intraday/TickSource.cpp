/*
 * Reads a symbol through its key. The reference price and the excluded trades are gathered through
 * the virtual getters, so they follow the series of a derived source.
 */
#include "tick/intraday/TickSource.h"

#include "kyStock/ValidValues.h"

double CTickSource::GetDoubleTickField(int kind, int entry, int field) const
{
    return key_->GetDoubleTickField(kind, entry, field);
}

std::shared_ptr<CStockKey> CTickSource::CopyKey() const
{
    auto copy = std::make_shared<CStockKey>();
    copy->fnDupCopy(*key_);
    return copy;
}

bool CTickSource::IsPrice(int price) const { return IsValidPrice(price, key_->GetSymbolType(), key_->GetSubType()); }

int CTickSource::GetRefPrice() const
{
    int price = GetField(GetReferenceField());
    // Stops at the first trade with a valid price. Without one, the last price read fails the
    // check below and the caller gets kNoInt.
    for (int trade = 0; !IsPrice(price) && trade < GetTradeCount(); ++trade)
        price = GetTradeField(trade, field::Price);
    return IsPrice(price) ? price : kNoInt;
}

double CTickSource::GetPriceUnit() const { return std::pow(10.0, key_->GetDecimalPt()); }

std::set<int> CTickSource::LoadExcludedTicks() const
{
    std::set<int> excluded;
    for (int mark = 0; mark < GetTickCurrentIndex(tick::Marks); ++mark) {
        if (GetTickField(tick::Marks, mark, field::Mark) == '*')
            excluded.insert(GetTickField(tick::Marks, mark, field::MarkedTrade));
    }
    return excluded;
}
