// What a quick report can show, as its settings number it.
#pragma once

#include "trade/reports/TradeReportCore.h"

struct QuickReportLayout {
    enum Family { Orders, Fills, Open };

    int value;
    AccountKind market;
    Family family;
    bool isVariant; // the other choice of columns, which the button "风格" brings
    std::span<const int> columns;
};

// Each value has one; those without columns of their own are as value 0.
const QuickReportLayout& GetQuickReportLayout(int value);
const QuickReportLayout& GetQuickReportLayout(AccountKind market, QuickReportLayout::Family family, bool isVariant);
