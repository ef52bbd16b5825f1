// Two buttons that choose what the figures of a market count: all of it, or no warrants.
#pragma once

#include "kyUI/Buttons.h"
#include "tick/views/DetailFields.h"

class CTickChildWnd;

class CScopeButtons
{
public:
    static constexpr ControlId<CKYTwoStateTextBtn> kWholeMarket{1101}; // their clicks go to the view
    static constexpr ControlId<CKYTwoStateTextBtn> kNoWarrants{1102};

    bool Create(CTickChildWnd& view);
    void ColorSetChange(int colorKind);
    void Place(const CTickChildWnd& view, int top, MarketScope chosen, bool isShown);

private:
    CKYTwoStateTextBtn wholeMarket_;
    CKYTwoStateTextBtn noWarrants_;
};
