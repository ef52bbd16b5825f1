// Whose the keyboard is after a click in a main window. What takes it by a click, as a box or a list, does so later.
#pragma once

class CMainFrame;
class CWnd;

// Before the click reaches its window: what he types next is no quantity of an order that he has begun elsewhere.
void FollowClick(CMainFrame& frame, CWnd* clicked);

// The bar that is worked by keys has the keyboard, and keeps it through a click into a table.
bool IsTradePaneQuickBar();
