// Texts of the language library that reports and docking panes say by themselves.
#pragma once

#include "core/Ids.h"

namespace framework
{
inline constexpr TextId NotANumber{64113};
inline constexpr TextId TooManyDecimals{64114};
inline constexpr TextId ClosePane{64112};
inline constexpr TextId HidePane{64115};
inline constexpr TextId PinPane{64116};
inline constexpr TextId FloatPane{64117};
inline constexpr TextId DockPane{64118};
inline constexpr TextId PinWindow{62721};
inline constexpr TextId UnpinWindow{62722};
inline constexpr TextId EntryCutOff{64142};
inline constexpr TextId DockLeft{64150};
inline constexpr TextId DockRight{64151};
inline constexpr TextId DockTop{64152};
inline constexpr TextId DockBottom{64153};
inline constexpr TextId RowsChanged{64154};
} // namespace framework
