// The base of every window. An object exists before and after its window; without one, its operations do nothing.
//
// What every window is told is a virtual function here; the base's own behaviour is a call: CWnd::OnRButtonUp(...).
// Everything else is an On line in the constructor of the class that knows it.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/CmdTarget.h"
#include "ui/Input.h"

#include <optional>
#include <vector>

class CDC;
class CFont;
struct ToolTip;
class WindowWidget;
class CWnd;

inline constexpr unsigned WS_CHILD = 0x40000000;
inline constexpr unsigned WS_POPUP = 0x80000000;
inline constexpr unsigned WS_CAPTION = 0x00C00000; // a pop-up without it has no frame
inline constexpr unsigned WS_VISIBLE = 0x10000000;
inline constexpr unsigned WS_DISABLED = 0x08000000;

struct CreateStruct {
    CWnd* parent = nullptr; // the owner, of a window that is no child
    int id = 0;
    CString title;
    CRect rect; // a child's within its parent, another window's on the screen
    unsigned style = 0;
    bool topmost = false;      // above the windows of all programs
    bool passive = false;      // a pop-up that never takes the keyboard: notices, lists beside an entry
    bool doubleClicks = false; // otherwise a quick second click is a press like the first
};

// How a top-level window stands on the screen. Full screen is without frame and caption.
enum class ShowState { Normal, Minimized, Maximized, FullScreen };
struct WINDOWPLACEMENT {
    ShowState state = ShowState::Normal;
    CRect normal; // where it is, or comes back to
    friend bool operator==(const WINDOWPLACEMENT&, const WINDOWPLACEMENT&) = default;
};

inline constexpr Message<void()> WM_CLOSE{0x10};
inline constexpr Message<void()> WM_CANCELMODE{0x1F}; // gives up a drag or a selection that the mouse began
inline constexpr Message<void(CommandId)> WM_COMMAND{0x111};
inline constexpr Message<void()> WM_IDLEUPDATECMDUI{0x363}; // the program is at rest: show commands as they are now

class CWnd : public CCmdTarget
{
public:
    CWnd();
    // The window must be gone by now: nobody could be told of its end.
    ~CWnd() override;

    // False when OnCreate refuses or the parent has no window; nothing of the window is left then.
    bool Create(const CreateStruct& create);
    void DestroyWindow();

    HWND GetSafeHwnd() const { return hwnd_; }
    CWnd* GetParent() const { return parent_; } // a top-level window's owner
    CWnd* GetTopLevel();
    std::vector<CWnd*> GetChildren() const;
    int GetDlgCtrlID() const { return id_; }
    CWnd* GetDlgItem(int id) const;

    // Moves a child into another window, with all that is in it.
    void SetParent(CWnd& parent);

    void ShowWindow(bool show);
    bool IsWindowVisible() const; // with all its parents
    void EnableWindow(bool enable);
    bool IsWindowEnabled() const;                   // with all its parents
    bool IsDisabled() const { return !isEnabled_; } // itself: a dialog over its parent disables nothing in it
    void BringWindowToTop();
    void SetForegroundWindow();

    void MoveWindow(const CRect& rect);
    // Also while it is hidden, for the time when it shows.
    void SetWindowPlacement(const WINDOWPLACEMENT& placement);
    WINDOWPLACEMENT GetWindowPlacement() const;
    CRect GetClientRect() const;
    CRect GetWindowRect() const; // on the screen
    CPoint ClientToScreen(CPoint at) const;
    CPoint ScreenToClient(CPoint at) const;

    virtual void SetWindowText(const CString& text);
    virtual CString GetWindowText() const;

    // What is invalid is painted once nothing else waits, or at once by UpdateWindow, which includes the children.
    void Invalidate(bool erase = true);
    void InvalidateRect(const CRect& rect, bool erase = true);
    void UpdateWindow();
    // Moves what is drawn there, without the children; only the strip that is uncovered becomes invalid.
    void ScrollWindow(CPoint by, const CRect& area);
    // Draws the window with its children at the context's origin, in its scale.
    void DrawTo(CDC& dc);
    // For its controls and for what it draws; its parent's as long as it has none of its own.
    void SetFont(const CFont& font);
    CFont GetFont() const;

    void SetFocus();
    bool HasFocus() const;
    // All of the mouse comes to this window until it is released.
    void SetCapture();
    void ReleaseCapture();
    bool HasCapture() const;

    // To the parent's On line for this window's id: NotifyParent(LGN_CELLCLICK(row)).
    template <class R, class... A>
    R NotifyParent(message::Call<R, A...> notice)
    {
        if constexpr (std::is_void_v<R>) {
            TellParent({notice.number, message::SignatureOf<R(A...)>(), &notice.arguments, nullptr, {}, id_});
        } else {
            R answer{};
            TellParent({notice.number, message::SignatureOf<R(A...)>(), &notice.arguments, &answer, {}, id_});
            return answer;
        }
    }

    // Whether the Tab key of a dialog stops here.
    virtual bool IsTabStop() const { return false; }

    // Everything that this window is told comes through here. False: nobody knows the message.
    virtual bool WindowProc(const Msg& msg);
    // Asked for each key and click before the window gets it, from that window up to its top-level one. True: taken.
    virtual bool PreTranslateMessage(const Msg&) { return false; }

protected:
    virtual bool OnCreate() { return true; }
    virtual void OnClose() { DestroyWindow(); }
    virtual void OnShowWindow(bool) {}
    virtual void OnEnable(bool) {}
    virtual void OnActivate(bool) {} // top-level windows
    virtual void OnSize(CSize) {}
    virtual void OnMove(CPoint) {}
    virtual void OnDestroy() {}     // parents first, while all children still live
    virtual void PostNcDestroy() {} // children first, the window is gone

    // With a CPaintDC. Never while nothing is invalid.
    virtual void OnPaint();
    // Before OnPaint draws. Windows that fill all of themselves override it to do nothing.
    virtual void OnEraseBkgnd(CDC& dc);

    virtual void OnMouseMove(Keys, CPoint);
    virtual void OnMouseLeave() {}
    virtual void OnLButtonDown(Keys, CPoint);
    virtual void OnLButtonUp(Keys, CPoint);
    virtual void OnLButtonDblClk(Keys, CPoint);
    virtual void OnRButtonDown(Keys, CPoint);
    virtual void OnRButtonUp(Keys, CPoint); // asks for the context menu
    virtual void OnRButtonDblClk(Keys, CPoint);
    virtual void OnMButtonDown(Keys, CPoint);
    virtual void OnMButtonUp(Keys, CPoint);
    virtual void OnContextMenu(CPoint onScreen); // the parent's, unless overridden
    // Whole steps, positive away from the user. False: the parent is asked.
    virtual bool OnMouseWheel(Keys, int steps, CPoint);
    // Before each move of the mouse. False: the parent is asked, at last it is an arrow.
    virtual bool OnSetCursor(CPoint) { return false; }
    // What there is to explain where the mouse rests (ui/ToolTip.h). None: the parent is asked.
    virtual std::optional<ToolTip> OnToolHitTest(CPoint);
    virtual void OnCaptureLost() {}
    virtual void OnCancelMode() { ReleaseCapture(); }

    virtual void OnSetFocus() {}
    virtual void OnKillFocus() {}
    virtual void OnKeyDown(Key);
    virtual void OnKeyUp(Key);
    virtual void OnChar(const CString& text);

    virtual void OnCommand(CommandId id) { ExecuteCommand(id); }

private:
    friend class WindowWidget;
    friend class WindowInput;
    friend class WindowPicture;
    friend class TipWindow;
    friend class CPaintDC;
    friend class CTimer;
    friend void message::Deliver(HWND window, Msg msg);
    template <class W>
    friend class WndPtr;
    template <class T>
    friend T& GiveToWindow(std::unique_ptr<T> window);

    // Stands around everything that a window is told: the window may end in there, and its object too.
    class Call
    {
    public:
        explicit Call(CWnd& window);
        ~Call();
        Call(const Call&) = delete;
        Call& operator=(const Call&) = delete;
        bool HasWindow() const { return window_ && window_->hwnd_ == hwnd_; }

    private:
        friend class CWnd;
        CWnd* window_;
        HWND hwnd_;
        Call* outer_;
    };

    void TellParent(const Msg& notice);
    void TellDestroy();
    void Remove();
    void TellSize();
    void TellMove();

    HWND hwnd_;
    WindowWidget* widget_ = nullptr;
    CWnd* parent_ = nullptr;
    std::vector<HWND> children_; // and the windows it owns
    int id_ = 0;
    Call* innermostCall_ = nullptr;
    std::optional<CSize> toldSize_;
    std::shared_ptr<CWnd*> alive_; // for those who keep a WndPtr
    enum class End { None, Telling, Told } end_ = End::None;
    bool isEnabled_ = true;
    bool wantsDoubleClicks_ = false;
    bool endsWithWindow_ = false;
    HWND lastFocus_; // within this top-level window, for its next activation
};

// The object of a living window, or null. On the windows' thread only.
CWnd* FromHandle(HWND window);

CWnd* GetActiveWindow(); // the top-level window that has the keyboard
CWnd* GetFocus();
CWnd* WindowFromPoint(CPoint onScreen);

// The pointer's look over the window where it is, until it moves on.
void SetCursor(Cursor cursor);
void SetCursor(CursorId cursor);

// What one keeps of somebody else's window: empty once its object is gone.
template <class W>
class WndPtr
{
public:
    WndPtr() = default;
    WndPtr(W* window)
    {
        if (!window) return;
        if (!window->alive_) window->alive_ = std::make_shared<CWnd*>(window);
        window_ = window->alive_;
    }
    W* get() const
    {
        const auto alive = window_.lock();
        return alive ? static_cast<W*>(*alive) : nullptr;
    }
    W* operator->() const { return get(); }
    W& operator*() const { return *get(); }
    explicit operator bool() const { return !window_.expired(); }

private:
    std::weak_ptr<CWnd*> window_;
};

// The object ends with its window from now on, after its last running handler.
template <class T>
T& GiveToWindow(std::unique_ptr<T> window)
{
    T& given = *window.release();
    given.endsWithWindow_ = true;
    return given;
}
