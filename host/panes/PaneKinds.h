// The kinds of panes (pane::Kind). The program has a kind when the classes of its window and of its settings have
// their records; nothing else names them.
#pragma once

#include "core/Text.h"

#include <memory>

class CModePropertySheet;
class CPaneWnd;

bool HasPaneKind(int kind);
std::vector<int> GetOfferedPaneKinds(); // what the customer can give a tab
bool IsPaneKindOffered(int kind);
CString GetPaneKindName(int kind);

// Without its window. For a kind that the program lacks it is a pane that says so.
std::unique_ptr<CPaneWnd> MakePaneWnd(int kind);
bool HasSettingsSheet(int kind);
// Empty for a kind that has none.
std::unique_ptr<CModePropertySheet> MakeSettingsSheet(int kind);
