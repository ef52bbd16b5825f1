#include "trade/book/PinnedDlg.h"

#include "program/FrameMgr.h"
#include "trade/views/ViewTrade.h"

namespace
{
constexpr CommandId kPin{16};
} // namespace

CPinnedDlg::CPinnedDlg(DialogId id) : COwnerDrawCaptionDlg(id) { On(kPin, &CPinnedDlg::TogglePin); }

bool CPinnedDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    pin_ = &AddCaptionButton(kPin, {}, {});
    TogglePin();
    if (!CreateContent()) return false;
    OnSize(GetClientRect().Size());
    return false;
}

// It stands over the main window with which he worked last.
bool CPinnedDlg::PreTranslateMessage(const Msg& msg)
{
    return COwnerDrawCaptionDlg::PreTranslateMessage(msg) || BeginOrder(*this, GetFrameMgr()->GetActiveFrame(), msg);
}

void CPinnedDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    if (GetContent().GetSafeHwnd()) GetContent().MoveWindow(GetContentPlace());
}

void CPinnedDlg::TogglePin()
{
    isPinned_ = !isPinned_;
    SetPinned(*pin_, isPinned_);
}

bool CPinnedDlg::HandOn(OrderWish wish, COrder order)
{
    return SendMessage(GetContent().GetSafeHwnd(), WM_ORDERWISH(wish, std::move(order)));
}
