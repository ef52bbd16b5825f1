/*
 * Lists the printers, holds the program's one set of print settings, and turns drawn sheets into a
 * PDF file or a print job. PrintSheets copies the settings and starts a worker, which picks
 * SpoolToFile or SpoolToPrinter; both set up a device and hand it to Spool, which walks the
 * sheets. For each sheet the worker goes back to the windows' thread to have it drawn on a
 * CPrinterDC, and again to ask whether it is still wanted. The caller waits meanwhile with
 * messages running.
 */
#include "ui/Printing.h"

#include "core/File.h"
#include "core/Log.h"
#include "core/Thread.h"
#include "ui/Bitmap.h"
#include "ui/Wait.h"
#include "ui/inside/Surface.h"
#include "ui/inside/Toolkit.h"

#include <QBuffer>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>

namespace
{
// A pixel for every second dot is sharp on paper, and a quarter of the memory.
constexpr double kPixelsPerDot = 0.5;
constexpr double kUnreachedMillimeters = 5;

// The cast cuts fractions off: 4725 dots come to 2362.5 and give 2362 pixels.
CSize ToPixels(CSize dots) { return {int(dots.cx * kPixelsPerDot), int(dots.cy * kPixelsPerDot)}; }

// Names are the toolkit's page size keys, the same that Describe lists, so a paper chosen from
// Printer::papers is found again here.
QPageSize FindPaper(const CString& name)
{
    for (int id = 0; id <= QPageSize::LastPageSize; ++id) {
        const auto paper = static_cast<QPageSize::PageSizeId>(id);
        if (paper != QPageSize::Custom && QPageSize::key(paper).toStdString() == name) return paper;
    }
    return QPageSize::A4;
}

QPageLayout GetLayout(const PrinterSettings& settings)
{
    return {FindPaper(settings.paper),
            settings.orientation == Orientation::Landscape ? QPageLayout::Landscape : QPageLayout::Portrait,
            QMarginsF(1, 1, 1, 1) * kUnreachedMillimeters,
            QPageLayout::Millimeter};
}

Printer Describe(const QPrinterInfo& info)
{
    using State = Printer::State;
    Printer printer{.name = info.printerName().toStdString(),
                    .state = info.state() == QPrinter::Idle     ? State::Ready
                             : info.state() == QPrinter::Active ? State::Busy
                                                                : State::Fault,
                    .type = info.makeAndModel().toStdString(),
                    .location = info.location().toStdString(),
                    .comment = info.description().toStdString()};
    for (const QPageSize& paper : info.supportedPageSizes()) {
        if (paper.id() == QPageSize::Custom) continue;
        // The iterator is taken anew for each paper, as insert invalidates older ones. With A4 as
        // the usual one, Letter, A4, A3 become A4, Letter, A3.
        const auto place = paper.id() == info.defaultPageSize().id() ? printer.papers.begin() : printer.papers.end();
        printer.papers.insert(place, QPageSize::key(paper.id()).toStdString());
    }
    return printer;
}

// One job as the worker sees it. PrintSheets fills in both functions so that they may be called
// from the worker.
struct Sheets {
    int count = 0;
    std::function<CBitmap(int sheet)> draw; // empty: it cannot be drawn
    std::function<bool()> areWanted;
};

bool Spool(QPagedPaintDevice& device, const Sheets& sheets, const std::function<void()>& abort)
{
    QPainter painter;
    if (!painter.begin(&device)) return false;
    // Without this hint the PDF engine may pack pictures as lossy JPEG, which blurs text and thin
    // lines.
    painter.setRenderHint(QPainter::LosslessImageRendering);
    for (int sheet = 1; sheet <= sheets.count; ++sheet) {
        const CBitmap picture = sheets.draw(sheet);
        // begin() has already opened the first page, so three sheets need newPage() twice. An
        // empty picture is checked first and opens no page.
        const bool isReady = !picture.IsEmpty() && (sheet == 1 || device.newPage());
        // Stretching to the device's full size makes up for the half-size pixels and for any other
        // resolution of the device.
        if (isReady) painter.drawImage(QRect(0, 0, device.width(), device.height()), picture.GetPicture());
        if (isReady && sheets.areWanted()) continue;
        // This runs while the painter is still active, before its destructor ends the painting.
        abort();
        return false;
    }
    return painter.end();
}

bool SpoolToFile(const CString& title, const PrinterSettings& settings, const Sheets& sheets)
{
    // The PDF grows in memory and reaches the disk only after Spool has succeeded, so a job that
    // was dropped leaves an earlier file as it was.
    QBuffer bytes;
    bytes.open(QIODevice::WriteOnly);
    QPdfWriter writer(&bytes);
    writer.setTitle(QString::fromStdString(title));
    writer.setPageLayout(GetLayout(settings));
    return Spool(writer, sheets, [] {}) && ReplaceFile(settings.file, bytes.data().toStdString());
}

bool SpoolToPrinter(const CString& title, const PrinterSettings& settings, const Sheets& sheets)
{
    QPrinter printer(QPrinterInfo::printerInfo(QString::fromStdString(settings.printer)), QPrinter::HighResolution);
    printer.setDocName(QString::fromStdString(title));
    printer.setPageLayout(GetLayout(settings));
    printer.setCopyCount(settings.copies);
    // The toolkit falls back to its PDF engine when it has no printer to drive; that counts as
    // failure before a sheet is drawn.
    return printer.outputFormat() == QPrinter::NativeFormat &&
           Spool(printer, sheets, [&printer] { printer.abort(); }) && printer.printerState() != QPrinter::Error;
}
} // namespace

std::vector<Printer> GetPrinters()
{
    std::vector<Printer> printers;
    for (const QPrinterInfo& info : QPrinterInfo::availablePrinters())
        printers.insert(info.isDefault() ? printers.begin() : printers.end(), Describe(info));
    printers.push_back({.name = kFilePrinter, .papers = {"A4", "A3", "Letter"}});
    return printers;
}

CSize PrinterSettings::GetSheetSize() const
{
    // The layout is the one the devices get too, so a sheet has the proportions of the area it is
    // later stretched to.
    const QRect reached = GetLayout(*this).paintRectPixels(kPrinterDotsPerInch);
    return {reached.width(), reached.height()};
}

PrinterSettings& GetPrinterSettings()
{
    static PrinterSettings settings;
    return settings;
}

// Callers draw in dots, while the surface holds half as many pixels each way: 4000 by 6000 dots
// lie on 2000 by 3000 pixels.
CPrinterDC::CPrinterDC(CSize size)
    : CDC(MakeCanvas(std::make_shared<Surface>(ToPixels(size), qRgb(255, 255, 255)),
                     CRgn(CRect{0, 0, size.cx, size.cy}), kPixelsPerDot))
{
}

CBitmap CPrinterDC::GetPicture(CSize largest) const
{
    const QImage& whole = GetSurface().GetPicture();
    // Only the width decides. PrintSheets passes the size in dots, about twice the surface's
    // width, and so gets an unscaled copy.
    if (largest.cx >= whole.width()) return CBitmap(whole.copy());
    return CBitmap(whole.scaled(largest.cx, largest.cy, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

// Packing a sheet takes ten times as long as drawing it, so a thread does that and asks this one for each.
bool PrintSheets(const CString& title, int count, const std::function<bool(CDC& dc, int sheet)>& draw,
                 const std::function<bool()>& areWanted)
{
    // A copy, because messages run during the job and the shared settings may change under it.
    const PrinterSettings settings = GetPrinterSettings();
    bool isGivenUp = false;
    const auto drawSheet = [&, size = settings.GetSheetSize()](int sheet) {
        CBitmap picture;
        RunOnWindowsThread([&] {
            CPrinterDC dc(size);
            // A picture left empty is how failure reaches Spool, which then aborts the job.
            if (!isGivenUp && draw(dc, sheet)) picture = dc.GetPicture(size);
        });
        return picture;
    };
    const auto askWhetherWanted = [&] {
        bool answer = false;
        RunOnWindowsThread([&] { answer = !isGivenUp && areWanted(); });
        return answer;
    };
    const Sheets sheets{.count = count, .draw = drawSheet, .areWanted = askWhetherWanted};
    bool isPrinted = false;
    CWorkerThread spooler([&](const CEvent&) {
        isPrinted = (settings.printer == kFilePrinter ? SpoolToFile : SpoolToPrinter)(title, settings, sheets);
    });
    // This must be set before Stop: sheets asked for from then on stay empty, so the worker soon
    // gives up instead of drawing the rest.
    isGivenUp = WaitWithMessages({spooler.GetEnded()}) == kTimedOut; // the program ends
    // The worker uses this function's locals by reference and writes isPrinted, so it must have
    // ended before that is read or the function returns.
    spooler.Stop(kForever);
    if (!isPrinted) LogLine(Format("The printer \"%s\" did not take %d sheets", settings.printer, count));
    return isPrinted;
}
