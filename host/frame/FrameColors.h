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
    bool HasScheme(int scheme) const { return scheme == scheme_; }
    void OnKysNews(const KYSNotify& notify);

    CMainFrame& frame_;
    CColorSet colors_;
    int scheme_ = 0; // the customer's choice, whatever a page shows meanwhile
};
