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

// Each file has a header of its own, so that a new text rebuilds only its subject: texts/order-entry.txt gives
// texts/OrderEntry.h.
path GetHeader(const path& source)
{
    CString name;
    for (CString word : Split(source.stem().string(), "-")) {
        if (!word.empty()) word[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(word[0])));
        name += word;
    }
    return source.parent_path().filename() / (name + ".h");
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
    ColorReader colors;
    FileReader files(colors);

    // What others name is read first.
    struct Subject {
        const char* folder;
        SourceReader& reader;
    };
    const Subject subjects[] = {
        {"texts", texts},
        {"commands", commands},
        {"menus", menus},
        {"dialogs", dialogs},
        {"pictures", pictures},
        {"colors", colors},
        {"data", files},
    };
    std::map<path, CString> outputs;
    bool good = true;
    for (const Subject& subject : subjects) {
        for (int i = 2; i < argc; ++i) {
            if (path(argv[i]).parent_path().filename() != subject.folder) continue;
            subject.reader.Read(argv[i], ReadFile(argv[i]));
            outputs[GetHeader(argv[i])] = subject.reader.TakeIds();
        }
        for (const CString& error : subject.reader.GetErrors())
            std::fprintf(stderr, "%s\n", error.c_str());
        good = good && subject.reader.GetErrors().empty();
    }
    if (!good) return 1;

    for (const Subject& subject : subjects)
        outputs["Tables.inc"] += subject.reader.WriteTable();
    for (const auto& [name, content] : outputs)
        good = WriteIfChanged(argv[1] / name, content) && good;
    return good ? 0 : 1;
}
