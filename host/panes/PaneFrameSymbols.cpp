// How the tabs of one place follow each other's symbol and list. Whoever is told may change the place in turn, so the
// walks ask for each tab anew.
#include "panes/PaneFrame.h"

#include "kySymbol/ListID.h"
#include "model/Page.h"

namespace
{
void StoreSymbol(const CPaneWnd& pane, const CString& symbol)
{
    CModeData* const settings = pane.GetCurrentModeData();
    if (settings && !settings->IsSymbolLocked()) settings->SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
}

void GiveSymbol(const CPaneWnd& pane, const CString& symbol)
{
    if (pane.IsReady()) SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(symbol));
    else StoreSymbol(pane, symbol);
}
} // namespace

bool CPaneFrame::IsMultiSync() const { return place_->multiSync; }

void CPaneFrame::SyncModes(const CPaneDescriptor& source, int exceptIndex)
{
    CString symbol;
    const CModeData* const settings = source.GetCurrentModeData();
    if (settings && (settings->UsesSymbolList() || source.mode == pane::Option)) settings->GetSymbol(symbol);
    if (!symbol.empty()) {
        if (IsMultiSync()) place_->multiSyncSymbol = symbol;
        for (int index = 0; index < GetTabCount(); ++index) {
            if (index != exceptIndex) GiveSymbol(*panes_[index], symbol);
        }
    }
    RefreshTitles();
}

void CPaneFrame::SyncCurrentSymbol()
{
    if (const CPaneDescriptor* const tab = GetCurrentPaneDescriptor()) SyncModes(*tab, GetCurrentMode());
}

void CPaneFrame::SyncLists()
{
    const CPaneWnd* const source = GetCurrentPaneWnd();
    const CModeData* const settings = source ? source->GetCurrentModeData() : nullptr;
    if (!settings || !settings->GetListID()) return RefreshTitles();

    const CListID list = *settings->GetListID();
    CString symbol;
    settings->GetSymbol(symbol);
    for (int index = 0; index < GetTabCount(); ++index) {
        if (panes_[index] != source) panes_[index]->GiveList(list);
    }
    RefreshTitles();
    // With a list, a pane has gone to that list's first symbol.
    CWnd* const page = GetPageView();
    if (page && IsMultiSync() && !symbol.empty()) SendMessage(page->GetSafeHwnd(), WM_SETSYMBOL(symbol));
}

void CPaneFrame::SendSymbolToModes(const CString& symbol, const CPaneWnd* except, std::optional<int> syncID)
{
    for (int index = 0; index < GetTabCount(); ++index) {
        const CPaneWnd& pane = *panes_[index];
        if (&pane == except || (syncID && pane.GetPaneDescriptor()->syncID != *syncID)) continue;
        if (index != GetCurrentMode() && !IsMultiSync()) continue;
        if (IsMultiSync()) place_->multiSyncSymbol = symbol;
        GiveSymbol(pane, symbol);
    }
    RefreshTitles();
}
