/*
 * Finds the explanation for the place under the mouse and shows it in one label that all windows
 * share. A move of the mouse starts a delay; when it runs out, the windows are asked and the label
 * comes up. From then on a timer looks again at intervals, to follow a text that changes or to
 * take the label away. told_ holds what was said last and decides between waiting and answering at
 * once.
 */
#include "ui/ToolTip.h"

#include "ui/Wnd.h"
#include "ui/inside/TipWindow.h"

#include <QApplication>
#include <QPointer>
#include <QScreen>
#include <QTimerEvent>
#include <ranges>

namespace
{
constexpr int kDelay = 500;
constexpr int kLook = 500;
// 20 looks, 500 ms apart, keep a tip up for about ten seconds.
constexpr int kMostLooks = 20; // time enough to read it
constexpr int kLongestLine = 500;
constexpr QPoint kBelowCursor{2, 20};
} // namespace

std::optional<ToolTip> CToolTipCtrl::Find(CPoint at) const
{
    for (const ToolTip& tool : std::views::reverse(tools_)) {
        if (tool.rect.Contains(at)) return tool;
    }
    return {};
}

TipWindow::TipWindow() : QLabel(nullptr, Qt::ToolTip | Qt::WindowTransparentForInput)
{
    setAttribute(Qt::WA_ShowWithoutActivating);
    setTextFormat(Qt::PlainText);
    setForegroundRole(QPalette::ToolTipText);
    setBackgroundRole(QPalette::ToolTipBase);
    setAutoFillBackground(true);
    setFrameStyle(QFrame::Box | QFrame::Plain);
    setMargin(3);
}

TipWindow& TipWindow::Get()
{
    static QPointer<TipWindow> tip;
    if (!tip) tip = new TipWindow;
    return *tip;
}

void TipWindow::Follow(const CWnd& window, QPoint onScreen)
{
    over_ = window.GetSafeHwnd();
    at_ = onScreen;
    // Each move starts the delay again, so the first tip needs a mouse at rest. Once something was
    // told, a different tool is told without delay.
    if (!told_) return timer_.start(kDelay, this);
    if (FindTool() != told_) Tell();
}

void TipWindow::Leave()
{
    timer_.stop();
    told_.reset();
    hide();
}

// The window under the mouse is asked first, then those around it.
std::optional<TipWindow::Tool> TipWindow::FindTool() const
{
    CWnd* const window = FromHandle(over_);
    CWnd* const topLevel = window ? window->GetTopLevel() : nullptr;
    // The walk ends at the top-level window, so a parent beyond that is not asked.
    for (CWnd* each = window; each; each = each == topLevel ? nullptr : each->GetParent()) {
        auto tip = each->OnToolHitTest(each->ScreenToClient({at_.x(), at_.y()}));
        if (tip) return Tool{each->GetSafeHwnd(), std::move(*tip)};
    }
    return {};
}

void TipWindow::Tell()
{
    told_ = FindTool();
    if (!told_ || told_->tip.text.empty()) return Leave();
    Show(*told_);
    looks_ = 0;
    timer_.start(kLook, this);
}

void TipWindow::Show(const Tool& tool)
{
    QString text = QString::fromStdString(tool.tip.text);
    // The pairs go first, or each "\r\n" would become two line breaks.
    setText(text.replace("\r\n", "\n").replace('\r', '\n'));
    setWordWrap(false);
    // The label is used again, and a long text before this one may have left its width fixed at
    // 500.
    setMinimumWidth(0);
    setMaximumWidth(QWIDGETSIZE_MAX);
    if (sizeHint().width() > kLongestLine) {
        setWordWrap(true);
        setFixedWidth(kLongestLine);
    }
    adjustSize();
    const QScreen* const screen = QGuiApplication::screenAt(at_);
    const QRect room = (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry();
    QRect place(at_ + kBelowCursor, size());
    // No room below, so the tip goes above the cursor. With the cursor at y 1070, a room that ends
    // at 1079 and a tip 20 high, the bottom would be 1109 and becomes 1068.
    if (place.bottom() > room.bottom()) place.moveBottom(at_.y() - kBelowCursor.x());
    if (place.right() > room.right()) place.moveRight(room.right());
    move(place.topLeft());
    show();
}

void TipWindow::timerEvent(QTimerEvent* event)
{
    if (event->timerId() != timer_.timerId()) return QLabel::timerEvent(event);
    timer_.stop();
    if (!told_) return Tell();
    // What was read long enough is not said again before the mouse comes to something else.
    if (++looks_ == kMostLooks) return hide();
    const std::optional<Tool> now = FindTool();
    if (!now || now->tip.text.empty()) return Leave();
    // A changed text is shown anew, but looks_ counts on, so it gets no extra time.
    if (now != told_) Show(*now);
    told_ = now;
    timer_.start(kLook, this);
}
