/*
 * Keeps files as rows of an SQLite table, found by name without regard to case. Creating a
 * container also opens an existing one, and what can be read of a damaged one is copied into its
 * successor.
 */
#include "kyRcFile/Container.h"

namespace
{
// File by file, because a question ends at the first damaged part.
void TakeOver(CDatabase& container, const CString& damaged)
{
    CDatabase old;
    if (!old.Open(damaged, CDatabase::Mode::Salvage)) return;
    CString contents;
    // A file whose contents can't be read is skipped and the rest go on.
    for (const DbRow& file : old.Query("SELECT name FROM files"))
        if (GetFile(old, file[0], contents)) PutFile(container, file[0], contents);
}
} // namespace

bool OpenContainer(CDatabase& container, const CString& path) { return container.Open(path, CDatabase::Mode::Read); }

bool CreateContainer(CDatabase& container, const CString& path)
{
    const bool isOpen = container.OpenOrRenew(path, CDatabase::Mode::Lasting) &&
                        container.Execute("CREATE TABLE IF NOT EXISTS files (id INTEGER PRIMARY KEY,"
                                          " name TEXT NOT NULL UNIQUE COLLATE NOCASE, content BLOB NOT NULL)");
    // A path in GetKept means that a damaged container was set aside.
    if (isOpen && !container.GetKept().empty()) TakeOver(container, container.GetKept());
    return isOpen;
}

bool PutFile(CDatabase& container, const CString& name, std::string_view contents)
{
    // A second save changes the row in place, so its id and the first spelling of its name stay.
    return container.Execute("INSERT INTO files (name, content) VALUES (?, ?)"
                             " ON CONFLICT DO UPDATE SET content=excluded.content",
                             {name, DbBytes{contents}});
}

bool GetFile(CDatabase& container, const CString& name, CString& contents)
{
    auto rows = container.Query("SELECT content FROM files WHERE name=?", {name});
    // Contents stay untouched when there is no such file.
    if (rows.empty()) return false;
    contents = std::move(rows[0][0]);
    return true;
}
