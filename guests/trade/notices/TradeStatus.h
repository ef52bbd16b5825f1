// The lights of the trading line and of the report lines in the status bar of every main window. Where
// customers log in to trade, the reports have an icon on the desktop too. Never seen itself.
#pragma once

#include "services/MsgSymbol.h"
#include "ui/Timer.h"
#include "ui/TrayIcon.h"
#include "ui/Wnd.h"

#include <map>
#include <set>

class CMainFrame;
class CMgrLm2;
class COrder;

namespace statuspane
{
inline constexpr int Trading = 5093;
inline constexpr int Reports = 5076;
inline constexpr int ReportList = 5092;
} // namespace statuspane

class CTradeStatus : public CWnd
{
public:
    explicit CTradeStatus(CMgrLm2& manager);
    ~CTradeStatus() override;

    void Update();
    CString GetReportStateText() const;        // in a word; empty without a trading service
    void ShowReportNotice(const COrder& fill); // the icon blinks until it is clicked

protected:
    bool OnCreate() override;
    void OnDestroy() override { icon_.Hide(); }

private:
    struct Light {
        int good = 0; // of its lines
        int bad = 0;
        std::vector<CString> lines;
    };

    Light GetTradeState() const;
    Light GetReportState() const;
    static void ShowLight(CMainFrame& frame, int pane, const CString& label, const Light& light);
    static void ShowListButton(CMainFrame& frame);
    void SetReportIconState(const Light& light);
    void LogReportLines(const Light& light);
    void OnTrayIcon(int, TrayClick);
    void OnMsgNews(MsgKind kind, const CMsgSymbol& connection);
    void AskForLists();

    CMgrLm2& manager_;
    using Line = std::pair<CString, CString>; // service and message id
    std::map<Line, MsgStatus> lines_;
    std::set<Line> broken_; // of those that he needs
    CString logged_;        // last, about the report lines
    CTrayIcon icon_;
    CTimer asking_{this, &CTradeStatus::AskForLists}; // while one is broken
};
