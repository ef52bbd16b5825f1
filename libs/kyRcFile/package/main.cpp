// Makes the container of system files that comes with the program: pack CONTAINER FILE...

#include "core/File.h"
#include "kyRcFile/Container.h"

#include <cstdio>

int main(int count, char** arguments)
{
    if (count < 2) return 1;
    const CString path = arguments[1];
    SetWritableFolder(GetFolderOf(path));
    DeleteFile(path);
    CDatabase container;
    bool packed = CreateContainer(container, path);
    for (int file = 2; packed && file < count; ++file) {
        CString contents;
        packed = ReadFile(arguments[file], contents) && PutFile(container, GetNameOf(arguments[file]), contents);
    }
    // Read-only folders hold no journal beside the file.
    packed = packed && container.Execute("PRAGMA journal_mode=DELETE");
    if (!packed) std::fprintf(stderr, "%s: %s\n", path.c_str(), container.GetError().c_str());
    return packed ? 0 : 1;
}
