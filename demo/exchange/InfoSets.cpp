/*
 * Answers requests for small reference tables, each row being a list of texts whose meaning hangs
 * on its position. GetInfoSet picks the table by its number and fills it from constants here or
 * from the lists of brokers, industries, exchanges and option products. The overview template and
 * the names of figures are made elsewhere and passed on. MultiplierOf reads the same contract
 * table that is sent out, so reckoning and display use one multiplier.
 */
#include "exchange/Symbols.h"

#include "exchange/Brokers.h"
#include "exchange/DailyFigures.h"
#include "exchange/FixPages.h"
#include "exchange/Industries.h"
#include "exchange/OptionProducts.h"

#include "RvProxy/DataSets.h"

namespace house
{
namespace
{
struct Contract {
    const char* product;
    // Kept as text because it is sent as text; MultiplierOf converts it when a number is needed.
    const char* multiplier;
};
constexpr Contract kContracts[] = {{"FITX", "200"},
                                   {"FITXN", "200"},
                                   {"FIMTX", "50"},
                                   {"FIMTXN", "50"},
                                   {"FITE", "4000"},
                                   {"FITF", "1000"},
                                   {"TXO", "50"},
                                   {"TXON", "50"},
                                   {"TEO", "1000"}};

// Where the sectors of a market are compared, and the indices that stand for them.
struct MoneyFlow {
    char board;
    const char* group;
    const char* key;
    const char* category;
    const char* number;
    // A pattern whose %d takes the industry's number: 23 on board 'T' gives "TSE23.TW".
    const char* index;
};
// Every board in ListIndustries needs a row here, as GetInfoSet uses what it finds without
// checking for the end.
constexpr MoneyFlow kMoneyFlows[] = {{'T', "台股", "1", "上市类股", "1", "TSE%d.TW"},
                                     {'O', "台股", "1", "上柜类股", "2", "OTC%d.TW"},
                                     {'H', "港股", "3", "类股", "1", "HSI%d.HK"}};
} // namespace

// The whole name must match, so "TXO" and "TXON" have rows of their own. A product without a row
// counts as 1, which leaves a multiplied amount as it was.
int MultiplierOf(std::string_view product)
{
    const auto contract = std::ranges::find(kContracts, product, &Contract::product);
    return contract == std::end(kContracts) ? 1 : ToInt(contract->multiplier);
}

DataTable GetInfoSet(const Listing& listing, int set)
{
    if (set == kOverviewTemplate) return WriteOverviewTemplate(listing);
    DataTable table;
    const auto add = [&](std::vector<CString> texts) { table.rows.push_back({std::move(texts), 0}); };
    switch (set) {
    case infoset::LevelNames:
        add({"SR0018", "压力二"});
        add({"SR0019", "压力一"});
        add({"SR0020", "支撑一"});
        add({"SR0021", "支撑二"});
        break;
    case infoset::Contracts:
        for (const auto& [product, multiplier] : kContracts)
            add({product, "", multiplier});
        break;
    case infoset::Volatility: add({"", "", "0"}); break;
    case infoset::EmergingBrokers:
        for (const auto& [first, last, name] : kBrokers)
            add({first, name, name, Format("(02)2700-%s", first)});
        break;
    case infoset::HongKongBrokers:
        for (const auto& [first, last, name] : kBrokers)
            add({first, last, name});
        break;
    case infoset::FilterBrokers:
        // The same brokers as in the two sets above, but here the name comes before the number.
        for (const auto& [first, last, name] : kBrokers)
            add({name, first});
        break;
    case infoset::SymbolGroups: // whose names may have colours of their own
        for (const auto& [id, name, date] : ListExchanges())
            add({std::to_string(id), name});
        break;
    case infoset::MoneyFlow:
        for (const Industry& industry : ListIndustries()) {
            // Bound to the row by reference; the names follow the order of MoneyFlow's fields, so
            // a new field must be added here too.
            const auto& [board, group, key, category, number, index] =
                *std::ranges::find(kMoneyFlows, industry.board, &MoneyFlow::board);
            add({group, key, "1", category, number, Format(index, industry.Number()), industry.name});
        }
        break;
    case infoset::OptionProducts:
        for (const OptionProduct& product : kOptionProducts)
            add({"期权", "指数", "指数选择权", product.name, product.id, "0"});
        break;
    case infoset::OptionFutures:
        for (const OptionProduct& product : kOptionProducts)
            add({product.id, product.futures});
        break;
    // Any other number is taken for a set of figure names, and the empty table is dropped.
    default: return ListFigureNames(set);
    }
    return table;
}
} // namespace house
