/*
 * Holds the industry groups, the industry indices and the stocks of three boards against one
 * another. For each board the test goes from the groups to the index of the same name and compares
 * the members, and meanwhile notes for each stock the groups that list it. A second pass goes the
 * other way, from the stocks of the board to those notes, and so finds stocks that were left out
 * or listed twice.
 */
#include "exchange/Industries.h"
#include "exchange/Companies.h"
#include "exchange/Shares.h"
#include "exchange/tests/SharedMarket.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

namespace
{
using namespace house;
using Industries = Noon;

TEST_F(Industries, HaveTheStocksOfTheirIndicesAndEveryStockIsInOne)
{
    struct Board {
        char board;
        const char* group;
        const char* index; // begins the names of its indices
    };
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    AverageShares shares;
    const std::vector<FeedGroup> groups = ListIndustryGroups(listing);
    for (const auto& [board, parent, index] :
         {Board{'T', "G00020", ""}, Board{'O', "G00030", "柜买"}, Board{'H', "G03020", "港股"}}) {
        std::map<CString, std::vector<CString>> industries; // by stock
        std::vector<CString> names;
        double sum = 0;
        for (const FeedGroup& group : groups) {
            if (group.parent != parent) continue;
            names.push_back(group.info.name);
            // For the board H and a group named 银行 the index would have to be called 港股银行类指数.
            const auto own = std::ranges::find(listing.All(), index + names.back() + "类指数", &Security::name);
            ASSERT_NE(own, listing.All().end()) << names.back();
            const double share = shares.Of(*model, listing.Find(own->id), listing.StocksDay());
            EXPECT_GT(share, 0) << names.back();
            sum += share;
            std::vector<CString> members;
            for (const int member : own->members)
                members.push_back(listing[member].id);
            // Vectors are equal only in the same order, so the index must keep its members in the
            // order of the group.
            EXPECT_EQ(members, group.symbols) << names.back();
            for (const CString& stock : group.symbols)
                industries[stock].push_back(names.back());
        }
        // Lets the shares of a board add up to anything from 0.8 to 1.0.
        EXPECT_NEAR(sum, 0.9, 0.1) << "the rest of a market are its funds";
        for (const Security& stock : listing.All()) {
            if (!IsCompany(stock) || stock.board != board) continue;
            // For a stock that no group lists, operator[] makes an empty vector, so the size is 0
            // and the test stops here as it does for two groups.
            ASSERT_EQ(industries[stock.id].size(), 1) << stock.id;
            for (const CString& name : names)
                EXPECT_TRUE(!stock.name.ends_with(name) || industries[stock.id].front() == name) << stock.name;
        }
    }
}
} // namespace
