// The dialogs that wait for his answer, and what he knows of them.
#pragma once

#include "ui/Message.h"

#include <vector>

class CWnd;
class QWidget;

struct Question {
    HWND dialog;
    HWND opener;               // where he worked when it came
    bool leadsBack;            // there: he has opened it, or pressed something in it
    bool isExpected;           // he has asked for it, and pressed nothing in another window since
    std::int64_t since;        // when it was painted: a slow program needs a while
    std::vector<HWND> waiting; // see ui/OpenDialogs.h
    bool isPainted = false;
    bool isNew = true;          // he has pressed nothing since it came
    bool cutsOff = !isExpected; // his first key in it may be for what he was typing
};

class Questions
{
public:
    static Questions& Get();

    void Add(Question question) { questions_.push_back(std::move(question)); }
    void Remove(HWND dialog);
    const Question* Find(HWND dialog) const;
    std::vector<HWND> List() const;   // the innermost last
    bool IsUnread(HWND dialog) const; // it has just come by itself: who closes or minimises a window means another one
    void KeepUnread(const CWnd& minimised); // in sight: the desktop hides it with its owner

    void OnPaint(const QWidget& topLevel);
    void SetOpener(HWND dialog, HWND opener);  // he has come to that one for it; none: he is led, and goes back
    enum class Press { Other, Stray, Answer }; // stray: a character that nothing there takes
    void OnPress(HWND topLevel, Press press);
    // He types in that one. If it has come by itself, this may be the rest of what he had begun where he worked.
    void CutOff(HWND dialog);
    void SeeAll(); // for tests

private:
    std::vector<Question> questions_;
};
