// The strip above a quote table: a box of groups and one of their lists, and links to the editors of list and columns.
#pragma once

#include "quote/ListChoices.h"
#include "quote/QuoteStripWnd.h"
#include "ui/Controls.h"

class CColorSet;

// What the customer wants, to the parent. The strip shows another list only when it is told so.
inline constexpr Message<void(const CListID& list)> QTN_LISTCHOSEN{8080};
inline constexpr Message<void()> QTN_EDITLIST{8081};

class CQuoteTitleWnd : public CWnd
{
public:
    static constexpr ControlId<CQuoteTitleWnd> kId{8048};
    static constexpr ControlId<CComboBox> kGroupBox{1322};
    static constexpr ControlId<CComboBox> kListBox{1323};

    // The colours must outlive the window.
    explicit CQuoteTitleWnd(const CColorSet& colors);
    ~CQuoteTitleWnd() override;
    bool Create(CWnd& parent);

    struct Content {
        CListID current;
        std::vector<ListChoice> groups; // none: there is no such box
        std::vector<ListChoice> lists;
        CString caption; // beside the boxes
        bool mayChooseGroup = true;
        bool mayChooseList = true;
        bool mayEditList = false;
    };
    void Show(Content content);
    void ApplyComboColours();
    void ApplyComboFonts(const CFont& font);
    int GetTitleAreaHeight() const;

    enum class Link { None, List, Columns };
    CRect GetLinkRect(Link link) const; // empty when it is not shown

private:
    bool OnCreate() override;
    void OnSize(CSize) override { PlaceBoxes(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override { Hover(HitTest(at)); }
    void OnMouseLeave() override { Hover(Link::None); }
    void OnLButtonDown(Keys, CPoint at) override;
    bool OnSetCursor(CPoint at) override;

    void PlaceBoxes();
    void DrawLink(CDC& dc, Link link) const;
    Link HitTest(CPoint at) const;
    void Hover(Link link);
    void OnGroupSelected();
    void OnListSelected();

    const CColorSet& colors_;
    Content content_;
    CComboBox groupBox_;
    CComboBox listBox_;
    int boxesEnd_ = 0;
    Link hovered_ = Link::None;
};
