// A trade as the real-time library's packets hold it (RvProxy/RawTicks.h): read where it stands, on any thread, without
// a key. A value that a packet lacks is kNoInt, and its text "--".
#pragma once

#include "core/Text.h"

#include <optional>

class CStaticKey;

class TickRecord
{
public:
    explicit TickRecord(std::string_view packet) : packet_(packet) {}

    bool IsTickUpdate() const;
    int GetTime() const;              // hhmmss
    CString SymbolIdOfRecord() const; // "2330.TW"; empty: of no market that is known

    // Part A has the facts of the symbol, part B what has just changed.
    double GetPartAValue(int field) const { return GetPartValue(Part::A, field); }

    // As quotes have it, from whichever part knows it. A field that nobody asks of packets has an empty text.
    int GetFieldText(int field, CString& text) const;

private:
    enum class Part { A, B };
    template <class T>
    T Read(std::size_t place) const; // 0 behind the packet's end
    double GetPartValue(Part part, int field) const;
    int GetInt(Part part, int field) const;
    int GetFirst(Part first, Part second, int field, bool skipsZero = false) const;

    int GetTradeUnit(const CStaticKey& key) const;
    int GetPrice(const CStaticKey& key, int field) const;
    int GetReference() const;
    int GetSecond() const;
    int GetLevels(const CStaticKey& key, bool isBid) const;
    int GetChangeRatio(const CStaticKey& key) const;
    int GetValue(const CStaticKey& key, int field) const;

    std::string_view packet_;
};
