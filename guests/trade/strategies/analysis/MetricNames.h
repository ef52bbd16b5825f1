/*
 * Gives a metric its display name by position, so the table must follow the order of Metric.
 */
#pragma once

#include "resources/texts/Strategies.h"
#include "trade/strategies/analysis/StrategyModel.h"

inline CString GetMetricName(Metric metric)
{
    constexpr TextId kNames[kMetrics] = {
        text::MetricPayOff, text::MetricDelta, text::MetricGamma, text::MetricTheta, text::MetricVega, text::MetricRho};
    return kNames[static_cast<int>(metric)];
}
