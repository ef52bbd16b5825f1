/*
 * Wraps one SQLite connection, which threads share behind a lock. Opening picks flags and journal
 * habits by mode and, except for salvage, checks the whole file; whether damage was behind a
 * failure decides if a new file may be started. Commands go through one function that prepares
 * each text once, binds the values, collects the rows and notes errors. The lock isn't recursive,
 * so whoever holds it must not run a command.
 */
#include "core/Database.h"

#include "core/Damage.h"
#include "core/File.h"
#include "core/Log.h"
#include "core/UrlText.h"

#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <sqlite3.h>
#include <unordered_map>

namespace
{
constexpr int kWaitForOthers = 5000; // milliseconds

// Called by std::visit with the type that the value holds. SQLITE_STATIC means that nothing is
// copied, so the caller's bytes must stay until Run clears the bindings.
struct Binder {
    sqlite3_stmt* statement;
    int place;

    int operator()(std::int64_t value) const { return sqlite3_bind_int64(statement, place, value); }
    int operator()(double value) const { return sqlite3_bind_double(statement, place, value); }
    int operator()(std::string_view value) const
    {
        // A null pointer would bind NULL, so a view without data becomes an empty text instead.
        return sqlite3_bind_text64(
            statement, place, value.data() ? value.data() : "", value.size(), SQLITE_STATIC, SQLITE_UTF8);
    }
    int operator()(DbBytes value) const
    {
        const std::string_view bytes = value.bytes;
        return sqlite3_bind_blob64(statement, place, bytes.data() ? bytes.data() : "", bytes.size(), SQLITE_STATIC);
    }
};

std::array<const char*, 2> GetHabits(CDatabase::Mode mode)
{
    if (mode == CDatabase::Mode::Lasting) return {"PRAGMA journal_mode=DELETE", "PRAGMA synchronous=FULL"};
    return {"PRAGMA journal_mode=WAL", "PRAGMA synchronous=NORMAL"};
}

DbRow ReadRow(sqlite3_stmt* statement)
{
    DbRow row;
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
        // Asked for ahead of the size, since this call may convert the value: the number 12
        // becomes a text of 2 bytes. NULL and an empty blob give no pointer.
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
        row.emplace_back(bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
    }
    return row;
}
} // namespace

struct CDatabase::Inside {
    std::mutex lock;
    sqlite3* database = nullptr;
    std::unordered_map<CString, sqlite3_stmt*> statements; // prepared once for each command
    CString error;
    bool isDamaged = false; // not merely out of reach, as on a full disk

    bool Open(const CString& path, int flags)
    {
        Close();
        isDamaged = false;
        if (sqlite3_open_v2(path.c_str(), &database, flags, nullptr) == SQLITE_OK) {
            sqlite3_busy_timeout(database, kWaitForOthers);
            sqlite3_exec(database, "PRAGMA foreign_keys=ON", nullptr, nullptr, nullptr);
            return true;
        }
        error = sqlite3_errmsg(database);
        Close();
        return false;
    }

    // What was written ahead is read through a second file, which can't be made here. Whoever keeps all others out
    // needs none, but must be allowed to change the file. Without that, a copy of both is read, or the file alone.
    bool OpenStill(const CString& path)
    {
        // SQLite takes %20 for a blank but not a plus sign, so "a+b" becomes "a%20b". With
        // immutable set it neither locks the file nor looks for a second one.
        const CString alone = "file:" + Replace(UrlEncode(path), "+", "%20") + "?immutable=1";
        if (OpenForItself(path) || OpenCopy(path)) return true;
        if (Open(alone, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI) && IsWhole()) return true;
        Close();
        return false;
    }

    bool OpenForItself(const CString& path)
    {
        // Exclusive mode has to be set before the first read; then SQLite keeps the index of the
        // write-ahead log in memory instead of a shared file.
        return Open(path, SQLITE_OPEN_READWRITE) && IsWhole("PRAGMA locking_mode=EXCLUSIVE");
    }

    bool OpenCopy(const CString& path)
    {
        std::error_code ignored;
        CString contents, ahead, folder = std::filesystem::temp_directory_path(ignored) / "database-XXXXXX";
        if (!ReadFile(path, contents) || !ReadFile(path + "-wal", ahead) || ahead.empty()) return false;
        if (!::mkdtemp(folder.data())) return false;
        const CString copy = folder + "/copy";
        const bool isOpen = ReplaceFile(copy, contents) && ReplaceFile(copy + "-wal", ahead) && OpenForItself(copy);
        std::filesystem::remove_all(folder, ignored); // what is open can still be read
        return isOpen;
    }

    // The first change that is written ahead waits for the disk, so one without an effect comes before his. It needs
    // not wait as long as nothing older lies there, with which a power cut could mix it up.
    void BeginAhead(const CString& path)
    {
        FileInfo older;
        if (GetFileInfo(path + "-wal", older) && older.size > 0) return;
        std::vector<DbRow> rows;
        // The last step restores what GetHabits has set, or later checkpoints would not sync
        // either.
        for (const char* const step : {"PRAGMA synchronous=OFF", "PRAGMA user_version=0", "PRAGMA synchronous=NORMAL"})
            Run(step, {}, rows);
    }

    // What was written ahead goes into the file when that is closed, unless they may not belong together.
    void MergeAtEnd(bool merges) { sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, !merges, nullptr); }

    void Close()
    {
        // Statements left open would keep the connection alive after sqlite3_close_v2. Null ones,
        // from commands that failed to prepare, are ignored.
        for (const auto& [command, statement] : statements)
            sqlite3_finalize(statement);
        statements.clear();
        sqlite3_close_v2(std::exchange(database, nullptr));
    }

    sqlite3_stmt* Prepare(const CString& command)
    {
        // The reference puts the new statement straight into the map; after a failure null stays
        // there and the next call tries again. Changing values belong in "?" places, or the map
        // grows with each.
        sqlite3_stmt*& statement = statements[command];
        if (!statement) sqlite3_prepare_v2(database, command.c_str(), -1, &statement, nullptr);
        return statement;
    }

    bool Fail(std::vector<DbRow>& rows)
    {
        error = sqlite3_errmsg(database);
        const int code = sqlite3_errcode(database);
        // Codes such as SQLITE_BUSY or SQLITE_FULL don't count, or OpenOrRenew would put a good
        // file aside.
        if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) isDamaged = true;
        rows.clear();
        return false;
    }

    // By its indices too: a file that was replaced beneath the program may have those of another state.
    bool IsWhole(const char* habit = nullptr)
    {
        std::vector<DbRow> rows;
        if (habit) Run(habit, {}, rows);
        // The habit may answer with a row of its own, as locking_mode does; left in, it would make
        // two rows and a whole file look damaged.
        rows.clear();
        const bool isRead = Run("PRAGMA integrity_check(1)", {}, rows);
        const bool isWhole = isRead && rows.size() == 1 && rows[0][0] == "ok";
        if (isRead && !isWhole) isDamaged = true;
        return isWhole;
    }

    bool Run(const CString& command, std::initializer_list<DbValue> values, std::vector<DbRow>& rows)
    {
        const std::scoped_lock guard(lock);
        if (!database) return false;
        sqlite3_stmt* const statement = Prepare(command);
        if (!statement) return Fail(rows);
        int place = 0;
        for (const DbValue& value : values)
            std::visit(Binder{statement, ++place}, value);
        int state = SQLITE_ROW;
        while ((state = sqlite3_step(statement)) == SQLITE_ROW)
            rows.push_back(ReadRow(statement));
        if (state != SQLITE_DONE) Fail(rows);
        // Resetting ends the read that the statement may hold open and readies it for its next
        // use. Clearing drops the pointers to the caller's bytes, which may be gone after this
        // call.
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
        return state == SQLITE_DONE;
    }
};

CDatabase::CDatabase() : inside_(std::make_unique<Inside>()) {}
CDatabase::~CDatabase() { inside_->Close(); }

bool CDatabase::Open(const CString& path, Mode mode)
{
    const bool isRead = mode == Mode::Read || mode == Mode::Salvage || mode == Mode::Still;
    const CString place = isRead ? FindPath(path) : MakePath(path);
    if (mode == Mode::Still) return inside_->OpenStill(place);
    if (!inside_->Open(place, isRead ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE)) return false;
    // No check here, as it would refuse the very files this mode is for.
    if (mode == Mode::Salvage) return true;
    // Until the check has passed, closing must leave the "-wal" file as it is: OpenOrRenew may
    // still set it aside and try the main file without it.
    inside_->MergeAtEnd(false);
    const auto run = [this](const char* command) { return Execute(command); };
    if (inside_->IsWhole() && (isRead || std::ranges::all_of(GetHabits(mode), run))) {
        inside_->MergeAtEnd(true);
        if (mode == Mode::Change) inside_->BeginAhead(place);
        return true;
    }
    inside_->Close();
    return false;
}

bool CDatabase::OpenOrRenew(const CString& path, Mode mode)
{
    kept_.clear();
    if (Open(path, mode)) return true;
    // What was written ahead of its predecessor spoils a file that came from a backup or from another machine.
    if (inside_->isDamaged && !KeepAside(path + "-wal").empty() && Open(path, mode)) {
        LogLine(Format("\"%s\" was replaced while it was in use.", path));
        return true;
    }
    // Every opening clears the mark first, so this judges the latest attempt. A file that is
    // merely busy or out of reach stays where it is.
    if (!inside_->isDamaged) return false;
    kept_ = KeepDamaged(path);
    return !kept_.empty() && Open(path, mode);
}

bool CDatabase::OpenInMemory() { return inside_->Open(":memory:", SQLITE_OPEN_READWRITE | SQLITE_OPEN_MEMORY); }

bool CDatabase::IsReplaced() const
{
    const std::scoped_lock guard(inside_->lock);
    int isReplaced = 0;
    return inside_->database &&
           sqlite3_file_control(inside_->database, "main", SQLITE_FCNTL_HAS_MOVED, &isReplaced) == SQLITE_OK &&
           isReplaced != 0;
}

bool CDatabase::CopyTo(CDatabase& other) const
{
    // Taken together, so that two threads copying in opposite directions can't block each other.
    const std::scoped_lock guard(inside_->lock, other.inside_->lock);
    if (!inside_->database || !other.inside_->database) return false;
    sqlite3_backup* const copying = sqlite3_backup_init(other.inside_->database, "main", inside_->database, "main");
    if (!copying) return false;
    const int state = sqlite3_backup_step(copying, -1);
    // Finishing comes first because it must happen even after a failed step: it frees the copy and
    // rolls back what was begun.
    return sqlite3_backup_finish(copying) == SQLITE_OK && state == SQLITE_DONE;
}

void CDatabase::Close()
{
    const std::scoped_lock guard(inside_->lock);
    inside_->Close();
}

bool CDatabase::Execute(const CString& command, std::initializer_list<DbValue> values)
{
    std::vector<DbRow> rows;
    return inside_->Run(command, values, rows);
}

std::vector<DbRow> CDatabase::Query(const CString& command, std::initializer_list<DbValue> values)
{
    std::vector<DbRow> rows;
    // No rows may mean no match or a failure. GetError can't settle it, for a success leaves the
    // older text standing.
    inside_->Run(command, values, rows);
    return rows;
}

CString CDatabase::GetError() const
{
    const std::scoped_lock guard(inside_->lock);
    return inside_->error;
}
