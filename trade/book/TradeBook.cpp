/*
 * Shows the customer's trade views in a window of their own and rebuilds them when the login
 * changes. The inner window registers with the deal manager for change messages, and compares a
 * description of the login with the one it loaded for. The dialog around it owns that window,
 * keeps it at the size of the content area and lets it be pinned on top.
 */
#include "trade/book/TradeBook.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/OrderEntry.h"
#include "ui/Topmost.h"

namespace
{
const RuntimeClass<CTradeBookDlg> record;
constexpr CommandId kPin{16};
} // namespace

CTradeBookWnd::CTradeBookWnd() { On(WM_DEALCHANGED, &CTradeBookWnd::RefreshDialogBar); }

bool CTradeBookWnd::OnCreate()
{
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    RefreshDialogBar();
    return true;
}

// Deregisters while the window handle still exists. The manager may already be gone by then, hence
// the test.
void CTradeBookWnd::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

// As he logs in or out, and when he gets other accounts.
void CTradeBookWnd::RefreshDialogBar()
{
    const CString login = DescribeTradeLogin();
    // Stores the new login and compares the old one in a single step. An unchanged login ends
    // here, so other deal changes do not throw away the open views.
    if (std::exchange(login_, login) == login) return;
    ClearViews();
    if (!login.empty()) LoadTradeBook();
}

void CTradeBookWnd::LoadTradeBook()
{
    const CXmlNode book = CLayoutBuilder::GetTradeBookXML(DealMgr()->GetActServiceTSID());
    const CTradeGroupDoc group = CTradeGroupDoc::Read(
        book.SelectSingleNode(Format("//GroupDoc[@ID='%d']", kTradeBookID)), DealMgr()->GetAccountSupportTrade());
    // A group of which no view can be created is not shown at all.
    if (std::ranges::any_of(group.views, CanCreateTradeView)) ShowGroup(group, Lm_DEAL::None);
}

// --- Its window

CTradeBookDlg::CTradeBookDlg() : COwnerDrawCaptionDlg(dialog::TradeBook::Id) { On(kPin, &CTradeBookDlg::TogglePin); }
// Destroyed here, while book_ and the overrides of this class still exist.
CTradeBookDlg::~CTradeBookDlg() { DestroyWindow(); }

bool CTradeBookDlg::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    pin_ = &AddCaptionButton(kPin, {}, {});
    // Flips isPinned_ from false to true, so the window opens pinned. It needs pin_, set the line
    // before.
    TogglePin();
    book_.Create(*this);
    book_.MoveWindow(GetContentRect());
    book_.SetFocus();
    return false;
}

void CTradeBookDlg::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    book_.MoveWindow(GetContentRect());
}

void CTradeBookDlg::TogglePin()
{
    constexpr int kOut = 0, kIn = 2;
    isPinned_ = !isPinned_;
    pin_->SetBitmap(bitmap::Pin, isPinned_ ? kIn : kOut);
    pin_->SetToolTip(isPinned_ ? text::UnpinTradeBook : text::PinTradeBook);
    SetTopmost(*this, isPinned_);
}
