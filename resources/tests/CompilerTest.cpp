/*
 * Feeds small files to the readers of the resource compiler and compares the complete list of
 * their mistakes, place and wording included. Each table row is a file's content and the single
 * mistake it must give, so a row also fails when another line adds a second one. Where a reader
 * depends on texts, commands or colors, these come from a first file, t.txt or c.txt. Each row
 * starts with new readers, because mistakes and taken ids pile up in them.
 */
#include "compiler/Dialogs.h"
#include "compiler/Files.h"
#include "compiler/Menus.h"
#include "compiler/Pictures.h"

namespace
{
using Errors = std::vector<CString>;

struct Mistaken {
    const char* content;
    const char* error;
};

// The mistakes of a file that is read after the texts and commands of every test here.
template <class Reader>
Errors Read(Reader& reader, const char* content)
{
    reader.Read("f.txt", content);
    return reader.GetErrors();
}

TEST(Texts, SayWhatIsWrongAndWhere)
{
    const Mistaken cases[] = {
        {"1 One \"a\"\n1 Two \"b\"", "f.txt:2: text 1 is already at f.txt:1"},
        {"1 One \"a\"\n\n2 One \"b\"", "f.txt:3: the name One is already taken"},
        {"0 One \"a\"", "f.txt:1: expected a number from 1 to 65535, not '0'"},
        {"70000 One \"a\"", "f.txt:1: expected a number from 1 to 65535, not '70000'"},
        {"1 one \"a\"", "f.txt:1: expected a name that begins with a capital, not 'one'"},
        {"1 One \"a\" b\"", "f.txt:1: did not expect 'b\"'"},
        {"1 One \"a\"b\"", "f.txt:1: a quote inside a text is written \\\""},
        {"1 One \"a\\\"", "f.txt:1: the text has no end"},
        {"1 One \"a\\d\"", "f.txt:1: a backslash inside a text is written \\\\"},
        {"1 One", "f.txt:1: expected a text in quotes, not ''"},
    };
    for (const auto& [content, error] : cases) {
        TextReader texts;
        EXPECT_EQ(Read(texts, content), Errors{error}) << content;
    }
}

TEST(Texts, KeepBlanksAndEscapes)
{
    TextReader texts;
    // Id 2 comes first in the file but second in the table, which is sorted by id. Blanks inside
    // the quotes survive; the return at the end of the line does not.
    EXPECT_EQ(Read(texts, "# comment\n2 Two \"  a\\n\\\"b\\\\ \"\r\n1 One \"登入\"\n"), Errors{});
    EXPECT_EQ(texts.WriteTable(),
              "constexpr TextResource kTexts[] = {\n{1, \"登入\"},\n{2, \"  a\\n\\\"b\\\\ \"},\n};\n");
}

TEST(Commands, SayWhatIsWrongAndWhere)
{
    // The end of a range must be above its start: after "7 to" the lowest number allowed is 8. A
    // range and a single id clash whichever comes first, and an indented id must lie within the
    // range above it, which 10 does not for 7 to 9.
    const Mistaken cases[] = {
        {"7 One\n7 Two", "f.txt:2: 7 is already at f.txt:1"},
        {"7 to 9 Some\n8 One", "f.txt:2: 7 to 9 already belong to Some"},
        {"8 One\n7 to 9 Some", "f.txt:2: 8 already belongs to One"},
        {"7 to 9 Some\n    10 One", "f.txt:2: this is no member of the range above"},
        {"7 to 7 Some", "f.txt:1: expected a number from 8 to 65535, not '7'"},
        {"7 One \"a\"\n8 Two \"b\"\n9 Two", "f.txt:3: the name Two is already taken"},
        {"5 One \"a\"", "f.txt:1: text 5 is already at t.txt:1"},
    };
    for (const auto& [content, error] : cases) {
        TextReader texts;
        // The last row needs this: a command's text is stored under the command's id, where 5 is
        // already in use.
        texts.Read("t.txt", "5 Five \"5\"");
        CommandReader commands(texts);
        EXPECT_EQ(Read(commands, content), Errors{error}) << content;
    }
}

TEST(Menus, SayWhatIsWrongAndWhere)
{
    const Mistaken cases[] = {
        {"menu 1 One\nmenu 1 Two", "f.txt:2: 1 is already at f.txt:1"},
        {"menu 1 One\n    Nothing", "f.txt:2: there is no command Nothing"},
        {"menu 1 One\n    Silent", "f.txt:2: this command has no text"},
        {"menu 1 One\n    \"a\"", "f.txt:2: an item needs a command or, as a sub-menu, a '>'"},
        {"menu 1 One\n    Print\n        Print", "f.txt:3: this line is not indented like those above it"},
        {"menu 1 One\n    with Others", "f.txt:2: there are no items Others above"},
        {"toolbar 1 One 16 x 16\n    Nothing", "f.txt:2: there is no command Nothing"},
        {"keys 1 One\n    Ctrl+Wheel Print", "f.txt:2: there is no key 'Wheel'"},
    };
    for (const auto& [content, error] : cases) {
        TextReader texts;
        CommandReader commands(texts);
        // Silent exists but has no text, so it fails in a menu for another reason than the unknown
        // Nothing.
        commands.Read("c.txt", "6008 Print \"print the page\\nPrint\"\n6009 Silent");
        MenuReader menus(commands, texts);
        EXPECT_EQ(Read(menus, content), Errors{error}) << content;
    }
}

TEST(Dialogs, SayWhatIsWrongAndWhere)
{
    // The four numbers of a control are left, top, width and height. From 1, a width of 99 reaches
    // 100 and leaves the dialog of 99; a control from 1 to 10 and one that starts at 9 overlap by
    // one.
    const Mistaken cases[] = {
        {"    label 1 1 9 9", "f.txt:1: this belongs to no dialog"},
        {"dialog 1 One \"\" 99 x 99\ndialog 1 Two \"\" 99 x 99", "f.txt:2: 1 is already at f.txt:1"},
        {"dialog 1 One \"\" 99 x 99\n  5 A words 1 1 9 9\n  5 B words 1 11 9 9", "f.txt:3: 5 is already at f.txt:2"},
        {"dialog 1 One \"\" 99 x 99\n  5 A words 1 1 9 9\n  6 A words 1 11 9 9",
         "f.txt:3: the name A is already taken"},
        {"dialog 1 One \"\" 99 x 99\n  dial 1 1 9 9", "f.txt:2: there is no control 'dial'"},
        {"dialog 1 One \"\" 99 x 99\n  words 1 1 9 9 loud", "f.txt:2: there is no style 'loud' here"},
        {"dialog 1 One \"\" 99 x 99\n  words 1 1 99 9", "f.txt:2: the control does not fit into the dialog"},
        {"dialog 1 One \"\" 99 x 99\n  words 1 1 9 9\n  words 9 9 9 9",
         "f.txt:3: the control covers the one at f.txt:2"},
        {"dialog 1 One \"\" 99 x 99\n  label 1 1 15 8 \"登入\"", "f.txt:2: '登入' is cut off"},
    };
    for (const auto& [content, error] : cases) {
        DialogReader dialogs;
        EXPECT_EQ(Read(dialogs, content), Errors{error}) << content;
    }
}

TEST(Pictures, SayWhatIsWrongAndWhere)
{
    const Mistaken cases[] = {
        {"drawing One\ndrawing One", "f.txt:2: there is already a drawing One"},
        {"drawing One\n  fill loud M1 1H2", "f.txt:2: there is no color 'loud'"},
        {"drawing One\n  fill ink H2", "f.txt:2: the path is wrong"},
        {"drawing One\n  fill ink M1 1X2", "f.txt:2: the path is wrong"},
        {"drawing One\n  with Two 0 0 8", "f.txt:2: there is no drawing Two above"},
        {"bitmap 1 One 16 x 16\n  Two", "f.txt:2: there is no drawing Two above"},
        {"bitmap 1 One 16 x 16 schemes\nbitmap 6 Two 16 x 16", "f.txt:2: 6 is already taken"},
        {"icons 1 One 16 x 16\n  -\n  -\nicons 2 Two 16 x 16\n  -", "f.txt:5: 2 is already taken"},
    };
    for (const auto& [content, error] : cases) {
        TextReader texts;
        CommandReader commands(texts);
        PictureReader pictures(commands);
        // The same reader takes both files, so a mistake in this one would appear in the compared
        // list as well.
        pictures.Read("c.txt", "colors Normal\n  ink 102030");
        EXPECT_EQ(Read(pictures, content), Errors{error}) << content;
    }
}

TEST(Colors, SayWhatIsWrongAndWhere)
{
    // The sixth color of the first row has five digits, while TakeColor accepts six or eight.
    const Mistaken cases[] = {
        {"ink 000000 000000 000000 000000 000000 00000", "f.txt:1: expected a color, such as 40546c, not '00000'"},
        {"20 BG ink", "f.txt:1: there is no color 'ink' above"},
        {"ink 000000 000000 000000 000000 000000 000000\n20 BG ink Ground\n58 GridBG1 ink Ground",
         "f.txt:3: the name Ground is already taken"},
    };
    for (const auto& [content, error] : cases) {
        ColorReader colors;
        EXPECT_EQ(Read(colors, content), Errors{error}) << content;
    }
}
} // namespace
