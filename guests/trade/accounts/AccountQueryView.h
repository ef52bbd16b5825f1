// What one account holds or has done, as quick reports and small trade windows show it: one of several kinds, in the
// columns that matter most or in all. A number that is underlined stands for the order that closes it.
#pragma once

#include "trade/views/QueryView.h"

struct AccountQueryKind {
    TextId name; // in the menu of kinds; those of an account's market are offered
    QueryViewInfo info;
};

class CAccountQueryView : public CQueryView
{
public:
    static constexpr ControlId<CButton> kSelect{741};
    static constexpr ControlId<CButton> kStyle{745};

    ~CAccountQueryView() override;
    void SelectKind(int place); // among those of the account's market

protected:
    // The first kind's market is the one to begin with.
    enum class Style { Short, Whole };
    explicit CAccountQueryView(std::span<const AccountQueryKind> kinds, Style style = Style::Short);

    bool OnCreate() override;
    void HandleResult(const std::vector<Answer>& answers) override;
    AccountKind GetFirstMarket() const override { return kinds_.front().info.market; }
    std::vector<AccInfo> FindAccounts() const override;
    void OnAccountSelected() override;
    std::vector<std::pair<CWnd*, int>> GetTitleControls() override;

private:
    static constexpr CommandRange kFirstKind{34600, 34619};

    std::vector<const AccountQueryKind*> GetOffered() const;
    bool IsShown(int place) const { return &kinds_[place].info == &GetInfo(); }
    void ShowKinds();
    void ShowKind(const AccountQueryKind& kind);
    void ShowColumns();
    void SwitchStyle();

    const std::span<const AccountQueryKind> kinds_;
    CButton select_;
    CButton style_;
    Style shownStyle_;
};

// Holdings of stocks, in whole lots or share by share; those of Hong Kong too.
class CStockHoldingQueryView : public CAccountQueryView
{
public:
    enum class Kind { Lots, Shares, HongKong };
    explicit CStockHoldingQueryView(Kind kind);
};

class CHKHoldingQueryView : public CAccountQueryView
{
public:
    CHKHoldingQueryView();
};

// Open futures and options.
class CModeViewFutOptTFXQueryOI : public CAccountQueryView
{
public:
    CModeViewFutOptTFXQueryOI();
};

// The day's fills, a row for each product.
class CModeViewQueryMatch : public CAccountQueryView
{
public:
    CModeViewQueryMatch();
};
