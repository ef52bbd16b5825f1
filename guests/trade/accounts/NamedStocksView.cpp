#include "RvProxy/RvProxy.h"
#include "kySymbol/SymbolTable.h"
#include "kySymbol/WatchListBox.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Accounts.h"
#include "symbols/StockMgr.h"
#include "trade/accounts/RecordView.h"

CNamedStocksView::CNamedStocksView(const RecordViewInfo& info, Stocks stocks) : CRecordView(info), stocks_(stocks)
{
    On(kLists, CBN_SELCHANGE, &CNamedStocksView::NameNone);
    On(WM_KYSNEWS, &CNamedStocksView::OnKysNews);
}

CNamedStocksView::~CNamedStocksView() { DestroyWindow(); }

bool CNamedStocksView::OnCreate()
{
    if (!CRecordView::OnCreate() ||
        !caption_.Create(*this,
                         {.kind = ControlKind::Label, .text = CString(text::NamedStocks), .style = {.middle = true}}) ||
        !named_.Create(*this, {.kind = ControlKind::Figures, .id = kStocks.value}))
        return false;
    if (stocks_ == Stocks::Named) return true;
    if (!lists_.Create(*this, {.kind = ControlKind::DropDownList, .id = kLists.value})) return false;
    listIDs_ = FillWatchListBox(lists_, *GetStockMgr()->GetSymbolListMgr(), {});
    lists_.SetCurSel(std::max(lists_.FindStringExact(DealMgr()->GetWatchGroupName()), 0));
    return true;
}

std::vector<std::pair<CWnd*, int>> CNamedStocksView::GetTitleControls()
{
    constexpr int kListWidth = 140, kCaptionWidth = 34, kStocksWidth = 100;
    std::vector<std::pair<CWnd*, int>> controls{{&caption_, kCaptionWidth}, {&named_, kStocksWidth}};
    if (stocks_ == Stocks::OfList) controls.insert(controls.begin(), {&lists_, kListWidth});
    return controls;
}

void CNamedStocksView::NameNone()
{
    named_.SetWindowText({});
    StopQuery();
    ResetView();
    Requery();
}

// The rows of one list never stand under the name of another.
void CNamedStocksView::OnKysNews(const KYSNotify& notify)
{
    if (!lists_.GetSafeHwnd() || !IsOfWatchLists(notify)) return;
    listIDs_ = FillWatchListBox(lists_, *GetStockMgr()->GetSymbolListMgr(), GetListID());
    if (lists_.GetCurSel() >= 0) return;
    lists_.SetCurSel(0);
    if (Trim(named_.GetWindowText()).empty()) NameNone();
}

bool CNamedStocksView::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<Key>(*pressed).code != VK_RETURN || !named_.HasFocus())
        return CRecordView::PreTranslateMessage(msg);
    StopQuery();
    ClearRows();
    Requery();
    return true;
}

CString CNamedStocksView::GetListID() const
{
    const int place = lists_.GetCurSel();
    return place >= 0 && place < std::ssize(listIDs_) ? listIDs_[place] : CString();
}

// As the brokerage calls them; it knows no other products.
CString CNamedStocksView::GetListedStocks() const
{
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    CString joined;
    if (!lists.GetSymoblIDList(GetListID(), joined, kListUser)) return {};
    std::vector<CString> codes;
    for (const CString& symbol : Split(joined, ",")) {
        int type = 0;
        lists.GetSymbolTableMgr().LookUpSymbolGetInt(field::Type, symbol, {}, type);
        const CString code = type == kTypeStock ? RvGetTradeID(symbol) : CString();
        if (!code.empty() && COrderUtil::IsStockTWD(symbol)) codes.push_back(code);
    }
    return Join(codes, ",");
}

CString CNamedStocksView::GetStocks() const
{
    const CString named = Trim(named_.GetWindowText());
    return named.empty() && stocks_ == Stocks::OfList ? GetListedStocks() : named;
}

// Asked about no stock, the brokerage tells of all that he holds: they would stand under the name of this list.
CString CNamedStocksView::FindObstacle()
{
    if (stocks_ == Stocks::Named || !GetStocks().empty()) return CRecordView::FindObstacle();
    ResetView();
    return text::ListHasNoStocks;
}

RequestPtr CNamedStocksView::MakeRequest(ITSObject& object)
{
    return LmpRequest_MIXQueryData(object, GetInfo().endpoint, {GetStocks()});
}
