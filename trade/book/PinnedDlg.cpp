#include "trade/book/PinnedDlg.h"

#include "pages/Editing.h"
#include "program/FrameMgr.h"
#include "trade/book/TradeWindows.h"

namespace
{
constexpr CommandId kPin{16};
} // namespace

CPinnedDlg::CPinnedDlg(DialogId id) : COwnerDrawCaptionDlg(id)
{
    On(kPin, &CPinnedDlg::TogglePin);
    On(WM_OPENINGTRADEWINDOW, &CPinnedDlg::OnOpening);
}

bool CPinnedDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    pin_ = &AddCaptionButton(kPin, {}, {});
    TogglePin();
    if (!CreateContent()) return false;
    OnSize(GetClientRect().Size());
    return false;
}

// He begins anew each time: the keyboard may have stayed on a button that sends.
void CPinnedDlg::OnShowWindow(bool show)
{
    if (show) GetContent().SetFocus();
}

bool CPinnedDlg::OnOpening(int)
{
    GetContent().SetFocus(); // also where it has stood behind
    return false;
}

// It stands over the main window with which he worked last.
bool CPinnedDlg::PreTranslateMessage(const Msg& msg)
{
    return COwnerDrawCaptionDlg::PreTranslateMessage(msg) || BeginSymbol(GetFrameMgr()->GetActiveFrame(), msg);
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
    GetContent().SetFocus(); // he comes from another window, and left this one on any button
    return SendMessage(GetContent().GetSafeHwnd(), WM_ORDERWISH(wish, std::move(order)));
}
