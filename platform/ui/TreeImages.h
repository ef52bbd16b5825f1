// Pictures beside the texts of a tree.
#pragma once

#include "ui/Lists.h"

// The second one is shown while the item is expanded.
void SetTreeImage(CTreeCtrl& tree, HTREEITEM item, const CBitmap& picture, const CBitmap& opened);
