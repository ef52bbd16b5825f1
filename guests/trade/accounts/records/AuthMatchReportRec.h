// The rows of account reports. What a cell shows and how it is colored are lines of a table for each kind of row.
#pragma once

#include "core/Ids.h"
#include "kyTrade/Order.h"
#include "trade/accounts/records/AuthMatchReport.h"

#include <span>

class CStockKey;

enum class ReportScheme { Dark, Light };

// By the numbers of the colors in AuthMatchReportRec.cpp.
struct AuthColors {
    enum Rule {
        Always, // first
        Side,   // buys, sells
        Filled, // unfilled buys and sells, then those with fills
        Status, // unfilled, with fills
        Change, // a price that is up, flat, down
    } rule = Always;
    int first = 1;
    int second = 1;
    int third = 1;
    int fourth = 1;
};

struct AuthLook {
    enum Limit { None, Value, Tick }; // whose price stands on a colored ground at its limits
    AuthColors colors;
    Limit limit = None;
};

// An order with its fills as its SubOrders, a holding, or a loan or short sale that is still open.
struct CAuthDataRow : COrder {
    double Financed = 0; // what was lent, or what the sale brought in
    double Deposit = 0;
    double Rate = 0; // how far it is covered, as the brokerage reckons it, in percent
};

struct AuthColumn {
    TextId title{0};
    // Adds its cell. The key may be null.
    void (*add)(CXTPReportRecord& record, const CAuthDataRow& row, const CStockKey* key) = nullptr;
    AuthLook look;
    bool isNumber = false;
    bool isOfFills = false; // the rows of the fills below an order have it too
    TextId group{0};
};

struct AuthReportKind {
    int evenGround;
    int oddGround;
    std::span<const AuthColumn> columns;
    bool listsFills = false;
    bool followsMarket = true; // some cell shows a quote
};

// A day may have ten thousand orders, so each makes its cells once somebody looks at it.
class CAuthMatchReportRec : public CXTPReportRecord
{
public:
    using RowPtr = std::shared_ptr<const CAuthDataRow>;
    // The scheme is shared by all rows of a report; kind and key must outlive them. A fill is one of the row's, and has
    // only some of the cells.
    CAuthMatchReportRec(const AuthReportKind& kind, RowPtr row, const CStockKey* key,
                        std::shared_ptr<const ReportScheme> scheme, const COrder* fill = nullptr);

    const CAuthDataRow* GetRow() const { return fill_ ? nullptr : row_.get(); } // null: it is a fill
    void FollowMarket();
    COLORREF Color(int id) const;
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;
    std::optional<COLORREF> GetRowColor(const CXTPReportControl&, int row) const override
    {
        return Color(row % 2 == 0 ? kind_.evenGround : kind_.oddGround);
    }

private:
    bool MakeItem(CXTPReportRecord& record, int index) override;
    int FindTextColor(const AuthColors& colors) const;
    std::optional<int> FindLimitColor(const ReportCell& cell, AuthLook::Limit limit) const;

    const AuthReportKind& kind_;
    const RowPtr row_;
    const COrder* const fill_;
    const CStockKey* const key_;
    const std::shared_ptr<const ReportScheme> scheme_;
};
