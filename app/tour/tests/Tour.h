// A customer's way through the real program on the house market, in the middle of a trading day: he logs in, looks at
// one window after the other, and closes it.
#pragma once

#include "core/Text.h"

#include <functional>
#include <vector>

class CMainFrame;
class CWnd;

class CTour
{
public:
    static void Take(const std::function<void(CTour&)>& way, const char* account = "demo");

    CMainFrame& GetFrame() const;
    std::vector<CWnd*> GetWindows() const; // all of the program, with what is in them
    void OpenPage(const CString& link);

    // It must show something soon, and so must each pane in it. Leaves its pictures, the main window's in each size and
    // on both grounds.
    void Look(const CString& name);
    void LookAt(CWnd& window, const CString& name);

    // Orders of each market, filled and waiting, for all that lists them.
    void SendOrders();

private:
    bool AwaitWebPages() const;
};
