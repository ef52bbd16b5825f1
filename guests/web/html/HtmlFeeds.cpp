/*
 * Gives the scripts of a page access to page data, quotes and series, and fires events in the page
 * when these change. Calls with plain texts and calls with JSON end in the same helpers. The two
 * pools hold the keys of the symbols, while items_, quoteList_ and tickSymbols_ record what the
 * page has asked for. Notifications enter through TellScript, which lets the pools take them in
 * before it tells the page, so that a script can read the new values from within its event.
 */
#include "web/html/HtmlFeeds.h"

#include "KYLog/KYLog.h"
#include "RvProxy/Reload.h"
#include "RvProxy/RvProxy.h"
#include "web/html/JsonRequest.h"

namespace
{
// Scripts get this bare word, also from the calls with JSON, when none of the symbols they name
// has a key in the pool.
constexpr const char* kFailed = "failed";

// Only digits count, so "F2" is 2.
std::vector<int> ReadNumbers(const CString& text)
{
    std::vector<int> numbers;
    for (CString piece : Split(text, ",")) {
        // "F2,x,5" gives 2 and 5: a piece without digits is left out, and the later numbers move
        // up. A minus sign is lost as well.
        std::erase_if(piece, [](char each) { return each < '0' || each > '9'; });
        if (!piece.empty()) numbers.push_back(ToInt(piece));
    }
    return numbers;
}

// One, or an array.
std::vector<int> GetNumbers(const Json::Value& value)
{
    if (value.isInt()) return {value.asInt()};
    std::vector<int> numbers;
    // Any other kind of value is replaced by null, which has no elements, and so gives an empty
    // list.
    for (const Json::Value& each : value.isArray() ? value : Json::Value::nullSingleton())
        if (each.isInt()) numbers.push_back(each.asInt());
    return numbers;
}

int GetNumber(const Json::Value& value) { return value.isInt() ? value.asInt() : 0; }

Json::Value ParseFirstMember(const CString& text)
{
    // Text that is no JSON, no object or an empty object gives null, so callers need only test for
    // an object. The name of the member does not matter.
    const Json::Value request = ParseJson(text).value_or(Json::Value());
    return request.isObject() && !request.empty() ? *request.begin() : Json::Value();
}

Json::Value ParseQuoteRequest(const CString& text)
{
    const std::optional<Json::Value> request = ParseJson(text);
    if (!request) MainLog.Error("CHtmlViewWnd::ReadSymbolQuoteJSON: %s", text);
    return request.value_or(Json::Value());
}

CString Quote(const CString& text)
{
    CString quoted = "\"";
    for (const char each : text) {
        if (each == '"' || each == '\\') quoted += '\\';
        if (static_cast<unsigned char>(each) < ' ') quoted += Format("\\u%04x", int{each});
        else quoted += each;
    }
    return quoted + '"';
}

CString WriteMember(const CString& name, std::vector<CString> texts)
{
    // The name "TSE.TW" with the texts 1 and 2 gives "TSE.TW":["1","2"].
    std::ranges::transform(texts, texts.begin(), Quote);
    return Quote(name) + ":[" + Join(texts, ",") + "]";
}

std::vector<CString> GetTexts(const CStockKey& key, const std::vector<int>& fields)
{
    std::vector<CString> texts;
    // The place is added before the field is read, so the texts stay in the order and number of
    // the fields, also where one remains empty.
    for (const int field : fields)
        key.GetFieldString(field, texts.emplace_back());
    return texts;
}

struct Entries {
    int series;
    int start;
    int count;
};

void ForEntries(const CStockKey& key, Entries wanted, const std::vector<int>& fields, const auto& take)
{
    // The sum is made in 64 bits, because a count may be the largest int. Start 5 and count 10
    // with 8 entries present give 5, 6 and 7; start -2 and count 5 give 0, 1 and 2.
    const auto end =
        std::min<std::int64_t>(std::int64_t{wanted.start} + wanted.count, key.GetTickCurrentIndex(wanted.series));
    for (int entry = std::max(wanted.start, 0); entry < end; ++entry) {
        std::vector<CString> texts;
        for (const int field : fields) {
            // A value that is missing keeps its place in the row with kNoText.
            if (key.GetTickFieldString(wanted.series, entry, field, texts.emplace_back()) == kNoInt)
                texts.back() = kNoText;
        }
        take(std::to_string(entry), texts);
    }
}
} // namespace

CHtmlFeeds::CHtmlFeeds() = default;
CHtmlFeeds::~CHtmlFeeds() = default;

void CHtmlFeeds::ClearSubscriptions()
{
    items_.clear();
    UnsubscribeQuotes();
    ticks_.ClearPoolStockKey();
    // This has to be emptied together with the pool: AddTickSymbol refuses a symbol that is still
    // in the set, though its key is gone.
    tickSymbols_.clear();
}

// --- Page data

CString CHtmlFeeds::GetHtmlData(Text first, Text second, Text third) { return RvGetHtmlData(first, second, third); }

void CHtmlFeeds::AddHtmlData(Text first, Text second, Text third)
{
    // Only the first registration of an item asks for it; the page hears of it through
    // OnHtmlDataChange.
    if (items_.insert({first, second, third}).second) RvGetHtmlData(first, second, third);
}

// A page that has registered the item hears when it is there again.
void CHtmlFeeds::ClearHtmlData(Text first, Text second, Text third)
{
    RvClearHtmlData(first, second, third);
    if (items_.contains({first, second, third})) RvGetHtmlData(first, second, third);
}

void CHtmlFeeds::ResetHtmlData()
{
    // The set is empty before the first item is cleared. Unlike ClearSubscriptions, this also
    // clears the data behind the items.
    for (const std::vector<CString>& item : std::exchange(items_, {}))
        RvClearHtmlData(item[0], item[1], item[2]);
}

// --- Quotes

bool CHtmlFeeds::SubscribeQuotes(Text symbols)
{
    // 0 stands for no list. A further call changes the list that exists, so a page has one at
    // most.
    if (quoteList_ != 0) return quotes_.UpdateQuoteListWithData(quoteList_, symbols);
    quoteList_ = quotes_.AddQuoteListWithData(symbols);
    return true;
}

bool CHtmlFeeds::SubscribeQuotesJSON(Text request)
{
    const Json::Value symbols = GetMember(ParseQuoteRequest(request), "IDS");
    return symbols.isString() && SubscribeQuotes(symbols.asString());
}

void CHtmlFeeds::UnsubscribeQuotes()
{
    if (quoteList_ != 0) quotes_.RemoveQuoteListWithData(std::exchange(quoteList_, 0));
}

CString CHtmlFeeds::ReadQuote(Text symbols, Text fields)
{
    CString answer;
    for (const CString& symbol : Split(symbols, ",")) {
        // A symbol without a key is skipped, so the answer may hold fewer symbols than were asked
        // for. Each stands as "symbol:value,value;".
        if (const CStockKey* const key = quotes_.GetPoolStockKey(symbol))
            answer += symbol + ":" + Join(GetTexts(*key, ReadNumbers(fields)), ",") + ";";
    }
    return answer.empty() ? kFailed : answer;
}

CString CHtmlFeeds::ReadSymbolQuoteJSON(Text request)
{
    const Json::Value wanted = GetMember(ParseQuoteRequest(request), "ReadQuote");
    // An empty answer means that nothing is subscribed or the request is unusable; BuildQuoteJSON
    // answers otherwise when the symbols are unknown.
    if (quoteList_ == 0 || !wanted.isObject()) return {};
    return BuildQuoteJSON(Split(GetJsonText(wanted["IDS"]), ","), ReadNumbers(GetJsonText(wanted["Field"])));
}

CString CHtmlFeeds::BuildQuoteJSON(const std::vector<CString>& symbols, const std::vector<int>& fields) const
{
    std::vector<CString> members;
    for (const CString& symbol : symbols) {
        if (const CStockKey* const key = quotes_.GetPoolStockKey(symbol))
            members.push_back(WriteMember(symbol, GetTexts(*key, fields)));
    }
    return members.empty() ? kFailed : "{" + Join(members, ",") + "}";
}

// --- Series

bool CHtmlFeeds::AddTickSymbol(const CString& symbol, const std::vector<int>& series)
{
    // A symbol that was added before gives false, and the series named this time are not
    // requested.
    if (!tickSymbols_.insert(symbol).second || !ticks_.AddPoolStockKey(symbol)) return false;
    CStockKey& key = *ticks_.GetPoolStockKey(symbol);
    for (const int kind : series)
        key.UpdateTick(kind);
    key.UpdateQuote();
    return true;
}

bool CHtmlFeeds::AddTick(Text symbol, Text series) { return AddTickSymbol(symbol, ReadNumbers(series)); }

bool CHtmlFeeds::AddTickJSON(Text request)
{
    const Json::Value wanted = ParseFirstMember(request);
    return wanted.isObject() && AddTickSymbol(GetJsonText(wanted["IDS"]), GetNumbers(wanted["TID"]));
}

void CHtmlFeeds::RemoveTick(Text symbol)
{
    // Only a symbol that was added through AddTickSymbol is taken from the pool.
    if (tickSymbols_.erase(symbol) > 0) ticks_.DelPoolStockKey(symbol);
}

CString CHtmlFeeds::ReadTick(Text symbol, Text fields, Text which)
{
    const CStockKey* const key = ticks_.GetPoolStockKey(symbol);
    const std::vector<int> numbers = ReadNumbers(which);
    if (!key || numbers.empty()) return kFailed;
    // "5" reads all of series 5, and "5,10,20" reads its entries 10 to 29. With two numbers, or
    // more than three, the count is 0 and the answer is empty.
    const Entries wanted = numbers.size() == 1 ? Entries{numbers[0], 0, std::numeric_limits<int>::max()}
                                               : Entries{numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : 0};
    CString answer;
    ForEntries(*key, wanted, ReadNumbers(fields), [&answer](const CString& entry, const std::vector<CString>& texts) {
        answer += entry + ":" + Join(texts, ",") + ";";
    });
    return answer;
}

CString CHtmlFeeds::ReadTickJSONCall(Text request)
{
    const Json::Value wanted = ParseFirstMember(request);
    if (!wanted.isObject()) return {};
    const CStockKey* const key = ticks_.GetPoolStockKey(GetJsonText(wanted["IDS"]));
    if (!key) return kFailed;
    // A number that is missing counts as 0, so a request without "Cnt" gets "[]".
    const Entries entries{GetNumber(wanted["TID"]), GetNumber(wanted["Start"]), GetNumber(wanted["Cnt"])};
    std::vector<CString> objects;
    ForEntries(
        *key, entries, GetNumbers(wanted["Field"]), [&](const CString& entry, const std::vector<CString>& texts) {
            // Each entry is an object of its own, and the array keeps them in order:
            // [{"0":["1"]},{"1":["2"]}].
            objects.push_back("{" + WriteMember(entry, texts) + "}");
        });
    return "[" + Join(objects, ",") + "]";
}

// --- News

void CHtmlFeeds::TellScript(const RvNotify& notify)
{
    using enum RvCode;
    if (notify.code == HtmlDataChange) {
        constexpr int kSecond = 20, kThird = 37;
        const std::vector item{
            CString(notify.GetText(0)), CString(notify.GetText(kSecond)), CString(notify.GetText(kThird))};
        // Only items registered with AddHtmlData are told to the page; reading one with
        // GetHtmlData does not register it.
        if (items_.contains(item)) FireScriptEvent("OnHtmlDataChange", item);
        return;
    }
    // Both pools must see the notification, also one whose code is then dropped by the range
    // below, so neither call may depend on the result of the other.
    const bool isQuoted = quotes_.DoRvSDataNotify(notify), isTicked = ticks_.DoRvSDataNotify(notify);
    if (notify.code < Sunrise || notify.code > SymbolTickListChange) return;
    const CString symbol(notify.GetSymbol());
    // A new list of series says nothing about the quote, so it goes only to TellTicks.
    if (isQuoted && notify.code != SymbolTickListChange)
        FireScriptEvent("OnSymbolQuoteChange", {symbol, std::to_string(static_cast<int>(notify.code)), ""});
    if (CStockKey* const key = ticks_.GetPoolStockKey(symbol); key && isTicked) TellTicks(notify, *key);
}

// "5:series,count;" for new entries, "6:series,0,count;" for a series that is new as a whole.
// The page can read them, also where it has not asked for that series before.
void CHtmlFeeds::TellTicks(const RvNotify& notify, CStockKey& key)
{
    if (notify.code == RvCode::SymbolChange) return;
    CString series;
    // At Sunrise no kinds are read, and the event carries the code with an empty list. Otherwise
    // each kind is updated before its count is taken.
    for (const int kind : notify.code == RvCode::Sunrise ? std::vector<int>() : notify.GetKinds()) {
        key.UpdateTick(kind);
        series +=
            Format(notify.code == RvCode::SymbolTick ? "%d,%d;" : "%d,0,%d;", kind, key.GetTickCurrentIndex(kind));
    }
    // New entries without any series are not worth an event, while the other codes are told even
    // with an empty list. With 120 entries in series 3, the text for code 5 is "5:3,120;".
    if (series.empty() && notify.code == RvCode::SymbolTick) return;
    FireScriptEvent("OnSymbolTickChange",
                    {CString(notify.GetSymbol()), Format("%d:%s", static_cast<int>(notify.code), series)});
}
