// Orders, fills and holdings as the server knows them; one form for all markets. Symbols are those of the market data,
// quantities are shares or contracts.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "core/Time.h"

// What is traded, and which way. The second leg is that of a combination.
struct LmProduct {
    Lm_TT TT = Lm_TT::None;
    CString StockID;
    Lm_BS BS = Lm_BS::None;
    CString StockID2;
    Lm_BS BS2 = Lm_BS::None;
    Lm_OT OT = Lm_OT::Cash;
    Lm_OFFSET Offset = Lm_OFFSET::New;
    CString Currency;
    CString SettleCurrency;
    CString Name; // as the server calls it, also when the market lists it no more
    CString Name2;
};

struct LMP_QUERYMATCH_RECORD : LmProduct {
    CString OrderNo;
    CString OID;
    CString OMID; // of this fill
    int Vol = 0;
    double Price = 0;
    double Price2 = 0; // of the second leg
    double Amount = 0; // of stocks
    double Fee = 0;
    double Tax = 0;
    CTime TDate;
    CTime Time;
    int TimeMs = 0;
    CString Source;
};

struct LMP_QUERYORDER_RECORD : LmProduct {
    CString OrderNo; // the exchange's; an order has none before it gets there
    CString OID;
    Lm_PT PT = Lm_PT::Limit;
    Lm_COND Cond = Lm_COND::ROD;
    double Price = 0;
    int Vol = 0;
    int MatchVol = 0;
    int CancelVol = 0;
    double AvgPrice = 0;
    unsigned ActionFlag = 0; // of orderaction
    bool IsWorking = false;  // something of it may still be filled
    bool IsPreOrder = false; // it waits for the next session
    bool IsFailed = false;
    int State = 0;
    CString StateText;
    CString Code;
    CString CodeText;
    CString Source;
    CString Broker; // who recommends an emerging stock
    CString OrdTypeText;
    double TriggerPrice = 0;
    CTime TDate;
    int LastDate = 0; // of a long-lasting order
    CTime Time;
    int TimeMs = 0;
    CTime ChangeTime;
    std::int64_t AskedAt = 0;                 // the ticks at which its list was asked for
    std::vector<LMP_QUERYMATCH_RECORD> Fills; // none for Hong Kong, whose list of fills has them

    int GetOpenVol() const { return Vol - MatchVol - CancelVol; }
};

// Open interest.
struct LMP_TFX_QUERYOI_REC : LmProduct {
    int Qty = 0;
    int Qty2 = 0;
    double Price = 0; // on average
    double Price2 = 0;
    double RefPrice = 0;
    double RefPrice2 = 0;
    double CurPrice = 0;
    double Gain = 0; // of both legs, as the server reckons it
    double Deposit = 0;
    bool NeverMerges = false;
};

// One way to hold a stock, in shares.
struct LmHeld {
    int yesterday = 0;
    int buyOrdered = 0;
    int bought = 0;
    int sellOrdered = 0;
    int sold = 0;
    int closable = 0; // what further orders may still close
    int today = 0;
    double averagePrice = 0; // 0: nobody knows
};

struct LMP_HOLDING_RECORD : LmProduct {
    int LotShares = 1;
    LmHeld Cash; // whole lots; in Hong Kong all
    LmHeld OddLot;
    LmHeld Margin;
    LmHeld Short;
    double LastPrice = 0;
    double Value = 0;
    double Gain = 0;
    bool CanSellToday = false; // what was bought today
};
