#include "ui/Popup.h"

#include "core/Thread.h"
#include "ui/Dialog.h"
#include "ui/OpenDialogs.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/SystemColors.h"
#include "ui/inside/Presses.h"
#include "ui/inside/WindowWidget.h"

#include <QGuiApplication>
#include <QWindow>

namespace
{
constexpr int kStep = 16;       // milliseconds between two pictures of an animation
constexpr int kRise = 24;       // pixels that it comes up by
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
void Uncover(const CRect& place)
{
    if (!areHeldBack) Presses::Get().OnUncover(place);
}

// Notices that stand there make way as soon as it is shown, with or without the keyboard.
class ShownWork : public QObject
{
public:
    ShownWork(QObject* work, std::function<void()> makeWay) : QObject(work), makeWay_(std::move(makeWay))
    {
        work->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::Show) QMetaObject::invokeMethod(this, makeWay_, Qt::QueuedConnection);
        return false;
    }

private:
    const std::function<void()> makeWay_;
};

// Where he works, as far as it is on a screen.
std::vector<CRect> ListWork()
{
    std::erase_if(keptClear, [](const WndPtr<CWnd>& window) { return !window; });
    std::vector<CRect> work;
    const auto add = [&work](const CWnd& window) {
        if (!window.IsWindowVisible() || WindowWidget::Of(window)->window()->isMinimized()) return;
        work.push_back(window.GetWindowRect());
    };
    for (const WndPtr<CWnd>& window : keptClear)
        add(*window);
    for (const CDialog* const dialog : GetOpenDialogs())
        add(*dialog);
    return work;
}
} // namespace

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
    CPoint corner{screen.right, screen.bottom};
    while (true) {
        const CRect wanted = GetRect(corner, size_);
        if (wanted.left < screen.left) return std::nullopt;
        const auto other =
            std::ranges::find_if(taken, [&wanted](const CRect& each) { return !Intersect(wanted, each).IsEmpty(); });
        if (other == taken.end() && wanted.top >= screen.top) return corner;
        if (wanted.top >= screen.top) corner.y = other->top;
        else corner = {corner.x - size_.cx, screen.bottom};
    }
}

// When there is no room it covers other notices, and only then what he works in.
CPoint CPopup::ChooseCorner() const
{
    const std::vector<CRect> work = ListWork();
    std::vector<CRect> taken = work;
    for (const CPopup* const other : shown)
        if (other != this) taken.push_back(GetRect(other->corner_, other->size_));
    if (const std::optional<CPoint> free = FindCorner(taken)) return *free;
    const CRect screen = GetMonitors().front().workArea;
    return FindCorner(work).value_or(CPoint{screen.right, screen.bottom});
}

void CPopup::KeepClearOf(CWnd& window)
{
    keptClear.push_back(&window);
    new ShownWork(WindowWidget::Of(window), [] {
        for (CPopup* const popup : shown)
            popup->MakeWay();
    });
}

CPopup& CPopup::Show(std::unique_ptr<CPopup> popup, CWnd& owner, const PopupShow& show)
{
    CPopup& self = *popup;
    self.show_ = show;
    self.owner_ = owner.GetSafeHwnd();
    self.corner_ = show.corner ? *show.corner : self.ChooseCorner();
    if (!self.GetSafeHwnd()) self.Create({.parent = &owner, .style = WS_POPUP, .passive = true});
    shown.push_back(&self);
    GiveToWindow(std::move(popup));
    // A window that he turns to comes up in front of everything, but not in front of a notice.
    const auto makeWay = [self = WndPtr<CPopup>(&self)] {
        if (self && self->GetSafeHwnd()) self->MakeWay();
    };
    QObject::connect(qGuiApp, &QGuiApplication::focusWindowChanged, WindowWidget::Of(self), makeWay);
    if (!areHeldBack) self.Appear();
    return self;
}

void CPopup::Appear()
{
    if (isClosing_) return DestroyWindow();
    since_ = GetTickCount();
    Move();
    ShowWindow(true);
    animation_.Start(kStep);
    if (show_.duration) end_.StartOnce(show_.duration);
}

void CPopup::MakeWay()
{
    const CRect place = GetRect(corner_, size_);
    const auto isCovered = [&place](const CRect& work) { return !Intersect(place, work).IsEmpty(); };
    if (!show_.corner && !isClosing_ && std::ranges::any_of(ListWork(), isCovered)) {
        const CPoint corner = ChooseCorner();
        if (corner != corner_) {
            Uncover(place);
            since_ = GetTickCount(); // he has not seen it there
        }
        corner_ = corner;
        MoveWindow(GetRect(corner_, size_));
    }
    WindowWidget::Of(*this)->raise();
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

// One step of its coming or going.
void CPopup::Move()
{
    const double step = show_.animation ? static_cast<double>(kStep) / show_.animation : 1;
    shown_ = std::clamp(shown_ + (isClosing_ ? -step : step), 0.0, 1.0);
    const int below = isClosing_ ? 0 : static_cast<int>((1 - shown_) * kRise);
    MoveWindow(GetRect(corner_, size_).Offset({0, below}));
    WindowWidget::Of(*this)->setWindowOpacity(shown_ * show_.opacity / 255);
    if (shown_ > 0 && shown_ < 1) return;
    animation_.Stop();
    if (isClosing_) DestroyWindow();
}

void CPopup::OnDestroy()
{
    Uncover(GetRect(corner_, size_));
    std::erase(shown, this);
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
