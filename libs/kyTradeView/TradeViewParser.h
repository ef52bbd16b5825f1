// Reads the rows in the reply of an endpoint that was asked by name.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "core/Text.h"

#include <optional>
#include <span>

struct ViewFieldDef {
    int index = 0;           // of its column
    std::string_view name;   // of an attribute of the row, or of an element in it
    bool isRequired = false; // rows without it are left out
};

struct CTradeViewParser {
    using Row = std::vector<CString>; // by column; what is missing is empty

    // The rows are the elements in the first "Data". None when the text has no such element.
    static std::optional<std::vector<Row>> ParseXml(const CString& xml, std::span<const ViewFieldDef> fields);

    // Cash, Margin or Short, of the server's number or word.
    static std::optional<Lm_OT> ParseOT(const CString& text);

    static CString GetZelkID(const CString& stockID); // the symbol of a stock of Taiwan; empty when unknown
};
