/*
 * Edits a watch list at the table's cursor and repeats each accepted change in the rows. The list
 * is asked first, and rows are touched only once it agrees, so a refusal leaves both as they were.
 * Row numbers and list positions differ, which is why every call to the list goes through a row's
 * position. Successful edits finish in EndAt, which sets the cursor and scrolls it into view.
 */
#include "quote/QuoteListEditor.h"

using Outcome = CQuoteListEditor::Outcome;

void BuildRows(CQuoteRows& rows, const CStockList& list)
{
    std::vector<CString> symbols;
    for (int index = 0; index < list.GetCount(); ++index)
        symbols.push_back(list.GetSymbolID(index));
    std::vector<CQuoteRows::Section> sections;
    for (const auto& [position, caption] : list.GetSeparators())
        sections.emplace_back(position, caption);
    rows.BuildRows(symbols, sections);
}

CQuoteListEditor::CQuoteListEditor(const std::shared_ptr<CStockList>& list, CQuoteRows& rows, CQuotePaging& paging)
    : list_(list), rows_(rows), paging_(paging)
{
}

Outcome CQuoteListEditor::AddSymbol(const CString& symbol, CStockList::Place place)
{
    if (!CanEdit()) return Outcome::Refused;
    if (GoToSymbol(symbol)) return Outcome::Exists;
    const int cursor = paging_.GetCursor();
    if (cursor < 0) return AddFirstSymbol(symbol);

    const int position = rows_[cursor].position;
    if (!list_->InsertSymbol(position, symbol, place)) return Outcome::Refused;
    // With the cursor on row 4 at position 7, After puts the new row at 5 with position 8, and
    // Before at 4 with position 7.
    const int behind = place == CStockList::Place::After ? 1 : 0;
    rows_.InsertRow(cursor + behind, position + behind, symbol);
    return EndAt(cursor + behind);
}

// A list without symbols may have headings: it goes below the first one.
Outcome CQuoteListEditor::AddFirstSymbol(const CString& symbol)
{
    if (!list_->InsertSymbol(0, symbol, CStockList::Place::After)) return Outcome::Refused;
    BuildRows(rows_, *list_);
    // Row 0 may be a heading; SetCursor goes on to the nearest symbol.
    return EndAt(0);
}

Outcome CQuoteListEditor::ReplaceSymbol(const CString& symbol)
{
    if (!HasCursorSymbol()) return Outcome::Refused;
    // This also catches the symbol under the cursor itself, so replacing it by itself gives Exists
    // and writes nothing.
    if (GoToSymbol(symbol)) return Outcome::Exists;
    const int cursor = paging_.GetCursor();
    if (!list_->ReplaceSymbol(rows_[cursor].position, symbol)) return Outcome::Refused;
    rows_.ReplaceSymbol(cursor, symbol);
    return EndAt(cursor);
}

Outcome CQuoteListEditor::MoveSymbol(RowStep step)
{
    if (!HasCursorSymbol()) return Outcome::Refused;
    const int cursor = paging_.GetCursor();
    // The search starts one step past the cursor, or it would find the cursor's own row.
    const int other = rows_.FindSymbolRow(cursor + static_cast<int>(step), step);
    if (other < 0 || !list_->SwapSymbols(rows_[cursor].position, rows_[other].position)) return Outcome::Refused;
    rows_.SwapSymbols(cursor, other);
    return EndAt(other);
}

Outcome CQuoteListEditor::DeleteSymbol()
{
    if (!HasCursorSymbol()) return Outcome::Refused;
    const int cursor = paging_.GetCursor();
    if (!list_->DeleteSymbol(rows_[cursor].position)) return Outcome::Refused;
    rows_.RemoveRow(cursor);
    // The row after the deleted one now has this number.
    return EndAt(cursor);
}

bool CQuoteListEditor::GoToSymbol(const CString& symbol)
{
    const int row = rows_.FindRowOfSymbol(symbol);
    if (row >= 0) EndAt(row);
    return row >= 0;
}

Outcome CQuoteListEditor::EndAt(int row)
{
    paging_.SetCursor(row);
    paging_.RevealCursor();
    return Outcome::Changed;
}
