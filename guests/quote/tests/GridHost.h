// The least that a grid needs around it: a window with one list, which hears the market and writes down what the grid
// tells.
#pragma once

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "quote/QuoteFieldEngine.h"
#include "quote/QuoteGridWnd.h"

class CountingGrid : public CQuoteGridWnd
{
public:
    using CQuoteGridWnd::CQuoteGridWnd;
    std::vector<std::pair<int, int>> drawn; // line and field, since it was last cleared

private:
    void DrawCell(CDC& dc, int line, int column, const CRect& cell) override
    {
        drawn.emplace_back(line, GetColumnField(column));
        CQuoteGridWnd::DrawCell(dc, line, column, cell);
    }
};

class GridHost : public CWnd, private IQuoteGridOwner
{
public:
    // A line that begins with ":" is a heading.
    GridHost(std::vector<CString> lines, const CString& fields, CSize size = {900, 260});
    ~GridHost() override;

    void FitColumns();
    CPoint GetTextPoint(int line, int column) const; // on the beginning of a name

    CColorSet colors;
    CModeFontSet fonts;
    CQuoteModeData settings;
    CQuoteFieldEngine engine;
    CountingGrid grid{*this, colors};
    CString told;

private:
    int OnRvDataNotify(const RvNotify& notify);
    void OnCellClick(int line);
    void OnContextMenu(CPoint) override { told += "menu;"; }

    const CQuoteModeData& GetQuoteSettings() const override { return settings; }
    const CModeFontSet& GetQuoteFonts() const override { return fonts; }
    CQuoteFieldEngine& GetFieldEngine() override { return engine; }
    int GetGridRowCount() const override { return static_cast<int>(lines_.size()); }
    QuoteGridRow GetGridRow(int row) const override;
    void LinkRowSymbol(int row, const CString& symbol) override { told += Format("link %d %s;", row, symbol); }
    void OpenSymbol(const CString& symbol) override { told += "open " + symbol + ";"; }
    void ShowRowMenu(int row, const CString& symbol, CPoint) override { told += Format("menu %d %s;", row, symbol); }
    void ShowHeaderMenu(int column, CPoint) override { told += Format("header menu %d;", column); }

    std::vector<CString> lines_;
    CKYTitle title_;
};
