#include "model/PageEdits.h"

#include "model/Page.h"

namespace
{
using enum CAttrSet::Use;

struct Place {
    const PageData* page = nullptr;
    const PagePane* place = nullptr;
    const CPaneDescriptor* tab = nullptr;
};

Place FindTab(const PageModel& set, int number)
{
    for (const Owned<PageData>& page : set.pages) {
        for (const Owned<PagePane>& place : page->panes) {
            const auto found = std::ranges::find(place->tabs, number, &CPaneDescriptor::number);
            if (found != place->tabs.end()) return {&*page, &*place, &**found};
        }
    }
    return {};
}

// Which tabs there are, and whom each follows. The number of a link means nothing without the others.
std::map<int, int> GetLinks(const PageModel& set)
{
    std::map<int, int> links;
    for (const CPaneDescriptor* const tab : set.GetTabs())
        links[tab->number] = tab->syncID;
    return links;
}

bool HaveSameTabs(const std::map<int, int>& links, const std::map<int, int>& others)
{
    return std::ranges::equal(links | std::views::keys, others | std::views::keys);
}

template <class T, class... Members>
void TakeAllBut(T& own, const T& source, Members T::*... kept)
{
    T taken = source;
    ((taken.*kept = std::move(own.*kept)), ...);
    own = std::move(taken);
}

// `set` with those tabs that `source` has in the same places.
PageModel TakeTabs(const PageModel& set, const PageModel& source)
{
    PageModel taken = set;
    for (const Owned<PageData>& page : taken.pages) {
        for (const Owned<PagePane>& place : page->panes) {
            const CRect rect = place->GetActiveTab()->rect;
            const auto isThere = [&](const auto& tab) { return FindTab(source, tab->number).tab != nullptr; };
            const auto common = std::ranges::find_if(place->tabs, isThere);
            if (common == place->tabs.end()) continue;
            const PagePane& model = *FindTab(source, (*common)->number).place;
            place->active = model.active;
            place->tabs = model.tabs;
            for (const Owned<CPaneDescriptor>& tab : place->tabs) {
                const CPaneDescriptor* const former = FindTab(set, tab->number).tab;
                tab->rect = former ? former->rect : rect;
            }
        }
    }
    return taken;
}

// `set` as if it were divided and linked as `model` is, with the same in front. What is new there has the settings that
// it has there.
PageModel ArrangeAs(const PageModel& set, const PageModel& model)
{
    PageModel arranged = model;
    for (const Owned<PageData>& page : arranged.pages) {
        const PageData* formerPage = nullptr;
        for (const Owned<PagePane>& place : page->panes) {
            const PagePane* formerPlace = nullptr;
            for (const Owned<CPaneDescriptor>& tab : place->tabs) {
                const Place former = FindTab(set, tab->number);
                if (!former.tab) continue;
                formerPage = former.page;
                formerPlace = former.place;
                TakeAllBut(*tab, *former.tab, &CPaneDescriptor::rect, &CPaneDescriptor::syncID);
            }
            if (formerPlace) TakeAllBut(*place, *formerPlace, &PagePane::tabs, &PagePane::active);
        }
        if (formerPage)
            TakeAllBut(*page, *formerPage, &PageData::size, &PageData::panes, &PageData::activePane, &PageData::zoom);
    }
    TakeAllBut(arranged, set, &PageModel::pages, &PageModel::current);
    return arranged;
}

CXmlNode ToXml(const PageModel& set, CAttrSet::Use use)
{
    CAttrSet root(MakeXml("Page"), use);
    set.Save(root, PagePlace::User);
    return root.GetNode();
}

CXmlNode FindAlike(const CXmlNode& parent, const CXmlNode& child)
{
    for (const CXmlNode& each : parent.GetChildren(child.GetName()))
        if (each.GetAttribute("Index") == child.GetAttribute("Index")) return each;
    return {};
}

// Below the settings of a pane lie records, whose lists have a place for each value.
CString MergeList(const CString& before, const CString& now, const CString& own)
{
    const std::vector<CString> former = Split(before, ","), others = Split(now, ",");
    std::vector<CString> values = Split(own, ",");
    if (former.size() != values.size() || others.size() != values.size()) return own;
    for (std::size_t place = 0; place < values.size(); ++place)
        if (values[place] == former[place]) values[place] = others[place];
    return Join(values, ",");
}

// The order of a table is one setting; its rows change places by themselves.
bool IsOwn(const CString& name, const CXmlNode& before, const CXmlNode& own)
{
    static const std::set<CString> order = {"SortColumn", "Ascending", "SortIdx", "SortIdxInList", "SortedSymbols"};
    const auto isChanged = [&](const CString& each) { return own.FindAttribute(each) != before.FindAttribute(each); };
    return order.contains(name) ? isChanged("SortColumn") || isChanged("Ascending") : isChanged(name);
}

bool MergeChild(CXmlNode merged, const CXmlNode& before, const CXmlNode& now, const CXmlNode& own);

// False: each side has set something else in the same place.
bool Merge(CXmlNode merged, const CXmlNode& before, const CXmlNode& now, const CXmlNode& own)
{
    bool isWhole = true;
    const bool isRecord = merged.GetParent().GetName() == "Mode";
    for (const CXmlNode& side : {own, now}) {
        for (const auto& [name, value] : side.GetAttributes()) {
            const bool isOwn = IsOwn(name, before, own);
            const std::optional<CString> chosen = (isOwn ? own : now).FindAttribute(name);
            if (!chosen) continue;
            merged.SetAttribute(
                name,
                isOwn && isRecord ? MergeList(before.GetAttribute(name), now.GetAttribute(name), *chosen) : *chosen);
        }
        for (const CXmlNode& child : side.GetChildren())
            if (!FindAlike(merged, child))
                isWhole &= MergeChild(merged, FindAlike(before, child), FindAlike(now, child), FindAlike(own, child));
    }
    return isWhole;
}

// What one side has removed stays away, unless the other one has changed it. The ID of a record says what it sets.
bool MergeChild(CXmlNode merged, const CXmlNode& before, const CXmlNode& now, const CXmlNode& own)
{
    const bool isOther = merged.GetName() == "Mode" && own.GetAttribute("ID") != now.GetAttribute("ID");
    if (own && now && !isOther) return Merge(merged.AppendChild(own.GetName()), before, now, own);
    const CXmlNode& changed = !own || (now && own.ToText() == before.ToText()) ? now : own;
    if (changed.ToText() != before.ToText()) merged.AppendCopy(changed);
    return !own || !now || own.ToText() == before.ToText() || now.ToText() == before.ToText();
}

// What he would miss of a closed tab. Drawings are seen in both places at once.
CString GetSettings(CPaneDescriptor tab)
{
    tab.rect = {};
    tab.toolData = CToolData();
    const CXmlNode root = MakeXml("Modes");
    tab.SaveModes({root, WriteSettings}, kPageVersion);
    return root.ToText();
}

// Whether `set` has settings, new since `before`, of a tab that `other` has closed or made one of another kind.
bool LosesSettings(const PageModel& set, const PageModel& before, const PageModel& other)
{
    return std::ranges::any_of(set.GetTabs(), [&](const CPaneDescriptor* tab) {
        const CPaneDescriptor* const former = FindTab(before, tab->number).tab;
        const CPaneDescriptor* const rival = FindTab(other, tab->number).tab;
        const bool isLost = !rival || (former && rival->mode != tab->mode && rival->mode != former->mode);
        return former && isLost && GetSettings(*tab) != GetSettings(*former);
    });
}

// Which tabs there are and whom each follows is chosen as a whole, and so is where they lie. None when only one of both
// can stay.
std::optional<PageModel> Arrange(const PageModel& own, const PageModel& before, const PageModel& now)
{
    const std::map<int, int> former = GetLinks(before), here = GetLinks(own), there = GetLinks(now);
    const bool isSamePage = std::ranges::any_of(former, [&](const auto& tab) { return there.contains(tab.first); });
    const bool haveSameTabs = HaveSameTabs(here, there);
    if (!isSamePage || (!haveSameTabs && here != former && there != former)) return {};

    const auto choose = [&](const auto& get, const PageModel& usual) -> const PageModel& {
        return get(own) != get(before) ? own : get(now) != get(before) ? now : usual;
    };
    // Where those tabs lie that both have. A place is cut from its neighbours.
    const auto getDivision = [&](const PageModel& set) {
        std::vector<std::pair<int, CRect>> division;
        for (const CPaneDescriptor* const tab : set.GetTabs())
            if (here.contains(tab->number) && there.contains(tab->number))
                division.emplace_back(tab->number, tab->rect);
        return division;
    };
    const PageModel& linked = choose(GetLinks, own);
    const PageModel& divided = choose(getDivision, haveSameTabs ? own : linked);
    PageModel arranged = haveSameTabs ? divided : TakeTabs(divided, linked);
    if (!HaveSameTabs(GetLinks(arranged), GetLinks(linked)) || getDivision(arranged) != getDivision(divided)) return {};
    for (CPaneDescriptor* const tab : arranged.GetTabs())
        tab->syncID = FindTab(linked, tab->number).tab->syncID;
    return arranged;
}
} // namespace

// First how the page is arranged, as a whole. All three arranged so, they are compared value by value.
std::optional<PageModel> TakeEdits(const PageModel& own, const PageModel& before, const PageModel& now)
{
    if (ToXml(before, Write).ToText() == ToXml(now, Write).ToText()) return own;
    if (LosesSettings(own, before, now) || LosesSettings(now, before, own)) return {};
    const std::optional<PageModel> arranged = Arrange(own, before, now);
    if (!arranged) return {};
    const auto toXml = [&](const PageModel& set) { return ToXml(ArrangeAs(set, *arranged), WriteAll); };
    const CXmlNode merged = MakeXml("Page");
    if (!Merge(merged, toXml(before), toXml(now), toXml(own))) return {};
    SetCheckSum(merged);
    PageModel pages;
    return pages.Load({merged, Read}, PagePlace::User) ? pages : own;
}
