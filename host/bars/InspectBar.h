// The small window that shows the values of the bar under the inspector. It never takes the keyboard, and steps aside
// when the cursor comes near. The customer may drag it into another shape, which it keeps until it is hidden.
#pragma once

#include "bars/InspectFrame.h"
#include "bars/InspectLayout.h"
#include "kyUI/Buttons.h"
#include "ui/Font.h"
#include "ui/ScrollBar.h"

class CInspectBar : public CInspectFrame
{
public:
    explicit CInspectBar(CWnd& frame);
    ~CInspectBar() override;

    // Area and point lie in the owner, whose axes around the area stay free. As long as owner, tag and the number of
    // rows stay, only the texts change.
    void ShowRows(CWnd& owner, int tag, const CRect& area, CPoint point, std::vector<InspectRow> rows);
    void Hide() { ShowWindow(false); }
    const std::vector<InspectRow>& GetRows() const { return rows_; }

    struct LayoutSettings {
        std::optional<CFont> font; // none: that of the system parameters
        int columns = 0;           // 0: as few as the screen allows. Otherwise the rows scroll
    };

protected:
    void OnClose() override;
    void OnShowWindow(bool show) override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnDragged() override;

private:
    bool MakeWindow();
    CSize GetRoom() const;
    CSize GetBestSize() const;
    std::vector<InspectLayout> FindLayouts() const;
    void Refresh();
    void LayOut(std::size_t columns = 1);
    void Place(CSize size);
    void ShowScrollBar();
    void OnVScroll(ScrollCode code, int position);
    void DrawRow(CDC& dc, const InspectRow& row, const CRect& cell, int labelWidth) const;

    CWnd& frame_;
    CVariantButton close_{CVariantButton::Sign::Close};
    CScrollBar scrollBar_;
    LayoutSettings settings_;
    CFont font_; // the one that fits

    std::vector<InspectRow> rows_;
    WndPtr<CWnd> owner_;
    int tag_ = 0;
    CRect area_;
    int cursorX_ = 0;
    InspectLayout layout_;
    CSize size_; // as it was given; any other one is the customer's
};
