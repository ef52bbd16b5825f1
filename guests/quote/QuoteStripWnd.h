// The base of the strips above a table whose rows are searched for: captions beside boxes, and at the right a link to
// the table's columns.
#pragma once

#include "core/Color.h"
#include "core/Ids.h"
#include "ui/Wnd.h"

class CColorSet;
struct ControlColors;

// To the parent: he wants other columns.
inline constexpr Message<void()> QTN_EDITCOLUMNS{8082};

class CQuoteStripWnd : public CWnd
{
public:
    CRect GetLinkRect() const { return link_; }

protected:
    static constexpr int kGap = 5;
    static constexpr int kSymbolWidth = 110; // of the box for a symbol, at least

    explicit CQuoteStripWnd(const CColorSet& colors) : colors_(colors) {} // which outlive the window

    // Places from left to right. Each is as high as the row from top to bottom.
    void BeginRow(int top, int bottom);
    void AddCaption(TextId text);
    CRect TakeRoom(int width);                           // for a box
    CRect TakeRoomFor(const CString& widest, int least); // for a box in which this can stand
    CRect TakeRoomForSymbol();
    void AddColumnsLink();
    void ClearPlaces();
    ControlColors GetBoxColors() const;

    virtual void DrawRest(CDC&) {}
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override { Hover(link_.Contains(at)); }
    void OnMouseLeave() override { Hover(false); }
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;

    const CColorSet& colors_;
    CRect free_; // what is left of the row

private:
    void Hover(bool isHot);

    struct Caption {
        CRect rect;
        TextId text;
    };
    std::vector<Caption> captions_;
    CRect link_;
    bool isHot_ = false;
};
