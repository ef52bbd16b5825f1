// A small quote table as panes build it, over a market that the test writes.
#pragma once

#include "RvProxy/testing/MarketHost.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/ListGridWnd.h"
#include "draw/QuoteCell.h"
#include "kyStock/StockKey.h"

// The language library with the schemes, once for all tests.
void LoadResources();

class QuoteGrid : public CListGridWnd
{
public:
    explicit QuoteGrid(const CColorSet& colors) : CListGridWnd(colors) {}

    void AddSymbols(const std::vector<CString>& ids);
    void AddField(int field, const CString& title, int width);

    std::vector<std::unique_ptr<CStockKey>> keys;
    std::vector<int> fields;
    std::vector<std::pair<int, int>> newValues; // row and field
    std::vector<std::pair<int, int>> drawn;     // row and column, since it was last cleared
    std::vector<CString> opened;                // by a double click, or one with the right button
    CModeFontSet fonts;

    int GetTextHeight() const override { return fonts.GetFont(FontKind::Text).GetHeight(); }

protected:
    void DrawCell(CDC& dc, int row, int column, const CRect& cell) override;
    void OnContextMenu(CPoint) override { opened.push_back("menu"); }
    std::function<void()> MakeDoubleClick(CPoint at) override;
};

// The pane around it: it does what the grid reports.
class QuoteTable : public CWnd
{
public:
    QuoteTable(CSize size, int scheme);
    ~QuoteTable() override { DestroyWindow(); }

    CColorSet colors;
    QuoteGrid grid{colors};
    std::vector<CString> told;
    std::function<void()> onCellClick;
    bool isResizing = false;

private:
    void OnHeaderClick(int column);
    void OnCellClick(int row);
    void OnResizeTrack(bool begins) { isResizing = begins; }
    void OnColumnResized(int column, int width);
    void OnColumnDragged(int column, int to);

    int sortedField_ = 0;
    bool isAscending_ = false;
};

// Ten symbols in every state that a table shows.
std::vector<FeedSymbol> MakeSymbols();
std::vector<SpreadRule> MakeSteps();
void SetQuotes(TestFeed& feed);
