/*
 * Splits log text into entries and reads a growing file from where the last read ended. Read takes
 * the bytes behind offset_, cuts them after the last line break, walks the lines from the end and
 * keeps those that ReadLogLine can split and the filter takes. The offset moves over finished
 * lines only, so half a line is read again by the next call.
 */
#include "settings/logs/LogReader.h"

#include "core/File.h"

namespace
{
constexpr std::string_view kBlanks = " \t";
constexpr const char* kLevels[] = {"error", "warn", "info", "debug"};

std::string_view TakeWord(std::string_view& line)
{
    line.remove_prefix(std::min(line.find_first_not_of(kBlanks), line.size()));
    const std::string_view word = line.substr(0, line.find_first_of(kBlanks));
    line.remove_prefix(word.size());
    return word;
}
} // namespace

int LogEntry::GetLevelIndex() const
{
    const auto found =
        std::ranges::find_if(kLevels, [this](const char* word) { return CompareNoCase(level, word) == 0; });
    return found == std::end(kLevels) ? -1 : static_cast<int>(found - kLevels);
}

std::optional<LogEntry> ReadLogLine(std::string_view line)
{
    LogEntry entry;
    entry.source = TakeWord(line);
    entry.time = TakeWord(line);
    entry.level = TakeWord(line);
    if (entry.level.empty()) return std::nullopt;
    entry.content = Trim(line);
    return entry;
}

bool LogFilter::Takes(const LogEntry& entry) const
{
    // A word that kLevels lacks has the index -1, so it passes at any level from 0 up.
    return (source.empty() || CompareNoCase(source, entry.source) == 0) && entry.GetLevelIndex() <= level;
}

void CLogReader::Open(const CString& path)
{
    path_ = path;
    offset_ = 0;
}

std::vector<LogEntry> CLogReader::Read(const LogFilter& filter)
{
    CFile file;
    if (!file.Open(path_, CFile::Mode::Read)) return {};
    const std::int64_t length = file.GetLength();
    if (length < offset_) offset_ = 0; // it began anew
    CString text(static_cast<std::size_t>(length - offset_), '\0');
    file.Seek(offset_);
    text.resize(file.Read(text.data(), text.size()));
    // Without a line break rfind gives npos, and npos + 1 is 0: the text becomes empty and the
    // offset stays.
    text.resize(text.rfind('\n') + 1);
    offset_ += std::ssize(text);

    // From the end: a log of many megabytes has few lines in sight.
    std::vector<LogEntry> entries;
    for (std::string_view rest = text; !rest.empty() && std::ssize(entries) < filter.limit;) {
        // The text ends with a line break here. It goes first, so that rfind meets the break
        // before the last line.
        rest.remove_suffix(1);
        const std::size_t begin = rest.rfind('\n') + 1;
        if (auto entry = ReadLogLine(Trim(rest.substr(begin))); entry && filter.Takes(*entry))
            entries.push_back(std::move(*entry));
        rest = rest.substr(0, begin);
    }
    std::ranges::reverse(entries);
    return entries;
}
