/*
 * Lets Control with a key call a window of the program, from the whole screen where an X server
 * lends the key and from the program's own windows otherwise. RegisterHotKey notes the window
 * under the key and then asks the X server for the key. A press comes back through one of two
 * filters on the application: the native one reads X events of the root window, the other Qt's key
 * events. Both end in Tell, which posts WM_HOTKEY to the noted window. The HotKeys object is made
 * at first use, so the application must exist by then.
 */
#include "ui/HotKey.h"

#include "ui/Input.h"
#include "ui/inside/KeyCodes.h"

#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <xcb/xcb.h>

namespace
{
// A key of the whole screen, as long as the desktop is one that lends them.
class ScreenKeys
{
public:
    // Beside Wayland an X server lends keys too, but hears them in its own windows alone.
    ScreenKeys()
    {
        const auto* const x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
        // Without a connection FindCode gives 0, so Take does nothing and the keys work through
        // eventFilter alone.
        connection_ = x11 && !qEnvironmentVariableIsSet("WAYLAND_DISPLAY") ? x11->connection() : nullptr;
        if (connection_) root_ = xcb_setup_roots_iterator(xcb_get_setup(connection_)).data->root;
    }

    // Without effect when another program has the key.
    void Take(int key)
    {
        const xcb_keycode_t code = FindCode(key);
        if (code == 0) return;
        for (const std::uint16_t locks : kLocks) {
            const auto held = static_cast<std::uint16_t>(XCB_MOD_MASK_CONTROL | locks);
            // Owner events are on (the 1), so a press that one of the program's own windows would
            // hear goes there and not to the root window.
            const auto request =
                xcb_grab_key_checked(connection_, 1, root_, held, code, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
            const std::unique_ptr<xcb_generic_error_t, decltype(&std::free)> refusal(
                xcb_request_check(connection_, request), &std::free);
            if (!refusal) continue;
            // One refused combination gives back those already granted, so a key is held with all
            // four lock states or not at all.
            xcb_ungrab_key(connection_, code, root_, XCB_MOD_MASK_ANY);
            return;
        }
        codes_[code] = key;
    }

    bool Has(int key) const
    {
        return std::ranges::any_of(codes_, [key](const auto& entry) { return entry.second == key; });
    }

    void Release(int key)
    {
        // The codes are needed for the server, so they are forgotten only after this loop.
        for (const auto& [code, known] : codes_) {
            if (known == key) xcb_ungrab_key(connection_, code, root_, XCB_MOD_MASK_ANY);
        }
        std::erase_if(codes_, [&](const auto& entry) { return entry.second == key; });
        if (connection_) xcb_flush(connection_);
    }

    // The key that this event presses, or 0. A key that is kept down is released and pressed at the same moment.
    int Read(const xcb_generic_event_t& event)
    {
        const int type = event.response_type & ~0x80;
        if (type != XCB_KEY_PRESS && type != XCB_KEY_RELEASE) return 0;
        const auto& press = reinterpret_cast<const xcb_key_press_event_t&>(event);
        const auto key = codes_.find(press.detail);
        // An event of another window than the root is left to the toolkit, which brings it to
        // eventFilter; telling of it here too would report one press twice.
        if (key == codes_.end() || press.event != root_) return 0;
        // The release comes first, so its time is kept: release and press both at 5000 are a
        // repeat and give 0, a press at 5090 is a new one.
        if (type == XCB_KEY_RELEASE) releasedAt_ = press.time;
        return type == XCB_KEY_PRESS && press.time != releasedAt_ ? key->second : 0;
    }

private:
    // With Caps Lock and Num Lock, which the X server counts as other keys.
    static constexpr std::uint16_t kLocks[] = {
        0, XCB_MOD_MASK_LOCK, XCB_MOD_MASK_2, XCB_MOD_MASK_LOCK | XCB_MOD_MASK_2};

    xcb_keycode_t FindCode(int key) const
    {
        constexpr xcb_keysym_t kF1 = 0xFFBE;
        if (!connection_ || key < VK_F1 || key >= VK_F1 + 12) return 0;
        // F5 is VK_F1 + 4, so it is sought as 0xFFBE + 4 = 0xFFC2.
        const xcb_keysym_t wanted = kF1 + static_cast<xcb_keysym_t>(key - VK_F1);
        const xcb_setup_t& setup = *xcb_get_setup(connection_);
        // X key codes start at 8 or above, so this is at most 255 - 8 + 1 = 248 and fits the byte
        // that the request takes.
        const int count = setup.max_keycode - setup.min_keycode + 1;
        const auto request = xcb_get_keyboard_mapping(connection_, setup.min_keycode, static_cast<std::uint8_t>(count));
        const std::unique_ptr<xcb_get_keyboard_mapping_reply_t, decltype(&std::free)> mapping(
            xcb_get_keyboard_mapping_reply(connection_, request, nullptr), &std::free);
        if (!mapping) return 0;
        const xcb_keysym_t* const symbols = xcb_get_keyboard_mapping_keysyms(mapping.get());
        for (int place = 0; place < count; ++place) {
            if (symbols[place * mapping->keysyms_per_keycode] == wanted)
                return static_cast<xcb_keycode_t>(setup.min_keycode + place);
        }
        return 0;
    }

    xcb_connection_t* connection_ = nullptr;
    xcb_window_t root_ = 0;
    std::map<xcb_keycode_t, int> codes_;
    xcb_timestamp_t releasedAt_ = 0;
};

class HotKeys : public QObject, public QAbstractNativeEventFilter
{
public:
    explicit HotKeys(QApplication* application) : QObject(application)
    {
        application->installEventFilter(this);
        application->installNativeEventFilter(this);
    }

    void Add(HWND window, int key)
    {
        // A second registration of the same key replaces the window.
        windows_[key] = window;
        screen_.Take(key);
    }
    void Remove(int key)
    {
        if (windows_.erase(key) > 0) screen_.Release(key);
    }
    bool IsOfScreen(int key) const { return screen_.Has(key); }

protected:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() != QEvent::KeyPress) return false;
        const auto& press = *static_cast<QKeyEvent*>(event);
        // Control must be the only modifier: with Shift held as well the key goes on to the
        // widgets.
        if ((press.modifiers() & ~Qt::KeypadModifier) != Qt::ControlModifier) return false;
        const int key = ToVirtualKey(press.key(), press.modifiers().testFlag(Qt::KeypadModifier));
        // A repeat of a registered key is swallowed without being told.
        return press.isAutoRepeat() ? windows_.contains(key) : Tell(key);
    }

    bool nativeEventFilter(const QByteArray& type, void* event, qintptr*) override
    {
        return type == "xcb_generic_event_t" && Tell(screen_.Read(*static_cast<xcb_generic_event_t*>(event)));
    }

private:
    bool Tell(int key)
    {
        const auto window = windows_.find(key);
        if (window == windows_.end()) return false;
        PostMessage(window->second, WM_HOTKEY(key));
        return true;
    }

    std::map<int, HWND> windows_;
    ScreenKeys screen_;
};

// They end with the toolkit.
HotKeys& GetHotKeys()
{
    static QPointer<HotKeys> keys;
    if (!keys) keys = new HotKeys(qApp);
    return *keys;
}
} // namespace

void RegisterHotKey(HWND window, int key) { GetHotKeys().Add(window, key); }
void UnregisterHotKey(int key) { GetHotKeys().Remove(key); }
bool IsHeardEverywhere(int key) { return GetHotKeys().IsOfScreen(key); }
