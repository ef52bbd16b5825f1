// The list that takes the place of popups, and the choice between them.
#pragma once

#include "trade/book/PinnedDlg.h"
#include "ui/ReportControl.h"
#include "ui/Topmost.h"

CTime GetWallClock();                                                         // now, as the exchange's clock shows it
const char* GetMomentPattern(CTime time, int day = GetWallClock().GetDate()); // what is not of that day has its date
CString FormatReportTime(const COrder& report);                               // stocks have milliseconds

int GetReadingTime(); // in milliseconds
bool HasHadTimeToRead(std::int64_t since);
// If he could not read yet what was filled or came while he was away, or has to close it: then it is told again, should
// it go now by itself. That an order was accepted or cancelled before his eyes may be true no more by then.
void AddUnread(std::vector<COrder>& unread, const COrder& report, bool hasRead);

// The newest report is the first row; a double click opens its list in the main window.
class CWinActReportDlg : public CPinnedDlg
{
public:
    CWinActReportDlg(CWnd* owner, std::function<void()> onClosed);
    ~CWinActReportDlg() override;

    void AddReport(const COrder& report, bool isRead = false);
    std::vector<COrder> ListUnread() const; // since he last closed it
    // Answers with the unread ones.
    std::vector<COrder> Withdraw(const std::function<bool(const COrder& report)>& isMeant);
    bool HasReports() const { return !reports_.empty(); }
    void Show(bool show); // the keyboard stays where it is
    void Toggle();        // brings it forward when he does not see it

protected:
    bool OnInitDialog() override;
    CWnd& GetContent() override { return rows_; }
    bool CreateContent() override;
    void OnCancel() override;

private:
    struct Report {
        COrder order;
        std::int64_t since = 0;
        bool isRead = false;
    };

    void Place();
    void InsertRow(int place);
    void OnDoubleClick(const ReportCell& cell);

    const std::function<void()> onClosed_;
    std::vector<Report> reports_; // the oldest first
    CWindowToggle button_;
    CXTPReportControl rows_;
    CTimer layout_{this, [this] { rows_.Populate(); }};
    std::optional<CRect> placed_;
    CTimer placing_{this, &CWinActReportDlg::Place};
    CTimer front_{this, [this] { BringWindowToTop(); }};
};

class CActReportSettingDlg : public CDialog
{
public:
    explicit CActReportSettingDlg(CWnd* owner);

protected:
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;
};
