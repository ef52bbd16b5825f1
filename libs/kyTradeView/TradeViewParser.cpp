/*
 * Turns reply text into rows ordered by column, and server words into credit types and symbols.
 * The functions keep no state, and each has its own way to say that nothing was found: no value,
 * or an empty string.
 */
#include "kyTradeView/TradeViewParser.h"

#include "RvProxy/RvProxy.h"
#include "core/Xml.h"

std::optional<std::vector<CTradeViewParser::Row>> CTradeViewParser::ParseXml(const CString& xml,
                                                                             std::span<const ViewFieldDef> fields)
{
    // The leading :: is needed, or the name would mean this method itself.
    const CXmlNode data = ::ParseXml(xml).SelectSingleNode("descendant-or-self::Data");
    if (!data) return std::nullopt;
    int columns = 0;
    // The highest index sets the width: fields 2 and 0 give three columns, and column 1 stays
    // empty.
    for (const ViewFieldDef& field : fields)
        columns = std::max(columns, field.index + 1);
    std::vector<Row> rows;
    for (const CXmlNode& element : data.GetChildren()) {
        Row row(columns);
        bool isComplete = true;
        for (const ViewFieldDef& field : fields) {
            const CString name(field.name);
            const std::optional<CString> attribute = element.FindAttribute(name);
            // An attribute wins over an element of the same name, even when it is empty.
            row[field.index] = Trim(attribute ? *attribute : element.SelectSingleNode(name).GetText());
            isComplete &= !field.isRequired || !row[field.index].empty();
        }
        if (isComplete) rows.push_back(std::move(row));
    }
    return rows;
}

std::optional<Lm_OT> CTradeViewParser::ParseOT(const CString& text)
{
    const CString word = Trim(text);
    const auto code = static_cast<Lm_OT>(word.size() == 1 ? ToInt(word) : 0);
    // Zero is compared as text, because longer or empty words also get the code 0.
    if (word == "0" || word == "現股" || word == "现股") return Lm_OT::Cash;
    if (IsMargin(code) || word == "融資" || word == "融资") return Lm_OT::Margin;
    if (IsShort(code) || word == "融券") return Lm_OT::Short;
    return std::nullopt;
}

CString CTradeViewParser::GetZelkID(const CString& stockID)
{
    const CString listed = RvGetZelkID(kExchTW, stockID);
    return listed.empty() ? RvGetZelkID(kExchTE, stockID) : listed;
}
