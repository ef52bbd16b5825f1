// resource_compiler FOLDER FILE...: writes Texts.h and TextTable.inc into the folder, or says what is wrong in the
// files.
#include "compiler/Texts.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace
{
CString ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// An unchanged file keeps its time, so that nothing is built again for it.
bool WriteIfChanged(const std::filesystem::path& path, const CString& content)
{
    if (std::filesystem::exists(path) && ReadFile(path) == content) return true;
    std::ofstream file(path, std::ios::binary);
    file << content;
    file.close();
    if (!file) std::fprintf(stderr, "%s: cannot be written\n", path.c_str());
    return !file.fail();
}
} // namespace

int main(int argc, char** argv)
{
    if (argc < 3) {
        std::fprintf(stderr, "resource_compiler FOLDER FILE...\n");
        return 2;
    }
    TextCompiler texts;
    for (int i = 2; i < argc; ++i)
        texts.Read(argv[i], ReadFile(argv[i]));
    for (const CString& error : texts.GetErrors())
        std::fprintf(stderr, "%s\n", error.c_str());
    if (!texts.GetErrors().empty()) return 1;

    const std::filesystem::path folder = argv[1];
    const bool written = WriteIfChanged(folder / "Texts.h", texts.WriteIds()) &&
                         WriteIfChanged(folder / "TextTable.inc", texts.WriteTable());
    return written ? 0 : 1;
}
