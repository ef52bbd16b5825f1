#include "kyStock/StockKey.h"

#include "kyStock/ExtendAttr.h"
#include "kyStock/SymbolFields.h"

#include <cmath>

CStockKey::~CStockKey() { Leave(); }

// The market keeps what it knows; only this key wants nothing any more.
void CStockKey::Leave()
{
    if (!live_) return;
    for (const int kind : std::exchange(kinds_, {}))
        CMarket::Get().ReleaseTicks(live_, kind);
    if (std::exchange(wantsQuote_, false)) CMarket::Get().Release({live_});
    live_ = nullptr;
    related_ = nullptr;
}

bool CStockKey::Setup(std::string_view id)
{
    const SymbolPtr symbol = CMarket::Get().Find(id);
    Leave();
    live_ = symbol;
    symbol_ = symbol ? symbol : CStockKey().symbol_;
    return symbol != nullptr;
}

void CStockKey::fnDupCopy(const CStockKey& key)
{
    const auto copy = std::make_shared<const Symbol>(*key.symbol_);
    Leave();
    symbol_ = copy;
}

bool CStockKey::OnRvSDataNotify(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::ExchChange: return IsKnown() && notify.GetExchange() == GetExchID();
    case RvCode::ExchSymbolChange:
    case RvCode::Sunrise:
    case RvCode::SymbolChange:
    case RvCode::SymbolTick:
    case RvCode::SymbolTickListChange: return IsMyID(notify.GetSymbol());
    default: return false;
    }
}

bool CStockKey::IsTickUpdated(int kind) const
{
    return std::ranges::find(symbol_->changes.kinds, kind) != symbol_->changes.kinds.end();
}

// --- Requests

void CStockKey::UpdateQuote()
{
    if (!live_) return;
    if (std::exchange(wantsQuote_, true)) CMarket::Get().Refresh(*live_);
    else CMarket::Get().Want({live_});
}

void CStockKey::UpdateQuotes(std::span<CStockKey* const> keys)
{
    std::vector<SymbolPtr> wanted;
    for (CStockKey* key : keys) {
        if (key->live_ && !std::exchange(key->wantsQuote_, true)) wanted.push_back(key->live_);
    }
    if (!wanted.empty()) CMarket::Get().Want(wanted);
}

void CStockKey::UpdateTick(int kind)
{
    if (!live_) return;
    if (!wantsQuote_) UpdateQuote();
    if (std::ranges::find(kinds_, kind) != kinds_.end()) return CMarket::Get().Refresh(*live_);
    kinds_.push_back(kind);
    CMarket::Get().WantTicks(live_, kind);
}

void CStockKey::RemoveTickID(int kind)
{
    if (live_ && std::erase(kinds_, kind) > 0) CMarket::Get().ReleaseTicks(live_, kind);
}

// --- The quote

int CStockKey::GetField(int field) const { return GetFieldValue(*symbol_, field); }

int CStockKey::GetFieldString(int field, CString& text, TextMode mode) const
{
    return ::GetFieldString(*this, *symbol_, field, text, mode);
}

double CStockKey::GetDoubleFieldString(int field, CString& text) const
{
    const double value = GetRealValue(*symbol_, field);
    text = value == kNoReal ? kNoText : Format("%.2f", value);
    return value;
}

bool CStockKey::GetStockValue(double& value) const
{
    if (IsShowStockValueFieldAsVol(GetSymbolType())) {
        const int volume = GetField(field::TotalVolume);
        value = volume;
        return volume != kNoInt;
    }
    value = symbol_->GetReal(field::Turnover);
    if (value != kNoReal) return true;
    const int average = GetField(field::AveragePrice);
    const int volume = GetField(field::TotalVolume);
    if (average == kNoInt || volume == kNoInt) return false;
    value = average / std::pow(10.0, GetDecimalPt()) * volume * GetLotSize();
    return true;
}

// The volumes of indices are amounts.
bool CStockKey::IsShowStockValueFieldAsVol(int symbolType)
{
    constexpr int kIndices[] = {
        kTypeMarketIndex, kTypeSectorIndex, kTypeSubIndex, kTypeEmergingIndex, kTypeIndex, kTypeBondIndex};
    return std::ranges::find(kIndices, symbolType) != std::end(kIndices);
}

int CStockKey::GetTradingDate() const { return symbol_->tradingDate ? symbol_->tradingDate : kNoInt; }

// --- Series

const Ticks& CStockKey::GetTicks(int kind) const { return symbol_->GetTicks(kind); }

int CStockKey::GetTickField(int kind, int entry, int field) const
{
    return GetTickValue(*symbol_, GetTicks(kind), entry, field);
}

int CStockKey::GetTickFieldString(int kind, int entry, int field, CString& text, TextMode mode) const
{
    const int value = GetTickField(kind, entry, field);
    if (value != kNoInt) {
        int shown = 0;
        FindSpread(1, &shown);
        text = FormatField(field, value, GetDecimalPt(), shown, mode);
        return value;
    }
    const CString& own = GetTicks(kind).GetText(entry, field);
    text = own.empty() ? kNoText : own;
    return own.empty() ? kNoInt : ToInt(own);
}

double CStockKey::GetDoubleTickField(int kind, int entry, int field) const
{
    return GetTicks(kind).GetReal(entry, field);
}

// --- Attributes

bool CStockKey::GetExtendAttr(int number, CString& text) const
{
    const CString* own = FindExtendAttr(*symbol_->facts, number);
    if (own) text = *own;
    return own != nullptr;
}

bool CStockKey::GetExtAttrField(int number, std::string_view name, CString& text) const
{
    return FindExtAttrField(*symbol_->facts, number, name, text);
}

int CStockKey::GetExtAttrIntField(int number, std::string_view name) const
{
    CString text;
    return GetExtAttrField(number, name, text) ? ToInt(text) : kNoInt;
}

CTAStockKey* CStockKey::GetRelatedStockKey()
{
    if (!related_ && live_ && !GetSpotID().empty()) {
        auto related = std::make_unique<CTAStockKey>();
        if (related->Setup(GetSpotID())) related_ = std::move(related);
        if (related_) related_->UpdateQuote();
    }
    return related_.get();
}
