#include "model/PageDrawings.h"

#include "model/Page.h"

namespace
{
constexpr const char* kDrawings = "ToolDataCommand";

using Place = PageDrawings::key_type;

template <class Visit>
void ForEachTab(const PageModel& set, Visit visit)
{
    for (int page = 0; const PageData* const shown = set.GetPage(page); ++page) {
        for (int place = 0; const PagePane* const pane = shown->GetPane(place); ++place) {
            for (int tab = 0; tab < std::ssize(pane->tabs); ++tab)
                visit(Place{page, place, tab}, *pane->tabs[tab]);
        }
    }
}

template <class Visit>
void ForEachTab(const CXmlNode& set, Visit visit)
{
    const auto number = [](const CXmlNode& node) { return node.GetInt("Index"); };
    for (const CXmlNode& page : set.GetChildren("Pages")) {
        for (const CXmlNode& pane : page.GetChildren("Pane")) {
            for (const CXmlNode& tab : pane.GetChildren("Modes"))
                visit(Place{number(page), number(pane), number(tab)}, tab.SelectSingleNode("Param"));
        }
    }
}

CString TextOf(const PageDrawings& drawings, const Place& place)
{
    const auto found = drawings.find(place);
    return found == drawings.end() ? CString() : found->second;
}

void CutAttribute(CString& xml, const CString& name)
{
    const CString head = " " + name + "=\"";
    for (std::size_t at = xml.find(head); at != CString::npos; at = xml.find(head, at))
        xml.erase(at, xml.find('"', at + head.size()) + 1 - at);
}
} // namespace

PageDrawings GetDrawings(const PageModel& set)
{
    PageDrawings drawings;
    ForEachTab(set, [&](const Place& place, const CPaneDescriptor& tab) { drawings[place] = tab.toolData.GetText(); });
    return drawings;
}

std::vector<const CPaneDescriptor*> SetDrawings(PageModel& set, const PageDrawings& drawings)
{
    std::vector<const CPaneDescriptor*> changed;
    ForEachTab(set, [&](const Place& place, CPaneDescriptor& tab) {
        const CString text = TextOf(drawings, place), symbol = tab.toolData.GetSymbol();
        if (text == tab.toolData.GetText()) return;
        tab.toolData = CToolData(text);
        tab.toolData.SetSymbol(symbol);
        changed.push_back(&tab);
    });
    return changed;
}

PageTabs GetTabs(const PageModel& set)
{
    PageTabs tabs;
    ForEachTab(set, [&](const Place&, const CPaneDescriptor& tab) { tabs.push_back(&tab); });
    return tabs;
}

PageDrawings FollowTabs(const PageDrawings& drawings, const PageTabs& former, const PageModel& set)
{
    if (drawings.size() != former.size()) return drawings; // somebody else has divided the stored set anew
    std::map<const CPaneDescriptor*, CString> texts;
    for (auto tab = former.begin(); const auto& [place, text] : drawings)
        texts[*tab++] = text;
    PageDrawings moved;
    ForEachTab(set, [&](const Place& place, const CPaneDescriptor& tab) {
        if (const auto found = texts.find(&tab); found != texts.end()) moved[place] = found->second;
    });
    return moved;
}

std::optional<PageDrawings> ReadDrawings(const CXmlNode& set)
{
    if (set.GetInt("Version") != kPageVersion) return {};
    PageDrawings drawings;
    ForEachTab(set, [&](const Place& place, const CXmlNode& tab) { drawings[place] = tab.GetAttribute(kDrawings); });
    return drawings;
}

bool WriteDrawings(CXmlNode set, PageDrawings drawings)
{
    if (set.GetInt("Version") != kPageVersion) return false;
    ForEachTab(set, [&](const Place& place, CXmlNode tab) {
        const CString text = TextOf(drawings, place);
        if (tab.GetAttribute(kDrawings) != text) tab.SetAttribute(kDrawings, text);
        drawings.erase(place);
    });
    SetCheckSum(set);
    return drawings.empty();
}

CString GetTextWithoutDrawings(const CXmlNode& set)
{
    CString text = set.ToText();
    for (const char* const name : {kDrawings, "CheckSum"})
        CutAttribute(text, name);
    return text;
}

// One that is on another tab now, because the places were rearranged, is neither new nor deleted. And none is deleted
// because its tab was closed.
PageDrawings TakeEdits(PageDrawings drawings, const PageDrawings& before, const PageDrawings& after)
{
    if (before == after) return drawings;
    const bool hasSameTabs = before.size() == after.size();
    std::map<CString, int> added; // less than none: deleted
    for (const auto& [sign, all] : {std::pair(1, &after), std::pair(-1, &before)}) {
        for (const auto& [place, text] : *all) {
            for (const CString& drawing : SplitDrawings(text))
                added[drawing] += sign;
        }
    }
    for (const auto& [place, text] : after)
        drawings.try_emplace(place);
    for (auto& [place, text] : drawings) {
        const std::vector<CString> theirs = SplitDrawings(TextOf(after, place));
        const auto has = [](const std::vector<CString>& all, const CString& drawing) {
            return std::ranges::find(all, drawing) != all.end();
        };
        std::vector<CString> own = SplitDrawings(text);
        std::erase_if(
            own, [&](const CString& drawing) { return hasSameTabs && added[drawing] < 0 && !has(theirs, drawing); });
        for (const CString& drawing : theirs)
            if (added[drawing] > 0 && !has(own, drawing)) own.push_back(drawing);
        text = JoinDrawings(own);
    }
    return drawings;
}
