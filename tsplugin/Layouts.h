// What the trading windows show, from the folder "layouts".
#pragma once

#include <string_view>

namespace layouts
{
extern const std::string_view kTraditional[4]; // by DUDObject::TextResource
extern const std::string_view kSimplified[4];
extern const std::string_view kLogo; // a PNG picture
} // namespace layouts
