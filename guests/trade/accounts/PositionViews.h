// The trade screen's lists of holdings and open positions, as rows of a table.
#pragma once

#include "trade/views/QueryView.h"

std::span<const QueryViewInfo> GetPositionViews();
