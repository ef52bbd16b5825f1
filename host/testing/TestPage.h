// The least that places need around them: one page in a window of its own, with its places side by side. It passes
// nothing on, and remembers what they hand to it.
#pragma once

#include "model/Page.h"
#include "panes/PaneFrame.h"

class CTestPage : public CWnd, public IPaneHost
{
public:
    explicit CTestPage(CSize size = {800, 400});
    ~CTestPage() override;

    // The first one is the active one. Its current pane is started.
    CPaneFrame& AddPlace(CPaneFrame::Tabs tabs);
    CPaneFrame& AddPlace(Owned<CPaneDescriptor> tab);
    // Since the last question: "link 2330.TW", "open 2330.TW", "publish 2330.TW", "link list 1,A", and the messages
    // "symbol 2330.TW" and "list 1,A".
    std::vector<CString> TakeTold() { return std::exchange(told_, {}); }

    PageModel* GetPageModel() const override { return model_.get(); }
    void SetPageModified(PageChange what) override { change = std::max(change.value_or(what), what); }
    CPaneFrame* GetActivePaneFrame() const override { return active_.get(); }
    bool ActivatePaneFrameOf(CPaneFrame& frame) override;
    bool IsSplitterTracking() const override { return isTracking; }
    void LinkSymbol(CPaneWnd& sender, const SymbolLink& link) override;
    void PublishSymbol(CPaneWnd&, const CString& symbol) override { told_.push_back("publish " + symbol); }
    void LinkSymbolList(CPaneWnd& sender, const CListID& list) override;

    std::optional<PageChange> change;
    bool isTracking = false;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnSize(CSize size) override;

private:
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);

    const std::unique_ptr<PageModel> model_ = std::make_unique<PageModel>();
    std::vector<CPaneFrame*> frames_;
    WndPtr<CPaneFrame> active_;
    std::vector<CString> told_;
};
