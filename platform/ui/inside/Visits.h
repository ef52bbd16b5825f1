// Which windows he has come to, and so where he goes on when one of them closes, is hidden or minimised.
#pragma once

#include "ui/Message.h"

#include <vector>

class CWnd;

bool OrdersByKeys(const CWnd* window); // OrdersByKeys.h

class Visits
{
public:
    static Visits& Get();

    void OnActivate(const CWnd& window);
    void OnReturn(const CWnd& window);     // he has come to it: if it waits for an answer, he goes on there behind that
    void Add(HWND window);                 // he has turned to it
    bool Remove(HWND dialog, HWND opener); // it has ended: who was in it goes on in that one. True: he had left that

    HWND GetLast() const { return visits_.empty() ? HWND() : visits_.back().window; } // where he works
    bool ComesBack(HWND window) const;        // who turns to it now: he has been there, and then in another one
    bool IsIn(HWND window) const;             // where he works, or he did until it ended
    std::int64_t GetSince(HWND window) const; // 0: he never was there

    // Where he goes on after it: where he worked before it came. But in no question, nor in a window that orders by
    // keys, unless this came while he was there, as a part or a question, or nothing else is in sight.
    CWnd* FindNext(const CWnd& ending, bool isAnswered) const;
    // To where he was there, or to what he has to answer first. His next keys may be for the window that he has left:
    // they answer nothing, and order forms look at GetArrival.
    void LeadOn(CWnd& next);
    void OnPutAway(const CWnd& putAway); // hidden or minimised

    void OnPress(HWND pressed);
    HWND FindBefore(HWND clicked) const; // where he worked until his last press brought that one forward, or none
    void PassThrough(HWND clicked); // his last press has only opened something there: he goes on where he was before
    // What lay in front when he made his last press on a window; that may have brought another one forward.
    HWND GetFront() const { return front_; }
    void SeeAll(); // for tests

private:
    struct Visit {
        HWND window;
        std::int64_t since;
    };
    bool IsDetour(const CWnd& window) const;
    std::vector<Visit> visits_; // one for each window, the last one last
    HWND front_;
    std::int64_t ledOn_ = 0; // when a window had gone
};
