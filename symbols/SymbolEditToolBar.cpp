/*
 * Shows and hides a bar around one symbol box, and tells its owner when either is due.
 * ShowBarLater starts a delay that ends in one message; while the bar is shown, Watch checks
 * repeatedly whether mouse and keyboard are both gone. The owner answers by calling ShowBar or
 * HideBar.
 */
#include "symbols/SymbolEditToolBar.h"

#include "resources/commands/Symbols.h"
#include "ui/Pointer.h"

namespace
{
constexpr int kShowDelay = 2000;
constexpr int kLook = 200;
} // namespace

CKYSymbolEditToolBar::CKYSymbolEditToolBar() = default;
CKYSymbolEditToolBar::~CKYSymbolEditToolBar() = default;

bool CKYSymbolEditToolBar::Create(CWnd& parent, int id, int boxWidth)
{
    if (!CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE})) return false;
    if (!box_.Create(*this, cmd::SymbolBarBox.value, boxWidth)) return false;
    MoveWindow(box_.GetClientRect());
    return true;
}

void CKYSymbolEditToolBar::ShowBar(Keyboard keyboard)
{
    // Otherwise the owner would still be told that a bar already shown is due.
    delay_.Stop();
    watch_.Start(kLook);
    ShowWindow(true);
    BringWindowToTop();
    if (keyboard == Keyboard::Take) box_.SelectAll();
}

void CKYSymbolEditToolBar::ShowBarLater()
{
    if (!delay_.IsRunning()) delay_.StartOnce(kShowDelay);
}

void CKYSymbolEditToolBar::HideBar()
{
    delay_.Stop();
    watch_.Stop();
    ShowWindow(false);
    if (box_.IsEditing()) GetOwner()->SetFocus();
}

void CKYSymbolEditToolBar::TellDue() { SendMessage(GetOwner()->GetSafeHwnd(), WM_SYMBOLBARDUE()); }

// The mouse may leave through any of the box's windows, of which none tells.
void CKYSymbolEditToolBar::Watch()
{
    // Sent again at each check until HideBar stops the timer.
    if (!box_.IsEditing() && !IsMouseOver(*this)) SendMessage(GetOwner()->GetSafeHwnd(), WM_SYMBOLBARLEFT());
}
