// The strip of tabs: in a row along the top of a place, in a column along the side of a page set. It shows as many
// tabs as fit around the current one, and a button whose menu lists all of them. What a tab stands for is the
// business of its owner, the parent window.
#pragma once

#include "ui/Font.h"
#include "ui/Menu.h"
#include "ui/OnlyChooses.h"
#include "ui/Wnd.h"

class CColorSet;

// What the owner adds to the menu of the tabs. How its commands look is asked of the owner, and he gets them.
struct TabMenu {
    CMenu commands;
    bool mayChooseTab = true;
};

// To the owner. The customer chose this tab, which is the strip's current one by now.
inline constexpr Message<void(int index)> WM_PANETABSELECTED{0x65C}; // in a row
inline constexpr Message<void(int index)> WM_PAGETABSELECTED{0x65D}; // in a column
inline constexpr Message<void(TabMenu& menu)> WM_TABMENUOPENING{0x660};

class CPageTabBar : public CWnd, public IOnlyChooses
{
public:
    enum class Orientation { Horizontal, Vertical };
    enum class Notify { No, Yes };

    explicit CPageTabBar(Orientation orientation);
    ~CPageTabBar() override;

    void SetTabs(const std::vector<CString>& labels);
    CString GetTabText(int index) const;
    int GetTabCount() const { return static_cast<int>(tabs_.size()); }

    bool SelectTab(int index, Notify notify = Notify::No); // false: there is no such tab
    int GetCurSel() const { return current_; }             // -1 without tabs

    // Only the current tab shows this part of its label.
    void SetCommonPrefix(const CString& prefix);
    void SetTabFont(const CFont& font);
    void SetColors(const CColorSet& colors);

    CString GetShownText(int index) const;
    CRect GetTabRect(int index) const; // where its label stands; empty while it is scrolled away
    enum class Button { Menu, Previous, Next };
    CRect GetButtonRect(Button button) const; // the arrows are empty while all tabs fit

    CommandFace GetCommandFace(CommandId id) override;

protected:
    void OnSize(CSize) override { RecalcLayout(); }
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override;
    void OnLButtonDown(Keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    // Lengths run along the strip.
    struct Tab {
        CString label;
        int wanted = 0; // by its label
        int start = 0;
        int length = 0; // 0: not shown
    };
    struct Skin;

    bool IsTab(int index) const { return index >= 0 && index < GetTabCount(); }
    const Skin& GetSkin() const;
    int GetLength() const;
    int GetThickness() const;
    CRect GetSpan(int start, int length) const;

    void RecalcLayout();
    int Measure(const CString& label) const;
    void ScrollToCurrent(int room);
    void ShareRoom(int room);

    void DrawTabs(CDC& dc) const;
    void DrawLabel(CDC& dc, int index) const;

    int HitTest(CPoint at) const;
    void ShowMenu();

    const Orientation orientation_;
    std::vector<Tab> tabs_;
    int current_ = -1;
    int firstVisible_ = 0;
    bool hasArrows_ = false;
    bool mayChooseTab_ = true;
    CString prefix_;

    CFont font_;
    int scheme_ = 0;
    COLORREF ground_;
    COLORREF currentText_;
    COLORREF otherText_;
};
