// A list in a dialog whose entries have a picture and a caption. One of them may be selected, or several.
#pragma once

#include "ui/ScrollBar.h"

#include <set>

// The selection, or the entries themselves, are others now.
inline constexpr Message<void()> PLN_CHANGED{2};
// The selected entry was double-clicked.
inline constexpr Message<void()> PLN_ACTIVATED{3};

class CPictureListCtrl : public CControl
{
public:
    CPictureListCtrl(CDialog* dialog, ControlId<CWnd> id);
    ~CPictureListCtrl() override;

    enum class Display { Columns, OneColumn, Thumbnails };
    void SetDispStyle(Display display);
    Display GetDispStyle() const { return display_; }

    const std::vector<CString>& GetCaptions() const { return captions_; }
    int GetCount() const { return static_cast<int>(captions_.size()); }
    CRect GetItemRect(int index) const;

    std::optional<int> GetSelectedIndex() const { return selected_; }
    void Select(std::optional<int> index); // it alone, and shows it
    // With Control or Shift, as in other lists. The selected index is then the one that was touched last.
    void SetMultiStyle() { isMultiple_ = true; }
    const std::set<int>& GetSelItems() const { return marked_; }

    bool IsTabStop() const override { return true; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void SetCaptions(std::vector<CString> captions); // none is selected afterwards
    void EditCaption(int index);

    virtual void DrawPicture(CDC& dc, int index, const CRect& rect) = 0;
    virtual void OnCaptionEdited(int, const CString&) {}
    virtual void OnActivateItem() { NotifyParent(PLN_ACTIVATED()); }

    void OnCreateControl(const ControlTemplate& item) override;
    void OnSize(CSize size) override;
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override;
    void OnSetFocus() override { Invalidate(); }
    void OnKillFocus() override { Invalidate(); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;
    void OnKeyDown(Key key) override;
    void OnChar(const CString& text) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    CRect GetItemArea() const;
    CSize GetItemSize() const;
    int GetColumnCount() const;
    int GetRowsInView() const;
    CRect GetPictureRect(int index) const;
    CRect GetCaptionRect(int index) const;
    std::optional<int> ItemFromPoint(CPoint at) const;

    void SelectUpTo(int index);
    void Toggle(int index);
    void DrawEntry(CDC& dc, int index);
    void ScrollTo(int row);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }
    void EndEdit();
    void CancelEdit();

    Display display_ = Display::Columns;
    std::vector<CString> captions_;
    std::optional<int> selected_;
    std::set<int> marked_; // all that are selected
    bool isMultiple_ = false;
    std::optional<int> edited_;
    int topRow_ = 0;
    CScrollBar scrollBar_;
    CEdit edit_;
};
