/*
 * Sends a line to the sink, read once so that it can't turn null before the call, or to stderr.
 */
#include "core/Log.h"

#include <atomic>
#include <cstdio>

namespace
{
std::atomic<LogSink> logSink = nullptr;
} // namespace

void SetLogSink(LogSink sink) { logSink = sink; }

void LogLine(const CString& line)
{
    if (const LogSink sink = logSink) sink(line);
    else std::fprintf(stderr, "%s\n", line.c_str());
}
