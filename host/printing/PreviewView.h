// Shows the sheets that a view would print, one at a time, in ten sizes.
#pragma once

#include "ui/Bitmap.h"
#include "ui/Dialog.h"
#include "ui/ScrollBar.h"

class CPrinterDC;
class CViewPrinting;

class CKYPreviewView : public CWnd
{
public:
    explicit CKYPreviewView(CViewPrinting& printing);
    ~CKYPreviewView() override;

    bool Create(CWnd& frame); // over all of it
    void Restart();           // the sheets are others now

    int GetZoom() const; // percent
    int GetPage() const { return page_; }
    CRect GetSheetRect() const;
    CDialog& GetBar() const;

    bool PreTranslateMessage(const Msg& msg) override;

private:
    class CBar;

    bool OnCreate() override;
    void OnSize(CSize) override { LayOut(); }
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override;
    void OnLButtonDown(Keys, CPoint at) override { StepZoom(1, at); }
    void OnRButtonDown(Keys, CPoint at) override { StepZoom(-1, at); }
    void OnContextMenu(CPoint) override {}
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    bool OnSetCursor(CPoint at) override;
    void OnVScroll(ScrollCode code, int position);
    void OnHScroll(ScrollCode, int position) { ScrollTo({position, scroll_.y}); }
    void Print();

    bool TurnsPages() const; // instead of scrolling one
    CRect GetRoom() const;
    CSize GetSheetSize() const;
    void LayOut();
    void ShowPage(int page);
    void ScrollTo(CPoint position);
    void StepZoom(int step, CPoint at);
    void SetZoom(int zoom, CPoint onSheet);

    CViewPrinting& printing_;
    const std::unique_ptr<CBar> bar_;
    CScrollBar rows_;
    CScrollBar columns_{CScrollBar::Direction::Horizontal};
    int zoom_; // its place among the ten
    int page_ = 1;
    CPoint scroll_;
    std::unique_ptr<CPrinterDC> sheet_;
    CBitmap picture_; // of the sheet, for this zoom
};
