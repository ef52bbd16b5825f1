/*
 * Takes a text table apart in two steps: SplitLines gives the lines, SplitCells the cells of one
 * line.
 */
#include "core/Table.h"

std::vector<CString> SplitLines(std::string_view table)
{
    // CR LF is replaced first; otherwise its CR would become a line end of its own and add an
    // empty line.
    if (table.starts_with(kTableMark)) table.remove_prefix(kTableMark.size());
    return Split(Replace(Replace(table, "\r\n", "\n"), "\r", "\n"), "\n");
}

// Within quotes a comma belongs to the cell, and two quotes are one.
std::vector<CString> SplitCells(std::string_view line)
{
    // The line `"a ""b"", c",d` gives `a "b", c` and `d`. A quote opens only a cell that is blank
    // so far, so `5" pipe` keeps its quote.
    std::vector<CString> cells(1);
    bool isQuoted = false;
    for (std::size_t at = 0; at < line.size(); ++at) {
        const bool isQuote = line[at] == '"';
        if (isQuote && isQuoted && line.substr(at + 1).starts_with('"')) cells.back() += line[at++];
        else if (isQuote && (isQuoted || Trim(cells.back()).empty())) isQuoted = !isQuoted;
        else if (line[at] == ',' && !isQuoted) cells.emplace_back();
        else cells.back() += line[at];
    }
    return cells;
}
