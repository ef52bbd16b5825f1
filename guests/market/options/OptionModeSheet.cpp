// The settings of an option chain: its product, how it stands, and its columns.
#include "market/options/OptionModeData.h"
#include "market/options/OptionProducts.h"
#include "model/Rotation.h"
#include "panes/SettingsPage.h"
#include "resources/texts/Options.h"
#include "symbols/MarketTables.h"
#include "symbols/StockMgr.h"

namespace
{
using setting::Option;
using setting::Value;
using Data = COptionModeData;

// Unchecked casts: they hold only because this sheet is made for pane::Option, whose settings must
// be a COptionModeData.
const Data& Of(const CModeData& all) { return static_cast<const Data&>(all); }
Data& Of(CModeData& all) { return static_cast<Data&>(all); }

// By their place among those that the market lists now.
std::vector<OptionProduct> ListProducts()
{
    // Goes from underlying to class to product, and is built anew on each call. kProduct and
    // ListProductNames both count places in this order, so they must go on using the same list.
    std::vector<OptionProduct> products;
    for (const OptionProduct& first : GetOptionUnderlyingList())
        for (const CString& kind : GetOptionProductsOfUnderlying(first.underlying))
            std::ranges::move(GetOptionProductsOfClass(first.underlying, kind), std::back_inserter(products));
    return products;
}

// Translates between the stored symbol and a place in the list. A symbol that isn't listed gets
// the place behind the last, 5 among five products, which matches no option; the setter refuses
// that same number, so an unlisted symbol isn't lost when the setting is written back unchanged.
const Value<int> kProduct(
    [](const CModeData& all) {
        CString shown;
        // Gives the first product when none is stored, so the choice shows what the chain itself
        // shows. If there is none at all, shown stays empty and isn't found.
        all.GetSymbol(shown);
        const std::vector<OptionProduct> products = ListProducts();
        const auto found = std::ranges::find(products, shown, &OptionProduct::symbol);
        return static_cast<int>(found - products.begin());
    },
    [](CModeData& all, const int& place) {
        const std::vector<OptionProduct> products = ListProducts();
        if (place >= 0 && place < std::ssize(products)) Of(all).symbolID = products[place].symbol;
    });

std::vector<Option> ListProductNames()
{
    std::vector<Option> options;
    // The number counts along with the list, and is the index that kProduct's setter uses.
    for (int place = 0; const OptionProduct& product : ListProducts())
        options.push_back({product.name, place++});
    return options;
}

// Reads the fields as the chain uses them, without doubles and impossible ones, but writes the
// choice as it is. Clearing every column therefore stores an empty list, for which GetFields gives
// the usual six again.
const Value<std::vector<int>> kColumns([](const CModeData& all) { return Of(all).GetFields(); },
                                       [](CModeData& all, const std::vector<int>& fields) {
                                           Of(all).titleID = fields;
                                       });

std::vector<Option> ListColumns()
{
    // The order here is that in which the columns are offered. There are 26, below the 42 of
    // kMostColumns, so GetFields has no need to cut even a full selection.
    constexpr int kOffered[] = {field::BestBid,
                                field::BestAsk,
                                field::Price,
                                field::Change,
                                field::ChangeRatio,
                                field::Volume,
                                field::TotalVolume,
                                field::BestBidVolume,
                                field::BestAskVolume,
                                field::ReferencePrice,
                                field::Open,
                                field::High,
                                field::Low,
                                field::AveragePrice,
                                field::OuterShare,
                                field::IntrinsicValue,
                                field::TimeValue,
                                field::Delta,
                                field::Gamma,
                                field::Theta,
                                field::Vega,
                                field::Rho,
                                field::ImpliedVolatility,
                                field::HistoricalVolatility,
                                field::TheoryPrice,
                                field::ProfitRate};
    std::vector<Option> options;
    for (const int field : kOffered) {
        const CString name = GetStockMgr()->GetTitleMgr()->GetFieldName(field);
        // A field that the title table has no name for isn't offered.
        if (!name.empty()) options.push_back({name, field});
    }
    return options;
}

// Two pages, one for what the chain shows and one for columns and fonts. Most controls are bound
// straight to a field of the settings by a member pointer; only product and columns go through
// kProduct and kColumns, because what is shown there differs from what is stored.
class COptionModeSheet : public CModePropertySheet
{
public:
    // The pages are members, so they are complete before this body runs and last as long as the
    // sheet that they are added to.
    COptionModeSheet() : CModePropertySheet(pane::Option)
    {
        ListProducts(); // the market tells them by the time that he chooses among them
        AddPage(content_);
        AddPage(columns_);
    }

private:
    // These controls are independent of each other, but their effects are not. Months as columns
    // count only when arranged by strike, an arrangement by strike doesn't count for spreads, and
    // showArbitrage counts only in the T form; COptionModeData settles this in IsByStrike,
    // IsOnItsSide and ShowsOwnColumns. The limits for the rotation time are those that
    // ApplyDefaultFonts enforces, so both must keep using the same constants. ListProductNames is
    // handed over as a function, not as a finished list.
    CSettingsPage content_{
        text::OptionContentPage,
        {
            setting::Frame(text::OptionProductFrame),
            setting::Choice(text::OptionProductLabel, kProduct, ListProductNames),
            setting::Frame(text::OptionView),
            setting::Choice({}, &Data::showType,
                            {{text::OptionTForm, Data::TForm},
                             {text::OptionCalls, Data::Calls},
                             {text::OptionPuts, Data::Puts},
                             {text::OptionSpreads, Data::Spreads}}),
            setting::Check(text::OptionShowQuote, &Data::showQuote),
            setting::Check(text::OptionShowArbitrage, &Data::showArbitrage),
            setting::Frame(text::OptionRotation),
            setting::Check(text::OptionRotate, &Data::cycleMode),
            setting::IfChecked(setting::Number(text::OptionRotationTime, &Data::cycleSec,
                                               {rotation::kShortest, rotation::kLongest}, text::OptionSeconds)),
            setting::NextColumn(),
            setting::Frame(text::OptionArrangement),
            setting::Radios(&Data::type, {{text::OptionsByContractMonth, Data::ByMonth},
                                          {text::OptionsByStrikePrice, Data::ByStrike}}),
            setting::Frame(text::OptionStrikeOrder),
            setting::Radios(&Data::priceSortType,
                            {{text::OptionRising, Data::Rising}, {text::OptionFalling, Data::Falling}}),
            setting::Frame(text::OptionColumnTitles),
            setting::Radios(&Data::fieldType,
                            {{text::OptionQuoteFields, Data::Fields}, {text::OptionMonths, Data::Months}}),
        }};
    // ListColumns is called right here, unlike ListProductNames above, so the names of the columns
    // are fixed when the sheet is constructed.
    CSettingsPage columns_{text::OptionColumnsPage,
                           {
                               setting::Frame(text::OptionQuoteColumns),
                               setting::CheckList(kColumns, ListColumns(), 14),
                               setting::NextColumn(),
                               setting::Fonts(),
                           }};
};
const RuntimeClass<COptionModeSheet> record;
} // namespace
