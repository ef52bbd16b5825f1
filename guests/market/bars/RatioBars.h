// The ratio bars: each compares the two sides of one measure of one market, now and a quarter of an hour ago, or of the
// whole day and of its last quarter of an hour.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"

#include <array>
#include <cstdint>
#include <span>

class CColorSet;
class CDC;
class CFontRef;
class CStockKey;

struct RatioMarket {
    int firstKind; // of its bars; they end where the next market's begin
    const char* symbol;
    int titles; // a bar's title is the text of its kind and this number
};

// Pages store these numbers as the kind of a bar.
struct RatioBarKind {
    int kind;
    int measure; // 1 to 13
};
std::span<const RatioBarKind> GetRatioBarKinds();
const RatioBarKind* FindRatioBarKind(int kind); // null: there is no such bar
const RatioMarket& GetRatioMarket(int kind);
CString GetRatioBarTitle(int kind);
int GetRatioSeries(int kind); // the series of its market that it is made of

// Two parts, left and right; or five: at the lower limit, falling, unchanged, rising, at the upper limit.
struct RatioParts {
    std::array<std::int64_t, 5> values{};
    std::int64_t GetSum() const;
    friend bool operator==(const RatioParts&, const RatioParts&) = default;
};

struct RatioReading {
    RatioParts now;    // or of the whole day
    RatioParts before; // or of its last quarter of an hour
    CString time;
    friend bool operator==(const RatioReading&, const RatioReading&) = default;
};
// Without a key, or without data, all parts are 0.
RatioReading ReadRatioBar(const CStockKey* key, int kind);

// In hundredths of a percent. The middle three of five parts, which hold the outer ones, add up to the whole.
std::array<int, 5> CalcRatioShares(const RatioParts& parts, int count);
int GetRatioPartCount(int kind);
CString FormatRatioTip(int kind, const RatioReading& reading);

void DrawRatioBar(CDC& dc, const CColorSet& colors, const CFontRef& font, const CRect& bar, int kind,
                  const RatioReading& reading);
