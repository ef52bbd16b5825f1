/*
 * Keeps the list of named styles in step with one XML file. Load replaces the list in memory, from
 * the customer's own file if there is one, otherwise from the system's. Save writes the whole list
 * in its present order, so whoever changes the vector has to call it afterwards.
 */
#include "ta/settings/KChartStyleStore.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "kyUtil/UserFile.h"

namespace
{
constexpr int kFileVersion = 1;
constexpr const char* kSystemFile = "System\\ChartStyle.xml"; // the sets that a new customer starts with

CString GetPath() { return GetUserDataFolder() + "\\ChartStyle.xml"; }

auto IsNamed(const CString& name)
{
    return [&name](const KChartStyle& style) { return CompareNoCase(style.name, name) == 0; };
}
} // namespace

FileTrouble CKChartStyleStore::Load()
{
    styles.clear();
    FileTrouble trouble = FileTrouble::None;
    const bool isOwn = FileExists(GetPath());
    const CXmlNode root = LoadUserFile(isOwn ? GetPath() : kSystemFile, kFileVersion, trouble);
    if (!root) return trouble;

    const int count = root.GetInt("ModeNo");
    // The stored count has to match the elements present and stay within kMostStyles. If it does
    // not, the loop still takes what it can.
    bool isWhole = root.GetName() == "Mode" && count == std::ssize(root.GetChildren("Modes")) && count <= kMostStyles;
    for (int index = 0; index < std::min(count, kMostStyles); ++index) {
        CAttrSet element = CAttrSet(root, CAttrSet::Use::Read).FindChild("Modes", "Index", index);
        KChartStyle style{.name = element.GetNode().GetAttribute("StrKey")};
        element.GetAttr("BCheck", style.isInMenu);
        // Contains sees only the styles taken so far: of "Day" and "day", the first is kept.
        const bool isNamed = !style.name.empty() && !Contains(style.name);
        if (!style.settings.LoadStyle(element) || !isNamed) isWhole = false;
        if (isNamed) styles.push_back(std::move(style));
    }
    // A newer file is not rewritten, nor is a faulty system file.
    if (isWhole || !isOwn || trouble == FileTrouble::Newer) return trouble;
    // The list replaces the damaged file only if KeepAside has returned a path for the old one.
    if (!KeepAside(GetPath()).empty()) Save();
    return FileTrouble::Damaged;
}

bool CKChartStyleStore::Save() const
{
    CAttrSet root(MakeXml("Mode"), CAttrSet::Use::Write);
    root.SetAttr("ModeNo", GetCount());
    for (int index = 0; index < GetCount(); ++index) {
        CAttrSet element = root.FindChild("Modes", "Index", index);
        element.SetAttr("StrKey", styles[index].name);
        element.SetAttr("BCheck", styles[index].isInMenu);
        styles[index].settings.SaveStyle(element);
    }
    return SaveXmlFile(GetPath(), root.GetNode(), kFileVersion);
}

int CKChartStyleStore::CountChecked() const
{
    return static_cast<int>(std::ranges::count_if(styles, &KChartStyle::isInMenu));
}

// The pointer leads into the vector, so adding or removing styles invalidates it.
KChartStyle* CKChartStyleStore::Find(const CString& name)
{
    const auto found = std::ranges::find_if(styles, IsNamed(name));
    return found == styles.end() ? nullptr : &*found;
}

bool CKChartStyleStore::Contains(const CString& name) const { return std::ranges::any_of(styles, IsNamed(name)); }

void CKChartStyleStore::Add(const CString& name, const CKChartModeData& settings)
{
    // Counted before the new style is in the list: with 19 in the menu it joins them, with 20 it
    // does not.
    KChartStyle& added = styles.emplace_back(name, CountChecked() < kMostInMenu, settings);
    added.settings.SetCompareSymbolAll({}); // is the pane's
}
