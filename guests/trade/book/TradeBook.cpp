#include "trade/book/TradeBook.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "resources/dialogs/OrderEntry.h"

namespace
{
const RuntimeClass<CTradeBookDlg> record;
} // namespace

CTradeBookWnd::CTradeBookWnd() { On(WM_DEALCHANGED, &CTradeBookWnd::RefreshDialogBar); }

bool CTradeBookWnd::OnCreate()
{
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    RefreshDialogBar();
    return true;
}

void CTradeBookWnd::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

// As he logs in or out, and when he gets other accounts.
void CTradeBookWnd::RefreshDialogBar()
{
    const CString login = DescribeTradeLogin();
    if (std::exchange(login_, login) == login) return;
    ClearViews();
    if (!login.empty()) LoadTradeBook();
}

void CTradeBookWnd::LoadTradeBook()
{
    const CXmlNode book = CLayoutBuilder::GetTradeBookXML(DealMgr()->GetActServiceTSID());
    const CTradeGroupDoc group = CTradeGroupDoc::Read(
        book.SelectSingleNode(Format("//GroupDoc[@ID='%d']", kTradeBookID)), DealMgr()->GetAccountSupportTrade());
    if (std::ranges::any_of(group.views, CanCreateTradeView)) ShowGroup(group, Lm_DEAL::None);
}

// --- Its window

CTradeBookDlg::CTradeBookDlg() : CPinnedDlg(dialog::TradeBook::Id) {}
CTradeBookDlg::~CTradeBookDlg() { DestroyWindow(); }

void CTradeBookDlg::OnSize(CSize size)
{
    CPinnedDlg::OnSize(size);
    lineDown_.Place(GetContentPlace());
}

void CTradeBookDlg::OnShowWindow(bool show) { book_.SetActive(show); }
