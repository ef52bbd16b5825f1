// The program's numbers for keys and the toolkit's.
#pragma once

#include <Qt>

int ToVirtualKey(int toolkitKey, bool onKeypad);
// The other way round; the keypad's keys need Qt::KeypadModifier beside it.
Qt::Key ToToolkitKey(int virtualKey);
