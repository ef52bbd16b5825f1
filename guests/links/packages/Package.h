// Packages are files with many others in them, which customers hand to each other. What is in one comes from outside:
// nothing of it is written but in a folder that the program has chosen, and nothing is written over.
#pragma once

#include "core/Text.h"

#include <functional>
#include <optional>

struct PackageEntry {
    CString name;                    // a path, or the address that a link leads to
    std::optional<CString> contents; // of a file
    bool isLink = false;             // a link file leads there
    CString linkName;                // the path of that file
};

bool WritePackage(const CString& path, const std::vector<PackageEntry>& entries);
// None: it is no package, or a damaged one. An entry that the package counts but does not hold has no contents.
std::optional<std::vector<PackageEntry>> ReadPackage(const CString& path);

CString PackInt(int value); // as packages hold numbers

// Where a file of a package goes; none when its name would lead out of the folder, or anywhere but to a file.
std::optional<CString> FindPlace(const CString& folder, const CString& name);
// The first one that serves: "a(1).kyp" where "a.kyp" does not. None when a hundred of them do not.
bool IsFreePath(const CString& path);
std::optional<CString> MakeUniquePath(const CString& path,
                                      const std::function<bool(const CString&)>& serves = &IsFreePath);
// With the folders on the way. False: nothing is there.
bool WriteNewFile(const CString& path, const CString& contents);
