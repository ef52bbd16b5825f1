// Pages, tabs, lists and symbols can turn by themselves. When they may, all of them ask here.
#pragma once

class CWnd;

// What he sees must stay while he works with it: under an open menu or a dialog, while he holds a mouse button, and
// while a symbol that he types, or an order that he has begun, is not finished. What nobody sees does not turn either.
bool MayChangeByItself(CWnd& view);
