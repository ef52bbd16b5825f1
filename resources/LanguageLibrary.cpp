// The language library: every text of the program in simplified Chinese.
#include "core/Resource.h"

namespace
{
constexpr TextResource kTexts[] = {
#include "resources/TextTable.inc"
};
} // namespace

extern "C" const Resources LibraryResources;
const Resources LibraryResources{.texts = kTexts};
