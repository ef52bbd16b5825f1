/*
 * Offers six kinds of bills and three of deals, and posts each choice to the list as its place in
 * the group.
 */
#include "tick/bills/DealFilterBar.h"

#include "resources/texts/Bills.h"

static const RuntimeClass<CTickChartTSSelectWnd> record;

CTickChartTSSelectWnd::CTickChartTSSelectWnd()
    : CChoiceStripWnd(1101,
                      {{text::BillKindLabel, text::AllBillKinds, 6}, {text::DealKindLabel, text::AllDealKinds, 3}})
{
}

void CTickChartTSSelectWnd::OnChosen(int group)
{
    // SetNotifyWnd must have named the list before.
    PostMessage(list_, (group == 0 ? WM_BILLKIND : WM_DEALKIND)(GetChoice(group)));
}
