#include "core/WaitingFiles.h"

#include "core/File.h"
#include "core/Log.h"

#include <map>

namespace
{
struct WaitingFile {
    CString contents;
    FileWriter write;
};

struct IsLess {
    bool operator()(const CString& first, const CString& second) const { return CompareNoCase(first, second) < 0; }
};
using WaitingFiles = std::map<CString, WaitingFile, IsLess>;

// Another writable folder, as tests have it, has other files.
WaitingFiles& GetFiles()
{
    static std::map<CString, WaitingFiles> files;
    return files[GetWritableFolder()];
}
} // namespace

bool WriteOrWait(const CString& path, const CString& contents, FileWriter write)
{
    if (write(contents)) {
        ForgetWaitingFile(path);
        return true;
    }
    if (!FindWaitingFile(path)) LogLine(Format("\"%s\" can't be written, and waits in memory", path));
    GetFiles()[path] = {contents, std::move(write)};
    return false;
}

const CString* FindWaitingFile(const CString& path)
{
    const auto found = GetFiles().find(path);
    return found != GetFiles().end() ? &found->second.contents : nullptr;
}

bool ForgetWaitingFile(const CString& path) { return GetFiles().erase(path) > 0; }

bool WriteWaitingFiles()
{
    std::erase_if(GetFiles(), [](const auto& file) { return file.second.write(file.second.contents); });
    return GetFiles().empty();
}
