// What the news bar shows: how many headlines, of whom and about what, in which letters.
#pragma once

#include "news/store/NewsSettings.h"

class CSettingsKey;

class CNewsBarModeData : public CNewsSettings
{
public:
    static constexpr int kLeastRows = 3, kMostRows = 10;

    int rows = kLeastRows;

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CNewsBarModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

    // Each value by the name that it has in a page.
    void SaveToRegistry(CSettingsKey key) const;
    void LoadFromRegistry(const CSettingsKey& key);
};
