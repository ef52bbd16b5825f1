#include "kyUI/TabCtrl.h"

#include "resources/texts/Controls.h"
#include "ui/DC.h"
#include "ui/Menu.h"
#include "ui/ToolTip.h"

namespace
{
constexpr CommandId kPrevious{101};
constexpr CommandId kMenu{102};
constexpr CommandId kNext{103};
constexpr CommandId kRotation{104};
constexpr CommandRange kTabsInMenu{1000, 1999};
} // namespace

CKYTabCtrl::CKYTabCtrl()
{
    On(kPrevious, [this] { Choose(selection_ - 1); });
    On(kNext, [this] { Choose(selection_ + 1); });
    On(kMenu, &CKYTabCtrl::OnMenuButton);
    On(kRotation, [this] {
        SetTabRotate(!rotates_);
        NotifyParent(KTN_ROTATE(rotates_));
    });
    On(kTabsInMenu, &CKYTabCtrl::Choose).Checked(&CKYTabCtrl::IsChosen);
}

CKYTabCtrl::~CKYTabCtrl() = default;

bool CKYTabCtrl::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CKYTabCtrl::OnCreate()
{
    const auto make = [this](CKYIconButton& button, CommandId id, TextId tip) {
        button.SetToolTip(tip);
        return button.Create(*this, id.value);
    };
    return make(previous_, kPrevious, text::PreviousTabs) && make(menu_, kMenu, text::TabMenu) &&
           make(next_, kNext, text::NextTabs) && make(rotation_, kRotation, text::RotateTabs);
}

int CKYTabCtrl::InsertTab(int index, const CString& text, std::int64_t data)
{
    if (!IsTab(index)) index = GetTabCount();
    tabs_.insert(tabs_.begin() + index, {text, data});
    if (index <= selection_) ++selection_;
    RecalcLayout();
    return index;
}

void CKYTabCtrl::DeleteTab(int index)
{
    if (!IsTab(index)) return;
    tabs_.erase(tabs_.begin() + index);
    if (index < selection_ || selection_ == GetTabCount()) --selection_;
    RecalcLayout();
}

void CKYTabCtrl::RemoveAllTabs()
{
    tabs_.clear();
    selection_ = -1;
    RecalcLayout();
}

CString CKYTabCtrl::GetTabText(int index) const { return IsTab(index) ? tabs_[index].text : CString(); }

void CKYTabCtrl::SetTabText(int index, const CString& text)
{
    if (IsTab(index) && std::exchange(tabs_[index].text, text) != text) RecalcLayout();
}

std::int64_t CKYTabCtrl::GetTabData(int index) const { return IsTab(index) ? tabs_[index].data : 0; }

void CKYTabCtrl::SetCurSel(int index, Notify notify)
{
    if (!IsTab(index) || std::exchange(selection_, index) == index) return;
    RecalcLayout();
    if (notify == Notify::Yes) NotifyParent(KTN_SELCHANGE(index));
}

void CKYTabCtrl::SetBKColor(int colorKind, COLORREF ground)
{
    colorKind_ = colorKind;
    ground_ = ground;
    for (CKYIconButton* const button : {&previous_, &menu_, &next_, &rotation_}) {
        button->ColorSetChange(colorKind);
        button->SetBkColor(ground);
    }
    Invalidate();
}

void CKYTabCtrl::SetTabBitmap(Place place)
{
    place_ = place;
    Invalidate();
}

void CKYTabCtrl::SetShowRotationBtn(bool show)
{
    showsRotation_ = show;
    RecalcLayout();
}

void CKYTabCtrl::SetTabRotate(bool rotate)
{
    rotates_ = rotate;
    rotation_.SetState(rotate);
}

CRect CKYTabCtrl::GetTabListRect() const
{
    CRect list = GetClientRect();
    if (isScrolling_) list.right = std::max(0, list.right - GetButtonAreaWidth());
    return list;
}

void CKYTabCtrl::OnMenuButton()
{
    CMenu menu;
    for (int tab = 0; tab < GetTabCount(); ++tab)
        menu.Append(EscapeMenuText(GetMenuText(tab)), {kTabsInMenu.first + tab});
    menu.TrackPopupMenu(menu_.ClientToScreen({0, menu_.GetClientRect().bottom}), *this);
}

void CKYTabCtrl::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), ground_);
    const CDCClipSelector clip(dc, GetTabListRect());
    DrawTabs(dc, GetTabListRect());
}

void CKYTabCtrl::OnLButtonDown(Keys, CPoint at) { Choose(HitTestTab(at)); }

bool CKYTabCtrl::OnSetCursor(CPoint)
{
    SetCursor(Cursor::Arrow);
    return true;
}

std::optional<ToolTip> CKYTabCtrl::OnToolHitTest(CPoint at)
{
    const int tab = HitTestTab(at);
    const CString tip = tab < 0 ? CString() : GetToolTipText(tab);
    return tip.empty() ? std::nullopt : std::optional(ToolTip{GetTabRect(tab), tip});
}
