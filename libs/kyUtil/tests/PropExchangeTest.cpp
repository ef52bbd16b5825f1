/*
 * Tests that one DoPropExchange routine both writes a structure to XML and reads it back, nested
 * section and list included, and that defaults step in for what is missing.
 */
#include "kyUtil/PropExchange.h"

namespace
{
struct Basket {
    void DoPropExchange(CXTPPropExchangeXMLNode px)
    {
        px.Exchange("Name", name, "new");
        px.GetSection("Made").Exchange("At", made);
        px.ExchangeAll("Lot", lots, [](auto& each, int& count) { each.Exchange("Count", count, 1); });
    }
    friend bool operator==(const Basket&, const Basket&) = default;

    CString name;
    CTime made;
    std::vector<int> lots;
};

TEST(PropExchange, OneRoutineStoresAndLoadsAndBearsWhatIsMissing)
{
    const auto load = [](const CString& text) {
        // Filled with other values first, so that a member which loading leaves alone is noticed.
        Basket basket{"old", CTime(5), {9, 9, 9}};
        basket.DoPropExchange(CXTPPropExchangeXMLNode::Loading(ParseXml(text)));
        return basket;
    };
    Basket stored{"<台积电>", CTime(1'800'000'000), {2, 30}};
    const auto storing = CXTPPropExchangeXMLNode::Storing(MakeXml("Basket"));
    stored.DoPropExchange(storing);
    EXPECT_EQ(load(storing.GetXML()), stored);
    // Name and Made are missing, and the one Lot has no readable number: it still counts as an
    // element and gets the default 1.
    EXPECT_EQ(load(R"(<Basket><Lot Count="x"/></Basket>)"), (Basket{"new", {}, {1}}));
}
} // namespace
