#include "kyUtil/SharedFile.h"

#include "kyUtil/SaveUserFile.h"

#include <map>

namespace
{
using Keys = std::vector<CString>;
using Children = std::map<CString, CXmlNode>;

// Of several alike each has a name of its own.
Children NameChildren(const CXmlNode& parent, const Keys& keys)
{
    Children named;
    for (const CXmlNode& child : parent.GetChildren()) {
        CString name = child.GetName();
        for (const CString& key : keys)
            name += "\n" + child.GetAttribute(key);
        while (!named.emplace(name, child).second)
            name += "\n";
    }
    return named;
}

void TakeOthersEdits(CXmlNode own, const CXmlNode& before, const CXmlNode& now, const Keys& keys)
{
    for (const auto& [name, value] : now.GetAttributes()) {
        const std::optional<CString> former = before.FindAttribute(name);
        if (former != value && former == own.FindAttribute(name)) own.SetAttribute(name, value);
    }
    const Children ours = NameChildren(own, keys), former = NameChildren(before, keys);
    const Children theirs = NameChildren(now, keys);
    const auto find = [](const Children& children, const CString& name) {
        const auto found = children.find(name);
        return found != children.end() ? found->second : CXmlNode();
    };
    for (const auto& [name, child] : theirs)
        if (!ours.contains(name) && !former.contains(name)) own.AppendCopy(child);
    for (auto [name, child] : ours) {
        if (theirs.contains(name)) TakeOthersEdits(child, find(former, name), find(theirs, name), keys);
        else if (former.contains(name)) child.Remove();
    }
}
} // namespace

CXmlNode CSharedFile::Load(const CString& path, FileTrouble& trouble)
{
    path_ = path;
    read_.clear();
    ReadUserFile(path_, read_);
    known_ = read_;
    return LoadUserFile(path_, form_.version, trouble);
}

void CSharedFile::Know(const CXmlNode& unchanged) { known_ = WriteXml(unchanged, form_.encoding); }

bool CSharedFile::HasOthersEdits() const
{
    CString now;
    return !path_.empty() && ReadUserFile(path_, now) && now != read_;
}

bool CSharedFile::Save(CXmlNode root)
{
    if (path_.empty()) return false;
    KeepNewerFile(path_, form_.version);
    if (form_.version > 0) root.SetAttribute("Version", form_.version);
    const bool hasOthers = HasOthersEdits();
    const CString own = WriteXml(root, form_.encoding);
    CString contents = own;
    FileTrouble trouble = FileTrouble::None;
    if (const CXmlNode now = hasOthers ? LoadUserFile(path_, form_.version, trouble) : CXmlNode()) {
        TakeOthersEdits(root, ReadXml(known_), now, form_.keys);
        contents = WriteXml(root, form_.encoding);
    }
    const bool isSaved = form_.waits ? SaveUserFile(path_, contents) : WriteUserFile(path_, contents);
    if (isSaved || form_.waits) read_ = known_ = own;
    return isSaved;
}
