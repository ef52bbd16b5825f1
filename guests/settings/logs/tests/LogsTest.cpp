/*
 * Tests the log reader on a small file of its own, then the viewer and two help dialogs in a
 * running program. The reader's tests compare entries as one string made by Describe. The others
 * log in through the fixture, run a menu command and look at the window it opens, leaving pictures
 * of the windows on the way.
 */
#include "base/LoginInfo.h"
#include "core/Machine.h"
#include "resources/commands/Connection.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Program.h"
#include "settings/logs/EnvTestDlg.h"
#include "settings/logs/LogPart.h"
#include "testing/FrameFixture.h"

namespace
{
// The time is left out, so expectations show source, level and content.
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
        // The whole text is written again, but its beginning is unchanged, so to the reader the
        // file has grown.
        ReplaceFile("a.log", contents);
    }
    const CTestFolder folder;
    CString contents;
};

TEST_F(ALog, IsReadAsFarAsItsLinesAreFinished)
{
    CLogReader reader;
    reader.Open("a.log");
    // The file does not exist yet, which gives no entries and does not keep the reader from
    // finding it later.
    EXPECT_TRUE(reader.Read({}).empty());
    Append("Ky 09:00:00.001 info  one \nKy 09:00:01 debug hidden\nKy 09:00:02\nky 09:00:03 strange \nKy 09:00:04 er");
    // The debug line has index 3, above the default level 2; the next has two words only;
    // "strange" passes with index -1; the last has no line break yet.
    EXPECT_EQ(Describe(reader.Read({})), "Ky/info/one;ky/strange/;");
    Append("ror two\n");
    // The half line was not counted in the offset, so it is read whole now.
    EXPECT_EQ(Describe(reader.Read({})), "Ky/error/two;");
    ReplaceFile("a.log", "MIT 10:00:00 warn anew\n");
    // The file is shorter than the offset, and reading starts at 0 again.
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
    // The limit counts from the end of the file, yet the result runs from old to new.
    EXPECT_EQ(read({.limit = 2}), "Kyo/error/d;KY/info/e;");
    // Letter case does not matter, but the whole word must match: "Kyo" stays out.
    EXPECT_EQ(read({.source = "ky"}), "Ky/error/a;ky/warn/c;KY/info/e;");
    EXPECT_EQ(read({.level = 0}), "Ky/error/a;Kyo/error/d;");
}

struct Logs : FrameFixture {
    Logs() { LogIn(); }
};

TEST_F(Logs, TheViewerFollowsTodaysLog)
{
    const CString path = Format("Log\\KY%08d.log", CTime::GetCurrentTime().GetDate());
    ReplaceFile(path, "Ky 09:00:00 info first\n");
    Run(cmd::LogViewer);
    auto* const viewer = dynamic_cast<CLogViewerDlg*>(GetActiveWindow());
    ASSERT_TRUE(viewer);
    CListCtrl& list = InDialog(dialog::LogViewer::Entries);
    const auto shows = [&list](const CString& text) { // among what the program itself writes meanwhile
        for (int row = 0; row < list.GetItemCount(); ++row)
            if (list.GetItemText(row, 3) == text) return true;
        return false;
    };
    EXPECT_TRUE(shows("first"));
    ReplaceFile(path, "Ky 09:00:00 info first\nKy 09:00:01 error second\n");
    // The second line comes with a later look of the viewer's timer, hence the wait.
    EXPECT_TRUE(Await([&] { return shows("second"); }));
    EXPECT_TRUE(input::FindCutTexts(*viewer).empty());
    input::SavePicture(*viewer, "log viewer");

    InDialog(dialog::LogViewer::Limit).SetFocus();
    InDialog(dialog::LogViewer::Limit).SetWindowText("1");
    input::PressKey(VK_RETURN);
    input::Settle();
    EXPECT_TRUE(viewer->IsWindowVisible()); // Enter does not close it
    // Enter in the limit's edit has the log read again, and one line remains.
    EXPECT_EQ(list.GetItemCount(), 1);
    LogOut();
}

TEST_F(Logs, TheReportNamesComputerAndServersAndNoSecret)
{
    // A word that can be searched for in the report, where it must not turn up.
    GetLoginInfo().password = "hunter2";
    CString all;
    for (const EnvTestingData& row : TestEnvironment(true))
        all += row.item + "=" + row.value + "\n";
    EXPECT_GE(Find(all, "即时资讯伺服器A=north:1\n"), 0) << all;
    EXPECT_LT(Find(all, "hunter2"), 0);
    // Without the flag the values must not name a server.
    for (const EnvTestingData& row : TestEnvironment(false))
        EXPECT_LT(Find(row.value, "north"), 0) << row.item;

    const auto look = [] {
        input::SavePicture(*GetActiveWindow(), "environment test");
        input::PressKey(VK_RETURN);
    };
    input::During({look}, [this] { Run(cmd::TestEnvironment); });
    const auto addresses = [] {
        const CString shown = InDialog(dialog::MacAddresses::Addresses).GetWindowText();
        // With no adapter the dialog shows a sentence, so the text is not empty in either case.
        EXPECT_FALSE(shown.empty());
        for (const NetworkAdapter& adapter : GetNetworkAdapters())
            EXPECT_GE(Find(shown, adapter.address), 0);
        input::SavePicture(*GetActiveWindow(), "adapter addresses");
        input::PressKey(VK_ESCAPE);
    };
    input::During({addresses}, [this] { Run(cmd::AdapterAddresses); });
}
} // namespace
