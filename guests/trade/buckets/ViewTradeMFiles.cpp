// The list's files. A file that cannot be read changes nothing.
#include "core/File.h"
#include "kyTrade/DealMgr.h"
#include "resources/texts/OrderLists.h"
#include "trade/buckets/OrderListDialog.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/buckets/ViewTradeM.h"
#include "ui/MessageBox.h"

namespace
{
using Kind = BucketSyncInfo::Change;

constexpr const char* kFolder = "User\\OrderBucket";

CString WriteOrders(const CString& path, const OrderArray& orders, bool hasTables)
{
    return hasTables && IsOrderTable(path) ? WriteOrderTable(orders) : WriteOrderFile(orders);
}

CString DescribeImport(const OrderList& list)
{
    return list.orders.empty() ? CString(text::ListFileHasNothing)
                               : Format(text::ListFileRead, list.orders.size(), list.lost);
}
} // namespace

// A logout ends or empties the list meanwhile, and no order of a file is his then.
void CViewTradeM::ChooseImport()
{
    const WndPtr<CViewTradeM> self(this);
    const CString path = ChooseOrderListFile(*GetTopLevel(), CFileDialog::Purpose::Open, kFolder, info_.hasTables);
    if (!path.empty() && self && GetSafeHwnd() && DealMgr()->IsLoggedIn()) ImportOrderList(path);
}

// What he saw when he asked for it, also when a logout empties the list before he has named the file.
void CViewTradeM::ChooseExport()
{
    if (!report_.CommitEdit()) return;
    const OrderArray orders = GetOrders();
    const WndPtr<CWnd> owner(GetTopLevel());
    const bool hasTables = info_.hasTables;
    const CString path = ChooseOrderListFile(*owner, CFileDialog::Purpose::Save, kFolder, hasTables);
    if (!path.empty()) WriteOrderListFile(owner.get(), path, WriteOrders(path, orders, hasTables));
}

bool CViewTradeM::ExportOrderList(const CString& path)
{
    return WriteOrderListFile(GetTopLevel(), path, WriteOrders(path, GetOrders(), info_.hasTables));
}

// An XML file replaces the list, if he agrees and there is something in it for him, and a table adds to it.
bool CViewTradeM::ImportOrderList(const CString& path)
{
    CString bytes;
    const bool isRead = ReadFile(path, bytes);
    if (isRead && info_.hasTables && IsOrderTable(path)) return ImportTable(bytes);
    std::optional<OrderList> list = isRead ? ReadOrderFile(bytes, info_.deal) : std::nullopt;
    if (!list) {
        ShowMessage(GetTopLevel(), Format(text::ListFileUnreadable, path), MB_ICONEXCLAMATION);
        return false;
    }
    DropForeign(*list);
    const bool hasOrders = !list->orders.empty();
    if (hasOrders && !ReplaceOrders(list->orders)) return false;
    if (!hasOrders || list->lost > 0) ShowMessage(GetTopLevel(), DescribeImport(*list), MB_ICONEXCLAMATION);
    return hasOrders;
}

// Those of accounts that he does not look at are among them.
bool CViewTradeM::ReplaceOrders(const OrderArray& orders)
{
    const auto getPresent = [this] {
        const CBucketTab* const tab = CBucketOrderMgr::Get().FindTab(bucketKey_);
        return tab ? tab->Orders : OrderArray();
    };
    const std::size_t count = getPresent().size();
    if (IsOneSending(getPresent())) return false;
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    const WndPtr<CViewTradeM> self(this);
    const CString question = Format(text::ListReplace, orders.size(), count);
    if (count > 0 && ShowMessage(GetTopLevel(), question, kQuestion) != DialogResult::Yes) return false;
    if (!self || !DealMgr()->IsLoggedIn() || IsOneSending(getPresent())) return false;
    if (info_.isBrokerage) accountBox_.SetCurSel(0);
    Change(Kind::OrdersRemoved, getPresent());
    Change(Kind::OrdersAdded, orders);
    return true;
}

void CViewTradeM::DropForeign(OrderList& list) const
{
    list.lost += static_cast<int>(std::erase_if(list.orders, [this](const auto& order) { return !Takes(*order); }));
}

std::optional<AccInfo> CViewTradeM::GetSelectedAccount() const
{
    const int chosen = accountBox_.GetCurSel();
    const std::int64_t place = chosen < 0 ? -1 : accountBox_.GetItemData(chosen);
    return place < 0 ? std::nullopt : std::optional(accounts_[place]);
}

bool CViewTradeM::ImportTable(const CString& bytes)
{
    const std::optional<AccInfo> account = GetSelectedAccount();
    if (!account) {
        ShowMessage(GetTopLevel(), text::ListFileNeedsAccount, MB_ICONEXCLAMATION);
        return false;
    }
    OrderList list = ReadOrderTable(bytes, info_.deal, *account);
    DropForeign(list);
    Change(Kind::OrdersAdded, list.orders);
    ShowMessage(GetTopLevel(), DescribeImport(list), list.orders.empty() ? MB_ICONEXCLAMATION : MB_ICONINFORMATION);
    return true;
}
