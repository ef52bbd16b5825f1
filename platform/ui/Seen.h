// A press counts only for what he could have seen when he made it: neither for what has come since, nor for what his
// press before it has uncovered. Whoever draws what orders, cancels or confirms asks this for it.
#pragma once

#include <cstdint>

class CWnd;

// While the press is being handled. The moment is one of GetTickCount; 0: it was always there.
bool HasBeenSeen(std::int64_t since);
// And what it says that he has not asked for.
bool HasBeenRead(std::int64_t since);

// For whoever refuses a press of the mouse for that: nor does the second half of a double click count, and a later one
// is a press by itself. False.
bool IgnorePress();

// HasBeenSeen for what may move: who goes on elsewhere behind a press refused by IgnorePress still goes by what he saw
// then, for as long as he needs to read.
bool HasLookedSince(std::int64_t since);

// Whether he has made it within the time of a double click from then on, as he makes the second half of one.
bool IsWithinDoubleClick(std::int64_t since);

// Enough for what he has brought about himself: it had happened when he pressed.
bool WasPressedAfter(std::int64_t moment);

// Whether he could have seen the window that takes the key which is being handled, or has typed there before. Without
// that Enter, Space, Escape and Delete do nothing. Whoever trades by other keys asks this for them.
bool IsKeyForThisWindow();

// Whether he has stopped for a second since then, and in this window. Else he may go on with presses for what has gone.
bool HasPausedSince(std::int64_t moment);
std::int64_t GetArrival(CWnd& window); // when he came to its top-level window, last from another one or a dialog

// How long the press that is being handled has waited for that, or its letting go; 0 outside of one. After a dialog
// within it, that of his last press there.
int GetInputDelay();

// For whoever gives a window another meaning: a press there, or a key once it has the keyboard, may still be meant for
// the one before. That it comes or moves is known.
void TellOfChange(const CWnd& window);

// The rows of a list have moved, if only by his press before: a click there may still be meant for another one.
void TellOfMove(const CWnd& list);

// His press has filled that field or window, and leads him there: his next keys are for it.
void TellOfTurn(CWnd& window);
// Escape has led him from there to what he may not mean: Enter and Delete do nothing before he turns to that.
void TellOfEscape(const CWnd& left);
// He has closed it himself, and goes on where he worked before.
void TellOfClosing(const CWnd& part);
// A logout may be about to take away what he works in: the same holds wherever else he is then.
void TellOfLoss();
