// resource_compiler FOLDER FILE...: writes the program's names for all resources and the tables of the language library
// into the folder, or says what is wrong in the files. The folder in which a file lies tells its subject.
#include "compiler/Dialogs.h"
#include "compiler/Files.h"
#include "compiler/Menus.h"
#include "compiler/Pictures.h"

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace
{
using std::filesystem::path;

// An unchanged file keeps its time, so that nothing is built again for it.
bool WriteIfChanged(const path& file, const CString& content)
{
    if (std::filesystem::exists(file) && ReadFile(file.string()) == content) return true;
    std::ofstream stream(file, std::ios::binary);
    stream << content;
    stream.close();
    if (!stream) std::fprintf(stderr, "%s: cannot be written\n", file.c_str());
    return !stream.fail();
}
} // namespace

int main(int argc, char** argv)
{
    if (argc < 3) {
        std::fprintf(stderr, "resource_compiler FOLDER FILE...\n");
        return 2;
    }
    TextReader texts;
    CommandReader commands(texts);
    MenuReader menus(commands, texts);
    DialogReader dialogs;
    PictureReader pictures(commands);
    FileReader files;

    // What others name is read first.
    struct Subject {
        const char* folder;
        SourceReader& reader;
        const char* header;
    };
    const Subject subjects[] = {
        {"texts", texts, "Texts.h"},
        {"commands", commands, "Commands.h"},
        {"menus", menus, "Menus.h"},
        {"dialogs", dialogs, "Dialogs.h"},
        {"pictures", pictures, "Pictures.h"},
        {"data", files, "Files.h"},
    };
    bool good = true;
    for (const Subject& subject : subjects) {
        for (int i = 2; i < argc; ++i)
            if (path(argv[i]).parent_path().filename() == subject.folder)
                subject.reader.Read(argv[i], ReadFile(argv[i]));
        for (const CString& error : subject.reader.GetErrors())
            std::fprintf(stderr, "%s\n", error.c_str());
        good = good && subject.reader.GetErrors().empty();
    }
    if (!good) return 1;

    const path folder = argv[1];
    CString tables;
    for (const Subject& subject : subjects) {
        good = WriteIfChanged(folder / subject.header, subject.reader.WriteIds()) && good;
        tables += subject.reader.WriteTable();
    }
    return WriteIfChanged(folder / "Tables.inc", tables) && good ? 0 : 1;
}
