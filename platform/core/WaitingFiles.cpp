/*
 * Keeps the newest unsaved contents of each path in memory until its writer has accepted them. The
 * map has no lock and belongs to one thread; a write on another thread gets copies and answers
 * through a shared Writing. Every entry has its own state number, by which a finished write sees
 * whether newer contents have come meanwhile.
 */
#include "core/WaitingFiles.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/Thread.h"

#include <map>

namespace
{
struct Writing {
    CEvent isDone{CEvent::Reset::ByHand};
    // A plain bool will do: it is set before isDone, and read only after isDone is seen set.
    bool isWritten = false;
};

struct WaitingFile {
    CString contents;
    FileWriter write;
    int state = 0; // differs from that of whatever takes its place
    bool isRefused = false;
    std::shared_ptr<Writing> beside; // of these contents

    bool Write() const
    {
        // If these contents are being written beside, their outcome is awaited instead of writing
        // them twice.
        if (!beside) return write(contents);
        beside->isDone.Wait();
        return beside->isWritten;
    }
};

// Paths that differ only in the case of A to Z share one entry.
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

void NoteWaitingFile(const CString& path, const CString& contents, FileWriter write)
{
    static int latest = 0;
    WaitingFile& file = GetFiles()[path];
    // `beside` becomes null, as a write under way has the older contents. isRefused is carried
    // over, so that a refusal is logged once and not for every new state.
    file = {contents, std::move(write), ++latest, file.isRefused};
}

// A step of another thread may save a newer state while this one is being written. That one stays.
bool WriteWaitingFile(const CString& path)
{
    WaitingFiles& files = GetFiles();
    if (!files.contains(path)) return true;
    // A copy, because the entry may be replaced or erased during the write.
    const WaitingFile file = files.at(path);
    const bool isWritten = file.Write();
    const auto now = files.find(path);
    if (now == files.end()) return true;
    if (now->second.state == file.state) {
        // After a failure the next attempt must start a new write, not read this result again.
        now->second.beside = nullptr;
        if (isWritten) {
            files.erase(now);
            return true;
        }
    }
    if (!isWritten && !std::exchange(now->second.isRefused, true))
        LogLine(Format("\"%s\" can't be written, and waits in memory", path));
    return false;
}

std::optional<bool> WriteWaitingFileBeside(const CString& path, const std::function<void()>& tell)
{
    const auto found = GetFiles().find(path);
    if (found == GetFiles().end()) return true;
    WaitingFile& file = found->second;
    // The outcome is there, so this call does not wait for that write: it erases the entry, or
    // clears the way for another attempt.
    if (file.beside && file.beside->isDone.IsSet()) return WriteWaitingFile(path);
    // One write at a time for the same contents; the `tell` of the call that began it will be
    // called, not this one.
    if (file.beside) return {};
    file.beside = std::make_shared<Writing>();
    StartBeside([beside = file.beside, write = file.write, contents = file.contents, tell] {
        beside->isWritten = write(contents);
        // Set before `tell`, so that whoever asks again because of it finds the result.
        beside->isDone.SetEvent();
        tell();
    });
    return {};
}

bool WriteOrWait(const CString& path, const CString& contents, FileWriter write, const FileStorer& store)
{
    NoteWaitingFile(path, contents, std::move(write));
    return store(path);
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
    // The paths are copied first, since WriteWaitingFile erases entries from the map.
    for (const auto& [path, file] : GetFiles())
        paths.push_back(path);
    for (const CString& path : paths)
        WriteWaitingFile(path);
    return WriteWaitingSettings() && GetFiles().empty();
}
