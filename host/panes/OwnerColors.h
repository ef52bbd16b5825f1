#pragma once

class CColorSet;
class CWnd;

// Those of the main window that this one stands in, or else those of the first main window.
const CColorSet& GetOwnerColorSet(const CWnd& window);
