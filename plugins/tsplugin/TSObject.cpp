/*
 * Holds the plug-in's single object and the state that its requests work with. SetEncoding belongs
 * before Init, which hands the code page to the transport it creates. Requests work on a copy of
 * the state taken by Read, so the lock is not held while they wait for a server. The object also
 * notes when a trade server last answered, which spares needless connection checks, and when the
 * next daily reset falls due.
 */
#include "tsplugin/TSObject.h"

#include "core/Chinese.h"
#include "protocol/Log.h"
#include "tsplugin/Layouts.h"

namespace
{
constexpr std::int64_t kDay = 24 * 60 * 60;

// Securities and futures share their trade server, Hong Kong has its own; no other group has one to watch.
int GetTradeSlot(int group)
{
    constexpr int kHongKong = 1;
    if (group == 2 || group == 4) return 0;
    return group == 5 ? kHongKong : -1;
}

// The next time that the clock shows hhmm.
CTime NextMoment(CTime now, int hhmm)
{
    // 130 means 1:30. Asked at 2:00 the answer is tomorrow, at 1:00 it is today, and at 1:30 sharp
    // it is that very moment.
    const CTime today(now.GetYear(), now.GetMonth(), now.GetDay(), hhmm / 100, hhmm % 100);
    return today < now ? CTime(today.GetTime() + kDay) : today;
}

// Keeps the order of arrival. A text that comes twice in the new list is added once, because the
// search covers what was just added.
void AddNew(std::vector<CString>& list, const std::vector<CString>& texts)
{
    for (const CString& text : texts) {
        if (std::ranges::find(list, text) == list.end()) list.push_back(text);
    }
}
} // namespace

CTSObject& CTSObject::Get()
{
    // Created at the first call and kept until the process ends, so callers must not delete the
    // pointer they get.
    static CTSObject object;
    return object;
}

extern "C" int GetTSObject(DUDObject** object)
{
    if (!object) return 0;
    *object = &CTSObject::Get();
    return 1;
}

// The copy shares ownership of transport and crypto, which keeps both alive for a running request
// even after Release.
CTSObject::State CTSObject::Read()
{
    const std::lock_guard guard(lock_);
    return state_;
}

void CTSObject::SetEncoding(const std::string&, bool isBig5) { isBig5_ = isBig5; }

bool CTSObject::Init(const std::string& configuration)
{
    // Starts from the present settings, so a second Init keeps what its text does not mention. If
    // the text is refused, nothing has changed yet.
    TSSettings settings = Read().settings;
    if (!ReadSettings(configuration, settings)) return false;

    const CString method = settings.encryptMethod.empty() ? "M1" : settings.encryptMethod;
    const DUDTransportSettings transport{.encrypts = settings.encrypt != 0,
                                         .encryptsForOthers = settings.socketEncrypt != 0,
                                         .method = method,
                                         .codePage = isBig5_ ? "big5" : "gb2312"};
    // Everything is exchanged under one lock, so that Read cannot return a new transport with old
    // keys or settings.
    const std::lock_guard guard(lock_);
    lastTrade_.clear(); // of other servers
    // Slot 0 is for securities and slot 1 for futures, as IsResetDue expects.
    nextReset_[0] = NextMoment(clock_(), settings.stockResetTime);
    nextReset_[1] = NextMoment(clock_(), settings.futureResetTime);
    state_.transport = std::make_shared<DUDTransport>(transport);
    state_.crypto = std::make_shared<DUDCrypto>(settings.keyTexts, settings.fieldKey);
    // Moved last, because the lines above still read the local settings.
    state_.settings = std::move(settings);
    TransportLog.Info("TSDLL Init OK Enc=%d EncMethod=%s", state_.settings.encrypt, state_.settings.encryptMethod);
    return true;
}

// Applies to the present transport. Init creates another without it, so the proxy has to be set
// again afterwards.
bool CTSObject::SetProxy(const std::string& address, const std::string& bypass)
{
    const auto transport = Read().transport;
    if (transport) transport->SetProxy(address, bypass);
    return transport != nullptr;
}

void CTSObject::Release()
{
    const std::lock_guard guard(lock_);
    // Running requests hold the transport through their own copies, so dropping the pointer would
    // not stop them. Settings and keys stay for a later Init.
    if (state_.transport) state_.transport->Cancel();
    state_.transport = nullptr;
}

void CTSObject::SetClientTag(const std::string& tag)
{
    const std::lock_guard guard(lock_);
    state_.client.tag = tag;
}

// The two lists grow with each call, while the text is replaced.
void CTSObject::SetClientInfo(const std::vector<std::string>& list1, const std::vector<std::string>& list2,
                              const std::string& text)
{
    const std::lock_guard guard(lock_);
    AddNew(state_.client.list1, list1);
    AddNew(state_.client.list2, list2);
    state_.client.text = text;
}

void CTSObject::SetServers(const std::string& stock, const std::string& stockTrade, const std::string& hongKong,
                           const std::string& hongKongTrade)
{
    const std::lock_guard guard(lock_);
    TSSettings& settings = state_.settings;
    // An empty main server leaves the pair unchanged, even if a trade server is given. A main
    // server alone serves for trading too.
    if (!stock.empty()) {
        settings.stockServer = stock;
        settings.stockTradeServer = stockTrade.empty() ? stock : stockTrade;
    }
    if (!hongKong.empty()) {
        settings.hongKongServer = hongKong;
        settings.hongKongTradeServer = hongKongTrade.empty() ? hongKong : hongKongTrade;
    }
}

std::string CTSObject::LoadLogoBitmap() { return std::string(layouts::kLogo); }

const std::string* CTSObject::GetTextResource(int index)
{
    using Texts = std::vector<std::string>;
    // Both sets are made once and never changed, so the returned pointers stay valid. The encoding
    // is looked at on each call and may change in between.
    static const Texts traditional(std::begin(layouts::kTexts), std::end(layouts::kTexts));
    static const Texts simplified = [] {
        Texts texts;
        for (const std::string& text : traditional)
            texts.push_back(ToOwnScript(text));
        return texts;
    }();
    const Texts& texts = isBig5_ ? traditional : simplified;
    return index >= 0 && index < std::ssize(texts) ? &texts[static_cast<std::size_t>(index)] : nullptr;
}

void CTSObject::RecordTradeSuccess(int group)
{
    const std::lock_guard guard(lock_);
    if (const int slot = GetTradeSlot(group); slot >= 0) lastTrade_[slot] = clock_();
}

void CTSObject::CheckConnection(int group)
{
    const State state = Read();
    const bool isHongKong = group == 5;
    const int period = isHongKong ? state.settings.hongKongCheckPeriod : state.settings.stockCheckPeriod;
    const int slot = GetTradeSlot(group);
    if (!state.transport || period <= 0 || slot < 0) return;
    {
        // The lock covers this look at the time and not the sending below, which may take up to
        // 120 seconds. With a period of 60, an answer 60 seconds ago still suffices; after 61 the
        // check is made.
        const std::lock_guard guard(lock_);
        if (lastTrade_[slot].GetTime() + period >= clock_().GetTime()) return;
    }
    DUDRequest request;
    const CString& server = isHongKong ? state.settings.hongKongTradeServer : state.settings.stockTradeServer;
    request.address = server + "/check.aspx";
    request.timeout = 120;
    if (!state.transport->Send(request, DUDTransport::Encryption::Never, *state.crypto, GetServerTime()))
        RequestLog.Error("CheckTradeConnection Fail Cmd=[%d] Url=[%s]", group, request.address);
    RecordTradeSuccess(group); // the next check waits a full period, whatever came of this one
}

// True once for each reset moment, and false before Init has set one.
bool CTSObject::IsResetDue(int group)
{
    if (group != 2 && group != 4) return false;
    const std::lock_guard guard(lock_);
    CTime& next = nextReset_[group == 4];
    if (clock_() < next || next == CTime()) return false;
    // Counts from the planned moment and not from now, so a late question does not shift the time
    // of day.
    next = CTime(next.GetTime() + kDay);
    return true;
}
