// What a page window shows: a set of pages, each divided into places, each with tabs. It is the content of page files,
// of stored pages and of those that come with the program. Copies are independent, and pages, places and tabs keep
// their addresses while others come and go.
#pragma once

#include "model/Layout.h"
#include "model/PageLists.h"
#include "model/PaneDescriptor.h"

inline constexpr int kMaxTabs = 64; // of a whole set

struct PagePane {
    std::vector<Owned<CPaneDescriptor>> tabs; // at least one
    int active = 0;
    bool multiSync = false; // all tabs follow a symbol, not only the active one
    bool assignTab = false;
    bool showTab = false; // the tab strip, also with a single tab
    bool rotate = false;
    int rotateTime = 3; // seconds
    bool showModeBar = false;
    CString multiSyncSymbol; // not stored
    int lostTabs = 0;        // unreadable when it was loaded, and left out

    CPaneDescriptor* GetActiveTab() const;
    void RenumberTabs(); // of a copy that comes to stand beside the original

    // As a page and the clipboard store it. False: it is damaged, and nothing changed.
    bool Load(const CAttrSet& element, int version);
    bool Save(CAttrSet& element) const;
};

class PageData
{
public:
    CSize size = {1000, 1000};
    std::vector<Owned<PagePane>> panes;
    int activePane = 0;
    bool zoom = false; // the active place fills the page
    int inherit = 0;
    CString name;
    CString content; // rules that tie places together
    CString splitData;
    CString linkAddr; // the choices of a warrant page
    bool showCrossLine = true;
    int fileVersion = kPageVersion;

    PagePane* GetPane(int index) const; // null when there is none
    PagePane* GetActivePane() const { return GetPane(activePane); }
    CPaneDescriptor* GetPagePaneInfo(int index) const; // the active tab of a place

    CPageArea GetArea() const;               // large enough for all places
    void SetFromArea(const CPageArea& area); // with an empty tab in each place

    bool InsertPane(Owned<CPaneDescriptor> tab); // as a new place; false at 32 of them
    void RemovePane(int index);

    bool IsEmpty() const;      // nothing was chosen for its only place
    bool IsOnePicture() const; // its places belong together: none is marked, copied or enlarged by itself
    int CountPageTabs() const;
    int FindFreeSyncID() const; // 0 to 8, or kNoSync
    void ClearLoneSyncIDs();    // of places that nobody follows

    bool Load(const CAttrSet& element, int version);
    bool Save(CAttrSet& element) const;
};

// Where a set is read from or written to. A page that comes with the program carries neither lists nor drawings.
enum class PagePlace { User, Package };

class PageModel
{
public:
    std::vector<Owned<PageData>> pages;
    int current = 0;
    bool system = false; // comes with the program
    bool lock = false;   // its division must not change
    bool showTab = false;
    bool syncSymbol = false; // a symbol goes to every page
    bool rotate = false;
    int rotateTimer = 3; // seconds
    CString symbol;      // the last one that went to every page; not stored

    PageData* GetPage(int index) const; // null when there is none
    PageData* GetCurrentPage() const { return GetPage(current); }
    void InsertPage(int index, Owned<PageData> page); // behind this one, with new tabs; -1: as the last
    void DeletePage(int index);
    void RenamePages(const CString& from, const CString& to); // those that bear this name

    bool AreAllPagesEmpty() const;
    std::vector<CPaneDescriptor*> GetTabs() const; // of all places
    int CountTabs() const;
    int CountLostTabs() const;
    bool CheckTabLimit(int added) const; // false: there would be too many, which is told
    bool HasPageNamed(const CString& name) const;

    // The element "Page". False: it is damaged, which is told and logged, and nothing changed. A customer's page takes
    // the lists and column sets that it shows along.
    bool Load(const CAttrSet& root, PagePlace from, const ListManagers& managers = {});
    bool Save(CAttrSet& root, PagePlace to, const ListManagers& managers = {}) const;

private:
    bool Read(const CAttrSet& root, PagePlace from);
};

// Of the text of a page set, without its outermost tag, white space and quotes.
CString GetPageCheckSum(const CString& xml, const CString& codePage);
void SetCheckSum(CXmlNode set); // of the element "Page"; whoever changes what is below sets it anew
