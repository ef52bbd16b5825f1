// A place with tabs in a window that is no page: what a system page of the program describes. The tabs are always that
// page's; what the customer has set in them is kept as his copy of it. A symbol that he picks in one tab shows in all,
// and the parent is told by WM_SETSYMBOL.
#pragma once

#include "model/Page.h"
#include "panes/PaneFrame.h"

class CMiniPage : public CWnd, public IPaneHost
{
public:
    CMiniPage(CString systemPage, CString quoteClass); // the class of its pane for a single symbol
    ~CMiniPage() override;

    bool Create(CWnd& parent, int id);
    CPaneFrame* GetPlace() const { return place_.get(); }
    void ShowSymbol(const CString& symbol);
    void SetShown(bool shown); // nobody looks at a hidden one, so it does no work

    PageModel* GetPageModel() const override { return model_.get(); }
    void SetPageModified(PageChange) override { isModified_ = true; }
    CPaneFrame* GetActivePaneFrame() const override { return place_.get(); }
    bool ActivatePaneFrameOf(CPaneFrame&) override { return true; }
    bool IsSplitterTracking() const override { return false; }
    bool SharesLists() const override { return false; }
    void LinkSymbol(CPaneWnd& sender, const SymbolLink& link) override;
    void PublishSymbol(CPaneWnd& sender, const CString& symbol) override;
    void LinkSymbolList(CPaneWnd&, const CListID&) override {}

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnSetFocus() override;
    std::vector<CCmdTarget*> GetSubTargets() override;

private:
    CString GetPaneClass(int kind) { return kind == pane::Tick ? quoteClass_ : CString(); }
    bool OnSetSymbol(const CString& symbol);
    bool ShowPlace();
    void Restore();
    void Save();
    void StoreMeanwhile(bool& /*isStored*/) { Save(); }

    const CString name_;
    const CString quoteClass_;
    std::unique_ptr<PageModel> model_;
    std::unique_ptr<CPaneFrame> place_;
    bool isModified_ = false;
    bool isSpreading_ = false;
};

// F5 in a window that holds such a page: all that it shows is read anew. False: it was another message.
bool ReloadByKey(const CWnd& window, const Msg& msg);
