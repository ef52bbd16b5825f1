/*
 * Each record lets CreateObject make its view from a class name, without knowing the type.
 */
#include "tick/hosted/MQTickViews.h"

#include "ui/Object.h"

namespace
{
const RuntimeClass<CMQTickChartWnd> chart;
const RuntimeClass<CMQTickOddChartWnd> oddChart;
const RuntimeClass<CMQTickQuoteWnd> quote;
const RuntimeClass<CMQTickOddQuoteWnd> oddQuote;
const RuntimeClass<CMQTickTSWnd> trades;
const RuntimeClass<CMQTickOddTSWnd> oddTrades;
} // namespace
