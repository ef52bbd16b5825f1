// A main window shows one of several workspaces. Each is a child frame with one document, in a slot of its own.
#pragma once

#include "ui/Wnd.h"

#include <array>

class CMainFrame;
class CMDIChildWnd;

inline constexpr int kWorkspaceCount = 4;
inline constexpr int kNoSlot = -1;

class CWorkspaces : public CCmdTarget
{
public:
    explicit CWorkspaces(CMainFrame& frame);

    // The slot is free again when the child frame is gone.
    void AddChildFrame(int slot, CMDIChildWnd& child);
    CMDIChildWnd* FindChildFrame(int slot) const;
    bool HasChildFrame(int slot) const { return FindChildFrame(slot) != nullptr; }
    int GetActiveChildIndex() const;
    int GetPrevChildIndex() const { return previous_; } // before the customer's last switch

    // True when the slot is the active one afterwards.
    bool ActivateChildFrame(int slot);

private:
    CMainFrame& frame_;
    std::array<WndPtr<CMDIChildWnd>, kWorkspaceCount> children_;
    int previous_ = kNoSlot;
};
