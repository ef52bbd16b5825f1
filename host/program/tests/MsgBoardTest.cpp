/*
 * Keeps some messages in the store, opens the message board by its command and reads the rows back
 * from its report. Storing and showing are two steps: KeepMessage makes the record, and Tell
 * passes the message on to the open board, so a message that arrives later needs both. The first
 * three records must be kept before the command runs, because the board is filled from them.
 */
#include "RvProxy/testing/TestFeed.h"
#include "base/LoginInfo.h"
#include "core/File.h"
#include "edition/Edition.h"
#include "program/FrameMgr.h"
#include "program/MsgBoardDlg.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Notices.h"
#include "services/MessageStore.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
CMsgBoardDlg* FindBoard() { return dynamic_cast<CMsgBoardDlg*>(GetActiveWindow()); }

TEST(MessageBoard, KeepsMessagesOfEarlierDaysAndShowsNewOnesAtOnce)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("2330.TW", "晶圆")};
    CTestProgram program(feed);
    program.LogIn("2330.TW");
    const CTime now = CTime::GetCurrentTime();
    const CString application(kEdition.id);
    // The text holds <, & and quotes, which mean something in XML; the preview read below must
    // give them back unchanged.
    KeepMessage({.application = application,
                 .targetKind = ServerMessage::Target::User,
                 .target = GetLoginInfo().userName,
                 .text = "<内文> & \"更多\"",
                 .time = CTime(now.GetTime() - 400 * 24 * 60 * 60),
                 .title = "旧的"});
    KeepMessage({.application = application,
                 .targetKind = ServerMessage::Target::Everybody,
                 .text = "一",
                 .time = now,
                 .title = "新的"});
    // Addressed to somebody else, so it gets no row, yet it is still one of the 4 records counted
    // at the end.
    KeepMessage({.application = application,
                 .targetKind = ServerMessage::Target::User,
                 .target = "another",
                 .time = now,
                 .title = "别人的"});

    EXPECT_TRUE(program.GetFrames().ExecuteCommand(cmd::MessageBoard));
    input::Settle();
    CMsgBoardDlg* const board = FindBoard();
    ASSERT_TRUE(board);
    CXTPReportControl& report = board->GetReport();
    ASSERT_EQ(report.GetRowCount(), 4); // each under the name of its age
    // Rows 0 and 2 are the headings, so the two messages stand at 1 and 3, the newer one first.
    EXPECT_EQ(report.GetCellText(1, 0), "新的");
    EXPECT_EQ(report.GetCellText(3, 0), "旧的");
    EXPECT_EQ(report.GetRowRecord(3)->preview, "<内文> & \"更多\"");

    const ServerMessage newest{.application = application,
                               .targetKind = ServerMessage::Target::Everybody,
                               .text = "二",
                               .time = now,
                               .title = "最新的"};
    KeepMessage(newest);
    program.GetFrames().Tell(newest);
    // One row more, not two: the message is as old as the one already under the first heading.
    EXPECT_EQ(report.GetRowCount(), 5);
    input::SavePicture(*board, "message-board");
    EXPECT_EQ(LoadMsgRecords().size(), 4U);
    EXPECT_TRUE(FileExists("MsgRec\\MSGREC" + now.Format("%Y%m%d") + ".xml"));
    input::PressKey(VK_ESCAPE);
    EXPECT_FALSE(FindBoard());
}
} // namespace
