// The list below a symbol box: recent symbols, a line, what the search found, and at last a way to more. It never takes
// the keyboard; the box moves its selection. The customer drags its lower edge to the height that he likes.
#pragma once

#include "ui/ScrollBar.h"

struct SymbolCandidate {
    enum class Kind { Symbol, Separator, More };
    Kind kind = Kind::Symbol;
    CString id;
    friend bool operator==(const SymbolCandidate&, const SymbolCandidate&) = default;
};

// To its owner.
inline constexpr Message<void()> SLN_CLICKED{1};   // the selected entry
inline constexpr Message<void()> SLN_CANCELLED{2}; // the customer has turned to something else

class CKYSymbolEditComboBoxList : public CWnd
{
public:
    CKYSymbolEditComboBoxList();
    ~CKYSymbolEditComboBoxList() override;

    bool Create(CWnd& box, int id);
    void Popup(); // below the box, or above it where the screen ends

    // The typed text is bold in them. What was selected stays so, if it is still among them.
    void SetEntries(std::vector<SymbolCandidate> entries, const CString& typed);
    const std::vector<SymbolCandidate>& GetEntries() const { return entries_; }
    CRect GetEntryRect(int index) const;

    std::optional<SymbolCandidate> GetSelected() const;
    void MoveSelection(int rows); // past the separator
    void ClearSelection() { Select(kNone); }
    int GetPageRows() const;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { UpdateScrollBar(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    bool OnSetCursor(CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonDown(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint at) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    void OnCaptureLost() override;
    void OnCancelMode() override;

private:
    static constexpr int kNone = -1;

    int GetRowHeight() const;
    int GetHeightOfRows(int rows) const;
    int GetWantedHeight() const;
    CRect GetRowsRect() const;
    CRect GetGripRect() const;
    int FindEntryAt(CPoint at) const;

    void Select(int index);
    void ScrollTo(int first);
    void UpdateScrollBar();
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }

    void DrawEntry(CDC& dc, int index) const;
    void DrawSymbol(CDC& dc, const CString& id, CRect rect) const;
    void DrawGrip(CDC& dc) const;

    std::vector<SymbolCandidate> entries_;
    CString typed_;
    int selected_ = kNone;
    int first_ = 0; // of the entries in view
    CScrollBar scrollBar_;
};
