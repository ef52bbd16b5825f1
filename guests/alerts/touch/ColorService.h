// The colours of a main window for windows that stand outside it.
#pragma once

#include "core/Color.h"
#include "frame/FramePart.h"
#include "kyUtil/NotifyWndList.h"

class CColorService : public CFramePart
{
public:
    explicit CColorService(CMainFrame& frame);

    // What the customer sees now is the scheme -1. What is unknown is black.
    int GetKind() const; // the number of that scheme
    COLORREF GetColor(int slot) const { return GetSchemeColor(slot, -1); }
    COLORREF GetSchemeColor(int slot, int scheme) const;
    COLORREF GetSymbolColor(const CString& symbol) const { return GetSymbolColorOfScheme(symbol, -1); }
    COLORREF GetSymbolColorOfScheme(const CString& symbol, int scheme) const;

    // They get WM_COLORSCHANGED. False: it was there already, or not.
    bool AddListener(HWND window) { return listeners_.Add(window); }
    bool RemoveListener(HWND window) { return listeners_.Remove(window); }

private:
    void NotifyColorListeners();

    CMainFrame& frame_;
    CNotifyWndList listeners_;
};
