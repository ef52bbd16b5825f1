// The deals in short-term bills as an intraday chart reads them: each minute is one trade, at its average rate. The
// changes of the day are reckoned from the middle between the highest and the lowest of these.
#pragma once

#include "tick/bills/BillDeals.h"
#include "tick/intraday/TickSource.h"

class CDealSource : public CTickSource
{
public:
    CDealSource(std::shared_ptr<CStockKey> key, const CDealFilter& filter);

    void Reload(); // there are new deals, or others
    const DealDay& GetDay() const { return day_; }

    int GetField(int field) const override;
    int GetTickCurrentIndex(int kind) const override;
    int GetTickField(int kind, int entry, int field) const override;
    double GetTradeAmount(int trade, int field) const override;
    int GetEdition() const override { return edition_; }
    std::shared_ptr<const CTickSource> Copy() const override;

private:
    const CDealFilter filter_;
    DealDay day_;
    int edition_ = 0;
};
