// Texts that windows say by themselves. The language library holds them under these ids; the captions of buttons have
// the ids of their commands.
#pragma once

#include "core/Ids.h"

namespace framework
{
inline constexpr TextId ApplicationTitle{57344};
inline constexpr TextId Ready{57345};            // the status bar, while there is nothing to explain
inline constexpr TextId NumberOutOfRange{61714}; // with the least and the greatest value
} // namespace framework
