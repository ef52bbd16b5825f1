// The floating window of the mini mode: the day of one symbol and its quote. It fades while the mouse is elsewhere. A
// click on its caption leads to the symbol's page in the main window.
#pragma once

#include "settings/mini/Fade.h"
#include "settings/mini/MiniWindow.h"
#include "ui/Timer.h"

class CMiniPopupDlg : public CMiniWindow
{
public:
    CMiniPopupDlg();

    // Beside the window that asks for it, unless the customer has put it elsewhere.
    void Show(CWnd& beside, const CString& symbol, const CString& list);
    void SetFadeLevel(int maximum);

protected:
    void OnMove(CPoint at) override;
    void OnShowWindow(bool show) override;
    void OnCancel() override { ShowWindow(false); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;

private:
    bool OnSetSymbol(const CString& symbol);
    void OpenPage() const;
    void PlaceBeside(const CRect& window);
    void Fade();

    CFade fade_;
    CTimer clock_{this, &CMiniPopupDlg::Fade};
    WndPtr<CWnd> beside_;
    std::optional<CPoint> place_; // where it was put; the customer moves it from there
    CRect pressed_;               // where it was when he pressed the button
    CString symbol_;
    CString list_; // "type,id", from which he came
};
