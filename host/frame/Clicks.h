// Whose the keyboard is after a click in a main window.
#pragma once

// The bar that is worked by keys has it, and keeps it while he clicks on a page or turns to another.
bool IsTradePaneQuickBar();
