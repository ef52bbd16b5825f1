// Whose the keyboard is after a click in a main window.
#pragma once

// The bar that is worked by keys has it, and keeps it through a click into a table.
bool IsTradePaneQuickBar();
