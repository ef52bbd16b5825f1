#include "ui/Popup.h"

#include "core/Thread.h"
#include "ui/Dialog.h"
#include "ui/OpenDialogs.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/SystemColors.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Front.h"
#include "ui/inside/Presses.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QWindow>
#include <set>

namespace
{
constexpr int kStep = 16;       // milliseconds between two pictures of an animation
constexpr int kReading = 2'000; // after the mouse has left it

std::vector<CPopup*> shown;
std::vector<WndPtr<CWnd>> keptClear;
bool areHeldBack = false;

CFont GetFontOf(const PopupItem& item)
{
    LOGFONT font = item.font.GetLogFont();
    if (item.bold) font.weight = FW_BOLD;
    font.underline = item.isLink;
    return CFont(font);
}

CRect GetRect(CPoint corner, CSize size) { return {corner.x - size.cx, corner.y - size.cy, corner.x, corner.y}; }

// Whoever was about to press a notice that leaves its place presses nothing else.
void LeavePlace(const CRect& place)
{
    if (!areHeldBack) Presses::Get().OnChange(place);
}

// What is kept clear, and the dialogs that wait for him.
std::vector<const CWnd*> ListWork()
{
    std::erase_if(keptClear, [](const WndPtr<CWnd>& window) { return !window; });
    std::vector<const CWnd*> work;
    for (const WndPtr<CWnd>& window : keptClear)
        work.push_back(&*window);
    std::ranges::copy(GetOpenDialogs(), std::back_inserter(work));
    return work;
}

// What he sees of where he works, and an open menu.
std::vector<CRect> ListPlacesOfWork()
{
    std::vector<CRect> places;
    for (const CWnd* const window : ListWork()) {
        const WindowWidget* const widget = WindowWidget::Of(*window);
        if (!widget || !widget->isVisible()) continue;
        for (const QRect& part : FindUncovered(ToToolkit(window->GetWindowRect()), *widget->window()))
            places.push_back(FromToolkit(part));
    }
    for (const QWidget* const widget : QApplication::topLevelWidgets())
        if (widget->isVisible() && widget->windowType() == Qt::Popup) places.push_back(FromToolkit(widget->geometry()));
    return places;
}
} // namespace

bool CoversWork(const QWidget& window, const QWidget& other)
{
    const CRect place = FromToolkit(window.geometry());
    return std::ranges::any_of(ListWork(), [&](const CWnd* work) {
        const WindowWidget* const widget = WindowWidget::Of(*work);
        return widget && widget->window() == &other && !Intersect(place, work->GetWindowRect()).IsEmpty();
    });
}

// Sees when another window comes to the front, and when something that is kept clear comes, goes or moves, with or
// without the keyboard.
class CPopup::Watch : public QObject
{
public:
    static Watch& Get()
    {
        static Watch* const watch = new Watch;
        return *watch;
    }

    void ArrangeSoon()
    {
        if (std::exchange(isDue_, true)) return;
        const auto arrange = [this] {
            isDue_ = false;
            Arrange();
        };
        QMetaObject::invokeMethod(this, arrange, Qt::QueuedConnection);
    }

protected:
    bool eventFilter(QObject* object, QEvent* event) override
    {
        const QEvent::Type type = event->type();
        if (type == QEvent::Show)
            static_cast<QWidget*>(object)->window()->installEventFilter(this); // it moves with that
        if (type == QEvent::Show || type == QEvent::Hide || type == QEvent::Move || type == QEvent::Resize)
            ArrangeSoon();
        return false;
    }

private:
    Watch() : QObject(qApp) { connect(qApp, &QGuiApplication::focusWindowChanged, this, &Watch::ArrangeSoon); }

    bool isDue_ = false;
};

CPopup::CPopup(CSize size) : size_(size) {}
CPopup::~CPopup() = default;

const std::vector<CPopup*>& CPopup::GetShown() { return shown; }

CRect CPopup::Add(PopupItem item)
{
    if (item.fitsHeight) {
        CMemDC dc({1, 1});
        dc.SelectObject(GetFontOf(item));
        item.rect.bottom = dc.DrawText(item.text, item.rect, item.align | DT_CALCRECT).bottom;
    }
    items_.push_back(std::move(item));
    return items_.back().rect;
}

// The first free place on top of the others, column by column from the corner of the screen.
std::optional<CPoint> CPopup::FindCorner(const std::vector<CRect>& taken) const
{
    const CRect screen = GetMonitors().front().workArea;
    std::set<int, std::greater<>> rights{screen.right}, bottoms{screen.bottom};
    for (const CRect& each : taken) {
        rights.insert(std::min(each.left, screen.right));
        bottoms.insert(std::min(each.top, screen.bottom));
    }
    for (const int right : rights) {
        for (const int bottom : bottoms) {
            const CRect wanted = GetRect({right, bottom}, size_);
            const auto isFree = [&wanted](const CRect& each) { return Intersect(wanted, each).IsEmpty(); };
            if (wanted.left >= screen.left && wanted.top >= screen.top && std::ranges::all_of(taken, isFree))
                return CPoint{right, bottom};
        }
    }
    return std::nullopt;
}

// When there is no room it covers other notices, and only then what he works in.
CPoint CPopup::ChooseCorner(const std::vector<CRect>& work, const std::vector<CPopup*>& others) const
{
    std::vector<CRect> taken = work;
    for (const CPopup* const other : others)
        if (other != this) taken.push_back(GetRect(other->corner_, other->size_));
    if (const std::optional<CPoint> free = FindCorner(taken)) return *free;
    const CRect screen = GetMonitors().front().workArea;
    return FindCorner(work).value_or(CPoint{screen.right, screen.bottom});
}

void CPopup::KeepClearOf(CWnd& window)
{
    keptClear.push_back(&window);
    WindowWidget::Of(window)->installEventFilter(&Watch::Get());
}

CPopup& CPopup::Show(std::unique_ptr<CPopup> popup, CWnd& owner, const PopupShow& show)
{
    CPopup& self = *popup;
    self.show_ = show;
    self.owner_ = owner.GetSafeHwnd();
    Watch::Get(); // from now on
    self.corner_ = show.corner ? *show.corner : self.ChooseCorner(ListPlacesOfWork(), shown);
    if (!self.GetSafeHwnd()) self.Create({.parent = &owner, .style = WS_POPUP, .passive = true});
    shown.push_back(&self);
    GiveToWindow(std::move(popup));
    if (!areHeldBack) self.Appear();
    return self;
}

void CPopup::Appear()
{
    if (isClosing_) return DestroyWindow();
    since_ = GetTickCount();
    MoveWindow(GetRect(corner_, size_));
    Fade();
    ShowWindow(true);
    animation_.Start(kStep);
    if (show_.duration) end_.StartOnce(show_.duration);
}

// They lie in front of the window that he has turned to. While a menu is open they rest, for that lies in front of
// them. Once one is not in the first place that is free, all take theirs anew, the oldest first: if it alone moved, it
// would leave a gap and stand above newer ones.
void CPopup::Arrange()
{
    if (shown.empty() || QApplication::activePopupWidget()) return;
    const std::vector<CRect> work = ListPlacesOfWork();
    std::vector<CPopup*> standing = shown;
    const auto stays = [](const CPopup* popup) { return popup->show_.corner || popup->isClosing_; };
    const auto moving = std::ranges::stable_partition(standing, stays);
    const auto isRight = [&](const CPopup* popup) { return popup->ChooseCorner(work, shown) == popup->corner_; };
    if (!std::ranges::all_of(moving, isRight)) {
        std::vector<CPopup*> placed(standing.begin(), moving.begin());
        for (CPopup* const popup : moving) {
            popup->StandAt(popup->ChooseCorner(work, placed));
            placed.push_back(popup);
        }
    }
    for (const CPopup* const popup : shown)
        WindowWidget::Of(*popup)->raise();
}

void CPopup::StandAt(CPoint corner)
{
    if (corner == corner_) return;
    const CRect before = GetRect(std::exchange(corner_, corner), size_);
    MoveWindow(GetRect(corner_, size_));
    LeavePlace(before);
    since_ = GetTickCount(); // he has not seen it there
}

void CPopup::Change(std::size_t item, const CString& text, int duration)
{
    items_[item].text = text;
    show_.duration = duration;
    if (!duration) end_.Stop();
    else if (end_.IsRunning()) end_.StartOnce(duration); // else he is reading it, or will see it later
    Invalidate();
}

void CPopup::HoldBack(bool held)
{
    if (std::exchange(areHeldBack, held) == held) return;
    for (const WndPtr<CPopup>& popup : std::vector<WndPtr<CPopup>>(shown.begin(), shown.end())) {
        if (!popup) continue;
        popup->animation_.Stop();
        popup->end_.Stop();
        if (held) popup->ShowWindow(false);
        else popup->Appear();
    }
}

void CPopup::Close()
{
    if (isClosing_) return;
    isClosing_ = true;
    animation_.Start(kStep);
}

// One step of its coming or going. It does not slide: he may be working beside its place.
void CPopup::Fade()
{
    const double step = show_.animation ? static_cast<double>(kStep) / show_.animation : 1;
    shown_ = std::clamp(shown_ + (isClosing_ ? -step : step), 0.0, 1.0);
    WindowWidget::Of(*this)->setWindowOpacity(shown_ * show_.opacity / 255);
    if (shown_ > 0 && shown_ < 1) return;
    animation_.Stop();
    if (isClosing_) DestroyWindow();
}

// The others take its place once they are all to stay: with each one that fades they would move again.
void CPopup::OnDestroy()
{
    ShowWindow(false);
    LeavePlace(GetRect(corner_, size_));
    std::erase(shown, this);
    const auto isGoing = [](const CPopup* popup) { return popup->isClosing_ || popup->show_.duration; };
    if (std::ranges::none_of(shown, isGoing)) Watch::Get().ArrangeSoon();
    SendMessage(owner_, WM_POPUPNOTIFY(*this, 0));
}

const PopupItem* CPopup::FindAt(CPoint at) const
{
    if (isClosing_) return nullptr;
    const auto isHit = [at](const PopupItem& item) { return item.id && item.rect.Contains(at); };
    const auto found = std::find_if(items_.rbegin(), items_.rend(), isHit);
    return found == items_.rend() ? nullptr : &*found;
}

// Nobody's text goes away while he reads it.
void CPopup::OnMouseMove(Keys, CPoint)
{
    if (show_.duration) end_.Stop();
}

void CPopup::OnMouseLeave()
{
    if (show_.duration) end_.StartOnce(kReading);
}

bool CPopup::OnSetCursor(CPoint at)
{
    if (!FindAt(at)) return false;
    SetCursor(Cursor::Hand);
    return true;
}

void CPopup::OnLButtonDown(Keys, CPoint) { isPressed_ = HasBeenSeen(since_); }

void CPopup::OnLButtonUp(Keys, CPoint at)
{
    const PopupItem* const item = std::exchange(isPressed_, false) ? FindAt(at) : nullptr;
    if (item) SendMessage(owner_, WM_POPUPNOTIFY(*this, item->id));
}

void CPopup::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_WINDOW));
    dc.SetBkMode(TRANSPARENT);
    for (const PopupItem& item : items_) {
        if (item.background) dc.FillSolidRect(item.rect, *item.background);
        if (item.border) dc.FrameRect(item.rect, {*item.border});
        dc.DrawBitmap(item.rect.TopLeft(), item.picture);
        const CDCFontSelector font(dc, GetFontOf(item));
        const CColorText color(dc, item.color);
        dc.DrawText(item.text, item.rect, item.align);
    }
    dc.FrameRect(GetClientRect(), {GetSysColor(COLOR_BTNSHADOW)}); // it may lie on white
}
