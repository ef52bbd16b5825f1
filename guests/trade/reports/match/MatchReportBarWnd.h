// The reports of watched accounts along the lower edge of a main window, for those who may watch some.
#pragma once

#include "frame/FramePart.h"
#include "trade/reports/match/MatchReportLink.h"
#include "trade/reports/match/MatchReportListWnd.h"
#include "trade/reports/match/MatchReportToolBar.h"
#include "ui/Frame.h"

class CMatchReportModeData;
struct NelmAnswer;

class CMatchReportBarWnd : public CControlBar
{
public:
    CMatchReportBarWnd();
    ~CMatchReportBarWnd() override;

    bool Create(CMainFrame& frame);
    void ApplySettings(const CMatchReportModeData& settings);
    void Disconnect();
    const CMatchReportStore& GetStore() { return list_->GetStore(); }

    CSize CalcFixedLayout(bool horizontal) const override;

protected:
    void OnDestroy() override;
    void OnSize(CSize) override;
    void OnPaint() override;
    void OnContextMenu(CPoint onScreen) override;

private:
    void OnQuery(const CMatchReportRec& report);
    void OnMsgNotify(MsgKind kind, const CMsgSymbol& subscription);

    CModeFontSet fonts_;
    std::optional<CMatchReportListWnd> list_;
    CMatchReportLink link_;
    int rows_ = 0;
};

class CFrameMatchReports : public CFramePart
{
public:
    explicit CFrameMatchReports(CMainFrame& frame);
    ~CFrameMatchReports() override;

    CMatchReportBarWnd& GetBar() { return bar_; }
    void TakeAccounts(); // those of the pages, while the bar has none of its own

    bool OnFrameCreate() override;
    void BeginSession() override;
    void EndSession() override;
    void FillMenus(CMenu& menu) override;

private:
    void OnChildActivated(int slot);
    void FillToolBar();
    void OnInitPopup(CMenu& menu, CommandId) { FillMenus(menu); }
    bool HasRight() const;
    bool IsOffered() const { return hasSession_ && HasRight(); }
    void Show(bool show);
    void EditSettings();
    void OnNelmNotify(const NelmAnswer& answer);

    CMainFrame& frame_;
    CMatchReportBarWnd bar_;
    CMatchReportToolBar tools_;
    std::unique_ptr<CMatchReportModeData> settings_;
    bool hasSession_ = false;
};
