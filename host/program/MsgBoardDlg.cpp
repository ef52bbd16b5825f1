/*
 * Shows the stored messages in one modeless board and adds new ones while it is open.
 * ShowMessageBoard makes the window or brings the open one forward, and openBoard lets
 * AddToMessageBoard find it. OnInitDialog builds the report before it loads the records, and both
 * the stored and the new messages go through AddMessages, which leaves out those for other
 * customers.
 */
#include "program/MsgBoardDlg.h"

#include "base/LoginValues.h"
#include "base/WebSettings.h"
#include "frame/MainFrame.h"
#include "program/Browser.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "services/MessageStore.h"
#include "ui/Topmost.h"

namespace
{
constexpr ControlId<CXTPReportControl> kMessages{dialog::MessageBoard::Messages.value};
constexpr COLORREF kForAll = RGB(225, 225, 225), kForHim = RGB(255, 192, 225);
enum Column { Title, Time };

WndPtr<CMsgBoardDlg> openBoard;

// The login may name another page than the one that came with the program.
CString GetHistoryPage()
{
    const CString page = GetUserExtra("MsgWebUrl");
    return page.empty() ? GetWebSetting(WebSetting::NoticeHistory) : page;
}

// Messages of one age stand together.
class CMsgRecordItemDate : public CXTPReportRecordItemDateTime
{
public:
    explicit CMsgRecordItemDate(CTime time)
        : CXTPReportRecordItemDateTime(time.GetTime(), time.Format("%Y/%m/%d %H:%M:%S")), date_(time.GetDate())
    {
    }
    // Dates are compared as numbers of the form yyyymmdd, so dividing by 100 leaves the month and
    // by 10000 the year. If today is 20240315, 20240302 falls under this month (202403), 20240220
    // under this year (2024) and 20231231 under the old ones. A date ahead of this machine's clock
    // counts as today.
    CString GetGroupCaption() const override
    {
        const int today = CTime::GetCurrentTime().GetDate();
        if (date_ >= today) return text::MessagesOfToday;
        if (date_ / 100 == today / 100) return text::MessagesOfMonth;
        return date_ / 10000 == today / 10000 ? text::MessagesOfYear : text::OldMessages;
    }

private:
    const int date_;
};

class CMsgRecord : public CXTPReportRecord
{
public:
    explicit CMsgRecord(const ServerMessage& message)
    {
        AddItem<CXTPReportRecordItemText>(message.title);
        AddItem<CMsgRecordItemDate>(message.time);
        preview = message.text;
        const bool isForAll = message.targetKind == ServerMessage::Target::Everybody;
        for (const int column : {Title, Time})
            GetItem(column)->backgroundColor = isForAll ? kForAll : kForHim;
    }
};
} // namespace

void ShowMessageBoard()
{
    if (openBoard && openBoard->GetSafeHwnd()) return BringForward(*openBoard);
    auto board = std::make_unique<CMsgBoardDlg>(GetFrameMgr()->GetActiveFrame());
    // On failure the unique_ptr frees the dialog and openBoard stays as it was; after GiveToWindow
    // the window owns it.
    if (!board->CreateModeless()) return;
    openBoard = &GiveToWindow(std::move(board));
    openBoard->ShowWindow(true);
}

void AddToMessageBoard(const ServerMessage& message)
{
    if (openBoard) openBoard->AddMessages({message});
}

CMsgBoardDlg::CMsgBoardDlg(CWnd* owner) : CXTResizeDialog(Item::Id, owner)
{
    On(Item::History, &CMsgBoardDlg::OpenHistory);
    // The rows were chosen for the customer before, so the board closes rather than show them to
    // the next one.
    On(WM_ANOTHERCUSTOMER, &CMsgBoardDlg::DestroyWindow);
    report_.GetColumns().Add(Title, text::MessageTitle, 300).isSortable = false;
    report_.GetColumns().Add(Time, text::MessageTime, 140).isSortable = false;
    report_.GetPaintManager().noItemsText = text::NoEntries;
}

CMsgBoardDlg::~CMsgBoardDlg() = default;

bool CMsgBoardDlg::OnInitDialog()
{
    CWnd& place = *GetDlgItem(Item::Messages);
    // The report takes over the placeholder's rectangle and id, so the rectangle must be read
    // before the placeholder is destroyed. The offset turns screen into client coordinates: with
    // the client area at (100, 50), a control at (110, 80) gets (10, 30).
    const CRect there = place.GetWindowRect().Offset(ScreenToClient({}));
    place.DestroyWindow();
    if (!report_.Create(*this, kMessages.value, there)) return true;
    SetResize(kWhole, {kMessages.value});
    SetResize(kBottomRight, {Item::Ok.value});
    SetResize(kBottomLeft, {Item::History.value});
    GetDlgItem(Item::History)->ShowWindow(!GetHistoryPage().empty());
    report_.SetGroupColumn(Time);
    report_.SetSortOrder(Time, -1);
    AddMessages(LoadMsgRecords());
    report_.FitColumns(CXTPReportControl::Fit::Stretch, {{.itemIndex = Title, .leastWidth = 100}});
    return true;
}

// The files are those of all customers of this machine, and some messages are for one of them.
void CMsgBoardDlg::AddMessages(const std::vector<ServerMessage>& messages)
{
    for (const ServerMessage& message : messages)
        if (IsForCustomer(message)) report_.GetRecords().Add(std::make_shared<CMsgRecord>(message));
    // Added records show only after Populate, so it runs once for the whole batch.
    report_.Populate();
}

void CMsgBoardDlg::OpenHistory()
{
    const CString service = GetServices()->GetMgrLm().GetServiceTSID(0);
    OpenUrlInBrowser(Replace(GetHistoryPage(), "@TSID", service));
}
