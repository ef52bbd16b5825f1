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

inline constexpr Refusal kWrongIdentity{"E000", "帳號或密碼錯誤"};
inline constexpr Refusal kClosed{"E001", "本盤別已收盤，不接受委託"};
inline constexpr Refusal kUnknownAccount{"E002", "查無此帳號"};
inline constexpr Refusal kUnknownProduct{"E003", "查無此商品"};
inline constexpr Refusal kUnknownOrder{"E004", "查無此委託"};
inline constexpr Refusal kNothingOpen{"E005", "委託已無未成交數量"};
inline constexpr Refusal kBookFailed{"E006", "系統忙碌，委託未受理"};
inline constexpr Refusal kWrongSignature{"E007", "簽章驗證失敗"};
inline constexpr Refusal kOtherThanSigned{"E009", "委託內容與簽章不符"};
inline constexpr Refusal kUnsigned{"E010", "委託未簽章，請先安裝憑證"};
inline constexpr Refusal kOldPassword{"E011", "請先變更密碼，再行委託"};
inline constexpr Refusal kOutsideLimits{"E101", "委託價格超過漲跌停範圍"};
inline constexpr Refusal kBetweenSteps{"E102", "委託價格不符合升降單位"};
inline constexpr Refusal kNoQuantity{"E103", "委託數量錯誤"};
inline constexpr Refusal kNoMoney{"E104", "可用餘額不足"};
inline constexpr Refusal kNoStock{"E105", "庫存或可平倉數量不足"};
inline constexpr Refusal kTwice{"E106", "重複委託"};
inline constexpr Refusal kNoSide{"E107", "買賣別錯誤"};
inline constexpr Refusal kNoMargin{"E108", "保證金不足"};
inline constexpr Refusal kNoCredit{"E109", "本帳號或本商品不得信用交易"};
inline constexpr Refusal kHalted{"E110", "本商品暫停交易"};
inline constexpr Refusal kWrongTerms{"E111", "本商品不適用此委託條件"};
inline constexpr Refusal kNotOffered{"E404", "伺服器不提供此功能"};

bool AllowsCredit(const Instrument& instrument);

// The price that the customer named, or that its type names. Of a combination the quotation is its first leg's.
Refusal ChoosePrice(const Order& order, const house::Quotation& quotation, Price& price);

// A new order, or one of the book as it would be after a change.
Refusal CheckOrder(const Account& account, const Order& order, CValuation& prices);
} // namespace brokerage
