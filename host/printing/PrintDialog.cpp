/*
 * Lets the user choose printer, paper, orientation, copies and scope, then runs a job behind a
 * progress window. The dialog works on its own copy of the settings, which reaches the shared
 * GetPrinterSettings() in OnOK, so Cancel leaves the shared ones as they were. If the file printer
 * is chosen, AskToPrint asks for the path after that and puts it straight into the shared
 * settings. PrintAndTell comes last, since it works with what the dialog has stored there.
 */
#include "printing/PrintDialog.h"

#include "kyCommon/FileDialog.h"
#include "kyCommon/ProgressDlg.h"
#include "resources/dialogs/Printing.h"
#include "resources/texts/Printing.h"
#include "resources/texts/Services.h"
#include "ui/MessageBox.h"

namespace
{
using Item = dialog::Print;
constexpr int kMostCopies = 99;

class CPaperDlg : public CDialog
{
public:
    // Both references must outlive the dialog. OK writes straight into the caller's string, Cancel
    // leaves it alone.
    CPaperDlg(CWnd* owner, const std::vector<CString>& papers, CString& paper)
        : CDialog(dialog::PrinterProperties::Id, owner), papers_(papers), paper_(paper)
    {
    }

private:
    bool OnInitDialog() override
    {
        for (const CString& paper : papers_)
            names_.AddString(paper);
        // A paper that is not in the list gives a negative index, so the first entry is selected.
        names_.SetCurSel(std::max(0, names_.FindStringExact(paper_)));
        return true;
    }
    void OnOK() override
    {
        // Needs a selection, so the list must not be empty: ShowPrinter disables the button to
        // this dialog for a printer without papers.
        paper_ = names_.GetLBText(names_.GetCurSel());
        CDialog::OnOK();
    }

    const std::vector<CString>& papers_;
    CString& paper_;
    CComboBox names_{this, dialog::PrinterProperties::Paper};
};

class CPrintingDlg : public CProgressDlg
{
public:
    using CProgressDlg::CProgressDlg;
    bool IsCancelled() const { return isCancelled_; }

private:
    bool OnInitDialog() override
    {
        SetWindowText(text::PrinterBusy);
        return CProgressDlg::OnInitDialog();
    }
    void OnEnd(ProgressEnd end) override { isCancelled_ = end == ProgressEnd::Cancelled; }

    // Outlives the window itself, so PrintAndTell can still ask after destroying it. It stays
    // false for a single sheet, whose window is never created.
    bool isCancelled_ = false;
};

TextId GetStateText(Printer::State state)
{
    return state == Printer::State::Ready  ? text::PrinterReady
           : state == Printer::State::Busy ? text::PrinterBusy
                                           : text::PrinterFault;
}
} // namespace

CKYPrintDialog::CKYPrintDialog(CWnd* owner, Choices choices)
    : CDialog(Item::Id, owner), owner_(owner), choices_(choices), names_(this, Item::Printer)
{
    // A scope that is not offered would select a disabled button, so it gives way to the other
    // one.
    if (!choices_.offersAll) choices_.scope = PrintScope::Pane;
    if (!choices_.offersPane) choices_.scope = PrintScope::All;
    On(Item::Printer, CBN_SELCHANGE, &CKYPrintDialog::ShowPrinter);
    On(Item::Properties, &CKYPrintDialog::ChoosePaper);
}

bool CKYPrintDialog::AskToPrint()
{
    if (DoModal() != DialogResult::Ok) return false;
    if (GetPrinterSettings().printer != kFilePrinter) return true;
    CFileDialog dialog({.purpose = CFileDialog::Purpose::Save, .filter = "PDF (*.pdf)|*.pdf|", .name = "*.pdf"},
                       owner_);
    // Cancelling here stops the printing, but OnOK has already stored the other settings.
    if (dialog.DoModal() != DialogResult::Ok) return false;
    GetPrinterSettings().file = dialog.GetPathName();
    return true;
}

void CKYPrintDialog::DoDataExchange(CDataExchange& dx)
{
    // Radio groups count from 0 and the enums from 1: PrintScope::Pane is 3 and thus button 2. The
    // exchange runs in both directions, so the values are turned back below.
    int scope = static_cast<int>(choices_.scope) - 1;
    int orientation = static_cast<int>(settings_.orientation) - 1;
    dx(Item::All, scope);
    dx(Item::Portrait, orientation);
    dx(Item::Copies, settings_.copies, {1, kMostCopies});
    choices_.scope = static_cast<PrintScope>(scope + 1);
    settings_.orientation = static_cast<Orientation>(orientation + 1);
}

bool CKYPrintDialog::OnInitDialog()
{
    for (const Printer& printer : printers_)
        names_.AddString(printer.name);
    names_.SetCurSel(std::max(0, names_.FindStringExact(settings_.printer)));
    GetDlgItem(Item::Copies)->SetRange(1, kMostCopies);
    GetDlgItem(Item::All)->EnableWindow(choices_.offersAll);
    GetDlgItem(Item::ThisPage)->EnableWindow(false); // what is printed here has no pages of its own
    GetDlgItem(Item::Selection)->EnableWindow(choices_.offersPane);
    ShowPrinter();
    return true;
}

void CKYPrintDialog::ShowPrinter()
{
    // The names were added in the order of printers_, so one index serves both. Sorting the list
    // would break this.
    const Printer& printer = printers_[names_.GetCurSel()];
    settings_.printer = printer.name;
    // A paper the new printer lacks is replaced by its first one, or by none if it lists no
    // papers.
    if (std::ranges::count(printer.papers, settings_.paper) == 0)
        settings_.paper = printer.papers.empty() ? CString() : printer.papers.front();
    GetDlgItem(Item::State)->SetWindowText(GetStateText(printer.state));
    GetDlgItem(Item::Type)->SetWindowText(printer.type);
    GetDlgItem(Item::Location)->SetWindowText(printer.location);
    GetDlgItem(Item::Comment)->SetWindowText(printer.comment);
    GetDlgItem(Item::Properties)->EnableWindow(!printer.papers.empty());
}

void CKYPrintDialog::ChoosePaper() { CPaperDlg(this, printers_[names_.GetCurSel()].papers, settings_.paper).DoModal(); }

void CKYPrintDialog::OnOK()
{
    // If the fields cannot be read, nothing is stored and the dialog stays open.
    if (!FromControls()) return;
    GetPrinterSettings() = settings_;
    EndDialog(DialogResult::Ok);
}

void PrintAndTell(CWnd& owner, const CString& title, int count, const std::function<bool(CDC& dc, int sheet)>& draw)
{
    const WndPtr<CWnd> top(owner.GetTopLevel());
    top->EnableWindow(false);
    CPrintingDlg progress(top.get());
    if (count > 1) progress.CreateModeless();
    const auto drawNext = [&](CDC& dc, int sheet) {
        // Counts the finished sheets: while sheet 3 of 4 is drawn, 2 of 4 are shown.
        progress.ShowProgress(sheet - 1, count);
        return draw(dc, sheet);
    };
    const bool isPrinted = PrintSheets(title, count, drawNext, [&progress] { return !progress.IsCancelled(); });
    if (!top || !top->GetSafeHwnd()) return;
    // Enabled before the progress window goes: Windows would otherwise activate some other window,
    // as a disabled one cannot take over.
    top->EnableWindow(true);
    progress.DestroyWindow();
    // Stopping is the user's own wish and needs no message.
    if (isPrinted || progress.IsCancelled()) return;
    const PrinterSettings& chosen = GetPrinterSettings();
    const CString reason =
        chosen.printer == kFilePrinter ? Format(text::NotSaved, chosen.file) : CString(text::PrinterFailed);
    ShowMessage(top.get(), reason, MB_ICONSTOP);
}
