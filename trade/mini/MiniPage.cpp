/*
 * Hosts the first pane of a saved system page as a child window and passes symbols between its
 * panes and the parent. OnCreate loads the page, OnSize starts the pane, and hiding or destroying
 * the window saves a changed page. isSpreading_ is shared by both ways a symbol enters, so that
 * panes answering one do not start another round.
 */
#include "trade/mini/MiniPage.h"

#include "pages/PageFiles.h"
#include "panes/PaneClass.h"
#include "panes/PaneMessages.h"

CMiniPage::CMiniPage(CString systemPage, CString quoteClass)
    : name_(std::move(systemPage)), quoteClass_(std::move(quoteClass))
{
    On(WM_PANECLASS, &CMiniPage::GetPaneClass);
    On(WM_SETSYMBOL, &CMiniPage::OnSetSymbol);
}

// The window goes while the members still exist, since OnDestroy uses the model and the pane
// frame.
CMiniPage::~CMiniPage() { DestroyWindow(); }

bool CMiniPage::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CMiniPage::OnCreate()
{
    model_ = LoadSystemPage(name_);
    PageData* const page = model_ ? model_->GetCurrentPage() : nullptr;
    if (!page || page->panes.empty()) return false;
    model_->system = false; // there is no page here to be restored
    place_ = std::make_unique<CPaneFrame>();
    return place_->Create(*this, *page->panes.front());
}

void CMiniPage::OnDestroy()
{
    Save();
    if (place_) place_->SuspendAll();
}

void CMiniPage::Save()
{
    // The exchange clears the mark, so hiding and then destroying the page writes it once.
    if (model_ && std::exchange(isModified_, false)) SaveSystemPageCopy(name_, *model_);
}

// A pane begins when it has its size.
void CMiniPage::OnSize(CSize size)
{
    if (!place_) return;
    place_->MoveWindow({0, 0, size.cx, size.cy});
    if (size.cx > 0 && size.cy > 0) place_->OnInitialUpdate();
}

void CMiniPage::OnSetFocus()
{
    if (place_) place_->SetFocus();
}

std::vector<CCmdTarget*> CMiniPage::GetSubTargets()
{
    if (place_) return {place_.get()};
    return {};
}

void CMiniPage::SetShown(bool shown)
{
    if (!shown) Save();
    CPaneWnd* const pane = place_ ? place_->GetCurrentPaneWnd() : nullptr;
    if (!pane) return;
    pane->OnViewShown(shown);
    if (pane->IsReady()) pane->OnViewShownReady(shown);
}

void CMiniPage::ShowSymbol(const CString& lent)
{
    // The copy keeps its value even if the string behind the reference changes while the panes
    // take the symbol.
    const CString symbol = lent;
    if (!place_ || symbol.empty() || isSpreading_) return;
    isSpreading_ = true;
    place_->SendSymbolToModes(symbol);
    isSpreading_ = false;
}

// He has entered it in one of the panes.
bool CMiniPage::OnSetSymbol(const CString& lent)
{
    const CString symbol = lent;
    ShowSymbol(symbol);
    return SendMessage(GetParent()->GetSafeHwnd(), WM_SETSYMBOL(symbol));
}

// The page of the symbol itself is the first tab.
void CMiniPage::LinkSymbol(CPaneWnd& sender, const SymbolLink& link)
{
    const CString symbol = link.symbol;
    if (isSpreading_ || symbol.empty()) return;
    isSpreading_ = true;
    // The sender is left out, as it has the symbol already. The flag falls before the parent is
    // told, so the parent may call ShowSymbol in return.
    place_->SendSymbolToModes(symbol, &sender);
    isSpreading_ = false;
    if (link.opens) place_->SwitchToIndex(0);
    SendMessage(GetParent()->GetSafeHwnd(), WM_SETSYMBOL(symbol));
}
