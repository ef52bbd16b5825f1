/*
 * Hosts the order buckets in two ways: in a floating window that can be pinned, and as a view
 * inside a main frame. Both create the same kind of bucket window but give it a different instance
 * name and bar. Order wishes sent to the floating dialog are passed on to its buckets, and the
 * view follows the group chosen in the view face.
 */
#include "trade/buckets/BucketFloatDlg.h"

#include "frame/MainFrame.h"
#include "resources/dialogs/OrderLists.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/OrderEntry.h"
#include "ui/Topmost.h"

namespace
{
const RuntimeClass<CBucketFloatDlg> record;
const RuntimeClass<CViewTradeFolder> recordOfFolder;

constexpr CommandId kPin{16};
constexpr const char* kFloating = "X";
} // namespace

CBucketFloatDlg::CBucketFloatDlg() : COwnerDrawCaptionDlg(dialog::OrderBuckets::Id)
{
    On(kPin, &CBucketFloatDlg::TogglePin);
    On(WM_ORDERWISH, &CBucketFloatDlg::OnOrderWish);
}

// Destroyed here, while buckets_ is still alive to take part in it.
CBucketFloatDlg::~CBucketFloatDlg() { DestroyWindow(); }

bool CBucketFloatDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    pin_ = &AddCaptionButton(kPin, {}, {});
    // Starts pinned, since the toggle turns the initial state round; the button must exist first.
    TogglePin();
    if (!buckets_.Create(*this, kFloating, CVazBucketWnd::Bar::Own)) return false;
    buckets_.MoveWindow(GetContentRect());
    buckets_.SetFocus();
    return false;
}

void CBucketFloatDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    // A size message may come before the buckets have a window, or after their creation failed.
    if (buckets_.GetSafeHwnd()) buckets_.MoveWindow(GetContentRect());
}

void CBucketFloatDlg::TogglePin()
{
    constexpr int kOut = 0, kIn = 2;
    isPinned_ = !isPinned_;
    pin_->SetBitmap(bitmap::Pin, isPinned_ ? kIn : kOut);
    pin_->SetToolTip(isPinned_ ? text::UnpinTradeBook : text::PinTradeBook);
    SetTopmost(*this, isPinned_);
}

// Sent, not posted, so the caller gets the buckets' own answer. The order is moved along and is
// not usable here afterwards.
bool CBucketFloatDlg::OnOrderWish(OrderWish wish, COrder order)
{
    return SendMessage(buckets_.GetSafeHwnd(), WM_ORDERWISH(wish, std::move(order)));
}

// --- Among the views

CViewTradeFolder::CViewTradeFolder() = default;
CViewTradeFolder::~CViewTradeFolder() { DestroyWindow(); }

bool CViewTradeFolder::OnCreate()
{
    // The monitor index tells the buckets of several main frames apart. A view outside such a
    // frame falls back to the floating window's name.
    const CMainFrame* const frame = GetOwnerFrame(*this);
    const CString inst = frame ? std::to_string(frame->GetMonitorIndex()) : CString(kFloating);
    return CViewStrategyBaseFooter::OnCreate() && buckets_.Create(*this, inst, CVazBucketWnd::Bar::OfContainer);
}

void CViewTradeFolder::SyncBucketKind()
{
    using enum CVazBucketWnd::Kind;
    constexpr std::pair<int, CVazBucketWnd::Kind> kKinds[] = {
        {0, Stocks}, {1, Contracts}, {9, Overseas}, {11, Emerging}};
    // The group is counted from kFirstGroupID: kFirstGroupID + 9 gives 9, so Overseas. Without a
    // face it is -1, which matches no entry, and the present kind stays.
    const int group =
        GetVazViewFace() ? GetVazViewFace()->GetViewPosition(ViewKind::OrderBucket).x - kFirstGroupID : -1;
    const auto found = std::ranges::find(kKinds, group, &std::pair<int, CVazBucketWnd::Kind>::first);
    if (found != std::end(kKinds) && found->second != buckets_.GetKind()) buckets_.SetKind(found->second);
}
