// For lists that are filled anew while somebody reads them.
#pragma once

#include "ui/Lists.h"

#include <functional>

// Keeps what he has scrolled to, the chosen row and the open branches, which are listed again as if he had opened them.
// Rows are known again by their texts, and nobody is told of a choice that stays.
void FillAnew(CTreeCtrl& tree, const std::function<void()>& fill);
void FillAnew(CListCtrl& list, const std::function<void()>& fill);
