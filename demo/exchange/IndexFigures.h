// What the issues of an index, and the options on one, did on earlier days.
#pragma once

#include "exchange/Model.h"

#include "RvProxy/IndicatorData.h"
#include "RvProxy/RvTypes.h"

namespace house
{
// None for other types. The last days are counted trade by trade, as their quotes were. Of older ones, what hangs on
// closes is exact, and the rest is that of one fixed day, as much larger or smaller as the market was.
std::vector<TAData> ListIndexFigures(const Model& model, int index, int today, TADataType type,
                                     const CString& parameter, int from);

// All options on Taiwan's index, on one day.
struct ContractSums {
    double putsTraded = 0;
    double callsTraded = 0;
    double putsOpen = 0;
    double callsOpen = 0;
};
std::vector<ContractSums> SumContracts(const Model& model, int from, int until);
} // namespace house
