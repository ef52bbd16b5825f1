/*
 * Makes indices out of listed securities, weighted by what all their shares are worth, and divides
 * the sectors of Taiwan's main board into smaller ones. One table of branches serves both
 * directions: AddSubIndustries creates the indices from it, and ListSubIndustries rebuilds the
 * same symbols to look them up. The indices must therefore have been added before they are listed.
 */
#include "exchange/Indices.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
// What the companies of a sector do. Those with the same first two digits are dealt out in turn.
struct Branch {
    const char* sector; // the code of its index
    int digits;
    // The position of a name decides both the last digit of the symbol and which stocks belong to
    // it, so reordering a row moves stocks between indices.
    std::vector<const char*> trades;
};
const std::vector<Branch>& ListBranches()
{
    static const std::vector<Branch> branches = {
        {"TSE11", 11, {"水泥制造", "预拌混凝土"}},
        {"TSE12", 12, {"饮料", "油脂饲料", "冷冻食品"}},
        {"TSE13", 13, {"塑胶原料", "塑胶制品", "薄膜"}},
        {"TSE14", 14, {"聚酯原料", "织布染整", "成衣"}},
        {"TSE15", 15, {"工具机", "自动化设备", "重电"}},
        {"TSE16", 16, {"电线", "电缆材料"}},
        {"TSE17", 17, {"基本化学", "制药", "医疗器材"}},
        {"TSE18", 18, {"玻璃", "陶瓷"}},
        {"TSE19", 19, {"工业用纸", "家庭用纸"}},
        {"TSE20", 20, {"不锈钢", "碳钢", "钢铁制品"}},
        {"TSE21", 21, {"轮胎", "橡胶制品"}},
        {"TSE22", 22, {"整车", "汽车零组件"}},
        {"TSE23", 23, {"电脑及周边", "伺服器"}},
        {"TSE23", 24, {"电子零组件", "被动元件"}},
        {"TSE23", 30, {"光电"}},
        {"TSE23", 35, {"半导体"}},
        {"TSE23", 61, {"通信网路"}},
        {"TSE23", 80, {"电子通路"}},
        {"TSE25", 25, {"住宅营建", "营造工程"}},
        {"TSE26", 26, {"货柜航运", "散装航运", "航空物流"}},
        {"TSE27", 27, {"饭店", "餐饮"}},
        {"TSE28", 28, {"金控", "银行", "保险证券"}},
        {"TSE29", 29, {"百货", "贸易通路"}},
        {"TSE99", 99, {"绿能环保", "运动休闲", "其他服务"}},
    };
    return branches;
}

// 100.00, as indices use the Free ladder with its two decimals.
constexpr int kFirstPrice = 100'00;

CString MakeID(const Branch& branch, int trade)
{
    // The digits keep apart the rows that share a sector: the first trades of 23 and 24 become
    // "TSE23231.TW" and "TSE23241.TW".
    return Format("%s%02d%d.TW", branch.sector, branch.digits, trade + 1);
}
} // namespace

Security MakeIndex(const std::vector<Security>& all, const CString& id, const CString& name, int type, int firstPrice,
                   const std::function<bool(const Security&)>& isMember)
{
    Security index{.id = id,
                   .name = name,
                   .exchange = kExchTW,
                   .type = type,
                   .origin = Origin::Basket,
                   .ladder = LadderKind::Free};
    double worth = 0;
    for (int place = 0; place < static_cast<int>(all.size()); ++place) {
        const Security& member = all[static_cast<std::size_t>(place)];
        // Only securities with a price walk of their own count, so an index, whose origin is
        // Basket, cannot become a member of another.
        if (member.origin != Origin::Walk || !isMember(member)) continue;
        // Members are kept as positions in all, so they hold only while the order of that vector
        // stays as it is.
        index.members.push_back(place);
        index.hours = member.hours;
        // The conversion comes first so that the whole product is reckoned in double and cannot
        // overflow an int.
        worth += static_cast<double>(member.shares) * member.lotSize * member.firstPrice;
    }
    // Chosen so that the members' first prices yield firstPrice: a worth of 5,000,000,000 over
    // 10,000 gives 500,000, and dividing the worth by that gives 10,000 again.
    index.divisor = worth / firstPrice;
    index.firstPrice = firstPrice;
    return index;
}

void Listing::AddSubIndustries()
{
    for (const Branch& branch : ListBranches()) {
        const int trades = static_cast<int>(branch.trades.size());
        for (int trade = 0; trade < trades; ++trade) {
            Add(MakeIndex(all_,
                          MakeID(branch, trade),
                          branch.trades[trade],
                          kTypeSubIndex,
                          kFirstPrice,
                          [&](const Security& stock) {
                              // The remainder deals the stocks out, each to just one trade of its
                              // branch: among three trades, number 1102 leaves 1 and goes to the
                              // second.
                              return stock.board == 'T' && stock.sector == branch.digits &&
                                     ToInt(stock.id) % trades == trade;
                          }));
        }
    }
}

std::vector<int> ListSubIndustries(const Listing& listing, const Security& sector)
{
    std::vector<int> places;
    for (const Branch& branch : ListBranches()) {
        // No stop at the first match, as a sector may have several rows: "TSE23" has six, which
        // give eight indices.
        if (sector.Code() != branch.sector) continue;
        for (int trade = 0; trade < std::ssize(branch.trades); ++trade)
            places.push_back(listing.Find(MakeID(branch, trade)));
    }
    return places;
}
} // namespace house
