// "module://3": the numbered text pages of Hong Kong, below a box for the number. A page that has a template in place
// of a text is shown as any other of those.
#pragma once

#include "web/fixed/FixViewWnd.h"

// "0005.HK" of "5" or "5.hk"; empty when the text is no number of a page.
CString NormalizePageNumber(const CString& typed);

class CTeleViewWnd : public CFixViewWnd
{
public:
    CTeleViewWnd();
    ~CTeleViewWnd() override;

    const std::vector<CString>& GetRows() const { return rows_; }

    void InitialUpdate() override;
    bool AcceptsSymbolInput() const override { return false; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void Refresh() override;
    void ApplyStyle() override;
    void Layout() override;

    bool OnCreate() override;
    void OnPaint() override;
    void OnSetFocus() override { number_.SetFocus(); }
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    void ApplyEnteredPage();
    CFont GetGridFont() const;
    CSize GetCell() const;
    void OnHScroll(ScrollCode, int position) { Scroll(across_, position); }
    void OnVScroll(ScrollCode, int position) { Scroll(down_, position); }
    void Scroll(CScrollBar& bar, int position);

    CEdit number_;
    CScrollBar across_{CScrollBar::Direction::Horizontal};
    CScrollBar down_;
    CSize cells_{80, 23};
    std::vector<CString> rows_;
    CRect grid_;
    CRect numberRect_;
    bool isText_ = true;
};
