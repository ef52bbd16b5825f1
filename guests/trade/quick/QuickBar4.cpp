/*
 * Adds one line to the basic strip: a toggle that locks trading and two pairs of lists, for bought
 * and for sold, each with what follows a fill and for how many prices. The base leaves room
 * through GetExtraHeight and hands it to PlaceExtra. Clicks and choices go to the parent as
 * messages, and the keys return to the ladder afterwards. A new choice, a reset or a change of
 * mode runs through OnAction, after which GetExSetting gives the rule that holds.
 */
#include "trade/quick/QuickBar4.h"

#include "resources/texts/QuickTrade.h"

namespace
{
constexpr int kLine = 24, kGap = 3;
constexpr int kMostPrices = 10;
} // namespace

CQuickBarWnd4::CQuickBarWnd4()
{
    On(CommandId{Lock}, [this] {
        lock_.SetCheck(!lock_.GetCheck());
        NotifyParent(QBN_LOCK(lock_.GetCheck()));
        FocusLadder();
    });
    // The four ids are consecutive, so the loop reaches every list. Closing a list returns the
    // focus even if he chose nothing new.
    for (int choice = BuyAction; choice <= SellPrices; ++choice) {
        On(ControlId<CComboBox>{choice}, CBN_SELCHANGE, &CQuickBarWnd4::OnAction);
        On(ControlId<CComboBox>{choice}, CBN_CLOSEUP, &CQuickBarWnd4::FocusLadder);
    }
}

bool CQuickBarWnd4::OnCreate()
{
    lock_.Create(*this, Lock);
    lock_.SetWindowText(text::QuickLock);
    lock_.SetToolTip(text::QuickLockTip);
    for (int place = 0; place < std::ssize(choices_); ++place) {
        CComboBox& choice = choices_[place];
        choice.Create(*this,
                      {ControlKind::DropDownList, BuyAction + place, {0, 0, 60, kLine}, "", {.noTabStop = true}});
        // Even places hold an action, odd ones its number of prices. Entries are read back by
        // index, so their order must stay that of FillAction.
        if (place % 2 == 0) {
            const bool isBuy = place == 0;
            choice.AddString(isBuy ? text::AfterBuyNothing : text::AfterSellNothing);
            choice.AddString(isBuy ? text::AfterBuyReplace : text::AfterSellReplace);
            choice.AddString(isBuy ? text::AfterBuyCancel : text::AfterSellCancel);
        } else {
            for (int prices = 1; prices <= kMostPrices; ++prices)
                choice.AddString(Format(text::AfterFillPrices, prices));
        }
        choice.SetCurSel(0);
        choice.ShowWindow(false);
    }
    return CQuickBarWnd::OnCreate();
}

int CQuickBarWnd4::GetExtraHeight() const { return kLine + kGap; }

void CQuickBarWnd4::PlaceExtra(const CRect& line)
{
    constexpr int kLock = 46, kPrices = 54;
    lock_.MoveWindow({line.left, line.top, line.left + kLock, line.top + kLine});
    int left = line.left + kLock + kGap;
    // Each pair gets half of what the lock leaves. For a line from 0 to 400, left is 49 and
    // actions is 351 / 2 - 54 - 6 = 115; the last list then ends at 396.
    const int actions = (line.right - left) / 2 - kPrices - 2 * kGap;
    for (int place = 0; place < std::ssize(choices_); ++place) {
        const int width = place % 2 == 0 ? actions : kPrices;
        choices_[place].MoveWindow({left, line.top, left + width, line.top + kLine});
        left += width + kGap;
    }
}

void CQuickBarWnd4::SetExtendedMode(bool extended)
{
    // The same mode again sends no message. Hidden lists keep their choices, which hold again when
    // the mode returns.
    if (std::exchange(isExtended_, extended) == extended) return;
    for (CComboBox& choice : choices_)
        choice.ShowWindow(extended);
    OnAction();
}

void CQuickBarWnd4::ForgetActions()
{
    // SetCurSel sends no CBN_SELCHANGE, so OnAction has to be called by hand.
    for (CComboBox& choice : choices_)
        choice.SetCurSel(0);
    OnAction();
}

void CQuickBarWnd4::OnAction()
{
    // The number of prices can be set only while the action beside it is CancelPrices.
    for (const int action : {0, 2})
        choices_[action + 1].EnableWindow(choices_[action].GetCurSel() == static_cast<int>(FillAction::CancelPrices));
    NotifyParent(QBN_FILLACTIONS());
}

CFillActions::Rule CQuickBarWnd4::GetExSetting(Lm_BS side) const
{
    const int place = side == Lm_BS::Buy ? 0 : 2;
    if (!isExtended_) return {};
    // GetCurSel gives -1 without a choice, which counts as the first entry. Entries start at one
    // price, so index 3 means 4 prices.
    return {static_cast<FillAction>(std::max(choices_[place].GetCurSel(), 0)),
            std::max(choices_[place + 1].GetCurSel(), 0) + 1};
}
