#pragma once

#include <vector>

class CDialog;

// Those that wait for the user, above whichever window; the innermost last.
std::vector<CDialog*> GetOpenDialogs();
