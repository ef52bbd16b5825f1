#include "trade/quick/SettingsStore.h"

#include "base/UserFolders.h"
#include "kyTrade/DealMgr.h"
#include "program/FrameMgr.h"
#include "program/ProgramPart.h"
#include "program/StoreNotice.h"
#include "resources/texts/QuickTrade.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr const char* kCustomer = "Customer";

template <class Data>
std::unique_ptr<CQTModeData> Make()
{
    return std::make_unique<Data>();
}

// They end with the program: one that starts again may have another folder.
struct CQuickStores : CProgramPart {
    explicit CQuickStores(CFrameMgr&) {}
    CQuickSettings touching{Make<CQTModeData5>};
    CQuickSettings plain{Make<CQTModeData4>};
};
const ProgramPart<CQuickStores> part;
} // namespace

CQuickSettings& CQuickSettings::GetTouching() { return GetFrameMgr()->FindPart<CQuickStores>()->touching; }
CQuickSettings& CQuickSettings::GetPlain() { return GetFrameMgr()->FindPart<CQuickStores>()->plain; }

void CQuickSettings::Load()
{
    if (bars_.empty() || folder_ != GetUserDataFolder() || (open_ == 0 && file_.HasOthersEdits())) Read();
    const CString customer = DealMgr()->GetTrader();
    if (CompareNoCase(std::exchange(customer_, customer), customer) != 0) ForgetCustomer();
}

// Several customers may share a folder. What one has ordered last is no order of the next, who has not agreed either to
// what the settings ask him about: orders without a confirmation, by a key, or at the touch of a price.
void CQuickSettings::ForgetCustomer()
{
    const auto his = [](CQTModeData& bar) {
        return std::tie(bar.showCom,
                        bar.hotKeys,
                        bar.mitEnable,
                        bar.lastDeal,
                        bar.lastProdID,
                        bar.lastVol,
                        bar.lastOffset,
                        bar.lastCond,
                        bar.lastTT,
                        bar.lastOT);
    };
    const std::unique_ptr<CQTModeData> fresh = make_();
    for (const auto& bar : bars_)
        his(*bar) = his(*fresh);
    Save();
}

void CQuickSettings::Read()
{
    folder_ = GetUserDataFolder();
    bars_.clear();
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = file_.Load(folder_ + "\\" + make_()->GetFileName(), trouble);
    const bool isNew = !root && trouble == FileTrouble::None;
    for (int bar = 0; bar < CQTModeData::kBars; ++bar) {
        bars_.push_back(make_());
        if (isNew) bars_.back()->LoadLegacyRegistry();
        bars_.back()->Load(root, bar);
        bars_.back()->FilterFiveProd();
    }
    customer_ = root.GetAttribute(kCustomer);
    file_.Know(Describe());
    if (customer_.empty()) TakeOlder();
    if (GetStockMgr()) GetStockMgr()->TellFileTrouble(trouble, text::QuickTradeSettings);
}

// They do not say whose they are, and hold his choice about confirmations.
void CQuickSettings::TakeOlder()
{
    const CString file = make_()->GetFileName();
    customer_ = GetUserSettings("QuickTradeCustomers").GetText(file, DealMgr()->GetTrader());
    if (!bars_[0]->showCom) return;
    DealMgr()->GetTradeSetting().SetConfirmation(false, customer_, file);
    DealMgr()->SaveTradeSetting();
    Save();
}

void CQuickSettings::Set(const CQTModeData& settings, HWND source)
{
    if (settings.index < 0 || settings.index >= std::ssize(bars_)) return;
    bool isShared = false;
    for (const auto& bar : bars_) {
        const CString before = bar->ToXml();
        if (bar->index == settings.index) *bar = settings;
        else bar->CopyCommonFrom(settings);
        isShared |= bar->index != settings.index && bar->ToXml() != before;
    }
    Save();
    if (!isShared) return;
    windows_.Remove(source);
    windows_.Send(WM_BARSSETTINGS(settings));
    if (source) windows_.Add(source);
}

void CQuickSettings::Save()
{
    if (!file_.Save(Describe())) TellNotStored(text::QuickTradeSettings);
}

CXmlNode CQuickSettings::Describe() const
{
    CString text = "<Result>";
    for (const auto& bar : bars_)
        text += bar->ToXml();
    CXmlNode root = ParseXml(text + "</Result>");
    root.SetAttribute(kCustomer, customer_);
    return root;
}
