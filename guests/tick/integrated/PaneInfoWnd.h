// The small views of figures: the best prices of one side with bars of their volumes, and rows of labels and values. A
// double click on a price makes an order of it.
#pragma once

#include "tick/views/TickFieldWnd.h"

class CPaneChildWnd : public CTickFieldWnd
{
public:
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    // In the middle of the height, with as much between them as a row is high at most. Without room it is empty.
    CRect GetRow(const CRect& area, int rows, int row) const;
};

// --- The best five of a side

bool HasOrderBook(const CStockKey& key);

class CPaneBABaseWnd : public CPaneChildWnd
{
protected:
    struct Widths {
        int price = 0;
        int volume = 0;
        int mostVolume = 0;
    };
    Widths Measure() const;
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
    virtual Side GetSide() const = 0;
};

class CPaneAskWnd : public CPaneBABaseWnd
{
protected:
    Side GetSide() const override { return Side::Ask; }
};

class CPaneBidWnd : public CPaneBABaseWnd
{
protected:
    Side GetSide() const override { return Side::Bid; }
};

// --- Figures

class CPaneInfoWnd : public CPaneChildWnd
{
protected:
    void DrawFields(CDC& dc, const CRect& area, std::span<const int> fields);
};

class CLeftInfoWnd : public CPaneInfoWnd
{
protected:
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
};

class CRightInfoWnd : public CPaneInfoWnd
{
protected:
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
};
