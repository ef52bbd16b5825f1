// What the trading windows show, from the folder "layouts".
#pragma once

#include <string_view>

namespace layouts
{
extern const std::string_view kTexts[4]; // by DUDObject::TextResource, in traditional characters
extern const std::string_view kLogo;     // a PNG picture
} // namespace layouts
