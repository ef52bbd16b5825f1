/*
 * Keeps settings in two SQLite files, one for each root, as a tree of keys with typed values.
 * CSettingsKey does its work through an Access, which holds the lock of its Store and turns a path
 * into the id of a key. The Store chooses between the file and a copy in memory, which takes over
 * when a write fails. WriteWaitingSettings later brings that copy back to the file. The profile
 * functions are the same settings below one key of the user's root.
 */
#include "core/Settings.h"

#include "core/Database.h"
#include "core/File.h"
#include "core/Log.h"
#include "core/Secret.h"
#include "core/WaitingFiles.h"

#include <mutex>

namespace
{
constexpr std::int64_t kRootKey = 1;
constexpr std::int64_t kNoKey = 0;

// These run at each opening, so each must do no harm when repeated. The root is row 1 with no
// parent; as NULLs don't collide in a UNIQUE constraint, it is the fixed id that makes the second
// INSERT be ignored. The UNIQUE pairs are also what MakeKey and Set rely on for their conflicts.
constexpr const char* kTables[] = {
    "CREATE TABLE IF NOT EXISTS keys (id INTEGER PRIMARY KEY, parent INTEGER REFERENCES keys ON DELETE CASCADE,"
    " name TEXT NOT NULL COLLATE NOCASE, UNIQUE (parent, name))",
    "CREATE TABLE IF NOT EXISTS settings (id INTEGER PRIMARY KEY,"
    " key INTEGER NOT NULL REFERENCES keys ON DELETE CASCADE, name TEXT NOT NULL COLLATE NOCASE, kind INTEGER NOT "
    "NULL, value, UNIQUE (key, name))",
    "INSERT OR IGNORE INTO keys VALUES (1, NULL, '')",
};

// One file for each root. Another writable folder, as tests have it, brings other files. Once the disk refuses
// anything, all goes on in memory until the file can take it again.
struct Store {
    explicit Store(const char* name) : file(CString("Settings\\") + name) {}

    CDatabase& Get()
    {
        const CString folder = GetWritableFolder();
        // The new folder is noted before Open runs, because Open creates the tables through
        // Change, which comes back here. Noted afterwards, the two would call each other without
        // end.
        if (std::exchange(openedIn, folder) != folder) Open();
        return isInMemory ? memory : stored;
    }

    bool Change(const CString& command, std::initializer_list<DbValue> values)
    {
        if (Get().Execute(command, values)) return true;
        // The failed command is repeated in memory, so the caller sees a success although the file
        // lacks the change until WriteBack.
        if (!isInMemory) GoOnInMemory(stored);
        return memory.Execute(command, values);
    }

    // False: it still can't be written. A file that could not even be read is not written over.
    bool WriteBack()
    {
        Get();
        // The order counts: without a full copy of the old content the file is not even opened for
        // writing, and the store leaves memory only after everything has been copied.
        if (isInMemory && isRead && stored.OpenOrRenew(file) && memory.CopyTo(stored)) isInMemory = false;
        return !isInMemory;
    }

    const CString file;
    std::mutex lock;

private:
    void Open()
    {
        isInMemory = false;
        CDatabase still;
        if (!stored.OpenOrRenew(file)) {
            still.Open(file, CDatabase::Mode::Still);
            GoOnInMemory(still);
            // With no file there is nothing that could be lost, so WriteBack may create one later
            // even though the copy failed.
            isRead |= !FileExists(file);
        }
        for (const char* table : kTables)
            Change(table, {});
    }

    void GoOnInMemory(const CDatabase& source)
    {
        LogLine(Format("Settings can't be stored: %s", stored.GetError()));
        isInMemory = memory.OpenInMemory();
        isRead = source.CopyTo(memory);
    }

    CDatabase stored;
    CDatabase memory;
    CString openedIn;
    bool isInMemory = false;
    bool isRead = false; // what the file has is in memory too
};

Store& GetStore(SettingsRoot root)
{
    static Store machine("Machine.db"), user("User.db");
    return root == SettingsRoot::Machine ? machine : user;
}

// Settings that nobody else asks as long as this object lives.
class Access
{
public:
    // The store comes first because the guard needs its lock; the members must stay declared in
    // that order. The lock is not recursive, so a thread that has an Access must not make a second
    // one for the same root.
    explicit Access(SettingsRoot root) : store_(GetStore(root)), guard_(store_.lock) {}

    std::vector<DbRow> Query(const CString& command, std::initializer_list<DbValue> values)
    {
        return store_.Get().Query(command, values);
    }
    bool Change(const CString& command, std::initializer_list<DbValue> values)
    {
        return store_.Change(command, values);
    }

    std::int64_t FindKey(const CString& path)
    {
        std::int64_t key = kRootKey;
        for (const CString& name : Split(path, "\\")) {
            // Empty parts don't count: "\A\\B" and "A\B" are the same key, and an empty path is
            // the root.
            if (name.empty()) continue;
            const auto rows = Query("SELECT id FROM keys WHERE parent=? AND name=?", {key, name});
            if (rows.empty()) return kNoKey;
            key = ToInt64(rows[0][0]);
        }
        return key;
    }

    std::int64_t MakeKey(const CString& path)
    {
        if (const auto key = FindKey(path)) return key;
        std::int64_t parent = kRootKey;
        CString way;
        for (const CString& name : Split(path, "\\")) {
            if (name.empty()) continue;
            way += "\\" + name;
            // For "A\B" this makes "\A" and then "\A\B". A key that exists already is ignored and
            // yields no new id, so the id is looked up each time.
            Change("INSERT OR IGNORE INTO keys (parent, name) VALUES (?, ?)", {parent, name});
            parent = FindKey(way);
        }
        return parent;
    }

    std::vector<CString> GetNames(const CString& command, const CString& path)
    {
        std::vector<CString> names;
        for (DbRow& row : Query(command, {FindKey(path)}))
            names.push_back(std::move(row[0]));
        return names;
    }

private:
    Store& store_;
    std::scoped_lock<std::mutex> guard_;
};

// The kind of a stored value is its place in SettingValue: that order never changes.
std::optional<SettingValue> ReadValue(int kind, CString value)
{
    // The numbers are those that Set writes with index(): 0 int, 1 text, 2 bytes, 3 secret. An
    // unknown kind, or a secret that can't be decrypted, counts as no value.
    switch (kind) {
    case 0: return ToInt(value);
    case 1: return value;
    case 2: return SettingBytes(std::move(value));
    case 3: {
        CString text;
        if (RevealSecret(value, text)) return SettingSecret(std::move(text));
        return std::nullopt;
    }
    default: return std::nullopt;
    }
}

struct Stored {
    // Holds the encrypted form beyond the visit, so that Set can see from it whether encryption
    // worked.
    CString bytes;

    DbValue operator()(int value) const { return value; }
    DbValue operator()(const CString& value) const { return value; }
    DbValue operator()(const SettingBytes& value) const { return DbBytes{value.bytes}; }
    DbValue operator()(const SettingSecret& value)
    {
        bytes = ProtectSecret(value.text);
        return DbBytes{bytes};
    }
};

// There is no conversion between kinds: GetInt on a stored text "5" answers with `missing`.
template <class Kind>
Kind Get(const std::optional<SettingValue>& value, const Kind& missing)
{
    const Kind* found = value ? std::get_if<Kind>(&*value) : nullptr;
    return found ? *found : missing;
}

CString profileKey;

// An empty section leaves a "\" at the end, which FindKey skips, so it means the profile key
// itself.
CSettingsKey GetSection(const CString& section) { return {SettingsRoot::User, profileKey + "\\" + section}; }
} // namespace

int CSettingsKey::GetInt(const CString& name, int missing) const { return Get<int>(Find(name), missing); }

CString CSettingsKey::GetText(const CString& name, const CString& missing) const
{
    return Get<CString>(Find(name), missing);
}

CString CSettingsKey::GetBytes(const CString& name) const { return Get(Find(name), SettingBytes({})).bytes; }
CString CSettingsKey::GetSecret(const CString& name) const { return Get(Find(name), SettingSecret({})).text; }

std::optional<SettingValue> CSettingsKey::Find(const CString& name) const
{
    Access access(root_);
    auto rows = access.Query("SELECT kind, value FROM settings WHERE key=? AND name=?", {access.FindKey(path_), name});
    return rows.empty() ? std::nullopt : ReadValue(ToInt(rows[0][0]), std::move(rows[0][1]));
}

// What is stored each minute is mostly there already.
bool CSettingsKey::Set(const CString& name, const SettingValue& value)
{
    // Secrets are compared in clear, since each encryption has a new nonce and gives other bytes.
    // Find takes the lock itself and must be done before the Access below.
    if (Find(name) == value) return true;
    Stored stored;
    const DbValue bytes = std::visit(stored, value);
    // Without a key nothing is stored, rather than an empty secret that would replace the old one.
    if (std::holds_alternative<SettingSecret>(value) && stored.bytes.empty()) return false;
    Access access(root_);
    // An update keeps the row and its id, so the value keeps its place in GetValueNames.
    return access.Change("INSERT INTO settings (key, name, kind, value) VALUES (?, ?, ?, ?)"
                         " ON CONFLICT DO UPDATE SET kind=excluded.kind, value=excluded.value",
                         {access.MakeKey(path_), name, static_cast<int>(value.index()), bytes});
}

bool CSettingsKey::DeleteValue(const CString& name)
{
    if (!Find(name)) return false;
    Access access(root_);
    return access.Change("DELETE FROM settings WHERE key=? AND name=?", {access.FindKey(path_), name});
}

bool CSettingsKey::Exists() const { return Access(root_).FindKey(path_) != kNoKey; }
bool CSettingsKey::Create() { return Access(root_).MakeKey(path_) != kNoKey; }

bool CSettingsKey::DeleteTree()
{
    Access access(root_);
    const std::int64_t key = access.FindKey(path_);
    // The command names one row; what lies below goes by the ON DELETE CASCADE of the tables. The
    // root is refused, as every path starts from it.
    return key != kNoKey && key != kRootKey && access.Change("DELETE FROM keys WHERE id=?", {key});
}

std::vector<CString> CSettingsKey::GetKeyNames() const
{
    return Access(root_).GetNames("SELECT name FROM keys WHERE parent=? ORDER BY id", path_);
}

std::vector<CString> CSettingsKey::GetValueNames() const
{
    return Access(root_).GetNames("SELECT name FROM settings WHERE key=? ORDER BY id", path_);
}

bool WriteWaitingSettings()
{
    bool isWritten = true;
    for (const SettingsRoot root : {SettingsRoot::Machine, SettingsRoot::User}) {
        Store& store = GetStore(root);
        const std::scoped_lock guard(store.lock);
        // No short cut here: the user's store is tried even when the machine's has failed.
        isWritten &= store.WriteBack();
    }
    return isWritten;
}

void SetProfileKey(const CString& path) { profileKey = path; }

int GetProfileInt(const CString& section, const CString& name, int missing)
{
    return GetSection(section).GetInt(name, missing);
}

bool WriteProfileInt(const CString& section, const CString& name, int value)
{
    return GetSection(section).Set(name, value);
}

CString GetProfileString(const CString& section, const CString& name, const CString& missing)
{
    return GetSection(section).GetText(name, missing);
}

bool WriteProfileString(const CString& section, const CString& name, const CString& value)
{
    return GetSection(section).Set(name, value);
}
