/*
 * Sorts securities into industries by board and sector, and writes the industries and some themes
 * as a two-level tree of symbol groups. The table in ListIndustries is the one source for this:
 * AddIndustries turns its rows into groups, and FindIndustry searches the same rows, so both agree
 * on where a stock belongs. ListIndustryGroups drives the writer, one parent group after another.
 */
#include "exchange/Industries.h"

#include "RvProxy/SymbolGroups.h"

#include <algorithm>

namespace house
{
namespace
{
// Begin must come before Add, since each group is hung below the parent begun last. Take ends the
// work, as it moves the groups out.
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
        // Mid drops the "G0" of the parent, and the number fills three digits. Numbers must differ
        // below one parent, or two groups would share a key.
        FeedGroup group{.info = {kSystemGroups, Format("G1%s%03d", Mid(parent_, 2), number), name}, .parent = parent_};
        for (const Security& security : listing_.All()) {
            if (security.origin == Origin::Walk && isMember(security)) group.symbols.push_back(security.id);
        }
        // A group is written even when no security matched, so the tree does not depend on the
        // listing.
        groups_.push_back(std::move(group));
    }

    void AddIndustries(char board)
    {
        for (const Industry& industry : ListIndustries()) {
            if (industry.board != board) continue;
            // The number is the first sector of the row, so electronics on board 'T' gets 23.
            // Putting another sector first would change the group's key.
            Add(industry.Number(), industry.name, [&](const Security& stock) { return industry.Has(stock); });
        }
    }

    std::vector<FeedGroup> Take() { return std::move(groups_); }

private:
    const Listing& listing_;
    CString parent_;
    std::vector<FeedGroup> groups_;
};
} // namespace

// The board has to match as well as the sector, so a row never takes stocks from another board.
bool Industry::Has(const Security& security) const
{
    return security.board == board && std::ranges::count(sectors, security.sector) > 0;
}

const std::vector<Industry>& ListIndustries()
{
    // Built once and never changed, which lets FindIndustry hand out pointers into it. Each row
    // needs at least one sector, because Number reads the first.
    static const std::vector<Industry> industries = {
        {'T', "水泥", {11}},
        {'T', "食品", {12}},
        {'T', "塑胶", {13}},
        {'T', "纺织纤维", {14}},
        {'T', "电机机械", {15}},
        {'T', "电器电缆", {16}},
        {'T', "化学生技医疗", {17}},
        {'T', "玻璃陶瓷", {18}},
        {'T', "造纸", {19}},
        {'T', "钢铁", {20}},
        {'T', "橡胶", {21}},
        {'T', "汽车", {22}},
        {'T', "电子", {23, 24, 30, 35, 61, 80}},
        {'T', "建材营造", {25}},
        {'T', "航运", {26}},
        {'T', "观光餐旅", {27}},
        {'T', "金融保险", {28}},
        {'T', "贸易百货", {29}},
        {'T', "其他", {99}},
        {'O', "电子", {31, 32, 53, 54, 64, 82}},
        {'O', "生技医疗", {41, 65}},
        {'O', "材料", {47}},
        {'O', "文化创意", {84}},
        {'H', "金融", {107}},
        {'H', "地产", {103}},
        {'H', "工业", {109, 101, 105}},
        {'H', "科技", {102}},
        {'H', "医药", {108}},
        {'H', "消费", {104}},
        {'H', "综合", {100, 106}},
    };
    return industries;
}

const Industry* FindIndustry(const Security& stock)
{
    const auto& all = ListIndustries();
    // The first match is the only one, as no sector stands twice under the same board.
    const auto own = std::ranges::find_if(all, [&](const Industry& industry) { return industry.Has(stock); });
    return own == all.end() ? nullptr : &*own;
}

std::vector<FeedGroup> ListIndustryGroups(const Listing& listing)
{
    GroupWriter writer(listing);
    writer.Begin("G00020", "上市类股");
    writer.AddIndustries('T');
    writer.Begin("G00030", "上柜类股");
    writer.AddIndustries('O');
    writer.Begin("G03020", "港股行业");
    writer.AddIndustries('H');

    // Themes are for companies only. Unlike industries they may overlap: a large stock of sector
    // 23 is in both of the first two.
    const auto isCompany = [](const Security& stock) { return stock.type == kTypeStock && stock.subType == kSubStock; };
    writer.Begin("G04010", "概念股");
    // Shares are counted in lots here; MakeIndex multiplies them by the lot size.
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
