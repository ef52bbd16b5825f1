/*
 * Keeps track of the open dialogs that put a question to the user, and of whether he has had the
 * time to read each. OnPaint notes when a question first came into view, and IsUnread judges by
 * that moment. OnPress revises the flags of all questions at each press, while CutOff passes word
 * back along the chain of openers. Entries are found by their dialog's handle.
 */
#include "ui/inside/Questions.h"

#include "core/Thread.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/CutOff.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"
#include "ui/Wnd.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowWidget.h"

Questions& Questions::Get()
{
    static Questions questions;
    return questions;
}

void Questions::Remove(HWND dialog)
{
    std::erase_if(questions_, [dialog](const Question& each) { return each.dialog == dialog; });
}

const Question* Questions::Find(HWND dialog) const
{
    const auto found = std::ranges::find(questions_, dialog, &Question::dialog);
    return found == questions_.end() ? nullptr : &*found;
}

std::vector<HWND> Questions::List() const
{
    std::vector<HWND> dialogs;
    std::ranges::transform(questions_, std::back_inserter(dialogs), &Question::dialog);
    return dialogs;
}

// A dialog that is not in the list, or whose question was expected, never counts as unread.
bool Questions::IsUnread(HWND dialog) const
{
    const Question* const question = Find(dialog);
    return question && !question->isExpected && !HasBeenRead(question->since);
}

void Questions::KeepUnread(const CWnd& minimised)
{
    // The loop walks a copy of the handles, so it holds no iterator into questions_ while
    // KeepInSight runs.
    for (const HWND each : List()) {
        CWnd* const dialog = FromHandle(each);
        if (!dialog || !IsUnread(each) || !IsWithin(*dialog, &minimised)) continue;
        // With the flag cleared, the next OnPaint sets the time again and the reading starts
        // afresh.
        std::ranges::find(questions_, each, &Question::dialog)->isPainted = false; // he has yet to see it there
        KeepInSight(*dialog, true);
    }
}

void Questions::OnPaint(const QWidget& topLevel)
{
    for (Question& each : questions_) {
        const CWnd* const dialog = each.isPainted ? nullptr : FromHandle(each.dialog);
        // Null stands for a question already painted as well as for a window that is gone; only
        // the first paint sets the time.
        if (!dialog || WindowWidget::Of(*dialog) != &topLevel) continue;
        each.isPainted = true;
        each.since = GetTickCount();
    }
}

void Questions::SetOpener(HWND dialog, HWND opener)
{
    for (Question& each : questions_)
        if (each.dialog == dialog) each.opener = opener, each.leadsBack = true;
}

// Who has pressed something in a window thinks of no question that another one may still have for him. Who presses
// something in the question has come back to where he worked when it came.
void Questions::OnPress(HWND topLevel, Press press)
{
    const CWnd* const window = FromHandle(topLevel);
    for (Question& each : questions_) {
        each.isNew = false;
        // Pressing in a question clears its own cutsOff and leaves that of the others; leadsBack,
        // once set, stays set here.
        each.cutsOff &= each.dialog != topLevel;
        each.leadsBack |= each.dialog == topLevel;
        // An answer makes the question expected, a stray press makes it unexpected, and any other
        // press leaves it as it was.
        if (each.dialog == topLevel)
            each.isExpected = press == Press::Answer || (each.isExpected && press != Press::Stray);
        else if (window && !IsWithin(*window, FromHandle(each.dialog))) each.isExpected = false;
    }
}

// That may have been a question too, which has come a moment before.
void Questions::CutOff(HWND dialog)
{
    const auto find = [this](HWND window) { return std::ranges::find(questions_, window, &Question::dialog); };
    // The exchange clears each flag in passing, so even openers that form a ring are visited once.
    // If A opened B and B opened C, CutOff(C) tells B's entry, then A's if B's flag was set too.
    for (auto each = find(dialog); each != questions_.end() && std::exchange(each->cutsOff, false);) {
        CWnd* const opener = FromHandle(each->opener);
        if (!opener) return;
        if (auto* const entry = FindAround<ICutOff>(GetFocusIn(*opener))) entry->OnCutOff();
        each = find(opener->GetSafeHwnd());
    }
}

void Questions::SeeAll()
{
    for (Question& each : questions_) {
        each.isExpected = true;
        each.since = 0;
    }
}
