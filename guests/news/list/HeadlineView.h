// A list of headlines with its scroll bar and, above that, a button for the newest one. The mouse, its wheel and the
// keys work on it, and a headline opens in the article window unless a derived view has another place for it.
#pragma once

#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "news/list/NewsListWnd.h"

class CModeData;

class CHeadlineView : public CWnd
{
public:
    using Mark = CNewsListWnd::Mark;
    explicit CHeadlineView(Mark mark = Mark::Shown);
    ~CHeadlineView() override;

    static constexpr ControlId<CNewsListWnd> kList{9075};
    static constexpr ControlId<CFlatScrollbar> kScrollBar{9074};

    void SetFonts(const CModeData& settings);
    void SetRows(std::shared_ptr<const CHeadlineRowList> rows);
    void SetReading(bool isReading); // what it says while there are no rows
    void ShowNewest();

    const CHeadlineRowList& GetRows() const { return list_->GetRows(); }
    HeadlinePtr GetSelected() const { return GetRows().GetRow(list_->cursor.GetSelected()); }
    int GetRowHeight() const { return list_->GetRowHeight(); }
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;

protected:
    enum class How { Click, DoubleClick, Enter };
    virtual void OnOpenHeadline(const HeadlinePtr& headline, How how);
    virtual void OnSelectHeadline() {} // by a key; or there is a newer one, and it shows the newest
    virtual int GetHeaderHeight() const { return 0; }
    virtual void DrawHeader(CDC&) const {}
    const CModeFontSet& GetFonts() const { return fonts_; }
    CNewsListWnd& GetList() const { return *list_; }
    void Layout();

    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSetFocus() override { list_->SetActive(true); }
    void OnKillFocus() override { list_->SetActive(false); }

private:
    void Refresh(); // after the cursor moved
    void OnVScroll(ScrollCode code, int position);
    void OnClick(int index, bool twice);
    void OnColorsChanged();

    const Mark mark_;
    CModeFontSet fonts_;
    std::unique_ptr<CNewsListWnd> list_;
    CFlatScrollbar scrollBar_;
    CKYIconButton newest_;
    bool isReading_ = true;
};
