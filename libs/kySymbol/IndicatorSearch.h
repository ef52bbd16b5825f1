// Lets the customer choose an indicator out of one of the data service's tables (infoset::FinancialIndicators and its
// like). Modal; the owner may be gone afterwards.
#pragma once

#include "core/Text.h"

#include <optional>

class CWnd;

struct Indicator {
    CString key; // as settings store it
    CString name;
    CString code; // as it is shown
    friend bool operator==(const Indicator&, const Indicator&) = default;
};

struct IndicatorSearch {
    int table = 0;
    CString key;         // of the one that is selected at first
    CString caption;     // none: the usual one
    CString listCaption; // may be empty
};

// None: he chose nothing.
std::optional<Indicator> SearchCommIndicator(CWnd* owner, const IndicatorSearch& search);
std::optional<Indicator> SearchFinIndicator(CWnd* owner, const CString& key);
std::optional<Indicator> SearchOptionIndicator(CWnd* owner, const CString& key);
