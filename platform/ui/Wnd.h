// The base of every window. An object exists before and after its window; without one, its operations do nothing.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "ui/CmdTarget.h"

#include <optional>
#include <vector>

class WindowWidget;
class CWnd;

inline constexpr unsigned WS_CHILD = 0x40000000;
inline constexpr unsigned WS_VISIBLE = 0x10000000;

struct CreateStruct {
    CWnd* parent = nullptr; // the owner, of a window that is no child
    int id = 0;
    CString title;
    CRect rect; // a child's within its parent, another window's on the screen
    unsigned style = 0;
};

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
    CWnd* GetParent() const { return parent_; }
    int GetDlgCtrlID() const { return id_; }

    void ShowWindow(bool show);
    bool IsWindowVisible() const;
    void MoveWindow(const CRect& rect);
    CRect GetClientRect() const;
    void SetWindowText(const CString& title);
    CString GetWindowText() const;

protected:
    virtual bool OnCreate() { return true; }
    virtual void OnClose() { DestroyWindow(); }
    virtual void OnSize(CSize) {}
    virtual void OnDestroy() {}     // parents first, while all children still live
    virtual void PostNcDestroy() {} // children first, the window is gone

private:
    friend class WindowWidget;
    void TellDestroy();
    void Remove();
    void TellSize();

    HWND hwnd_;
    WindowWidget* widget_ = nullptr;
    CWnd* parent_ = nullptr;
    std::vector<HWND> children_; // and the windows it owns
    int id_ = 0;
    std::optional<CSize> toldSize_;
    bool destroying_ = false;
};

// The object of a living window, or null. On the windows' thread only.
CWnd* FromHandle(HWND window);
