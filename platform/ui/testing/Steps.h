// Drives a program in a test: each step runs once no message waits any more.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/Dialog.h"
#include "ui/WinApp.h"

#include <functional>
#include <iosfwd>
#include <vector>

class CBitmap;

// How a failed test shows them.
void PrintTo(CPoint point, std::ostream* out);
void PrintTo(CSize size, std::ostream* out);
void PrintTo(const CRect& rect, std::ostream* out);
void PrintTo(COLORREF color, std::ostream* out);

namespace input
{
// Runs the program and takes the steps while it lives. Returns what the program returns.
int Run(CWinApp& app, std::vector<std::function<void()>> steps);

// The same while a dialog is open, or anything else that waits for the user. Each step finds it at rest.
DialogResult Run(CDialog& dialog, std::vector<std::function<void()>> steps);
void During(std::vector<std::function<void()>> steps, const std::function<void()>& body);

// Presses a button of the message box in front, and answers with what it said.
CString AnswerBox(DialogResult button);

// Lets everything happen that is due by now.
void Settle();

// Stands still until another thread has sent or posted something.
void AwaitMessage();

// What the user does when he closes a window by its frame.
void Close(CWnd& window);

// The mouse, at a point of the window. It goes where the screen shows that point, not to this window by force.
enum class Button { Left, Right, Middle };
void Move(const CWnd& window, CPoint at);
void Press(const CWnd& window, CPoint at, Button button = Button::Left);
void Release(const CWnd& window, CPoint at, Button button = Button::Left);
void Click(const CWnd& window, CPoint at, Button button = Button::Left);
void TapFinger(const CWnd& window, CPoint at); // on a touch screen
void DoubleClick(const CWnd& window, CPoint at);
void ClickInMenu(CPoint onScreen); // in the one that is open, or in a list that has dropped down
void Wheel(const CWnd& window, CPoint at, int steps);
// Lets the mouse rest there, and answers with what is explained then; empty when nothing is.
CString Rest(const CWnd& window, CPoint at);
CString GetToolTip(); // at this moment

// The keyboard, to whatever has the focus in the active window.
void PressKey(int virtualKey, Keys held = {});
void PressPadKey(int virtualKey, Keys held = {}); // the one that is there without Num Lock
void PressDesktopKey(int virtualKey);             // while he holds the one that belongs to the desktop
void HoldKey(int virtualKey, bool isDown);
void Type(const CString& text);                          // Chinese comes as from an input method
void TypeAhead(const CWnd& window, const CString& text); // as the display tells it, that knows of no dialog over it yet
bool TakesInputMethod();                                 // else keys come as they are typed

// Leaves what the window shows, with open menus, lists and tips, as a PNG in the folder of test pictures.
void SavePicture(const CWnd& window, const CString& name);
void SavePicture(const CBitmap& picture, const CString& name);

// Controls whose text is wider than they are, each as "id text".
std::vector<CString> FindCutTexts(const CWnd& window);

// Pictures of many windows on one page.
class PictureSheet
{
public:
    PictureSheet();
    ~PictureSheet();
    void Add(const CWnd& window);
    void Save(const CString& name) const;

private:
    struct Pictures;
    std::unique_ptr<Pictures> pictures_;
};

// What the window shows there, its children included.
COLORREF PixelOf(const CWnd& window, CPoint at);
} // namespace input

// Lets the program run until this is so. False: it has not come true in far more time than any machine needs.
[[nodiscard]] bool Await(const std::function<bool()>& isSo);
