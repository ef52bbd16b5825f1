/*
 * Runs one command of the plug-in against a local server that gives a prepared answer, and keeps
 * what was sent and what came back. Ask does the whole round; GetValues, GetRecords and Members
 * turn its parts into short texts with bars, so that a test can compare many columns at once.
 * ReadShortRow makes both the answer and the expected record from one line of words, and
 * ExpectColumns joins it with Ask for commands that answer one row.
 */
#include "Asked.h"

#include "core/CodePage.h"
#include "core/Xml.h"
#include "core/testing/AnswerServer.h"
#include "protocol/FormWriter.h"

#include <gtest/gtest.h>

namespace
{
CString ReadFields(const CXmlNode& record)
{
    // Values are placed by the number in their name, not by their order. A number that is left out
    // shows as a dash, so F0='a' F2='b' reads a|-|b and differs from an empty value.
    std::vector<CString> values;
    for (const auto& [name, value] : record.GetAttributes()) {
        const auto number = static_cast<std::size_t>(ToInt(Mid(name, 1)));
        if (values.size() <= number) values.resize(number + 1, "-");
        values[number] = value;
    }
    CString text;
    for (const CString& value : values)
        text += value + "|";
    if (!text.empty()) text.pop_back();
    return text;
}
} // namespace

CString Asked::GetValues() const
{
    CString values;
    // Stops at the first number that is missing, so fields behind a gap do not show.
    for (int i = 0; form.contains(Format("p%d", i)); ++i)
        values += (i ? "|" : "") + form.at(Format("p%d", i));
    return values;
}

std::vector<CString> Asked::GetRecords() const
{
    std::vector<CString> records;
    const CXmlNode data = ParseXml(result).SelectSingleNode("Data");
    for (const CXmlNode& record : data.SelectSingleNode("Records").GetChildren("Record")) {
        records.push_back(ReadFields(record));
        // Details follow their record directly and start with a blank, which tells them from
        // records.
        for (const CXmlNode& detail : record.GetChildren("Detail"))
            records.push_back(" " + ReadFields(detail));
    }
    return records;
}

CString Members(const CTradeRecord& record, int first, int last)
{
    CString text;
    for (int i = first; i <= last; ++i)
        text += (i > first ? "|" : "") + record.Get(i);
    return text;
}

Asked Ask(const Question& question, const CString& answer)
{
    // Must stand before the server, whose handler writes into it through a reference: locals end
    // in reverse order, so the server goes first.
    Asked asked;
    const CAnswerServer server([&](const CString& request) {
        const auto head = request.find("\r\n\r\n");
        // Six letters are skipped for "POST /", so the target is hk/eStockPosition.aspx without
        // the slash in front. With several requests the last one stays here, and the counter tells
        // how many there were.
        const CString target = request.substr(6, request.find(' ', 6) - 6);
        ++asked.requests;
        asked.endpoint = target;
        asked.body = request.substr(head + 4);
        asked.form = ReadForm(asked.body, "big5");
        return OkReply(ToCodePage(
            "<?xml version='1.0' encoding='big5'?><Result ServerTime='093015'>" + answer + "</Result>", "big5"));
    });

    DUDObject* plugin = nullptr;
    GetTSObject(&plugin);
    plugin->SetEncoding("", true);
    plugin->SetMarketFlags(0xFF);
    // Without encryption the handler can read the form. The extra hk/ lets the endpoint show which
    // of the two addresses was used, though one server answers both.
    plugin->Init(Format("<TSInitData><StockServer>%s</StockServer><HKStockServer>%shk/</HKStockServer>"
                        "<Encrypt>0</Encrypt></TSInitData>",
                        server.GetAddress(),
                        server.GetAddress()));
    // A name or order sets lead to ExecuteMulti, which takes no signature and no context of its
    // own: each order set brings them.
    const bool isMulti = !question.endpoint.empty() || !question.orderSets.empty();
    // Bound by position, so these names must keep the order of the members in Question.
    const auto& [group, subCommand, rows, accounts, signature, context, endpoint, orderSets] = question;
    asked.outcome =
        isMulti
            ? plugin->ExecuteMulti(group, subCommand, endpoint, accounts, rows, orderSets, asked.result, &asked.items)
            : plugin->Execute(group, subCommand, accounts, signature, rows, context, asked.result, &asked.items);
    asked.result = FromCodePage(asked.result, "big5");
    return asked;
}

ShortRow ReadShortRow(const CString& text)
{
    // The word A=5>B sends A='5' and expects B; A=5 expects 5, and A alone sends and expects its
    // own name. A plus in front sends the attribute without expecting a column, and a lone dash
    // expects a column that was left out.
    ShortRow row;
    for (CString word : Split(Replace(text, "\n", " "), " ")) {
        if (word.empty()) continue;
        const bool hasColumn = word[0] != '+';
        if (!hasColumn) word.erase(0, 1);
        // Blanks part the words, so a value writes its own as ~, and they are put back after the
        // split.
        std::ranges::replace(word, '~', ' ');
        const auto end = std::min(word.find('>'), word.size());
        const CString attribute = word == "-" ? CString() : word.substr(0, end);
        const auto equals = std::min(attribute.find('='), attribute.size());
        const CString value = attribute.substr(equals == attribute.size() ? 0 : equals + 1);
        if (!attribute.empty()) row.attributes += attribute.substr(0, equals) + "='" + value + "' ";
        const CString shown = end < word.size() ? word.substr(end + 1) : word == "-" ? word : value;
        if (hasColumn) row.record += shown + "|";
    }
    if (!row.record.empty()) row.record.pop_back();
    return row;
}

void ExpectColumns(const TableCase& table)
{
    const ShortRow row = ReadShortRow(table.columns);
    const Asked asked =
        Ask({.group = table.group, .subCommand = table.subCommand}, "<Data><Row " + row.attributes + "/></Data>");
    EXPECT_EQ(asked.outcome, DUDObject::Done) << table.endpoint;
    EXPECT_EQ(asked.endpoint, table.endpoint);
    EXPECT_NE(asked.result.find("<ServerTime>093015</ServerTime>"), CString::npos);
    // One row was answered, so one record without details must come back, its columns in the order
    // of the words.
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{row.record}) << table.endpoint;
}
