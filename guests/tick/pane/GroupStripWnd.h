// Under the title of a symbol's page: the trades and themes to which it belongs. A click opens the page of one, and a
// button offers all of them.
#pragma once

#include "RvProxy/SymbolGroups.h"
#include "kyUI/Buttons.h"
#include "tick/views/TickChildWnd.h"

// The sub-groups of one group that hold a symbol; the strip shows the first.
struct StripGroup {
    CString key;
    std::vector<GroupInfo> items;
    friend bool operator==(const StripGroup&, const StripGroup&) = default;
};

// Those that the strip shows for a symbol of this exchange, in their order.
std::vector<StripGroup> ArrangeGroups(int exchange, const std::vector<SymbolGroup>& found);

class CGroupStripWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CKYIconButton> kButton{8987};

    CGroupStripWnd();

    bool ReloadGroups();        // whether they are others now
    int GetStripHeight() const; // 0 while it is not wanted
    const std::vector<StripGroup>& GetGroups() const { return groups_; }
    CRect GetGroupRect(int index) const;

    void OnSymbolChanged() override { ReloadGroups(); }
    void OnColorSetChanged() override;

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaintDraw(CDC& dc) override;
    void OnMouseMove(Keys, CPoint at) override { SetHovered(GroupHitTest(at)); }
    void OnMouseLeave() override { SetHovered(-1); }
    void OnLButtonDown(Keys, CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    CRect GetFrameRect() const;
    int GroupHitTest(CPoint at) const; // -1: none
    void SetHovered(int index);
    void ShowAllGroups();
    void OpenGroup(const CString& group, const CString& item);

    std::vector<StripGroup> groups_;
    CVariantButton button_{CVariantButton::Sign::Down};
    int hovered_ = -1;
};
