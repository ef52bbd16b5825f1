// A price ladder: a row for each price with the book, the customer's orders and the buttons that cancel them; below it
// buttons for whole sides, and a price that he types. What it orders goes to the window around it.
#pragma once

#include "kyTrade/DoublePress.h"
#include "kyTrade/TradeColor.h"
#include "trade/ladder/LadderGrid.h"
#include "trade/ladder/WarningButton.h"
#include "ui/Edits.h"

class CStockKey;

// Prices of the market data as orders have them, and back.
double ToOrderPrice(const CString& symbol, int price);
bool IsWithinLimits(const CStockKey& key, int price);                           // of the day, as far as they are known
std::optional<int> ReadLadderPrice(const CString& text, const CString& symbol); // none: it is no price

class CQTPriceWnd : public CWnd
{
public:
    ~CQTPriceWnd() override;

    bool Create(CWnd& parent, int id);
    void SetOwner(IQuickTradeHost* host);
    void SetSymbol(const CString& symbol, Lm_DEAL deal); // empty: none
    const CString& GetSymbol() const { return symbol_; }
    void ApplySettings();
    void ForgetPrice() { price_.SetWindowText({}); } // that he has entered
    void ApplyFont(const CFont& font);
    void ShowColumns();   // that the settings and the account allow
    void RefreshLadder(); // after quotes, orders or armed orders have changed
    enum class OrderState { Known, Stale, OnItsWay, Cancelling };
    void ShowOrderState(Lm_BS side, OrderState state); // above them, where he looks when he trades
    void CenterLastPrice();
    void ToggleCentring();
    void FocusGrid() { grid_->SetFocus(); }
    void SetPriceEditText(const CString& text) { price_.SetWindowText(text); }
    CLadderTrader& GetTrader() { return trader_; }
    CLadderGrid& GetGrid() const { return *grid_; }
    const CLadderRows& GetRows() const { return rows_; }

    static constexpr ControlId<CLadderGrid> kGrid{6950};
    static constexpr ControlId<CEdit> kPrice{25108};
    enum Command {
        CancelBuys = 25100,
        BuyAtMarket = 25101,
        SellAtMarket = 25104,
        CancelSells = 25105,
        BuyAtPrice = 25106,
        SellAtPrice = 25107,
        KeepCentre = 25109,
        BuyAtBid = 25110,
        BuyAtAsk = 25111,
        SellAtBid = 25112,
        SellAtAsk = 25113,
        CancelTouchedBuys = 25115,
        CancelTouchedSells = 25116,
        BuyInRange = 25117,
        SellInRange = 25118,
        UpdateBuys = 25119, // while they are old
        UpdateSells = 25120,
    };

protected:
    explicit CQTPriceWnd(const LadderLayout& layout);
    template <class Grid>
    void MakeGrid()
    {
        grid_ = std::make_unique<Grid>(rows_, trader_);
    }

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;

private:
    struct Button {
        CButton control;
        int command;
    };
    struct Cell { // how it is shown now
        CString text;
        ColorIndexVaz color;
        bool isFramed = false;
        std::optional<COLORREF> ground; // in place of the color's own
    };

    void PlaceButtons();
    CRect GetTitles(LadderCell cell, Lm_BS side) const; // of all columns that belong to it
    const CStockKey* GetKey() const;

    // PriceWndCells.cpp
    void UpdateRows();
    void RefreshNow();
    int FindCentredTop() const;
    bool FollowsMarket() const;
    bool FillRow(const CStockKey& key, int row);
    bool FillCell(const CStockKey& key, int row, int column);
    Cell MakeCell(const CStockKey& key, int row, const LadderColumn& column) const;
    Cell MakePriceCell(const CStockKey& key, int row) const;
    Cell MakeSum(const CStockKey& key, const LadderColumn& column) const;
    CString DescribeOrders(const CLadderOrders::Sum& sum) const;
    bool HasButton(int row, const LadderColumn& column) const;
    std::pair<COLORREF, COLORREF> GetColors(ColorIndexVaz color) const;

    void OnGesture(int column, int price, LadderGesture gesture) { trader_.DoTrade(column, price, gesture); }
    void OnPointed(int price);
    void OnKey(Key key);
    bool ShowRow(int row);
    void OnScrolled();
    void OnCommandButton(int place);
    void OrderAtTyped(Lm_BS side);
    bool HasPrices();
    void OrderAtQuote(Lm_BS side, int field, TextId missing);

    const LadderLayout& layout_;
    CLadderRows rows_;
    CLadderTrader trader_{layout_, rows_};
    std::unique_ptr<CLadderGrid> grid_;
    std::vector<std::unique_ptr<Button>> buttons_;
    CDoublePress press_; // on one of them
    std::array<CCustomButton5, 2> warnings_;
    CEntryEdit price_;
    IQuickTradeHost* host_ = nullptr;
    CString symbol_;
    int unit_ = 1; // shares in what is shown as 1
    std::vector<CQTModeData::ColorItem> colors_;
    static constexpr int kButtonHeight = 24;
    int buttonHeight_ = kButtonHeight;
    bool isCurrent_ = false; // the quote; of another one neither the book nor the last price is shown as the market's
    bool keepsCentre_ = false;
    bool hadHotKeys_ = false;
    bool mustCentre_ = false; // as soon as no button is held down, and the market is known
    std::int64_t refreshed_ = 0;
    CTimer refresh_{this, &CQTPriceWnd::RefreshNow};
};

class CQTPriceWnd5 : public CQTPriceWnd
{
public:
    CQTPriceWnd5() : CQTPriceWnd(kLadder5) { MakeGrid<CQTRevUvezudAzev5>(); }
};
class CQTPriceWnd4 : public CQTPriceWnd
{
public:
    CQTPriceWnd4() : CQTPriceWnd(kLadder4) { MakeGrid<CQTRevUvezudAzev4>(); }
};
