#include "model/PageDrawings.h"

namespace
{
TEST(PageDrawings, OnePageHasTheEditsOfTwo)
{
    const PageDrawings before = {{{0, 0, 0}, "[A]1|2[B]3"}, {{0, 1, 0}, "[A]4"}};
    const PageDrawings here = {{{0, 0, 0}, "[A]1|5[B]3"}, {{0, 1, 0}, "[A]4"}}; // one deleted and one drawn
    const struct {
        const char* what;
        PageDrawings there, all;
    } cases[] = {
        {"nothing", before, here},
        {"one deleted and two drawn",
         {{{0, 0, 0}, "[A]2|6[B]3"}, {{0, 1, 0}, "[A]4[C]7"}},
         {{{0, 0, 0}, "[A]5|6[B]3"}, {{0, 1, 0}, "[A]4[C]7"}}},
        {"the same drawn", {{{0, 0, 0}, "[A]1|2|5[B]3"}, {{0, 1, 0}, "[A]4"}}, here},
        {"the first place closed", {{{0, 0, 0}, "[A]4"}}, here},
        {"both places exchanged", {{{0, 0, 0}, "[A]4"}, {{0, 1, 0}, "[A]1|2[B]3"}}, here},
    };
    for (const auto& [what, there, all] : cases)
        EXPECT_EQ(TakeEdits(here, before, there), all) << what;
}
} // namespace
