// Printers, the sheets that they print, and the settings that the whole program prints with.
#pragma once

#include "ui/DC.h"

#include <functional>

// Sheets are measured in so many dots an inch, whatever the printer can do.
inline constexpr int kPrinterDotsPerInch = 600;

struct Printer {
    enum class State { Ready, Busy, Fault };

    CString name;
    State state = State::Ready;
    CString type;
    CString location;
    CString comment;
    std::vector<CString> papers; // by name, the printer's usual one first
};

// There is always this one, which writes the file that the settings name.
inline constexpr const char* kFilePrinter = "PDF";

std::vector<Printer> GetPrinters(); // the desktop's usual one first, the one for files last

enum class Orientation { Portrait = 1, Landscape = 2 };

struct PrinterSettings {
    CString printer; // empty: none was chosen yet
    CString paper;   // empty or unknown: A4
    Orientation orientation = Orientation::Portrait;
    int copies = 1;
    CString file;

    CSize GetSheetSize() const; // of the part that a printer reaches
};
PrinterSettings& GetPrinterSettings();

// One white sheet.
class CPrinterDC : public CDC
{
public:
    explicit CPrinterDC(CSize size);

    bool IsPrinting() const override { return true; }
    // What is drawn on it, smoothly brought to this many pixels at most.
    CBitmap GetPicture(CSize largest) const;
};

// With the program's settings. Sheets count from 1; when one cannot be drawn, or they are no longer wanted after any of
// them, nothing is printed. Everything else goes on meanwhile. False: nothing came of it.
bool PrintSheets(const CString& title, int count, const std::function<bool(CDC& dc, int sheet)>& draw,
                 const std::function<bool()>& areWanted);
