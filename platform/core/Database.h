// A file of tables that is asked in SQL. Every change is whole on disk or not there; other programs may use the file
// at the same time. Any thread may ask; one that changes several things as one keeps the others out itself.
#pragma once

#include "core/Text.h"

#include <memory>
#include <variant>

// Raw bytes, which compare and sort as such.
struct DbBytes {
    std::string_view bytes;
};

// Stands for a "?" of the command, so that no text from outside ever becomes a part of it.
using DbValue = std::variant<std::int64_t, double, std::string_view, DbBytes>;
using DbRow = std::vector<CString>; // every value as text or bytes; a missing one is empty

class CDatabase
{
public:
    enum class Mode {
        Read,
        Salvage, // as Read, of a damaged file: whatever is still whole
        Still,   // as Read, of one that was changed so, where the disk takes nothing. Nobody else may use it meanwhile
        Change,  // makes a missing file. No change waits for the disk, and a crash costs at most the last ones
        Lasting, // as Change, but each is on the disk, in this one file. It can be read on a full disk, and another
                 // program may put another one in its place
    };

    CDatabase();
    ~CDatabase();

    // False too when the file is no database or is damaged.
    bool Open(const CString& path, Mode mode = Mode::Change);
    // Keeps a damaged file aside (core/Damage.h) and starts a new one.
    bool OpenOrRenew(const CString& path, Mode mode = Mode::Change);
    const CString& GetKept() const { return kept_; } // the one that the last call has kept aside, or empty
    bool OpenInMemory();
    bool IsReplaced() const;             // another file stands in its place, or none
    bool CopyTo(CDatabase& other) const; // in place of all that the other one holds, or not at all
    void Close();

    bool Execute(const CString& command, std::initializer_list<DbValue> values = {});
    std::vector<DbRow> Query(const CString& command, std::initializer_list<DbValue> values = {}); // none on a failure
    CString GetError() const; // of the last command, for the log

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
    CString kept_;
};
