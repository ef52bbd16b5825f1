// Panes around what a window shows. They stand at its edges or beside each other, share a place by tabs, float in
// windows of their own, or hide at an edge until the user asks for them.
//
//     docking_.InstallDockingPanes(*this);
//     docking_.CreatePane(kHelp, {200, 300}, DockSide::Left).Attach(help_);
//
// A frame makes room for them by itself. Any other window calls RecalcLayout in its OnSize and for WM_DOCKINGLAYOUT,
// and puts its own content into the rectangle that is left; it also hands its PreTranslateMessage to the manager's.
//
// Keys: Control with F6 goes from pane to pane and back to the host. In a pane, Control with F7 opens its menu, Alt
// with the page keys changes its size, and Escape sends one that slid out back.
#pragma once

#include "ui/Bitmap.h"
#include "ui/FrameDrag.h"
#include "ui/Timer.h"

#include <array>

class CXTPDockingPane;
class CXTPDockingPaneManager;

enum class DockSide { Left, Right, Top, Bottom };

// What the user does with a pane. It is asked before and told after; what the program does is neither.
enum class PaneAction {
    Floating,
    Floated,
    Closing,
    Closed,
    Docking,
    Docked,
    Hiding,
    Hidden,
    Expanded = 13,
    Activated,
    Dragging = 17
};

// To the window that the panes are installed on.
inline constexpr Message<bool(CXTPDockingPane& pane, PaneAction action)> WM_DOCKINGPANE_ACTION{10925}; // true: refused
inline constexpr Message<void()> WM_DOCKINGLAYOUT{10926};

class CXTPDockingPane : public CWnd
{
public:
    static constexpr int kCaptionHeight = 20;

    enum Option : unsigned {
        NoClose = 1,
        NoHide = 2,
        NoFloat = 4,
        NoCaption = 8,
        StaysInSight = 16 // it floats above the windows of all programs, until he takes its pin out
    };
    enum class State { Docked, Floating, Hidden, Closed };

    CXTPDockingPane();
    ~CXTPDockingPane() override;

    void Attach(CWnd& content); // any child window; it fills the pane and ends with it
    void Detach();
    CWnd* GetChild() const { return content_.get(); }

    void SetWindowText(const CString& title) override;
    void SetOptions(unsigned options);
    unsigned GetOptions() const { return options_; }
    void SetTrackSizes(CSize least, CSize most = {32000, 32000}); // with its caption
    void AddCaptionButton(CommandId command, const CBitmap& picture,
                          const CString& tip); // its command goes to the host

    State GetState() const { return state_; }
    bool IsClosed() const { return state_ == State::Closed; }
    bool IsHidden() const { return state_ == State::Hidden; }
    bool IsFloating() const { return state_ == State::Floating; }
    bool IsPinned() const { return isPinned_; } // while it floats
    DockSide GetDirection() const { return side_; }
    CSize GetDockedSize() const { return size_; }

    CRect GetButtonRect(CommandId command) const; // empty while it has none
    CRect GetTabRect(const CXTPDockingPane& tab) const;
    static constexpr CommandId kPinButton{9900};
    static constexpr CommandId kCloseButton{9901};
    static constexpr CommandId kFloatButton{9907};

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void OnSize(CSize) override { PlaceContent(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnLButtonDown(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override { SetHot(0); }
    void OnCaptureLost() override { pressed_ = 0; }
    bool OnSetCursor(CPoint) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    bool WindowProc(const Msg& msg) override;
    void OnCommand(CommandId id) override;

private:
    friend class CXTPDockingPaneManager;
    struct Button {
        CommandId command;
        CBitmap picture;
        CString tip;
        CRect rect;
    };

    std::vector<Button> GetButtons() const; // from the right
    CRect GetCaptionRect() const;
    void PlaceContent();
    void DrawSign(CDC& dc, const Button& button) const;
    void SetHot(int command);
    void Press(CommandId command);
    void ShowMenu(CPoint onScreen);
    void TakeKeyboard();
    void SetPinned(bool isPinned);

    CXTPDockingPaneManager* manager_ = nullptr;
    WndPtr<CWnd> content_;
    unsigned options_ = 0;
    State state_ = State::Docked;
    State stateBeforeClosing_ = State::Docked;
    bool isPinned_ = true;
    DockSide side_ = DockSide::Left;
    CSize size_;
    CSize least_{40, 40};
    CSize most_{32000, 32000};
    CRect floatRect_;
    std::vector<CXTPDockingPane*> tabs_; // all that share its place now
    std::vector<Button> ownButtons_;
    int hot_ = 0;
    int pressed_ = 0;
    CPoint grabbed_;
};

// An unseen child of the host, which holds the mouse while a pane is dragged. It owns the panes.
class CXTPDockingPaneManager : public CWnd
{
public:
    CXTPDockingPaneManager();
    ~CXTPDockingPaneManager() override;

    bool InstallDockingPanes(CWnd& host);
    // Beside another pane, or else at the host's edge, outside of those that are there.
    CXTPDockingPane& CreatePane(int id, CSize size, DockSide side, CXTPDockingPane* neighbour = nullptr);
    CXTPDockingPane* FindPane(int id) const;

    // A pane keeps its place in the layout while it floats, hides or is closed.
    void DockPane(CXTPDockingPane& pane, DockSide side, CXTPDockingPane* neighbour = nullptr);
    void DockPaneAtClient(CXTPDockingPane& pane, DockSide side); // inside of those that are there
    void AttachPane(CXTPDockingPane& pane, CXTPDockingPane& to); // as a tab
    void FloatPane(CXTPDockingPane& pane, const CRect& onScreen);
    void HidePane(CXTPDockingPane& pane);
    void ClosePane(CXTPDockingPane& pane);
    void ShowPane(CXTPDockingPane& pane); // as it was before it was closed; brings its tab or its hidden self out
    void SetPaneSize(CXTPDockingPane& pane, CSize size);
    void HideClient(bool hide); // the panes take all the room

    CRect RecalcLayout(const CRect& area); // answers with what is left
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    virtual std::unique_ptr<CXTPDockingPane> CreatePaneObject(int id);
    // Where the user may drag it: to an edge of the host, to one of another pane, or (without a side) among its tabs.
    virtual bool CanDock(const CXTPDockingPane&, std::optional<DockSide>, const CXTPDockingPane* /*neighbour*/) const
    {
        return true;
    }

    void OnDestroy() override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnCancelMode() override {} // the window that a dragged pane gets ends no drag
    void OnCaptureLost() override;

private:
    friend class CXTPDockingPane;
    using State = CXTPDockingPane::State;
    struct Node;
    class Splitter;
    class HiddenStrip;
    class FloatingWnd;
    class Preview;
    struct Target {
        std::optional<DockSide> side;
        CXTPDockingPane* neighbour = nullptr;
        CRect rect; // in the host
    };

    void Insert(std::unique_ptr<Node>& beside, CXTPDockingPane& pane, DockSide side);
    void Extract(CXTPDockingPane& pane);
    std::unique_ptr<Node>& FindPlace(const CXTPDockingPane* pane); // null: the client's
    void SetState(CXTPDockingPane& pane, State state);
    void BeginFloating(CXTPDockingPane& pane);
    void EndFloating(CXTPDockingPane& pane);
    void Relayout();
    void Place(Node& node, const CRect& rect);
    void PlaceTabs(Node& node, const CRect& rect);
    CRect PlaceStrips(CRect area);
    void Reveal(CXTPDockingPane& pane);
    void Slide(CXTPDockingPane* pane); // out of its strip; null: back
    void WatchSlid();

    // By the user.
    bool Change(CXTPDockingPane& pane, State state);
    bool Tell(CXTPDockingPane& pane, PaneAction action); // true: refused
    CRect GetFirstFloatingRect(const CXTPDockingPane& pane) const;
    CSize GetFirstFloatingSize(const CXTPDockingPane& pane) const;
    void BeginDrag(CXTPDockingPane& pane, CPoint onScreen);
    std::optional<Target> FindTarget(CPoint onScreen) const;

    // DockingKeys.cpp
    std::vector<CXTPDockingPaneManager*> GetManagersOfHost() const;
    bool EnterNextPane(bool backwards); // false: none is open
    bool LeavePanes();                  // true: to where his keys had come from
    void MoveToEdge(CXTPDockingPane& pane, DockSide side);
    void Grow(CXTPDockingPane& pane, int by);

    std::vector<std::unique_ptr<CXTPDockingPane>> panes_;
    std::unique_ptr<Node> root_;
    std::array<std::unique_ptr<HiddenStrip>, 4> strips_;
    std::unique_ptr<Preview> preview_;
    CRect area_;   // within the strips
    CRect client_; // what the panes leave of it
    bool hidesClient_ = false;
    bool isPlacing_ = false; // a pane that gets its content meanwhile may ask for a layout
    CXTPDockingPane* slid_ = nullptr;
    CXTPDockingPane* dragged_ = nullptr;
    WndPtr<CWnd> cameFrom_; // where the keyboard was before it went into the panes
    CFrameDrag drag_;
    CTimer slidWatch_{this, &CXTPDockingPaneManager::WatchSlid};
};
