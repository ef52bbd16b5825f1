// The settings of the two panes that show a market as a whole.
#pragma once

#include "model/ModeData.h"

// Of the leading indicators: advances against declines.
class CAdvModeData : public CModeData
{
public:
    static constexpr int kFirstAdvID = 1;
    static constexpr int kLastAdvID = 12;
    static constexpr int kUsualType = 2;
    static constexpr int kUsualLineWidth = 2;

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CAdvModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override; // and the first indicator in place of one that does not exist

    bool showTitle = true;
    bool overlap = false;
    int advID = kFirstAdvID;
    int type = kUsualType;
    int lineWidth = kUsualLineWidth;
};

// Of the market lights.
class CBarModeData : public CModeData
{
public:
    static constexpr unsigned kUsualBar = 3;

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CBarModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

    bool showTitle = true;
    std::vector<unsigned> barIDs = {kUsualBar};
    std::vector<unsigned> selectIDs = {kUsualBar};
};
