// What the customer types into the symbol boxes of a main window, or simply onto a page.
#pragma once

#include "core/Text.h"
#include "ui/CmdTarget.h"

class CMainFrame;
class CWnd;

class CSymbolInput : public CCmdTarget
{
public:
    explicit CSymbolInput(CMainFrame& frame);
    ~CSymbolInput() override;

    // The customer began to type on a page: he goes on in the symbol box, behind this text.
    void StartSymbolInputText(const CString& text);
    // The symbol that the active pane shows now. No box comes up for it, and none takes the keyboard.
    void ShowSymbol(const CString& symbol);
    // What stands in the symbol box, trimmed. Empty while none is shown.
    CString GetSymbolText() const;

    // The box that he sees; null when there is none.
    CWnd* FindSymbolEdit() const;

private:
    CMainFrame& frame_;
};
