// How the customer wants to trade. A dialog edits a copy, assigns it back and has the deal manager save it.
#pragma once

#include "kyTrade/Order.h"

// The limits that he has set himself. A limit holds while its bit is set.
struct CTradeSafeSetting {
    enum StockLimit : unsigned {
        MostLots = 0x1,
        MostAmount = 0x2,
        NotAtLimit = 0x4,  // details LimitUp, LimitDown
        NotOnCredit = 0x8, // details Margin, Short
        BarredProducts = 0x10,
        AllowedProducts = 0x20,
        BarredKinds = 0x40, // details Emerging, OddLots, FixedPrice
        NotFarAbove = 0x80, // a buyer's price, from the market's
        NotFarBelow = 0x100,
    };
    enum StockDetail : unsigned {
        LimitUp = 0x1,
        LimitDown = 0x2,
        Margin = 0x4,
        Short = 0x8,
        Emerging = 0x10,
        OddLots = 0x20,
        FixedPrice = 0x40,
    };
    enum FuturesLimit : unsigned {
        MostContracts = 0x1,
        NotAtMarket = 0x2,
        DefaultOffset = 0x4, // details Automatic, DayTrade
        WritesNoOptions = 0x10,
    };
    enum FuturesDetail : unsigned { Automatic = 0x1, DayTrade = 0x2 };
    enum HongKongLimit : unsigned { LimitsHongKong = 0x1 }; // by his choice
    enum HongKongChoice : int { NoMarketOrders = 0, SellsOnly = 1 };
    static constexpr int kAmountUnit = 10'000;
    static constexpr int kMostProducts = 20;

    // Which of them a new order breaks, in words for him; empty: none.
    CString FindBreach(const COrder& order) const;
    CString FindPriceBreach(const COrder& order) const; // of those that a new price can break
    std::optional<Lm_OFFSET> GetDefaultOffset() const;  // of single futures

    unsigned stockLimits = 0;
    unsigned stockDetails = 0;
    int mostLots = 100;
    int mostAmount = 1000;
    double mostPercentAbove = 0;
    double mostPercentBelow = 0;
    std::vector<CString> barredProducts;
    std::vector<CString> allowedProducts;
    unsigned futuresLimits = 0;
    unsigned futuresDetails = 0;
    int mostContracts = 10;
    unsigned hongKongLimits = 0;
    int hongKongChoice = NoMarketOrders;

    bool operator==(const CTradeSafeSetting&) const = default;
};

// What the forms of one deal type begin with.
struct CTPSettingType {
    enum class BarPrice { Last, OwnSide, OtherSide }; // the own side of a buyer is the bid

    int RTBSType = 0;
    BarPrice BarPriceType = BarPrice::Last;
    bool ShowBarRTPrice = true;
    int DefPieces = 1;
    int DefShares = 1;
    Lm_BS DefBuySell = Lm_BS::None;
    Lm_COND DefCond = Lm_COND::ROD;
};

struct CTradePriceSetting {
    enum OrderFlag : unsigned {
        ClearSide = 0x2, // after sending
        ClearVolume = 0x100,
        ClearPrice = 0x200,
    };
    static constexpr unsigned kClearing = ClearSide | ClearVolume | ClearPrice;
    static constexpr int kDealTypes = 18;

    unsigned GetOrderFlags(Lm_DEAL deal) const;
    bool WantsKeyboardBar() const { return m_nTradeBarPaneType == 1 || m_nTradeBarPaneType == 2; }
    CTPSettingType& GetTPSettingType(Lm_DEAL deal);

    // Each customer confirms what he orders until he switches that off himself: in the forms, and in the ladders with
    // this file of settings.
    bool Confirms(const CString& customer, const CString& ladders = {}) const;
    void SetConfirmation(bool confirms, const CString& customer, const CString& ladders = {});

    void Load(const CXmlNode& root); // what it lacks is as at first
    void Save(CXmlNode root) const;

    unsigned m_dwStockOrderFlags = 0x80 | kClearing;
    unsigned m_dwFutOptOrderFlags = kClearing;
    unsigned m_dwForeignOrderFlags = kClearing;
    CTradeSafeSetting m_SafeSetting;
    std::array<CTPSettingType, kDealTypes> m_Types;
    std::vector<CString> unconfirmed; // who does not: customers, each alone or with the file of his ladders

    int m_nClickTarget = 0; // where a click on a quote puts its order
    bool m_bUserClickToOrder = true;
    bool m_bClickOrderOption = false;
    unsigned m_dwPriceToOrder = 0;
    int m_nTradeBarPaneType = 0; // 0 the normal bar, 1 the keyboard bar, 2 its featured form, 3 the featured normal bar
    bool m_bSplit = false;
    int m_nSplitVol = 499;
    int m_nQueryFontSize = -13;
    bool m_bQuickBarVariant = false;
    bool m_bBarExtraOption = false;
    bool m_bShareOption2 = false;
    bool m_bCompanionLinked = false;
    bool m_bDayTradeUse = false;
    bool m_bDayTradeSTKUse = false;
};
