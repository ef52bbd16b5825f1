// The slanted tabs above or below what a pane shows. Those without room are reached by buttons.
//
//     tabs_.Create(*this, kTabs);
//     tabs_.SetBKColor(colors.GetKind(), colors.GetColor(color::Ground));
//     tabs_.InsertTab(-1, text::Deals);
//     On(ControlId<CPaneTabCtrl>{kTabs}, KTN_SELCHANGE, &Me::ShowView);
#pragma once

#include "kyUI/TabCtrl.h"
#include "ui/Font.h"

class CPaneTabCtrl : public CKYTabCtrl
{
public:
    static constexpr int kHeight = 18;

    CPaneTabCtrl();

    void SetTabFont(const CFont& font); // its face; tabs have one size
    void SetHighlight(bool highlight);  // of the chosen tab's text

    void RecalcLayout() override;
    int HitTestTab(CPoint at) const override;

protected:
    virtual int GetTabWidth(int index) const;
    int GetButtonAreaWidth() const override;
    CRect GetTabRect(int index) const override; // with both slopes
    void DrawTabs(CDC& dc, const CRect& list) override;

private:
    void ScrollToSelection();
    void PlaceButtons(int endOfTabs);
    std::vector<int> GetTabsFromTop() const;
    void DrawTab(CDC& dc, int index) const;

    CFont font_;
    bool highlights_ = true;
};
