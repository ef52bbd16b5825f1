#include "frame/AutoPlayList.h"

#include "core/Xml.h"

#include <algorithm>

namespace
{
constexpr int kVersion = 1;

CString GetPath(const CString& folder) { return folder + "\\AutoPlayList.xml"; }
} // namespace

CAutoPlayList CAutoPlayList::Load(const CString& folder)
{
    CAutoPlayList list;
    for (const CXmlNode& item : LoadXmlFile(GetPath(folder), kVersion).GetChildren("Item")) {
        if (item.GetAttribute("Url").empty()) continue;
        list.entries.push_back({
            .link = item.GetAttribute("Url"),
            .title = item.GetAttribute("Title"),
            .seconds = std::clamp(item.GetInt("Second"), 1, kLongestTime),
        });
    }
    return list;
}

bool CAutoPlayList::Save(const CString& folder) const
{
    CXmlNode root = MakeXml("AutoPlay");
    for (const Entry& entry : entries) {
        CXmlNode item = root.AppendChild("Item");
        item.SetAttribute("Url", entry.link);
        item.SetAttribute("Title", entry.title);
        item.SetAttribute("Second", entry.seconds);
    }
    return SaveXmlFile(GetPath(folder), root, kVersion);
}
