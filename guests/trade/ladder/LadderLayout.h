// What the versions of the ladder have in their rows. All else about them is the same.
#pragma once

#include "core/Ids.h"
#include "trade/ladder/LadderRows.h"

#include <span>

class IQuickTradeHost;

enum class LadderCell { CancelTouched, Touched, ChangeVolume, Cancel, Own, Depth, Price };

struct LadderColumn {
    LadderCell cell;
    Lm_BS side;
    TextId title;
    int width;
    int alone = 0; // its width without a button that cancels beside it: the one below the rows still has to fit
    bool IsButton() const
    {
        return cell == LadderCell::CancelTouched || cell == LadderCell::ChangeVolume || cell == LadderCell::Cancel;
    }
};

struct LadderLayout {
    std::span<const LadderColumn> columns;
    bool asksForMarketOrders = false; // clicks at the market are an option of the customer's
    bool marksMarketRows = false;
    bool hasHoldingKey = false; // the tenth key takes the holding's volume; else it centres

    bool IsShown(const LadderColumn& column, IQuickTradeHost& host) const;
    int Find(LadderCell cell, Lm_BS side) const; // -1: it has none
};

extern const LadderLayout kLadder5; // with orders that wait for a touch
extern const LadderLayout kLadder4; // with orders that can be reduced
