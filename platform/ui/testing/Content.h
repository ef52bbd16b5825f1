// Whether a window shows something, as somebody sees it who looks at the screen.
#pragma once

class CWnd;

namespace input
{
// The height that is filled with text or figures, in pixels. A plain ground, borders and rulings are nothing.
int MeasureContent(const CWnd& window);
} // namespace input
