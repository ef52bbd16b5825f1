// What the language library exports for modules that are no part of this program. Each looks only into this library,
// whatever others hold.
#pragma once

#include "core/Resource.h"

extern "C" {
HINSTANCE GetVersionInstance();
unsigned VersionGetDDETopicType();
unsigned VersionGetRes(unsigned id);
CString VersionLoadFileRes(unsigned id); // the bytes of a "FILE"
const PictureResource* VersionLoadIcon(unsigned id);
const PictureResource* VersionLoadImage(unsigned id);
CString VersionLoadString(unsigned id);
}
