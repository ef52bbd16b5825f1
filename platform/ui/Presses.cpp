#include "ui/inside/Presses.h"

#include "core/Thread.h"
#include "ui/ClickAside.h"
#include "ui/DialogKeys.h"
#include "ui/Lists.h"
#include "ui/OnlyChooses.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QMouseEvent>
#include <QStyleHints>
#include <QThread>
#include <QWidget>
#include <chrono>

namespace
{
constexpr CPoint kKeyboard{-1'000'000, 0}; // on no screen
constexpr CRect kKeys{kKeyboard.x, kKeyboard.y, kKeyboard.x + 1, kKeyboard.y + 1};
constexpr std::uint32_t kLongestDelay = 60'000;
constexpr int kAtOnce = 5; // milliseconds, in which nobody presses anything

// How far from a press the next one is at the same place. A finger is less exact.
int GetTremble(const QMouseEvent& press)
{
    if (press.pointerType() != QPointingDevice::PointerType::Finger) return QApplication::startDragDistance();
    return 2 * QGuiApplication::styleHints()->touchDoubleTapDistance();
}

CPoint GetPlace(const QMouseEvent& event)
{
    const QPoint onScreen = event.globalPosition().toPoint();
    return {onScreen.x(), onScreen.y()};
}

bool IsAnswerKey(const QKeyEvent& press)
{
    return press.key() == Qt::Key_Return || press.key() == Qt::Key_Enter || press.key() == Qt::Key_Space;
}

bool IsNear(CPoint one, CPoint other, int tremble)
{
    return std::abs(one.x - other.x) + std::abs(one.y - other.y) < tremble;
}

// Where he sees what he types: in a field, or a page of the web.
bool ShowsText(const CWnd* focus) { return IsField(focus) || dynamic_cast<const ITakesDialogKeys*>(focus); }

// A click there orders nothing. Without the one into a field what he types next would stand in another one.
bool IsHarmless(const CWnd* pressed)
{
    return IsField(pressed) || dynamic_cast<const CTabCtrl*>(pressed) || dynamic_cast<const IOnlyChooses*>(pressed);
}

// A list may pick a row by it, unless it is there to be read alone.
bool TakesLetters(const CWnd* focus)
{
    return ShowsText(focus) || (focus && focus->IsTabStop() && !dynamic_cast<const CButton*>(focus));
}

// The desktop's own keys, and those by which he switches his input method, where he writes nothing.
bool IsForDesktop(const QKeyEvent& press, const CWnd* focus)
{
    const bool switches = press.key() == Qt::Key_Space && press.modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
    return (press.modifiers() & Qt::MetaModifier) || (switches && !ShowsText(focus));
}

// What is there since then, for whoever looks at that moment.
bool IsUnseen(std::int64_t since, std::int64_t moment)
{
    return since != 0 && moment < since + QApplication::doubleClickInterval();
}

bool IsPressOrRelease(QEvent::Type type)
{
    switch (type) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::KeyPress:
    case QEvent::KeyRelease: return true;
    default: return false;
    }
}
} // namespace

Presses& Presses::Get()
{
    static Presses presses;
    return presses;
}

// --- When it was made

Presses::Handling::Handling(const QEvent& event)
{
    if (!IsPressOrRelease(event.type())) return;
    Presses& presses = Get();
    if (presses.IsHandling()) return; // the same one, on its way to a child
    outer_ = std::exchange(presses.handling_, QThread::currentThread()->loopLevel());
    outerPress_ = std::exchange(presses.handled_, presses.pressed_);
    presses.isIgnored_ = event.type() == QEvent::MouseButtonPress || // the second one of a double click comes twice
                         (event.type() == QEvent::KeyRelease && presses.isKeyIgnored_);
    presses.delay_ = measureDelay(static_cast<const QInputEvent&>(event).timestamp());
}

Presses::Handling::Handling(HWND closed)
{
    Presses& presses = Get();
    outer_ = std::exchange(presses.handling_, QThread::currentThread()->loopLevel());
    outerPress_ = std::exchange(presses.handled_, GetTickCount());
    presses.delay_ = 0;
    const QPoint pointer = QCursor::pos();
    presses.Take(closed, {pointer.x(), pointer.y()});
}

Presses::Handling::Handling(std::optional<Origin> origin)
{
    Presses& presses = Get();
    outer_ = std::exchange(presses.handling_, origin ? QThread::currentThread()->loopLevel() : kNone);
    outerPress_ = presses.handled_;
    if (origin) presses.GoOnFrom(*origin);
}

Presses::Handling::~Handling()
{
    if (!outer_) return;
    Presses& presses = Get();
    const bool wasPress = std::exchange(presses.handling_, *outer_) != kNone;
    presses.handled_ = outerPress_;
    presses.RenewUndrawn();
    if (wasPress && !std::exchange(presses.isIgnored_, false)) presses.last_.done = GetTickCount();
}

void Presses::GoOnFrom(const Origin& origin)
{
    handled_ = origin.begun;
    delay_ = static_cast<int>(GetTickCount() - origin.made);
}

bool Presses::IsHandling() const { return handling_ == QThread::currentThread()->loopLevel(); }

// A display on this machine stamps what it tells by this clock. Others have their own, by which every press could seem
// old, and nothing could be ordered.
int Presses::MeasureDelay(std::uint64_t stamp)
{
    static const bool isOurClock = QGuiApplication::platformName() == "xcb" && qgetenv("DISPLAY").startsWith(':');
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return isOurClock ? ReckonDelay(stamp, std::chrono::duration_cast<std::chrono::milliseconds>(now).count()) : 0;
}

// The stamps have 32 bits, which begin anew after 49 days.
int Presses::ReckonDelay(std::uint64_t stamp, std::int64_t now)
{
    const std::uint32_t delay = static_cast<std::uint32_t>(now) - static_cast<std::uint32_t>(stamp);
    return stamp != 0 && delay <= kLongestDelay ? static_cast<int>(delay) : 0;
}

int GetInputDelay() { return Presses::Get().GetDelay(); }

bool HasBeenSeen(std::int64_t since) { return !IsWithinDoubleClick(Presses::Get().FindShown(since)); }

bool HasLookedSince(std::int64_t since)
{
    const Presses& presses = Presses::Get();
    return !IsUnseen(presses.FindShown(since), presses.GetLook() + 1);
}

bool HasBeenRead(std::int64_t since) { return since == 0 || HasBeenSeen(since + Presses::reading); }

// What has begun of a millisecond has gone too.
bool IsWithinDoubleClick(std::int64_t since) { return IsUnseen(since, GetTickCount() - GetInputDelay() + 1); }

bool WasPressedAfter(std::int64_t moment)
{
    return GetTickCount() - GetInputDelay() >= Presses::Get().FindShown(moment);
}

bool IgnorePress()
{
    Presses::Get().Miss();
    return false;
}

bool IsKeyForThisWindow() { return !Presses::Get().IsKeyEarly(); }

bool HasPausedSince(std::int64_t moment) { return Presses::Get().GetRun() >= moment + Presses::reading; }

std::int64_t GetArrival(CWnd& window) { return Visits::Get().GetSince(window.GetTopLevel()->GetSafeHwnd()); }

void TellOfChange(const CWnd& window) { Presses::Get().OnPart(window); }

void TellOfMove(const CWnd& list) { Presses::Get().OnChange(list.GetWindowRect()); }

void TellOfTurn(CWnd& window)
{
    if (!window.IsWindowVisible()) return;
    Presses::Get().GetWorkPart().TurnTo(window);
    Visits::Get().Add(window.GetTopLevel()->GetSafeHwnd()); // from now on, not once the desktop tells of it
}

void TellOfEscape(const CWnd& left) { Presses::Get().GetWorkPart().Leave(left); }

void TellOfClosing(const CWnd& part) { Presses::Get().GetWorkPart().End(part); }

void TellOfLoss() { Presses::Get().OnLoss(); }

// The machine may stop the program between what it draws and what it brings to the screen.
void Presses::OnPicture(std::int64_t begun)
{
    RenewUndrawn();
    for (Change& each : changes_)
        each.isDrawn = true;
    const std::int64_t now = GetTickCount();
    if (now - begun <= kAtOnce) return;
    std::erase_if(pictures_, [now](const Picture& each) { return each.shown + kLongestDelay < now; });
    pictures_.push_back({begun, now});
}

std::int64_t Presses::FindShown(std::int64_t drawn) const
{
    const auto picture = std::ranges::find_if(
        pictures_, [drawn](const Picture& each) { return drawn >= each.begun && drawn < each.shown; });
    return picture == pictures_.end() ? drawn : picture->shown;
}

std::optional<Presses::Origin> Presses::GetHandled() const
{
    return IsHandling() ? std::optional(Origin{GetTickCount() - delay_, handled_}) : std::nullopt;
}

std::int64_t Presses::GetLook() const
{
    return IsHandling() && look_.since ? look_.since : GetTickCount() - GetDelay();
}

void Presses::BeginPress(std::int64_t pressed)
{
    if (pressed >= look_.since + reading) look_ = {};
    pressed_ = handled_ = pressed;
    brought_.clear();
}

void Presses::FollowRun(std::int64_t pressed, HWND topLevel)
{
    const std::int64_t before = std::max(std::exchange(tapped_, pressed), Visits::Get().GetSince(topLevel));
    const bool isElsewhere = std::exchange(runIn_, topLevel) != topLevel;
    if (std::abs(pressed - before) >= reading) run_ = pressed;
    else if (isElsewhere) run_ = 0; // it has begun before he came here
}

// --- What it was for

bool Presses::IsHisDoing() const { return IsHandling() || !HasBeenSeen(last_.done); }

void Presses::OnChange(const CRect& onScreen, HWND window)
{
    const std::int64_t now = GetTickCount();
    std::erase_if(changes_, [now](const Change& each) { return each.since + kLongestDelay < now; });
    changes_.push_back({onScreen, window, now});
}

void Presses::OnRise(HWND topLevel, const CRect& onScreen)
{
    OnChange(onScreen);
    changes_.back().risen = topLevel;
}

// Also when he has opened it: he may press on at what it covers. The toolkit closes all menus for one that comes by
// itself.
void Presses::OnShow(const CWnd& topLevel)
{
    if (IsHandling()) {
        workPart_.OnOpen(topLevel.GetSafeHwnd());
        return OnChange(topLevel.GetWindowRect());
    }
    for (const QWidget* const each : QApplication::topLevelWidgets())
        if (each->isVisible() && each->windowType() == Qt::Popup) OnChange(FromToolkit(each->geometry()));
    OnChange({}, topLevel.GetSafeHwnd());
}

void Presses::OnHide(const CWnd& topLevel)
{
    if (last_.window == topLevel.GetSafeHwnd()) workPart_.End(topLevel); // by a press there
    OnChange(topLevel.GetWindowRect());
}

void Presses::OnBring(HWND topLevel) { brought_.push_back(topLevel); }

// The desktop may yet lead him through another window, as behind the dialog in which he has confirmed that.
void Presses::OnAsk(HWND topLevel)
{
    std::erase(brought_, topLevel);
    workPart_.OnOpen(topLevel);
}

// Where he was until now is known as long as that is there. The display may tell of his click in the window before
// this, and tells of none on the caption that the desktop has given it.
void Presses::OnActivate(CWnd& topLevel)
{
    const HWND window = topLevel.GetSafeHwnd();
    const auto [left, since] = std::exchange(active_, {window, GetTickCount()});
    CWnd* const before = FromHandle(left);
    if (before && before != &topLevel && before->IsWindowVisible() && pressed_ != 0) {
        Follow(*GetFocusIn(*before), HasBeenSeen(since));
        last_.clicked = {};
    }
    const bool hasClicked = last_.window == window && last_.place != kKeyboard && !HasBeenSeen(last_.done);
    const bool isLed = hasClicked || std::ranges::count(brought_, window) > 0;
    if (left != window) workPart_.OnActivate(window, isLed);
    const QWidget& widget = *WindowWidget::Of(topLevel);
    const QPoint mouse = QCursor::pos();
    if (widget.frameGeometry().contains(mouse) && !widget.geometry().contains(mouse))
        workPart_.OnCaptionClick(topLevel);
    if (!IsHisDoing()) OnChange(kKeys);
    typed_ = GetTickCount();
}

void Presses::OnPart(const CWnd& part, const CRect& before)
{
    if (!part.IsWindowVisible()) return;
    const HWND window = part.GetSafeHwnd();
    auto change = std::ranges::find(changes_, window, &Change::window);
    if (change == changes_.end()) {
        OnChange(before, window);
        change = std::prev(changes_.end());
    }
    const bool comes = before.IsEmpty();
    if (comes || HasBeenSeen(change->since)) change->place = before;
    if (comes) change->isTyped = IsHandling() && last_.place == kKeyboard;
    change->isHis = IsHandling();
    change->since = GetTickCount();
    change->isDrawn = false;
}

// It takes a while to bring a view to the screen.
void Presses::RenewUndrawn()
{
    for (Change& each : changes_)
        if (!each.isDrawn) each.since = GetTickCount();
}

// Until now the screen showed what had lain there, and he aimed at that. If none of ours has just gone from there, it
// was another program's.
void Presses::OnDrawn(const CRect& onScreen)
{
    QRegion lit;
    bool wasOurs = false;
    for (const Change& each : changes_) {
        const CRect part = Intersect(each.place, onScreen);
        lit += ToToolkit(part);
        wasOurs |= !part.IsEmpty() && !HasBeenSeen(each.since);
    }
    if (!wasOurs) lit = ToToolkit(onScreen);
    for (const QRect& part : lit)
        OnChange(FromToolkit(part));
    if (onScreen.Contains(last_.place)) last_.drawn = GetTickCount();
}

// A part may have got its place, or the keyboard, after it had come. Who types in it has seen it.
bool Presses::IsAt(const Change& change, HWND topLevel, CPoint place) const
{
    if (!change.window) return topLevel && change.place.Contains(place); // he has opened a menu after that
    const bool isWhole = change.window == topLevel;
    CWnd* const part = FromHandle(change.window);
    if (!part || !part->IsWindowVisible() || (!isWhole && part->GetTopLevel()->GetSafeHwnd() != topLevel)) return false;
    if (place == kKeyboard) return change.place.IsEmpty() && (isWhole || (!change.isTyped && HoldsFocus(*part)));
    const CRect now = part->GetWindowRect();
    return now.Contains(place) && !(now.TopLeft() == change.place.TopLeft() && change.place.Contains(place));
}

// A press where something has come or gone by itself was meant for what was there before. The second one of two quick
// presses at one place means what the first one did, not what that has opened or uncovered. But in a dialog he clicks
// at once on what his press elsewhere has brought there, and in his own question where something has made way for it.
std::int64_t Presses::FindChange(HWND topLevel, CPoint place, int tremble) const
{
    std::int64_t since = 0;
    const bool isAgain = IsNear(place, last_.place, tremble);
    const Question* const question = Questions::Get().Find(topLevel);
    const auto isExpected = [&](const Change& each) {
        if (!question || place == kKeyboard) return false;
        return each.window ? each.isHis && !isAgain : question->isExpected && IsUnseen(question->since, each.since);
    };
    for (const Change& each : changes_)
        if (!isExpected(each) && IsAt(each, topLevel, place)) since = std::max(since, each.since);
    const bool isSecond = last_.window != topLevel && isAgain;
    if (isSecond) since = std::max({since, last_.done, last_.drawn});
    const bool isFirstKey = last_.window != topLevel && place == kKeyboard; // whichever hand has led him there
    if (isFirstKey) since = std::max(since, Visits::Get().GetSince(topLevel));
    return question && (isSecond || isFirstKey || !question->isExpected) ? std::max(since, question->since) : since;
}

// His click may have brought the window forward by its title. Enter in a field is for the form around that.
std::int64_t Presses::FindRise(HWND topLevel, const CWnd& focus) const
{
    const CRect part = GetPart(focus).GetWindowRect();
    std::int64_t since = 0;
    for (const Change& each : changes_)
        if (each.risen == topLevel && !each.isTyped && !Intersect(each.place, part).IsEmpty())
            since = std::max(since, each.since);
    return since;
}

// What the first press has taken away, a button or a dialog, leaves the second one to another window: that is its
// first. So is the one behind a press that did not count, whatever the toolkit calls it.
bool Presses::EndsDoubleClick(const QMouseEvent& press, HWND window)
{
    const First now{window, press.button(), GetPlace(press), press.timestamp()};
    const First first = std::exchange(first_, now);
    if (first.window != now.window || first.button != now.button) return false;
    const bool isQuick = now.stamp - first.stamp < static_cast<std::uint64_t>(QApplication::doubleClickInterval());
    const bool ends =
        press.type() == QEvent::MouseButtonDblClick || (isQuick && IsNear(now.place, first.place, GetTremble(press)));
    if (ends) first_ = {};
    return ends;
}

bool Presses::Ignore()
{
    isIgnored_ = true;
    return false;
}

void Presses::Take(HWND topLevel, CPoint place, Questions::Press press)
{
    last_ = {topLevel, GetTickCount(), place};
    if (FromHandle(topLevel) && !Questions::Get().Find(topLevel)) worked_ = pressed_;
    isIgnored_ = false;
    lettersAt_ = {};
    // Else a click that gives the keyboard to a window would seem to come after that. The display tells of no press
    // before it has had all drawn that he saw then.
    const auto isOver = [](const Change& each) { return each.place.Contains(kKeyboard) || HasBeenSeen(each.since); };
    if (place != kKeyboard) std::erase_if(changes_, isOver);
    for (Change& each : changes_)
        each.isTyped |= place == kKeyboard;
    if (FromHandle(topLevel)) Visits::Get().OnPress(topLevel);
    Questions::Get().OnPress(topLevel, press);
}

// The second half of a double click means nothing without the first. Who has seen that nothing happens, and presses
// once more, is slower than that.
bool Presses::Counts(HWND topLevel, const QMouseEvent& press, const CWnd* target)
{
    const CPoint place = GetPlace(press);
    const int tremble = GetTremble(press);
    const std::int64_t pressed = GetTickCount() - GetDelay();
    BeginPress(pressed);
    FollowRun(pressed, topLevel);
    FollowFocus(HasBeenSeen(active_.since));
    untaken_ = workPart_;
    const Missed before = std::exchange(missed_, {});
    const bool isSecondHalf = IsNear(place, before.place, tremble) &&
                              std::abs(pressed - before.since) < QApplication::doubleClickInterval() / 2;
    const bool isHeldBack = pressed < heldBack_;
    const bool isSeen = (IsHarmless(target) && !IsNear(place, last_.place, tremble)) ||
                        HasBeenSeen(FindChange(topLevel, place, tremble));
    ignored_ &= ~press.button();
    if (isHeldBack || !isSeen) missed_ = {place, pressed};
    workPart_.OnClick();
    if (isHeldBack || !isSeen || isSecondHalf) {
        first_ = {};
        ignored_ |= press.button();
        return Ignore();
    }
    if (IsNear(place, look_.place, tremble)) look_.since = 0; // he has seen that nothing happened
    Take(topLevel, place);
    last_.clicked = target ? target->GetSafeHwnd() : HWND();
    if (topLevel) workPart_.TakeClick(topLevel, target); // else in a list that belongs to his click before
    return true;
}

void Presses::Miss()
{
    missed_ = {last_.place, GetTickCount() - GetDelay()};
    look_.place = last_.place;
    if (!look_.since) look_.since = missed_.since;
    first_ = {};
}

bool Presses::IsLetGo(const QMouseEvent& release)
{
    if (!(ignored_ & release.button())) return false;
    ignored_ &= ~release.button();
    return !Ignore();
}

// The toolkit tells of a release at another place as of a move and a release at one moment.
std::optional<CPoint> Presses::FollowMouse(const QMouseEvent& event)
{
    const CPoint place = GetPlace(event);
    if (event.type() == QEvent::MouseMove) mouse_ = {place, mouse_.place, event.timestamp()};
    else if (event.type() != QEvent::MouseButtonRelease) mouse_ = {place, place};
    else if (mouse_.moved == event.timestamp() && mouse_.before != place && GetDelay() > kAtOnce) {
        heldBack_ = GetTickCount();
        mouse_.place = mouse_.before;
        return mouse_.place;
    }
    return std::nullopt;
}

// --- Keys

struct Presses::Tap {
    const QKeyEvent& press;
    const HWND topLevel;
    const CWnd* const focus; // none in a menu

    const int key = press.key();
    const std::int64_t pressed = GetTickCount() - Get().GetDelay();
    const Question* const question = Questions::Get().Find(topLevel);
    const bool isEntry = question && ShowsText(focus);
    const bool isAnswer = IsAnswerKey(press) && !(key == Qt::Key_Space && isEntry);
    const bool isSurprise = isAnswer && question && !question->isExpected; // he has not asked for it
    const bool isCharacter = !isAnswer && key < Qt::Key_Escape;            // which is the first of all others
    const bool isStray = isCharacter && !TakesLetters(focus);              // nobody takes it

    bool Acts() const { return isAnswer || key == Qt::Key_Escape || (key == Qt::Key_Delete && !ShowsText(focus)); }
    bool IsSeen() const { return isCharacter && (question || ShowsText(focus)); } // he sees what he types
    // Of what he was typing elsewhere: nothing here takes it, or he has not paused before it.
    bool IsRest(std::int64_t run) const { return isStray || (!isAnswer && Writes(press) && run != pressed); }
    // A question that he has just opened Escape closes at once: the next Enter would answer it.
    bool ThinksBetter() const { return key == Qt::Key_Escape && question && question->isExpected && question->isNew; }
};

bool Presses::Counts(HWND topLevel, const QKeyEvent& press, const CWnd* focus)
{
    if (IsForDesktop(press, focus)) {
        isKeyIgnored_ = true;
        return Ignore();
    }
    if (press.isAutoRepeat()) return heldIn_ == topLevel; // the first one has led him here, and is not meant for this
    const Tap tap{press, topLevel, focus};
    BeginPress(tap.pressed);
    FollowFocus(true);
    FollowRun(tap.pressed, topLevel);
    strays_ &= run_ != tap.pressed;
    isKeyEarly_ = IsEarly(tap) && press.nativeScanCode() != 0; // some tools tell of none
    if (tap.IsRest(run_)) Questions::Get().CutOff(topLevel);
    const bool isForNumber = tap.focus && !tap.question && workPart_.Claims(press, topLevel, *tap.focus);
    const bool isForOther = isForNumber || IsBehindLetters(tap);
    isKeyIgnored_ = isForOther || (isKeyEarly_ && !tap.IsSeen() && !tap.ThinksBetter());
    if (isKeyIgnored_ && tap.isSurprise) changes_.push_back({kKeys, {}, tap.pressed}); // he has to pause
    const bool counts = !isForOther && !(isKeyIgnored_ && tap.Acts());
    heldIn_ = counts ? topLevel : HWND();
    if (isForOther || (counts && tap.isStray && tap.question)) QApplication::beep(); // nobody takes it
    if (!counts) return Ignore();
    Take(tap);
    return true;
}

// Enter and Space answer a question that he has not asked for only after a second without other keys, also when he has
// clicked there: he may have aimed at what it covers. Who calls one up by a key knows what it asks, and answers it in
// half the time: did that not count, what he enters next would come into the question.
bool Presses::IsEarly(const Tap& tap) const
{
    if (tap.isSurprise && tap.pressed < std::max(tap.question->since, typed_) + reading) return true;
    const std::int64_t risen = tap.focus ? FindRise(tap.topLevel, *tap.focus) : 0;
    const std::int64_t since = std::max(FindChange(tap.topLevel, kKeyboard, 1), risen);
    const bool isAwaited = tap.isAnswer && tap.question && tap.question->isExpected && last_.place == kKeyboard;
    return !HasBeenSeen(isAwaited ? since - QApplication::doubleClickInterval() / 2 : since);
}

// A character that nothing in a question takes is meant for another window: he has not seen the dialog that his press
// before has opened, and nothing is chosen or pressed there until he pauses. Letters at a button are a code or a name
// that he thinks to have typed elsewhere, and what ends them does not press it.
bool Presses::IsBehindLetters(const Tap& tap) const
{
    if (!tap.question) return tap.isAnswer && tap.focus && tap.focus->GetSafeHwnd() == lettersAt_;
    return strays_ && (tap.isAnswer || tap.key == Qt::Key_Tab || tap.key == Qt::Key_Backtab);
}

// Before he presses on: he is where his last click or his last key has led him, or keys of the desktop.
void Presses::FollowFocus(bool wasThere)
{
    CWnd* const window = FromHandle(last_.window);
    CWnd* const focus = GetFocus() || !window ? GetFocus() : GetFocusIn(*window);
    if (focus) Follow(*focus, wasThere);
}

void Presses::Follow(CWnd& focus, bool wasThere)
{
    const bool hasClicked = focus.GetTopLevel()->GetSafeHwnd() == last_.window;
    workPart_.Follow(focus, hasClicked ? FromHandle(last_.clicked) : nullptr, wasThere);
}

// His last press has led him to where he is now, and no further.
void Presses::OnLoss()
{
    FollowFocus(HasBeenSeen(active_.since));
    workPart_.Lose();
    last_.window = {};
}

void Presses::Take(const Tap& tap)
{
    untaken_ = workPart_;
    if (tap.isAnswer || !tap.isEntry) typed_ = tap.pressed;
    strays_ |= tap.isStray && tap.question;
    using enum Questions::Press;
    if (isKeyIgnored_) Ignore();
    else Take(tap.topLevel, kKeyboard, tap.isAnswer ? Answer : tap.isStray ? Stray : Other);
    if (!isKeyIgnored_ && tap.focus) workPart_.OnKey(tap.press, *tap.focus);
    if (tap.isStray && !IsCommand(tap.press) && dynamic_cast<const CButton*>(tap.focus))
        lettersAt_ = tap.focus->GetSafeHwnd();
}

// He has not seen it anywhere, and so has turned nowhere.
void Presses::OnUntaken() { workPart_ = untaken_; }

// He has opened it in the window of his press before. A second Enter would only mean once more what he has chosen there
// with the first, but behind a letter that has chosen it is one for that window.
bool Presses::CountsInMenu(const QKeyEvent& press)
{
    const std::int64_t worked = worked_;
    if (!Counts(last_.window, press, nullptr)) return false;
    worked_ = worked;
    if (IsAnswerKey(press) || press.key() == Qt::Key_Escape) last_.window = {};
    return true;
}

// --- Questions

// It leads back to where he works, whoever owns it: a pane that floats beside its frame asks in the name of that. One
// that comes late, as its price had to be awaited, comes by itself for who has turned to other work since.
void Presses::BeginQuestion(HWND dialog, std::vector<HWND> waiting)
{
    const bool isExpected = IsHandling() && worked_ <= handled_;
    Questions::Get().Add(
        {dialog, Visits::Get().GetLast(), IsHandling(), isExpected, GetTickCount(), std::move(waiting)});
}

// One hand has ended it, and the other one may still be about to.
void Presses::EndQuestion(HWND dialog)
{
    const Question* const question = Questions::Get().Find(dialog);
    if (!question) return;
    const HWND opener = question->leadsBack ? question->opener : HWND();
    if (Visits::Get().Remove(dialog, opener)) workPart_.OnOpen(opener);
    Questions::Get().Remove(dialog);
    if (last_.place != kKeyboard) OnChange(kKeys);
}

void Presses::SeeAll()
{
    changes_.clear();
    missed_ = {};
    look_ = {};
    tapped_ = GetTickCount();
    active_.since = 0;
    Visits::Get().SeeAll();
    Questions::Get().SeeAll();
}
