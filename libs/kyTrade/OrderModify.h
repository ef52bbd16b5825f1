// Asks how an order is to change, in any market. After DialogResult::Ok GetOrder is what the gate wants for the option.
#pragma once

#include "kyTrade/DealMgr.h"
#include "kyTrade/TraderDialog.h"
#include "ui/Edits.h"

class COrderModify : public CTraderDialog<CDialog>
{
public:
    // ChangeVolume asks what to take off; any other option for a price.
    COrderModify(CWnd* owner, COrder order, AUTH_OPTION option);
    ~COrderModify() override;

    const COrder& GetOrder() const { return changed_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnDestroy() override;
    bool PreTranslateMessage(const Msg& msg) override;

private:
    bool AsksForVolume() const { return option_ == AUTH_OPTION::ChangeVolume; }
    CString Read(COrder& changed) const; // why it is refused
    CString FindObstacle(COrder& changed) const;
    void OnPriceType();
    void OnOrders();
    void ShowState();
    void ShowEffect();
    void Step(int steps);

    COrder order_;   // as it stands
    COrder changed_; // by him; the same where nobody asks
    const AUTH_OPTION option_;
    const int unit_; // in which he types, as the list tells what is left
    CComboBox priceTypes_;
    CEntryEdit value_;
    CStatic effect_;
    bool hasKey_ = false;
};

// Cancels or changes what he has chosen in a list, with the dialog that his change needs. The list may get other rows,
// or end, while he looks at the dialogs. Returns what its status has to say; empty: nothing.
CString ChangeOrders(CWnd& list, OrderArray orders, AUTH_OPTION option,
                     SendWay::Confirm confirm = SendWay::Confirm::AsSet);

// Into the row of a list, once the brokerage has accepted it: he may cancel the order before the list is there anew.
// What the row has learnt while he looked at his dialog, a fill or another change, stays.
template <class Row>
void TakeChange(Row& row, const COrder& changed)
{
    if (changed.ChangeVol == 0) {
        row.Price = changed.Price;
        row.PT = changed.PT;
    } else {
        const int cancelled = std::max(row.CancelVol, changed.CancelVol + changed.ChangeVol);
        row.CancelVol = std::min(cancelled, row.Vol - row.MatchVol);
    }
}
