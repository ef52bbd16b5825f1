/*
 * Keeps the table from page numbers to links and titles, fed by two sources, and stores the user's
 * part in PageNo.xml. A lookup asks first_ before second_, so an entry of the second source shows
 * only where the first has none. User numbers live in first_ beside the system's and are told
 * apart by range alone, which is why each clearing tests the number. LoadFromFolder comes before
 * Save, as it sets the file to work on. Companion pages are a separate map, found by a shortened
 * link.
 */
#include "model/PageNumbers.h"

#include "base/Placeholders.h"

namespace
{
constexpr std::array kReserved = {891, 893, 895, 981, 983, 985};

bool IsUserNumber(int number) { return number >= kFirstUserPageNumber && number < kPageNumberCount; }

// "Stocks" of "C:\User\Page\Stocks.kyp".
CString GetFileTitle(const CString& link)
{
    const int slash = ReverseFind(link, "\\");
    if (slash < 0) return link;
    const CString name = Mid(link, slash + 1);
    // The first dot counts: "My.Page.kyp" gives "My".
    const int dot = Find(name, ".");
    return dot < 0 ? name : Left(name, dot);
}

// Of a web page the query counts, without the symbol in "b"; of others what stands before the symbol.
CString ToCompanionKey(const CString& link)
{
    const CString scheme = MakeUpper(link.substr(0, link.find(':')));
    if (scheme != "HTTP" && scheme != "HTTPS") {
        const CString key = link.substr(0, link.find(';'));
        return key.substr(0, key.find_last_not_of('?') + 1);
    }
    CString key = link.substr(link.find('?') + 1);
    key.resize(std::min(key.size(), MakeUpper(key).find(";ZELKHELP")));
    if (const std::size_t symbol = key.find("&b="); symbol != CString::npos)
        key.erase(symbol, key.find('&', symbol + 1) - symbol);
    return key;
}
} // namespace

bool IsReservedNumber(int number) { return std::ranges::find(kReserved, number) != kReserved.end(); }

const CPageNoTable::Entry* CPageNoTable::FindEntry(int number) const
{
    for (const Entries* entries : {&first_, &second_})
        if (const auto found = entries->find(number); found != entries->end()) return &found->second;
    return nullptr;
}

bool CPageNoTable::GetEntry(int number, CString& link, CString& title) const
{
    const Entry* const entry = FindEntry(number);
    // When there is no entry, link and title keep what the caller had in them.
    if (entry) std::tie(link, title) = std::tie(entry->link, entry->title);
    return entry != nullptr;
}

const CString& CPageNoTable::GetLink(int number) const
{
    static const CString none;
    const Entry* const entry = FindEntry(number);
    return entry ? entry->link : none;
}

void CPageNoTable::Set(Entries& entries, int number, const CString& link, const CString& title)
{
    // An empty link removes the entry, so whatever number is found has a link.
    if (link.empty()) entries.erase(number);
    else entries.insert_or_assign(number, Entry{link, title});
}

void CPageNoTable::SetSystemEntry(int number, const CString& link, const CString& title)
{
    if (number >= 0 && number < kFirstUserPageNumber) Set(first_, number, link, title);
}

void CPageNoTable::SetSecondEntry(int number, const CString& link, const CString& title)
{
    // User numbers are allowed here too; the user's own entry hides such a one.
    if (number >= 0 && number < kPageNumberCount) Set(second_, number, link, title);
}

void CPageNoTable::ClearSystemEntries()
{
    std::erase_if(first_, [](const auto& entry) { return !IsUserNumber(entry.first); });
}

void CPageNoTable::ClearSecondSource()
{
    companionKeys_.clear();
    // Entries at user numbers outlast the clearing, except the reserved ones.
    std::erase_if(second_,
                  [](const auto& entry) { return !IsUserNumber(entry.first) || IsReservedNumber(entry.first); });
}

void CPageNoTable::SetCompanionKey(const CString& link, const CString& page)
{
    if (!page.empty()) companionKeys_.insert_or_assign(ToCompanionKey(link), page);
}

const CString& CPageNoTable::GetCompanionKey(const CString& link) const
{
    static const CString none;
    // With no keys at all nothing can be found, so the link need not be shortened.
    const auto found = companionKeys_.find(companionKeys_.empty() ? link : ToCompanionKey(link));
    return found != companionKeys_.end() ? found->second : none;
}

bool CPageNoTable::HasUserEntry(int number) const { return IsUserNumber(number) && first_.contains(number); }

int CPageNoTable::FirstFreeUserNumber() const
{
    for (int number = kFirstUserPageNumber; number < kPageNumberCount; ++number) {
        // Only first_ is asked: a number that just the second source fills counts as free.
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
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = file_.Load(folder_ + "\\PageNo.xml", trouble);
    // Also done when loading failed, so that the numbers of a former folder do not stay.
    Read(root);
    return static_cast<bool>(root);
}

void CPageNoTable::Read(const CXmlNode& root)
{
    std::erase_if(first_, [](const auto& entry) { return IsUserNumber(entry.first); });
    // A page without an ID gets -1, which SetUserEntry refuses.
    for (const CXmlNode& page : root.GetChildren("Page"))
        SetUserEntry(page.GetInt("ID", -1), ExpandPlaceholders(page.GetAttribute("URL")));
    file_.Know(Describe());
}

CXmlNode CPageNoTable::Describe() const
{
    CXmlNode root = MakeXml("Configuration");
    for (int number = kFirstUserPageNumber; number < kPageNumberCount; ++number) {
        CXmlNode page = root.AppendChild("Page");
        page.SetAttribute("ID", number);
        // HasUserEntry has to be asked, since GetLink would also give a link of the second source,
        // and that would be stored as the user's. Free numbers are written with an empty URL,
        // which removes the entry when read.
        page.SetAttribute("URL", HasUserEntry(number) ? CollapsePlaceholders(GetLink(number)) : "");
    }
    return root;
}

bool CPageNoTable::Save()
{
    const CXmlNode root = Describe();
    // After a failure the table in memory stays as it is; after success it is rebuilt from what
    // was saved.
    if (!file_.Save(root)) return false;
    Read(root);
    return true;
}

CPageNoTable& GetPageNumbers()
{
    static CPageNoTable numbers;
    return numbers;
}
