/*
 * Moves the drawings of tabs between a loaded page set, its stored XML and a map by tab number,
 * and merges what two sides have drawn. Such a map can be taken from either form, brought up to
 * date with TakeEdits and put back with SetDrawings or WriteDrawings. Tabs are matched by number
 * alone. A tab without drawings has an entry too, so a missing key means that there is no such
 * tab.
 */
#include "model/PageDrawings.h"

#include "model/Page.h"

namespace
{
constexpr const char* kDrawings = "ToolDataCommand";

// Those of an older file are numbered as they are when it is read (model/Page.cpp).
template <class Visit>
void ForEachTab(const CXmlNode& set, Visit visit)
{
    // Only tabs without a number are counted: stored as 0, 7, 0 they are visited as 1, 7, 2.
    for (int last = 0; const CXmlNode& tab : set.SelectNodes("Pages/Pane/Modes/Param")) {
        const int number = tab.GetInt("Number");
        visit(number ? number : ++last, tab);
    }
}

void CutAttribute(CString& xml, const CString& name)
{
    // The space in front keeps a longer name with the same ending from matching.
    const CString head = " " + name + "=\"";
    for (std::size_t at = xml.find(head); at != CString::npos; at = xml.find(head, at))
        xml.erase(at, xml.find('"', at + head.size()) + 1 - at);
}
} // namespace

PageDrawings GetDrawings(const PageModel& set)
{
    PageDrawings drawings;
    for (const CPaneDescriptor* const tab : set.GetTabs())
        drawings[tab->number] = tab->toolData.GetText();
    return drawings;
}

std::vector<const CPaneDescriptor*> SetDrawings(PageModel& set, const PageDrawings& drawings)
{
    std::vector<const CPaneDescriptor*> changed;
    for (CPaneDescriptor* const tab : set.GetTabs()) {
        const auto found = drawings.find(tab->number);
        if (found == drawings.end() || found->second == tab->toolData.GetText()) continue;
        // The new CToolData is made from the text alone, so the symbol has to be carried over.
        const CString symbol = tab->toolData.GetSymbol();
        tab->toolData = CToolData(found->second);
        tab->toolData.SetSymbol(symbol);
        changed.push_back(tab);
    }
    return changed;
}

std::optional<PageDrawings> ReadDrawings(const CXmlNode& set)
{
    // No value means that the version differs; a set of this version without tabs gives an empty
    // map.
    if (set.GetInt("Version") != kPageVersion) return {};
    PageDrawings drawings;
    ForEachTab(set, [&](int number, const CXmlNode& tab) { drawings[number] = tab.GetAttribute(kDrawings); });
    return drawings;
}

bool WriteDrawings(CXmlNode set, PageDrawings drawings)
{
    if (set.GetInt("Version") != kPageVersion) return false;
    ForEachTab(set, [&](int number, CXmlNode tab) {
        const auto found = drawings.find(number);
        if (found == drawings.end()) return;
        if (tab.GetAttribute(kDrawings) != found->second) tab.SetAttribute(kDrawings, found->second);
        // What is left at the end found no tab. The others are written by then, so false does not
        // mean that the set is unchanged.
        drawings.erase(found);
    });
    SetCheckSum(set);
    return drawings.empty();
}

CString GetTextWithoutDrawings(const CXmlNode& set)
{
    CString text = set.ToText();
    // The checksum depends on the drawings and would betray a difference in them.
    for (const char* const name : {kDrawings, "CheckSum"})
        CutAttribute(text, name);
    return text;
}

PageDrawings TakeEdits(PageDrawings drawings, const PageDrawings& before, const PageDrawings& after)
{
    const auto has = [](const std::vector<CString>& all, const CString& drawing) {
        return std::ranges::find(all, drawing) != all.end();
    };
    for (auto& [tab, text] : drawings) {
        const auto former = before.find(tab), latter = after.find(tab);
        if (former == before.end() || latter == after.end() || former->second == latter->second) continue;
        const std::vector<CString> old = SplitDrawings(former->second), theirs = SplitDrawings(latter->second);
        std::vector<CString> own = SplitDrawings(text);
        // With A, B before, B, C after and A, B, D here, A goes, D stays and C is added: B, D, C.
        // A drawing altered on both sides counts as deleted and drawn anew, so both new forms
        // stay.
        std::erase_if(own, [&](const CString& drawing) { return has(old, drawing) && !has(theirs, drawing); });
        for (const CString& drawing : theirs)
            if (!has(old, drawing) && !has(own, drawing)) own.push_back(drawing);
        text = JoinDrawings(own);
    }
    return drawings;
}
