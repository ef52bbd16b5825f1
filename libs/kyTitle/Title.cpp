/*
 * Manages named sets of quote columns, each with an ID, a cycle time and columns of one or more
 * field numbers. The working list is built in layers: shipped sets first, then the customer's
 * file, which replaces sets of the same ID or appends new ones. Init must come first, since it
 * sets the folder and loads the field names. Saving writes just what differs from the shipped
 * sets, and adding a set rereads the file beforehand to keep another program's edits.
 */
#include "kyTitle/ShippedTitles.h"

#include "core/Cipher.h"
#include "core/Xml.h"
#include "kyRcFile/RcFile.h"
#include "kyUtil/UserFile.h"
#include "resources/texts/Lists.h"

#include <map>

namespace
{
constexpr const char* kFileName = "\\TitleList.xml";
constexpr const char* kDefaultTitle = "_1";
constexpr int kVersion = 1;

// "48" or "78/79"; anything else gives no field.
KYTitleField ReadColumn(const CString& text)
{
    KYTitleField column;
    auto value = column.values.begin();
    for (const CString& number : Split(text, "/")) {
        const int field = ToInt(number);
        // The place advances only for a usable number, so "0/79" puts 79 first. Numbers beyond the
        // available places are dropped.
        if (field > 0 && value != column.values.end()) *value++ = field;
    }
    return column;
}

// Reverses ReadColumn: unused places hold no positive number and are skipped, so a single field
// gives "48" without a slash.
CString WriteColumn(const KYTitleField& column)
{
    std::vector<CString> numbers;
    for (const int field : column.values) {
        if (field > 0) numbers.push_back(std::to_string(field));
    }
    return Join(numbers, "/");
}

CKYTitle ReadTitle(const CXmlNode& node)
{
    return {
        node.GetAttribute("ID"), node.GetAttribute("Name"), node.GetInt("CycleTime", 10), node.GetAttribute("Fields")};
}

std::vector<CKYTitle> ReadTitles(const CXmlNode& root)
{
    std::vector<CKYTitle> titles;
    for (const CXmlNode& node : root.GetChildren("Title"))
        titles.push_back(ReadTitle(node));
    return titles;
}

// Reads the resource anew on each call, so the result does not depend on what was changed in
// memory.
std::vector<CKYTitle> GetShippedTitles()
{
    CString contents;
    kyRcLoadFile("titles.xml", contents);
    return ReadTitles(ReadXml(contents));
}

// A template so that it serves const and changeable lists alike. It dereferences each entry, so
// the list must hold no null pointers.
template <class Titles>
auto FindTitle(Titles& titles, const CString& id)
{
    return std::ranges::find_if(titles, [&](const auto& title) { return title->GetID() == id; });
}
} // namespace

std::optional<CKYTitle> GetShippedTitle(const CString& id)
{
    const std::vector<CKYTitle> shipped = GetShippedTitles();
    const auto title = std::ranges::find(shipped, id, &CKYTitle::GetID);
    // Returns a copy, since the vector it was found in ends with this call.
    return title == shipped.end() ? std::optional<CKYTitle>() : *title;
}

// A cycle time below 1 is raised to 1, whatever the file or the caller gives.
CKYTitle::CKYTitle(CString id, CString name, int cycleTime, const CString& fields)
    : id_(std::move(id)), name_(std::move(name)), cycleTime_(std::max(cycleTime, 1))
{
    ChangeTitleField(fields);
}

bool CKYTitle::GetTitleField(int index, KYTitleField& field) const
{
    // On a bad index the caller's field stays as it was.
    if (index < 0 || index >= GetCount()) return false;
    field = fields_[static_cast<std::size_t>(index)];
    return true;
}

CString CKYTitle::GetFieldList() const
{
    std::vector<CString> columns;
    for (const KYTitleField& column : fields_)
        columns.push_back(WriteColumn(column));
    return Join(columns, ",");
}

// Commas separate columns and slashes the fields within one: "2,48,78/79" gives three columns. A
// column without a usable number is left out, so "2,0,48" gives two and the indexes have no gaps.
void CKYTitle::ChangeTitleField(const CString& fields)
{
    fields_.clear();
    for (const CString& text : Split(fields, ",")) {
        const KYTitleField column = ReadColumn(text);
        if (column != KYTitleField()) fields_.push_back(column);
    }
}

// What quote fields are called. It comes with the program.
struct CKYTitleMgr::FieldTable {
    struct Group {
        int id;
        CString name;
        std::vector<int> fields;
    };
    std::map<int, CString> names;
    std::vector<Group> groups;

    FieldTable()
    {
        CString contents;
        kyRcLoadFile("fields.xml", contents);
        for (const CXmlNode& node : ReadXml(contents).GetChildren("Group")) {
            Group group{node.GetInt("ID"), node.GetAttribute("Name"), {}};
            for (const CXmlNode& field : node.GetChildren("Field")) {
                group.fields.push_back(field.GetInt("ID"));
                // emplace keeps the first name when a field appears in several groups.
                names.emplace(field.GetInt("ID"), field.GetAttribute("Name"));
            }
            groups.push_back(std::move(group));
        }
    }
};

// Returns true whatever state the customer's file is in; without one, the shipped sets still
// apply.
bool CKYTitleMgr::Init(const CString& userDataFolder)
{
    folder_ = userDataFolder;
    fields_ = std::make_shared<const FieldTable>();
    Update();
    return true;
}

// Rebuilds the list even when nothing could be loaded, which leaves the shipped sets alone.
void CKYTitleMgr::Update() { Take(LoadUserFile(folder_ + kFileName, kVersion, trouble_)); }

// Another program on the same folder may have changed some since.
void CKYTitleMgr::TakeOthersEdits()
{
    // Unlike Update, this keeps the sets in memory when no file could be loaded.
    if (const CXmlNode now = LoadUserFile(folder_ + kFileName, kVersion, trouble_)) Take(now);
}

void CKYTitleMgr::Take(const CXmlNode& stored)
{
    // Cleared first, so sets that are gone from the file disappear. The shipped ones must go in
    // before the stored ones, because the later set of an ID wins.
    titles_.clear();
    for (const CKYTitle& title : GetShippedTitles())
        ReplaceTitle(title);
    for (const CKYTitle& title : ReadTitles(stored))
        ReplaceTitle(title);
    // Guarantees a default set even if neither source has one, as GetDefault and MakeTitle take
    // their columns from it.
    if (!GetTitle(kDefaultTitle)) ReplaceTitle({kDefaultTitle, {}, 10, "2,48,78,79"});
}

// Null for an index out of range. The shared pointer keeps a set alive for its holder even after
// the list is rebuilt.
std::shared_ptr<const CKYTitle> CKYTitleMgr::GetTitle(int index) const
{
    return index >= 0 && index < GetCount() ? titles_[static_cast<std::size_t>(index)] : nullptr;
}

std::shared_ptr<const CKYTitle> CKYTitleMgr::GetTitle(const CString& id) const
{
    const auto title = FindTitle(titles_, id);
    return title == titles_.end() ? nullptr : *title;
}

CKYTitle CKYTitleMgr::GetDefault() const
{
    const auto title = GetTitle(kDefaultTitle);
    // Before Init the list is empty, and an empty set is returned.
    return title ? *title : CKYTitle();
}

std::vector<CKYTitle> CKYTitleMgr::GetTitles() const
{
    std::vector<CKYTitle> titles;
    for (const auto& title : titles_)
        titles.push_back(*title);
    return titles;
}

// Only builds the set, with the default columns and 32 random hex digits as ID; it joins the list
// through AddNewTitle.
CKYTitle CKYTitleMgr::MakeTitle() const
{
    return {ToHex(RandomBytes(16)), text::NewTitleName, 10, GetDefault().GetFieldList()};
}

bool CKYTitleMgr::AddNewTitle(const CString& id, const CString& name, int cycleTime, const CString& fields)
{
    // Refused before anything is read or written, so an existing set is not overwritten.
    if (id.empty() || GetTitle(id)) return false;
    TakeOthersEdits();
    ReplaceTitle({id, name, cycleTime, fields});
    // False here means that storing failed; the new set is in memory nevertheless.
    return SaveTitleList();
}

void CKYTitleMgr::ReplaceTitle(const CKYTitle& title)
{
    // A changed set is a new object put in the old one's place, so whoever holds the old pointer
    // keeps seeing unchanged values and the order stays.
    const auto changed = std::make_shared<const CKYTitle>(title);
    const auto old = FindTitle(titles_, title.GetID());
    if (old == titles_.end()) titles_.push_back(changed);
    else *old = changed;
}

// Shipped sets that were never changed stay out of the file, so that updates reach them.
bool CKYTitleMgr::SaveTitleList() const
{
    const std::vector<CKYTitle> shipped = GetShippedTitles();
    CXmlNode root = MakeXml("TitleList");
    for (const auto& title : titles_) {
        // Compares the sets themselves, not just their IDs, so a shipped set that the customer has
        // changed is written.
        if (std::ranges::find(shipped, *title) != shipped.end()) continue;
        CXmlNode node = root.AppendChild("Title");
        node.SetAttribute("ID", title->GetID());
        node.SetAttribute("Name", title->GetName());
        node.SetAttribute("CycleTime", title->GetCycleTime());
        node.SetAttribute("Fields", title->GetFieldList());
    }
    return SaveXmlFile(folder_ + kFileName, root, kVersion);
}

// Gives an empty name before Init and for an unknown field.
CString CKYTitleMgr::GetFieldName(int field) const
{
    if (!fields_) return {};
    const auto name = fields_->names.find(field);
    return name == fields_->names.end() ? CString() : name->second;
}

void CKYTitleMgr::GetFieldGroupNames(std::vector<CString>& names, std::vector<int>& groups) const
{
    names.clear();
    groups.clear();
    if (!fields_) return;
    for (const FieldTable::Group& group : fields_->groups) {
        // Group 0 is not offered by name, though GetFieldGroupContent does not exclude it. Names
        // and IDs are added in pairs, so equal indexes belong together.
        if (group.id == 0) continue;
        names.push_back(group.name);
        groups.push_back(group.id);
    }
}

bool CKYTitleMgr::GetFieldGroupContent(int group, std::vector<int>& fields) const
{
    // Cleared first, so a failed call leaves no fields from an earlier one.
    fields.clear();
    if (!fields_) return false;
    const auto found = std::ranges::find(fields_->groups, group, &FieldTable::Group::id);
    if (found == fields_->groups.end()) return false;
    fields = found->fields;
    return true;
}
