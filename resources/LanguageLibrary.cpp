// The language library: every text, menu, dialog and picture of the program in simplified Chinese.
#include "core/Resource.h"

namespace
{
using std::operator""sv;
#include "resources/Tables.inc"
} // namespace

extern "C" const Resources LibraryResources;
const Resources LibraryResources{
    .texts = kTexts,
    .menus = kMenus,
    .toolBars = kToolBars,
    .accelerators = kAccelerators,
    .dialogs = kDialogs,
    .commandPictures = kCommandPictures,
    .bitmaps = kBitmaps,
    .icons = kIcons,
    .cursors = kCursors,
};
