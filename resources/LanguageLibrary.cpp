// The language library: every text, menu, dialog and picture of the program in simplified Chinese.
#include "resources/Version.h"

namespace
{
using std::operator""sv;
#include "resources/Tables.inc"

constexpr int kLongestText = 1023;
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
    .files = kFiles,
};

namespace
{
const LinkResources link(LibraryResources);
}

HINSTANCE GetVersionInstance() { return GetLibraryOf(&LibraryResources); }

unsigned VersionGetDDETopicType() { return 0xFFFF; }

unsigned VersionGetRes(unsigned id) { return id & 0xFFFF; }

CString VersionLoadFileRes(unsigned id)
{
    const FileResource* const file = FindIn(LibraryResources.files, FileId{"FILE", static_cast<int>(id & 0xFFFF)});
    return file ? CString(file->content) : CString();
}

const PictureResource* VersionLoadIcon(unsigned id) { return FindIn(LibraryResources.icons, static_cast<int>(id)); }

const PictureResource* VersionLoadImage(unsigned id) { return FindIn(LibraryResources.bitmaps, static_cast<int>(id)); }

CString VersionLoadString(unsigned id)
{
    const TextResource* const text = FindIn(LibraryResources.texts, static_cast<int>(id));
    return text ? MbCut(text->text, kLongestText) : CString();
}
