#include "KYSProxy/KYSProxy.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Login.h"
#include "settings/connections/ConnectionPart.h"
#include "testing/FrameFixture.h"

namespace
{
struct Connections : FrameFixture {
    using Item = dialog::ConnectionStatus;

    Connections()
    {
        program.GetLoginData().groups = {{.id = "1", .name = "North 2", .servers = {.push = "north", .pushPort = 1}},
                                         {.id = "2", .name = "North", .servers = {.push = "south", .pushPort = 2}},
                                         {.id = "3", .servers = {.push = "east", .pushPort = 3}}};
        LogIn();
    }
    static CString Show(ControlId<CStatic> item) { return InDialog(item).GetWindowText(); }
};

TEST_F(Connections, TheStatusSaysSinceWhenAndWhereItLeads)
{
    Run(cmd::ConnectionStatus);
    EXPECT_EQ(Show(Item::QuoteServerA), "north:1");
    EXPECT_EQ(Show(Item::ServerGroup), "1[North 2]");
    EXPECT_EQ(Show(Item::LoginServer), "1.2.3.4 - kyssvr");
    EXPECT_FALSE(Show(Item::ConnectTime).empty());
    EXPECT_TRUE(input::FindCutTexts(*GetActiveWindow()).empty());
    input::SavePicture(*GetActiveWindow(), "connection status");

    ASSERT_TRUE(KYSServerGroupNext("2")); // as the program tries it while the line is down
    EXPECT_TRUE(Await([] { return Show(Item::ServerGroup) == "2[North]"; }));
}

TEST_F(Connections, HeMovesToTheGroupThatHeChoseAndIsToldWhenItIsDone)
{
    CString question;
    const auto choose = [] {
        CComboBox& groups = InDialog(dialog::ServerGroup::Groups);
        ASSERT_EQ(groups.GetCount(), 2);
        EXPECT_EQ(groups.GetLBText(1), "3");
        groups.SetCurSel(0); // "North", not the "North 2" in which he is
        input::SavePicture(*GetActiveWindow(), "server group");
        input::PressKey(VK_RETURN);
    };
    const auto agree = [&question] { question = input::AnswerBox(DialogResult::Ok); };
    input::During({choose, agree}, [this] { Run(cmd::ChooseQuoteServer); });
    EXPECT_EQ(question, Format(text::ConfirmGroup, "1[North 2]", "2[North]"));
    EXPECT_EQ(GetServerGroupChangeSvc().CurrentServerGroup().id, "2");
    EXPECT_TRUE(Await([this] { return program.GetFrames().GetConnectionState() == ConnectState::DataConnected; }));
    Run(cmd::ConnectionStatus);
    EXPECT_EQ(Show(Item::QuoteServerA), "south:2");
}
} // namespace
