#include "kyTrade/Order.h"

#include "LmProxy2/TSObject.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeKeys.h"
#include "kyUtil/AttrSet.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Reports.h"

namespace
{
template <class Order, class Visit>
void ForEachStored(Order& order, Visit visit)
{
    namespace key = tradekey;
    visit(key::DealType, order.DealType);
    visit(key::TT, order.TT);
    visit(key::ID, order.ProdID);
    visit("ProdName", order.ProdName);
    visit(key::ID2, order.ProdID2);
    visit("ProdName2", order.ProdName2);
    visit(key::BS, order.BS);
    visit("BS1", order.BS1);
    visit("BS2", order.BS2);
    visit(key::OT, order.OT);
    visit(key::PT, order.PT);
    visit(key::Cond, order.Cond);
    visit(key::Offset, order.Offset);
    visit(key::Price, order.Price);
    visit(key::DP, order.PriceDP);
    visit(key::Vol, order.Vol);
    visit(key::ETT, order.ETT);
    visit(key::EmergeBroker, order.EmergeBroker);
    visit(key::EmergeBrokerName, order.EmergeBrokerName);
    visit(key::CurrencyID, order.CurrencyID);
    visit(key::SettleCurrency, order.SettleCurrency);
    visit(key::TriggerPrice, order.TriggerPrice);
    visit(key::UseGTD, order.UseGTD);
    visit(key::GTDEndDate, order.GTDEndDate);
    visit(key::TSID, order.TSID);
    visit(key::DealAcc, order.DealAcc);
    visit("DealAcc2", order.DealAcc2);
    visit(key::DealAccUI, order.DealAccUI);
    visit(key::CreatorAcc, order.CreatorAcc);
    visit("State", order.StateWord);
    visit(key::OID, order.OID);
    visit(key::OrderNo, order.OrderNo);
    visit(key::VolMatch, order.MatchVol);
    visit(key::VolCancel, order.CancelVol);
    visit(key::StatusDesc, order.StatusDesc);
    visit("ErrMsg", order.ErrMsg);
    visit(key::MarketName, order.MarketName);
    visit("UserPrice", order.UserPrice);
    visit("FromQuote", order.FromQuote);
    visit(key::ChkUI, order.CheckFlag);
    visit("BucketKey", order.BucketKey);
    visit("StrategyKey", order.StrategyKey);
    visit("Alloc", order.AllocText);
    visit("Memo", order.Memo);
    visit("StopLoss", order.StopLoss);
    visit("TakeProfit", order.TakeProfit);
}

constexpr const char* kHeld = "Held"; // without its ticks, which another run of the program could not compare

// Sides and conditions are stored as their letters, other codes and bits as numbers.
template <class T>
constexpr bool kIsLetter = std::is_same_v<T, Lm_BS> || std::is_same_v<T, Lm_COND>;
template <class T>
constexpr bool kIsCode = std::is_enum_v<T> || std::is_same_v<T, unsigned>;

int GetStamp(CTime time, int milliseconds) { return time == CTime() ? 0 : time.GetSecondOfDay() * 1000 + milliseconds; }
} // namespace

bool COrder::SetSymbol(const CString& symbol)
{
    const CStaticKey key(COrderUtil::GetOrderedSymbol(symbol));
    const Lm_DEAL deal = SymbolTypeToTradeType(key.GetSymbolType(), key.GetSubType());
    if (!key.IsKnown() || deal == Lm_DEAL::None) return false;
    DealType = deal;
    if (GetDealType(TT) != deal) TT = GetUsualTradeType(deal);
    ProdID = key.GetID();
    ProdName = key.GetName();
    ProdID2 = ProdName2 = {};
    PriceDP = key.GetDecimalPt();
    CurrencyID = key.GetCurrency();
    return true;
}

void COrder::SetAccount(const CString& service, const AccInfo& account)
{
    TSID = service;
    DealAcc = account.tradeID;
    DealAcc2 = account.secondID;
    DealAccUI = account.displayName;
    AccText3 = account.thirdText;
    AccText4 = account.fourthText;
    AccNumber = account.number;
    CreatorAcc = account.userID;
}

void COrder::ResetNewOrderResData()
{
    StateWord &= orderstate::Strategy | orderstate::Held | orderstate::Closing; // whatever came of it
    OID = OrderNo = OMID = StatusDesc = ErrCode = ErrMsg = {};
    MatchVol = CancelVol = FillVol = ChangeVol = OrderStatus = SentNumber = 0;
    MatchAvgPrice = Amount = 0;
    ActionFlag = ReportFlags = 0;
    IsWorking = IsPreOrder = IsFailed = false;
    TDate = DealTime = ConfirmTime = MatchTime = {};
}

// --- From the server

void COrder::Import(const LmProduct& product)
{
    COrder fresh;
    fresh.SetAccount(TSID,
                     {.tradeID = DealAcc,
                      .secondID = DealAcc2,
                      .displayName = DealAccUI,
                      .userID = CreatorAcc,
                      .thirdText = AccText3,
                      .fourthText = AccText4,
                      .number = AccNumber});
    *this = std::move(fresh);
    SetSymbol(product.StockID);
    ProdID = product.StockID;
    if (ProdName.empty()) ProdName = product.Name; // it has ended
    TT = product.TT;
    DealType = GetDealType(TT);
    ETT = TT == Lm_TT::Emerging;
    BS = product.BS;
    OT = product.OT;
    Offset = product.Offset;
    if (!product.Currency.empty()) CurrencyID = product.Currency;
    SettleCurrency = product.SettleCurrency;
    if (!HasTwoLegs(TT)) return;
    ProdID2 = product.StockID2;
    ProdName2 = CStaticKey(ProdID2).GetName();
    if (ProdName2.empty()) ProdName2 = product.Name2;
    BS1 = product.BS;
    BS2 = product.BS2;
    if (TT == Lm_TT::FuturesSpread) BS = BS2; // who buys one buys its second contract
}

void COrder::ImportQueryResData(const LMP_QUERYORDER_RECORD& record)
{
    Import(record);
    PT = record.PT;
    Cond = record.Cond;
    Price = record.Price;
    Vol = record.Vol;
    EmergeBroker = record.Broker;
    TriggerPrice = record.TriggerPrice;
    UseGTD = PT == Lm_PT::LongLasting;
    GTDEndDate = record.LastDate;
    OID = record.OID;
    OrderNo = record.OrderNo;
    MatchVol = record.MatchVol;
    CancelVol = record.CancelVol;
    MatchAvgPrice = record.AvgPrice;
    ActionFlag = record.ActionFlag;
    IsWorking = record.IsWorking;
    IsPreOrder = record.IsPreOrder;
    IsFailed = record.IsFailed;
    OrderStatus = record.State;
    StatusDesc = record.StateText;
    ErrCode = record.Code;
    ErrMsg = record.CodeText;
    OrderSource = record.Source;
    OrdTypeText = record.OrdTypeText;
    TDate = record.TDate;
    DealTime = record.Time;
    DealTimeMs = record.TimeMs;
    ConfirmTime = record.ChangeTime;
    AskedAt = record.AskedAt;
    OrderStamp = std::max(GetStamp(DealTime, DealTimeMs), GetStamp(ConfirmTime, 0));
    for (const LMP_QUERYMATCH_RECORD& fill : record.Fills) {
        Amount += COrderUtil::GetPaid(fill.Amount, TT, CurrencyID);
        Fee += fill.Fee;
        Tax += fill.Tax;
        MatchTime = std::max(MatchTime, fill.Time);
        FillStamp = std::max(FillStamp, GetStamp(fill.Time, fill.TimeMs));
    }
}

void COrder::ImportMatchResData(const LMP_QUERYMATCH_RECORD& record)
{
    Import(record);
    Price = MatchAvgPrice = record.Price;
    MatchPrice2 = record.Price2;
    Vol = MatchVol = FillVol = record.Vol;
    OID = record.OID;
    OrderNo = record.OrderNo;
    OMID = record.OMID;
    Amount = COrderUtil::GetPaid(record.Amount, TT, CurrencyID);
    Fee = record.Fee;
    Tax = record.Tax;
    OrderSource = record.Source;
    TDate = record.TDate;
    MatchTime = record.Time;
    MatchTimeMs = record.TimeMs;
    FillStamp = GetStamp(MatchTime, MatchTimeMs);
}

void COrder::ImportFutOptQueryOIData(const LMP_TFX_QUERYOI_REC& record)
{
    Import(record);
    Position = record;
    Vol = record.Qty;
    MatchAvgPrice = record.Price;
}

void COrder::ImportStockHoldingRec(const LMP_HOLDING_RECORD& record)
{
    Import(record);
    Holding = record;
}

// --- How it is shown

int COrder::GetVolUnit() const { return COrderUtil::GetVolUnit(DealType, TT, ProdID); }

bool COrder::IsShownInShares() const
{
    return GetVolUnit() == 1 && DealKindToMarketGroup(DealType) != AccountKind::Futures;
}

CString COrder::GetVolUnitTypeString() const
{
    if (DealKindToMarketGroup(DealType) == AccountKind::Futures) return text::ContractsUnit;
    if (IsEmgGoldSymbol()) return text::GoldUnit;
    return ETT || IsShownInShares() ? text::Shares : text::Lots;
}

bool COrder::IsEmgGoldSymbol() const { return DealType == Lm_DEAL::Emerging && COrderUtil::IsGoldSymbol(ProdID); }

CString COrder::FormatSymbolString() const
{
    const CString first = COrderUtil::FormatSymbolString(ProdID, ProdName);
    return ProdID2.empty() ? first : first + "/" + COrderUtil::FormatSymbolString(ProdID2, ProdName2);
}

// --- How it is stored

void COrder::Save(CXmlNode element) const
{
    ForEachStored(*this, [&element]<class T>(const char* name, const T& value) {
        if constexpr (kIsLetter<T>) element.SetAttribute(name, CString(1, static_cast<char>(value)));
        else if constexpr (kIsCode<T>) element.SetAttribute(name, static_cast<int>(value));
        else element.SetAttribute(name, ToAttr(value));
    });
    if (HeldAt != 0) element.SetAttribute(kHeld, 1);
    for (const COrder& part : SubOrders)
        part.Save(element.AppendChild(tradekey::Order));
}

void COrder::Load(const CXmlNode& element)
{
    *this = {};
    ForEachStored(*this, [&element]<class T>(const char* name, T& value) {
        const CString stored = Trim(element.GetAttribute(name));
        if (stored.empty()) return;
        if constexpr (kIsLetter<T>) value = static_cast<T>(stored[0]);
        else if constexpr (kIsCode<T>) value = static_cast<T>(ToInt(stored));
        else FromAttr(stored, value);
    });
    if (element.GetInt(kHeld) != 0) HeldAt = -1;
    // The templates of layouts name no trade type, or one of their own.
    if (DealType == Lm_DEAL::Overseas) TT = Lm_TT::Overseas;
    for (const CXmlNode& part : element.GetChildren(tradekey::Order))
        SubOrders.emplace_back().Load(part);
}

CString COrder::GetXML() const
{
    const CXmlNode element = MakeXml(tradekey::Order);
    Save(element);
    return element.ToText();
}
