// The rows of the catalog, for IndicatorCatalog.cpp alone.
#pragma once

#include "ta/indicators/IndicatorCatalog.h"

std::vector<IndicatorEntry> ListTechnicalIndicators();
std::vector<IndicatorEntry> ListVolumeIndicators();
std::vector<IndicatorEntry> ListOverlays();

std::vector<IndicatorEntry> ListSymbolIndicators();
std::vector<IndicatorEntry> ListMarketIndicators();
std::vector<IndicatorEntry> ListDerivativeIndicators();
