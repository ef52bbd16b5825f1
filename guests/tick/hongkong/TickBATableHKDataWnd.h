// The order book of a Hong Kong stock with the brokers that wait in it: the base of the views that show it.
#pragma once

#include "resources/colors/Schemes.h"
#include "tick/brokers/BidAskDepthData.h"
#include "tick/hongkong/HKModule.h"
#include "tick/rows/TickRowsWnd.h"

// A broker in a queue, an empty level, or the number of steps to the next level.
struct BrokerRow {
    CString text; // "0012", "", "-1s"
    CString name; // empty: nobody knows the broker
    bool isStep = false;
    friend bool operator==(const BrokerRow&, const BrokerRow&) = default;
};
std::vector<BrokerRow> ListBrokerRows(const CBidAskDepthData& depth, CBidAskDepthData::Side side,
                                      const DataTable& brokers);

class CTickBATableHKDataWnd : public CHKModuleOf<CTickRowsWnd>
{
public:
    void OnSymbolChanged() override;
    void OnDataReload() override { RebuildRows(); }
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    const CBidAskDepthData& GetDepth() const { return depth_; }
    virtual void RebuildRows(); // the book is another one
    void ShowNews() override { RebuildRows(); }
    // A cell in the middle of a title, on the ground of its side.
    void DrawTitle(CDC& dc, FontKind kind, const CString& text, const CRect& rect, color::Slot ground) const;

private:
    CBidAskDepthData depth_;
};
