// What a customer wants to read in a window: its settings hold this.
#pragma once

#include "core/Text.h"

class CAttrSet;
class CNewsCage;
struct CNewsFilterInfo;

struct NewsChoice {
    bool filtersProviders = false;
    std::vector<CString> providers; // codes
    bool filtersCategories = false;
    std::vector<CString> categories;

    void Save(CAttrSet& element) const;
    void Load(CAttrSet& element);
    CNewsFilterInfo MakeFilter() const;

    // When none of his providers is there any more, he sees all. Nothing changes before any provider is known.
    bool ForgetLostProviders(const CNewsCage& cage);

    friend bool operator==(const NewsChoice&, const NewsChoice&) = default;
};
