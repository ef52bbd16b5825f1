#include "model/PageEdits.h"

#include "kySymbol/ListID.h"
#include "model/Page.h"

namespace
{
using enum CAttrSet::Use;

// Where each tab lies, by its number: the indexes of page, place and tab.
using Division = std::map<int, std::array<int, 3>>;

Division GetDivision(const PageModel& set)
{
    Division division;
    for (int page = 0; const PageData* const shown = set.GetPage(page); ++page) {
        for (int place = 0; const PagePane* const pane = shown->GetPane(place); ++place) {
            for (int tab = 0; tab < std::ssize(pane->tabs); ++tab)
                division[pane->tabs[tab]->number] = {page, place, tab};
        }
    }
    return division;
}

bool HaveSameRects(const PageModel& first, const PageModel& second)
{
    return std::ranges::equal(first.GetTabs(), second.GetTabs(), {}, &CPaneDescriptor::rect, &CPaneDescriptor::rect);
}

template <class T, class... Members>
void TakeAllBut(T& own, const T& source, Members T::*... kept)
{
    T taken = source;
    ((taken.*kept = std::move(own.*kept)), ...);
    own = std::move(taken);
}

// `set` as if it were divided as `model` is. What is new there has the settings that it has there.
PageModel Divide(const PageModel& set, const PageModel& model)
{
    const Division former = GetDivision(set), present = GetDivision(model);
    const auto follow = [&](int& active, const PagePane* place, int level) {
        const auto found = present.find(place->GetActiveTab()->number);
        if (found != present.end()) active = found->second[level];
    };
    PageModel divided = model;
    for (const Owned<PageData>& page : divided.pages) {
        const PageData* formerPage = nullptr;
        for (const Owned<PagePane>& place : page->panes) {
            const PagePane* formerPlace = nullptr;
            for (const Owned<CPaneDescriptor>& tab : place->tabs) {
                const auto found = former.find(tab->number);
                if (found == former.end()) continue;
                formerPage = set.GetPage(found->second[0]);
                formerPlace = formerPage->GetPane(found->second[1]);
                TakeAllBut(*tab, *formerPlace->tabs[found->second[2]], &CPaneDescriptor::rect);
            }
            if (!formerPlace) continue;
            TakeAllBut(*place, *formerPlace, &PagePane::tabs, &PagePane::active);
            follow(place->active, formerPlace, 2);
        }
        if (!formerPage) continue;
        TakeAllBut(*page, *formerPage, &PageData::size, &PageData::panes, &PageData::activePane);
        follow(page->activePane, formerPage->GetActivePane(), 1);
    }
    TakeAllBut(divided, set, &PageModel::pages, &PageModel::current);
    follow(divided.current, set.GetCurrentPage()->GetActivePane(), 0);
    return divided;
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

// What one side has removed stays away, unless the other one has changed it.
bool MergeChild(CXmlNode merged, const CXmlNode& before, const CXmlNode& now, const CXmlNode& own)
{
    const bool isSame = own && now && own.GetAttribute("ID") == now.GetAttribute("ID");
    if (isSame) return Merge(merged.AppendChild(own.GetName()), before, now, own);
    const CXmlNode& changed = !own || (now && own.ToText() == before.ToText()) ? now : own;
    if (changed.ToText() != before.ToText()) merged.AppendCopy(changed);
    return !own || !now || own.ToText() == before.ToText() || now.ToText() == before.ToText();
}

// What he would miss of a closed tab. Symbols and lists come with a click, and drawings are seen in both places at
// once.
CXmlNode ToXml(CPaneDescriptor tab)
{
    tab.rect = {};
    tab.toolData = CToolData();
    if (CModeData* const settings = tab.GetCurrentModeData()) {
        settings->ClearSymbol();
        settings->SetListID({});
    }
    const CXmlNode root = MakeXml("Modes");
    tab.SaveModes({root, WriteAll}, kPageVersion);
    return root;
}

bool IsSetAnew(const CPaneDescriptor& tab, const CPaneDescriptor& before)
{
    const CXmlNode former = ToXml(before), merged = MakeXml("Modes");
    Merge(merged, former, former, ToXml(tab));
    return merged.ToText() != former.ToText();
}

const CPaneDescriptor* FindTab(const PageModel& set, int number)
{
    const std::vector<CPaneDescriptor*> tabs = set.GetTabs();
    const auto found = std::ranges::find(tabs, number, &CPaneDescriptor::number);
    return found == tabs.end() ? nullptr : *found;
}

// Whether `set` has settings, new since `before`, of a tab that `other` has closed or made one of another kind.
bool LosesSettings(const PageModel& set, const PageModel& before, const PageModel& other)
{
    return std::ranges::any_of(set.GetTabs(), [&](const CPaneDescriptor* tab) {
        const CPaneDescriptor *const former = FindTab(before, tab->number), *const rival = FindTab(other, tab->number);
        const bool isLost = !rival || (former && rival->mode != tab->mode && rival->mode != former->mode);
        return former && isLost && IsSetAnew(*tab, *former);
    });
}
} // namespace

std::optional<PageModel> TakeEdits(const PageModel& own, const PageModel& before, const PageModel& now)
{
    if (ToXml(before, Write).ToText() == ToXml(now, Write).ToText()) return own;
    const Division former = GetDivision(before), here = GetDivision(own), there = GetDivision(now);
    const bool isSamePage = std::ranges::any_of(former, [&](const auto& tab) { return there.contains(tab.first); });
    if (!isSamePage || (here != former && there != former && here != there)) return {};
    const bool isDividedHere = here != former || (there == former && !HaveSameRects(own, before));
    const PageModel& model = isDividedHere ? own : now;
    if (LosesSettings(own, before, now) || LosesSettings(now, before, own)) return {};

    const CXmlNode merged = MakeXml("Page");
    const auto divide = [&](const PageModel& set) { return ToXml(Divide(set, model), WriteAll); };
    if (!Merge(merged, divide(before), divide(now), divide(own))) return {};
    SetCheckSum(merged);
    PageModel pages;
    return pages.Load({merged, Read}, PagePlace::User) ? pages : own;
}
