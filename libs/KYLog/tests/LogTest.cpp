#include "core/Log.h"
#include "KYLog/KYLog.h"
#include "core/File.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <regex>

namespace
{
class Log : public testing::Test
{
protected:
    Log() { KYLogInit({.folder = "Log"}); }
    ~Log() override { KYLogFini(); }

    static std::vector<CString> ReadLines(const CString& name)
    {
        CString contents;
        ReadFile(Format("LOG\\%s%d.log", name, CTime::GetCurrentTime().GetDate()), contents);
        std::vector<CString> lines = Split(contents, "\n");
        if (!lines.empty()) lines.pop_back();
        return lines;
    }

    const CTestFolder folder_;
};

TEST_F(Log, ALineIsSourceTimeLevelAndContent)
{
    TouchedOrderLog.Warn("%d orders\r\nwait\n", 3);
    TouchedOrderLog.Write(LogLevel::Timing, "is off");
    LogLine("told by the platform");
    const std::vector<CString> lines = ReadLines("MIT");
    ASSERT_EQ(lines.size(), 1);
    EXPECT_TRUE(std::regex_match(lines[0], std::regex(R"(MIT \d\d:\d\d:\d\d\.\d\d\d warn 3 orders  wait)")))
        << lines[0];
    ASSERT_EQ(ReadLines("KY").size(), 1);
    EXPECT_NE(Find(ReadLines("KY")[0], " error told by the platform"), -1);
}

TEST_F(Log, ThreadsLoseNothingAndTearNoLine)
{
    constexpr int kLines = 500;
    std::vector<CWorkerThread> workers;
    for (int number = 0; number < 4; ++number) {
        workers.emplace_back([number](const CEvent&) {
            for (int line = 0; line < kLines; ++line)
                TradeLog.Info("%d:%d.", number, line);
        });
    }
    workers.clear();
    std::array<int, 4> next{};
    for (const CString& line : ReadLines("TS")) {
        const std::size_t number = static_cast<std::size_t>(ToInt(Mid(line, 21, 1)));
        ASSERT_LT(number, next.size()) << line;
        EXPECT_EQ(Mid(line, 21), Format("%d:%d.", number, next[number]++));
    }
    EXPECT_EQ(next, (std::array{kLines, kLines, kLines, kLines}));
}

TEST_F(Log, KeepsTheLastLineBeforeACrash)
{
    const auto crash = [] {
        MainLog.Info("last words");
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGKILL), "");
    ASSERT_FALSE(ReadLines("KY").empty());
    EXPECT_NE(Find(ReadLines("KY").back(), "last words"), -1);
}

TEST_F(Log, OldFilesOfLogsAreDeletedAtTheStart)
{
    const int today = CTime::GetCurrentTime().GetDate();
    const CString old = Format("Log\\KY%d.log", AddDays(today, -8));
    const CString kept = Format("Log\\KY%d.log", AddDays(today, -7));
    for (const CString& name : {old, kept, CString("Log\\notes.log")})
        ReplaceFile(name, "");
    KYLogInit({.folder = "Log", .days = 7});
    EXPECT_FALSE(FileExists(old));
    EXPECT_TRUE(FileExists(kept));
    EXPECT_TRUE(FileExists("Log\\notes.log"));
}

TEST_F(Log, LinesAfterTheEndDoNoHarm)
{
    KYLogFini();
    MainLog.Info("too late");
    EXPECT_TRUE(ReadLines("KY").empty());
}
} // namespace
