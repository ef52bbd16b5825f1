// A pane with the reports of the accounts that its settings name, as a table or as a ticker.
#pragma once

#include "panes/PaneWnd.h"
#include "trade/reports/match/MatchReportLink.h"
#include "trade/reports/match/MatchReportListWnd.h"
#include "trade/reports/match/MatchReportMarqueeWnd.h"

class CMatchReportModeData;
struct NelmAnswer;

// Owns both views and the link that supplies them. Layout decides which view is visible from the
// settings, so code that changes the settings has to lead there, as Change does through
// OnFontChanged.
class CMatchReportPaneWnd : public CPaneWnd
{
public:
    CMatchReportPaneWnd();
    ~CMatchReportPaneWnd() override;

    // Callable only once OnCreate has made the list.
    const CMatchReportStore& GetStore() { return list_->GetStore(); }

    void OnInitialUpdate() override;
    void OnViewShown(bool shown) override { marquee_.SetHold(!shown); }
    void ApplyModeSetting(const CModeData& changed) override;
    void OnFontChanged() override;

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void DrawBody(CDC& dc) override;
    void OnContextMenu(CPoint onScreen) override;
    void OnSetFocus() override { list_->SetFocus(); }

private:
    // Refers to the pane's current mode data, which must exist; changes through it take effect in
    // place.
    CMatchReportModeData& GetSettings() const;
    bool IsTable() const;
    void SetSpeed(int place);
    bool HasSpeed(int place) const;
    int GetTitleHeight() const;
    void Layout();
    void Change(const std::function<void(CMatchReportModeData&)>& change);
    void Connect();
    void Reload();
    void OnQuery(const CMatchReportRec& report);
    void OnMsgNotify(MsgKind kind, const CMsgSymbol& subscription);
    void OnNelmNotify(const NelmAnswer& answer);

    // Must stand before the list and the marquee: both keep a reference to it, and members are
    // destroyed in reverse order.
    CModeFontSet fonts_;
    // Optional because its constructor takes the pane's colours, which OnCreate passes in.
    std::optional<CMatchReportListWnd> list_; // from the pane's creation on
    CMatchReportMarqueeWnd marquee_{fonts_};
    CMatchReportLink link_;
};
