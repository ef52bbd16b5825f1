#include "model/PageNumbers.h"

#include "base/Placeholders.h"
#include "core/File.h"
#include "core/Xml.h"

namespace
{
constexpr int kVersion = 1;
constexpr std::array kReserved = {891, 893, 895, 981, 983, 985};

bool IsUserNumber(int number) { return number >= kFirstUserPageNumber && number < kPageNumberCount; }

CString GetPath(const CString& folder) { return folder + "\\PageNo.xml"; }

// "Stocks" of "C:\User\Page\Stocks.kyp".
CString GetFileTitle(const CString& link)
{
    const int slash = ReverseFind(link, "\\");
    if (slash < 0) return link;
    const CString name = Mid(link, slash + 1);
    const int dot = Find(name, ".");
    return dot < 0 ? name : Left(name, dot);
}
} // namespace

bool IsReservedNumber(int number) { return std::ranges::find(kReserved, number) != kReserved.end(); }

bool CPageNoTable::GetEntry(int number, CString& link, CString& title) const
{
    for (const Entries* entries : {&first_, &second_}) {
        const auto found = entries->find(number);
        if (found == entries->end()) continue;
        link = found->second.link;
        title = found->second.title;
        return true;
    }
    return false;
}

void CPageNoTable::Set(Entries& entries, int number, const CString& link, const CString& title)
{
    if (link.empty()) entries.erase(number);
    else entries.insert_or_assign(number, Entry{link, title});
}

void CPageNoTable::SetSystemEntry(int number, const CString& link, const CString& title)
{
    if (number >= 0 && number < kFirstUserPageNumber) Set(first_, number, link, title);
}

void CPageNoTable::SetSecondEntry(int number, const CString& link, const CString& title)
{
    if (number >= 0 && number < kPageNumberCount) Set(second_, number, link, title);
}

void CPageNoTable::ClearSystemEntries()
{
    std::erase_if(first_, [](const auto& entry) { return !IsUserNumber(entry.first); });
}

void CPageNoTable::ClearSecondSource()
{
    std::erase_if(second_,
                  [](const auto& entry) { return !IsUserNumber(entry.first) || IsReservedNumber(entry.first); });
}

bool CPageNoTable::HasUserEntry(int number) const { return IsUserNumber(number) && first_.contains(number); }

int CPageNoTable::FirstFreeUserNumber() const
{
    for (int number = kFirstUserPageNumber; number < kPageNumberCount; ++number) {
        if (!first_.contains(number)) return number;
    }
    return -1;
}

void CPageNoTable::SetUserEntry(int number, const CString& link)
{
    if (IsUserNumber(number)) Set(first_, number, link, GetFileTitle(link));
}

bool CPageNoTable::LoadFromFolder(const CString& folder)
{
    folder_ = folder;
    std::erase_if(first_, [](const auto& entry) { return IsUserNumber(entry.first); });
    const CXmlNode root = LoadXmlFile(GetPath(folder_), kVersion);
    for (const CXmlNode& page : root.GetChildren("Page"))
        SetUserEntry(page.GetInt("ID", -1), ExpandPlaceholders(page.GetAttribute("URL")));
    return static_cast<bool>(root);
}

bool CPageNoTable::Save() const
{
    CXmlNode root = MakeXml("Configuration");
    for (int number = kFirstUserPageNumber; number < kPageNumberCount; ++number) {
        const auto found = first_.find(number);
        CXmlNode page = root.AppendChild("Page");
        page.SetAttribute("ID", number);
        page.SetAttribute("URL", found == first_.end() ? CString() : CollapsePlaceholders(found->second.link));
    }
    return SaveXmlFile(GetPath(folder_), root, kVersion);
}

CPageNoTable& GetPageNumbers()
{
    static CPageNoTable numbers;
    return numbers;
}
