// The marks beside symbols that had an alert today, and what comes up when the customer clicks on one. A window draws
// its marks through here, so that a click finds what was drawn last. Windows' thread.
#pragma once

#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "core/Geometry.h"
#include "ui/Message.h"

#include <optional>

class CDC;
class CWnd;

// The small list of one symbol's alerts, of which every main window has one.
class IAlertInspector
{
public:
    // Beside this point of the screen.
    virtual void Show(const CString& symbol, AlertSide side, CPoint onScreen, CWnd& owner) = 0;
    virtual void Hide() = 0;
    virtual const CString& GetSymbol() const = 0; // empty while it is hidden

protected:
    ~IAlertInspector() = default;
};

struct SymbolAlertDrawItem {
    CString symbol;
    CRect rect;                       // the mark is a square in its middle
    AlertSide side = AlertSide::None; // None: alerts of all sides
};

class IZelkSymbolAlertMgr final : private IZelkSymbolAlertDataSink
{
public:
    // Whose inspector belongs to a window; null: it has none.
    using FindInspector = IAlertInspector* (*)(CWnd& window);
    explicit IZelkSymbolAlertMgr(FindInspector find);
    ~IZelkSymbolAlertMgr();

    // Call it for every symbol, with or without an alert: the place is drawn again when that changes. False: the symbol
    // has none, and nothing was drawn.
    bool Draw(CWnd& window, CDC& dc, const SymbolAlertDrawItem& item);
    void Forget(HWND window) { drawn_.erase(window.value); } // it ends, or shows something else
    void Forget(HWND window, const CDC& dc);                 // that part of it is about to be painted anew

    const SymbolAlertDrawItem* HitTest(HWND window, CPoint at) const;
    bool OnClick(CWnd& window, CPoint at); // false: there is no mark
    void CloseInspector(CWnd& window);     // its pane shows other symbols now

private:
    void OnAlertArrived(const SymbolAlert& item) override;
    void OnReset() override { RedrawAll({}); }
    void OnReload() override { RedrawAll({}); }
    void RedrawAll(const CString& symbol); // empty: those of all symbols

    FindInspector findInspector_;
    std::map<std::uintptr_t, std::vector<SymbolAlertDrawItem>> drawn_; // by window
};

// Null before the program has one, and after its end.
void InitZelkSymbolAlertMgr(IZelkSymbolAlertMgr::FindInspector find);
void FiniZelkSymbolAlertMgr();
IZelkSymbolAlertMgr* GetIZelkSymbolAlertMgr();
