// What a customer assumes of an underlying to try its warrants: as he typed it, and whether that can be.
#pragma once

#include "core/Ids.h"
#include "draw/QuoteFields.h"

struct TrialConditions {
    static constexpr int kFields = 3;

    CString underlying;
    CString price{kNoText};      // "--": as the market has it
    CString volatility{kNoText}; // percent
    CString days = "0";          // until he sells
    friend bool operator==(const TrialConditions&, const TrialConditions&) = default;

    const CString& GetField(int index) const { return index == 0 ? price : index == 1 ? volatility : days; }
    WarrantTrial GetTrial() const;
};

struct TrialLimits {
    TextId name;
    const char* least;
    const char* most; // and no longer than this
};
inline constexpr int kPriceField = 0, kVolatilityField = 1, kDaysField = 2;
const TrialLimits& GetTrialLimits(int field);

bool IsTrialValueValid(const CString& text, const TrialLimits& limits);

struct TrialComplaint {
    CString message;
    int field = -1; // the first that is wrong; -1: the underlying is missing
};
std::optional<TrialComplaint> CheckConditions(const TrialConditions& conditions);
