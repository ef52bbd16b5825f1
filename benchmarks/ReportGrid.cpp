// The report grid against the toolkit's table view, and its sorting against a fixed time.
#include "BusyFeed.h"
#include "Comparison.h"
#include "LetPass.h"
#include "ui/DC.h"
#include "ui/ReportControl.h"

#include <QAbstractTableModel>
#include <QHeaderView>
#include <QScrollBar>
#include <QTableView>

namespace
{
// Twenty columns of 92 pixels make 1,840, so all of them fit into the screen's width of 1,920.
constexpr int kRows = 10'000, kColumns = 20, kColumnWidth = 92;
constexpr CRect kScreen{0, 0, 1920, 1080};

// Columns 0, 5, 10 and 15 hold Chinese text and the others numbers, such as "12.03" for row 12 and
// column 3. Both tables take their texts from here and so have the same to draw.
CString GetText(int row, int column)
{
    return column % 5 == 0 ? Format("股票%d", row) : Format("%d.%02d", row, column);
}

class Screen : public CWnd
{
public:
    Screen()
    {
        Create({.rect = kScreen, .style = WS_POPUP | WS_VISIBLE});
        report.Create(*this, 1, kScreen);
        for (int column = 0; column < kColumns; ++column)
            report.GetColumns().Add(column, std::to_string(column), kColumnWidth);
    }
    ~Screen() override { DestroyWindow(); }

    CXTPReportControl report;
};

// One record stands for all rows and makes each text when its cell is asked for.
struct VirtualRow : CXTPReportRecord {
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override
    {
        metrics.text = GetText(cell.row, cell.GetItemIndex());
    }
};

void RepaintReport(benchmark::State& state)
{
    Screen screen;
    const auto row = std::make_shared<VirtualRow>();
    // An item for each column, since the text is looked up by the item's index.
    for (int column = 0; column < kColumns; ++column)
        row->AddItem<CXTPReportRecordItemText>();
    screen.report.SetVirtualMode(row, kRows);
    RunFor(std::chrono::milliseconds(100));
    for (auto _ : state) {
        // Goes on by a hundred rows and returns to 0 after 9,800, because 9,900 % 9,900 is 0. The
        // table view below scrolls by the same rule.
        screen.report.SetTopRow((screen.report.GetTopRow() + 100) % (kRows - 100));
        screen.UpdateWindow();
    }
}

struct Model : QAbstractTableModel {
    int rowCount(const QModelIndex&) const override { return kRows; }
    int columnCount(const QModelIndex&) const override { return kColumns; }
    QVariant data(const QModelIndex& index, int role) const override
    {
        return role == Qt::DisplayRole ? QString::fromStdString(GetText(index.row(), index.column())) : QVariant();
    }
};

void RepaintTableView(benchmark::State& state)
{
    Model model;
    QTableView view;
    view.setModel(&model);
    view.verticalHeader()->hide();
    // Lowered first, so that the default height below is taken as it is and not held up by the
    // style's minimum.
    view.verticalHeader()->setMinimumSectionSize(1);
    // The report's own row height, so both show equally many rows.
    view.verticalHeader()->setDefaultSectionSize(CXTPReportPaintManager().GetRowHeight());
    view.horizontalHeader()->setDefaultSectionSize(kColumnWidth);
    view.resize(kScreen.right, kScreen.bottom);
    view.show();
    RunFor(std::chrono::milliseconds(100));
    for (auto _ : state) {
        view.verticalScrollBar()->setValue((view.verticalScrollBar()->value() + 100) % (kRows - 100));
        // Draws at once, where update() would only put the painting off.
        view.repaint();
    }
}

const Comparison repaint{"A full screen of a report of 10,000 rows", 1, RepaintReport, RepaintTableView};

void SortReport(benchmark::State& state)
{
    Screen screen;
    for (int row = 0; row < kRows; ++row) {
        CXTPReportRecord& record = screen.report.GetRecords().Add(std::make_shared<CXTPReportRecord>());
        // 7919 has no factor in common with 10,000, so every number occurs once and out of order:
        // 0, 7919, 5838, 3757. The factor below works in the same way, and its largest product,
        // about 1.05 billion, still fits into an int.
        record.AddItem<CXTPReportRecordItemText>(GetText(row * 7919 % kRows, 0));
        for (int column = 1; column < kColumns; ++column)
            record.AddItem<CXTPReportRecordItemNumber>(row * 104'729 % kRows);
    }
    int turn = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        // The first argument changes between 1 and 0, so no turn asks again for what the turn
        // before has just done.
        screen.report.SetSortOrder(++turn % 2, 1);
        state.SetIterationTime(Seconds(std::chrono::steady_clock::now() - start));
    }
}

const Comparison sorting{"Sorting a report of 10,000 records", 1, SortReport, LetPass<20>, Comparison::Clock::Own};
} // namespace
