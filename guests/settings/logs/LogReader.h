// Reads the lines of a log while the program goes on writing it.
#pragma once

#include "core/Text.h"

#include <cstdint>
#include <optional>
#include <vector>

struct LogEntry {
    CString source;
    CString time;
    CString level; // "error", "warn", "info", "debug", or a word of a certain log
    CString content;

    int GetLevelIndex() const; // in this order, from 0; -1: another word
};

std::optional<LogEntry> ReadLogLine(std::string_view line); // none: it has no three words

struct LogFilter {
    CString source; // in any letter case; empty: all
    int level = 2;  // the highest index that is wanted
    int limit = 1000;

    bool Takes(const LogEntry& entry) const;
};

class CLogReader
{
public:
    void Open(const CString& path);
    const CString& GetPath() const { return path_; }

    // The newest of those that came since the last call, the oldest first. A line that is not finished comes later.
    std::vector<LogEntry> Read(const LogFilter& filter);

private:
    CString path_;
    std::int64_t offset_ = 0;
};
