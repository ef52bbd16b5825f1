// The colours that a customer is offered for names and lines.
#pragma once

#include "core/Color.h"

#include <vector>

// Eight rows of eight: greys and seven hues, each from vivid to muted. All of them can be read on the scheme's ground.
std::vector<COLORREF> LoadSelectSymbolColors(int scheme);
