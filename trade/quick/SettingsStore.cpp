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
    const bool isHis = folder_ == GetUserDataFolder() && CompareNoCase(customer_, DealMgr()->GetTrader()) == 0;
    if (bars_.empty() || !isHis || (open_ == 0 && file_.HasOthersEdits())) Read();
}

// The file without a name is the first one's. Who has none yet begins with what that one sees.
void CQuickSettings::Read()
{
    folder_ = GetUserDataFolder();
    customer_ = DealMgr()->GetTrader();
    const CString name = make_()->GetFileName();
    path_ = folder_ + "\\" + name;
    FileTrouble trouble = FileTrouble::None;
    CXmlNode root = file_.Load(path_, trouble);
    const bool isNew = !root && trouble == FileTrouble::None;
    const bool isOlder = !root.FindAttribute(kCustomer);
    const CString first =
        isOlder ? GetUserSettings("QuickTradeCustomers").GetText(name, customer_) : root.GetAttribute(kCustomer);
    const bool isFirst = CompareNoCase(first, customer_) == 0;
    CXmlNode own = root;
    if (!isFirst) {
        path_ = Format("%s\\%s-%s", folder_, customer_, name);
        own = file_.Load(path_, trouble);
    }
    bars_.clear();
    for (int bar = 0; bar < CQTModeData::kBars; ++bar) {
        bars_.push_back(make_());
        if (isNew) bars_.back()->LoadLegacyRegistry();
        bars_.back()->Load(own ? own : root, bar);
        bars_.back()->FilterFiveProd();
    }
    if (!own && !isFirst) ForgetFormer();
    file_.Know(Describe());
    if (isOlder && isFirst) TakeOlder();
    if (GetStockMgr()) GetStockMgr()->TellFileTrouble(trouble, text::QuickTradeSettings);
}

// What one has ordered last is no order of the next, who has not agreed either to what the settings ask him about:
// orders without a confirmation, by a key, or at the touch of a price.
void CQuickSettings::ForgetFormer()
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
}

// It does not say whose it is, and holds his choice about confirmations.
void CQuickSettings::TakeOlder()
{
    if (!bars_[0]->showCom) return;
    DealMgr()->GetTradeSetting().SetConfirmation(false, customer_, make_()->GetFileName());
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
