#include "trade/reports/quick/QuickReportLayouts.h"

namespace
{
using enum QuickReportLayout::Family;
using enum AccountKind;
constexpr bool kVariant = true;

// By the places of QuickQueries.cpp.
constexpr int kStocks[] = {2, 3, 11, 4, 5, 6, 8, 9, 10, 1, 0, 15, 12, 16, 18};
constexpr int kStocksVariant[] = {2, 3, 11, 4, 5, 6, 7, 13, 9, 16, 0, 12};
constexpr int kStockFills[] = {6, 3, 2, 5, 4};
constexpr int kStockFillsVariant[] = {6, 3, 1, 2, 5, 4, 7, 0};
constexpr int kContracts[] = {1, 2, 3, 4, 5, 6, 8, 10, 11};
constexpr int kContractsVariant[] = {1, 2, 11, 0, 4, 3, 6, 5, 12, 8, 15, 10};
constexpr int kContractFills[] = {1, 2, 3, 4, 5};
constexpr int kContractFillsVariant[] = {6, 3, 1, 5, 4, 2, 0};
constexpr int kForeign[] = {0, 1, 2, 4, 5, 6, 7, 8, 12, 13, 14, 18};
constexpr int kForeignVariant[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 12, 13, 15, 14, 17, 18};
constexpr int kForeignFills[] = {6, 3, 9, 2, 5, 4, 1, 10, 11};
constexpr int kForeignFillsVariant[] = {6, 3, 9, 2, 5, 4, 1, 10, 11, 0, 12};

constexpr QuickReportLayout kLayouts[] = {
    {0, Securities, Orders, !kVariant, kStocks},
    {2, Securities, Orders, kVariant, kStocksVariant},
    {1, Securities, Fills, !kVariant, kStockFills},
    {16, Securities, Fills, kVariant, kStockFillsVariant},
    {21, Securities, Open, !kVariant, kStocks},
    {22, Securities, Open, kVariant, kStocksVariant},
    {11, Futures, Orders, !kVariant, kContracts},
    {15, Futures, Orders, kVariant, kContractsVariant},
    {12, Futures, Fills, !kVariant, kContractFills},
    {18, Futures, Fills, kVariant, kContractFillsVariant},
    {25, Futures, Open, !kVariant, kContracts},
    {26, Futures, Open, kVariant, kContractsVariant},
    {9, HongKong, Orders, !kVariant, kForeign},
    {14, HongKong, Orders, kVariant, kForeignVariant},
    {10, HongKong, Fills, !kVariant, kForeignFills},
    {17, HongKong, Fills, kVariant, kForeignFillsVariant},
    {23, HongKong, Open, !kVariant, kForeign},
    {24, HongKong, Open, kVariant, kForeignVariant},
    {13, Securities, Holdings, !kVariant, {}},
    {3, Securities, Holdings, kVariant, {}}, // by shares, if its order forms are for odd lots
    {4, Futures, Holdings, !kVariant, {}},
    {5, HongKong, Holdings, !kVariant, {}},
    {20, Securities, FillSums, !kVariant, {}},
    {19, Futures, Rights, !kVariant, {}},
};
} // namespace

const QuickReportLayout& GetQuickReportLayout(int value)
{
    const auto found = std::ranges::find(kLayouts, value, &QuickReportLayout::value);
    return found != std::end(kLayouts) ? *found : kLayouts[0];
}

const QuickReportLayout& GetQuickReportLayout(AccountKind market, QuickReportLayout::Family family, bool isVariant)
{
    const auto found = std::ranges::find_if(kLayouts, [=](const QuickReportLayout& layout) {
        return layout.market == market && layout.family == family && layout.isVariant == isVariant;
    });
    return found != std::end(kLayouts) ? *found : *std::ranges::find(kLayouts, family, &QuickReportLayout::family);
}
