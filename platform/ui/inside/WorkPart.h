// The part of a window to which he has turned last: the form in which he types a number, a list, a ladder or a dialog.
// He turns by a click into it, an arrow or a character, and to wherever his keys have led him, or a click that has
// opened or filled something. When he closes it he goes on in the one before. Nothing else moves him: a window that the
// program brings forward is one that he has yet to turn to.
//
// Another click may lead the keyboard away: one beside his number, or on a bar or the caption of another window. So may
// a command that he gives from a field by its key, and a logout. His next key may still be for the part where he works:
// what confirms a number, takes back a figure or deletes a row does nothing elsewhere until he turns there, also behind
// the next login. Nor does a figure in another window, where a ladder, a page or a field would take it.
#pragma once

#include "ui/Message.h"

#include <vector>

class CWnd;
class QKeyEvent;

class WorkPart
{
public:
    // Whether a key may be for that part, and not for what has the keyboard.
    bool Claims(const QKeyEvent& press, HWND topLevel, const CWnd& focus) const;

    void TurnTo(const CWnd& focus); // from now on his keys are meant for that
    void Leave(const CWnd& part);   // by Escape, which has led him to what he may not mean
    void End(const CWnd& part);     // he has closed it, and goes on where he worked before
    void Lose() { is_ = Lost; }     // what he works in may go now, by no press that was meant for it

    // Where his last press, perhaps a click on that window, has led the keyboard. Told before the next one.
    void Follow(CWnd& focus, const CWnd* clicked, bool wasThere);
    void OnKey(const QKeyEvent& press, const CWnd& focus); // which counts there
    void OnClick() { reached_ = {}; } // it may have brought the window forward, whether it counts or not
    void TakeClick(HWND topLevel, const CWnd* target);
    void OnCaptionClick(CWnd& topLevel);                // on the desktop's, which no window hears of
    void OnOpen(HWND topLevel) { reached_ = topLevel; } // by his press, or he has asked for it: he sees it come
    void OnActivate(HWND topLevel, bool isLed);         // by a click or the program; else by keys of the desktop

private:
    struct Place {
        HWND part;
        bool isNumber = false; // he types one there
        bool hasLeft = false;  // by Escape, and has not turned to where that has led him
        bool operator==(const Place&) const = default;
    };
    Place GetPlace() const { return places_.empty() ? Place() : places_.back(); }
    void Add(Place place);
    bool IsBeside(HWND topLevel) const; // he sees it in another window

    std::vector<Place> places_; // to which he has turned, the last one last
    // Away: a click has led the keyboard elsewhere. Lost: a logout may have taken the part.
    enum { There, Away, Lost } is_ = There;
    HWND reached_; // the window that he has opened, asked for, or come to by keys of the desktop
};

bool IsField(const CWnd* window);       // in which he writes, or chooses from its list
const CWnd& GetPart(const CWnd& focus); // what Enter is for there: the form around a field, else the window itself
bool IsCommand(const QKeyEvent& press); // with Control or Alt: it means the same wherever he is
bool Writes(const QKeyEvent& press);    // a character, or takes one back
