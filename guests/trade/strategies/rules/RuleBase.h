// A strategy at work: the rule of a card or of a wizard, on the contracts and prices that the market has now.
#pragma once

#include "RvProxy/Notify.h"
#include "trade/strategies/rules/StrategyRules.h"
#include "ui/Wnd.h"

inline constexpr const char* kIndexOptions = "TXO00.TF"; // the product, and the index that it follows

enum class StrategyMonth { Near, Next, Weekly };
enum class ExpiryClass { MoreThanTenDays, UpToTenDays, LessThanSixDays, Unknown };
enum class VolatilityView { Rises, Falls, Unknown };

class CRuleBase : public CObject
{
public:
    // By the name in a layout. An unknown one gives a rule without strategies.
    static std::unique_ptr<CRuleBase> Make(const CString& name);

    const StrategyRule* GetRule() const { return rule_; } // null: a wizard's
    bool UsesStrikeSpacing() const { return rule_ && rule_->UsesStrikeSpacing(); }

    // The strategy that he would order now. False: there is none, and the last one stays.
    virtual bool BuildRecommendedPack(StrategyMonth month);
    const CStrategyPack& GetRecommendedPack() const { return recommended_; }
    // The one that equals the recommended pack is marked. False: contracts are missing.
    bool ListCandidates(double spacing, CStrategyPackVector& packs, StrategyMonth month) const;

    virtual bool IsWizard() const { return false; }
    virtual bool RunWizard(CWnd& /*owner*/) { return false; } // true: he has finished it

protected:
    CStrategyPack recommended_;

private:
    const StrategyRule* rule_ = nullptr;
};

// What the market says about the options on the index. A missing price or strike is kNoReal, a missing count kNoInt.
namespace indexoptions
{
// Of any strategy: the index, the line to the market, or what is known of all contracts.
bool ConcernsFigures(const RvNotify& notify);
// From CQuotes to its parent, each time.
inline constexpr Message<void()> WM_INDEXNEWS{0x574};

// An unseen window that keeps the quotes of what is asked here.
class CQuotes : public CWnd
{
public:
    CQuotes();
    bool Create(CWnd& parent) { return CWnd::Create({.parent = &parent, .style = WS_CHILD}); }

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void Subscribe();
    int OnRvNotify(const RvNotify& notify);

    std::set<CString> subscribed_;
};

double GetLivePrice(const CString& symbol, CString* text = nullptr); // 0 and "--" without one, as on a dead line
double GetIndexPrice();
const COptSymbolList* GetMonth(const CStrikeMonth& options, StrategyMonth month); // null: there is none
CFutOptSymbolArray::Product GetOptions();     // null before the market has told them
double GetNearestStrike(StrategyMonth month); // to the price of its future
CString GetUsualContract(bool isOption);      // of the near month, where the index is; empty: nobody knows it yet
int GetDaysLeft(StrategyMonth month);
ExpiryClass GetExpiryClass(StrategyMonth month);
VolatilityView GetVolatilityView();
double StepStrike(double price, int steps);

// Whether strategies may be made of it. Ended: no order for it goes out; unknown: the market has told no contracts yet.
enum class Belongs { Yes, No, Ended, Unknown };
Belongs IsIndexContract(const CString& symbol);
} // namespace indexoptions
