// Tabs above views, in the windows of trading. A view may be attached later than its tab is made; the parent hears
// TCN_SELCHANGE when the user chooses another.
#pragma once

#include "panes/PaneTabCtrl.h"
#include "ui/Lists.h"

inline constexpr Message<void(int from, int to)> TCN_TABMOVED{static_cast<unsigned>(-560)}; // by the user

class CRarEvarEva : public CWnd
{
public:
    CRarEvarEva();
    ~CRarEvarEva() override;

    bool Create(CWnd& parent, int id, const CRect& rect = {});
    void AllowReorder(bool allow) { reorders_ = allow; }
    void SetHeaderMargin(int left); // room before the tabs, for a button of a derived class

    // A view stays its owner's; this only moves, shows and hides it.
    int InsertView(int index, const CString& caption, CWnd* view = nullptr, std::int64_t data = 0); // -1: at the end
    void SetView(int tab, CWnd* view);
    void DeleteItem(int tab);
    void MoveItem(int from, int to);

    int GetItemCount() const { return strip_.GetTabCount(); }
    CWnd* GetView(int tab) const { return tab >= 0 && tab < GetItemCount() ? views_[tab].get() : nullptr; }
    std::int64_t GetItemData(int tab) const { return strip_.GetTabData(tab); }
    CString GetItemCaption(int tab) const { return strip_.GetTabText(tab); }
    void SetItemCaption(int tab, const CString& caption) { strip_.SetTabText(tab, caption); }
    int GetCurSel() const { return strip_.GetCurSel(); }
    void SetCurSel(int tab); // nobody is told
    CRect GetHeaderRect() const;
    CPaneTabCtrl& GetStrip() { return strip_; }

    bool PreTranslateMessage(const Msg& msg) override; // Control with Tab goes round

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { ShowView(); }

private:
    void OnChosen(int tab);
    void ShowView();

    CPaneTabCtrl strip_;
    std::vector<WndPtr<CWnd>> views_;
    int margin_ = 0;
    bool reorders_ = false;
    int dragged_ = -1;
};
