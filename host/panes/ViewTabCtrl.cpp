/*
 * Keeps two lists in step: the tabs of strip_ and the windows in views_, where the same index
 * means the same tab. Whatever changes a tab must change both. ShowView then derives from the
 * strip's selection which view is seen, so no second record of the chosen one exists. A choice by
 * the user comes back through OnChosen, which shows the view and tells the parent.
 */
#include "panes/ViewTabCtrl.h"

#include "kyUI/Look.h"
#include "ui/SystemColors.h"

namespace
{
constexpr ControlId<CPaneTabCtrl> kStrip{1};
constexpr int kHeaderHeight = 22;
} // namespace

CRarEvarEva::CRarEvarEva() { On(kStrip, KTN_SELCHANGE, &CRarEvarEva::OnChosen); }
CRarEvarEva::~CRarEvarEva() = default;

bool CRarEvarEva::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CRarEvarEva::OnCreate()
{
    strip_.SetTabBitmap(CKYTabCtrl::Place::Above);
    strip_.SetBKColor(kWhiteKind, GetSysColor(COLOR_BTNFACE));
    return strip_.Create(*this, kStrip.value);
}

int CRarEvarEva::InsertView(int index, const CString& caption, CWnd* view, std::int64_t data)
{
    // The strip gives back the real index: -1 with three tabs becomes 3. The slot in views_ needs
    // that one.
    index = strip_.InsertTab(index, caption, data);
    views_.emplace(views_.begin() + index);
    // The first tab becomes the chosen one by itself. This stands before SetView, whose ShowView
    // then shows the new view at once.
    if (GetCurSel() < 0) strip_.SetCurSel(index);
    SetView(index, view);
    return index;
}

void CRarEvarEva::SetView(int tab, CWnd* view)
{
    if (tab < 0 || tab >= GetItemCount()) return;
    // The former view is only hidden, since it belongs to its owner. Setting the same one again
    // does not make it flicker.
    if (views_[tab] && views_[tab].get() != view) views_[tab]->ShowWindow(false);
    views_[tab] = view;
    if (view && view->GetParent() != this) view->SetParent(*this);
    ShowView();
}

void CRarEvarEva::DeleteItem(int tab)
{
    if (tab < 0 || tab >= GetItemCount()) return;
    if (views_[tab]) views_[tab]->ShowWindow(false);
    views_.erase(views_.begin() + tab);
    strip_.DeleteTab(tab);
    ShowView();
}

void CRarEvarEva::MoveItem(int from, int to)
{
    if (std::min(from, to) < 0 || std::max(from, to) >= GetItemCount()) return;
    const bool isChosen = from == GetCurSel();
    const CString caption = GetItemCaption(from);
    const std::int64_t data = GetItemData(from);
    const WndPtr<CWnd> view = views_[from];
    views_.erase(views_.begin() + from);
    // The target counts after the removal: moving A from 0 to 2 in A B C D leaves B C D, then
    // gives B C A D. The strip goes through the same two steps.
    views_.insert(views_.begin() + to, view);
    strip_.DeleteTab(from);
    strip_.InsertTab(to, caption, data);
    // Deleting the tab took the selection away from it, so it is chosen again at its new place.
    if (isChosen) strip_.SetCurSel(to);
}

void CRarEvarEva::SetCurSel(int tab)
{
    strip_.SetCurSel(tab);
    ShowView();
}

CRect CRarEvarEva::GetHeaderRect() const { return {0, 0, GetClientRect().right, kHeaderHeight}; }

void CRarEvarEva::SetHeaderMargin(int left)
{
    margin_ = left;
    ShowView();
}

void CRarEvarEva::ShowView()
{
    strip_.MoveWindow({margin_, 0, GetClientRect().right, kHeaderHeight});
    for (int tab = 0; tab < GetItemCount(); ++tab) {
        if (!views_[tab]) continue;
        // Only the chosen view is fitted to the window. A hidden one gets its size when its turn
        // comes, as each change of the selection made here runs through this loop.
        if (tab == GetCurSel())
            views_[tab]->MoveWindow({0, kHeaderHeight, GetClientRect().right, GetClientRect().bottom});
        views_[tab]->ShowWindow(tab == GetCurSel());
    }
}

void CRarEvarEva::OnChosen(int tab)
{
    // The view is shown before the parent hears of it. A parent that attaches views late can call
    // SetView from its handler.
    ShowView();
    NotifyParent(TCN_SELCHANGE(tab));
}

bool CRarEvarEva::PreTranslateMessage(const Msg& msg)
{
    if (const auto* const pressed = msg.Get(WM_KEYDOWN)) {
        const Key key = std::get<0>(*pressed);
        if (key.code != VK_TAB || !key.held.control || GetItemCount() == 0) return false;
        const WndPtr<CRarEvarEva> self(this);
        // Going back adds one less than the count, which avoids a negative number: with four tabs,
        // 0 becomes (0 + 3) % 4 = 3, and forward 3 becomes 0.
        strip_.SetCurSel((GetCurSel() + (key.held.shift ? GetItemCount() - 1 : 1)) % GetItemCount(),
                         CKYTabCtrl::Notify::Yes);
        // The parent was told of the change and may have ended this window in its handler.
        if (self && GetSafeHwnd()) GetParent()->SetFocus(); // which hands the keyboard to the view that he sees now
        return true;
    }
    if (msg.window != strip_.GetSafeHwnd() || !reorders_) return false;
    // The press is only noted and still reaches the strip, which selects the tab as usual.
    if (const auto* const down = msg.Get(WM_LBUTTONDOWN)) dragged_ = strip_.HitTestTab(std::get<1>(*down));
    if (const auto* const up = msg.Get(WM_LBUTTONUP)) {
        // Each release ends the drag, also one beside the tabs, so an old start cannot pair with a
        // later release.
        const int from = std::exchange(dragged_, -1), to = strip_.HitTestTab(std::get<1>(*up));
        if (from < 0 || to < 0 || from == to) return false;
        MoveItem(from, to);
        NotifyParent(TCN_TABMOVED(from, to));
        return true;
    }
    return false;
}
