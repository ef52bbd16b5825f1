// While it is open, each place of the page that the customer clicks joins the group of the active one, at once.
#pragma once

#include "ui/Dialog.h"

class CPageViewWnd;
class CPaneFrame;

class CSyncPanesDlg : public CDialog
{
public:
    CSyncPanesDlg(CPageViewWnd& view, int group);

protected:
    bool OnInitDialog() override;
    void OnCancel() override { OnOK(); } // there is nothing left to take back
    void OnCancelMode() override {}      // the mouse stays captured while the main window is clicked
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;

private:
    CPaneFrame* HitTest(CPoint at) const;
    void SetGroup(CPaneFrame& frame) const;
    void JoinPane(CPaneFrame& frame) const;

    const WndPtr<CPageViewWnd> view_;
    const int group_;
};
