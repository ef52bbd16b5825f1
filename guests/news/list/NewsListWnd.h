// Headlines in rows: a mark at the chosen one, the time, the title.
#pragma once

#include "draw/Fonts.h"
#include "draw/ListGridWnd.h"
#include "news/list/HeadlineCursor.h"

// By a click, to the parent. Twice: it was a double click.
inline constexpr Message<void(int index, bool twice)> NLN_CLICK{1};

class CNewsListWnd : public CListGridWnd
{
public:
    enum class Mark { Shown, None }; // of the chosen headline
    CNewsListWnd(const CColorSet& colors, Mark mark);

    bool Create(CWnd& parent, int id);
    void ChooseFont(const CFontRef& font);
    void SetActive(bool isActive); // its keys move the mark
    void SetRows(std::shared_ptr<const CHeadlineRowList> rows);
    const CHeadlineRowList& GetRows() const { return *rows_; }

    CHeadlineCursor cursor; // draw again after a change
    int GetTextHeight() const override { return font_.GetHeight(); }

protected:
    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override;
    void OnSize(CSize size) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHover(-1); }
    void OnLButtonDown(Keys, CPoint at) override { Click(FindHeadline(at), false); }
    std::function<void()> MakeDoubleClick(CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    enum Column { Chosen, Time, Title };
    HeadlinePtr GetHeadline(int row) const { return row < 0 ? nullptr : rows_->GetRow(cursor.GetTop() + row); }
    bool HasMarkColumn() const;
    void PlaceColumns();
    int FindLink(CPoint at) const; // the row whose time or title is there
    void SetHover(int row);
    HeadlinePtr FindHeadline(CPoint at) const;
    void Click(const HeadlinePtr& headline, bool twice);

    const Mark mark_;
    CFontRef font_;
    std::shared_ptr<const CHeadlineRowList> rows_ = std::make_shared<CHeadlineRowList>();
    int hover_ = -1;
    bool isActive_ = false;
};
