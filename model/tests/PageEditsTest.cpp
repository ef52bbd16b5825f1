/*
 * Lets two workspaces change one stored page at random and store it in turn, and checks what
 * TakeEdits makes of it. A Workspace holds the page it shows, the page as it last read or stored
 * it, and a log of the settings made since. From these and the store the test works out for itself
 * whether a merge must be refused and what a merged page must contain. A merged page goes into the
 * store while the workspace keeps its own view, so the two can drift apart over many steps.
 */
#include "model/PageEdits.h"
#include "model/Page.h"

#include <random>

// A table, as far as two workspaces can set it.
class CUserPaneModeData : public CModeData
{
public:
    // The cast is unchecked, so the source has to be of this class.
    void CopyFrom(const CModeData& source) override { *this = static_cast<const CUserPaneModeData&>(source); }
    bool Save(CAttrSet& element, int) const override
    {
        element.SetAttr("SortFieldId", sideOrder);
        element.SetAttr("SortColumn", sortColumn);
        // SetView stores these three as where he is and not as settings. Load reads all five alike
        // and needs each of them.
        element.SetView("SortIdx", rows);
        element.SetView("ID", symbol);
        element.SetView("ScreenStart", topRow);
        return true;
    }
    bool Load(CAttrSet& element, int) override
    {
        element.GetAttr("SortFieldId", sideOrder);
        element.GetAttr("SortColumn", sortColumn);
        element.GetAttr("SortIdx", rows);
        element.GetAttr("ID", symbol);
        element.GetAttr("ScreenStart", topRow);
        return element.IsComplete();
    }

    int symbol = 0;
    int sideOrder = 0; // of a second table
    int sortColumn = 0;
    int rows = 0; // new quotes change them too
    int topRow = 0;
};

namespace
{
const RuntimeClass<CUserPaneModeData> record;

constexpr unsigned kSeeds = 60;

// What the test compares of a tab. Rows and topRow are left out, as it demands nothing of them.
struct Settings {
    int symbol, sideOrder, sortColumn;
    CString name;
    bool operator==(const Settings&) const = default;
};

CUserPaneModeData& GetTable(CPaneDescriptor& tab)
{
    // Creates the settings when the tab has none yet, so a tab that was just added can be asked
    // too.
    return dynamic_cast<CUserPaneModeData&>(*tab.NeedModeData(pane::User));
}

std::map<int, Settings> Describe(const PageModel& set)
{
    // Keyed by the tab's number, so that a tab is compared with itself even when its place has
    // moved.
    std::map<int, Settings> tabs;
    for (const Owned<PagePane>& place : set.GetCurrentPage()->panes) {
        for (const Owned<CPaneDescriptor>& tab : place->tabs) {
            const CUserPaneModeData& table = GetTable(*tab);
            tabs[tab->number] = {table.symbol, table.sideOrder, table.sortColumn, tab->paneName};
        }
    }
    return tabs;
}

template <class T>
std::map<int, T> GetOfTabs(const PageModel& set, T CPaneDescriptor::*member)
{
    std::map<int, T> values;
    for (const CPaneDescriptor* const tab : set.GetTabs())
        values[tab->number] = tab->*member;
    return values;
}
std::map<int, int> GetLinks(const PageModel& set) { return GetOfTabs(set, &CPaneDescriptor::syncID); }
std::map<int, CRect> GetRects(const PageModel& set) { return GetOfTabs(set, &CPaneDescriptor::rect); }

// With one of its tabs.
const PagePane* FindPlace(const PageModel& set, const PagePane& place)
{
    // One shared tab is enough, so a place that has lost some of its tabs is still recognised by
    // the others.
    for (const Owned<PagePane>& each : set.GetCurrentPage()->panes)
        for (const Owned<CPaneDescriptor>& tab : place.tabs)
            if (std::ranges::count(each->tabs, tab->number, &CPaneDescriptor::number) > 0) return &*each;
    return nullptr;
}

bool HasNewPlace(const PageModel& set, const PageModel& other)
{
    return std::ranges::any_of(set.GetCurrentPage()->panes,
                               [&](const auto& place) { return !FindPlace(other, *place); });
}

// Which place fills the page.
CRect GetEnlarged(const PageModel& set)
{
    const PageData& page = *set.GetCurrentPage();
    // An empty rect stands for a page on which no place is enlarged.
    return page.zoom ? page.GetActivePane()->GetActiveTab()->rect : CRect();
}

PageModel Reopen(const PageModel& set)
{
    // Goes through XML as a stored page does, so that whatever Save leaves out is lost here too.
    CAttrSet root(MakeXml("Page"), CAttrSet::Use::Write);
    PageModel opened;
    EXPECT_TRUE(set.Save(root, PagePlace::User) && opened.Load({root.GetNode(), CAttrSet::Use::Read}, PagePlace::User));
    return opened;
}

class Workspace
{
public:
    // The member shown is declared first and therefore built first, so before can copy it.
    explicit Workspace(const PageModel& stored) : shown(Reopen(stored)), before(shown) {}

    void ChangeSomething(std::mt19937& random)
    {
        const auto choose = [&](std::size_t count) { return random() % count; };
        std::vector<Owned<PagePane>>& places = shown.GetCurrentPage()->panes;
        const std::size_t at = choose(places.size());
        PagePane& place = *places[at];
        const std::size_t index = choose(place.tabs.size());
        CPaneDescriptor& tab = *place.tabs[index];
        // A number not used before, so a setting found in the merged page tells which change it
        // came from.
        const int value = ++last;
        switch (choose(16)) {
        case 0: GetTable(tab).sideOrder = value; return Note(tab, &Settings::sideOrder);
        case 1: GetTable(tab).sortColumn = value; return Note(tab, &Settings::sortColumn);
        case 2: tab.paneName = Format("%d", value); return names.push_back(tab.number);
        case 3: place.rotateTime = value; return;
        case 4:
            if (place.tabs.size() == 1) return;
            place.tabs.erase(place.tabs.begin() + index);
            // The erased tab may have been the active one, or the index may now lie past the end.
            place.active = 0;
            return;
        case 5:
            if (places.size() == 1) return;
            shown.GetCurrentPage()->RemovePane(static_cast<int>(at));
            // Gives widths from 10 to 99: a value of 95 makes 95 % 90 + 10 = 15.
            return Arrange(value % 90 + 10);
        case 6: // the new one lies before the others
            AddTab(*places.insert(places.begin(), Owned<PagePane>())->get()->tabs.emplace_back(), tab.rect);
            return Arrange(value % 90 + 10);
        case 7: GetTable(tab).rows = value; return; // by new quotes
        case 8: GetTable(tab).symbol = value; return Note(tab, &Settings::symbol);
        case 9: shown.rotateTimer = value; return;
        case 10: shown.GetCurrentPage()->activePane = static_cast<int>(at); return;
        case 11:
            shown.GetCurrentPage()->activePane = static_cast<int>(at);
            shown.GetCurrentPage()->zoom = !shown.GetCurrentPage()->zoom;
            return;
        case 12:
            // Assigns from right to left: the free number goes to the first tab of a random place
            // and then to this tab, which links the two.
            tab.syncID = places[choose(places.size())]->tabs[0]->syncID = shown.GetCurrentPage()->FindFreeSyncID();
            return;
        case 13: GetTable(tab).topRow = value; return;
        case 14: {
            // Read before the insertion, which shifts the tabs of the place.
            const CRect rect = tab.rect;
            return AddTab(*place.tabs.emplace(place.tabs.begin() + index)->get(), rect);
        }
        default: return Arrange(value % 90 + 10);
        }
    }

    PageModel shown, before;
    std::vector<std::pair<int, int Settings::*>> set; // since the page was read or stored here
    std::vector<int> names;

private:
    void Note(const CPaneDescriptor& tab, int Settings::*member) { set.emplace_back(tab.number, member); }
    static void AddTab(CPaneDescriptor& tab, const CRect& rect)
    {
        tab.rect = rect;
        tab.mode = pane::User;
        GetTable(tab).sideOrder = ++last;
    }
    // Lays the places side by side from 0, all equally wide; with a width of 30 the second spans
    // 30 to 60. The tabs of one place get the same rect, which the test later demands of the
    // merged page.
    void Arrange(int width)
    {
        for (int left = 0; const Owned<PagePane>& place : shown.GetCurrentPage()->panes) {
            for (const Owned<CPaneDescriptor>& tab : place->tabs)
                tab->rect = {left, 0, left + width, 100};
            left += width;
        }
    }

    // Shared by both workspaces, so that neither sets a value that the other has used.
    static inline int last = 10;
};

// What he has set since he read the page, and the rest as it was stored.
std::map<int, Settings> GetWanted(const Workspace& here, const PageModel& stored, const std::map<int, int>& tabs)
{
    const std::map<int, Settings> there = Describe(stored), own = Describe(here.shown);
    std::map<int, Settings> wanted;
    // A tab that is in the store starts from there, and one that was added here from its own
    // settings. The logged changes then go on top.
    for (const auto& [tab, link] : tabs)
        wanted[tab] = there.contains(tab) ? there.at(tab) : own.at(tab);
    // A logged tab that has been closed here is not among tabs, so own.at finds each one that gets
    // this far.
    for (const auto& [tab, member] : here.set)
        if (wanted.contains(tab)) wanted[tab].*member = own.at(tab).*member;
    for (const int tab : here.names)
        if (wanted.contains(tab)) wanted[tab].name = own.at(tab).name;
    return wanted;
}

// Other than by a click on a symbol.
bool HasClosedWhatIsSet(const PageModel& set, const PageModel& before, const std::map<int, int>& tabs)
{
    const std::map<int, Settings> former = Describe(before);
    return std::ranges::any_of(Describe(set), [&](const auto& entry) {
        const auto& [tab, own] = entry;
        if (tabs.contains(tab)) return false;
        // Throws for a tab that before does not know. The caller must have ruled out tabs added on
        // the other side.
        const Settings& old = former.at(tab);
        return own.sideOrder != old.sideOrder || own.sortColumn != old.sortColumn || own.name != old.name;
    });
}

TEST(PageEdits, EachSettingOfTwoWorkspacesStandsInThePaneWhereHeSetIt)
{
    int merged = 0, asked = 0;
    for (unsigned seed = 1; seed <= kSeeds; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        PageModel stored;
        stored.pages.emplace_back()->SetFromArea(
            {{300, 100}, {{0, 0, 100, 100}, {100, 0, 200, 100}, {200, 0, 300, 100}}});
        // Gives each place one more tab, so that tabs can be closed without closing their place.
        for (const Owned<PagePane>& place : stored.GetCurrentPage()->panes)
            place->tabs.emplace_back()->rect = place->GetActiveTab()->rect;
        for (CPaneDescriptor* const tab : stored.GetTabs())
            tab->mode = pane::User;
        std::array<Workspace, 2> workspaces = {Workspace(stored), Workspace(stored)};
        for (int step = 0; step < 30; ++step) {
            Workspace& here = workspaces[random() % 2];
            // About three steps in four change something; the others store the page.
            if (random() % 4 > 0) {
                here.ChangeSomething(random);
                continue;
            }
            // These maps hold tab numbers with their sync numbers, so closing, adding and linking
            // all show as a difference. The merged page must have the store's tabs if nothing of
            // this changed here, and otherwise those of this workspace.
            const std::map<int, int> own = GetLinks(here.shown), before = GetLinks(here.before),
                                     there = GetLinks(stored), &tabs = own == before ? there : own;
            const auto isThere = [&](const auto& tab) { return there.contains(tab.first); };
            const bool haveSameTabs = own.size() == there.size() && std::ranges::all_of(own, isThere);
            const bool areBothSet = own != before && there != before;
            const auto getSharedRects = [&](const PageModel& set) {
                std::map<int, CRect> rects = GetRects(set);
                // Leaves only tabs that both sides have now. A rect that one side lacks would look
                // like a new division of the page.
                std::erase_if(rects, [&](const auto& tab) { return !own.contains(tab.first) || !isThere(tab); });
                return rects;
            };
            const std::map<int, CRect> former = getSharedRects(here.before);
            const bool isDividedHere = getSharedRects(here.shown) != former;
            const bool isDivided = isDividedHere || getSharedRects(stored) != former;
            const bool havePlacesChanged = HasNewPlace(here.shown, stored) || HasNewPlace(stored, here.shown);
            // Refusal is due when both sides changed tabs or links and no longer have the same
            // tabs, when the division would come from one side and the tabs from the other while
            // places differ, when no former tab is left in the store, or when a closed tab had
            // been set. The order matters: the first condition catches tabs added on the other
            // side while tabs changed here, on which HasClosedWhatIsSet would throw.
            const bool mustAsk =
                (areBothSet && !haveSameTabs) || (isDivided && havePlacesChanged && isDividedHere != (own != before)) ||
                std::ranges::none_of(before, isThere) || HasClosedWhatIsSet(here.shown, here.before, tabs) ||
                HasClosedWhatIsSet(stored, here.before, tabs);
            const std::optional<PageModel> both = TakeEdits(here.shown, here.before, stored);
            ASSERT_EQ(!both, mustAsk);
            ++(both ? merged : asked);
            if (!both) {
                // After a refusal the workspace starts anew from the store, and its edits and log
                // are gone.
                here = Workspace(stored);
                continue;
            }
            ASSERT_EQ(GetLinks(*both), tabs);
            // A division made here wins over one in the store.
            ASSERT_TRUE(getSharedRects(*both) == getSharedRects(isDividedHere ? here.shown : stored));
            for (const Owned<PagePane>& place : both->GetCurrentPage()->panes) {
                for (const Owned<CPaneDescriptor>& tab : place->tabs)
                    ASSERT_EQ(tab->rect, place->GetActiveTab()->rect);
                const PagePane *const shown = FindPlace(here.shown, *place),
                                      *const old = FindPlace(here.before, *place),
                                      *const other = FindPlace(stored, *place);
                // A place that the store lacks can only have its time from here. Otherwise the
                // time from here counts if it was changed since the page was read.
                const bool isSetHere = !other || (shown && old && shown->rotateTime != old->rotateTime);
                ASSERT_EQ(place->rotateTime, (isSetHere ? shown : other)->rotateTime);
            }
            const CRect enlarged = GetEnlarged(*both);
            // Either side's enlarged place will do, but not a third one.
            EXPECT_TRUE(enlarged == GetEnlarged(here.shown) || enlarged == GetEnlarged(stored));
            ASSERT_EQ(Describe(*both), GetWanted(here, stored, tabs));
            EXPECT_EQ(both->rotateTimer,
                      here.shown.rotateTimer == here.before.rotateTimer ? stored.rotateTimer : here.shown.rotateTimer);
            stored = Reopen(*both);
            // Takes what is shown and not the merged page, since the workspace has not loaded the
            // other's edits. Compared with the merged page, they would look like changes undone
            // here.
            here.before = here.shown;
            here.set.clear();
            here.names.clear();
        }
    }
    // Keeps the test from passing on refusals alone, and the next line from never meeting one.
    EXPECT_GT(merged, asked);
    EXPECT_GT(asked, 0);
}
} // namespace
