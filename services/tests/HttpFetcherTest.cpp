#include "services/HttpFetcher.h"
#include "core/File.h"
#include "core/testing/AnswerServer.h"
#include "core/testing/TestFolder.h"
#include "testing/Steps.h"
#include "ui/Wnd.h"

#include <mutex>

namespace
{
constexpr const char* kFriday = "Fri, 25 Dec 2026 09:30:00 GMT";
constexpr const char* kSaturday = "Sat, 26 Dec 2026 09:30:00 GMT";
constexpr const char* kTarget = "Download\\Setup.run";

CString Reply(int status, const CString& date, int length, const CString& body)
{
    constexpr const char* kHead = "HTTP/1.1 %d OK\r\nLast-Modified: %s\r\nContent-Length: %d\r\n\r\n";
    return Format(kHead, status, date, length) + body;
}

CString Read(const CString& path)
{
    CString contents = "none";
    ReadFile(path, contents);
    return contents;
}

struct Downloads : testing::Test {
    FetchResult Fetch(const DownloadJob& more = {})
    {
        DownloadJob job = more;
        job.address = server.GetAddress() + "setup";
        job.target = kTarget;
        return CHttpFetcher(job).Download();
    }

    const CTestFolder folder;
    std::vector<CString> replies; // one for each request, the last one for all that follow
    std::vector<CString> ranges;  // what each request asked for
    CAnswerServer server{[this](const CString& request) {
        const int at = Find(request, "Range: ");
        ranges.push_back(at < 0 ? "all" : Mid(request, at + 7, Find(request, "\r\n", at) - at - 7));
        return replies[std::min(ranges.size(), replies.size()) - 1];
    }};
};

TEST_F(Downloads, ABrokenOneGoesOnUnlessTheServerHasAnotherFileNow)
{
    const struct {
        const char* then;
        std::vector<CString> replies;
        const char* ranges;
        const char* file;
    } kCases[] = {
        {"the rest", {Reply(206, kFriday, 5, "world")}, "bytes=6-", "hello world"},
        {"all of it", {Reply(200, kFriday, 11, "hello world")}, "bytes=6-", "hello world"},
        {"a newer file",
         {Reply(206, kSaturday, 5, "earth"), Reply(200, kSaturday, 11, "HELLO EARTH")},
         "bytes=6- all",
         "HELLO EARTH"},
        {"a shorter file", {Reply(416, kSaturday, 0, ""), Reply(200, kSaturday, 3, "bye")}, "bytes=6- all", "bye"},
    };
    for (const auto& each : kCases) {
        ReplaceFile(kTarget, "old");
        ranges.clear();
        replies = {Reply(200, kFriday, 11, "hello ")};
        EXPECT_EQ(Fetch(), FetchResult::BadTransfer) << each.then;
        EXPECT_EQ(Read(kTarget), "old") << each.then;

        ranges.clear();
        replies = each.replies;
        EXPECT_EQ(Fetch(), FetchResult::Done) << each.then;
        EXPECT_EQ(Join(ranges, " "), each.ranges) << each.then;
        EXPECT_EQ(Read(kTarget), each.file) << each.then;
        EXPECT_FALSE(FileExists(GetPartialPath(kTarget))) << each.then;
    }
}

TEST_F(Downloads, AFileThatIsHereAlreadyIsNotFetchedAgain)
{
    replies = {Reply(200, kFriday, 3, "one"), Reply(200, kFriday, 3, "two"), Reply(200, kSaturday, 3, "new")};
    for (const char* expected : {"one", "one", "new"}) {
        EXPECT_EQ(Fetch(), FetchResult::Done);
        EXPECT_EQ(Read(kTarget), expected);
    }
}

TEST_F(Downloads, WhatFailsItsCheckNeverTakesTheOldFilesPlace)
{
    ReplaceFile(kTarget, "old");
    replies = {Reply(200, kFriday, 4, "evil")};
    const auto refuse = [](std::string_view file) { return file != "evil"; };
    EXPECT_EQ(Fetch({.backupFolder = "Backup", .isSound = refuse}), FetchResult::Unsound);
    EXPECT_EQ(Read(kTarget), "old");
    EXPECT_FALSE(FileExists(GetPartialPath(kTarget)));
    EXPECT_TRUE(ListFiles("Backup\\*").empty());
}

TEST_F(Downloads, OnlyTheNewestCopyOfTheOldFileIsKept)
{
    replies = {Reply(200, kFriday, 3, "one"),
               Reply(200, kSaturday, 3, "two"),
               Reply(200, "Sun, 27 Dec 2026 09:30:00 GMT", 5, "three")};
    ReplaceFile("Backup\\SetupList20261225173000.run", "another file's");
    for (int time = 0; time < 3; ++time)
        EXPECT_EQ(Fetch({.backupFolder = "Backup"}), FetchResult::Done);
    CString names;
    for (const FileInfo& each : ListFiles("Backup\\*"))
        names += each.name + " ";
    EXPECT_EQ(names, "Setup20261226173000.run SetupList20261225173000.run ");
    EXPECT_EQ(Read("Backup\\Setup20261226173000.run"), "two");
}

// Its window hears how far it is and how it ended; after a stop it hears nothing.
struct Listener : CWnd {
    Listener()
    {
        On(WM_DOWNLOADPROGRESS, &Listener::OnProgress);
        On(WM_DOWNLOADEND, &Listener::OnEnd);
        Create({});
    }
    ~Listener() override { DestroyWindow(); }
    void OnProgress(DownloadProgress progress) { percent = progress.GetPercent(); }
    void OnEnd(FetchResult result) { ends.push_back(result); }

    int percent = -1;
    std::vector<FetchResult> ends;
};

TEST_F(Downloads, AWindowHearsOfAThreadUntilItIsStopped)
{
    Listener listener;
    CHttpDownloadThread download;
    const DownloadJob job{.address = server.GetAddress(), .target = kTarget};
    replies = {Reply(200, kFriday, 200'000, CString(200'000, 'x'))};
    ASSERT_TRUE(download.Start(job, listener.GetSafeHwnd()));
    EXPECT_TRUE(Await([&] { return !listener.ends.empty(); }));
    EXPECT_EQ(listener.ends, std::vector{FetchResult::Done});
    EXPECT_EQ(listener.percent, 100);

    replies = {Reply(200, kSaturday, 900'000'000, CString(20'000'000, 'y'))}; // some 15 seconds, and never whole
    ASSERT_TRUE(download.Start(job, listener.GetSafeHwnd()));
    listener.percent = -1;
    EXPECT_TRUE(Await([&] { return listener.percent >= 0; }));
    download.Stop();
    input::Settle();
    EXPECT_EQ(listener.ends.size(), 1u);
    EXPECT_EQ(Read(kTarget).size(), 200'000u);
}
} // namespace
