// Workspaces that show links: a group of the market ("module://4?1,G00020?11,5") or a module of the configuration
// ("module://5?1104,3"). What follows a ";" in the address goes to every link that is opened here.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "links/lists/LinkPanelWnd.h"
#include "pages/ChildViewWnd.h"

class RvNotify;

class CLinkPageWnd : public CChildViewWnd
{
public:
    ~CLinkPageWnd() override;

    void InitialUpdate() override;
    virtual CLinkPanelWnd& GetPanel() = 0;

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    CLinkPageWnd();

    virtual void Refresh() = 0; // shows what the address asks for, as it is now
    virtual void Open(const LinkItem& item) = 0;
    virtual void OnKysNews(const KYSNotify&) {}

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { GetPanel().MoveWindow(GetClientRect()); }
    void OnSetFocus() override { GetPanel().SetFocus(); }

    // The query of the address, and what followed the ";" with it.
    struct Address {
        CString query;
        CString suffix;
    };
    Address GetAddress() const;

private:
    void ApplyColors();
    int OnRvNotify(const RvNotify& notify);
};

// The sub-groups of a group. Choosing one opens the configured link of a type, which the address names.
class CLinkViewWnd : public CLinkPageWnd
{
public:
    CLinkPanelWnd& GetPanel() override { return panel_; }

protected:
    void Refresh() override;
    void Open(const LinkItem& item) override;

private:
    CLinkPanelWnd panel_;
    int groupType_ = 1;
    CString group_;
    int linkType_ = 0;
    CString suffix_;
};

// A module of the configuration, or a folder of favorites.
class CNavigationViewWnd : public CLinkPageWnd
{
public:
    CNavPanelWnd& GetPanel() override { return panel_; }

protected:
    void Refresh() override;
    void Open(const LinkItem& item) override;
    void OnKysNews(const KYSNotify& notify) override;

private:
    CNavPanelWnd panel_;
    CString suffix_;
};

// The same with its texts in the middle. Escape goes back to the workspace that he came from.
class CNavigationWnd : public CNavigationViewWnd
{
public:
    CNavigationWnd();

private:
    void StepBack();
    bool CanStepBack() const;
};
