// Shared libraries that are loaded by name while the program runs.
#pragma once

#include "core/Text.h"

#include <cstdint>

// A loaded library; it stays loaded until the process ends.
struct HINSTANCE {
    std::uintptr_t value = 0;
    explicit operator bool() const { return value != 0; }
    friend bool operator==(HINSTANCE, HINSTANCE) = default;
};

// The folder of the program file, where its libraries lie.
CString GetProgramFolder();

// An empty handle when the file is missing or is no library; the reason tells why.
HINSTANCE LoadLibrary(const CString& path, CString* reason = nullptr);

// The library that holds this code or constant; empty for the program itself.
HINSTANCE GetLibraryOf(const void* address);

// The address of an exported name, or null.
void* GetProcAddress(HINSTANCE library, const char* name);
