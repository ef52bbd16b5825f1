// Pushed rows become notifications.
#include "LmProxy2/FieldText.h"
#include "LmProxy2/Inside.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/OrderRow.h"
#include "LmProxy2/ReportLines.h"

#include <map>
#include <set>

namespace
{
// For more orders than these one query of the list is quicker than one for each.
constexpr int kMostOrders = 6;

std::map<std::pair<CString, CString>, bool> lines; // of reports, by service and id: it is connected
} // namespace

Lm_TT ReadTradeType(int code)
{
    return code == 7 ? Lm_TT::OptionCombination : code == 99 ? Lm_TT::Overseas : static_cast<Lm_TT>(code);
}

bool ReadOrder(const CString& row, LmTradeNotify& notify)
{
    enum Head { Type = 5 };
    enum Body { OID = 2, OrderNo = 3, TradeType = 4, Code = 5, Code2 = 6 };
    enum ReportType { NewPrice = 6, Fill = 88 };
    std::optional<FieldNumberMap> head = ParseFieldHead(row), body = ParseFieldBody(row);
    if (!head || !body || (*body)[OID].empty()) return false;
    notify.kind = LmTradeNotify::Kind::Order;
    notify.TT = ReadTradeType(ToInt((*body)[TradeType]));
    notify.symbol = ToSymbol(GetAccountKind(notify.TT), (*body)[Code]);
    notify.symbol2 = ToSymbol(GetAccountKind(notify.TT), (*body)[Code2]);
    notify.OID = (*body)[OID];
    notify.orderNo = (*body)[OrderNo];
    notify.hasFill = ToInt((*head)[Type]) == Fill;
    notify.hasNewPrice = ToInt((*head)[Type]) == NewPrice;
    return true;
}

void LmOnMsgNotify(const CString& service, AccountKind kind, const CString& account, const LmMsgNotify& notify)
{
    using enum LmTradeNotify::Kind;
    constexpr int kNumberLength = 2;
    if (service.empty()) return;
    if (notify.kind == MsgKind::Status) lines[{service, notify.id}] = IsConnected(notify.status);
    if (notify.kind == MsgKind::Status && IsConnected(notify.status)) LmpPostNotify({Connection, service, kind});
    if (notify.kind != MsgKind::Row && notify.kind != MsgKind::Rows) return;

    std::vector<LmTradeNotify> orders;
    std::set<CString> numbers;
    for (const CString& row : LmGetMsgSymbolData(notify.id, notify.key, notify.first, notify.count)) {
        LmTradeNotify order{Order, service, kind, account};
        if (ReadOrder(row, order)) orders.push_back(std::move(order));
        else numbers.insert(Left(row, kNumberLength));
        if (std::ssize(orders) <= kMostOrders) continue;
        orders = {{Lists, service, kind, account}}; // a login brings all rows of the day: the others are left unread
        break;
    }
    for (LmTradeNotify& order : orders)
        LmpPostNotify(std::move(order));
    for (const CString& number : numbers)
        LmpPostNotify({Report, service, kind, account, number});
}

void ForgetReportLine(const CString& id)
{
    std::erase_if(lines, [&id](const auto& line) { return line.first.second == id; });
}

bool LmHearsReports(const CString& service)
{
    const auto isIts = [&service](const auto& line) { return line.first.first == service; };
    return std::ranges::any_of(lines, isIts) && !LmMissesReports(service);
}

bool LmMissesReports(const CString& service)
{
    return std::ranges::any_of(lines,
                               [&service](const auto& line) { return line.first.first == service && !line.second; });
}
