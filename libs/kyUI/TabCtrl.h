// A strip of tabs without pages: the owner shows what belongs to the chosen one. Measuring and drawing are a derived
// class's. The strip only keeps whether its tabs take turns; the timer is the owner's.
#pragma once

#include "kyUI/Buttons.h"
#include "ui/OnlyChooses.h"

// To the parent.
inline constexpr Message<void(int tab)> KTN_SELCHANGE{1};
inline constexpr Message<void(bool rotates)> KTN_ROTATE{7};

class CKYTabCtrl : public CWnd, public IOnlyChooses
{
public:
    CKYTabCtrl();
    ~CKYTabCtrl() override;

    bool Create(CWnd& parent, int id, const CRect& rect = {});

    int InsertTab(int index, const CString& text, std::int64_t data = 0); // its place; -1: at the end
    void DeleteTab(int index);
    void RemoveAllTabs();
    int GetTabCount() const { return static_cast<int>(tabs_.size()); }
    CString GetTabText(int index) const;
    void SetTabText(int index, const CString& text);
    std::int64_t GetTabData(int index) const;

    enum class Notify { No, Yes };
    int GetCurSel() const { return selection_; } // -1: none
    void SetCurSel(int index, Notify notify = Notify::No);

    void SetBKColor(int colorKind, COLORREF ground);
    enum class Place { Above = 1, Below = 2 }; // what they belong to
    void SetTabBitmap(Place place);
    void SetShowRotationBtn(bool show);
    void SetTabRotate(bool rotate);

    virtual void RecalcLayout() = 0;
    virtual int HitTestTab(CPoint at) const = 0; // -1: none

protected:
    struct Tab {
        CString text;
        std::int64_t data = 0;
        int width = 0;
    };

    virtual void DrawTabs(CDC& dc, const CRect& list) = 0;
    virtual CRect GetTabRect(int index) const = 0;
    virtual int GetButtonAreaWidth() const = 0;
    CRect GetTabListRect() const;
    virtual void OnMenuButton();
    virtual CString GetToolTipText(int) const { return {}; }
    virtual CString GetMenuText(int index) const { return GetTabText(index); }

    bool OnCreate() override;
    void OnSize(CSize) override { RecalcLayout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnLButtonDown(Keys, CPoint at) override;
    bool OnSetCursor(CPoint) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

    std::vector<Tab> tabs_;
    int selection_ = -1;
    bool isScrolling_ = false; // not all tabs have room
    int firstVisible_ = 0;
    int visibleCount_ = 0;
    int colorKind_ = 0;
    COLORREF ground_;
    Place place_ = Place::Below;
    bool showsRotation_ = false;
    CVariantButton previous_{CVariantButton::Sign::Left};
    CVariantButton menu_{CVariantButton::Sign::Down};
    CVariantButton next_{CVariantButton::Sign::Right};
    CVariantButton rotation_{CVariantButton::Sign::Rotate};

private:
    bool IsTab(int index) const { return index >= 0 && index < GetTabCount(); }
    bool IsChosen(int index) const { return index == selection_; }
    void Choose(int index) { SetCurSel(index, Notify::Yes); }

    bool rotates_ = false;
};
