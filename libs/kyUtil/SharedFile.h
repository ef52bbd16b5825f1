// A file of the customer that two programs on one folder may change at the same time. Each of them writes what it has
// changed itself, and leaves the rest as the other one made it.
#pragma once

#include "core/WaitingFiles.h"
#include "kyUtil/UserFile.h"

#include <array>
#include <functional>

class CSharedFile
{
public:
    // Adds to `own` what the other program has made of `before`.
    using Merge = std::function<void(CXmlNode own, const CXmlNode& before, const CXmlNode& now)>;
    struct Form {
        std::vector<CString> keys; // an element is known by its name and its values of these attributes
        CString flags{};           // an attribute whose name ends so is a set of bits, each of them changed by itself
        CString lists{};           // and one that ends so is a list of texts, in any order
        Merge merge{};             // in place of these rules, where the order counts
        int version = 0;           // none is written for 0
        CString encoding = "utf-8";
        bool waits = true; // for a full disk. Otherwise what it refuses is not saved, and he has to be told
    };
    explicit CSharedFile(Form form) : form_(std::move(form)) {}

    CXmlNode Load(const CString& path, FileTrouble& trouble); // as LoadUserFile
    CXmlNode Reload(FileTrouble& trouble) { return Load(path_, trouble); }
    // What would be saved now. Whoever writes values that nobody has set, tells it after he has loaded: as long as
    // the file lacks them, they would count as changed here.
    void Know(const CXmlNode& unchanged);
    void Close() { path_.clear(); }
    // With what the other program has changed, which `root` has afterwards, too. What it has removed goes, also when it
    // was changed here. False: it waits until it can be written, or no file is loaded. Who has edited a copy, while the
    // file may have been loaded again, tells what it was before.
    bool Save(CXmlNode root, const CXmlNode& before = {}, const FileStorer& store = WriteWaitingFile);
    // Since it was loaded. Whoever shows them loads it again, once he has saved. While the file is the same one, this
    // reads nothing.
    bool HasOthersEdits() const;

private:
    void Look();
    bool SaveOrWait(const CString& contents, const FileStorer& store) const;

    Form form_;
    CString path_;
    CString place_; // the same on the disk, whether it is there or not: to find it takes longer than a look
    CString read_;  // as it was loaded or saved here, without what the other one has changed
    CString known_; // the same, or what was told as unchanged since
    CString disk_;  // what the disk had before something began to wait for it
    mutable std::array<std::int64_t, 3> same_{}; // which file was found to be as read
};
