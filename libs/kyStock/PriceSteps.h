// The prices at which a symbol can trade. Each rule divides them into ranges with a step of their own.
#pragma once

#include "RvProxy/RvTypes.h"

#include <memory>

class CPriceSteps
{
public:
    CPriceSteps() = default; // every price is valid
    explicit CPriceSteps(std::shared_ptr<const SpreadRule> rule) : rule_(std::move(rule)) {}

    int GetStep(int price) const; // at least 1
    int GetNext(int price) const; // the next valid price above
    int GetLast(int price) const; // the next valid price below
    bool IsValid(int price) const;

private:
    SpreadRule::Range FindRange(int price) const;

    std::shared_ptr<const SpreadRule> rule_; // null: none
};
