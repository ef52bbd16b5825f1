// The customer's watch lists, what his accounts hold, and the market's groups of symbols. Lists are changed on the
// windows' thread; any thread may read, and gets copies. Whoever changes a list announces it; of the operations here
// only those with windows do, so a reload may follow every announcement.
#pragma once

#include "core/Damage.h"
#include "kySymbol/ListID.h"
#include "kySymbol/SymbolTable.h"

struct KYSymbolListInfo {
    CString id;
    CString name;
    friend bool operator==(const KYSymbolListInfo&, const KYSymbolListInfo&) = default;
};

// A line is the id of a symbol or, with a ":" in it, a heading.
struct CKYSymbolList : KYSymbolListInfo {
    std::vector<CString> lines;
    friend bool operator==(const CKYSymbolList&, const CKYSymbolList&) = default;
};
bool IsHeading(const CString& line);

// Names a group of symbols. One that no longer exists has no members.
struct HKYGROUP {
    int type = 0;
    CString key;
    explicit operator bool() const { return !key.empty(); }
};

class CWnd;

class CKYSymbolListMgr
{
public:
    explicit CKYSymbolListMgr(const ISymbolSource& source = GetMarketSource());
    ~CKYSymbolListMgr();

    // The lists of another customer; the objects stay the same. The first symbols of his system lists may be given.
    bool Init(const CString& userDataFolder, const std::vector<CString>& firstSymbols = {});
    void UpdateKYSymbolList();     // reads them again, after it saved what was not saved yet
    FileTrouble TakeFileTrouble(); // of their readings since it was last asked
    CSymbolTableMgr& GetSymbolTableMgr() const;

    // --- Lists. The kind is kListUser or kListHoldings.
    int GetKYSymbolListCount(int kind) const;
    bool GetKYSymbolListInfo(int index, KYSymbolListInfo& info, int kind) const;
    bool GetSymbolList(const CString& id, CKYSymbolList& list, int kind) const;
    bool GetKYSymbolListName(const CString& id, CString& name, int kind) const;
    bool CheckValidSymbolList(const CString& id, int kind) const; // is there such a list
    int GetDefaultListIdx() const;                                // among the user's lists, -1 without any
    bool IsSystemList(const CString& id) const;

    // All lines, or the symbols alone, joined with ",".
    bool GetSymbolListIDs(int kind, const CString& id, CString& joined) const;
    bool GetSymoblIDList(const CString& id, CString& joined, int kind) const;
    // The record of a line. A symbol that the market does not know has no name, a heading is its own id.
    bool GetKYSymbolInfo(const CString& id, int position, int kind, SymbolInfo& info) const;

    // --- Changes of the user's lists. Positions count headings. False: refused, and nothing changed.
    bool InsertSymbolList(const CString& id, int position, const CString& symbol, bool before);
    bool ReplaceSymbolList(const CString& id, int position, const CString& symbol);
    bool DeleteSymbolList(const CString& id, int position);
    bool SwapSymbolList(const CString& id, int first, int second);
    bool SaveSymbolList();

    enum class Add {
        Register, // a page names this list: one that is there stays as the customer has it
        Import,   // a list of another customer: never over one with other members
    };
    bool AddSymbolList(const CListID& list, Add mode);
    // Symbols by name of their list; one of that name is filled up.
    bool ImportSymbolLists(const std::vector<std::pair<CString, std::vector<CString>>>& lists);

    std::vector<CKYSymbolList> GetSymbolLists() const;
    bool SetSymbolLists(std::vector<CKYSymbolList> lists); // and saves them

    // --- What trading accounts hold: a list of all, and one for each account.
    void UpdateTSLogin(const CString& service); // after its login and logout, and when a holding changed
    // Empty account: all of the kind.
    bool GetTSSymbolLists(const CString& service, int accountKind, const CString& account, CString& joined) const;

    // --- Groups: two levels, with the symbols in the lower one. A key may be "group,sub-group" too.
    void UpdateGroups();
    void AddExtraKYInfo(const CString& features); // groups that a right of the customer opens
    void RemoveExtraKYInfo();
    int GetGroupCount(int type, const HKYGROUP& parent = {}) const;
    bool GetGroupInfo(int type, const HKYGROUP& parent, int index, GroupInfo& info) const;
    bool GetGroupHandle(int type, const CString& key, HKYGROUP& group) const;
    bool GetGroupName(int type, const CString& key, CString& name) const;
    std::vector<SymbolInfo> GetGroupSymbols(const HKYGROUP& group) const;
    bool FindSymoblInGroupList(const CString& symbol, const CListID& list) const;

    // --- The order in which exchanges are searched for a code: the login's, or the user's own.
    void ReLoadDefaultExch();
    void SetUserDefaultExch(const std::vector<int>& order); // empty: the login's again
    bool IsDefaultExchange(int exchange) const;             // its symbols are shown without their suffix

    // --- Windows for the customer. False: he changed or chose nothing.
    bool DoSearchUI(CWnd* owner, const CString& text, SymbolInfo& symbol) const;
    bool DoSelectUI(CWnd* owner, CListID& list) const;
    bool DoGroupListUI(CWnd* owner, const CString& id); // edits one list; the caller announces it
    // These announce what they changed.
    bool DoSymbolListUI(CWnd* owner);
    bool DoSymbolAddUI(CWnd* owner, const CString& symbols, const CString& list); // symbols joined with ","

private:
    void TakeEdited(CWnd* owner, const std::vector<CKYSymbolList>& before, const std::vector<CKYSymbolList>& edited);
    void TellListsChanged(bool isCountChanged) const;

    struct Inside;
    std::unique_ptr<Inside> inside_;
};
