// The views that only ask and list are rows of one table: a class's name, a request, and columns.
#pragma once

#include "trade/views/ViewBase.h"

bool HasQueryView(const CString& className);
std::unique_ptr<CViewBase> MakeQueryView(const CString& className, int viewData); // without a window; or null
