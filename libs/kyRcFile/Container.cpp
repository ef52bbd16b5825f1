#include "kyRcFile/Container.h"

bool OpenContainer(CDatabase& container, const CString& path) { return container.Open(path, CDatabase::Mode::Read); }

bool CreateContainer(CDatabase& container, const CString& path)
{
    return container.OpenOrRenew(path) &&
           container.Execute("CREATE TABLE IF NOT EXISTS files (id INTEGER PRIMARY KEY,"
                             " name TEXT NOT NULL UNIQUE COLLATE NOCASE, content BLOB NOT NULL)");
}

bool PutFile(CDatabase& container, const CString& name, std::string_view contents)
{
    return container.Execute("INSERT INTO files (name, content) VALUES (?, ?)"
                             " ON CONFLICT DO UPDATE SET content=excluded.content",
                             {name, DbBytes{contents}});
}

bool GetFile(CDatabase& container, const CString& name, CString& contents)
{
    auto rows = container.Query("SELECT content FROM files WHERE name=?", {name});
    if (rows.empty()) return false;
    contents = std::move(rows[0][0]);
    return true;
}
