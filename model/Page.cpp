/*
 * Reads, checks, edits and writes a set of pages, in which pages hold places and places hold tabs.
 * Loading goes from PageModel::Load down through PageData and PagePane; each of them fills a fresh
 * object and moves it into place only once its content was accepted, so a refused file leaves the
 * old content as it was. Refuse logs the exact reason, while PageModel::Load sets the error code.
 * Saving takes the same way down and adds the check sum at the very end, because it is made from
 * the finished text.
 */
#include "model/Page.h"

#include "base/AppSettings.h"
#include "base/SysParam.h"
#include "core/CodePage.h"
#include "core/Log.h"
#include "core/Time.h"
#include "kyCommon/ErrorState.h"
#include "resources/texts/Pages.h"

namespace
{
constexpr int kFirstVersion = 100;
constexpr int kLastVersionWithoutSum = 102;
constexpr int kSyncIDs = 9;
constexpr int kUsualRotation = 3;

// Returns false so that a caller can log the reason and give up in one statement.
bool Refuse(const CString& reason)
{
    LogLine("Page refused: " + reason);
    return false;
}

// Older files say -1 where nothing was chosen.
bool IsIndex(int& index, std::size_t count)
{
    // Changes the caller's value as well. With no items the answer is still false, since 0 is not
    // below a count of 0.
    if (index == -1) index = 0;
    return index >= 0 && index < static_cast<int>(count);
}

void WriteFlag(CAttrSet& element, const char* name, bool flag)
{
    // A false flag leaves no attribute, so whoever reads it must take false as the default.
    if (flag) element.SetAttr(name, true);
}

void ReadRotation(const CAttrSet& element, const char* name, int& seconds)
{
    element.GetOptionalAttr(name, seconds, kUsualRotation);
    if (seconds < 1) seconds = kUsualRotation;
}

template <class T>
T* GetAt(const std::vector<Owned<T>>& items, int index)
{
    // An index out of range gives null, and many callers use this as their range check.
    return index >= 0 && index < static_cast<int>(items.size()) ? items[static_cast<std::size_t>(index)].get()
                                                                : nullptr;
}

int GetSyncID(const Owned<PagePane>& pane)
{
    // Only the active tab speaks for its place; the IDs of tabs in the background do not count.
    const CPaneDescriptor* const tab = pane->GetActiveTab();
    return tab ? tab->syncID : kNoSync;
}

// The first is written. A page may come from the other region.
constexpr std::array kSumCodePages = {"gb2312", "big5"};

// Older files have no numbers. Whoever reads one gives its tabs the same.
void NumberTabs(const PageModel& set)
{
    // Numbers that are neither 0 nor taken stay. 0, 2, 0 become 1, 2, 3: the third tab tries 2,
    // finds it taken and goes on. The outcome depends on nothing but the stored numbers and the
    // order of the tabs.
    std::set<int> taken;
    for (int last = 0; CPaneDescriptor* const tab : set.GetTabs())
        while (tab->number == 0 || !taken.insert(tab->number).second)
            tab->number = ++last;
}

bool HasValidSum(const CAttrSet& root)
{
    const CString sum = root.GetNode().GetAttribute("CheckSum");
    const CString xml = root.GetNode().ToText();
    // The sum is made from bytes, and the same Chinese text has other bytes in each code page, so
    // one match is enough. A page without a sum does not pass.
    return !sum.empty() && std::ranges::any_of(kSumCodePages, [&](const char* codePage) {
        return sum == GetPageCheckSum(xml, codePage);
    });
}

bool IsReadable(const CAttrSet& root, PagePlace from)
{
    const int version = root.GetNode().GetInt("Version");
    if (version < kFirstVersion || version > kPageVersion) return Refuse(Format("version %d", version));
    // The sum matters from version 103 on, for the user's own pages, and while the setting asks
    // for it. Otherwise it is not even calculated.
    const bool needsSum = version > kLastVersionWithoutSum && from == PagePlace::User && GetAppSettings().checksPages;
    return !needsSum || HasValidSum(root) || Refuse("its check sum is wrong");
}
} // namespace

CString GetPageCheckSum(const CString& xml, const CString& codePage)
{
    // Counting starts behind the first '>', that is, after the start tag of the root. CheckSum is
    // an attribute of that tag, so setting it does not change the sum.
    const std::size_t start = xml.find('>');
    if (start == CString::npos) return {};
    std::uint32_t sum = 0;
    int count = 0;
    for (const char letter : ToCodePage(std::string_view(xml).substr(start + 1), codePage)) {
        // Blanks, line ends and quotes do not move the byte position either, so a different
        // indentation gives the same sum.
        if (std::string_view("\t\n\r \"'").find(letter) != std::string_view::npos) continue;
        // The sign fills the upper bytes: stored sums were made so.
        sum ^= static_cast<std::uint32_t>(static_cast<signed char>(letter)) << (8 * (count++ % 4));
    }
    // Four digits are the least, not the most: "ab" gives 6261, and "abcd" gives 64636261.
    return Format("%04x", sum);
}

// Call this last: a later change to the content of the set makes the stored sum wrong.
void SetCheckSum(CXmlNode set) { set.SetAttribute("CheckSum", GetPageCheckSum(set.ToText(), kSumCodePages.front())); }

// Null when the place has no tabs or the index is none of theirs.
CPaneDescriptor* PagePane::GetActiveTab() const { return GetAt(tabs, active); }

void PagePane::RenumberTabs()
{
    for (const Owned<CPaneDescriptor>& tab : tabs)
        tab->number = MakeTabNumber();
}

bool PagePane::Load(const CAttrSet& element, int version)
{
    PagePane pane;
    int count = -1;
    element.GetOptionalAttr("ModeNo", count, -1);
    if (count == -1) { // the element is the only tab itself
        if (!pane.tabs.emplace_back()->LoadModes(element, version)) return Refuse("a place without its content");
        *this = std::move(pane);
        return true;
    }

    int wanted = -1;
    element.GetOptionalAttr("Active", wanted, -1);
    // From here on the element is a list of tabs, and unlike the active page or place, an active
    // tab of -1 is refused.
    if (count < 1 || count > kMaxTabs) return Refuse(Format("a place with %d tabs", count));
    if (wanted < 0 || wanted >= count) return Refuse(Format("tab %d of %d is the active one", wanted, count));
    for (int index = 0; index < count; ++index) {
        CPaneDescriptor tab;
        const CAttrSet stored = element.FindChild("Modes", "Index", index);
        if (!stored || !tab.LoadModes(stored, version)) {
            // An unreadable tab costs only itself, and the count lets CountLostTabs report it. The
            // place is refused only when no tab is left.
            LogLine(Format("Tab %d of a page is unreadable and was left out", index));
            ++pane.lostTabs;
            continue;
        }
        // wanted counts the stored tabs, active the ones that were kept: if tab 0 is lost and tab
        // 1 is wanted, active becomes 0. If the wanted tab itself is lost, active keeps its
        // initial value.
        if (index == wanted) pane.active = static_cast<int>(pane.tabs.size());
        pane.tabs.emplace_back(std::make_unique<CPaneDescriptor>(std::move(tab)));
    }
    if (pane.tabs.empty()) return Refuse("a place without a readable tab");

    element.GetOptionalAttr("MultiSync", pane.multiSync, false);
    element.GetOptionalAttr("AssignTab", pane.assignTab, false);
    element.GetOptionalAttr("ShowTab", pane.showTab, false);
    element.GetOptionalAttr("Rotate", pane.rotate, false);
    element.GetOptionalAttr("ShowModeTB", pane.showModeBar, false);
    ReadRotation(element, "RotateTime", pane.rotateTime);
    // count is the stored number, so this holds even if just one of several tabs could be read.
    if (count > 1) pane.showTab = true;
    *this = std::move(pane);
    return true;
}

bool PagePane::Save(CAttrSet& element) const
{
    // Load would refuse a place whose active tab does not exist, so none is written.
    if (!GetActiveTab()) return false;
    element.SetAttr("ModeNo", static_cast<int>(tabs.size()));
    element.SetAttr("Active", active);
    WriteFlag(element, "MultiSync", multiSync);
    WriteFlag(element, "AssignTab", assignTab);
    WriteFlag(element, "ShowTab", showTab);
    WriteFlag(element, "Rotate", rotate);
    element.SetAttr("RotateTime", rotateTime);
    WriteFlag(element, "ShowModeTB", showModeBar);
    for (int index = 0; index < static_cast<int>(tabs.size()); ++index) {
        if (!GetAt(tabs, index)->SaveModes(element.FindChild("Modes", "Index", index), kPageVersion)) return false;
    }
    return true;
}

PagePane* PageData::GetPane(int index) const { return GetAt(panes, index); }

CPaneDescriptor* PageData::GetPagePaneInfo(int index) const
{
    const PagePane* const pane = GetPane(index);
    return pane ? pane->GetActiveTab() : nullptr;
}

CPageArea PageData::GetArea() const
{
    // While one place fills the page, the page follows its window and the places keep their rectangles.
    CSize whole = size;
    std::vector<CRect> places;
    for (const auto& pane : panes) {
        // A place without an active tab gets an empty rectangle, which makes the area invalid;
        // Load and Save depend on that.
        const CRect place = pane->GetActiveTab() ? pane->GetActiveTab()->rect : CRect();
        // The size grows but does not shrink: 800 by 600 with a place that reaches to 1000 on the
        // right gives 1000 by 600.
        whole = {std::max(whole.cx, place.right), std::max(whole.cy, place.bottom)};
        places.push_back(place);
    }
    return {whole, std::move(places)};
}

void PageData::SetFromArea(const CPageArea& area)
{
    size = area.GetSize();
    activePane = 0;
    // The former places go with all their tabs; each new one starts with a single fresh tab that
    // carries the rectangle.
    panes.clear();
    for (int index = 0; index < area.GetCount(); ++index) {
        const auto& pane = panes.emplace_back();
        pane->tabs.emplace_back()->rect = area.GetRect(index);
        pane->showTab = GetSysParam().hasPlaceTab;
    }
}

bool PageData::InsertPane(Owned<CPaneDescriptor> tab)
{
    // The tab was handed over by value, so on false it is gone unless the caller passed a copy.
    if (panes.size() >= kMaxPanes) return false;
    const auto& pane = panes.emplace_back();
    // The tab must bring its rectangle along, as nothing here finds room for it.
    pane->tabs.push_back(std::move(tab));
    pane->showTab = GetSysParam().hasPlaceTab;
    return true;
}

void PageData::RemovePane(int index)
{
    if (!GetPane(index)) return;
    panes.erase(panes.begin() + index);
    // The index may now be past the end: with the last of three places active, removing one leaves
    // index 2 invalid, and the first becomes active.
    if (!GetActivePane()) activePane = 0;
}

bool PageData::IsEmpty() const
{
    // A page without places counts as empty, but one with two or more does not, even if none of
    // its tabs shows anything.
    return panes.size() <= 1 && std::ranges::all_of(panes, [](const auto& pane) {
               return std::ranges::all_of(pane->tabs, [](const auto& tab) { return tab->mode == pane::None; });
           });
}

bool PageData::IsOnePicture() const { return Find(content, "Warrant") >= 0 || Find(content, "Preferred") >= 0; }

int PageData::CountPageTabs() const
{
    std::size_t count = 0;
    for (const auto& pane : panes)
        count += pane->tabs.size();
    return static_cast<int>(count);
}

int PageData::FindFreeSyncID() const
{
    // Gives the lowest of 0 to 8 that no active tab bears: with 0 and 2 in use, it is 1.
    for (int id = 0; id < kSyncIDs; ++id) {
        if (std::ranges::find(panes, id, GetSyncID) == panes.end()) return id;
    }
    return kNoSync;
}

void PageData::ClearLoneSyncIDs()
{
    for (const auto& pane : panes) {
        // An ID that one active tab bears alone joins it to nothing. Clearing it inside the loop
        // does not disturb the later counts, because no other active tab has it.
        if (std::ranges::count(panes, GetSyncID(pane), GetSyncID) == 1 && pane->GetActiveTab())
            pane->GetActiveTab()->syncID = kNoSync;
    }
}

bool PageData::Load(const CAttrSet& element, int version)
{
    PageData page;
    int count = 0;
    CAttrSet values = element.GetChild("Param");
    values.GetAttr("Size", page.size);
    values.GetAttr("Active", page.activePane);
    values.GetAttr("PaneNo", count);
    values.GetOptionalAttr("Zoom", page.zoom, false);
    values.GetOptionalAttr("Inherit", page.inherit, 0);
    values.GetOptionalAttr("Name", page.name, {});
    values.GetOptionalAttr("ShowCrossLine", page.showCrossLine, true);
    const CAttrSet rules = element.GetChild("PageRule");
    rules.GetOptionalAttr("Content", page.content, {});
    rules.GetOptionalAttr("SplitData", page.splitData, {});
    rules.GetOptionalAttr("LinkAddr", page.linkAddr, {});
    // Asked once for the three required values, so they must all be read through this same object
    // before.
    if (!values.IsComplete()) return Refuse("a page lacks its size, its active place or how many places it has");
    if (count < 1 || count > kMaxPanes) return Refuse(Format("a page with %d places", count));

    for (int index = 0; index < count; ++index) {
        const CAttrSet stored = element.FindChild("Pane", "Index", index);
        if (!stored) return Refuse(Format("place %d of %d is missing", index, count));
        // version is a local copy. Once raised, it also holds for the places that follow and is
        // what fileVersion keeps.
        if (version == 104 && stored.GetNode().FindAttribute("ShowTab")) version = 105;
        if (!page.panes.emplace_back()->Load(stored, version)) return false;
    }
    if (!IsIndex(page.activePane, page.panes.size())) return Refuse("the active place is none of the page's");
    if (page.size.cx < 1 || page.size.cy < 1) return Refuse("a page without room");
    // GetArea has already widened the page to the right and bottom edges of its places, so what
    // fails here is mostly a place without room or one that starts outside.
    if (!page.GetArea().IsValid()) return Refuse("places without room or in no page");
    // The stored size may be less than what the places reach, so the widened one is taken over.
    page.size = page.GetArea().GetSize();
    for (const auto& pane : page.panes) { // tabs in the background may have been left behind by a new division
        for (const auto& tab : pane->tabs) {
            // The rectangle of the active tab has just passed the check as part of the area, so it
            // can stand in for one that does not fit.
            if (!CPageArea(page.size, {tab->rect}).IsValid()) tab->rect = pane->GetActiveTab()->rect;
        }
    }
    page.fileVersion = version;
    *this = std::move(page);
    return true;
}

bool PageData::Save(CAttrSet& element) const
{
    // The same conditions as in Load, so that a page that it would refuse is not written.
    if (!GetActivePane() || !GetArea().IsValid()) return false;
    CAttrSet values = element.GetChild("Param");
    values.SetAttr("Size", GetArea().GetSize());
    values.SetAttr("Active", activePane);
    values.SetAttr("PaneNo", static_cast<int>(panes.size()));
    values.SetAttr("Zoom", zoom);
    values.SetAttr("Inherit", inherit);
    if (!name.empty()) values.SetAttr("Name", name);
    values.SetAttr("ShowCrossLine", showCrossLine);
    if (!content.empty()) element.GetChild("PageRule").SetAttr("Content", content);
    if (!splitData.empty()) element.GetChild("PageRule").SetAttr("SplitData", splitData);
    if (!linkAddr.empty()) element.GetChild("PageRule").SetAttr("LinkAddr", linkAddr);
    for (int index = 0; index < static_cast<int>(panes.size()); ++index) {
        CAttrSet stored = element.FindChild("Pane", "Index", index);
        // On failure the element is left partly filled, and the caller must not use it.
        if (!GetPane(index)->Save(stored)) return false;
    }
    return true;
}

PageData* PageModel::GetPage(int index) const { return GetAt(pages, index); }

void PageModel::InsertPage(int index, Owned<PageData> page)
{
    // The page may be a copy, whose tabs still bear the numbers of the original.
    for (const Owned<PagePane>& place : page->panes)
        place->RenumberTabs();
    // The page goes behind the one at index, so 1 puts it at position 2. An index that is no page,
    // such as -1, puts it at the end.
    pages.insert(GetPage(index) ? pages.begin() + index + 1 : pages.end(), std::move(page));
}

void PageModel::DeletePage(int index)
{
    // current is not adapted, so the caller has to see that it names a page that is left; Save
    // fails otherwise.
    if (GetPage(index)) pages.erase(pages.begin() + index);
}

void PageModel::RenamePages(const CString& from, const CString& to)
{
    for (const Owned<PageData>& page : pages)
        if (page->name == from) page->name = to;
}

bool PageModel::AreAllPagesEmpty() const
{
    return std::ranges::all_of(pages, [](const auto& page) { return page->IsEmpty(); });
}

std::vector<CPaneDescriptor*> PageModel::GetTabs() const
{
    // The pages go on owning the tabs, so a pointer is good only as long as its tab exists. The
    // order, by page, place and tab, is the one that NumberTabs counts in.
    std::vector<CPaneDescriptor*> tabs;
    for (const Owned<PageData>& page : pages) {
        for (const Owned<PagePane>& place : page->panes)
            std::ranges::transform(place->tabs, std::back_inserter(tabs), &Owned<CPaneDescriptor>::get);
    }
    return tabs;
}

int PageModel::CountTabs() const { return static_cast<int>(GetTabs().size()); }

int PageModel::CountLostTabs() const
{
    int count = 0;
    for (const auto& page : pages) {
        for (const auto& pane : page->panes)
            count += pane->lostTabs;
    }
    return count;
}

bool PageModel::CheckTabLimit(int added) const
{
    // Tabs in the background count too. Exactly kMaxTabs still passes, and the error code is set
    // only on refusal.
    if (CountTabs() + added <= kMaxTabs) return true;
    kySetErrCode(text::CannotAdd, kMaxTabs);
    return false;
}

bool PageModel::HasPageNamed(const CString& name) const
{
    return std::ranges::any_of(pages, [&](const auto& page) { return page->name == name; });
}

bool PageModel::Load(const CAttrSet& root, PagePlace from, const ListManagers& managers)
{
    PageModel loaded;
    // Kept in a variable because the lists must be registered before Read, yet not for a set that
    // is refused already.
    const bool isReadable = IsReadable(root, from);
    if (isReadable) RegisterPageLists(root, managers); // the settings of its panes look for them
    if (!isReadable || !loaded.Read(root, from)) {
        // A version above kPageVersion gets its own message; every other reason is told as a bad
        // file and is found in the log.
        kySetErrCode(root.GetNode().GetInt("Version") > kPageVersion ? text::PageOfNewerVersion : text::BadPageFile);
        return false;
    }
    // Done once all pages are read, because the numbers must be unique across the whole set.
    NumberTabs(loaded);
    *this = std::move(loaded);
    return true;
}

// Fills this object as it goes and leaves it half filled on failure, which is why Load calls it on
// a new one.
bool PageModel::Read(const CAttrSet& root, PagePlace from)
{
    const int version = root.GetNode().GetInt("Version");
    root.GetOptionalAttr("ShowTab", showTab, false);
    root.GetOptionalAttr("Lock", lock, false);
    root.GetOptionalAttr("System", system, false);
    root.GetOptionalAttr("SyncSymbol", syncSymbol, false);
    root.GetOptionalAttr("Rotate", rotate, false);
    ReadRotation(root, "RotateTimer", rotateTimer);
    // Must follow the reading of "System", since it overrides the stored value.
    if (from == PagePlace::Package) system = true;

    int count = -1;
    root.GetOptionalAttr("PageNo", count, -1);
    if (count == -1) return pages.emplace_back()->Load(root, version); // the element is the only page itself
    for (int index = 0; index < count; ++index) {
        const CAttrSet stored = root.FindChild("Pages", "Index", index);
        if (!stored) return Refuse(Format("page %d of %d is missing", index, count));
        if (!pages.emplace_back()->Load(stored, version)) return false;
    }
    root.GetOptionalAttr("Active", current, -1);
    // A missing "Active" means the first page. A count of 0 skips the loop and is refused here, as
    // no index fits an empty set.
    return IsIndex(current, pages.size()) || Refuse("the current page is none of the set's");
}

bool PageModel::Save(CAttrSet& root, PagePlace to, const ListManagers& managers) const
{
    if (!GetCurrentPage()) return false;
    root.SetAttr("Version", kPageVersion);
    if (to == PagePlace::Package) root.SetAttr("FileDate", CTime::GetCurrentTime().GetDate());
    root.SetAttr("PageNo", static_cast<int>(pages.size()));
    root.SetAttr("Active", current);
    WriteFlag(root, "ShowTab", showTab);
    WriteFlag(root, "Lock", lock);
    WriteFlag(root, "System", system);
    WriteFlag(root, "SyncSymbol", syncSymbol);
    WriteFlag(root, "Rotate", rotate);
    root.SetAttr("RotateTimer", rotateTimer);
    for (int index = 0; index < static_cast<int>(pages.size()); ++index) {
        // A copy with tabs of its own, so clearing the tool data for a package leaves the open
        // page untouched.
        PageData page = *GetPage(index);
        if (to == PagePlace::Package) {
            for (const auto& pane : page.panes)
                for (const auto& tab : pane->tabs)
                    tab->toolData = CToolData();
        }
        CAttrSet stored = root.FindChild("Pages", "Index", index);
        if (!page.Save(stored)) return false;
        // The lists go into the element of their page, and before the sum is taken, which covers
        // them too.
        if (to == PagePlace::User) WritePageLists(stored, page, managers);
    }
    SetCheckSum(root.GetNode());
    return true;
}
