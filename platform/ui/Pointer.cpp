#include "ui/Pointer.h"

#include <QCursor>

void SetCursorPos(CPoint onScreen) { QCursor::setPos(onScreen.x, onScreen.y); }
