/*
 * Shows the first pane of a system page, with its tabs, as a child window and passes symbols
 * around among them. ShowPlace loads the model and then builds a frame on a pane inside it, so the
 * model has to outlive the frame's window; Restore keeps to that order. Changes are only flagged
 * by SetPageModified, and Save writes them when the window is hidden, destroyed or asked by
 * WM_STOREMEANWHILE. isSpreading_ marks a round of a symbol through the tabs, so that an echo from
 * one of them does not start another.
 */
#include "trade/mini/MiniPage.h"

#include "RvProxy/Reload.h"
#include "frame/GuestMessages.h"
#include "kyRcFile/RcFile.h"
#include "pages/PageFiles.h"
#include "panes/PaneClass.h"
#include "panes/PaneMessages.h"
#include "panes/SymbolCause.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "ui/CommandBars.h"
#include "ui/Input.h"
#include "ui/MessageBox.h"

namespace
{
// Pane 0 is the one that counts here. A missing model or page gives null, so callers need to test
// the result only.
PagePane* FindPlace(const PageModel* model)
{
    const PageData* const page = model ? model->GetCurrentPage() : nullptr;
    return page ? page->GetPane(0) : nullptr;
}

// Most kinds of panes need a main window, so a copy that has got others loses them.
std::unique_ptr<PageModel> LoadPage(const CString& name)
{
    std::unique_ptr<PageModel> page = LoadSystemPage(name);
    CString bytes;
    const auto shipped = kyRcLoadShippedFile(name, bytes) ? ReadPages(bytes, PagePlace::Package) : nullptr;
    PagePane* const known = FindPlace(page.get());
    const PagePane* const original = FindPlace(shipped.get());
    // With one of the two missing there is nothing to merge: the page goes back as it was loaded,
    // perhaps null, which ShowPlace turns into a failure.
    if (!known || !original) return page;
    // The shipped pane decides number and order of the tabs. Shipped A, B, C and loaded C, X, A
    // give A, B, C: A and C with their loaded settings, B as shipped, X dropped.
    PagePane place = *original;
    for (int index = 0; index < std::ssize(place.tabs); ++index) {
        Owned<CPaneDescriptor>& tab = place.tabs[index];
        const auto isThis = [&tab](const Owned<CPaneDescriptor>& other) {
            return other->mode == tab->mode && other->paneName == tab->paneName;
        };
        const auto found = std::ranges::find_if(known->tabs, isThis);
        if (found == known->tabs.end()) continue;
        // The index is the one in the shipped order: in the example an active C moves from 0 to 2.
        // If the active tab was X, the shipped choice stays.
        if (found->get() == known->GetActiveTab()) place.active = index;
        tab = *found;
    }
    *known = std::move(place);
    return page;
}
} // namespace

CMiniPage::CMiniPage(CString systemPage, CString quoteClass)
    : name_(std::move(systemPage)), quoteClass_(std::move(quoteClass))
{
    On(WM_PANECLASS, &CMiniPage::GetPaneClass);
    On(WM_SETSYMBOL, &CMiniPage::OnSetSymbol);
    On(WM_STOREMEANWHILE, &CMiniPage::StoreMeanwhile);
    On(cmd::ResetSystemPages, &CMiniPage::Restore);
}

// Destroyed here, while the model and the overrides of this class still exist: OnDestroy needs
// both to save.
CMiniPage::~CMiniPage() { DestroyWindow(); }

bool CMiniPage::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CMiniPage::OnCreate() { return ShowPlace(); }

bool CMiniPage::ShowPlace()
{
    model_ = LoadPage(name_);
    PagePane* const place = FindPlace(model_.get());
    if (!place) return false;
    place_ = std::make_unique<CPaneFrame>();
    return place_->Create(*this, *place);
}

void CMiniPage::OnDestroy()
{
    Save();
    if (place_) place_->SuspendAll();
}

// As it was shipped, but for the symbol.
void CMiniPage::Restore()
{
    // The message box lets other messages run, so the window may be gone when it returns; self is
    // tested before a member is touched.
    const WndPtr<CMiniPage> self(this);
    const CString title = GetCommandName(cmd::RestorePage);
    const unsigned buttons = MB_YESNO | MB_DEFBUTTON2 | MB_ICONEXCLAMATION;
    if (ShowMessage(this, text::ConfirmRestorePage, title, buttons) != DialogResult::Yes || !self) return;
    const CPaneWnd* const pane = place_->GetCurrentPaneWnd();
    // Taken as a copy, since the pane goes with the frame below.
    const CString symbol = pane ? pane->GetSymbolId() : CString();
    kyRcDoResetSysFileByName(name_);
    // Otherwise a later Save could write the old settings over the page just reset.
    isModified_ = false;
    place_->SuspendAll();
    place_->DestroyWindow();
    if (!ShowPlace()) return;
    // The new frame has no size yet. OnSize gives it one and starts the panes, and only then do
    // they get the symbol.
    OnSize(GetClientRect().Size());
    ShowSymbol(symbol);
}

void CMiniPage::Save()
{
    // The flag is cleared as it is read, so a second call writes nothing until there is another
    // change.
    if (model_ && std::exchange(isModified_, false)) SaveSystemPageCopy(name_, *model_);
}

// A pane begins when it has its size.
void CMiniPage::OnSize(CSize size)
{
    if (!place_) return;
    place_->MoveWindow({0, 0, size.cx, size.cy});
    // This comes with each size that is not empty, not just the first.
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
    // A copy, as the reference may belong to a pane whose symbol changes during the round.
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
    place_->SendSymbolToModes(symbol, &sender);
    isSpreading_ = false;
    // After the round, so the tab that comes to the front has already been sent the symbol.
    if (link.opens) place_->SwitchToIndex(0);
    SendMessage(GetParent()->GetSafeHwnd(), WM_SETSYMBOL(symbol));
}

// A list that he sees for the first time begins with a symbol of its own, which is not his choice.
void CMiniPage::PublishSymbol(CPaneWnd& sender, const CString& symbol)
{
    if (CSymbolChange::GetCause() != SymbolCause::Automatic) LinkSymbol(sender, {.symbol = symbol});
}

bool ReloadByKey(const CWnd& window, const Msg& msg)
{
    constexpr int kF5 = VK_F1 + 4;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<0>(*pressed).code != kF5) return false;
    SendMessageToDescendants(window.GetSafeHwnd(), WM_RELOAD());
    RvReloadQuotes();
    return true;
}
