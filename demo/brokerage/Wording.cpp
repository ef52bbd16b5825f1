/*
 * Turns amounts, times and codes into the protocol's text, and reads amounts back. Each function
 * depends on its arguments alone, and amounts are written without trailing zeros.
 */
#include "brokerage/Wording.h"

#include <cmath>

namespace brokerage
{
CString ToText(Money amount)
{
    // The sign is written apart, since the whole part of minus half a dollar is 0 and would lose
    // it: the result is "-0.5".
    CString text = (amount < 0 ? "-" : "") + std::to_string(std::abs(amount) / kDollar);
    if (amount % kDollar == 0) return text;
    text += Format(".%03d", std::abs(amount) % kDollar);
    return text.substr(0, text.find_last_not_of('0') + 1);
}

CString ToAverage(Money sum, int count)
{
    if (count == 0) return "0";
    CString text = Format("%.6f", static_cast<double>(sum) / kDollar / count);
    // 20.000000 becomes "20." here, and the next line drops the point.
    text.erase(text.find_last_not_of('0') + 1);
    return text.ends_with('.') ? text.substr(0, text.size() - 1) : text;
}

Money ReadMoney(const CString& text)
{
    constexpr double kMost = 1e6;
    // Clamped before rounding, so a huge number ends at a million dollars either way and cannot
    // overflow.
    return std::llround(std::clamp(ToDouble(text), -kMost, kMost) * kDollar);
}

CString ToPercent(Money part, Money whole)
{
    return whole == 0 ? "0" : Format("%.2f", 100 * static_cast<double>(part) / static_cast<double>(whole));
}

CString ToStamp(Time time) { return Format("%08d %06d", time.date, time.Clock()); }
CString ToFineStamp(Time time) { return ToStamp(time) + Format("%03d", time.millisecond % 1000); }
CString ToClock(Time time) { return Format("%06d", time.Clock()); }

const char* GetLetter(Side side) { return side == Side::Buy ? "B" : "S"; }

const char* GetLetter(Duration duration)
{
    return duration == Duration::Day ? "R" : duration == Duration::AtOnce ? "I" : "F";
}

CString GetFillID(int eventNumber) { return Format("M%07d", eventNumber); }

const char* GetLapse(const Event& end) { return end.lostPosition ? "无部位可平，已失效" : "未成交，已失效"; }

int GetProductType(const Instrument& contract) { return contract.product == Product::Option ? 1 : 0; }

int GetProductType(const Order& order)
{
    const int single = GetProductType(order.GetInstrument());
    // For a pair, an option's 1 becomes 2 and a future's 0 becomes 3.
    return order.IsCombination() ? 3 - single : single;
}

const char* GetCurrency(Venue venue) { return venue == Venue::HongKong ? "HKD" : "TWD"; }
} // namespace brokerage
