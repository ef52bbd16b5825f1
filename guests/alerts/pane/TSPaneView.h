// One of the things that the pane for what happens now can show. It is a window within the pane, which makes and ends
// it.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/Input.h"

#include <vector>

class CFontRef;
class CDC;
class DUDPaneWnd;
class RvNotify;

class ITSPaneView
{
public:
    virtual ~ITSPaneView() = default;

    virtual bool Create(DUDPaneWnd& pane) = 0;
    virtual void Destroy() = 0; // before the object's end: nothing is heard from now on
    virtual void Setup() = 0;   // with the pane's settings and list as they are now

    // The pane draws the title, unless the view takes its place too.
    virtual void Move(const CRect& client, int titleHeight) = 0;
    virtual void DrawHeader(CDC& dc, const CRect& title) = 0;
    virtual void OnFontChanged() = 0;
    virtual void OnColorChanged() = 0;

    virtual void SetActive(bool) {}   // whether the customer can see it
    virtual bool SetFrozen(bool) = 0; // while a menu is open nothing moves; answers with what it was
    virtual void SetSpeed(int) {}     // of a ticker
    virtual bool ScrollByKey(const Key&) { return false; }
    virtual void OnDataNotify(const RvNotify&) {}
    virtual std::vector<CString> GetSymbols() const = 0; // that it shows, each once
};
