// The columns of an O/X chart: prices in boxes of one size, an X for each box that they rise and an O for each that
// they fall. Another column begins only when they have turned by some boxes, whatever time has passed. It has no
// window.
//
// Prices here are whole numbers of a ten-thousandth, whatever the symbol's own decimals are.
#pragma once

#include "formulas/KBar.h"

#include <optional>
#include <span>

class CKChartModeData;
class CStockAttr;
class CStockKey;

struct COXColumn {
    bool rising = false;
    int date = 0; // of the bar that opened it
    int time = 0;
    int seq = 0;    // among those that were opened on this date: the pair finds it again after its index has changed
    int bottom = 0; // the levels of its lowest and of its highest box
    int top = 0;
    int open = 0;
    int high = 0;
    int low = 0;
    int last = 0;
    int recordCount = 0; // bars in it

    int GetEnd() const { return rising ? top : bottom; }
    friend bool operator==(const COXColumn&, const COXColumn&) = default;
};

class COXChartData
{
public:
    static constexpr double kUnit = 0.0001;

    struct Rules {
        int boxSize = 1;
        int reversal = 3; // boxes that turn a column
        int decimals = 2; // of the bars
        bool isTick = false;
        friend bool operator==(const Rules&, const Rules&) = default;
    };
    static Rules ReadRules(const CKChartModeData& settings, const CStockKey& key, int frequency);
    static bool IsUnsupported(const CStockAttr& symbol); // its prices may fall below nothing

    // The view stays on its columns, if they come again.
    void Load(std::span<const CKBar> bars, const Rules& rules);
    // The same, after the newest bar has changed or others have followed it.
    void ApplyLive(std::span<const CKBar> bars);

    const Rules& GetRules() const { return rules_; }
    const std::vector<COXColumn>& GetColumns() const { return columns_; }
    int GetCount() const { return static_cast<int>(columns_.size()); }
    std::optional<int> FindColumn(int date, int seq) const;
    // While there is none yet: the boxes of the first bar.
    std::optional<COXColumn> GetFirstRecordInfo() const;

    // --- The view: so many of them side by side. It stays on its newest column, and at the end when it was there.
    void SetCapacity(int columns);
    bool ScrollOlder(int columns); // false: it stays
    bool ScrollNewer(int columns);
    int GetFirstVisible() const { return end_ - GetVisibleCount(); }
    int GetVisibleCount() const { return std::min(capacity_, end_); }
    int GetNewerCount() const { return GetCount() - end_; }
    std::span<const COXColumn> GetVisibleColumns() const
    {
        return std::span(columns_).subspan(GetFirstVisible(), GetVisibleCount());
    }

private:
    struct Record {
        int date = 0;
        int time = 0;
        int high = 0;
        int low = 0;
        int close = 0;
    };
    std::optional<Record> Read(const CKBar& bar) const;
    int Floor(int price) const { return price / rules_.boxSize * rules_.boxSize; }
    int Ceil(int price) const { return Floor(price) + (price % rules_.boxSize ? rules_.boxSize : 0); }

    void Step(const Record& record);
    void OpenFirstColumn(const Record& record);
    void TurnColumn(const Record& record);

    Rules rules_;
    std::vector<COXColumn> columns_;
    std::optional<COXColumn> pending_; // what has not made a column yet

    // As it was before the newest bar, which may still change.
    struct {
        int bars = 0;
        int columns = 0;
        std::optional<COXColumn> last;
        std::optional<COXColumn> pending;
    } before_;

    int capacity_ = 0;
    int end_ = 0; // behind the last column in view
};
