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

    // False: cancelled, or there is no printer, which the customer was told.
    bool Ask();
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
    std::vector<Printer> printers_;
    CComboBox names_;
};

// Prints with the settings as they are, and tells the customer when that fails. The owner's top-level window is
// disabled meanwhile, and may be gone afterwards.
void PrintAndTell(CWnd& owner, const CString& title, int count, const std::function<bool(CDC& dc, int sheet)>& draw);
