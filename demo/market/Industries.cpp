/*
 * Sorts the listed stocks into a tree of two levels for the feed. ListIndustries opens a head
 * group with Begin and then fills it through AddIndustries or Add, which test every stock against
 * a condition. The writer remembers the head that was opened last, so the order of these calls
 * decides what lies below what. Take ends the work by giving the groups away.
 */
#include "market/Industries.h"

#include "RvProxy/SymbolGroups.h"

#include <algorithm>

namespace house
{
namespace
{
struct Industry {
    const char* name;
    // The first of them also serves as the number of the group, so it must differ between the
    // industries below one head.
    std::vector<int> sectors;
};

// Groups are kept in the order in which they are written, each head before those below it.
class GroupWriter
{
public:
    explicit GroupWriter(const Listing& listing) : listing_(listing) {}

    void Begin(const char* key, const char* name)
    {
        parent_ = key;
        groups_.push_back({.info = {kSystemGroups, key, name, true}});
    }

    // "G10020023" is number 23 below "G00020".
    void Add(int number, const CString& name, const auto& isMember)
    {
        FeedGroup group{.info = {kSystemGroups, Format("G1%s%03d", Mid(parent_, 2), number), name}, .parent = parent_};
        for (const Security& security : listing_.All()) {
            // Indices and derivatives have other origins and stay out, whatever the condition
            // says. A group without any stock is still written.
            if (security.origin == Origin::Walk && isMember(security)) group.symbols.push_back(security.id);
        }
        groups_.push_back(std::move(group));
    }

    void AddIndustries(char board, const std::vector<Industry>& industries)
    {
        for (const auto& [name, sectors] : industries) {
            // The condition is used up within Add, so references to the loop's own names are
            // enough.
            Add(sectors.front(), name, [&, &all = sectors](const Security& stock) {
                return stock.board == board && std::ranges::count(all, stock.sector) > 0;
            });
        }
    }

    // Moves the groups out, so it is to be the last call on a writer.
    std::vector<FeedGroup> Take() { return std::move(groups_); }

private:
    // Only borrowed: the listing has to outlive the writer.
    const Listing& listing_;
    CString parent_;
    std::vector<FeedGroup> groups_;
};
} // namespace

std::vector<FeedGroup> ListIndustries(const Listing& listing)
{
    GroupWriter writer(listing);
    writer.Begin("G00020", "上市类股");
    // These codes are the digits by which the branches of the sub-indices divide the same board.
    writer.AddIndustries('T',
                         {{"水泥", {11}},
                          {"食品", {12}},
                          {"塑胶", {13}},
                          {"纺织纤维", {14}},
                          {"电机机械", {15}},
                          {"电器电缆", {16}},
                          {"化学生技", {17}},
                          {"玻璃陶瓷", {18}},
                          {"造纸", {19}},
                          {"钢铁", {20}},
                          {"橡胶", {21}},
                          {"汽车", {22}},
                          {"电子", {23, 24, 30, 35, 61, 80}},
                          {"建材营造", {25}},
                          {"航运", {26}},
                          {"观光餐旅", {27}},
                          {"金融保险", {28}},
                          {"贸易百货", {29}},
                          {"其他", {99}}});
    writer.Begin("G00030", "上柜类股");
    writer.AddIndustries(
        'O', {{"电子", {31, 32, 53, 54, 64, 82}}, {"生技医疗", {41, 65}}, {"材料", {47}}, {"文化创意", {84}}});
    writer.Begin("G03020", "港股行业");
    // Each industry covers two sectors. Property has number 100 and becomes "G13020100".
    writer.AddIndustries('H',
                         {{"地产", {100, 101}},
                          {"金融", {102, 103}},
                          {"消费", {104, 105}},
                          {"工业", {106, 107}},
                          {"资讯科技", {108, 109}}});

    // Themes ask for this because the other conditions would let funds or other kinds of stock
    // pass as well.
    const auto isCompany = [](const Security& stock) { return stock.type == kTypeStock && stock.subType == kSubStock; };
    writer.Begin("G04010", "概念股");
    // Themes look at no board and may overlap: a large company of sector 35 is in this one, in the
    // next and in the group of its trade.
    writer.Add(20, "权值股", [&](const Security& stock) { return isCompany(stock) && stock.shares >= 1'500'000; });
    writer.Add(50, "半导体", [&](const Security& stock) {
        return isCompany(stock) && (stock.sector == 23 || stock.sector == 35);
    });
    writer.Add(60, "内需", [&](const Security& stock) {
        return isCompany(stock) && (stock.sector == 12 || stock.sector == 27 || stock.sector == 29);
    });
    return writer.Take();
}
} // namespace house
