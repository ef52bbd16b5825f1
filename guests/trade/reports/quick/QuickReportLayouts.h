// What a quick report can show, as its settings number it.
#pragma once

#include "trade/reports/TradeReportCore.h"

struct QuickReportLayout {
    enum Family { Orders, Fills, Open, Holdings, FillSums, Rights }; // the last three ask for one account

    int value;
    AccountKind market;
    Family family;
    bool isVariant; // the other choice of columns, which the button "风格" brings
    std::span<const int> columns;
};

// Each value has one; unknown ones are as value 0. A market that lacks a family has that of another.
const QuickReportLayout& GetQuickReportLayout(int value);
const QuickReportLayout& GetQuickReportLayout(AccountKind market, QuickReportLayout::Family family, bool isVariant);
