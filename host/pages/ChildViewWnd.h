// The base of whatever fills a workspace: pages, web pages, modules. The view makes one by the name of its class
// (pages/View.h), so each kind has a line "static const RuntimeClass<...> record;".
#pragma once

#include "ui/Wnd.h"

class CkyDoc;
class CkyView;
class CPageLink;
class CPaneWnd;
struct CPrintInfo;

class CChildViewWnd : public CWnd
{
public:
    // Null without a window.
    CkyView* GetParentView() const;
    CkyDoc* GetDocument() const;
    bool IsInActiveChild() const;

    virtual void InitialUpdate() {} // when its window is there, and for each link that it stays for
    virtual bool StaysFor(const CPageLink&) const { return false; } // the next link needs no new window
    // Its workspace came to the front, or another one did. Also told when it is opened behind another one.
    virtual void OnShowStateChanged(bool) {}
    virtual bool OutlastsLogin() const { return false; }           // in a special workspace, which is emptied otherwise
    virtual CPaneWnd* GetActivePaneWnd() const { return nullptr; } // on which bars and chart tools work
    // How it looks, in its own words. Whoever comes back to its link finds them there (CPageLink::GetViewState).
    virtual CString GetViewState() const { return {}; }

    // --- Symbols and typed codes.
    virtual CString GetSymbolText() const { return {}; } // empty: it shows none
    virtual CString GetSymbolListText() const { return {}; }
    virtual bool CanAcceptSymbol(const CString&) const { return false; } // asked before WM_SETSYMBOL
    virtual bool HandleCodeInput(const CString&) { return false; }       // "*21". False: not its code
    virtual bool AcceptsSymbolInput() const { return true; }             // typing on it begins a symbol

    // --- Printing. Most kinds are one sheet that shows what they paint.
    virtual bool BeginPrinting(CPrintInfo&) { return true; } // counts the sheets. False: the customer gave up
    virtual void PrintDraw(CDC& dc, const CPrintInfo& info);
    virtual void EndPrinting() {}

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    // Asked only with the keyboard layout that has function keys. True: taken.
    virtual bool OnFunctionKey(const Key& key) { return HandleFunctionKey(key); }
    bool HandleFunctionKey(const Key& key);
    // A key that is taken here never reaches the main window, and must stop the turning of pages all the same.
    void TellAutoPlay(const Msg& msg);

private:
    bool StartSymbolInput(const CString& typed);
};
