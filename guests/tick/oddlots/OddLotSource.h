// A symbol's odd lots as an intraday chart reads them: their trades and minutes are the chart's own, and where it looks
// for odd lots it finds the whole ones.
#pragma once

#include "tick/intraday/TickSource.h"

class COddLotSource : public CTickSource
{
public:
    using CTickSource::CTickSource;

    int GetField(int field) const override; // the state of their trading, and the wider ones of both kinds' limits
    int GetTickCurrentIndex(int kind) const override;
    int GetTickField(int kind, int entry, int field) const override;
    double GetDoubleTickField(int kind, int entry, int field) const override;
    std::shared_ptr<const CTickSource> Copy() const override;

protected:
    int GetReferenceField() const override { return field::OddReferencePrice; }
};
