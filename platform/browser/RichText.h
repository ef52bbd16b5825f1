// Shows a short HTML text without the engine: paragraphs, tables and colors. It runs no script and fetches nothing.
#pragma once

#include "ui/Wnd.h"

class CRichTextWnd : public CWnd
{
public:
    void SetHtml(const CString& html);
    CString GetWindowText() const override; // without its markup
    void ShowScrollBars(bool show);

protected:
    bool OnCreate() override;
    virtual void OnLink(const CString&) {}
};
