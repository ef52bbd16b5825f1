#include "ui/inside/Visits.h"

#include "core/Thread.h"
#include "ui/Dialog.h"
#include "ui/OrdersByKeys.h"
#include "ui/Seen.h"
#include "ui/inside/Questions.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowWidget.h"

#include <QTimer>
#include <ranges>

namespace
{
// Enter would answer a question there, or any key order.
bool ActsByKey(const CWnd& window) { return Questions::Get().Find(window.GetSafeHwnd()) || OrdersByKeys(&window); }
} // namespace

bool OrdersByKeys(const CWnd* window) { return dynamic_cast<const IOrdersByKeys*>(window); }

Visits& Visits::Get()
{
    static Visits visits;
    return visits;
}

void Visits::Add(HWND window)
{
    if (!visits_.empty() && visits_.back().window == window) return;
    std::erase_if(visits_, [window](const Visit& each) { return each.window == window || !FromHandle(each.window); });
    visits_.push_back({window, GetTickCount()});
}

// While he is led on, the desktop may give the keyboard to a ladder for a moment. What he types then is not for that.
bool Visits::IsDetour(const CWnd& window) const { return OrdersByKeys(&window) && !HasBeenSeen(ledOn_); }

void Visits::OnActivate(const CWnd& window)
{
    const auto visit = std::ranges::find(visits_, window.GetSafeHwnd(), &Visit::window);
    if (visit != visits_.end() && IsDetour(window)) visit->since = GetTickCount();
    else Add(window.GetSafeHwnd());
}

void Visits::OnReturn(const CWnd& window)
{
    const CWnd* const dialog = window.IsWindowEnabled() ? nullptr : WindowInput::FindDialogFor(window);
    if (!dialog || dialog == &window || IsDetour(window)) return;
    Questions::Get().SetOpener(dialog->GetSafeHwnd(), window.GetSafeHwnd());
    OnReturn(*dialog); // it may wait for an answer too
}

// From here on he is led by this, and not by the desktop when the window goes.
bool Visits::Remove(HWND dialog, HWND opener)
{
    const bool wasIn = IsIn(dialog);
    std::erase_if(visits_, [dialog](const Visit& each) { return each.window == dialog; });
    const bool comesBack = wasIn && FromHandle(opener) && GetLast() != opener;
    if (comesBack) Add(opener);
    if (wasIn && !visits_.empty()) visits_.back().since = GetTickCount();
    return comesBack;
}

bool Visits::ComesBack(HWND window) const
{
    const CWnd* const last = FromHandle(GetLast());
    if (!last || IsWithin(*last, FromHandle(window))) return false;
    const bool isQuestion = Questions::Get().Find(last->GetSafeHwnd()) || Questions::Get().Find(window);
    return !isQuestion && std::ranges::count(visits_, window, &Visit::window) > 0;
}

bool Visits::IsIn(HWND window) const
{
    for (const Visit& each : std::views::reverse(visits_)) {
        if (each.window == window) return true;
        if (const CWnd* const last = FromHandle(each.window)) return IsWithin(*last, FromHandle(window));
    }
    return false;
}

std::int64_t Visits::GetSince(HWND window) const
{
    const auto visit = std::ranges::find(visits_, window, &Visit::window);
    return visit == visits_.end() ? 0 : visit->since;
}

CWnd* Visits::FindNext(const CWnd& ending, bool isAnswered) const
{
    const auto isInSight = [](const CWnd& window) {
        return window.IsWindowVisible() && !WindowWidget::Of(window)->isMinimized();
    };
    CWnd* lastResort = nullptr;
    bool isFirst = true;
    for (const Visit& each : std::views::reverse(visits_)) {
        CWnd* const window = FromHandle(each.window);
        if (!window || IsWithin(*window, &ending)) continue;
        const bool comesBack = std::exchange(isFirst, false) && (isAnswered || IsWithin(ending, window));
        if (!isInSight(*window)) continue;
        if (comesBack || !ActsByKey(*window)) return window;
        if (!lastResort) lastResort = window;
    }
    CWnd* const owner = ending.GetParent() ? ending.GetParent()->GetTopLevel() : nullptr;
    return lastResort && !(owner && isInSight(*owner)) ? lastResort : owner;
}

void Visits::LeadOn(CWnd& next)
{
    next.SetForegroundWindow();
    Add(next.GetSafeHwnd()); // the desktop may tell of it only after what comes next
    ledOn_ = GetTickCount();
    CWnd* const open = next.IsWindowEnabled() ? &next : WindowInput::FindDialogFor(next);
    if (!open || !Questions::Get().Find(open->GetSafeHwnd())) return;
    Questions::Get().SetOpener(open->GetSafeHwnd(), {});
    if (CWnd* const cancel = open->CWnd::GetDlgItem(static_cast<int>(DialogResult::Cancel))) cancel->SetFocus();
}

// The desktop leads him on, before it tells of this or in a moment. It may take the window from which he has only
// opened this one.
void Visits::OnPutAway(const CWnd& putAway)
{
    constexpr int kMoment = 100; // milliseconds, in which no key counts there
    const HWND left = putAway.GetSafeHwnd();
    const bool isStillThere = !visits_.empty() && visits_.back().window == left;
    const CWnd* const before = isStillThere ? FindNext(putAway, false) : nullptr;
    QTimer::singleShot(kMoment, [this, left, wanted = before ? before->GetSafeHwnd() : HWND()] {
        const CWnd* const window = FromHandle(left);
        const CWnd* const active = GetActiveWindow();
        if (!window || !active || active == window || visits_.size() < 2) return;
        const bool isOnTheWay = visits_.back().window == left; // in a ladder
        const bool isLedOn = visits_.end()[-2].window == left && !HasBeenSeen(visits_.back().since);
        if (!isOnTheWay && !isLedOn) return;
        CWnd* next = FromHandle(wanted);
        if (!next || !next->IsWindowVisible()) next = FindNext(*window, false);
        if (next) LeadOn(*next);
    });
}

void Visits::OnPress(HWND pressed)
{
    // He has turned to it, whoever led him there.
    if (std::ranges::count(visits_, pressed, &Visit::window) > 0) Add(pressed);
    if (visits_.empty()) return;
    const bool hasJustCome = visits_.size() > 1 && !HasBeenSeen(visits_.back().since);
    front_ = visits_.end()[hasJustCome ? -2 : -1].window;
}

HWND Visits::FindBefore(HWND clicked) const
{
    const bool hasComeByIt = visits_.size() > 1 && visits_.back().window == clicked && front_ != clicked;
    return hasComeByIt ? visits_.end()[-2].window : HWND();
}

void Visits::PassThrough(HWND clicked)
{
    if (FindBefore(clicked)) std::swap(visits_.back(), visits_.end()[-2]);
}

void Visits::SeeAll()
{
    for (Visit& each : visits_)
        each.since = 0;
    ledOn_ = 0;
}
