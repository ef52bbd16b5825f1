// A workspace that shows one symbol's view and nothing of a page around it.
#pragma once

#include "pages/ChildViewWnd.h"
#include "panes/ToolCommands.h"
#include "tick/pane/SingleViewPaneWnd.h"

inline constexpr Message<void()> MPN_FONTCHANGED{1}; // to the window around the pane

// The customer steps its font as in any pane.
class CModulePaneWnd : public CSingleViewPaneWnd
{
public:
    CModulePaneWnd();

    bool Create(CWnd& parent, int id);
    void OnFontChanged() override;
    bool IsActivePane() const override;

private:
    void SetFontSize(int size);
};

class CPaneModuleWnd : public CChildViewWnd
{
public:
    void InitialUpdate() override;
    void OnShowStateChanged(bool shown) override { GetPane().Activate(shown); }
    CPaneWnd* GetActivePaneWnd() const override { return &GetPane(); }

protected:
    explicit CPaneModuleWnd(int paneId);

    virtual CModulePaneWnd& GetPane() const = 0;
    virtual void Layout() { GetPane().MoveWindow(GetClientRect()); }
    virtual void OnFontChanged() { Layout(); }
    CString GetLinkSymbol() const; // empty: the link names none

    std::vector<CCmdTarget*> GetSubTargets() override { return {&tools_, &GetPane()}; }
    bool OnCreate() override { return GetPane().Create(*this, paneId_); }
    void OnSize(CSize) override { Layout(); }
    void OnSetFocus() override { GetPane().SetFocus(); }
    void OnEraseBkgnd(CDC&) override {}

private:
    class CTools : public CToolCommands
    {
    public:
        explicit CTools(const CPaneModuleWnd& page) : page_(page) {}

    protected:
        CPaneWnd* GetToolPane() const override { return &page_.GetPane(); }

    private:
        const CPaneModuleWnd& page_;
    };

    const int paneId_;
    CTools tools_{*this};
};
