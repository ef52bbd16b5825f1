// The commands of the main window by which the customer links a spreadsheet to the program's data.
#include "frame/ActivePane.h"
#include "frame/FramePart.h"
#include "frame/MainFrame.h"
#include "kyDDE/QuoteLink.h"
#include "kySymbol/ListNames.h"
#include "kyTitle/Title.h"
#include "kyUtil/DialogGuard.h"
#include "kyUtil/Frequency.h"
#include "panes/PaneWnd.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Spreadsheets.h"
#include "resources/texts/Services.h"
#include "symbols/StockList.h"
#include "symbols/StockMgr.h"
#include "ta/sheets/BarSheets.h"
#include "ui/Clipboard.h"
#include "ui/Dialog.h"
#include "ui/MessageBox.h"

namespace
{
using Table = CBarSheets::Table;

// Asks for symbols, a period and a number of bars, and copies the address of such a table. Copying
// does not close the dialog, so several addresses can be fetched in turn.
class CSheetBarsDlg : public CDialog
{
    using Item = dialog::SheetBars;

public:
    CSheetBarsDlg(CWnd* owner, Table table, CString symbols)
        : CDialog(Item::Id, owner), table_(table), symbols_(std::move(symbols)), periods_(this, Item::Period)
    {
        On(Item::CopyAddress, &CSheetBarsDlg::CopyAddress);
    }

protected:
    bool OnInitDialog() override
    {
        // Closes are joined by date alone, so minute periods, with their many bars to a date, are
        // offered only for the table of bars.
        for (const int frequency : CFrequencyUtility::GetAll())
            if (frequency != kTick && (table_ == Table::Bars || !CFrequencyUtility::IsMin(frequency)))
                periods_.AddString(CFrequencyUtility::GetDlgString(frequency), frequency);
        // Looked up by its value, because its place in the list depends on what was left out
        // above.
        periods_.SetCurSel(periods_.FindItemData(kDay));
        if (table_ == Table::Closes) SetWindowText(text::SheetClosesTitle);
        return true;
    }

    void DoDataExchange(CDataExchange& dx) override
    {
        // The same limit as kMostBars in BarSheets.cpp, which would cut a greater number without a
        // word.
        constexpr int kMost = 5000;
        dx(Item::Symbols, symbols_);
        dx(Item::Count, count_, {1, kMost});
    }

private:
    // The edit then says what was linked.
    void CopyAddress()
    {
        std::vector<CString> symbols;
        // FromControls goes first, since it brings the text of the edit into symbols_, which
        // ResolveSymbols then reads.
        if (!FromControls() || !ResolveSymbols(*this, *GetStockMgr()->GetSymbolListMgr(), symbols_, symbols)) return;
        // A table of bars has one symbol. The others are dropped here, so that the address and the
        // edit agree.
        if (table_ == Table::Bars) symbols.resize(1);
        const int period = static_cast<int>(periods_.GetItemData(periods_.GetCurSel()));
        const CString address = CBarSheets::GetAddress(table_, symbols, period, count_);
        // On failure the clipboard and the controls keep what they had.
        if (address.empty()) {
            ShowMessage(this, text::SheetLinkFailed, MB_ICONEXCLAMATION);
            return;
        }
        SetClipboard({.text = address});
        GetDlgItem(Item::Symbols)->SetWindowText(Join(symbols, ","));
        GetDlgItem(Item::Address)->SetWindowText(address);
        GetDlgItem(Item::Done)->SetWindowText(text::SheetAddressCopied);
    }

    const Table table_;
    CString symbols_;
    int count_ = 250;
    CComboBox periods_;
};

// Ties the three link commands of the main window to their dialogs.
class CFrameSheets : public CFramePart
{
public:
    explicit CFrameSheets(CMainFrame& frame) : frame_(frame)
    {
        On(cmd::LinkQuotes, &CFrameSheets::DDEQuote);
        On(cmd::LinkCandles, [this] { LinkBars(Table::Bars); });
        On(cmd::LinkHistory, [this] { LinkBars(Table::Closes); });
    }

    // Creates the sheets together with the frame, so that addresses saved in a spreadsheet are
    // answered before any dialog has been opened.
    bool OnFrameCreate() override { return static_cast<bool>(CBarSheets::Get().GetSafeHwnd()); }

private:
    // A list of his choice, with the columns of his quote tables.
    void DDEQuote()
    {
        // Lives until the function returns, and is asked before the choice of a list opens.
        CSingleDBChecker onlyDialog;
        CListID list;
        CStockMgr& stocks = *GetStockMgr();
        stocks.SetDefaultListID(list);
        if (!onlyDialog.Check(&frame_) || !stocks.GetSymbolListMgr()->DoSelectUI(&frame_, list)) return;
        const std::shared_ptr<CStockList> members = stocks.CreateList(list);
        std::vector<CString> symbols;
        // A null list counts as one without members, and then nothing is linked.
        for (int index = 0; members && index < members->GetCount(); ++index)
            symbols.push_back(members->GetSymbolID(index));
        CString title;
        stocks.GetDefaultTitleID(title);
        const std::shared_ptr<const CKYTitle> columns = stocks.GetTitleMgr()->GetTitle(title);
        if (columns && !symbols.empty()) ddeQuoteSeltitle(&frame_, Join(symbols, ","), columns->GetFieldList());
    }

    void LinkBars(Table table)
    {
        CSingleDBChecker onlyDialog;
        const CPaneWnd* const pane = GetActivePaneWnd(frame_);
        // The edit starts with the symbol of the active pane, or with none if there is no pane.
        if (onlyDialog.Check(&frame_)) CSheetBarsDlg(&frame_, table, pane ? pane->GetSymbolId() : CString()).DoModal();
    }

    CMainFrame& frame_;
};

const FramePart<CFrameSheets> record;
} // namespace
