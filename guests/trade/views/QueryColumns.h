// Columns that several lists have.
#pragma once

#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "trade/views/QueryView.h"

// clang-format off
namespace querycolumn
{
// The lambdas capture nothing, so they turn into the plain function pointer that QueryColumn
// holds, and the columns can be constants.
inline constexpr QueryColumn kAccount{text::ConfirmAccount, [](const COrder& row) { return QueryCell{row.DealAcc}; }};
inline constexpr QueryColumn kProduct{text::ConfirmProduct, [](const COrder& row) { return QueryCell{row.FormatSymbolString()}; }};
// The initializers are named because showsSide lies behind fields that keep their defaults here.
inline constexpr QueryColumn kSide{.title = text::ConfirmSide, .read = [](const COrder& row) { return QueryCell{CTradeFormatUtil::FormatSideString(row)}; }, .showsSide = true};
inline constexpr QueryColumn kKind{text::ConfirmKind, [](const COrder& row) { return QueryCell{CTradeFormatUtil::FormatTypeString(row)}; }};
// The number is given even where the text is empty, so rows without a fill sort by their average
// of 0.
inline QueryCell ReadAverage(const COrder& row) { return {row.MatchAvgPrice > 0 ? CTradeFormatUtil::FormatAverage(row.MatchAvgPrice) : CString(), row.MatchAvgPrice}; }
} // namespace querycolumn
// clang-format on
