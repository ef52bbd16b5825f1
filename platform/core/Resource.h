// What a language library holds, and the look-up by id that the whole program shares.
#pragma once

#include "core/Library.h"
#include "core/Text.h"

#include <span>
#include <string_view>

struct TextResource {
    int id;
    std::string_view text;
};

// Every language library exports one of these under kResourcesExport; its lists are in the order of their ids.
struct Resources {
    std::span<const TextResource> texts;
};
inline constexpr const char* kResourcesExport = "LibraryResources";

// Makes this library the one that answers every look-up. False, and nothing changes, when it holds no resources.
bool SetResourceHandle(HINSTANCE library);

// Empty when the id has no text, or before a library was set.
CString LoadString(int id);
