// The form in which he types a number. A click beside it may lead the keyboard into a page or a window, and his next
// key still be for the number: what confirms that or takes back a figure would send or delete what is marked there.
// Such a key does nothing there until he turns to it, by a click into it, an arrow or a character. Only clicks lead him
// away unseen: he has turned to wherever his keys have led him, and to what his click has opened or filled.
//
// A logout may take away whatever he works in, a form, a list, a ladder or a dialog: wherever the keyboard comes to
// then it is the same, and still behind the next login. In a part that stays he goes on.
//
// Nor has he turned to a window that he has only brought forward by a click on its menus, a bar or its caption: his
// next key may be for the row that he has marked in the one where he works. Nor is a figure then for a number there.
#pragma once

#include "ui/Message.h"

#include <optional>

class CWnd;

class NumberEntry
{
public:
    // Whether a key may be for the number, and not for what has the keyboard.
    bool Claims(int key, HWND topLevel, const CWnd& focus) const;

    void TurnTo(const CWnd& focus); // from now on his keys are meant for that
    void Leave(const CWnd& part);   // by Escape, which has led him to what he may not mean
    void End(const CWnd& part);     // he has closed it himself
    void Lose();                    // what he works in may go now, by no press that was meant for it

    // Where his last press, a click on that window or a key, has led the keyboard. Told before the next one.
    void Follow(const CWnd& focus, std::optional<HWND> clicked);
    void OnKey(int key, const CWnd& focus); // which counts there
    void OnClick(HWND topLevel, const CWnd* target);
    void OnCaptionClick(CWnd& topLevel);               // on the desktop's, which no window hears of
    void OnOpen(HWND topLevel) { opened_ = topLevel; } // by his press: he sees it come

private:
    void LeaveForm();
    void LeaveWindow(HWND left);

    HWND form_;   // none: he types no number
    HWND left_;   // the window that it belongs to, if he has clicked elsewhere since
    HWND window_; // in which he works, while a click has brought another one forward
    HWND lost_;   // the part in which he worked at a logout, if he has turned nowhere since
    HWND opened_;
};

bool IsField(const CWnd* window);       // in which he writes, or chooses from its list
const CWnd& GetPart(const CWnd& focus); // what Enter is for there: the form around a field, else the window itself
