/*
 * Keeps pages as rows of a scratch SQLite file, and holds in memory those that the database
 * refuses. Load, Save and Delete open the file on demand. Load asks the memory first, because what
 * lies there is newer than a row of the same key.
 */
#include "pages/PageStore.h"

#include "KYLog/KYLog.h"
#include "core/File.h"
#include "program/Language.h"

namespace
{
CString GetPath() { return "Config\\KyTempFileSQLite" + GetAppRegionCode() + ".db"; }
} // namespace

bool CPageStore::Open()
{
    if (isOpen_) return true;
    isOpen_ =
        database_.OpenOrRenew(GetPath(), CDatabase::Mode::Scratch) &&
        database_.Execute("CREATE TABLE IF NOT EXISTS tn_string_data(id char(128) PRIMARY KEY, FileContent blob)");
    return isOpen_;
}

std::optional<CString> CPageStore::Load(const CString& key)
{
    if (const auto found = inMemory_.find(key); found != inMemory_.end()) return found->second;
    if (!Open()) return {};
    const std::vector<DbRow> rows = database_.Query("SELECT FileContent FROM tn_string_data WHERE id=?", {key});
    if (rows.empty()) return {};
    return rows.front().front();
}

void CPageStore::Save(const CString& key, std::string_view contents)
{
    // An older copy in memory must go before the write, since Load would prefer it to the new row.
    inMemory_.erase(key);
    if (Open() && database_.Execute("INSERT OR REPLACE INTO tn_string_data VALUES(?, ?)", {key, DbBytes{contents}}))
        return;
    MainLog.Warn("A page is kept in memory alone: %s", GetError());
    inMemory_[key] = contents;
}

bool CPageStore::Delete(const CString& key)
{
    inMemory_.erase(key);
    return Open() && database_.Execute("DELETE FROM tn_string_data WHERE id=?", {key});
}

void CPageStore::DeleteDatabase()
{
    inMemory_.clear();
    // Closed first, since Windows does not delete a file that SQLite still holds open.
    database_.Close();
    isOpen_ = false;
    // A crash leaves the database's two companions behind.
    for (const char* ending : {"", "-wal", "-shm"})
        DeleteFile(GetPath() + ending);
}

CPageStore& GetPageStore()
{
    static CPageStore store;
    return store;
}
