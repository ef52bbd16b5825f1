// The settings of an option chain. Numbers are those that pages store; one that is impossible there counts as the
// first.
#pragma once

#include "model/ModeData.h"

class COptionModeData : public CModeData
{
public:
    enum Arrangement : int { ByMonth = 1, ByStrike = 2 }; // the strikes of a month, or the months of a strike
    enum View : int { TForm = 1, Calls = 2, Puts = 3, Spreads = 4 };
    enum Strategy : int { BullCalls = 1, BearCalls = 2, BullPuts = 3, BearPuts = 4 };
    enum StrikeOrder : int { Rising = 1, Falling = 2 };
    enum Columns : int { Fields = 1, Months = 2 }; // months: the chain lies on its side
    enum SortState : int { Unsorted = 0, Ascending = 1, Descending = 2 };
    enum GridAlign : int { AlignedLeft = 1, AlignedRight = 2 }; // by the last shift of the columns
    static constexpr int kNoField = -1;
    static constexpr int kMostColumns = 42;

    void CopyFrom(const CModeData& source) override;
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override;
    void ApplyUserFlags() override;
    void SetParamHead(const CString& text) override; // a product, or the group whose first symbol is one

    // --- Its product; without one the first that the market lists.
    bool GetSymbol(CString& symbol) const override;
    bool GetLinkSymbol(CString& symbol) const override; // for other kinds: what the product is compared with
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool AcceptsSymbol(const CString& symbol) const override;
    void CheckSymbol() override;

    // --- What counts of the stored numbers.
    View GetView() const;
    Strategy GetStrategy() const;
    bool IsByStrike() const { return type == ByStrike && GetView() != Spreads; }
    bool IsOnItsSide() const { return IsByStrike() && fieldType == Months; }
    bool ShowsOwnColumns() const { return showArbitrage && GetView() == TForm; }
    int GetStrikeGap() const; // from 1 to 5
    std::vector<int> GetFields() const;
    bool IsTFXCustGroup() const; // an edition for customers who trade the options of one group alone
    static const std::vector<int>& GetDefaultTitleIDs();

    void ClearColumnWidths(); // they are measured again
    void SetSort(bool isCall, int field, SortState state);
    bool IsSorted() const { return ascending != Unsorted && sortColumn != kNoField; }

    CString symbolID;
    int type = ByMonth;
    int showType = TForm;
    int priceSortType = Rising;
    int fieldType = Fields;
    int spreadQuoteType = BullCalls;
    bool showQuote = false;     // quotes and greeks of the chosen series
    bool showArbitrage = false; // synthetic prices
    bool cycleMode = true;
    int cycleSec = 5;
    std::vector<int> titleID = GetDefaultTitleIDs();

    // --- Where the customer left it.
    std::vector<int> callGridColWidth;
    std::vector<int> putGridColWidth;
    std::vector<int> spreadQuoteGridColWidth;
    CString activeItem;    // "1,2027/01" a month, "2,23000" a strike
    CString scrollPosInfo; // and the first row in view behind it
    bool call = true;      // the sorted column is one of the calls'
    int sortColumn = kNoField;
    int ascending = Unsorted;
    int firstCol = -1;
    int gridAlign = AlignedLeft;
    bool fitColumnWidth = true; // only stored: widths count as long as they are those of the columns
    CString callProdID;
    CString putProdID;
    CRect separator;
    CString symbolGroupInfo; // "underlying,class,product"
    CString priceGapInfo;
    int subGroupSel = 0;

private:
    CString loadedSymbolID_;
};
