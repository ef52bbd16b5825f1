// Bars of commands: tool bars, and the menu bar as one of them. A button shows its command as the window that gets it
// tells, brought up to date whenever the program is at rest.
//
//     standard_.Create(*this, 6993, text::StandardBar);
//     standard_.LoadToolBar(toolbar::Standard);
//     AddBar(standard_, CControlBar::Side::Top);
//
// A control or any other window stands on a bar once it was made as its child: Add({.window = &symbols_}).
#pragma once

#include "ui/ClickAside.h"
#include "ui/Controls.h"
#include "ui/Frame.h"
#include "ui/Menu.h"

#include <span>

class CToolBar;

// To a bar's owner, from a button or a control of a bar, by its id. True: handled, so that no command follows.
inline constexpr Message<bool()> NC_EXECUTE{100};

CString GetCommandName(CommandId command); // short, as a button shows it

struct BarItem {
    enum class Kind { Button, Popup, Split }; // a split button is a command with a menu beside it
    enum class Show { Automatic, Caption, Picture, Both };

    CommandId command{0}; // without one and without a menu it is a line between groups
    Kind kind = Kind::Button;
    Show show = Show::Automatic; // a picture alone, if there is one and the bar shows no texts
    CString caption;             // none: the command's short name
    CBitmap picture;             // none: the command's own
    CMenu menu;                  // the owner may change it each time it opens: WM_INITCOMMANDSPOPUP
    CWnd* window = nullptr;      // stands here, as large as it was made, with the caption beside it
    bool isHidden = false;
    bool isAtEnd = false;          // at the far end of the bar
    bool isOnlyHorizontal = false; // gone while the bar stands upright, as windows always are
};

class CToolBar : public CControlBar
{
public:
    enum class Texts { None, Beside, Below };

    CToolBar();
    ~CToolBar() override;

    bool Create(CWnd& parent, int id, const CString& title = {});

    bool LoadToolBar(ToolBarId id);
    void SetButtons(std::span<const int> commands); // 0 is a line between groups
    void Add(BarItem item);
    void Remove(CommandId command);
    void RemoveAll(); // ends the windows that stand here
    // To read and to change, and Refresh shows what was changed. Null when the bar has no such command or control.
    BarItem* Find(CommandId command);
    void Refresh();
    CRect GetItemRect(CommandId command) const; // empty while it is not shown

    void SetTexts(Texts texts);
    // Where the user may drag it; anywhere at first. Without a place it has no grip.
    void EnableDocking(std::vector<Side> sides);

    CSize CalcFixedLayout(bool horizontal) const override;
    bool SharesRow() const override { return true; }
    bool MayStandAt(Side side) const override { return std::ranges::find(sides_, side) != sides_.end(); }
    bool OnMenuKey(const Key& key) override;

protected:
    // Before a button is made for a command out of a list or the resources: it may become another one. True: no button,
    // because what belongs there was added.
    virtual bool OnCreateControl(BarItem&) { return false; }
    // What a button's menu holds now. Asked before the owner is: WM_INITCOMMANDSPOPUP.
    virtual CMenu OnOpenMenu(const BarItem& item) const { return item.menu; }
    // Whenever the program is at rest.
    virtual void UpdateCommands();

    void OnShowWindow(bool show) override;
    void OnSize(CSize) override { PlaceItems(); }
    void OnDestroy() override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override { SetHot(nullptr); }
    void OnLButtonDown(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint at) override;
    // A dragged bar may bring up a window of its own, which ends no drag.
    void OnCancelMode() override
    {
        if (!grabbed_) CControlBar::OnCancelMode();
    }
    void OnCaptureLost() override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    friend class CMenuBar;
    struct Placed; // an item where it stands and as its command is now
    using Place = std::shared_ptr<Placed>;

    bool UpdateFace(Placed& item);
    void Execute(const Placed& item);
    void OpenMenu(Place item);
    CMenu GetMenu(const Placed& item) const;
    void SetHot(Place item);
    Place FindPlace(CommandId command) const;
    Place FindAt(CPoint at) const;
    bool CanOpen(const Placed& item) const;
    Place FindNextMenu(const Place& from, int step) const;

    bool IsGone(const Placed& item, bool horizontal) const;
    CSize Measure(const Placed& item, bool horizontal) const;
    bool HasArrow(const Placed& item) const;
    int GetGripLength() const;
    void PlaceItems();
    void Draw(CDC& dc, const Placed& item) const;
    void DrawContent(CDC& dc, const Placed& item, CRect rect) const;

    std::vector<Place> items_;
    Place rest_; // opens what the bar has no room for
    Place hot_;
    Place pressed_;
    Place open_;
    std::vector<Side> sides_{Side::Top, Side::Bottom, Side::Left, Side::Right, Side::Floating};
    std::optional<CPoint> grabbed_; // where the mouse holds the bar
    Texts texts_ = Texts::None;
    bool isMenuBar_ = false;
};

// Its pop-ups open by F10 and by Alt with their letter.
class CMenuBar : public CToolBar, public ILeavesKeyboard
{
public:
    CMenuBar();
    bool LeavesKeyboard(const CWnd&) const override { return true; }
    void SetMenu(const CMenu& menu);
    bool SharesRow() const override { return false; }
};

// A box on a bar. Enter executes it and so does a choice from its list; Escape puts the text back that it had and
// leaves it. Its owner hears NC_EXECUTE.
class CRowLimitComboBox : public CComboBox
{
public:
    bool PreTranslateMessage(const Msg& msg) override; // before the frame takes its keys

protected:
    void OnSetFocus() override;
    void OnSelEndOk() override;

private:
    void Execute();

    CString saved_;
};
