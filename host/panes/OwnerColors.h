#pragma once

class CColorSet;
class CWnd;

// Those of the main window that this one stands in; the first scheme for a window that stands in none.
const CColorSet& GetOwnerColorSet(const CWnd& window);
