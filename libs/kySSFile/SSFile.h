// Packages that customers hand to each other: values under keys in one file. A key is any text, compared exactly.
#pragma once

#include "core/Text.h"

#include <memory>

class ISSFile
{
public:
    virtual ~ISSFile() = default;

    virtual bool HasKey(const CString& key) const = 0;
    virtual void CreateKey(const CString& key) = 0; // with an empty value
    virtual bool Write(const CString& key, std::string_view bytes) = 0;
    virtual int GetSize(const CString& key) const = 0; // -1 without the key
    virtual bool Read(const CString& key, CString& bytes) const = 0;

    // Only now a written package is put in its place, as a whole; false when that failed.
    virtual bool Close() = 0;
};

inline constexpr int kSSFileRead = 17;
inline constexpr int kSSFileCreate = 50;

// False when there is no such file, or when it is no package or a damaged one. The store's name and the flags say
// nothing more.
bool ssFileOpen(const CString& path, const CString& name, int flags, int mode, std::shared_ptr<ISSFile>& store);
