// What a brokerage refuses.
#pragma once

#include "brokerage/Funds.h"

namespace brokerage
{
struct Refusal {
    const char* code = nullptr; // null: nothing speaks against it
    const char* text = "";

    explicit operator bool() const { return code != nullptr; }
};

inline constexpr Refusal kWrongIdentity{"E000", "帐号或密码错误"};
inline constexpr Refusal kClosed{"E001", "本盘别已收盘，不接受委托"};
inline constexpr Refusal kUnknownAccount{"E002", "查无此帐号"};
inline constexpr Refusal kUnknownProduct{"E003", "查无此商品"};
inline constexpr Refusal kUnknownOrder{"E004", "查无此委托"};
inline constexpr Refusal kNothingOpen{"E005", "委托已无未成交数量"};
inline constexpr Refusal kBookFailed{"E006", "系统忙碌，请稍後再试"};
inline constexpr Refusal kWrongSignature{"E007", "签章验证失败"};
inline constexpr Refusal kOtherThanSigned{"E009", "委托内容与签章不符"};
inline constexpr Refusal kUnsigned{"E010", "委托未签章，请先安装凭证"};
inline constexpr Refusal kOldPassword{"E011", "请先更改密码，再行委托"};
inline constexpr Refusal kOutsideLimits{"E101", "委托价格超过涨跌停范围"};
inline constexpr Refusal kBetweenSteps{"E102", "委托价格不符合升降单位"};
inline constexpr Refusal kNoQuantity{"E103", "委托数量错误"};
inline constexpr Refusal kNoMoney{"E104", "可用余额不足"};
inline constexpr Refusal kNoStock{"E105", "库存或可平仓数量不足"};
inline constexpr Refusal kTwice{"E106", "重复委托"};
inline constexpr Refusal kNoSide{"E107", "买卖别错误"};
inline constexpr Refusal kNoMargin{"E108", "保证金不足"};
inline constexpr Refusal kNoCredit{"E109", "本帐号或本商品不得信用交易"};
inline constexpr Refusal kHalted{"E110", "本商品暂停交易"};
inline constexpr Refusal kWrongTerms{"E111", "本商品不适用此委托条件"};
inline constexpr Refusal kOtherDay{"E112", "委托日期不是目前的交易日，请重新委托"};
inline constexpr Refusal kCannotWait{"E113", "IOC、FOK 委托不能预约；单式商品要在开盘时成交，请用涨停或跌停"};
inline constexpr Refusal kNeededAsCover{"E114", "此部位为卖出选择权的担保，平仓後保证金不足，请先买回卖出的选择权"};
inline constexpr Refusal kNotOffered{"E404", "伺服器不提供此功能"};

bool AllowsCredit(const Instrument& instrument);

// The price that the customer named, or that its type names. Of a combination the quotation is its first leg's.
Refusal ChoosePrice(const Order& order, const house::Quotation& quotation, Price& price);

// A new order, or one of the book as it would be after a change.
Refusal CheckOrder(const Account& account, const Order& order, CValuation& prices);
} // namespace brokerage
