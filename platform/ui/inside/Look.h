#pragma once

class QColor;
class QPainter;
class QRect;

// Gives the toolkit's own controls the font and the colours of the program, whatever the desktop is set to.
void SetLook();

// Lines just within the edges. The toolkit's own are lost where a point is no whole number of pixels.
void DrawFrame(QPainter& painter, const QRect& rect, const QColor& color);
