/*
 * Gives tables of quotes to spreadsheets in three ways: as CSV at an address, as formulas on the
 * clipboard and as a saved file. For the first, a topic is registered with the spreadsheet server;
 * a request ends in its Answer, which reads the rows and puts the titles on top. InitDDEServer
 * must come after InitExcelServer, because SetSheetTopic does nothing while there is no server.
 * Notifications go to the same topic's quotes, which wake the requests that wait for them.
 */
#include "kyDDE/QuoteLink.h"

#include "ZelkRTD/QuoteFormula.h"
#include "core/File.h"
#include "kyCommon/FileDialog.h"
#include "kyExcelAp/ExcelServer.h"
#include "kyExcelAp/LinkedQuotes.h"
#include "kyStock/FieldTraits.h"
#include "kySymbol/SymbolList.h"
#include "resources/dialogs/Spreadsheets.h"
#include "resources/texts/Services.h"
#include "ui/Clipboard.h"
#include "ui/Controls.h"
#include "ui/MessageBox.h"

namespace
{
constexpr const char* kTopic = "quotes.csv";

// A text that a spreadsheet would take for a formula stays a text there.
CString ToCell(const CString& text)
{
    // "-5.5" and "--" consist of these characters alone and stay as they are; "=1+1" and "-A1" get
    // an apostrophe in front. An empty text counts as a number here, so text[0] is not reached for
    // it. Quotes inside are doubled, as CSV wants them.
    const bool isNumber = text.find_first_not_of("+-.,%0123456789") == CString::npos;
    const bool isFormula = !isNumber && CString("=+-@").find(text[0]) != CString::npos;
    return "\"" + CString(isFormula ? "'" : "") + Replace(text, "\"", "\"\"") + "\"";
}

// Cells are joined as they come, without the quoting of ToCell: a formula must arrive as a
// formula.
template <class GetCell>
CString WriteRow(const std::vector<int>& fields, const char* separator, GetCell getCell)
{
    std::vector<CString> cells;
    for (const int field : fields)
        cells.push_back(getCell(field));
    return Join(cells, separator) + "\r\n";
}

// Registered under its name as long as it lives. The server keeps a bare pointer, so the
// destructor takes the name away before the quotes go.
class CTableTopic final : public ISheetTopic
{
public:
    CTableTopic(IStockService& stocks, const QuoteReader& reader) : quotes(stocks, reader)
    {
        SetSheetTopic(kTopic, this);
    }
    ~CTableTopic() { SetSheetTopic(kTopic, nullptr); }

    SheetAnswer Answer(const SheetRequest& request) override
    {
        auto table = quotes.Read(request);
        // Some quotes are still on their way. The server asks again, and the rows are then read
        // anew.
        if (!table) return {.isComplete = false};
        // The titles become the first row. The reference stays good because the table does not
        // grow after this.
        std::vector<CString>& titles = *table->emplace(table->begin());
        for (const int field : request.fields)
            titles.push_back(quotes.GetTitle(field));
        return {.text = WriteSheet(*table), .contentType = "text/csv"};
    }

    CLinkedQuotes quotes;
};

std::unique_ptr<CTableTopic> tables;

// Shows the address and copies either it or a block of formulas. It keeps its own copy of the
// table, from which the formulas are built when the button is pressed.
class CSheetLinkDlg : public CDialog
{
    using Item = dialog::SheetLink;

public:
    CSheetLinkDlg(CWnd* owner, SheetRequest table, CString address)
        : CDialog(Item::Id, owner), table_(std::move(table)), address_(std::move(address))
    {
        On(Item::CopyFormulas, &CSheetLinkDlg::CopyFormulas);
        On(Item::CopyAddress, &CSheetLinkDlg::CopyAddress);
    }

protected:
    void DoDataExchange(CDataExchange& dx) override { dx(Item::Address, address_); }

private:
    void CopyFormulas()
    {
        // Tabs part the cells and line ends the rows, so that a paste fills one spreadsheet cell
        // with each formula, below a row of titles.
        CString cells = WriteRow(table_.fields, "\t", [](int field) { return tables->quotes.GetTitle(field); });
        for (const CString& symbol : table_.symbols)
            cells += WriteRow(table_.fields, "\t", [&](int field) { return GetQuoteFormula(symbol, field); });
        Copy(cells, text::SheetFormulasCopied);
    }
    void CopyAddress() { Copy(address_, text::SheetAddressCopied); }
    void Copy(const CString& link, const CString& advice)
    {
        SetClipboard({.text = link});
        GetDlgItem(Item::Done)->SetWindowText(advice);
    }

    const SheetRequest table_;
    CString address_;
};
} // namespace

// The stock service must outlive the topic, which keeps a reference to it until FiniDDEServer. The
// reader is copied.
void InitDDEServer(IStockService& stocks, const QuoteReader& reader)
{
    tables = std::make_unique<CTableTopic>(stocks, reader);
}

void FiniDDEServer() { tables.reset(); }

void OnDDEDSNotify(const RvNotify& notify)
{
    if (tables) tables->quotes.OnNotify(notify);
}

CString GetQuoteTableAddress(const std::vector<CString>& symbols, const std::vector<int>& fields)
{
    return GetSheetAddress(kTopic, {symbols, fields});
}

CString WriteSheet(const std::vector<std::vector<CString>>& table)
{
    CString contents;
    // Each row is a copy, since its cells are rewritten in place and the caller's table must stay
    // as it is.
    for (std::vector<CString> row : table) {
        std::ranges::transform(row, row.begin(), ToCell);
        contents += Join(row, ",") + "\r\n";
    }
    return contents;
}

void DDETA(CWnd* owner, const CString& topic, const std::vector<std::vector<CString>>& table)
{
    CFileDialog dialog(
        {.purpose = CFileDialog::Purpose::Save, .filter = "CSV|*.csv|", .name = Replace(topic, "*", "") + ".csv"},
        owner);
    // The owner may be destroyed while the dialog is open. The message below then gets null
    // instead of a dead window.
    const WndPtr<CWnd> window(owner);
    if (dialog.DoModal() != DialogResult::Ok) return;
    constexpr const char* kEncoding = "\xEF\xBB\xBF"; // by which spreadsheets know it
    const CString& path = dialog.GetPathName();
    if (!ReplaceFile(path, kEncoding + WriteSheet(table)))
        ShowMessage(window.get(), Format(text::NotSaved, path), MB_ICONEXCLAMATION);
}

void ddeQuoteSeltitle(CWnd* owner, const CString& symbols, const CString& fields)
{
    const auto hasText = [](int field) {
        return field > 0 && field != field::Trend && field != field::DayBar && !HasTrait(field, trait::Bar);
    };
    SheetRequest table;
    for (const CString& symbol : Split(symbols, ","))
        if (!symbol.empty() && !IsHeading(symbol)) table.symbols.push_back(symbol);
    // "2,48/49" gives the fields 2, 48 and 49: a table has no turns, so each gets a column of its
    // own. Fields that hasText refuses are left out.
    for (const CString& column : Split(fields, ","))
        for (const CString& field : Split(column, "/")) // those that take turns in a column
            if (hasText(ToInt(field))) table.fields.push_back(ToInt(field));
    if (table.fields.empty()) return;
    // Asking for the address makes the server listen if it does not yet, so this happens before
    // the dialog opens. The table is moved away only afterwards.
    const CString address = GetQuoteTableAddress(table.symbols, table.fields);
    if (address.empty()) ShowMessage(owner, text::SheetLinkFailed, MB_ICONEXCLAMATION);
    else CSheetLinkDlg(owner, std::move(table), address).DoModal();
}
