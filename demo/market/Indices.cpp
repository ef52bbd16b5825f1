/*
 * Builds indices as baskets of stocks and splits sectors into smaller trades. MakeIndex gathers
 * the members and sets a divisor that makes the index start at the price asked for.
 * AddSubIndustries calls it once for each trade in the table of branches, and ListSubIndustries
 * finds those indices again. Both make the id with MakeID, so the entries have to be added before
 * they can be found.
 */
#include "market/Indices.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
// What the companies of a sector do. Those with the same first two digits are dealt out in turn.
struct Branch {
    const char* sector; // the code of its index
    // Compared with a stock's sector, and also a part of the id. It keeps the ids of branches
    // apart that share one sector code, as the six of TSE23 do.
    int digits;
    std::vector<const char*> trades;
};
const std::vector<Branch>& ListBranches()
{
    static const std::vector<Branch> branches = {
        {"TSE11", 11, {"水泥製造", "預拌混凝土"}},
        {"TSE12", 12, {"飲料", "油脂飼料", "冷凍食品"}},
        {"TSE13", 13, {"塑膠原料", "塑膠製品", "薄膜"}},
        {"TSE14", 14, {"聚酯原料", "織布染整", "成衣"}},
        {"TSE15", 15, {"工具機", "自動化設備", "重電"}},
        {"TSE16", 16, {"電線", "電纜材料"}},
        {"TSE17", 17, {"基本化學", "製藥", "醫療器材"}},
        {"TSE18", 18, {"玻璃", "陶瓷"}},
        {"TSE19", 19, {"工業用紙", "家庭用紙"}},
        {"TSE20", 20, {"不銹鋼", "碳鋼", "鋼鐵製品"}},
        {"TSE21", 21, {"輪胎", "橡膠製品"}},
        {"TSE22", 22, {"整車", "汽車零組件"}},
        {"TSE23", 23, {"電腦及週邊", "伺服器"}},
        {"TSE23", 24, {"電子零組件", "被動元件"}},
        {"TSE23", 30, {"光電"}},
        {"TSE23", 35, {"半導體"}},
        {"TSE23", 61, {"通信網路"}},
        {"TSE23", 80, {"電子通路"}},
        {"TSE25", 25, {"住宅營建", "營造工程"}},
        {"TSE26", 26, {"貨櫃航運", "散裝航運", "航空物流"}},
        {"TSE27", 27, {"飯店", "餐飲"}},
        {"TSE28", 28, {"金控", "銀行", "保險證券"}},
        {"TSE29", 29, {"百貨", "貿易通路"}},
        {"TSE99", 99, {"綠能環保", "運動休閒", "其他服務"}},
    };
    return branches;
}

constexpr int kFirstPrice = 100'00;

// The second trade of digits 24 in TSE23 becomes "TSE23242.TW".
CString MakeID(const Branch& branch, int trade)
{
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
        // Indices stand in the same list, and this keeps them from becoming members of one
        // another.
        if (member.origin != Origin::Walk || !isMember(member)) continue;
        // Members are kept as places in the list, so its entries must keep their order afterwards.
        index.members.push_back(place);
        worth += static_cast<double>(member.shares) * member.lotSize * member.firstPrice;
    }
    // Worth at first prices divided by this gives firstPrice: 5,000,000 and a first price of
    // 10,000 make a divisor of 500.
    index.divisor = worth / firstPrice;
    index.firstPrice = firstPrice;
    return index;
}

void Listing::AddSubIndustries()
{
    for (const Branch& branch : ListBranches()) {
        const int trades = static_cast<int>(branch.trades.size());
        for (int trade = 0; trade < trades; ++trade) {
            // The index is complete before Add puts it into the list that MakeIndex has just read.
            Add(MakeIndex(all_,
                          MakeID(branch, trade),
                          branch.trades[trade],
                          kTypeSubIndex,
                          kFirstPrice,
                          [&](const Security& stock) {
                              // With three trades a stock whose number leaves a remainder of 1
                              // goes to the second. Each stock of the branch thus belongs to
                              // exactly one trade.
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
        // The search goes on after a match, because a sector can have several branches. TSE23
        // yields eight places, and a code that is not in the table yields none.
        if (sector.Code() != branch.sector) continue;
        for (int trade = 0; trade < std::ssize(branch.trades); ++trade)
            places.push_back(listing.Find(MakeID(branch, trade)));
    }
    return places;
}
} // namespace house
