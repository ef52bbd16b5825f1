/*
 * Builds a toolkit menu from a CMenu tree, runs it and answers with the chosen command. Fill lets
 * the owner window change the contents, then asks it for the face of each command. Inner menus
 * stay empty until they are about to show, and then go through Fill as well. BarMenuView filters
 * the events of the menu and its inner ones, and closes it when the pointer or an arrow key leads
 * elsewhere.
 */
#include "ui/inside/MenuView.h"

#include "core/Thread.h"
#include "ui/Frame.h"
#include "ui/OpenMenu.h"
#include "ui/Seen.h"
#include "ui/inside/BarMenuView.h"
#include "ui/inside/Convert.h"

#include <QApplication>
#include <QKeyEvent>

namespace
{
QString ToToolkit(const CString& text) { return QString::fromStdString(text); }

// Pictures stay as large as they were drawn, in a menu as on a bar.
QIcon GetPicture(const CMenu::Item& item)
{
    const CBitmap picture = item.picture.IsEmpty() ? CBitmap(item.command) : item.picture;
    return picture.IsEmpty() ? QIcon() : QIcon(QPixmap::fromImage(picture.GetPicture()));
}

int openMenus = 0;

bool IsMenuChoice(CommandId id) { return id.value >= kMenuChoices.first && id.value <= kMenuChoices.last; }
} // namespace

bool IsMenuOpen() { return openMenus > 0 || QApplication::activePopupWidget(); }

MenuView::MenuView(CMenu menu, CommandId opener, CWnd& owner)
    : owner_(owner.GetSafeHwnd()), frame_(CFrameWnd::Of(owner))
{
    installEventFilter(this);
    Fill(*this, std::move(menu), opener);
    // An action without data, such as one that opens an inner menu, gives 0.
    QObject::connect(this, &QMenu::hovered, this, [this](const QAction* action) {
        if (frame_) frame_->ExplainCommand({action->data().toInt()});
    });
}

void MenuView::Fill(QMenu& view, CMenu menu, CommandId opener)
{
    // The handler changes this function's own copy. It may also close the owner, so the handle is
    // looked up only afterwards.
    SendMessage(owner_, WM_INITCOMMANDSPOPUP(menu, opener));
    CWnd* const owner = FromHandle(owner_);
    if (!owner) return;
    for (const CMenu::Item& item : menu.GetItems()) {
        if (item.popup) {
            QMenu* const popup = view.addMenu(ToToolkit(item.caption));
            popup->setEnabled(!item.popup->IsEmpty() || item.command.value); // by its command it may be filled yet
            popup->installEventFilter(this);
            // Holds copies, because menu is gone when the pop-up opens. The check for emptiness
            // keeps a second opening from adding the items twice.
            const auto fill = [this, popup, inside = *item.popup, command = item.command] {
                if (popup->isEmpty()) Fill(*popup, inside, command);
            };
            QObject::connect(popup, &QMenu::aboutToShow, this, fill);
            continue;
        }
        if (item.IsSeparator()) {
            view.addSeparator();
            continue;
        }
        CommandFace face = owner->GetCommandFace(item.command);
        if (IsMenuChoice(item.command)) face.isHandled = true;
        CString text = face.text.value_or(item.caption);
        const CString key = frame_ ? frame_->GetKeyText(item.command) : CString();
        if (!key.empty()) text += "\t" + key; // stands at the far end
        QAction* const action = view.addAction(ToToolkit(text));
        action->setData(item.command.value);
        action->setEnabled(face.IsEnabled());
        action->setCheckable(face.checked);
        action->setChecked(face.checked);
        action->setIcon(GetPicture(item));
    }
}

std::optional<CommandId> MenuView::Choose(CPoint onScreen)
{
    if (isEmpty()) return {};
    // A count and not a flag: exec runs an event loop, in which another menu may open before this
    // one ends.
    ++openMenus;
    const QAction* const chosen = exec({onScreen.x, onScreen.y});
    --openMenus;
    if (frame_) frame_->ExplainCommand({0});
    return chosen ? std::optional(CommandId{chosen->data().toInt()}) : std::nullopt;
}

bool BarMenuView::eventFilter(QObject* object, QEvent* event)
{
    // Fill installs this filter on inner menus too, so only the outermost one's showing sets the
    // time.
    if (object == this && event->type() == QEvent::Show) shown_ = GetTickCount();
    if (IsOnOwnButton(*event)) {
        if (IsWithinDoubleClick(shown_)) return true; // he wants it open, and it has come before his click
        setAttribute(Qt::WA_NoMouseReplay);           // else the click that closes it would open it again at once
    }
    const auto* const menu = qobject_cast<QMenu*>(object);
    if (!menu || !LeadsAway(*menu, *event)) return MenuView::eventFilter(object, event);
    close();
    return true;
}

bool BarMenuView::IsOnOwnButton(const QEvent& press) const
{
    // The type must be checked before the cast.
    if (press.type() != QEvent::MouseButtonPress && press.type() != QEvent::MouseButtonDblClick) return false;
    return isOwnButton(FromToolkit(static_cast<const QMouseEvent&>(press).globalPosition().toPoint()));
}

// Left leaves only from the outermost menu, since in an inner one it goes back a level. Right
// leaves from any level unless the active item opens a pop-up. Where step answers false, the key
// stays with the menu.
bool BarMenuView::LeadsAway(const QMenu& menu, const QEvent& event)
{
    switch (event.type()) {
    case QEvent::MouseMove:
        return leadsToOther(FromToolkit(static_cast<const QMouseEvent&>(event).globalPosition().toPoint()));
    case QEvent::KeyPress: {
        const int key = static_cast<const QKeyEvent&>(event).key();
        const bool opensPopup = menu.activeAction() && menu.activeAction()->menu();
        if (key == Qt::Key_Left && &menu == this) return step(-1);
        return key == Qt::Key_Right && !opensPopup && step(1);
    }
    default: return false;
    }
}
