#include "kyReport/StockTradeRec.h"

#include "kyStock/StockKey.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeColor.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Rows.h"

#include <cmath>

CStockTradeRec::CStockTradeRec(bool checked, const CActionArgs& deleting, std::shared_ptr<COrder> order,
                               const CActionArgs& sending)
    : order_(std::move(order))
{
    if (!order_) return;
    const bool isContract = DealKindToMarketGroup(order_->DealType) == AccountKind::Futures;
    if (order_->DealType == Lm_DEAL::Emerging) {
        TradeRecEmerge(checked, deleting, sending);
    } else if (order_->DealType == Lm_DEAL::Overseas) {
        TradeRecHK(checked, deleting, sending);
    } else if (!isContract) {
        TradeRecStock(checked, deleting, sending);
    } else if (!sending.empty()) {
        TradeRecFutOpt(checked, deleting, sending);
    } else {
        AddStart(checked, deleting);
        AddContract();
    }
}

void CStockTradeRec::AddStart(bool checked, const CActionArgs& deleting)
{
    AddItem<CVazRecItemCheck>(checked);
    AddItem<CVazRecItemButton>(deleting);
}

void CStockTradeRec::AddProduct() { AddItem<CReportRecordItemProdID>(order_->FormatSymbolString(), order_->ProdID); }

CVazRecItemComboSpinButton& CStockTradeRec::AddQuoteVolumeAndPrice()
{
    AddItem<CReportRecordItemNumber>(order_->LivePrice).SetInvalidValueShowSpace(true);
    AddItem<CVazRecItemComboSpin>(double(order_->Vol) / GetVolumeUnit(*order_), SpinKind::Volume);
    return AddItem<CVazRecItemComboSpinButton>(order_->Price, order_->PT);
}

void CStockTradeRec::TradeRecStock(bool checked, const CActionArgs& deleting, const CActionArgs& sending)
{
    const COrder& order = *order_;
    AddStart(checked, deleting);
    AddItem<CXTPReportRecordItemText>(order.DealAccUI);
    AddItem<CVazRecItemComboTT>(order.TT);
    AddItem<CVazRecItemComboOT>(order.OT).Enable(!IsOddLot(order.TT));
    AddItem<CVazRecItemRadio>(order.BS).DisableRadio(order.OT == Lm_OT::SellFirst);
    AddItem<CXTPReportRecordItemText>(order.MarketName);
    AddProduct();
    CVazRecItemComboSpinButton& price = AddQuoteVolumeAndPrice();
    price.isEnabled = order.TT != Lm_TT::FixedPrice;
    price.SetEnablebyConstraintData(order.TT == Lm_TT::Regular, Lm_PT::Market);
    AddItem<CXTPReportRecordItemText>(order.CurrencyName);
    AddItem<CVazRecItemCheck>(order.PT == Lm_PT::LongLasting);
    AddItem<CVazRecItemButton>(sending);
}

void CStockTradeRec::TradeRecEmerge(bool checked, const CActionArgs& deleting, const CActionArgs& sending)
{
    const COrder& order = *order_;
    AddStart(checked, deleting);
    AddItem<CXTPReportRecordItemText>(order.DealAccUI);
    AddItem<CVazRecItemCheck>(order.ETT, text::RowOddLot);
    AddItem<CVazRecItemComboOT>(order.OT).Enable(false);
    AddItem<CVazRecItemRadio>(order.BS);
    AddProduct();
    AddQuoteVolumeAndPrice().SetEnablebyConstraintData(false, Lm_PT::Market);
    AddItem<CVazRecItemComboBroke>(order.EmergeBroker, order.EmergeBrokerName);
    AddItem<CVazRecItemButton>(sending);
}

void CStockTradeRec::TradeRecHK(bool checked, const CActionArgs& deleting, const CActionArgs& sending)
{
    CActionArgs both = deleting;
    both.insert(both.end(), sending.begin(), sending.end());
    AddStart(checked, both);
    AddItem<CXTPReportRecordItemText>(order_->DealAccUI);
    AddItem<CVazRecItemRadio>(order_->BS);
    AddItem<CVazRecItemComboOT>(order_->OT);
    AddProduct();
    AddQuoteVolumeAndPrice().EnableButton(false);
    AddItem<CXTPReportRecordItemText>(order_->CurrencyName);
}

// From the side up to the condition. The price of two legs is a difference, which may be 0 or less.
void CStockTradeRec::AddContract()
{
    const COrder& order = *order_;
    const bool hasTwoLegs = HasTwoLegs(order.TT);
    if (!hasTwoLegs) AddItem<CVazRecItemRadio>(order.BS);
    else AddItem<CXTPReportRecordItemText>(CTradeFormatUtil::FormatSideString(order)).isEditable = false;
    AddProduct();
    AddItem<CVazRecItemSingleButton>(text::RowProduct, rowcommand::Product);
    CVazRecItemComboSpinButton& price = AddQuoteVolumeAndPrice();
    price.SetCanMinus(hasTwoLegs);
    price.SetCanZero(hasTwoLegs);
    const bool isDayTradeBox = order.DealType == Lm_DEAL::Futures && DealMgr() &&
                               DealMgr()->GetTradeDefaultSetting(order.TSID).showsDayTradeBox;
    if (isDayTradeBox) AddItem<CVazRecItemCheck>(order.Offset == Lm_OFFSET::DayTrade, text::OffsetDayTrade);
    else AddItem<CVazRecItemComboOffset>(order.Offset).SetChoices(CDealMgr::GetOffSetAry(order.DealType));
    AddItem<CVazRecItemComboCond>(order.Cond).SetChoices(GetConditions(order.TT, order.PT));
}

void CStockTradeRec::TradeRecFutOpt(bool checked, const CActionArgs& deleting, const CActionArgs& sending)
{
    AddStart(checked, deleting);
    AddItem<CXTPReportRecordItemText>(order_->DealAccUI);
    AddContract();
    AddItem<CVazRecItemButton>(sending);
}

// Among the rows of a list of contracts: a leg neither changes its product nor is sent alone.
void CStockTradeRec::TradeRecStrategy(bool checked, const CActionArgs& deleting)
{
    constexpr int kProductButton = 5;
    TradeRecFutOpt(checked, deleting, {});
    GetItem<CVazRecItemButton>(kProductButton)->actions.clear();
}

CString CStockTradeRec::GetTTString(Lm_TT type)
{
    switch (type) {
    case Lm_TT::Regular: return text::RowRegular;
    case Lm_TT::OddLotAfterHours: return text::RowOddLot;
    case Lm_TT::FixedPrice: return text::RowAfterHours;
    default: return CTradeFormatUtil::GetTradeTypeString(type);
    }
}

void CStockTradeRec::SetBSTextColor(CXTPReportRecordItem& item, const COrder& order)
{
    item.textColor.reset();
    if (order.BS == Lm_BS::None) return;
    item.textColor = GetColor(order.BS == Lm_BS::Buy ? ColorIndexVaz::Buy : ColorIndexVaz::Sell);
}

// The colors of trading are made for a white ground.
std::optional<COLORREF> CStockTradeRec::GetRowColor(const CXTPReportControl& report, int row) const
{
    const auto* const ours = dynamic_cast<const CRevUvezudAzev*>(&report);
    return ours && ours->FollowsColorSet() ? std::nullopt : EvenOddMode(row);
}

void CStockTradeRec::GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics)
{
    if (cell.control->IsVirtualMode()) metrics.text = GetItemString(cell);
}

int CStockTradeRec::GetVolumeUnit(const COrder& order)
{
    return order.DealType == Lm_DEAL::Emerging && order.ETT ? 1 : order.GetVolUnit();
}

int CStockTradeRec::GetMaxVolume() const
{
    const int most = order_ ? order_->GetMaxVol() / GetVolumeUnit(*order_) : std::numeric_limits<int>::max();
    return std::min(most, maxVolume_.value_or(most));
}

int CStockTradeRec::GetVolumeStep() const
{
    return order_ && order_->DealType == Lm_DEAL::Overseas ? COrderUtil::GetLotSize(order_->ProdID) : 1;
}

double CStockTradeRec::GetStartPrice() const
{
    return order_ ? GetFitPrice(*order_, CTPSettingType::BarPrice::Last).value_or(0) : 0;
}

double CStockTradeRec::GetTableValue(SpinKind kind, double value, int direction) const
{
    if (kind == SpinKind::Volume) {
        const double lots = value / GetVolumeStep();
        return (direction > 0 ? std::floor(lots) + 1 : std::ceil(lots) - 1) * GetVolumeStep();
    }
    if (!order_) return value;
    COrder stepped = *order_;
    stepped.Price = value;
    return StepPrice(stepped, direction);
}

CString CStockTradeRec::CheckValue(SpinKind kind, double value) const
{
    if (kind == SpinKind::Volume) return value > GetMaxVolume() ? Format(text::RowTooLarge, GetMaxVolume()) : CString();
    if (!order_) return {};
    COrder priced = *order_;
    priced.PT = Lm_PT::Limit;
    priced.Price = value;
    return priced.CheckPriceValid() == OrderCheck::OffStep
               ? COrderUtil::OrderCheckErrorString(OrderCheck::OffStep, priced)
               : CString();
}
