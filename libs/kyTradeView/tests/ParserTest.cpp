/*
 * Checks ParseXml with a table of replies, from a full one to one that breaks off.
 */
#include "kyTradeView/TradeViewParser.h"

namespace
{
TEST(Replies, AreReadByColumnAndNoReplyIsNoEmptyList)
{
    using Rows = std::vector<CTradeViewParser::Row>;
    // Column 1 has no field and must come back empty; the row without STOCK is dropped.
    constexpr ViewFieldDef kFields[] = {{2, "STOCK", true}, {0, "QTY"}};
    const std::pair<const char*, std::optional<Rows>> cases[] = {
        {"<Info><Data><Row STOCK=' 2330 ' QTY='5'/><Row QTY='1'/><Row><STOCK>2317</STOCK></Row></Data></Info>",
         Rows{{"5", "", "2330"}, {"", "", "2317"}}},
        {"<Data/>", Rows{}},
        {"<Info/>", std::nullopt},
        {"<Info><Data><Row", std::nullopt},
    };
    for (const auto& [xml, rows] : cases)
        EXPECT_EQ(CTradeViewParser::ParseXml(xml, kFields), rows) << xml;
}
} // namespace
