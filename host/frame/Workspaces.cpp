#include "frame/Workspaces.h"

#include "frame/MainFrame.h"

namespace
{
bool IsSlot(int slot) { return slot >= 0 && slot < kWorkspaceCount; }
} // namespace

CWorkspaces::CWorkspaces(CMainFrame& frame) : frame_(frame) {}

void CWorkspaces::AddChildFrame(int slot, CMDIChildWnd& child)
{
    if (IsSlot(slot)) children_[slot] = &child;
}

CMDIChildWnd* CWorkspaces::FindChildFrame(int slot) const
{
    CMDIChildWnd* const child = IsSlot(slot) ? children_[slot].get() : nullptr;
    return child && child->GetSafeHwnd() ? child : nullptr;
}

int CWorkspaces::GetActiveChildIndex() const
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        if (HasChildFrame(slot) && FindChildFrame(slot) == frame_.MDIGetActive()) return slot;
    return kNoSlot;
}

bool CWorkspaces::ActivateChildFrame(int slot)
{
    CMDIChildWnd* const child = FindChildFrame(slot);
    if (!child) return false;
    frame_.MDIActivate(*child);
    return true;
}
