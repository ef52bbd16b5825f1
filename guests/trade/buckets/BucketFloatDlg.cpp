/*
 * Puts one bucket window into a pinned dialog of its own or into a view among others. The dialog's
 * buckets go by "X", a view's by the monitor index of its frame, or by "X" as well when it has no
 * frame.
 */
#include "trade/buckets/BucketFloatDlg.h"

#include "frame/MainFrame.h"
#include "resources/dialogs/OrderLists.h"

namespace
{
const RuntimeClass<CBucketFloatDlg> record;
const RuntimeClass<CViewTradeFolder> recordOfFolder;

constexpr const char* kFloating = "X";
} // namespace

CBucketFloatDlg::CBucketFloatDlg() : CPinnedDlg(dialog::OrderBuckets::Id)
{
    On(WM_ORDERWISH, &CBucketFloatDlg::HandOn);
}

// Ends the window while buckets_ and the overrides of this class still exist; in the base
// destructor it would be too late.
CBucketFloatDlg::~CBucketFloatDlg() { DestroyWindow(); }

bool CBucketFloatDlg::CreateContent() { return buckets_.Create(*this, kFloating, CVazBucketWnd::Bar::Own); }

// --- Among the views

CViewTradeFolder::CViewTradeFolder() = default;
CViewTradeFolder::~CViewTradeFolder() { DestroyWindow(); }

bool CViewTradeFolder::OnCreate()
{
    const CMainFrame* const frame = GetOwnerFrame(*this);
    const CString inst = frame ? std::to_string(frame->GetMonitorIndex()) : CString(kFloating);
    return CViewStrategyBaseFooter::OnCreate() && buckets_.Create(*this, inst, CVazBucketWnd::Bar::OfContainer);
}

void CViewTradeFolder::OnInitialUpdate()
{
    if (GetVazViewFace()) buckets_.OfferMarkets(GetVazViewFace()->GetMarkets());
}
