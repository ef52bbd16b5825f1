/*
 * Hosts pane frames side by side and writes down as text what they hand to the page. Links and the
 * two symbol messages go into one list in the order of arrival, so a test can compare whole
 * sequences. Nothing is passed on to other places.
 */
#include "testing/TestPage.h"

#include "kySymbol/ListID.h"

#include <stdexcept>

CTestPage::CTestPage(CSize size)
{
    On(WM_SETSYMBOL, &CTestPage::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &CTestPage::OnSetSymbolList);
    // AddPlace puts its panes on the current page, so one must exist from the start.
    model_->pages.emplace_back();
    Create({.rect = {0, 0, size.cx, size.cy}, .style = WS_POPUP | WS_VISIBLE});
    SetForegroundWindow();
}

// The window goes down here, while the model and the other members still exist.
CTestPage::~CTestPage() { DestroyWindow(); }

CPaneFrame& CTestPage::AddPlace(Owned<CPaneDescriptor> tab)
{
    CPaneFrame::Tabs tabs;
    tabs.push_back(std::move(tab));
    return AddPlace(std::move(tabs));
}

CPaneFrame& CTestPage::AddPlace(CPaneFrame::Tabs tabs)
{
    PagePane& place = *model_->GetCurrentPage()->panes.emplace_back();
    place.tabs = std::move(tabs);
    auto made = std::make_unique<CPaneFrame>();
    if (!made->Create(*this, place)) throw std::runtime_error("the place could not be made");
    CPaneFrame& frame = GiveToWindow(std::move(made));
    frames_.push_back(&frame);
    // The frame gets its size and, if it is the first, becomes active before its pane starts.
    OnSize(GetClientRect().Size());
    if (!active_) ActivatePaneFrameOf(frame);
    frame.OnInitialUpdate();
    return frame;
}

void CTestPage::OnSize(CSize size)
{
    const int count = static_cast<int>(frames_.size());
    // Each edge is computed from the full width, so that rounding leaves no gap: three frames in
    // 800 have edges at 0, 266, 533 and 800.
    for (int index = 0; index < count; ++index)
        frames_[index]->MoveWindow({size.cx * index / count, 0, size.cx * (index + 1) / count, size.cy});
}

bool CTestPage::ActivatePaneFrameOf(CPaneFrame& frame)
{
    // Both the former and the new frame are drawn again, since each changes its state.
    if (active_) active_->Invalidate();
    active_ = &frame;
    frame.Invalidate();
    frame.SetFocus();
    return true;
}

std::vector<CCmdTarget*> CTestPage::GetSubTargets()
{
    if (active_) return {active_.get()};
    return {};
}

void CTestPage::LinkSymbol(CPaneWnd&, const SymbolLink& link)
{
    // An alias has precedence over the symbol in the record.
    told_.push_back((link.opens ? "open " : "link ") + (link.alias.empty() ? link.symbol : link.alias));
}

void CTestPage::LinkSymbolList(CPaneWnd&, const CListID& list) { told_.push_back("link list " + list.ToString()); }

bool CTestPage::OnSetSymbol(const CString& symbol)
{
    told_.push_back("symbol " + symbol);
    return true;
}

bool CTestPage::OnSetSymbolList(const CListID& list)
{
    told_.push_back("list " + list.ToString());
    return true;
}
