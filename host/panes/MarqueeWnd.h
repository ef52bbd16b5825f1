// A ticker: a strip of items that moves from right to left. It asks for more when its end comes into sight, and passes
// again when there is none. It stands still under the mouse, and can be dragged. What the items are is a derived
// class's matter.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/PeriodicPostThread.h"
#include "ui/Wnd.h"

class CColorSet;

class CMarqueeData
{
public:
    static constexpr int kFast = 0, kMedium = 3, kSlow = 6;

    int SetSpeed(int index); // the one before; -1, and nothing changes, for one that does not exist
    int GetSpeed() const { return speed_; }
    int GetStep() const; // pixels in 20 ms

    int fontSize = 12; // larger letters move faster

private:
    int speed_ = kMedium;
};

// Its parts are numbered from 1, the main one, and lie relative to its origin. As it stands it is one text.
class CMarqueeItem
{
public:
    struct Fonts {
        const CFontRef& text;
        const CFontRef& digits;
    };

    explicit CMarqueeItem(CString text = {}) : text_(std::move(text)) {}
    virtual ~CMarqueeItem() = default;

    virtual void Measure(const Fonts& fonts);
    virtual void Draw(CDC& dc, const CColorSet& colors, CPoint origin, int hoverPart, const Fonts& fonts) const;
    virtual int HitTest(CPoint at) const { return rect_.Contains(at) ? 1 : 0; }
    virtual CRect GetPartRect(int part) const { return part == 1 ? rect_ : CRect{}; }
    virtual int GetContentWidth() const { return rect_.Width(); }
    virtual int GetSpacing() const { return 10; }
    virtual int GetWidth() const { return std::max(20, GetSpacing() + GetContentWidth()); } // up to the next one
    virtual CString OnNeedText(int /*part*/) const { return text_; }                        // its tip

protected:
    CString text_;
    CRect rect_;
};

class CMarqueeWnd : public CWnd
{
public:
    using Items = std::vector<std::shared_ptr<CMarqueeItem>>;
    enum class Mode { Stopped, AutoStart };

    CMarqueeWnd();
    ~CMarqueeWnd() override;

    bool Create(CWnd& parent, int id);
    void SetMode(Mode mode) { mode_ = mode; }
    Mode GetMode() const { return mode_; }
    void Pause(bool pause);
    bool SetHold(bool hold) { return std::exchange(isHeld_, hold); } // while a menu is open; answers with what it was
    void Reset();                                                    // empty; what comes next enters at the right
    void MeasureSegment();                                           // after the fonts or the items' texts have changed

    CMarqueeData settings;

    struct Hit {
        std::shared_ptr<CMarqueeItem> item;
        int part = 0;
        CRect rect; // of the part, where it is seen
    };
    Hit HitTest(CPoint at) const;
    const Items& GetItems() const { return items_; }
    int GetScrollOffset() const { return offset_; } // of the strip at the left edge; below 0 before it gets there
    int GetTotalWidth() const { return std::max(width_, 1); }
    int GetTopOffset() const;

    void Tick(); // one step

protected:
    virtual bool LoadInitialItems(Items& items); // false: it is asked again
    virtual void AppendItems(Items& items) = 0;
    virtual void TrimScrolledItems();
    virtual void Refresh();
    virtual const CFontRef& GetFontRef(FontKind kind) const = 0;
    virtual void DrawBackground(CDC& dc);
    // The parent's menu, unless overridden. The strip stands still meanwhile.
    virtual void OnItemContextMenu(const Hit&, CPoint onScreen) { CWnd::OnContextMenu(onScreen); }
    virtual void OnEmptyContextMenu(CPoint onScreen) { CWnd::OnContextMenu(onScreen); }
    virtual void OnItemClick(const Hit&) {} // pressed and released on one part

    void OnDestroy() override { ticks_.Stop(); }
    void OnSize(CSize size) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnLButtonDown(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint at) override;
    void OnRButtonDown(Keys, CPoint) override { ReleaseCapture(); }
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override { SetMouse({}); }
    void OnCaptureLost() override;
    void OnContextMenu(CPoint onScreen) override;
    bool OnSetCursor(CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    void OnPosted(PeriodicTick) { Tick(); }
    void Start();
    void MoveTo(int offset);
    void SetMouse(std::optional<CPoint> at);
    CMarqueeItem::Fonts GetFonts() const { return {GetFontRef(FontKind::Text), GetFontRef(FontKind::Digits)}; }

    Items items_;
    int width_ = 0;
    int clientWidth_ = 0;
    int offset_ = 0;
    Mode mode_ = Mode::Stopped;
    bool isStarted_ = false;
    bool isPaused_ = false;
    bool isHeld_ = false;
    std::optional<CPoint> mouse_;
    Hit hovered_;
    Hit pressed_;
    std::optional<int> draggedAt_;
    CPeriodicPostThread ticks_;
};
