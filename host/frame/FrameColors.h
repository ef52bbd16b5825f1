// The color scheme of a main window and of all that is in it.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "draw/ColorSet.h"
#include "ui/CmdTarget.h"

class CMainFrame;

class CFrameColors : public CCmdTarget
{
public:
    explicit CFrameColors(CMainFrame& frame);

    CColorSet& GetColorSet() { return colors_; }

    void Load();
    void Save() const;

private:
    void SetScheme(int scheme);
    void SetReportScheme(int place);
    void ApplyWorkspaceColors(int slot);
    void Show(int scheme);
    bool HasScheme(int scheme) const { return scheme == scheme_; }
    bool HasReportScheme(int place) const { return place == reportScheme_; }
    bool ShowsNoReports() const;
    void OnKysNews(const KYSNotify& notify);

    CMainFrame& frame_;
    CColorSet colors_;
    int scheme_ = 0;       // the customer's choice, whatever a page shows meanwhile
    int reportScheme_ = 0; // and that for the workspace of reports, by its place in the menu
    int shown_ = 0;
};
