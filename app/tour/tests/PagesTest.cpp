/*
 * Opens the pages that the menus lead to, once to take a look at each and once to find out which
 * kinds of panes they contain. Both tests take their list from the menus of the running program,
 * so a page that is added there is covered without a change here.
 */
#include "Tour.h"

#include "frame/MainFrame.h"
#include "frame/TitledLink.h"
#include "menus/MainMenus.h"
#include "model/Page.h"
#include "model/PaneDescriptor.h"
#include "pages/Doc.h"
#include "resources/texts/Panes.h"

#include <gtest/gtest.h>
#include <set>

namespace
{
constexpr const char* kReports = "page://[Kyro.RCFILE]\\REPORTS"; // of a representative, who has it in a workspace

std::vector<TitledLink> GetPages(const CTour& tour) { return tour.GetFrame().GetMenus().GetPages(); }

// All pages of the menus, in parts that can be looked at side by side.
class TourOfPages : public testing::TestWithParam<int>
{
public:
    static constexpr int kParts = 8;
};

TEST_P(TourOfPages, EachShowsTheMarket)
{
    CTour::Take([](CTour& tour) {
        tour.SendOrders();
        const std::vector<TitledLink> pages = GetPages(tour);
        // Each part begins at its own number and goes on in steps of kParts: part 3 takes the
        // pages 3, 11, 19 and so on. Together the parts cover each page once.
        for (int place = GetParam(); place < std::ssize(pages); place += kParts) {
            tour.OpenPage(pages[place].link);
            tour.Look(pages[place].title);
        }
    });
}
// Range leaves out its end, so the parts are 0 to 7.
INSTANTIATE_TEST_SUITE_P(Parts, TourOfPages, testing::Range(0, TourOfPages::kParts));

TEST(Tour, TheMenusLeadToAllKindsOfPanes)
{
    CTour::Take([](CTour& tour) {
        std::set<int> kinds;
        std::vector<TitledLink> pages = GetPages(tour);
        pages.push_back({.link = kReports});
        for (const TitledLink& page : pages) {
            tour.OpenPage(page.link);
            const PageModel* const pageSet = tour.GetFrame().GetActiveChildDocument()->GetPageModel();
            // A document without a page model has no panes to count.
            if (!pageSet) continue;
            for (const auto& each : pageSet->pages)
                for (const auto& place : each->panes)
                    for (const auto& tab : place->tabs)
                        kinds.insert(tab->mode);
        }
        // Starts after None and stops before kKindCount, which are not kinds to be found. A
        // failure names the missing kind by its text.
        for (int kind = pane::None + 1; kind < pane::kKindCount; ++kind)
            EXPECT_TRUE(kinds.contains(kind)) << CString(TextId{text::EmptyPane.value + kind});
    });
}
} // namespace
