// What all panes about a whole market share. They follow it only while somebody can see them, and read its data anew
// whenever they are shown again.
#pragma once

#include "RvProxy/Notify.h"
#include "core/Color.h"
#include "draw/Fonts.h"
#include "panes/PaneWnd.h"

class COverviewPaneWnd : public CPaneWnd
{
public:
    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void OnFontChanged() override;
    void ApplyModeSetting(const CModeData& changed) override;

    const CModeFontSet& GetFonts() const { return fonts_; }
    const CFontRef& GetFontRef(FontKind kind, int steps = 0) const { return fonts_.GetFont(kind, steps); }
    // Of a text about this symbol: another one while the customer has no right to its data.
    COLORREF GetRightsColor(const CString& symbol) const;

protected:
    explicit COverviewPaneWnd(MenuId menu);

    // With the settings as they are now; what is at hand already shows at once.
    virtual void Subscribe() = 0;
    virtual void Unsubscribe() = 0;
    virtual void OnNews(const RvNotify& notify) = 0;       // while it is subscribed
    virtual bool* GetShowTitle() const { return nullptr; } // of a pane with a title of its own
    virtual void Layout() { Invalidate(); }                // title, fonts or size are others now
    virtual void CompleteMenu(CMenu&) {}

    bool IsFollowing() const { return isFollowing_; }
    void Resubscribe();
    void InvalidateOrDefer(const CRect& rect);
    void InvalidateOrDefer() { InvalidateOrDefer(GetClientRect()); }

    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnContextMenu(CPoint onScreen) override;

private:
    void TakeFonts();
    void FollowVisibility();
    int OnRvDataNotify(const RvNotify& notify);
    void OnColorsChanged();
    void ToggleTitle();

    const MenuId menu_;
    CModeFontSet fonts_;
    bool isCovered_ = false;
    bool isFollowing_ = false;
};
