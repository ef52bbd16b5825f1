/*
 * Keeps two boxes, category and list, in step with the active pane. Follow compares the pane with
 * what followed_ remembers and touches the boxes only when that has changed; clearing followed_
 * therefore makes the next call select afresh.
 */
#include "bars/ListSelector.h"

#include "kyTrade/DealMgr.h"
#include "model/PaneDescriptor.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "ui/Font.h"

bool CListSelector::Create(CWnd& bar, int height)
{
    constexpr int kArrowAndEdges = 30;
    const CRect rect{0, 0, GetTextExtent(bar.GetFont(), CString(text::MyLists)).cx + kArrowAndEdges, height};
    const auto create = [&](CComboBox& box, CommandId id) {
        return box.Create(bar, {.kind = ControlKind::DropDownList, .id = id.value, .rect = rect});
    };
    if (!create(categories_, cmd::SymbolCategory) || !create(lists_, cmd::SymbolList)) return false;
    picker_.Attach(categories_, lists_);
    followed_ = {};
    return true;
}

void CListSelector::Follow(const CPaneDescriptor* tab)
{
    if (!Exists() || IsDropped()) return;
    if (isOutdated_) Reload();
    const CModeData* const settings = tab ? tab->GetCurrentModeData() : nullptr;
    const CListID* const list = settings ? settings->GetListID() : nullptr;
    const Followed now{.paneKind = tab ? tab->mode : pane::None, .list = list ? std::optional(*list) : std::nullopt};
    // The new state is remembered in the same step as it is compared.
    if (std::exchange(followed_, now) == now) return;
    picker_.SelectListID(now.paneKind, list);
    CString name;
    if (list && list->GetType() == kListUser && DealMgr() &&
        GetStockMgr()->GetSymbolListMgr()->GetKYSymbolListName(list->GetID(), name, kListUser))
        DealMgr()->SetWatchGroupName(name);
}

void CListSelector::SelectAs(const CListSelector& other)
{
    if (&other == this || !Exists()) return;
    const std::optional<CListID> list = other.picker_.GetSelection();
    // Taking over followed_ as well keeps the next Follow for the same pane from overwriting the
    // copied choice.
    followed_ = other.followed_;
    picker_.SelectListID(followed_.paneKind, list ? &*list : nullptr);
}

// A list that he has open stays as it is until he has chosen. The pane's own one may have been unknown until now.
void CListSelector::Reload()
{
    if (!Exists()) return;
    // While a box is open this only leaves a mark, and Follow reloads once both are closed.
    isOutdated_ = IsDropped();
    if (isOutdated_) return;
    picker_.Reload();
    // Forgetting the pane lets Follow try its list again, now that the boxes have new contents.
    if (!picker_.GetSelection()) followed_ = {};
}
