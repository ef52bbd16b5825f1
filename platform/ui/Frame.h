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
    virtual bool MayStandAt(Side) const { return false; } // when the user drags it

    Side GetSide() const { return side_; }
    bool IsShown() const { return isShown_; }
    bool IsHorizontal() const { return side_ != Side::Left && side_ != Side::Right; }
    CFrameWnd* GetFrame() const { return frame_; } // null when another window holds the bar

    // Gets the commands and notices of what stands on the bar, unless the bar handles them: what it was given, else its
    // frame or its parent.
    CWnd* GetOwner() const;
    void SetOwner(CWnd& owner) { owner_ = &owner; }

    // F10, or a letter with Alt, typed anywhere in the frame. True: it opened a menu of this bar.
    virtual bool OnMenuKey(const Key&) { return false; }

protected:
    bool WindowProc(const Msg& msg) override;
    void OnCommand(CommandId id) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    friend class CFrameWnd;
    WndPtr<CWnd> owner_;
    CFrameWnd* frame_ = nullptr;
    Side side_ = Side::Top;
    bool isShown_ = true;
};

inline constexpr int kStatusBarId = 59393;

class CFrameWnd : public CWnd
{
public:
    // The frame that a window stands in or belongs to; the window itself if it is one. Null when there is none.
    static CFrameWnd* Of(CWnd& window);

    // Bars take their room in the order in which they were added. The frame's object does not own them.
    void AddBar(CControlBar& bar, CControlBar::Side side);
    void ShowControlBar(CControlBar& bar, bool show);
    void DockBar(CControlBar& bar, CControlBar::Side side); // inside of the bars that are there
    void FloatBar(CControlBar& bar, CPoint onScreen);
    // The user drags it: among the other bars it stands at their edge, elsewhere it floats with its corner there.
    void DragBar(CControlBar& bar, CPoint mouseOnScreen, CPoint corner);
    const std::vector<CControlBar*>& GetBars() const { return bars_; }

    // Where the bars are and which ones are shown, by their ids, as a text to be stored.
    CString GetBarState() const;
    void SetBarState(std::string_view state);

    void RecalcLayout();
    CRect GetMiddle() const { return middle_; }
    // While it lives, bars may come, go and move without the middle being laid out each time.
    class LayoutPause
    {
    public:
        explicit LayoutPause(CFrameWnd& frame) : frame_(frame) { ++frame_.layoutPauses_; }
        ~LayoutPause();
        LayoutPause(const LayoutPause&) = delete;
        LayoutPause& operator=(const LayoutPause&) = delete;

    private:
        CFrameWnd& frame_;
    };

    void LoadAccelerators(AcceleratorsId id);
    CString GetKeyText(CommandId command) const; // "Ctrl+S", or nothing

    // In the status bar; an empty text when there is nothing to explain.
    void SetMessageText(const CString& text);
    void ExplainCommand(CommandId id) { SetMessageText(id.value ? GetMessageString(id) : CString()); }

protected:
    virtual CString GetMessageString(CommandId id) const;
    // The middle has another size or place.
    virtual void OnLayout(const CRect& middle) = 0;
    void OnSize(CSize) override { RecalcLayout(); }
    void OnDestroy() override;
    bool PreTranslateMessage(const Msg& msg) override;

private:
    class FloatingFrame;
    void PlaceRow(std::vector<CControlBar*>& row, CControlBar::Side side);
    std::optional<CControlBar::Side> FindEdge(CPoint onScreen) const;

    std::vector<CControlBar*> bars_;
    CRect middle_;
    int layoutPauses_ = 0;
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
    // Asks each document once, before the frame closes. False: the user wants to keep one open.
    bool SaveAllModified();

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnLayout(const CRect& middle) override;
    void OnSetFocus() override; // the keyboard belongs to the view in front

private:
    friend class CMDIChildWnd;
    void Remove(CMDIChildWnd& child);

    std::vector<CMDIChildWnd*> children_;
    CMDIChildWnd* active_ = nullptr;
};
