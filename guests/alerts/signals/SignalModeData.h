// The settings of the signal pane: which signals it shows, of which symbols, and how.
#pragma once

#include "alerts/signals/AlertLists.h"
#include "kySymbol/ListID.h"
#include "model/ModeData.h"

#include <array>

// Markets that have limits of their own.
enum SignalMarket : int { kShanghaiA, kShanghaiB, kShenzhenA, kShenzhenB, kHongKong, kTaiwan };
inline constexpr int kSignalMarkets = 6;

// What a signal's symbol must be like there, each only where it is switched on.
struct SignalLimits {
    struct Range {
        bool isOn = false;
        double from = 0; // percent, in any order
        double to = 0;
        friend bool operator==(const Range&, const Range&) = default;
    };
    bool byPrice = false;
    int price = 0; // the least, in hundredths
    bool byAverageVolume = false;
    int averageVolume = 0; // the least of a day
    Range rise;
    Range fall; // as positive numbers
    friend bool operator==(const SignalLimits&, const SignalLimits&) = default;
};

// Which signals of its lists the pane shows.
struct SignalChoice {
    bool byExchange = false;
    std::vector<int> exchanges;
    bool listed = true; // Taiwan's boards
    bool overTheCounter = true;
    bool hongKongStocks = true;
    bool hongKongWarrants = true;
    bool shanghai = true;
    bool shenzhen = true;
    bool bySymbolList = false;
    CListID symbolList;
    std::array<SignalLimits, kSignalMarkets> limits;
    FieldListSpecs conditions;
    friend bool operator==(const SignalChoice&, const SignalChoice&) = default;
};

namespace signalcolumn
{
enum Kind : int { Time, Symbol, Price, Change, Ratio, Volume, TotalVolume, Condition };
inline constexpr int kCount = 8;
inline constexpr int kFixed = 2; // the first ones, which are always shown
} // namespace signalcolumn

class CSignalModeData : public CModeData
{
public:
    enum Type : int { kList = 1, kTicker = 2 };
    enum Speed : int { kFast = 1, kMedium = 2, kSlow = 3 };
    static constexpr int kShortestCycle = 1; // seconds
    static constexpr int kLongestCycle = 180;

    CSignalModeData();

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CSignalModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override;
    void ApplyUserFlags() override;

    const CListID* GetListID() const override { return &choice.symbolList; }
    void SetListID(const CListID& list) override { choice.symbolList = list; }
    bool UsesSymbolList() const override { return true; }
    bool AcceptsListType(int) const override { return true; }
    bool IsSymbolLocked() const override { return !choice.bySymbolList; } // another list would change nothing
    bool SetSymbol(const CString&, Symbol) override { return false; }

    bool ShowsList() const { return type != kTicker; }

    // --- Its lists. Tab 0 shows all of them; with more than one, the others show one each.
    const std::vector<CString>& GetAlertIDs() const { return alertIDs_; }
    void SetAlertIDs(std::vector<CString> lists); // those of enabled conditions join in by themselves
    void SetConditions(FieldListSpecs conditions);
    int GetTabCount() const { return alertIDs_.size() > 1 ? static_cast<int>(alertIDs_.size()) + 1 : 1; }

    // --- Its columns. A position is a place among them; what stands there is a signalcolumn::Kind.
    const std::vector<int>& GetAllFieldSort() const { return allFieldSort_; }
    const std::vector<int>& GetSelectField() const { return selectField_; }
    void SetSelectField(std::vector<int> kinds);
    bool IsColumnSelected(int position) const;
    bool IsColumnShown(int position, int tab) const;

    // Of a tab. Widths are empty as long as the columns fit themselves.
    const std::vector<int>& GetColumnWidths(int tab) const;
    void SetColumnWidths(int tab, std::vector<int> widths);
    int GetStartColumn(int tab) const; // the first of those that scroll
    void SetStartColumn(int tab, int position);
    int GetDefaultStartColumn() const;

    SignalChoice choice;
    int type = kList;
    int speed = kMedium;
    bool showTab = true;
    bool rotate = false;
    int cycleTime = 3;  // seconds
    bool showDB = true; // its settings may be changed

private:
    void FollowLists();
    bool IsTab(int tab) const { return tab >= 0 && tab < GetTabCount(); }

    std::vector<CString> alertIDs_;
    std::vector<CString> alertSelectIDs_; // that the customer once chose from
    std::vector<int> allFieldSort_;
    std::vector<int> selectField_ = {signalcolumn::Price};
    std::vector<std::vector<int>> columnWidths_; // of each tab
    std::vector<int> startColumns_;
};
