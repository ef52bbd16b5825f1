#include "alerts/price/KyAlertMgr.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "alerts/inspector/AlertInspectorPart.h"
#include "alerts/messages/PushedMessage.h"
#include "alerts/messages/SensorAlert.h"
#include "alerts/messages/SymbolListSync.h"
#include "alerts/price/AlertDialogs.h"
#include "alerts/price/AlertItems.h"
#include "alerts/price/AlertPopup.h"
#include "chart/AlertPrices.h"
#include "core/File.h"
#include "draw/Formats.h"
#include "draw/QuoteFields.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kyStock/Texts.h"
#include "kyUtil/DialogGuard.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "resources/commands/Connection.h"
#include "resources/data/Files.h"
#include "resources/texts/Alerts.h"
#include "services/ExchangeRights.h"
#include "services/KywMgr.h"
#include "services/Pushes.h"
#include "sound/Sound.h"
#include "symbols/SymbolResolution.h"
#include "ui/Pointer.h"

namespace
{
const RuntimeClass<CKyAlertMgr> record;

// "565.00565" is no price, but what is typed behind one that stood there.
bool IsBetweenPrices(const AlertCondition& condition, const CStockAttr& symbol, int limit)
{
    constexpr double kRounding = 0.001;
    const double units = ToDouble(condition.value) * std::pow(10.0, symbol.GetDecimalPt());
    return GetAlertField(condition.field).isPrice && std::abs(units - limit) > kRounding;
}

constexpr std::size_t kMostPopups = 4; // a column on a small screen
constexpr int kSecond = 1'000;
constexpr int kSoon = 100;

std::vector<double> ListAlertPrices(const CString& symbol)
{
    std::vector<double> prices;
    const CKyAlertMgr* const manager = GetKyAlertMgr();
    if (!manager) return prices;
    const auto known = manager->GetAlerts().find(symbol);
    if (known == manager->GetAlerts().end()) return prices;
    for (const AlertCondition& condition : known->second) {
        if (condition.on && condition.field == field::Price && condition.kind == AlertRule::Reaches)
            prices.push_back(ToDouble(condition.value));
    }
    return prices;
}

// Other trades may have followed the one that has met it.
CString WriteValue(const CAlertWatch::Hit& hit)
{
    const CStockKey& key = *hit.key;
    const int field = hit.condition->field;
    if (hit.value == key.GetField(field)) return CalcFieldValue(key, field).text;
    return GetAlertField(field).isVolume
               ? FormatFieldValue(key, field, hit.value)
               : FormatField(field, hit.value, key.GetDecimalPt(), key.GetDecimalPt(), TextMode::Sign);
}

// A trading day ends in the morning, after the night's sessions.
int GetAlertDay()
{
    constexpr int kEndOfNight = 5 * 60 * 60;
    const CTime now = GetServices()->GetMgrKys().GetServerTime();
    return CTime(now.GetTime() - kEndOfNight).GetDate();
}
} // namespace

CKyAlertMgr* GetKyAlertMgr()
{
    return GetServices() ? dynamic_cast<CKyAlertMgr*>(GetServices()->GetMgrAlert().GetEngine()) : nullptr;
}

CKyAlertMgr::CKyAlertMgr()
{
    using Me = CKyAlertMgr;
    const auto isLoggedIn = [this] { return isLoggedIn_; };
    On(cmd::ManageAlerts, [this] { SetupAlert({}, {}, GetFrameMgr()->GetActiveFrame()); }).When(isLoggedIn);
    On(cmd::AlertHistory, &Me::AlertHistory).When(isLoggedIn);
    On(WM_POPUPNOTIFY, &Me::OnPopupNotify);
}

CKyAlertMgr::~CKyAlertMgr() = default;

bool CKyAlertMgr::Init(CMgrAlert& manager, CWnd& parent)
{
    manager_ = &manager;
    InitZelkSymbolAlertData();
    InitZelkSymbolAlertMgr(FindAlertInspector);
    listAlertPrices = ListAlertPrices;
    return Create({.parent = &parent, .style = WS_CHILD});
}

void CKyAlertMgr::OnDestroy()
{
    Forget();
    listAlertPrices = nullptr;
    FiniZelkSymbolAlertMgr();
    FinitZelkSymbolAlertData();
}

// Also before anybody has logged in, when there is nothing to watch yet, and after the renewal of a login.
void CKyAlertMgr::ResetFolder(const CString& data, const CString& sounds)
{
    dataFolder_ = data;
    soundFolder_ = sounds;
    if (!KYSIsLogin()) return;
    if (saving_.IsRunning()) Save(); // what was met since the line broke
    isLoggedIn_ = true;
    GetStockMgr()->TellFileTrouble(alerts_.Load(data), text::AlertsFile);
    FollowDay();
    clock_.Start(kSecond);
    watch_.Arm(alerts_.GetMap());
    LookAtAll();
    TakeWaitingAlerts();
    ShowUnread();
    KYSCall(ProgramEvent::AlertsChanged);
}

// While the program renews his login he keeps his notices, and what is touched meanwhile is told afterwards.
void CKyAlertMgr::LogOut()
{
    if (saving_.IsRunning()) Save();
    if (!GetServices()->GetMgrKys().IsRenewing()) Forget();
}

void CKyAlertMgr::Forget()
{
    waiting_.clear(); // also those of a login that he gave up
    if (!isLoggedIn_) return;
    if (saving_.IsRunning()) Save();
    isLoggedIn_ = false;
    clock_.Stop();
    watch_.Disarm();
    alerts_.Clear();
    GetIZelkSymbolAlertData()->Clear();
    for (const Shown& shown : std::exchange(popups_, {}))
        if (shown.popup) shown.popup->DestroyWindow();
}

void CKyAlertMgr::OnSecond()
{
    FollowDay();
    for (const CString& symbol : watch_.TakeOverdue())
        LookAt(symbol);
}

void CKyAlertMgr::FollowDay()
{
    GetIZelkSymbolAlertData()->Begin(dataFolder_);
    GetIZelkSymbolAlertData()->Forget([today = GetAlertDay()](const ZelkSymbolAlertCenterDataItem& item) {
        return item.RecordKind == ZelkSymbolAlertCenterDataItem::Kind::Ordinary
                   ? item.TradingDate < today
                   : item.TradingDate != CMarket::Get().GetTradingDate(item.Exchange);
    });
}

// --- The market

void CKyAlertMgr::OnRvSDataNotify(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::SymbolTick:
    case RvCode::SymbolChange:
    case RvCode::SymbolTickListChange: break;
    case RvCode::ExchChange:
    case RvCode::ExchChangeEnd:
    case RvCode::ExchSymbolChange: return OnSymbolsChanged();
    case RvCode::SystemStatus: return LookAtAll(); // the line may only have been silent
    case RvCode::NewsProviderChange: return ForgetWhatIsToCome();
    default: return;
    }
    LookAt(notify.GetSymbol());
}

// The market's clock may have fallen: what it tells again would pass for known. His own alerts are not told again.
void CKyAlertMgr::ForgetWhatIsToCome()
{
    constexpr int kMinute = 100; // by which a server's clock may be ahead
    const std::pair now(RvGetServerDate(), RvGetServerTime() + kMinute);
    GetIZelkSymbolAlertData()->Forget([&now](const ZelkSymbolAlertCenterDataItem& item) {
        return item.RecordKind == ZelkSymbolAlertCenterDataItem::Kind::Strategy &&
               std::pair(item.TriggerDate, item.TriggerTime) > now;
    });
}

// Many may be met at the same moment: they are saved together.
void CKyAlertMgr::LookAt(std::string_view symbol)
{
    const std::vector<CAlertWatch::Hit> hits = watch_.Look(symbol);
    const bool hasNewSides = watch_.TakeNewSides();
    if (hits.empty() && !hasNewSides) return;
    for (const CAlertWatch::Hit& hit : hits)
        Trigger(hit);
    if (!saving_.IsRunning()) saving_.StartOnce(kSoon);
}

// For those that somebody shows already: nobody may be told of them again before they are traded.
void CKyAlertMgr::LookAtAll()
{
    for (const CString& symbol : std::views::keys(alerts_.GetMap()))
        LookAt(symbol);
}

void CKyAlertMgr::Trigger(const CAlertWatch::Hit& hit)
{
    const CTime now = GetServices()->GetMgrKys().GetServerTime();
    const CTime moment = GetMoment(hit, now);
    hit.condition->triggered = moment.Format("%m/%d %H:%M:%S");
    hit.condition->triggeredYear = moment.GetYear();
    const auto alert = MakeAlertItem(hit, now);
    alert->TradingDate = std::max(GetAlertDay(), hit.key->GetTradingDate()); // a night belongs to the day after it
    hit.condition->unread = WriteValue(hit);
    const bool hasPrice = alert->Price != ZelkSymbolAlertCenterDataItem::kNone;
    hit.condition->price = hasPrice ? std::optional(alert->Price) : std::nullopt;
    MainLog.Info("Alert: %s %s, now %s", hit.symbol, alert->SensorName, hit.condition->unread);
    GetIZelkSymbolAlertData()->Add(alert);

    const CString own = soundFolder_ + "\\Alert.wav";
    if (!FileExists(own) || !PlaySoundFile(own)) PlaySound(file::AlertTriggered);
    ShowPopup(hit.symbol, *hit.condition);
}

// --- What is pushed

void CKyAlertMgr::OnPush(const StrategyPush& message)
{
    const CPushMessage::Data data = CreatePushedMessage(message.text, message.kind)->GetData();
    if (const auto* const strategy = std::get_if<CPushMessage::StrategyMessage>(&data)) {
        if (strategy->first == StrategyStoreData::ZSMsgType::Sensors)
            GetIZelkSymbolAlertData()->TakeMessage(message.text);
    } else if (const auto* const file = std::get_if<std::shared_ptr<const CloudUserDataItem>>(&data)) {
        listSync_ = MakeSymbolListSyncJob(*file);
        if (listSync_) listSyncDelay_.StartOnce(CSymbolListSyncJob::kDelay);
    }
}

void CKyAlertMgr::SyncSymbolList()
{
    if (const auto job = std::exchange(listSync_, nullptr); job && isLoggedIn_) job->Run();
}

// For the sensor that the message names, whatever its text says.
void CKyAlertMgr::OnPush(const SensorPush& item)
{
    constexpr int kAlert = 2;
    if (item.kind != kAlert || !KYSIsLogin()) return;
    std::shared_ptr<ZelkSymbolAlertCenterDataItem> alert = ParseSensorAlertJson(item.text);
    if (alert->Symbol.empty()) return; // it was cut short
    alert->SensorID = item.sensor;
    TakeSensorAlert(std::move(alert));
}

// The day's alerts come as soon as the line stands: before the symbols, without which nobody knows whether they are for
// him, and at the first login of a run before he is let in.
void CKyAlertMgr::TakeSensorAlert(std::shared_ptr<ZelkSymbolAlertCenterDataItem> alert)
{
    constexpr std::size_t kMostWaiting = 10'000;
    const int exchange = isLoggedIn_ ? GetSymbolExchId(alert->Symbol) : 0;
    alert->Exchange = exchange;
    alert->TradingDate = CMarket::Get().GetTradingDate(exchange);
    if (exchange != 0 && IsInExchAuthSet(exchange)) GetIZelkSymbolAlertData()->Add(std::move(alert));
    else if (exchange == 0 && waiting_.size() < kMostWaiting) waiting_.push_back(std::move(alert));
}

void CKyAlertMgr::OnSymbolsChanged()
{
    if (watch_.IsWaiting()) {
        watch_.Arm(alerts_.GetMap());
        LookAtAll();
    }
    TakeWaitingAlerts();
    ShowUnread();
}

void CKyAlertMgr::TakeWaitingAlerts()
{
    for (auto& alert : std::exchange(waiting_, {}))
        TakeSensorAlert(std::move(alert));
}

// --- His alerts

CKyAlertMgr::Refusal CKyAlertMgr::AddAlert(const CString& symbol, AlertCondition condition)
{
    if (!isLoggedIn_) return Refusal::LoggedOut; // the dialog outlives the login
    const CStaticKey key(symbol);
    if (!key.IsKnown()) return Refusal::UnknownSymbol;
    int isAuthorized = 0;
    GetStockMgr()->IsSymbolExchAuthorized(key.GetID(), isAuthorized);
    if (!isAuthorized && !HasCurrentQuote(key.GetID())) return Refusal::NoRight; // no quote would ever meet it
    const std::optional<int> limit = GetAlertLimit(condition, key);
    if (!limit || IsBetweenPrices(condition, key, *limit)) return Refusal::BadValue;
    if (alerts_.CountAll() >= CAlertList::kMost) return Refusal::Full;
    std::vector<AlertCondition>& known = alerts_.GetMap()[key.GetID()];
    const bool exists = std::ranges::any_of(known, [&](const AlertCondition& other) {
        return other.on && other.field == condition.field && other.kind == condition.kind &&
               GetAlertLimit(other, key) == limit;
    });
    if (exists) return Refusal::Exists;
    condition.value = Trim(condition.value);
    known.push_back(std::move(condition));
    ApplyChange();
    LookAt(key.GetID()); // the next trade may be long in coming
    return Refusal::None;
}

void CKyAlertMgr::RemoveAlert(const CString& symbol, const AlertCondition& condition)
{
    const auto known = alerts_.GetMap().find(symbol);
    if (known == alerts_.GetMap().end()) return;
    std::erase(known->second, condition);
    if (known->second.empty()) alerts_.GetMap().erase(known);
    ApplyChange();
}

void CKyAlertMgr::SwitchAlert(const CString& symbol, const AlertCondition& condition, bool on)
{
    const auto known = alerts_.GetMap().find(symbol);
    if (known == alerts_.GetMap().end()) return;
    const auto wanted = std::ranges::find(known->second, condition);
    if (wanted == known->second.end() || wanted->on == on) return;
    wanted->on = on;
    wanted->from = AlertCondition::Side::Unknown;
    wanted->seen.reset();
    if (on) wanted->triggered = wanted->unread = {};
    ApplyChange();
    if (on) LookAt(symbol); // or the next trade may jump over it
}

void CKyAlertMgr::ApplyChange()
{
    watch_.Arm(alerts_.GetMap());
    Save();
}

void CKyAlertMgr::Save(const FileStorer& store)
{
    saving_.Stop();
    GetIZelkSymbolAlertData()->Save(store);
    if (!alerts_.Save(store)) TellNotStored(text::AlertsFile);
    KYSCall(ProgramEvent::AlertsChanged);
}

void CKyAlertMgr::SaveMeanwhile() { Save(StoreMeanwhile(text::AlertsFile)); }

// --- What he sees

void CKyAlertMgr::SetupAlert(const CString& symbol, std::optional<double> price, CWnd* owner)
{
    CSingleDBChecker guard;
    if (!isLoggedIn_ || !guard.Check(owner)) return;
    CAlertSetupDlg dialog(owner, *this, symbol, price);
    GetFrameMgr()->DoModalDialog(dialog);
}

void CKyAlertMgr::AlertHistory()
{
    if (!history_) history_ = std::make_unique<CAlertHistoryDlg>(this, *this);
    history_->Show();
}

void CKyAlertMgr::OrderFromAlert(const CString& symbol, std::optional<double> price, OrderSide side) const
{
    manager_->OrderFromAlert(symbol, field::Price, price, side);
}

// Without those that are only counted.
std::size_t CKyAlertMgr::CountNotices()
{
    std::erase_if(popups_, [](const Shown& shown) { return !IsOpen(shown.popup); });
    if (!IsOpen(more_)) more_ = {};
    return std::ranges::count_if(popups_, [this](const Shown& shown) { return shown.popup.get() != more_.get(); });
}

// What he has not closed before his login or the program ended comes again, the newest last.
void CKyAlertMgr::ShowUnread()
{
    std::vector<std::pair<CString, AlertCondition>> unread;
    for (const auto& [symbol, alerts] : alerts_.GetMap()) {
        for (const AlertCondition& alert : alerts) {
            const auto isSame = [&](const Shown& shown) { return shown.symbol == symbol && shown.alert == alert; };
            const bool isShown = std::ranges::any_of(popups_, isSame);
            if (!alert.unread.empty() && !isShown && !MayStillCome(symbol)) unread.emplace_back(symbol, alert);
        }
    }
    std::ranges::stable_sort(
        unread, {}, [](const auto& each) { return std::pair(each.second.triggeredYear, each.second.triggered); });
    for (const auto& [symbol, alert] : unread)
        ShowPopup(symbol, alert);
}

// The newest ones are those that he can still act on, and under the mouse is the one that he reads.
void CKyAlertMgr::ShowPopup(const CString& symbol, const AlertCondition& alert)
{
    if (const std::size_t notices = CountNotices(); notices >= kMostPopups) {
        const CString line = Format(text::MoreAlerts, popups_.size() - notices + 1);
        ShowCount(more_, *this, kAlertNotice, {.heading = text::AlertHeading, .line = line}, {});
        const auto mayGo = [this](const Shown& shown) {
            return shown.popup.get() != more_.get() && !IsMouseOver(*shown.popup);
        };
        std::exchange(std::ranges::find_if(popups_, mayGo)->popup, more_)->DestroyWindow();
    }
    CPopup& popup = CPopup::Show(MakeAlertPopup(symbol, alert), *this, {});
    popups_.push_back({WndPtr<CPopup>(&popup), symbol, alert});
}

void CKyAlertMgr::MarkRead(const Shown& shown)
{
    const auto known = alerts_.GetMap().find(shown.symbol);
    if (known == alerts_.GetMap().end()) return;
    for (AlertCondition& alert : known->second)
        if (alert == shown.alert) alert.unread.clear();
    saving_.StartOnce(kSoon);
}

void CKyAlertMgr::OnPopupNotify(CPopup& popup, int item)
{
    if (item == 0) return;
    const auto link = static_cast<AlertLink>(item);
    Shown clicked; // where they are only counted any of them: that notice leads to the list alone
    for (const Shown& shown : popups_) {
        const bool isClicked = shown.popup.get() == &popup;
        if (isClicked) clicked = shown;
        if (!shown.popup || (!isClicked && link != AlertLink::CloseAll)) continue;
        shown.popup->Close();
        MarkRead(shown);
    }
    switch (link) {
    case AlertLink::Buy: OrderFromAlert(clicked.symbol, clicked.alert.price, OrderSide::Buy); break;
    case AlertLink::Sell: OrderFromAlert(clicked.symbol, clicked.alert.price, OrderSide::Sell); break;
    case AlertLink::History: AlertHistory(); break;
    case AlertLink::Symbol: ShowAlertSymbol(clicked.symbol); break;
    case AlertLink::Close:
    case AlertLink::CloseAll: break;
    }
}
