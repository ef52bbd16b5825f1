// Which object stands behind a handle. A slot that is used again gives another handle, so that an old one is never
// taken for a new window.
#pragma once

#include "ui/Message.h"

class CWnd;

HWND AddWindow(CWnd& window);
void RemoveWindow(HWND window);
