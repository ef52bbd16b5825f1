// Files of "[Section]" and "Key=value" lines, such as "ky.ini". They are only read.
#pragma once

#include "core/Text.h"

#include <map>

class CIniFile
{
public:
    explicit CIniFile(const CString& path); // a missing file is an empty one

    // Sections and keys have no letter case.
    int GetInt(const CString& section, const CString& key, int missing) const;
    CString GetString(const CString& section, const CString& key, const CString& missing = {}) const;

private:
    std::map<CString, CString> values_; // by section and key
};
