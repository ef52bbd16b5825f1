/*
 * Directs the program's writes to a freshly named folder, and ends this before the folder is
 * deleted.
 */
#include "core/testing/TestFolder.h"

#include "core/File.h"

#include <cstdlib>
#include <filesystem>

CTestFolder::CTestFolder() : path_((std::filesystem::temp_directory_path() / "test-XXXXXX").string())
{
    if (!::mkdtemp(path_.data())) std::abort();
    SetWritableFolder(path_);
}

CTestFolder::~CTestFolder()
{
    SetWritableFolder({});
    std::error_code error;
    std::filesystem::remove_all(path_, error);
}
