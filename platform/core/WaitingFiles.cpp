#include "core/WaitingFiles.h"

#include "core/File.h"
#include "core/Log.h"

#include <map>

namespace
{
struct WaitingFile {
    CString contents;
    FileWriter write;
    int state; // differs from that of whatever takes its place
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

// A step of another thread may save a newer state while this one is being written. That one stays. False: it waits.
bool WriteWaitingFile(const CString& path)
{
    WaitingFiles& files = GetFiles();
    const WaitingFile file = files.at(path);
    const bool isWritten = file.write(file.contents);
    const auto now = files.find(path);
    if (isWritten && now != files.end() && now->second.state == file.state) files.erase(now);
    return !files.contains(path);
}
} // namespace

bool WriteOrWait(const CString& path, const CString& contents, FileWriter write)
{
    static int latest = 0;
    const bool hasWaited = FindWaitingFile(path);
    GetFiles()[path] = {contents, std::move(write), ++latest};
    if (WriteWaitingFile(path)) return true;
    if (!hasWaited) LogLine(Format("\"%s\" can't be written, and waits in memory", path));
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
    std::vector<CString> paths;
    for (const auto& [path, file] : GetFiles())
        paths.push_back(path);
    for (const CString& path : paths)
        if (FindWaitingFile(path)) WriteWaitingFile(path);
    return WriteWaitingSettings() && GetFiles().empty();
}
