/*
 * Feeds small texts to a TextCompiler, checks its exact error messages and the table it writes,
 * and then reads texts by id through a loaded language library.
 */
#include "compiler/Texts.h"
#include "core/Resource.h"
#include "resources/Texts.h"

namespace
{
TEST(TextCompiler, SaysWhereAFileIsWrong)
{
    struct Case {
        const char* content;
        const char* error;
    };
    const Case cases[] = {
        {"1 One \"a\"\n1 Two \"b\"", "f.txt:2: text 1 is already at f.txt:1"},
        {"1 One \"a\"\n\n2 One \"b\"", "f.txt:3: the name One is already taken"},
        {"0 One \"a\"", "f.txt:1: expected an id, a name and a text in quotes"},
        {"70000 One \"a\"", "f.txt:1: expected an id, a name and a text in quotes"},
        {"1 one \"a\"", "f.txt:1: expected an id, a name and a text in quotes"},
        {"1 One \"a\" b\"", "f.txt:1: expected an id, a name and a text in quotes"},
        {"1 One \"a\\\"", "f.txt:1: expected an id, a name and a text in quotes"},
        {"1 One", "f.txt:1: expected an id, a name and a text in quotes"},
    };
    for (const auto& [content, error] : cases) {
        TextCompiler compiler;
        compiler.Read("f.txt", content);
        EXPECT_EQ(compiler.GetErrors(), std::vector<CString>{error}) << content;
    }
}

// The file gives id 2 before id 1 and mixes line ends, yet the table comes out in order of id with
// its escapes unchanged.
TEST(TextCompiler, KeepsBlanksAndEscapes)
{
    TextCompiler compiler;
    compiler.Read("f.txt", "# comment\n2 Two \"  a\\n\\\"b\\\\ \"\r\n1 One \"登入\"\n");
    EXPECT_TRUE(compiler.GetErrors().empty());
    EXPECT_EQ(compiler.WriteTable(), "{1, \"登入\"},\n{2, \"  a\\n\\\"b\\\\ \"},\n");
}

TEST(LanguageLibrary, AnswersByIdOnceItIsSet)
{
    // This must come first: once a library is set, the title is no longer empty.
    EXPECT_EQ(CString(text::ApplicationTitle), "");
    CString reason;
    EXPECT_FALSE(SetResourceHandle(LoadLibrary("/no/such/library.so", &reason)));
    EXPECT_NE(reason, "");

    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    EXPECT_EQ(CString(text::ApplicationTitle), "ZelkOrvane控制台");
    EXPECT_EQ(LoadString(1), "");
}
} // namespace
