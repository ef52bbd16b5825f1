/*
 * Runs the cloud handler of a whole program against a small encrypted server in the same process.
 * Begin names that server, restarts the program, lays down the customer's own file and logs in,
 * which sets off the first sync. The tests then change the server's copy as another device would,
 * ask for a sync and wait, since the answers arrive later. They look at three places: the file
 * here, the file there and the history.
 */
#include "core/HttpServer.h"
#include "core/WaitingFiles.h"
#include "settings/cloud/CloudDialogs.h"
#include "symbols/StockMgr.h"
#include "testing/FrameFixture.h"

#include <mutex>

namespace
{
// A cloud that keeps one version of each file.
struct CloudPeer {
    WebReply Answer(const WebRequest& request)
    {
        const std::scoped_lock guard(gate);
        WebReply reply;
        // The last part of the target is the file's name. An unknown name creates an empty entry,
        // which is answered with 404 below, like a file that was never sent.
        CString& file = files[request.target.substr(request.target.rfind('/') + 1)];
        // A request with a body is an upload, whatever its method. It raises the stamp, and the
        // same reply already carries the new one.
        if (!request.body.empty()) {
            file = request.body;
            ++stamp;
        }
        if (file.empty()) reply.status = 404;
        else reply.body = file;
        reply.headers.Set("Last-Update", std::to_string(stamp));
        return reply;
    }
    CString Get(const CString& name)
    {
        const std::scoped_lock guard(gate);
        return files[name];
    }
    void Set(const CString& name, const CString& contents)
    {
        const std::scoped_lock guard(gate);
        files[name] = contents;
        // Raised as for an upload, so that the handler sees a version it does not know yet.
        ++stamp;
    }

    std::mutex gate;
    std::map<CString, CString> files;
    int stamp = 1;
    CHttpServer server{
        [this](const WebRequest& request) { return Answer(request); }, 0, CHttpServer::Security::Encrypted};
};

struct CloudSync : FrameFixture {
    static constexpr const char* kFile = "SymbolList.xml";
    static CString GetPath() { return GetUserDataFolder() + "\\" + kFile; }
    static CString ReadOwn()
    {
        CString contents;
        ReadFile(GetPath(), contents);
        return contents;
    }
    void Begin(const CString& own)
    {
        // The order matters: the handler looks for the server when it is constructed, so the
        // address must be there before the restart, and the login fetches at once, so his file
        // must be there before that.
        ReplaceFile("ky.ini", "[Cloud]\nServer=" + peer.server.GetAddress() + "cloud\n");
        program.Restart();
        ReplaceFile(GetPath(), own);
        LogIn();
    }
    CCloudSyncHandler& Handler() { return *program.GetFrames().FindPart<CCloudSyncHandler>(); }

    CloudPeer peer;
    const CString mine = "<SymbolList Version='1'/>";
    const CString theirs = "<SymbolList Version='1'><!-- another device --></SymbolList>";
};

TEST_F(CloudSync, TheFirstCopyGoesUpAndAnotherDevicesComesDown)
{
    Begin(mine);
    EXPECT_TRUE(Await([&] { return !peer.Get(kFile).empty(); })) << Handler().GetState();
    // Read again instead of compared with "mine", because the handler has the symbol lists saved
    // before it reads them, which may write the file in another form.
    const CString own = ReadOwn();
    EXPECT_EQ(peer.Get(kFile), own);
    const auto restore = [this](bool isOffered) {
        CCloudHistoryDlg window(&program.GetFrame(), Handler());
        input::Run(window, {[&] {
                       const CommandId command{dialog::CloudHistory::Restore.value};
                       EXPECT_EQ(window.GetCommandFace(command).IsEnabled(), isOffered);
                       EXPECT_EQ(window.ExecuteCommand(command), isOffered);
                       // Restore fills the list again and chooses no row, which disables the
                       // button.
                       EXPECT_FALSE(window.GetCommandFace(command).IsEnabled()) << "a second click would take it back";
                       input::PressKey(VK_ESCAPE);
                   }});
    };
    // The first upload replaced nothing here, so the history is empty.
    restore(false);

    peer.Set(kFile, theirs);
    Handler().SyncFile(kyCloudFileType::SymbolList);
    EXPECT_TRUE(Await([&] { return ReadOwn() == theirs; }));
    const auto history = CCloudSyncHandler::ListHistory();
    ASSERT_EQ(history.size(), 1u); // nothing that he made is lost
    restore(true);
    // The restored copy differs from what was last agreed on, so it goes up as a change of his.
    EXPECT_TRUE(Await([&] { return peer.Get(kFile) == own; }));
}

TEST_F(CloudSync, WhatHeIsJustEditingIsNotWrittenOverTheNewerCopyButKept)
{
    Begin(mine);
    ASSERT_TRUE(Await([&] { return !peer.Get(kFile).empty(); }));
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    KYSymbolListInfo first;
    // Changes the lists in memory only. The file learns of it when the handler has them saved,
    // just before it compares.
    ASSERT_TRUE(lists.GetKYSymbolListInfo(0, first, kListUser) && lists.InsertSymbolList(first.id, 0, "2330.TW", true));
    peer.Set(kFile, theirs);
    Handler().SyncFile(kyCloudFileType::SymbolList);
    EXPECT_TRUE(Await([&] { return CCloudSyncHandler::ListHistory().size() == 1; }));
    EXPECT_EQ(ReadOwn(), theirs);
    CString kept;
    ReadFile(CCloudSyncHandler::ListHistory().front().path, kept);
    EXPECT_NE(Find(kept, "2330.TW"), -1) << kept;
}

// Or his next change would go up without the lists that are there.
TEST_F(CloudSync, ListsThatTheDiskDoesNotTakeYetAreHisAllTheSame)
{
    Begin(mine);
    ASSERT_TRUE(Await([&] { return !peer.Get(kFile).empty(); }));
    // A folder in the file's place makes each attempt to write the file fail.
    ASSERT_TRUE(DeleteFile(GetPath()) && CreateDirectory(GetPath())); // nothing can be written there
    peer.Set(kFile, "<SymbolList Version='1'><List ID='Theirs' Name='Theirs' Symbols='2330.TW'/></SymbolList>");
    Handler().SyncFile(kyCloudFileType::SymbolList);
    // The lists are in use although the disk has not taken them; the next check removes the folder
    // and lets the waiting file be written.
    EXPECT_TRUE(Await([] { return GetStockMgr()->GetSymbolListMgr()->CheckValidSymbolList("Theirs", kListUser); }));
    ASSERT_TRUE(DeleteFolder(GetPath()) && WriteWaitingFiles());
    EXPECT_EQ(ReadOwn(), peer.Get(kFile));
}

TEST_F(CloudSync, WhatIsNoListNeverTakesItsPlace)
{
    // Set before Begin, so that the very first fetch meets it.
    peer.Set(kFile, "<html>gateway time-out");
    Begin(mine);
    // The colon comes with the time that NoteOutcome puts in front, as in "12:34:56", where it is
    // at index 2. It shows that there is an outcome.
    EXPECT_TRUE(Await([&] { return Find(Handler().GetState(), ":") > 0; }));
    EXPECT_NE(Find(Handler().GetState(), "失败"), -1) << Handler().GetState();
    EXPECT_EQ(ReadOwn(), mine);
}
} // namespace
