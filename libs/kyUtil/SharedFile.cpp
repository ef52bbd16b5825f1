/*
 * Merges three states of an XML file: what this program last knew, what it wants to store now, and
 * what lies on the disk. Load keeps the text as the baseline, and Save compares the file with it,
 * takes over what differs there and writes, all under one folder lock. A state that can't be
 * written yet waits, and it is merged once more when its turn comes, against the state the disk
 * had before the waiting began. TakeOthersEdits does both merges and walks down the tree element
 * by element.
 */
#include "kyUtil/SharedFile.h"

#include "core/File.h"
#include "core/FolderLock.h"
#include "core/Merge.h"
#include "core/Thread.h"
#include "core/WritableFolder.h"
#include "kyUtil/AttrSet.h"
#include "kyUtil/RescuedFiles.h"
#include "kyUtil/SaveUserFile.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <sys/stat.h>

namespace
{
using Form = CSharedFile::Form;
using Children = std::map<CString, CXmlNode>;

// Of several alike each has a name of its own.
Children NameChildren(const CXmlNode& parent, const Form& form)
{
    Children named;
    for (const CXmlNode& child : parent.GetChildren()) {
        CString name = child.GetName();
        for (const CString& key : form.keys)
            name += "\n" + child.GetAttribute(key);
        // Alike children are paired by their order: the second List with ID 'a' gets "List\na\n",
        // the third one more line break. So the first here meets the first there.
        while (!named.emplace(name, child).second)
            name += "\n";
    }
    return named;
}

int MergeFlags(int own, int before, int now)
{
    // With own 1110, before 1100 and now 1001 the other one has changed 0101. Own keeps 1010 of
    // the rest, now gives 0001, and the result is 1011.
    const int changed = now ^ before;
    return (own & ~changed) | (now & changed);
}

CString MergeLists(const CString& own, const CString& before, const CString& now)
{
    std::vector<CString> edited, former, theirs;
    FromAttr(own, edited);
    FromAttr(before, former);
    FromAttr(now, theirs);
    return ToAttr(MergeEdits(former, edited, theirs, std::identity{}));
}

void TakeOthersEdits(CXmlNode own, const CXmlNode& before, const CXmlNode& now, const Form& form)
{
    if (form.merge) return form.merge(own, before, now);
    for (const auto& [name, value] : now.GetAttributes()) {
        const std::optional<CString> former = before.FindAttribute(name);
        // Equal to the former value means that the other program has not touched it, so whatever
        // stands here stays. If only the other one has changed it, its value is taken. If both
        // have, bits and lists are merged, and of a plain value the own one stays.
        if (former == value) continue;
        if (former == own.FindAttribute(name)) {
            own.SetAttribute(name, value);
        } else if (!form.flags.empty() && name.ends_with(form.flags)) {
            own.SetAttribute(name, MergeFlags(own.GetInt(name), before.GetInt(name), now.GetInt(name)));
        } else if (!form.lists.empty() && name.ends_with(form.lists)) {
            own.SetAttribute(name, MergeLists(own.GetAttribute(name), before.GetAttribute(name), value));
        }
    }
    // Named before anything is added or removed, so the second loop does not meet the children
    // that the first has appended.
    const Children ours = NameChildren(own, form), former = NameChildren(before, form);
    const Children theirs = NameChildren(now, form);
    const auto find = [](const Children& children, const CString& name) {
        const auto found = children.find(name);
        return found != children.end() ? found->second : CXmlNode();
    };
    // In the former state but no longer here: it was deleted here and must not come back. In
    // neither: the other program has added it.
    for (const auto& [name, child] : theirs)
        if (!ours.contains(name) && !former.contains(name)) own.AppendCopy(child);
    for (auto [name, child] : ours) {
        // A child that only this side has was either removed there, if the former state had it, or
        // added here, and then it stays.
        if (theirs.contains(name)) TakeOthersEdits(child, find(former, name), find(theirs, name), form);
        else if (former.contains(name)) child.Remove();
    }
}

// What this program has written since somebody looked at the file. A newer state that began to wait before then meets
// it there, and it is no other program's.
class CWritten
{
public:
    std::optional<CString> Find(const CString& path)
    {
        const std::scoped_lock guard(lock_);
        const auto found = states_.find(path);
        // Gives a copy, so that nobody holds a reference into the map once the lock is released.
        return found != states_.end() ? std::optional(found->second) : std::nullopt;
    }
    void Set(const CString& path, const CString& state)
    {
        const std::scoped_lock guard(lock_);
        states_[path] = state;
    }
    void Forget(const CString& path)
    {
        const std::scoped_lock guard(lock_);
        states_.erase(path);
    }

private:
    std::mutex lock_;
    std::map<CString, CString> states_;
} written;

// Each save makes a new file, also within one tick of the clock. Zeros: there is none.
std::array<std::int64_t, 3> Identify(const CString& place)
{
    struct stat status {
    };
    if (::stat(place.c_str(), &status) != 0) return {};
    return {static_cast<std::int64_t>(status.st_ino), status.st_mtim.tv_sec, status.st_mtim.tv_nsec};
}
} // namespace

CXmlNode CSharedFile::Load(const CString& path, FileTrouble& trouble)
{
    path_ = path;
    place_ = FindPath(std::filesystem::path(GetWritableFolder()) / path_);
    read_.clear();
    same_ = {};
    // The raw text is taken before LoadUserFile, which may set a damaged file aside.
    ReadUserFile(path_, read_);
    known_ = read_;
    Look();
    return LoadUserFile(path_, form_.version, trouble);
}

void CSharedFile::Look()
{
    // While a state waits, disk_ has to stay what it was when the waiting began. Read anew, it
    // would contain what the other program has added since, and that would then look deleted here.
    if (FindWaitingFile(path_) || IsWritableFolderAway()) return;
    written.Forget(path_);
    disk_.clear();
    ReadFile(path_, disk_);
}

// Whatever has waited for a disk meets there what the other program has stored meanwhile. It looks when its turn comes:
// an older state may still be on its way.
bool CSharedFile::SaveOrWait(const CString& contents, const FileStorer& store) const
{
    // Copies of the members, as this may run long after the call, when another path may be loaded.
    const auto write = [path = path_, form = form_, disk = disk_](const CString& bytes) {
        const CFolderLock lock;
        const CString before = written.Find(path).value_or(disk);
        CString now;
        const bool isOther = ReadFile(path, now) && now != before;
        // If the other state can't be parsed, both nodes stay empty and the bytes are written as
        // they are.
        const CXmlNode theirs = isOther ? ReadXml(now) : CXmlNode(), own = theirs ? ReadXml(bytes) : CXmlNode();
        if (own) TakeOthersEdits(own, ReadXml(before), theirs, form);
        const bool isWritten = WriteUserFile(path, own ? WriteXml(own, form.encoding) : bytes);
        // The state before the merge is noted, not the merged one. Otherwise the next waiting
        // state, which lacks the other program's additions, would seem to have deleted them.
        if (isWritten) written.Set(path, bytes);
        return isWritten;
    };
    const auto writeBeside = [write](const CString& bytes) {
        // Captured by reference, so the job has to be over when RunBeside returns.
        bool isWritten = false;
        RunBeside([&] { isWritten = write(bytes); });
        return isWritten;
    };
    return WriteOrWait(path_, contents, writeBeside, store);
}

void CSharedFile::Know(const CXmlNode& unchanged) { known_ = WriteXml(unchanged, form_.encoding); }

bool CSharedFile::HasOthersEdits() const
{
    if (path_.empty()) return false;
    const bool waits = FindWaitingFile(path_) != nullptr;
    // Taken before the file is read: if it is replaced in between, the identity noted is the older
    // one and the next call reads again.
    const std::array file = Identify(place_);
    if (file == same_ && !waits) return false;
    CString now;
    if (ReadUserFile(path_, now) && now != read_) return true;
    if (!waits) same_ = file;
    return false;
}

bool CSharedFile::Save(CXmlNode root, const CXmlNode& before, const FileStorer& store)
{
    if (path_.empty()) return false;
    const CFolderLock lock;
    KeepNewerFile(path_, form_.version);
    Look();
    if (form_.version > 0) root.SetAttribute("Version", form_.version);
    if (before) Know(before);
    const bool canRead = FindWaitingFile(path_) || !IsWritableFolderAway(); // otherwise they meet once it is back
    // With `before` the merge can't depend on HasOthersEdits: the file may have been loaded again
    // since the copy was made, so read_ may equal the disk although `root` is older.
    const bool hasOthers = canRead && (before || HasOthersEdits());
    const CString own = WriteXml(root, form_.encoding);
    CString contents = own;
    FileTrouble trouble = FileTrouble::None;
    if (const CXmlNode now = hasOthers ? LoadUserFile(path_, form_.version, trouble) : CXmlNode()) {
        TakeOthersEdits(root, ReadXml(known_), now, form_);
        contents = WriteXml(root, form_.encoding);
    }
    if (trouble == FileTrouble::Damaged) NoteRescued(path_);
    const bool isSaved = form_.waits ? SaveOrWait(contents, store) : WriteUserFile(path_, contents);
    // Kept without the merged parts, since a caller who saved a copy does not have them, and they
    // would count as deleted next time. After a refusal without waiting the old baseline stays, so
    // that the next attempt still finds the same changes.
    if (isSaved || form_.waits) read_ = known_ = own;
    return isSaved;
}
