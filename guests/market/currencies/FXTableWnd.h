// The living table of cross rates: "module://6?1800" shows the currencies that this module of the configuration lists,
// each by its symbol, with "t" for one that is quoted by the dollar and "f" for one that is quoted in dollars.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/FlatControls.h"
#include "market/currencies/FXRateModel.h"
#include "pages/ChildViewWnd.h"
#include "ui/Timer.h"

class CColorSet;
class CStockKey;
class RvNotify;

class CFXTableWnd : public CWnd
{
public:
    CFXTableWnd();
    ~CFXTableWnd() override;

    struct Item {
        CString symbol;
        FXDirection direction = FXDirection::PerDollar;
    };
    void ShowItems(std::vector<Item> items);
    void Activate(bool active); // it subscribes only while somebody can see it

    const CFXRateModel& GetModel() const { return model_; }
    CString GetName(int index) const;             // of the currency; empty when the market does not know it
    CRect GetCellRect(int row, int column) const; // -1: that of the names. Empty: it is scrolled away

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    struct Entry {
        Item item;
        std::unique_ptr<CStockKey> key; // null: the market does not know it
    };
    void LoadKeys();
    CFXRateModel::Currency ReadCurrency(const Entry& entry) const;
    int OnRvDataNotify(const RvNotify& notify);
    void OnColorsChanged();
    void OnHighlightOver();

    const CColorSet& GetColors() const;
    int GetRowHeight() const;
    int GetColumnWidth() const;
    void OnUsualFontsChanged();
    void ChangeFont(bool (CModeFontSet::*change)());
    void Layout();
    void Scroll(CFlatScrollbar& bar, ScrollCode code, int position);
    void OnVScroll(ScrollCode code, int position) { Scroll(down_, code, position); }
    void OnHScroll(ScrollCode code, int position) { Scroll(across_, code, position); }
    void DrawCell(CDC& dc, const CRect& cell, const CString& text, COLORREF ground, COLORREF ink) const;

    std::vector<Entry> entries_;
    CFXRateModel model_;
    CModeFontSet fonts_;
    CFlatScrollbar down_;
    CFlatScrollbar across_{CScrollBar::Direction::Horizontal};
    CTimer highlight_{this, &CFXTableWnd::OnHighlightOver};
    bool isActive_ = true;
};

class CFXTableViewWnd : public CChildViewWnd
{
public:
    ~CFXTableViewWnd() override { DestroyWindow(); }
    CFXTableWnd& GetTable() { return table_; }

    void InitialUpdate() override;
    void OnShowStateChanged(bool shown) override { table_.Activate(shown); }

protected:
    std::vector<CCmdTarget*> GetSubTargets() override { return {&table_}; }
    bool OnCreate() override { return table_.Create({.parent = this, .id = 5000, .style = WS_CHILD | WS_VISIBLE}); }
    void OnSize(CSize) override { table_.MoveWindow(GetClientRect()); }
    void OnSetFocus() override { table_.SetFocus(); }
    void OnEraseBkgnd(CDC&) override {}

private:
    CFXTableWnd table_;
};
