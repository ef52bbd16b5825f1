#include "Tour.h"

#include "frame/MainFrame.h"
#include "resources/commands/Tick.h"
#include "tick/pane/ViewKinds.h"

#include <gtest/gtest.h>
#include <set>

namespace
{
constexpr const char* kPages[] = {
    "TREND?2330.TW", "TREND_TF?FITX*1.TF", "TREND_HK?00005.HK", "TREND_INDEX?TSE.TW", "TREND?0050.TW"};

// Those that are views of other pages.
constexpr int kElsewhere[] = {tickview::BlockTrades, tickview::CombinedBlockTrades};

std::set<int> GetKinds()
{
    std::set<int> kinds;
    for (int kind = tickview::Chart; kind <= tickview::kLast; ++kind)
        if (HasView(kind) && std::ranges::count(kElsewhere, kind) == 0) kinds.insert(kind);
    return kinds;
}

// In parts that can be looked at side by side.
class TourOfViews : public testing::TestWithParam<int>
{
public:
    static constexpr int kParts = 5;
};

TEST_P(TourOfViews, EachShowsItsSymbol)
{
    CTour::Take([](CTour& tour) {
        std::set<int> unseen = GetKinds();
        std::erase_if(unseen, [](int kind) { return kind % kParts != GetParam(); });
        for (const char* const page : kPages) {
            tour.OpenPage(Format("page://[Kyro.RCFILE]\\%s", page));
            for (const int kind : std::set(unseen)) {
                const CommandId choose{cmd::ChooseTickView.first + kind - tickview::Chart};
                if (!tour.GetFrame().ExecuteCommand(choose)) continue;
                unseen.erase(kind);
                tour.Look(Format("view %d %s", kind, GetViewName(kind)));
            }
        }
        for (const int kind : unseen)
            ADD_FAILURE() << kind << ' ' << GetViewName(kind);
    });
}
INSTANTIATE_TEST_SUITE_P(Parts, TourOfViews, testing::Range(0, TourOfViews::kParts));
} // namespace
