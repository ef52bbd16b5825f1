// Shows one page: a frame for each of its places. What the customer does to their division, it stores in the page at
// once, where the places then stand in the order in which one reads them.
#pragma once

#include "draw/SplitWnd.h"
#include "model/Owned.h"

class CPaneFrame;
class PageData;
struct PagePane;

// To its parent.
inline constexpr Message<void()> WM_PLACESCHANGED{0x6B0};

class CPageSplitWnd : public CKYSplitWnd
{
public:
    explicit CPageSplitWnd(PageData& page); // which outlives it
    ~CPageSplitWnd() override;

    // --- Frames, in the order of the page's places. None while it has no window.
    PageData& GetPage() const { return page_; }
    CPaneFrame* GetPaneFrame(int place) const;
    CPaneFrame* GetActiveFrame() const;
    int FindPlace(const CPaneFrame& frame) const; // -1: it is not here
    // The objects last as long as this one, so a walk survives whatever the panes do meanwhile. A frame whose place
    // was deleted has no window and no panes.
    std::vector<CPaneFrame*> GetFrames() const;

    // --- The active place.
    bool CanSplit(Division division, int parts) const;
    bool Split(Division division, int parts); // the first new place becomes the active one
    bool CanDeletePlace() const;
    void DeletePlace(); // a neighbour takes its room and becomes the active one
    // Gives the page other places, with windows of their own; the first one is active. False: it has no windows now.
    bool ReplacePlaces(CSize size, std::vector<Owned<PagePane>> places);
    bool IsMaximized() const;
    void SetMaximized(bool maximized);

    // --- The last drags of bars, since places came or went.
    bool CanRestorePositions() const { return !undo_.empty(); }
    void RestorePositions();

    // --- The bar at a frame's right, for a pane that changes its own width. It goes as far as the neighbours allow.
    bool CanMovePaneEdge(const CPaneFrame& frame) const { return FindRightBar(frame).has_value(); }
    void MovePaneEdge(const CPaneFrame& frame, int by);

    void StoreLayout();

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnEraseBkgnd(CDC& dc) override;

    void PlaceCells() override;
    bool CanMoveBars() const override;
    COLORREF GetTrackerColor() const override;
    void OnTracking(bool tracking) override;
    void OnBarMoved(const CArea& former) override;

private:
    bool CreateCells();
    void DestroyCells();
    CPaneFrame* AddFrame(PagePane& place, const CRect& rect);
    void RemoveFrame(CPaneFrame& frame);
    int GetActiveCell() const;
    std::optional<SplitBar> FindRightBar(const CPaneFrame& frame) const;
    void Divide(CArea area, std::vector<CWnd*> cells, const CWnd& active);
    void TellChange();

    PageData& page_;
    std::vector<Owned<PagePane>> deletedPlaces_;      // for their frames
    std::vector<std::unique_ptr<CPaneFrame>> frames_; // also those of deleted places
    std::vector<CArea> undo_;
};
