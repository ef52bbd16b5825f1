// A bar that floats in a small frame of its own. Closing that only hides it.
#pragma once

#include "ui/Wnd.h"

class CFloatDialogBar;

class CKyDockFrame : public CWnd
{
public:
    explicit CKyDockFrame(CFloatDialogBar& bar) : bar_(bar) {}

protected:
    bool OnCreate() override;
    void OnSize(CSize) override;
    void OnClose() override;

private:
    CFloatDialogBar& bar_;
};

class CFloatDialogBar : public CWnd
{
public:
    // Hidden at first. It ends with its owner.
    bool Create(CWnd& owner, const CString& title, int id, const CRect& onScreen);

    void ShowBar(bool show) { frame_.ShowWindow(show); }
    bool IsBarShown() const { return frame_.IsWindowVisible(); }
    void MoveBar(CPoint onScreen); // as near as a monitor allows
    CSize GetFloatingSize() const { return frame_.GetClientRect().Size(); }
    void SetFloatingSize(CSize size);

protected:
    friend class CKyDockFrame;
    virtual void OnBarClose() = 0; // by the user

private:
    CKyDockFrame frame_{*this};
};
