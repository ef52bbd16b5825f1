/*
 * Tests how the drawings of two workspaces become one page, given the state from which both began.
 */
#include "model/PageDrawings.h"

namespace
{
TEST(PageDrawings, OnePageHasTheEditsOfTwo)
{
    const PageDrawings before = {{1, "[A]1|2[B]3"}, {2, "[A]4"}};
    const PageDrawings here = {{1, "[A]1|5[B]3"}, {2, "[A]4"}}; // one deleted and one drawn
    const struct {
        const char* what;
        PageDrawings there, all;
    } cases[] = {
        {"nothing", before, here},
        {"one deleted and two drawn", {{1, "[A]2|6[B]3"}, {2, "[A]4[C]7"}}, {{1, "[A]5|6[B]3"}, {2, "[A]4[C]7"}}},
        {"the same drawn", {{1, "[A]1|2|5[B]3"}, {2, "[A]4"}}, here},
        {"the first tab closed", {{2, "[A]4|8"}}, {{1, "[A]1|5[B]3"}, {2, "[A]4|8"}}},
    };
    // In the second case this side replaced 2 by 5 and the other 1 by 6, which leaves "[A]5|6".
    for (const auto& [what, there, all] : cases)
        EXPECT_EQ(TakeEdits(here, before, there), all) << what;
}
} // namespace
