#include "settings/logs/EnvTestDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "base/WebSettings.h"
#include "core/Machine.h"
#include "program/Browser.h"
#include "resources/texts/Login.h"
#include "resources/texts/Program.h"
#include "ui/Screen.h"

namespace
{
constexpr int kReport = 1162;
constexpr int kItemWidth = 110, kAdviceWidth = 130;

// The computer, its system, its connections.
constexpr COLORREF kComputer = RGB(250, 200, 200), kSystem = RGB(200, 250, 200), kConnections = RGB(200, 200, 250);

class CEnvTestingRecord : public CXTPReportRecord
{
public:
    explicit CEnvTestingRecord(const EnvTestingData& shown)
    {
        for (const CString& text : {shown.item, shown.value, shown.advice})
            AddItem<CXTPReportRecordItemText>(text).isEditable = false;
        GetItem(1)->isLink = shown.item == CString(text::SpeedTest);
    }
    std::optional<COLORREF> GetRowColor(const CXTPReportControl&, int row) const override
    {
        return row < 4 ? kComputer : row == 4 ? kSystem : kConnections;
    }
};
} // namespace

std::vector<EnvTestingData> TestEnvironment(bool isLoggedIn)
{
    const CSize screen = GetMonitors().front().rect.Size();
    std::vector<EnvTestingData> rows = {
        {text::Processor, GetProcessorName(), text::GoodProcessor},
        {text::Memory, Format("%d MB", GetMemoryStatus().total), text::GoodMemory},
        {text::Screen, Format("%d * %d", screen.cx, screen.cy), text::GoodScreen},
        {text::ColorDepth, std::to_string(GetColorDepth()), text::GoodColorDepth},
        {text::OperatingSystem, GetSystemName(), text::GoodSystem},
    };
    if (!GetWebSetting(WebSetting::SpeedTest).empty()) rows.push_back({text::SpeedTest, text::SpeedTest, {}});

    const RvServerInfo servers = KYSGetRvSInfo();
    const bool isHouse = servers.push.empty() && servers.pull.empty();
    const auto add = [&rows, isLoggedIn, isHouse](TextId item, const CString& server) {
        const CString value = server.empty() && isHouse ? CString(text::HouseMarket) : server;
        rows.push_back({item, isLoggedIn ? value : CString(text::AfterLogin), {}});
    };
    add(text::TestQuoteServerA, servers.push.empty() ? CString() : Format("%s:%d", servers.push, servers.pushPort));
    add(text::TestQuoteServerB, servers.pull);
    add(text::TestDataServer, servers.database);
    add(text::TestWebServer, servers.html);
    constexpr TextId kMessageServers[] = {text::MessageServer1, text::MessageServer2, text::MessageServer3};
    const std::vector<MessageChannel> channels = KYSGetNelmInfo().channels;
    for (std::size_t place = 0; place < std::size(kMessageServers); ++place) {
        const MessageChannel channel = place < channels.size() ? channels[place] : MessageChannel();
        const bool isNamed = !channel.host.empty();
        add(kMessageServers[place],
            isNamed ? Format("%s[%s:%d]", channel.name, channel.host, channel.port) : CString());
    }
    rows.push_back({text::LocalAddress, GetLocalAddress(), {}});
    return rows;
}

CEnvTestDlg::CEnvTestDlg(CWnd* owner, bool isLoggedIn) : CXTResizeDialog(Item::Id, owner), isLoggedIn_(isLoggedIn)
{
    On(ControlId<CXTPReportControl>{kReport}, RN_HYPERLINK, &CEnvTestDlg::OpenSpeedTest);
}

bool CEnvTestDlg::OnInitDialog()
{
    constexpr int kButtons = 50;
    const CSize size = GetClientRect().Size();
    report_.Create(*this, kReport, {0, 0, size.cx, size.cy - kButtons});
    SetResize(kWhole, {kReport});
    SetResize(kBottomRight, {Item::Ok.value});
    const int valueWidth = size.cx - kItemWidth - kAdviceWidth - GetSystemMetrics(SM_CXVSCROLL) - 4;
    report_.GetColumns().Add(0, text::TestItem, kItemWidth);
    report_.GetColumns().Add(1, text::TestValue, valueWidth);
    report_.GetColumns().Add(2, text::TestAdvice, kAdviceWidth);
    for (const EnvTestingData& row : TestEnvironment(isLoggedIn_))
        report_.GetRecords().Add(std::make_shared<CEnvTestingRecord>(row));
    report_.Populate();
    return true;
}

void CEnvTestDlg::OpenSpeedTest(const ReportCell&) { OpenUrlInBrowser(GetWebSetting(WebSetting::SpeedTest)); }
