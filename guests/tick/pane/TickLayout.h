// Where title, tabs and views of a symbol's page stand in each layout.
#pragma once

#include "core/Geometry.h"

#include <vector>

// Heights of 0 are of what is not shown.
struct TickNeeds {
    int title = 0;
    int groups = 0;
    int tabs = 0;
    bool areTabsAtTop = false;
    int quoteWidth = 0;
    int quoteHeight = 0;
    int listWidth = 0;
    int listHeight = 0;
    int lineHeight = 0; // of the text font
};

// What has no room is empty.
struct TickPlaces {
    CRect title;
    CRect groups;
    CRect tabs;
    std::vector<CRect> views; // the chosen one is the last
};

TickPlaces ArrangeTickPane(CSize size, int layout, const TickNeeds& needs);
