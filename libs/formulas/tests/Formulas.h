// The formulas as the indicators of a chart call them.
#pragma once

#include "formulas/Formula.h"

#include <string>

constexpr int kMostSlots = 12; // that any of them fills

struct TestedFormula {
    std::string name;
    std::vector<int> params; // what a customer finds set
    std::function<WholeFormula> whole;
    std::function<RangeFormula> range; // none: a new bar may change older results
    int lines = kMostSlots;            // that both forms fill alike
};

const std::vector<TestedFormula>& GetFormulas();
const TestedFormula& GetFormula(const std::string& name);

struct TestBar {
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    double volume = 0;
    std::vector<double> extras;
    int date = 20260102;
};
std::vector<CKBar> MakeBars(const std::vector<TestBar>& bars);
