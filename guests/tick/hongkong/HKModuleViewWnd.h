// "module://16?00005.HK|list": the page of a Hong Kong stock under its name and two strips of indices. It fills a
// workspace or, as a view among others, the pane of a symbol (TickHKWnd.h).
#pragma once

#include "pages/ChildViewWnd.h"
#include "panes/ToolCommands.h"
#include "tick/hongkong/HKPageWnd.h"
#include "tick/hongkong/TickIndexWnd.h"

class CHKModuleViewWnd : public CChildViewWnd
{
public:
    CHKModuleViewWnd();
    ~CHKModuleViewWnd() override;

    CHKPageWnd& GetPage() { return page_; }
    std::array<CTickIndexWnd*, 2> GetStrips() { return {&markets_, &industries_}; }
    bool SetSymbol(const CString& symbol); // "symbol|list"; without a list the former one stays
    void ApplyFonts();                     // of the page, which may have taken others
    void OnPageChanged();                  // the page shows another symbol, or has its data only now
    bool IsHosted() const { return GetDocument() == nullptr; }

    void InitialUpdate() override;
    void OnShowStateChanged(bool shown) override;
    CPaneWnd* GetActivePaneWnd() const override { return &page_; }
    CString GetViewState() const override;
    CString GetSymbolText() const override { return page_.GetSymbolId(); }
    CString GetSymbolListText() const override;
    bool CanAcceptSymbol(const CString&) const override { return true; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override { return {&tools_}; }
    bool OnFunctionKey(const Key& key) override;
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override { page_.SetFocus(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override { SetHovered(GetSymbolRect().Contains(at)); }
    void OnMouseLeave() override { SetHovered(false); }
    void OnLButtonDown(Keys, CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    class CTools : public CToolCommands
    {
    public:
        explicit CTools(CHKModuleViewWnd& view) : view_(view) {}

    protected:
        CPaneWnd* GetToolPane() const override { return &view_.page_; }

    private:
        CHKModuleViewWnd& view_;
    };

    void OnColorsChanged() { Invalidate(); }
    void Layout();
    CRect GetBandRect() const;
    CRect GetSymbolRect() const;
    CString GetName() const;
    void SetHovered(bool hovered);
    void StepFont(int steps);

    mutable CHKPageWnd page_;
    CTickStockIndexWnd markets_;
    CTickIndustryWnd industries_;
    CTools tools_{*this};
    bool isHovered_ = false;
};
