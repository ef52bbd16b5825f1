// Frame windows: bars along the edges, and in the middle what the program shows. A frame with several documents keeps
// each in a child frame that fills the middle; one of them is in front.
#pragma once

#include "core/Resource.h"
#include "ui/Wnd.h"

class CDocument;
class CFrameWnd;
class CView;

// A bar along one edge of its frame, or in a small window of its own.
class CControlBar : public CWnd
{
public:
    enum class Side { Top, Bottom, Left, Right, Floating };

    // The room it wants, of which it gets the whole length of its edge unless it shares a row.
    virtual CSize CalcFixedLayout(bool horizontal) const = 0;
    // Stands beside others in one row while there is room.
    virtual bool SharesRow() const { return false; }

    Side GetSide() const { return side_; }
    bool IsShown() const { return isShown_; }

private:
    friend class CFrameWnd;
    Side side_ = Side::Top;
    bool isShown_ = true;
};

class CFrameWnd : public CWnd
{
public:
    // Its title, accelerators and picture have one id.
    bool LoadFrame(int resource, CWnd* owner, const CRect& rect);

    // Bars take their room in the order in which they were added. The frame's object does not own them.
    void AddBar(CControlBar& bar, CControlBar::Side side);
    void RemoveBar(CControlBar& bar);
    void ShowControlBar(CControlBar& bar, bool show);
    void DockBar(CControlBar& bar, CControlBar::Side side); // inside of the bars that are there
    void FloatBar(CControlBar& bar, CPoint onScreen);
    const std::vector<CControlBar*>& GetBars() const { return bars_; }

    void RecalcLayout();
    CRect GetMiddle() const { return middle_; }

    void LoadAccelerators(AcceleratorsId id);

protected:
    // The middle has another size or place.
    virtual void OnLayout(const CRect& middle) = 0;
    void OnSize(CSize) override { RecalcLayout(); }
    void OnDestroy() override { bars_.clear(); }
    bool PreTranslateMessage(const Msg& msg) override;

private:
    class FloatingFrame;
    void PlaceRow(std::vector<CControlBar*>& row, CControlBar::Side side);

    std::vector<CControlBar*> bars_;
    CRect middle_;
    std::span<const Accelerator> accelerators_;
};

class CMDIFrameWnd;

// One document's frame inside a main frame; it has neither caption nor border.
class CMDIChildWnd : public CWnd
{
public:
    bool Create(CMDIFrameWnd& owner, std::unique_ptr<CView> view);

    CView* GetActiveView() const { return view_; }
    CDocument* GetActiveDocument() const;

    // The document has another title, or another state of it.
    virtual void OnUpdateFrameTitle() {}

protected:
    virtual void OnMDIActivate(bool) {}
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnSize(CSize size) override;
    void OnDestroy() override;

private:
    friend class CMDIFrameWnd;
    CMDIFrameWnd* frame_ = nullptr;
    CView* view_ = nullptr; // its own, which ends with its window
};

class CMDIFrameWnd : public CFrameWnd
{
public:
    CMDIChildWnd* MDIGetActive() const { return active_; }
    void MDIActivate(CMDIChildWnd& child);
    const std::vector<CMDIChildWnd*>& GetMDIChildren() const { return children_; }

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnLayout(const CRect& middle) override;

private:
    friend class CMDIChildWnd;
    void Remove(CMDIChildWnd& child);

    std::vector<CMDIChildWnd*> children_;
    CMDIChildWnd* active_ = nullptr;
};
