/*
 * Puts a picture in the desktop's notification area through the toolkit's tray icon and posts
 * clicks on it to the owner window. Create makes the inner Icon, which enters itself in a set of
 * all icons; HoldBack walks that set and leaves a flag for icons made later. The setters do
 * nothing before Create or after Hide, which destroys the Icon.
 */
#include "ui/TrayIcon.h"

#include "ui/Wnd.h"

#include <QSystemTrayIcon>
#include <QTimer>

namespace
{
constexpr int kBalloonTime = 10'000;

// Kept beside the set, so that an icon created during the hold starts out hidden.
bool areHeldBack = false;

QIcon ToIcon(const CBitmap& picture) { return QPixmap::fromImage(picture.GetPicture()); }
} // namespace

class CTrayIcon::Icon : public QSystemTrayIcon
{
public:
    Icon(HWND owner, int id)
    {
        QObject::connect(this, &QSystemTrayIcon::activated, this, [owner, id](ActivationReason reason) {
            if (reason == Unknown || reason == MiddleClick) return;
            const auto click = reason == Context       ? TrayClick::Right
                               : reason == DoubleClick ? TrayClick::Double
                                                       : TrayClick::Left;
            // Posted: the owner may open a menu or end the icon.
            PostMessage(owner, WM_TRAYICON(id, click));
        });
        QObject::connect(&clock, &QTimer::timeout, this, [this] { ShowNext(); });
        GetAll().insert(this);
    }
    ~Icon() override { GetAll().erase(this); }

    static std::set<Icon*>& GetAll()
    {
        static std::set<Icon*> icons;
        return icons;
    }

    // Needs at least one picture, for the remainder divides by their number. With three, next runs
    // 0, 1, 2, 0.
    void ShowNext()
    {
        setIcon(ToIcon(pictures[next]));
        next = (next + 1) % pictures.size();
    }

    std::vector<CBitmap> pictures;
    std::size_t next = 0;
    QTimer clock;
};

CTrayIcon::CTrayIcon() = default;
CTrayIcon::~CTrayIcon() = default;

void CTrayIcon::Create(CWnd& owner, int id, const CBitmap& icon, const CString& toolTip)
{
    icon_ = std::make_unique<Icon>(owner.GetSafeHwnd(), id);
    SetIcon(icon);
    SetToolTip(toolTip);
    icon_->setVisible(!areHeldBack);
}

void CTrayIcon::HoldBack(bool held)
{
    areHeldBack = held;
    for (Icon* const icon : Icon::GetAll())
        icon->setVisible(!held);
}

void CTrayIcon::Hide() { icon_.reset(); }

void CTrayIcon::SetIcon(const CBitmap& icon)
{
    if (!icon_) return;
    // Else the next tick would put an animation picture over this one.
    icon_->clock.stop();
    icon_->setIcon(ToIcon(icon));
}

void CTrayIcon::SetToolTip(const CString& text)
{
    if (icon_) icon_->setToolTip(QString::fromStdString(text));
}

void CTrayIcon::Animate(std::vector<CBitmap> pictures, int period)
{
    if (!icon_ || pictures.empty()) return;
    icon_->pictures = std::move(pictures);
    icon_->next = 0;
    // Shows the first picture at once; the clock's first tick comes a whole period later.
    icon_->ShowNext();
    icon_->clock.start(period);
}

bool CTrayIcon::IsAnimated() const { return icon_ && icon_->clock.isActive(); }

void CTrayIcon::ShowBalloon(const CString& title, const CString& text)
{
    if (icon_ && QSystemTrayIcon::supportsMessages())
        icon_->showMessage(QString::fromStdString(title), QString::fromStdString(text), icon_->icon(), kBalloonTime);
}
