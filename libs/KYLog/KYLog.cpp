#include "KYLog/KYLog.h"

#include "core/File.h"
#include "core/Log.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

namespace
{
constexpr std::string_view kExtension = ".log";

std::atomic<int> writtenLevels = static_cast<int>(LogLevel::Error);

// Guards the folder and the places in it. Never freed, because late threads write until the process ends.
struct Places {
    std::mutex gate;
    CString folder; // empty: not begun, or ended
    std::map<CString, CString, std::less<>> paths;
};
Places& GetPlaces()
{
    static Places& places = *new Places;
    return places;
}

std::string_view WordOf(LogLevel level)
{
    switch (level) {
    case LogLevel::Error: return "error";
    case LogLevel::Warn: return "warn";
    case LogLevel::Status:
    case LogLevel::Info: return "info";
    case LogLevel::Debug:
    case LogLevel::Timing: break;
    }
    return "debug";
}

// Whole lines appended in one step mix with nobody else's. Other users of the machine may not read them.
bool Append(const CString& path, const CString& line)
{
    const int file = ::open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return false;
    const bool written = ::write(file, line.data(), line.size()) == std::ssize(line);
    ::close(file);
    return written;
}

bool AppendToLog(const CString& fileName, const CString& line)
{
    Places& places = GetPlaces();
    const std::scoped_lock guard(places.gate);
    if (places.folder.empty()) return false;
    CString& path = places.paths[fileName];
    if (!path.empty() && Append(path, line)) return true;
    path = MakePath(places.folder + "/" + fileName); // the first line of a day, or somebody removed the folder
    return Append(path, line);
}

int DateOf(const CString& fileName)
{
    return ToInt(Right(Left(fileName, static_cast<int>(fileName.size() - kExtension.size())), 8));
}

void DeleteBefore(const CString& folder, int date)
{
    for (const FileInfo& file : ListFiles(folder + "/*" + CString(kExtension))) {
        const int fileDate = DateOf(file.name);
        if (IsValidDate(fileDate) && fileDate < date) DeleteFile(folder + "/" + file.name);
    }
}
} // namespace

void KYLogInit(const LogSettings& settings)
{
    DeleteBefore(settings.folder, AddDays(CTime::GetCurrentTime().GetDate(), -settings.days));
    {
        Places& places = GetPlaces();
        const std::scoped_lock guard(places.gate);
        places.folder = settings.folder;
        places.paths.clear();
    }
    writtenLevels = settings.levels;
    SetLogSink([](const CString& line) { MainLog.Error("%s", line); });
}

void KYLogFini()
{
    SetLogSink(nullptr);
    writtenLevels = static_cast<int>(LogLevel::Error);
    Places& places = GetPlaces();
    const std::scoped_lock guard(places.gate);
    places.folder.clear();
}

void CKYLog::WriteText(LogLevel level, std::string_view pattern, std::initializer_list<FormatValue> values) const
{
    if (!(writtenLevels & static_cast<int>(level))) return;
    CString content = Trim(FormatText(pattern, values));
    std::ranges::replace_if(
        content, [](char letter) { return letter == '\n' || letter == '\r'; }, ' ');

    using namespace std::chrono;
    const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    const CTime time(now / 1000);
    const CString clock = time.Format("%H:%M:%S");
    const CString line = Format("%s %s.%03d %s %s\n", source_, clock, now % 1000, WordOf(level), content);
    const bool written = AppendToLog(Format("%s%d%s", name_, time.GetDate(), kExtension), line);
    if (!written && level == LogLevel::Error) std::fprintf(stderr, "%s", line.c_str());
}
