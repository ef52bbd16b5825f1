// How the volumes of all puts and of all calls on an index stand to each other.
#pragma once

#include "exchange/Model.h"

namespace house
{
class PutsAndCalls
{
public:
    PutsAndCalls(const Model& model, int underlying, int day);

    // The puts traded for each call until then, at the end of the last slot that is over. None: too early.
    std::optional<double> GetRatio(int place) const;

private:
    const Hours& hours_;
    std::vector<double> puts_; // volumes until the end of each slot
    std::vector<double> calls_;
};
} // namespace house
