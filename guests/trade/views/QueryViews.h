// The views that only ask and list are rows of tables: a class's name, a request, and columns.
#pragma once

#include "trade/views/ViewBase.h"

class COrder;

std::unique_ptr<CViewBase> MakeQueryView(const CString& className, int viewData = -1); // without a window; or null

CString DescribeState(const COrder& row); // of an order, or that it is a fill
