// Asks for printer, paper, copies and what of the window is to be printed. OK writes the program's printer settings.
#pragma once

#include "printing/PrintInfo.h"
#include "ui/Dialog.h"
#include "ui/Printing.h"

class CKYPrintDialog : public CDialog
{
public:
    struct Choices {
        PrintScope scope = PrintScope::All; // at first
        bool offersAll = true;
        bool offersPane = false;
    };
    CKYPrintDialog(CWnd* owner, Choices choices);

    bool Ask() { return DoModal() == DialogResult::Ok; }
    bool AskToPrint(); // and for the file if it is to be one
    PrintScope GetScope() const { return choices_.scope; }

private:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;
    void ShowPrinter();
    void ChoosePaper();

    CWnd* const owner_;
    Choices choices_;
    PrinterSettings settings_ = GetPrinterSettings();
    const std::vector<Printer> printers_ = GetPrinters();
    CComboBox names_;
};

// Prints with the settings as they are, and tells the customer when that fails. The owner's top-level window is
// disabled meanwhile, and may be gone afterwards. Of several sheets he sees how far they are, and may stop them.
void PrintAndTell(CWnd& owner, const CString& title, int count, const std::function<bool(CDC& dc, int sheet)>& draw);
