// The layout of docking panes, and the small windows between and around them.
#pragma once

#include "ui/Docking.h"

inline bool IsBeside(DockSide side) { return side == DockSide::Left || side == DockSide::Right; }
inline int& Across(CSize& size, DockSide side) { return IsBeside(side) ? size.cx : size.cy; }
inline int Across(const CSize& size, DockSide side) { return IsBeside(side) ? size.cx : size.cy; }
CRect CutOff(CRect& rect, DockSide side, int thickness); // a strip along this side; the rectangle keeps the rest
void GiveKeyboard(CWnd& window);                         // whichever window he works in

// The bar between two parts.
class CXTPDockingPaneManager::Splitter : public CWnd
{
public:
    static constexpr int kThickness = 4;
    Splitter(CXTPDockingPaneManager& manager, Node& node) : manager_(manager), node_(node) {}
    ~Splitter() override { DestroyWindow(); }

protected:
    bool OnSetCursor(CPoint) override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnLButtonDown(Keys, CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint) override { ReleaseCapture(); }

private:
    CXTPDockingPaneManager& manager_;
    Node& node_;
    CPoint grabbed_;
    int from_ = 0;
};

// Two parts, of which the one that docked has a size and the other takes the rest; or a place with its tabs. The one
// place without any is the host's own.
struct CXTPDockingPaneManager::Node {
    bool IsSplit() const { return docked != nullptr; }
    bool IsShown(bool hidesClient) const;
    std::pair<int, int> GetLimits(DockSide across, bool hidesClient) const;
    std::unique_ptr<Node>* Find(std::unique_ptr<Node>& self, const CXTPDockingPane* pane);

    std::unique_ptr<Node> docked;
    std::unique_ptr<Node> rest;
    DockSide side = DockSide::Left;
    int size = 0;   // that is wanted
    int placed = 0; // that there was room for
    std::unique_ptr<Splitter> splitter;

    std::vector<CXTPDockingPane*> tabs;
    CXTPDockingPane* front = nullptr;
};

// The names of the panes that hide at one edge.
class CXTPDockingPaneManager::HiddenStrip : public CWnd
{
public:
    static constexpr int kThickness = 22;
    HiddenStrip(CXTPDockingPaneManager& manager, DockSide side) : manager_(manager), side_(side) {}
    ~HiddenStrip() override { DestroyWindow(); }

    std::vector<std::pair<CXTPDockingPane*, CRect>> GetTabs() const;

protected:
    void OnPaint() override;
    void OnLButtonDown(Keys, CPoint at) override;

private:
    CXTPDockingPaneManager& manager_;
    const DockSide side_;
};

// The border around a pane that floats.
class CXTPDockingPaneManager::FloatingWnd : public CWnd
{
public:
    explicit FloatingWnd(CXTPDockingPane& pane) : pane_(pane) {}

protected:
    bool PreTranslateMessage(const Msg& msg) override;
    void OnSize(CSize) override;
    void OnSetFocus() override { pane_.TakeKeyboard(); }
    void OnClose() override { pane_.Press(CXTPDockingPane::kCloseButton); }
    void OnEraseBkgnd(CDC& dc) override;
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys, CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override { drag_.Follow(ClientToScreen(at)); }
    void OnLButtonUp(Keys, CPoint) override { ReleaseCapture(); }
    void OnCaptureLost() override { drag_.End(); }

private:
    CXTPDockingPane& pane_;
    CFrameDrag drag_;
};

// Shows where a dragged pane would dock.
class CXTPDockingPaneManager::Preview : public CWnd
{
public:
    ~Preview() override { DestroyWindow(); }

protected:
    void OnEraseBkgnd(CDC& dc) override;
};
