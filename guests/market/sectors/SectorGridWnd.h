// The table of the sectors. What changed is marked for a second, the active sector stands out, and rows without room
// are scrolled or shown page by page.
#pragma once

#include "draw/ListGridWnd.h"
#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "market/sectors/SectorList.h"
#include "ui/Timer.h"

class CSectorCells;
class CSectorPaneWnd;

class CSectorGridWnd : public CWnd
{
public:
    static constexpr ControlId<CFlatScrollbar> kScrollBar{8058};
    static constexpr ControlId<CVariantButton> kRotation{8028};
    static constexpr ControlId<CListGridWnd> kGrid{8422};

    explicit CSectorGridWnd(CSectorPaneWnd& pane);
    ~CSectorGridWnd() override;

    void FollowSettings();
    void OnRowsChanged();
    void OnOrderChanged();
    void ShowActiveRow();
    void Scroll(ScrollCode code, int position = 0);

    int GetMinimumHeight() const; // the header and two rows
    int GetFullHeight() const;
    int GetFirstRow() const { return first_; }
    CListGridWnd& GetGrid() const;
    CString GetCellText(int row, int column) const;
    bool IsMarked(int row, int column) const; // it changed within the last second

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnEraseBkgnd(CDC&) override {}

private:
    bool IsColumnWanted(int column) const;
    void Layout();
    void FitColumns(int width);
    void SetFirstRow(int row);
    void OnHeaderClick(int column);
    void OnCellClick(int line);
    void ToggleRotation();
    void ShowNextPage();
    void FadeMarks();

    CSectorPaneWnd& pane_;
    std::unique_ptr<CSectorCells> grid_;
    CFlatScrollbar scrollBar_;
    CVariantButton rotation_{CVariantButton::Sign::Rotate};
    int first_ = 0;

    // By sector: what its cells read, and until when they are marked.
    struct Cells {
        std::array<CString, CSectorList::kColumns> texts;
        std::array<std::int64_t, CSectorList::kColumns> marked{};
    };
    std::map<CString, Cells> cells_;
    CTimer fade_{this, &CSectorGridWnd::FadeMarks};
    CTimer turn_{this, &CSectorGridWnd::ShowNextPage};
};
