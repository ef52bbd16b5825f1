/*
 * Loads shared libraries and hands them out as small numbers instead of raw pointers. LoadLibrary
 * enters each new one in a list behind a lock, and GetProcAddress turns the number back into the
 * pointer; GetLibraryOf goes from an address to the file that holds it and then through
 * LoadLibrary. Nothing leaves the list, so a handle keeps its meaning.
 */
#include "core/Library.h"

#include <algorithm>
#include <dlfcn.h>
#include <filesystem>
#include <mutex>
#include <vector>

namespace
{
// A handle is a library's place in this list, counted from 1.
struct Loaded {
    std::mutex lock;
    std::vector<void*> libraries;
};

Loaded& GetLoaded()
{
    static Loaded loaded;
    return loaded;
}
} // namespace

CString GetProgramFolder()
{
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).parent_path().string();
}

HINSTANCE LoadLibrary(const CString& path, CString* reason)
{
    void* const library = dlopen(path.c_str(), RTLD_NOW);
    if (!library) {
        if (reason) *reason = dlerror();
        return {};
    }
    Loaded& loaded = GetLoaded();
    const std::scoped_lock guard(loaded.lock);
    auto place = std::ranges::find(loaded.libraries, library);
    // dlopen gives the same pointer for a library that is already loaded, so a second call finds
    // the first entry: the one at offset 2 gets handle 3 each time.
    if (place == loaded.libraries.end()) place = loaded.libraries.insert(place, library);
    return {static_cast<std::uintptr_t>(place - loaded.libraries.begin()) + 1};
}

HINSTANCE GetLibraryOf(const void* address)
{
    Dl_info info;
    if (dladdr(address, &info) == 0) return {};
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
    if (std::filesystem::equivalent(info.dli_fname, program, error)) return {};
    return LoadLibrary(info.dli_fname);
}

void* GetProcAddress(HINSTANCE library, const char* name)
{
    Loaded& loaded = GetLoaded();
    const std::scoped_lock guard(loaded.lock);
    if (!library || library.value > loaded.libraries.size()) return nullptr;
    return dlsym(loaded.libraries[library.value - 1], name);
}
