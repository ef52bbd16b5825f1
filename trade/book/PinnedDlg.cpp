#include "trade/book/PinnedDlg.h"

#include "resources/pictures/Strips.h"
#include "resources/texts/OrderEntry.h"
#include "ui/Topmost.h"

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
    GetContent().SetFocus();
    return false;
}

void CPinnedDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    if (GetContent().GetSafeHwnd()) GetContent().MoveWindow(GetContentPlace());
}

void CPinnedDlg::TogglePin()
{
    constexpr int kOut = 0, kIn = 2;
    isPinned_ = !isPinned_;
    pin_->SetBitmap(bitmap::Pin, isPinned_ ? kIn : kOut);
    pin_->SetToolTip(isPinned_ ? text::UnpinTradeBook : text::PinTradeBook);
    SetTopmost(*this, isPinned_);
}

bool CPinnedDlg::HandOn(OrderWish wish, COrder order)
{
    return SendMessage(GetContent().GetSafeHwnd(), WM_ORDERWISH(wish, std::move(order)));
}
