#include "base/LoginInfo.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Program.h"
#include "settings/logs/EnvTestDlg.h"
#include "resources/dialogs/OrderEntry.h"
#include "settings/logs/LogPart.h"
#include "testing/FrameFixture.h"

namespace
{
CString Describe(const std::vector<LogEntry>& entries)
{
    CString text;
    for (const LogEntry& entry : entries)
        text += entry.source + "/" + entry.level + "/" + entry.content + ";";
    return text;
}

struct ALog : testing::Test {
    void Append(const CString& text)
    {
        contents += text;
        ReplaceFile("a.log", contents);
    }
    const CTestFolder folder;
    CString contents;
};

TEST_F(ALog, IsReadAsFarAsItsLinesAreFinished)
{
    CLogReader reader;
    reader.Open("a.log");
    EXPECT_TRUE(reader.Read({}).empty());
    Append("Ky 09:00:00.001 info  one \nKy 09:00:01 debug hidden\nKy 09:00:02\nky 09:00:03 strange \nKy 09:00:04 er");
    EXPECT_EQ(Describe(reader.Read({})), "Ky/info/one;ky/strange/;");
    Append("ror two\n");
    EXPECT_EQ(Describe(reader.Read({})), "Ky/error/two;");
    ReplaceFile("a.log", "MIT 10:00:00 warn anew\n");
    EXPECT_EQ(Describe(reader.Read({})), "MIT/warn/anew;");
}

TEST_F(ALog, ShowsTheNewestThatTheFilterTakes)
{
    Append("Ky 1 error a\nMIT 2 info b\nky 3 warn c\nKyo 4 error d\nKY 5 info e\n");
    const auto read = [](const LogFilter& filter) {
        CLogReader reader;
        reader.Open("a.log");
        return Describe(reader.Read(filter));
    };
    EXPECT_EQ(read({.limit = 2}), "Kyo/error/d;KY/info/e;");
    EXPECT_EQ(read({.source = "ky"}), "Ky/error/a;ky/warn/c;KY/info/e;");
    EXPECT_EQ(read({.level = 0}), "Ky/error/a;Kyo/error/d;");
}
} // namespace
