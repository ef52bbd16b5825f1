/*
 * Plays the user of a program under test and records what its windows show. A StepTaker takes the
 * steps from timers: it is started before the program, dialog or body takes over the thread, and
 * its timers then fire inside whatever event loop runs there. The mouse functions turn a point of
 * a window into one of its top-level window through Place, while PressKey and its kin ask
 * GetKeyWindow where keys go. Whatever is saved as a picture passes through SaveImage. During and
 * Await call Settle again and again until their condition holds or, in Await, time is up.
 */
#include "testing/Steps.h"

#include "ui/Bitmap.h"
#include "ui/HeldKeys.h"
#include "ui/Wnd.h"
#include "ui/inside/Convert.h"
#include "ui/inside/KeyCodes.h"
#include "ui/inside/MessageQueue.h"
#include "ui/inside/TipWindow.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QDir>
#include <QInputMethodEvent>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QTest>
#include <QThread>
#include <QTimer>
#include <QWheelEvent>
#include <chrono>
#include <gtest/gtest.h>
#include <memory>
#include <thread>

namespace
{
// Takes the steps one after the other, each when the program is at rest. The next one may only begin inside the
// present one, or inside what all of them accompany, when that has opened a dialog or a menu, which wait for it.
class StepTaker : public std::enable_shared_from_this<StepTaker>
{
public:
    explicit StepTaker(std::vector<std::function<void()>> steps) : steps_(std::move(steps)) {}

    // Two rounds without a message: in the first, a new window may only just have got the keyboard. A timer that has to
    // run out lets a dialog that was ended leave its loop between them, which messages to oneself would not. The first
    // round needs none: the program may not have begun, and without it no timer runs.
    void TakeNext(int rounds = 0)
    {
        // The timer holds a share of the taker, so it may still fire after Run or During has let
        // go of theirs.
        QTimer::singleShot(rounds > 0 ? 1 : 0, [self = shared_from_this(), rounds] {
            // A step is taken only when rounds 0, 1 and 2 follow each other without a waiting
            // message and without work at this loop level. Anything else starts again at round 0.
            if (AreMessagesWaiting() || self->IsAtWork()) return self->TakeNext();
            if (rounds < 2) return self->TakeNext(rounds + 1);
            // All steps are taken, or End has given them up: no new timer is set, and the chain
            // stops here.
            if (self->next_ == self->steps_.size()) return;
            self->Do([&self] {
                // The next timer has to be set before the step runs, since a step that opens a
                // dialog returns only after a later one has closed it. next_ is raised before the
                // step's body begins, so a timer inside that dialog takes the following step and
                // not the same one again.
                self->TakeNext();
                self->Take(self->steps_[self->next_++]);
            });
        });
    }

    // A program may end before its last steps, which must not be taken in the one that comes next.
    bool End() { return std::exchange(next_, steps_.size()) == steps_.size(); }

    // Notes the loop level of the work and puts the outer one back afterwards, so calls may nest.
    // If a body at level 0 opens a dialog whose loop is level 1, a timer there finds 1 against 0
    // and may take a step. When that step calls Settle, the level is still 1, now against 1, and
    // the next step has to wait.
    void Do(const std::function<void()>& work)
    {
        const int outer = std::exchange(level_, GetLevel());
        work();
        level_ = outer;
    }

private:
    // The program would give up its work alone, and the test would wait for its other steps for ever.
    static void Take(const std::function<void()>& step)
    {
        // Only what derives from std::exception becomes a failure of the test; the steps after it
        // are still taken.
        try {
            step();
        } catch (const std::exception& why) {
            ADD_FAILURE() << why.what();
        }
    }

    static int GetLevel() { return QThread::currentThread()->loopLevel(); }
    bool IsAtWork() const { return level_ == GetLevel(); }

    std::vector<std::function<void()>> steps_;
    std::size_t next_ = 0;
    // No loop has this level, so nothing counts as work before the first Do.
    int level_ = -1; // the loop in which something is at work
};

Qt::MouseButton ToToolkit(input::Button button)
{
    switch (button) {
    case input::Button::Right: return Qt::RightButton;
    case input::Button::Middle: return Qt::MiddleButton;
    default: return Qt::LeftButton;
    }
}

// The toolkit's tests know only top-level windows.
struct Place {
    // A child that lies at (10, 30) in its top-level window turns (5, 5) into (15, 35). The window
    // must have been created on the display before, because windowHandle gives null until then.
    Place(const CWnd& window, CPoint at)
    {
        QWidget* const widget = WindowWidget::Of(window);
        inWindow = widget->mapTo(widget->window(), QPoint(at.x, at.y));
        topLevel = widget->window()->windowHandle();
    }
    QWindow* topLevel;
    QPoint inWindow;
};

void Mouse(QTest::MouseAction action, const CWnd& window, CPoint at, input::Button button = input::Button::Left)
{
    const Place place(window, at);
    QTest::mouseEvent(action, place.topLevel, ToToolkit(button), {}, place.inWindow);
}

// Marks the test as failed and still returns null, so each caller checks the window before it
// sends a key.
QWindow* GetKeyWindow()
{
    QWindow* const window = QGuiApplication::focusWindow();
    if (!window) ADD_FAILURE() << "no window is active, so keys go nowhere";
    return window;
}

// Without TEST_PICTURES in the environment nothing is written, and that is no failure. The folder
// is made when it is missing.
void SaveImage(const QImage& image, const CString& name)
{
    const QString folder = qEnvironmentVariable("TEST_PICTURES");
    if (folder.isEmpty()) return;
    QDir().mkpath(folder);
    constexpr int kQuicklyPacked = 80;
    // For a PNG this number only trades size against speed: a higher one packs less, and no pixel
    // changes.
    image.save(folder + "/" + QString::fromStdString(name) + ".png", nullptr, kQuicklyPacked);
}
} // namespace

// GoogleTest looks for PrintTo in the namespace of the printed type, which is why these stand
// outside of input. A point of 3 and 4 is shown as "(3, 4)".
void PrintTo(CPoint point, std::ostream* out) { *out << Format("(%d, %d)", point.x, point.y); }
void PrintTo(CSize size, std::ostream* out) { *out << Format("%d x %d", size.cx, size.cy); }
void PrintTo(COLORREF color, std::ostream* out)
{
    *out << Format("RGB(%d, %d, %d)", GetRValue(color), GetGValue(color), GetBValue(color));
}
void PrintTo(const CRect& rect, std::ostream* out)
{
    *out << Format("(%d, %d)-(%d, %d)", rect.left, rect.top, rect.right, rect.bottom);
}

int input::Run(CWinApp& app, std::vector<std::function<void()>> steps)
{
    const auto taker = std::make_shared<StepTaker>(std::move(steps));
    // Has to come before Run, which keeps the thread until the program ends. Do is not used here,
    // so the steps may begin in the program's own loop.
    taker->TakeNext();
    const int result = app.Run(0, nullptr);
    EXPECT_TRUE(taker->End()) << "the program ended before all steps were taken";
    return result;
}

DialogResult input::Run(CDialog& dialog, std::vector<std::function<void()>> steps)
{
    DialogResult result{};
    During(std::move(steps), [&] { result = dialog.DoModal(); });
    return result;
}

void input::During(std::vector<std::function<void()>> steps, const std::function<void()>& body)
{
    bool isDone = false;
    // One more step of our own tells that all others were begun. It refers to a local variable,
    // which is sound because the loop below does not leave before this step has run.
    steps.push_back([&isDone] { isDone = true; });
    const auto taker = std::make_shared<StepTaker>(std::move(steps));
    taker->TakeNext();
    // While body works at this loop level no step begins, even when it calls Settle; one begins
    // only in a loop that body opens. Steps left over when body returns are taken by the loop
    // below, whereas Run for a program reports them as a failure.
    taker->Do(body);
    while (!isDone)
        Settle();
}

CString input::AnswerBox(DialogResult button)
{
    CWnd* const box = GetActiveWindow();
    CString text;
    // The text is gathered before the button is clicked, as the click may end the box and take its
    // labels away. Without an active window the list is empty, and so is the answer.
    for (CWnd* const child : box ? box->GetChildren() : std::vector<CWnd*>{}) {
        if (auto* const label = dynamic_cast<CStatic*>(child)) text += label->GetWindowText();
    }
    auto* const pressed = box ? dynamic_cast<CButton*>(box->GetDlgItem(static_cast<int>(button))) : nullptr;
    if (pressed) pressed->Click();
    else ADD_FAILURE() << "no box with this button is in front; it says: " << text;
    return text;
}

// What the last message has left to a timer without delay is due as well, and has its turn in the round after it.
void input::Settle()
{
    // Needs two quiet rounds in a row; a message that waits after a round sets the count back to
    // 0. So this does not return as long as new messages keep coming.
    for (int calm = 0; calm < 2; calm = AreMessagesWaiting() ? 0 : calm + 1) {
        QCoreApplication::processEvents();
        // processEvents leaves out objects that were given to deleteLater, so these are deleted
        // here expressly.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

void input::AwaitMessage()
{
    // Handles nothing itself, so the message is still waiting on return. There is no time limit:
    // without another thread that sends something this never ends.
    while (!AreMessagesWaiting())
        QThread::yieldCurrentThread();
}

void input::Close(CWnd& window) { WindowWidget::Of(window)->close(); }

void input::Move(const CWnd& window, CPoint at) { Mouse(QTest::MouseMove, window, at); }
void input::Press(const CWnd& window, CPoint at, Button button) { Mouse(QTest::MousePress, window, at, button); }
void input::Release(const CWnd& window, CPoint at, Button button) { Mouse(QTest::MouseRelease, window, at, button); }
void input::Click(const CWnd& window, CPoint at, Button button) { Mouse(QTest::MouseClick, window, at, button); }
void input::TapFinger(const CWnd& window, CPoint at)
{
    // Made once and kept, so that all taps come from the same touch device.
    static QPointingDevice* const screen = QTest::createTouchDevice();
    const Place place(window, at);
    // The sequence sends its event when the temporary object dies at the end of the statement. Two
    // statements therefore make two events, finger down and finger up.
    QTest::touchEvent(place.topLevel, screen).press(0, place.inWindow);
    QTest::touchEvent(place.topLevel, screen).release(0, place.inWindow);
}

void input::DoubleClick(const CWnd& window, CPoint at) { Mouse(QTest::MouseDClick, window, at); }

void input::ClickInMenu(CPoint onScreen)
{
    QWidget* const menu = QApplication::activePopupWidget();
    if (!menu) return void(ADD_FAILURE() << "no menu is open");
    const QPoint at = menu->mapFromGlobal(QPoint(onScreen.x, onScreen.y));
    for (const QTest::MouseAction action : {QTest::MouseMove, QTest::MouseClick})
        QTest::mouseEvent(action, menu->windowHandle(), Qt::LeftButton, {}, at);
}

// Qt counts a turn in eighths of a degree, and a usual notch is 120 of them: steps = -2 sends
// -240, towards the user. The event goes to the widget that lies at this point of the screen,
// which may belong to another window; when there is none, nothing is sent.
void input::Wheel(const CWnd& window, CPoint at, int steps)
{
    constexpr int kStep = 120;
    const Place place(window, at);
    const QPoint onScreen = place.topLevel->mapToGlobal(place.inWindow);
    QWidget* const widget = QApplication::widgetAt(onScreen);
    if (!widget) return;
    QWheelEvent event(
        widget->mapFromGlobal(onScreen), onScreen, {}, {0, steps * kStep}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(widget, &event);
}

CString input::Rest(const CWnd& window, CPoint at)
{
    Move(window, {at.x + 1, at.y}); // the toolkit tells of no move to where the mouse is
    Move(window, at);
    TipWindow::Get().Tell();
    return GetToolTip();
}

CString input::GetToolTip()
{
    const TipWindow& tip = TipWindow::Get();
    return tip.isVisible() ? tip.text().toStdString() : CString();
}

void input::HoldKey(int virtualKey, bool isDown)
{
    constexpr quint32 kPlace = 1; // any on the keyboard
    static quint64 moment = 0;
    // Each call is later than the one before, while the release and press of a repeated key share
    // one moment.
    ++moment;
    const auto tell = [virtualKey](QEvent::Type type) {
        QKeyEvent event(type, ToToolkitKey(virtualKey), {}, kPlace, 0, 0);
        event.setTimestamp(moment);
        if (QWindow* const window = GetKeyWindow()) QCoreApplication::sendEvent(window, &event);
    };
    if (isDown && IsKeyHeld(virtualKey)) tell(QEvent::KeyRelease); // as a display tells that it is still down
    tell(isDown ? QEvent::KeyPress : QEvent::KeyRelease);
}

namespace
{
void PressIn(QWindow* window, int virtualKey, const Keys& held, bool isOnPad)
{
    Qt::KeyboardModifiers keys;
    keys.setFlag(Qt::ControlModifier, held.control);
    keys.setFlag(Qt::ShiftModifier, held.shift);
    keys.setFlag(Qt::AltModifier, held.alt);
    keys.setFlag(Qt::KeypadModifier, isOnPad);
    if (window) QTest::keyClick(window, ToToolkitKey(virtualKey), keys);
}
} // namespace

void input::PressKey(int virtualKey, Keys held)
{
    // The digits and signs of the number pad lie between these two codes, so VK_NUMPAD5 is marked
    // as a pad key by itself. VK_HOME is not, and needs PressPadKey to come from there.
    PressIn(GetKeyWindow(), virtualKey, held, virtualKey >= VK_NUMPAD0 && virtualKey <= VK_DIVIDE);
}

void input::PressPadKey(int virtualKey, Keys held) { PressIn(GetKeyWindow(), virtualKey, held, true); }

void input::PressDesktopKey(int virtualKey)
{
    if (QWindow* const window = GetKeyWindow()) QTest::keyClick(window, ToToolkitKey(virtualKey), Qt::MetaModifier);
}

bool input::TakesInputMethod()
{
    QInputMethodQueryEvent question(Qt::ImEnabled); // as an input method asks it
    // Without a focus widget nobody answers, the value stays invalid, and toBool makes false of
    // it.
    if (QWidget* const focus = QApplication::focusWidget()) QApplication::sendEvent(focus, &question);
    return question.value(Qt::ImEnabled).toBool();
}

void input::TypeAhead(const CWnd& window, const CString& text)
{
    // Goes to the top-level window of the given one, whoever has the focus. The text is taken byte
    // by byte, so it has to be plain ASCII.
    for (const char letter : text)
        QTest::keyClick(Place(window, {}).topLevel, letter);
}

void input::Type(const CString& text)
{
    // The receiver is looked up anew for each letter, so text follows the focus when a letter
    // moves it. ASCII comes as key presses; anything else is committed as by an input method and
    // fails the test where none may write.
    for (const QChar letter : QString::fromStdString(text)) {
        if (letter.unicode() < 0x80) {
            if (QWindow* const window = GetKeyWindow()) QTest::keyClick(window, letter.toLatin1());
        } else if (QWidget* const focus = QApplication::focusWidget(); !focus || !TakesInputMethod()) {
            ADD_FAILURE() << "no input method writes here";
        } else {
            QInputMethodEvent event;
            event.setCommitString(letter);
            QApplication::sendEvent(focus, &event);
        }
    }
}

std::vector<CString> input::FindCutTexts(const CWnd& window)
{
    constexpr int kButtonEdges = 8;
    std::vector<CString> cut;
    for (const CWnd* const child : window.GetChildren()) {
        const QWidget* const control = WindowWidget::Of(*child)->GetControl();
        bool fits = true;
        if (const auto* const label = qobject_cast<const QLabel*>(control)) {
            // A label that wraps is cut when its lines need more height than it has; one that does
            // not wrap, when its line is too wide.
            fits = label->wordWrap() ? label->heightForWidth(label->width()) <= label->height()
                                     : label->sizeHint().width() <= label->width();
        } else if (const auto* const push = qobject_cast<const QPushButton*>(control)) {
            // Push buttons are also QAbstractButtons, so they have to be asked first. The & of a
            // mnemonic takes no room here: a text 40 wide needs a button of at least 48.
            const int width = push->fontMetrics().size(Qt::TextShowMnemonic, push->text()).width();
            fits = push->text().isEmpty() || width + kButtonEdges <= push->width();
        } else if (const auto* const button = qobject_cast<const QAbstractButton*>(control)) {
            fits = button->sizeHint().width() <= button->width();
        }
        if (!fits) cut.push_back(Format("%d %s", child->GetDlgCtrlID(), child->GetWindowText()));
        // Children of children follow directly after their parent. A control of any other kind is
        // never reported itself, but its children are still searched.
        std::ranges::move(FindCutTexts(*child), std::back_inserter(cut));
    }
    return cut;
}

// Defined here so that the header needs no QImage. The constructor and destructor stand below it
// because unique_ptr must know the whole type to delete it.
struct input::PictureSheet::Pictures {
    std::vector<QImage> all;
};

input::PictureSheet::PictureSheet() : pictures_(std::make_unique<Pictures>()) {}
input::PictureSheet::~PictureSheet() = default;

void input::PictureSheet::Add(const CWnd& window)
{
    pictures_->all.push_back(WindowWidget::Of(window)->grab().toImage());
}

void input::PictureSheet::Save(const CString& name) const
{
    constexpr int kWidth = 1900;
    constexpr int kGap = 12;
    // From left to right; a row is as high as its highest picture.
    std::vector<QPoint> places;
    QPoint next(kGap, kGap);
    int bottom = 0;
    for (const QImage& picture : pictures_->all) {
        // With pictures of 1000 x 300 and 900 x 500 the first lies at (12, 12). The second would
        // end at 1024 + 900 + 12 = 1936, beyond 1900, so it begins a row at (12, 324), and the
        // sheet becomes 836 high. A picture wider than a whole row is cut at the right edge.
        if (next.x() + picture.width() + kGap > kWidth) next = {kGap, bottom + kGap};
        places.push_back(next);
        next.rx() += picture.width() + kGap;
        bottom = std::max(bottom, next.y() + picture.height());
    }
    QImage sheet(kWidth, bottom + kGap, QImage::Format_RGB32);
    sheet.fill(Qt::darkGray);
    QPainter painter(&sheet);
    for (std::size_t i = 0; i < places.size(); ++i)
        painter.drawImage(places[i], pictures_->all[i]);
    painter.end();
    SaveImage(sheet, name);
}

void input::SavePicture(const CWnd& window, const CString& name)
{
    WindowPicture::Of(window)->Paint(); // what is due by now
    QWidget* const widget = WindowWidget::Of(window);
    QImage picture = widget->grab().toImage();
    QPainter painter(&picture);
    for (QWidget* const other : QApplication::topLevelWidgets()) {
        // A window without a CWnd belongs to the toolkit, such as an open menu, and is drawn
        // whenever it is visible. Of the program's own windows only lists that dropped down from
        // this window are added, so other dialogs and frames stay out.
        const CWnd* const own = WindowWidget::FindWindow(other);
        const bool isList = own && other != widget && other->windowType() == Qt::ToolTip && own->GetParent() &&
                            own->GetParent()->GetTopLevel() == &window;
        if (isList) WindowPicture::Of(*own)->Paint();
        const bool isOver = other->isVisible() && (!own || isList);
        // Top-level positions are those of the screen, so they are turned into points of this
        // window. What reaches beyond its edges is cut, as the picture does not grow.
        if (isOver) painter.drawPixmap(widget->mapFromGlobal(other->pos()), other->grab());
    }
    painter.end();
    SaveImage(picture, name);
}

void input::SavePicture(const CBitmap& picture, const CString& name) { SaveImage(picture.GetPicture(), name); }

COLORREF input::PixelOf(const CWnd& window, CPoint at)
{
    const QPixmap pixel = WindowWidget::Of(window)->grab({at.x, at.y, 1, 1});
    return FromToolkit(pixel.toImage().pixel(0, 0));
}

bool Await(const std::function<bool()>& isSo)
{
    using namespace std::chrono;
#ifdef __SANITIZE_ADDRESS__
    constexpr auto kPatience = 8min; // with its checks all takes several times as long
#else
    constexpr auto kPatience = 3min;
#endif
    // A steady clock keeps the limit right when the system time is changed. The limit is looked at
    // only between rounds, so it cannot interrupt an isSo that does not return.
    for (const auto end = steady_clock::now() + kPatience; steady_clock::now() < end;
         std::this_thread::sleep_for(1ms)) {
        input::Settle();
        if (isSo()) return true;
    }
    return false;
}
