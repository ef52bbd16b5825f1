#include "model/PageEdits.h"

#include "model/Page.h"

namespace
{
CXmlNode ToXml(const PageModel& set, CAttrSet::Use use)
{
    CAttrSet root(MakeXml("Page"), use);
    set.Save(root, PagePlace::User);
    return root.GetNode();
}

bool HaveSameRects(const PageTabs& first, const PageTabs& second)
{
    return std::ranges::equal(first, second, {}, &CPaneDescriptor::rect, &CPaneDescriptor::rect);
}

// As if `set` had been divided together with `own`.
PageModel FollowTabs(const PageModel& set, const PageTabs& former, const PageModel& own)
{
    PageModel moved = own;
    const PageTabs tabs = GetTabs(set), ownTabs = GetTabs(own);
    auto ownTab = ownTabs.begin();
    for (const Owned<PageData>& page : moved.pages) {
        for (const Owned<PagePane>& place : page->panes) {
            for (const Owned<CPaneDescriptor>& tab : place->tabs) {
                const auto found = std::ranges::find(former, *ownTab++);
                if (found != former.end()) *tab = *tabs[found - former.begin()];
            }
        }
    }
    return moved;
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

struct Merger {
    bool hasOwnPlaces;  // where they lie is one setting
    bool hasOthersTabs; // there are more or fewer than here, and another one may be in front

    // The order of a table is one setting too; its rows change places by themselves.
    bool IsOwn(const CString& name, const CXmlNode& before, const CXmlNode& own) const
    {
        const auto isChanged = [&](const CString& each) {
            return own.FindAttribute(each) != before.FindAttribute(each);
        };
        if (name == "Rect" || name == "Size") return hasOwnPlaces;
        if (name == "Active") return !hasOthersTabs && isChanged(name);
        if (name == "Ascending" || name.starts_with("Sort")) return isChanged("SortColumn") || isChanged("Ascending");
        return isChanged(name);
    }

    void Merge(CXmlNode merged, const CXmlNode& before, const CXmlNode& now, const CXmlNode& own) const
    {
        const bool isRecord = merged.GetParent().GetName() == "Mode";
        for (const CXmlNode& side : {own, now}) {
            for (const auto& [name, value] : side.GetAttributes()) {
                const bool isOwn = IsOwn(name, before, own);
                const std::optional<CString> chosen = (isOwn ? own : now).FindAttribute(name);
                if (!chosen) continue;
                merged.SetAttribute(name,
                                    isOwn && isRecord
                                        ? MergeList(before.GetAttribute(name), now.GetAttribute(name), *chosen)
                                        : *chosen);
            }
            for (const CXmlNode& child : side.GetChildren())
                if (!FindAlike(merged, child))
                    MergeChild(merged, FindAlike(before, child), FindAlike(now, child), FindAlike(own, child));
        }
    }

    // What one side has removed stays away, unless the other one has changed it.
    void MergeChild(CXmlNode merged, const CXmlNode& before, const CXmlNode& now, const CXmlNode& own) const
    {
        const bool isSame = own && now && own.GetAttribute("ID") == now.GetAttribute("ID");
        if (isSame) return Merge(merged.AppendChild(own.GetName()), before, now, own);
        const CXmlNode& changed = !own || (now && own.ToText() == before.ToText()) ? now : own;
        if (changed.ToText() != before.ToText()) merged.AppendCopy(changed);
    }
};
} // namespace

std::optional<PageModel> TakeEdits(const PageModel& own, const PageTabs& former, const PageModel& before,
                                   const PageModel& now)
{
    using enum CAttrSet::Use;
    const PageTabs tabs = GetTabs(own), tabsBefore = GetTabs(before);
    const bool knowsFormer = former.size() == tabsBefore.size(); // not if he had divided the page and left it
    const bool isDivided = tabs != former || !knowsFormer;
    const bool isDividedThere = GetTabs(now).size() != tabsBefore.size();
    if (isDivided && (isDividedThere || !knowsFormer)) return {};
    if (ToXml(before, Write).ToText() == ToXml(now, Write).ToText()) return own;
    const auto follow = [&](const PageModel& set) { return isDivided ? FollowTabs(set, former, own) : set; };
    const Merger merger{isDivided || (!isDividedThere && !HaveSameRects(tabs, tabsBefore)), isDividedThere};
    const CXmlNode merged = MakeXml("Page");
    merger.Merge(merged, ToXml(follow(before), WriteAll), ToXml(follow(now), WriteAll), ToXml(own, WriteAll));
    SetCheckSum(merged);
    PageModel pages;
    return pages.Load({merged, Read}, PagePlace::User) ? pages : own;
}
