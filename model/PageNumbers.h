// Quick page numbers: typing one opens its page. Numbers below 500 are the program's menus, the others the customer's
// own pages.
#pragma once

#include "kyUtil/SharedFile.h"

#include <map>

inline constexpr int kFirstUserPageNumber = 500;
inline constexpr int kPageNumberCount = 1000;

bool IsReservedNumber(int number); // offered only with the extended menus

class CPageNoTable
{
public:
    // What the number opens. False, and nothing changes, when that is nothing.
    bool GetEntry(int number, CString& link, CString& title) const;
    const CString& GetLink(int number) const; // the same link, or empty

    // --- The program's: from its main menu, and from the other menus that carry a number.
    void SetSystemEntry(int number, const CString& link, const CString& title);
    void SetSecondEntry(int number, const CString& link, const CString& title);
    void ClearSystemEntries();
    void ClearSecondSource();

    // --- Pages that a companion program shows instead, by the links of the menus. What a link is opened with says
    // nothing about its page.
    void SetCompanionKey(const CString& link, const CString& page);
    const CString& GetCompanionKey(const CString& link) const; // empty: it has none

    // --- The customer's, in a file in his data folder. An empty link frees the number.
    bool HasUserEntry(int number) const;
    int FirstFreeUserNumber() const; // -1 when all are taken
    void SetUserEntry(int number, const CString& link);
    bool LoadFromFolder(const CString& folder); // keeps the folder; false: there are none
    bool Reload() { return LoadFromFolder(folder_); }
    bool Save(); // what another program has changed since stays, here too

private:
    struct Entry {
        CString link;
        CString title;
    };
    using Entries = std::map<int, Entry>;

    const Entry* FindEntry(int number) const;
    void Read(const CXmlNode& root);
    CXmlNode Describe() const;
    static void Set(Entries& entries, int number, const CString& link, const CString& title);

    Entries first_; // goes before the second
    Entries second_;
    std::map<CString, CString> companionKeys_;
    CString folder_;
    CSharedFile file_{{.keys = {"ID"}, .version = 1, .waits = false}};
};

CPageNoTable& GetPageNumbers();
