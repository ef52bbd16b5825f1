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

void CQuickSettings::Read()
{
    folder_ = GetUserDataFolder();
    customer_ = DealMgr()->GetTrader();
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = LoadFile(trouble);
    bars_.clear();
    for (int bar = 0; bar < CQTModeData::kBars; ++bar) {
        bars_.push_back(make_());
        if (!root && trouble == FileTrouble::None) bars_.back()->LoadLegacyRegistry();
        bars_.back()->Load(root, bar);
        bars_.back()->FilterFiveProd();
    }
    if (!IsHis(root)) ForgetFormer();
    file_.Know(Describe());
    if (IsHis(root) && !root.FindAttribute(kCustomer)) TakeOlder();
    if (GetStockMgr()) GetStockMgr()->TellFileTrouble(trouble, text::QuickTradeSettings);
}

// The file without a name is the first one's. Who has none yet begins with what that one sees.
CXmlNode CQuickSettings::LoadFile(FileTrouble& trouble)
{
    const CString name = make_()->GetFileName(), first = folder_ + "\\" + name;
    path_ = Format("%s\\%s-%s", folder_, customer_, name);
    if (const CXmlNode own = file_.Load(path_, trouble)) return own;
    const CXmlNode root = LoadUserFile(first, 0, trouble);
    if (IsHis(root)) file_.Load(path_ = first, trouble);
    return root;
}

// An older one does not say whose it is.
bool CQuickSettings::IsHis(const CXmlNode& root) const
{
    const CString last = GetUserSettings("QuickTradeCustomers").GetText(make_()->GetFileName(), customer_);
    return CompareNoCase(root.FindAttribute(kCustomer).value_or(last), customer_) == 0;
}

// What one has ordered last is no order of the next, who has not agreed either to orders without a confirmation, by one
// click or a key, several at once, or at the touch of a price.
void CQuickSettings::ForgetFormer()
{
    const auto his = [](CQTModeData& bar) {
        return std::tie(bar.showCom,
                        bar.dblClk,
                        bar.hotKeys,
                        bar.spreadOrder,
                        bar.enableSplit,
                        bar.mitEnable,
                        bar.lastDeal,
                        bar.lastProdID,
                        bar.lastAccount,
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

// It holds his choice about confirmations.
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
