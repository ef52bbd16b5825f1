// The program's logs: a file for each log and day, a line for each event: source, time, level and what happened.
// Every line is in its file when the call returns. Passwords, keys and signatures never belong into one.
#pragma once

#include "core/Text.h"

enum class LogLevel {
    Error = 8,
    Warn = 16,
    Status = 32,
    Info = 64,
    Debug = 128,
    Timing = 256, // off unless it is asked for
};

struct LogSettings {
    CString folder;
    int levels = 255; // the bits of the levels that are written
    int days = 30;    // older files are deleted
};

void KYLogInit(const LogSettings& settings);

// Lines may still come, from late threads too. Like those before KYLogInit, only errors are told then, on the terminal.
void KYLogFini();

class CKYLog
{
public:
    constexpr CKYLog(std::string_view name, std::string_view source) : name_(name), source_(source) {}

    template <class... Values>
    void Error(std::string_view pattern, const Values&... values) const
    {
        Write(LogLevel::Error, pattern, values...);
    }
    template <class... Values>
    void Warn(std::string_view pattern, const Values&... values) const
    {
        Write(LogLevel::Warn, pattern, values...);
    }
    template <class... Values>
    void Info(std::string_view pattern, const Values&... values) const
    {
        Write(LogLevel::Info, pattern, values...);
    }
    template <class... Values>
    void Write(LogLevel level, std::string_view pattern, const Values&... values) const
    {
        WriteText(level, pattern, {FormatValue(values)...});
    }

private:
    void WriteText(LogLevel level, std::string_view pattern, std::initializer_list<FormatValue> values) const;

    std::string_view name_; // its files are "KY20261226.log"
    std::string_view source_;
};

inline constexpr CKYLog MainLog{"KY", "Ky"};
inline constexpr CKYLog TradeLog{"TS", "Ky"};
inline constexpr CKYLog OrderWindowLog{"WTrade", "WT"};
inline constexpr CKYLog TouchedOrderLog{"MIT", "MIT"};
