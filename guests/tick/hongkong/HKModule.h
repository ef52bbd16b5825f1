// What the modules of the Hong Kong page share: the lines around them, and that a click on one of them gives up what a
// drawing tool has begun on the page's chart.
#pragma once

#include "tick/views/TickChildWnd.h"

void DrawModuleFrame(CDC& dc, const CTickChildWnd& module); // its bottom is open
void EndToolAction(const CTickChildWnd& module);

template <class View>
class CHKModuleOf : public View
{
protected:
    void OnLButtonDown(Keys keys, CPoint at) override
    {
        EndToolAction(*this);
        View::OnLButtonDown(keys, at);
    }
    void OnPaintFinish(CDC& dc) override
    {
        View::OnPaintFinish(dc);
        DrawModuleFrame(dc, *this);
    }
};

// The base of those that have no twin on the page of other symbols.
class CTickNoToolChildWnd : public CHKModuleOf<CTickChildWnd>
{
};
