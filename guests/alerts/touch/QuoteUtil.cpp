/*
 * Reckons prices, checks the time of trades and makes texts from quotes, mostly as static
 * functions that look up what they need at each call. Two variables outlive a call: the plug-in's
 * version, which must be set before an update can be found, and whether the customer has been told
 * of one. Prices are stepped as whole numbers and turned back at the end, so that steps do not
 * gather rounding errors.
 */
#include "alerts/touch/QuoteUtil.h"

#include "RvProxy/RvProxy.h"
#include "alerts/touch/AppTradeServices.h"
#include "core/ClockTime.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "kyTrade/BrokerTerms.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyUI/HtmlMessage.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Pages.h"
#include "services/ServiceUIDStore.h"

namespace
{
constexpr double kSame = 1e-7;
constexpr int kHour = 60 * 60;
constexpr int kDay = 24 * kHour;
constexpr int kFresh = 30; // seconds

double pluginVersion = 0; // none is there
bool isUpdateTold = false;

CString Clock(int second) { return Format("%d:%d:%d", second / kHour, second / 60 % 60, second % 60); }
} // namespace

bool IsEqual(double a, double b) { return std::abs(a - b) < kSame; }
bool IsGreaterOrEqual(double a, double b) { return a > b || IsEqual(a, b); }
bool IsLessOrEqual(double a, double b) { return a < b || IsEqual(a, b); }

double CAlertQuoteUtil::StepPrice(const CString& symbol, const CString& second, bool up, double price)
{
    // A spread may be zero or negative and has no daily limits here: from 0 one step down gives
    // -1.
    if (!second.empty()) return price + (up ? 1 : -1);
    CStockKey key;
    if (!key.SetupCopy(symbol)) return 0;
    // With a base of 100 a price of 12.5 becomes 1250, and the next price is divided by 100 again.
    // The base is at least 1, so that division never meets a zero.
    const int base = std::max(CStockMgr2::GetDecimalBase(symbol), 1);
    const int raw = COrderUtil::Double2Long(price * base);
    int next = up ? key.FindUpperPrice(raw) : key.FindLowerPrice(raw);
    const int lowest = key.GetField(field::LimitDown), highest = key.GetField(field::LimitUp);
    // A limit of 0 or less is left out; taken as an upper limit it would press the price down to
    // nothing.
    if (lowest > 0) next = std::max(next, lowest);
    if (highest > 0) next = std::min(next, highest);
    return static_cast<double>(next) / base;
}

// Times are those of a day without its date, so one of the two may lie behind midnight.
bool CAlertQuoteUtil::AcceptTick(int second, CString& note)
{
    const int clock = RvGetServerTime();
    // Such a clock cannot be turned into a second of the day, so the trade is refused and the note
    // shows the raw number.
    if (clock < 0 || clock > 235'959) {
        note = Format("RvGetServerTime GetLength != 6 - %06d", clock);
        return false;
    }
    int server = ToSecondOfDay(clock);
    const CString times = Format("ServerTime:%s", Clock(server));
    // At 23:59:59 a trade of 0:00:00 is 86399 seconds behind by the bare numbers. Moved to 86400
    // it is one second ahead.
    if (server - second > kDay / 2) second += kDay; // its clock has still to reach midnight
    // At 0:00:10 a trade of 23:59:50 gives 10 - 86390, far below minus an hour. The server becomes
    // 86410 and the trade is 20 seconds old. A trade up to an hour ahead stays ahead; one further
    // ahead is taken for yesterday's and dropped as old.
    const bool isBehindMidnight = server - second < -kHour;
    if (isBehindMidnight) server += kDay;
    const char* const extra = isBehindMidnight ? " Server time add 24 Hour -" : "";
    if (server < second) {
        note = Format("Future tick -%s %s < TickTime:%s", extra, times, Clock(second));
        return true;
    }
    // An age of 29 seconds passes without a note, 30 is dropped.
    if (server - second < kFresh) return true;
    note = Format("Drop tick -%s %s : TickTime:%s", extra, times, Clock(second));
    return false;
}

CString CAlertQuoteUtil::GetFieldText(const CString& symbol, int field)
{
    CString text = kNoText;
    CStockKey key;
    if (key.SetupCopy(symbol)) key.GetFieldString(field, text);
    return text;
}

CString CAlertQuoteUtil::GetTickText(const CStockKey& key, int kind, int entry, int field)
{
    const int value = key.GetTickField(kind, entry, field);
    return IsValidPrice(value, key.GetSymbolType(), key.GetSubType()) ? key.GetPriceString(value) : CString(kNoText);
}

CString CAlertQuoteUtil::GetSpotID(const CStockKey& key) { return key.GetSpotID(); }

CString CAlertQuoteUtil::GetBarPriceText(const CStockKey& key, Lm_DEAL deal, Lm_BS side, int& decimals)
{
    using BarPrice = CTPSettingType::BarPrice;
    // A buyer's own side is the bid and a seller's the ask; the other setting swaps them. Without
    // a side the text stays empty, unless the last price is wanted.
    const BarPrice type = DealMgr()->GetTradeSetting().GetTPSettingType(deal).BarPriceType;
    const bool isBuyer = side == Lm_BS::Buy;
    decimals = key.GetDecimalPt();
    CString text;
    if (type == BarPrice::Last) key.GetFieldString(field::Price, text);
    else if (side != Lm_BS::None)
        key.GetFieldString(isBuyer == (type == BarPrice::OwnSide) ? field::BestBid : field::BestAsk, text);
    return text;
}

CString CAlertQuoteUtil::TrimPriceText(double price)
{
    // The four decimals ensure that there is a point, so the zeros of 100 are kept: "100.0000"
    // becomes "100." and then "100".
    CString text = Format("%.4f", price);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

bool CAlertQuoteUtil::IsNumberText(std::string_view text)
{
    // The digit is asked for so that "-" or an empty text does not pass.
    return std::ranges::count(text, '-') < 2 && std::ranges::count(text, '.') < 2 &&
           std::ranges::any_of(text, [](char letter) { return letter >= '0' && letter <= '9'; });
}

CString CAlertQuoteUtil::GetTradeLoginUserID()
{
    const CServiceUIDStore* const users = FindServiceUIDStore();
    return users ? users->GetLoginUID() : CString();
}

void CAlertQuoteUtil::SetPluginVersion(double version) { pluginVersion = version; }

bool CAlertQuoteUtil::CheckPluginUpdate(CWnd* owner)
{
    constexpr int kPlugin = 10123;
    const std::optional<ITSConfig> service = DealMgr()->GetConfigObject();
    if (!service || pluginVersion <= 0) return false;
    for (const CXmlNode& footer : service->GetSetting("Footers").GetChildren("Footer")) {
        if (footer.GetInt("ID") != kPlugin || ToDouble(footer.GetAttribute("Version")) <= pluginVersion) continue;
        const bool isForced = CompareNoCase(footer.GetAttribute("Force"), "Y") == 0;
        // The exchange comes first, so that a forced message counts as told as well. A forced one
        // is shown at each call, another once while the program runs.
        if (std::exchange(isUpdateTold, true) && !isForced) return false;
        CHtmlMsgDlg(owner,
                    {.title = text::PluginUpdate,
                     .html = Replace(DealMgr()->GetFooter(kPlugin).html, "]]>", ""),
                     .closeText = isForced ? text::CloseButton : text::ContinueButton,
                     .bringsToTop = true})
            .DoModal();
        return isForced;
    }
    return false;
}

bool CAlertQuoteUtil::ShowMessage(const CString& address, const CString& html, CWnd* owner)
{
    // An address goes before the text, which is then dropped.
    CHtmlMsgDlg message(owner, {.html = address.empty() ? html : CString(), .address = address, .bringsToTop = true});
    return message.DoModal() == DialogResult::Ok;
}

int CAlertTradeUtil::GetMaxVolume(Lm_DEAL deal, Lm_TT type, const CString& symbol, const CString& second)
{
    COrder order{.DealType = deal, .TT = type, .ProdID = symbol, .ProdID2 = second};
    return order.GetMaxVol();
}

bool CAlertTradeUtil::CheckDisposal(const CString& symbol, CString& reason)
{
    const std::optional<CString> warning = CAppTradeServices().GetBrokerTerms().CheckDisposalStock2(symbol);
    // Emptied when there is no warning, so that no older reason is left with the caller.
    reason = warning.value_or("");
    return warning.has_value();
}
