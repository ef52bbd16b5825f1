#include "kyTrade/Allocation.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"

namespace
{
constexpr int kUsual = 1, kByRatio = 2;

// Whole lots stay whole. Where there are others, as in an emerging stock, shares are shared out.
int GetLeast(const COrder& order)
{
    const int lot = GetAccountKind(order.TT) == AccountKind::Futures ? 1 : COrderUtil::GetLotSize(order.ProdID);
    return order.Vol % lot == 0 ? lot : 1;
}

// Whole ones for each, as near to his wish as can be. What is left of them goes to those who lack most.
std::vector<int> Divide(std::int64_t count, const std::vector<std::pair<CString, int>>& shares)
{
    constexpr int kWhole = 100;
    std::vector<int> parts;
    std::multimap<std::int64_t, std::size_t, std::greater<>> lacks;
    std::int64_t left = 0;
    for (const auto& [account, percent] : shares) {
        const std::int64_t exact = count * percent, lack = exact % kWhole;
        lacks.emplace(lack, parts.size());
        parts.push_back(static_cast<int>(exact / kWhole));
        left += lack;
    }
    for (auto next = lacks.begin(); left >= kWhole; left -= kWhole)
        ++parts[next++->second];
    return parts;
}
} // namespace

// A limit on its price holds for each part as well, and the market may keep it again before they are sent.
bool BreaksWholeLimit(const COrder& order)
{
    CTradeSafeSetting limits = DealMgr()->RefreshTradeSetting().m_SafeSetting;
    limits.stockLimits &=
        ~(CTradeSafeSetting::NotAtLimit | CTradeSafeSetting::NotFarAbove | CTradeSafeSetting::NotFarBelow);
    return !limits.FindBreach(order).empty();
}

Allocation Allocation::Read(const CString& text)
{
    const std::vector<CString> fields = Split(text, ";");
    Allocation allocation{.isByRatio = !fields.empty() && ToInt(fields[0]) == kByRatio};
    for (std::size_t field = 1; field + 1 < fields.size(); field += 2)
        allocation.shares.emplace_back(fields[field], ToInt(fields[field + 1]));
    return allocation;
}

CString Allocation::Write() const
{
    CString text = std::to_string(isByRatio ? kByRatio : kUsual);
    for (const auto& [account, percent] : shares)
        text += Format(";%s;%d", account, percent);
    return text;
}

CString Allocation::Describe() const
{
    std::vector<CString> parts;
    for (const auto& [account, percent] : shares)
        parts.push_back(Format("%s %d%%", account, percent));
    return Join(parts, "  ");
}

OrderArray ShareOut(const COrder& order)
{
    const Allocation allocation = Allocation::Read(order.AllocText);
    COrder rest = order;
    rest.AllocText.clear();
    const bool isShared = allocation.isByRatio && !allocation.shares.empty() && !BreaksWholeLimit(order);
    if (!isShared) return {std::make_shared<COrder>(rest)};

    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(GetAccountKind(order.TT), order.TSID);
    const int unit = GetLeast(order);
    const std::vector<int> parts = Divide(order.Vol / unit, allocation.shares);
    OrderArray pieces;
    for (auto part = parts.begin(); const auto& [tradeID, percent] : allocation.shares) {
        const int volume = *part++ * unit;
        if (volume == 0) continue;
        const auto account = std::ranges::find(accounts, tradeID, &AccInfo::tradeID);
        COrder& piece = *pieces.emplace_back(std::make_shared<COrder>(rest));
        piece.Vol = volume;
        if (account != accounts.end()) piece.SetAccount(order.TSID, *account);
        else std::tie(piece.DealAcc, piece.DealAccUI) = std::pair(tradeID, CString());
    }
    return pieces;
}
