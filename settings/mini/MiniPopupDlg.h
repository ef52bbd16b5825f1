// The floating window of the mini mode: the day of one symbol and its quote. It fades while the mouse is elsewhere.
#pragma once

#include "kyUI/CaptionDlg.h"
#include "settings/mini/Fade.h"
#include "trade/mini/MiniPage.h"
#include "ui/Timer.h"

class CMiniPopupDlg : public COwnerDrawCaptionDlg
{
public:
    CMiniPopupDlg();
    ~CMiniPopupDlg() override;

    // Beside the window that asks for it, unless the customer has put it elsewhere.
    void Show(CWnd& beside, const CString& symbol);
    void SetFadeLevel(int maximum);
    CMiniPage& GetChart() { return chart_; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;
    void OnMove(CPoint at) override;
    void OnShowWindow(bool show) override;
    void OnOK() override {} // Enter is the symbol box's
    void OnCancel() override { ShowWindow(false); }

private:
    bool OnSetSymbol(const CString& symbol);
    void PlaceBeside(const CRect& window);
    void Fade();

    CMiniPage chart_;
    CFade fade_;
    CTimer clock_{this, &CMiniPopupDlg::Fade};
    WndPtr<CWnd> beside_;
    std::optional<CPoint> place_; // where it was put; the customer moves it from there
};
