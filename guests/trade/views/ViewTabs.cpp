/*
 * Shows the views of a group as tabs and creates a view when its tab is first chosen, or at once
 * if the group asks for it. A tab's place can differ from the view's index in the layout, so the
 * tab carries the index as item data, and SelectView, GetSelectedView and the stored section names
 * use that index. Settings are restored in Create and written back by StoreChanges where they
 * differ from stored_. A CViewTabContainer nests such tabs without a group id; these have no store
 * of their own and are saved as part of the outer view.
 */
#include "trade/views/ViewTabs.h"

#include "frame/GuestMessages.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/TradeKeys.h"

namespace
{
constexpr ControlId<CRarEvarEva> kTabs{6945};
const RuntimeClass<CViewTabContainer> record;
} // namespace

CViewTabs::CViewTabs()
{
    On(kTabs, TCN_SELCHANGE, &CViewTabs::OnTabChosen);
    On(WM_STOREMEANWHILE, &CViewTabs::StoreChanges);
}

CViewTabs::~CViewTabs() { DestroyWindow(); }

bool CViewTabs::Create(CWnd& parent, const CTradeGroupDoc& group)
{
    group_ = group;
    if (group.id != 0) {
        store_.emplace(DealMgr()->GetActServiceTSID(), group.id);
        // The restored sections go to group_, from which the views are made. The captions below
        // still come from the layout as it was passed in.
        group_.views = store_->Restore(group.views);
    }
    if (!CWnd::Create({.parent = &parent, .rect = parent.GetClientRect(), .style = WS_CHILD | WS_VISIBLE}) ||
        !tabs_.Create(*this, kTabs.value))
        return false;
    OnSize(GetClientRect().Size());
    for (int index = 0; index < std::ssize(group.views); ++index) {
        const CXmlNode& section = group.views[index];
        // A view that cannot be created gets no tab. If the second of three fails, tabs 0 and 1
        // carry the indexes 0 and 2, and SelectView(2) opens tab 1.
        if (CanCreateTradeView(section))
            tabs_.InsertView(-1, section.GetAttribute(tradekey::Description, "Unkown"), nullptr, index);
    }
    views_.resize(tabs_.GetItemCount());
    for (int tab = 0; group.preCreates && tab < tabs_.GetItemCount(); ++tab)
        MakeView(tab);
    // An initView of -1, or one whose view has no tab, falls back to the first tab.
    if (!SelectView(group.initView) && !views_.empty()) OnTabChosen(0);
    return true;
}

void CViewTabs::OnDestroy()
{
    bool isStored = true;
    // Must happen while the views still have their windows, since Describe skips those without.
    // Windows destroys the children after the parent's WM_DESTROY.
    StoreChanges(isStored);
}

// The rest may have been changed in another window.
void CViewTabs::StoreChanges(bool& isStored)
{
    CXmlNode group = MakeXml("Group");
    for (int tab = 0; store_ && tab < std::ssize(views_); ++tab) {
        const CXmlNode section = Describe(tab);
        // The text of the settings is compared with that of the last time, so an unchanged view
        // does not overwrite what another window has stored.
        if (section && std::exchange(stored_[tab], section.ToText()) != section.ToText()) group.AppendCopy(section);
    }
    // Combined with &=, so that a failure reported earlier by another window is not lost.
    if (!group.GetChildren().empty()) isStored &= store_->Save(group);
}

void CViewTabs::StoreViews(CXmlNode parent) const
{
    for (int tab = 0; tab < std::ssize(views_); ++tab)
        if (const CXmlNode section = Describe(tab)) parent.AppendCopy(section);
}

CXmlNode CViewTabs::Describe(int tab) const
{
    if (!views_[tab] || !views_[tab]->GetSafeHwnd()) return {};
    const std::int64_t index = tabs_.GetItemData(tab);
    // Named by the layout's index and not by the tab, so the section finds its place again even
    // when other tabs are missing next time.
    CXmlNode section = MakeXml(tradekey::View + std::to_string(index));
    section.SetAttribute(tradekey::Class, group_.views[index].GetAttribute(tradekey::Class));
    auto settings = CXTPPropExchangeXMLNode::Storing(section);
    views_[tab]->DoPropExchange(settings);
    return section;
}

// A single view pushes its tab out of sight.
void CViewTabs::OnSize(CSize size)
{
    tabs_.MoveWindow({0, group_.isHtmlMode ? -tabs_.GetHeaderRect().Height() : 0, size.cx, size.cy});
}

void CViewTabs::OnSetFocus()
{
    if (shown_) shown_->SetFocus();
}

void CViewTabs::MakeView(int tab)
{
    // A view that could not be created stays null and is tried again when its tab is next chosen.
    if (views_[tab]) return;
    views_[tab] = CreateTradeView(tabs_, group_.views[tabs_.GetItemData(tab)]);
    // The settings as just loaded are the starting point; without it an untouched view would count
    // as changed.
    stored_[tab] = Describe(tab).ToText();
    tabs_.SetView(tab, views_[tab].get());
}

void CViewTabs::OnTabChosen(int tab)
{
    MakeView(tab);
    // Choosing the current tab again does not stop its view, but still runs OnInitialUpdate.
    if (shown_ && shown_ != views_[tab].get()) shown_->ResetQuest();
    shown_ = views_[tab].get();
    if (shown_) shown_->OnInitialUpdate();
}

bool CViewTabs::SelectView(int index, int inner)
{
    for (int tab = 0; tab < tabs_.GetItemCount(); ++tab) {
        if (tabs_.GetItemData(tab) != index) continue;
        tabs_.SetCurSel(tab);
        OnTabChosen(tab);
        // An inner index that no inner tab carries leaves the choice inside the container as it
        // is.
        if (auto* const container = dynamic_cast<CViewTabContainer*>(shown_)) container->GetTabs().SelectView(inner);
        return true;
    }
    return false;
}

void CViewTabs::SelectNext(int step)
{
    const int count = tabs_.GetItemCount();
    // Adding the count keeps the sum from going below zero: with three tabs, going back from tab 0
    // gives (0 + 3 - 1) % 3 = 2.
    if (count > 0) SelectView(static_cast<int>(tabs_.GetItemData((tabs_.GetCurSel() + count + step) % count)));
}

int CViewTabs::GetSelectedView() const
{
    return tabs_.GetCurSel() < 0 ? -1 : static_cast<int>(tabs_.GetItemData(tabs_.GetCurSel()));
}

CViewBase* CViewTabs::GetActiveView() const { return shown_; }

CString CViewTabs::GetCurrentCaption() const
{
    if (auto* const container = dynamic_cast<CViewTabContainer*>(shown_))
        return container->GetTabs().GetCurrentCaption();
    return tabs_.GetCurSel() < 0 ? CString() : tabs_.GetItemCaption(tabs_.GetCurSel());
}

CXmlNode CViewTabs::GetSection(int index) const
{
    return index >= 0 && index < std::ssize(group_.views) ? group_.views[index] : CXmlNode();
}

// --- Tabs within a tab

void CViewTabContainer::DoPropExchange(CXTPPropExchangeXMLNode& px)
{
    int selected = tabs_.GetSelectedView();
    px.Exchange(tradekey::InitView, selected);
    // When storing, the selected index is already written and the inner views follow below it.
    // When loading, the first call creates the inner tabs, and a later one just selects among
    // them.
    if (!px.IsLoading()) return tabs_.StoreViews(px.GetNode());
    if (tabs_.GetSafeHwnd()) tabs_.SelectView(selected);
    else tabs_.Create(*this, {.initView = selected, .views = GetViewSections(px.GetNode(), GetViewData())});
}

// Selecting the current tab once more passes the call on to the inner view's OnInitialUpdate. With
// no tab selected, -1 matches none and nothing happens.
void CViewTabContainer::OnInitialUpdate() { tabs_.SelectView(tabs_.GetSelectedView()); }

void CViewTabContainer::ResetQuest()
{
    if (CViewBase* const view = tabs_.GetActiveView()) view->ResetQuest();
}

bool CViewTabContainer::SetOrder(const OrderArray& orders)
{
    return tabs_.GetActiveView() && tabs_.GetActiveView()->SetOrder(orders);
}
