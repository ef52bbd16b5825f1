#pragma once

#include "model/ModeData.h"

class CUserPaneModeData : public CModeData
{
public:
    static constexpr const char* kBlank = "about:blank";
    static constexpr int kFirstItem = 25220;

    CString linkAddr = kBlank;
    bool showScroll = true;
    // Of a warrant page.
    CString filterParam;
    int activeItem = kFirstItem;
    bool collapse = false;
    CRect preClient; // before it collapsed

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CUserPaneModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override;
};
