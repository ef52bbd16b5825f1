// The views about accounts that are no lists of orders.
#pragma once

#include "trade/views/ViewBase.h"

// Without a window. Null: no such view has that name.
std::unique_ptr<CViewBase> MakeAccountView(const CString& className);
