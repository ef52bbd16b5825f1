// A file of the customer that two programs on one folder may change at the same time. Each of them writes what it has
// changed itself, and leaves the rest as the other one made it.
#pragma once

#include "kyUtil/UserFile.h"

class CSharedFile
{
public:
    struct Form {
        std::vector<CString> keys; // an element is known by its name and its values of these attributes
        int version = 0;           // none is written for 0
        CString encoding = "utf-8";
    };
    explicit CSharedFile(Form form) : form_(std::move(form)) {}

    CXmlNode Load(const CString& path, FileTrouble& trouble); // as LoadUserFile
    void Close() { path_.clear(); }
    // What the other program has removed goes, also when it was changed here. False: it waits until it can be written,
    // or no file is loaded.
    bool Save(CXmlNode root);
    bool HasOthersEdits() const; // since it was loaded. Whoever shows them loads it again, once he has saved

private:
    Form form_;
    CString path_;
    CString known_; // as it was loaded or saved here, without what the other one has changed
};
