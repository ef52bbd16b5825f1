// Daily figures of a symbol or its market that cannot be made of bars: the types of IFeed::GetIndicator. Each has one
// value unless its line names more. Prices and amounts are in whole money, shares in percent, volumes in lots.
#pragma once

enum class TADataType : int {
    None = 0,

    MarginBuys = 1,
    ShortSales = 2,
    Offsets = 3,
    ForeignNet = 4,
    TrustNet = 5,
    DealerNet = 6,
    InstitutionNet = 7,
    ForeignShare = 8,
    ShortRatio = 9,
    Transfers = 10,

    // Where a market counts, the parameter is "0" for all of it and "1" without warrants.
    InOut = 11,        // traded at the bid, at the ask
    AvgInOut = 12,     // the same for each trade
    OpenBidAsk = 13,   // ordered at the opening: bids, asks
    BidAsk = 14,       // and in all the day
    AvgBidAsk = 15,    // and with each order
    AvgTrade = 16,     // volume of each trade
    Issues = 17,       // rising, falling; their volumes
    LimitIssues = 18,  // at the upper limit, at the lower one
    IssueVolumes = 19, // of the rising, of the falling
    NewHighsLows = 20, // issues with a new high, with a new low
    TradeCount = 21,
    OpenInterest = 22,
    Basis = 23, // the spot less the future

    InnerValue = 24,
    Premium = 25,
    Leverage = 26,
    RealSellRatio = 27,
    TimeValue = 28,
    Volatility = 29,
    Delta = 30,
    Gamma = 31,
    Theta = 32,
    Vega = 33,
    Rho = 34,
    TheoryPrice = 35,
    ExerciseChance = 36,
    ImpliedVolatility = 37,
    ImpliedChance = 38,
    PutCallVolume = 39,
    PutCallInterest = 40,

    Deposits = 41,
    TurnoverRate = 42,
    EarningsRatio = 43,
    Yield = 44,
    BookRatio = 45,
    LargeBrokerNet = 46,
    LentSales = 47,
    MarginUse = 48,
    ShortUse = 49,
    DirectorShare = 50,
    BuyersSellers = 51, // brokers that bought, that sold
    MarketValue = 52,
    Revenue = 53,
    RevenueGrowth = 54,
    TrustShare = 55,
    DealerShare = 56,
    Holders = 57,
    HolderShare = 58, // parameter: "least,most" lots that they hold
    StockValue = 59,  // the turnover
    DayTradeShare = 60,
    MarginCover = 61,
    HedgeNet = 62, // parameter: "1" with warrants

    // The parameter is a key of the table of that name in RvProxy/DataSets.h.
    Financial = 63,
    Common = 64,
    Option = 65,
    Material = 66,

    InstitutionAmount = 67,
    MarketMargin = 68,
    ADL = 69,
    ABI = 70,
    ADR = 71, // parameter: days; so also the next two
    OBOS = 72,
    SmoothedBreadth = 73,

    ForeignInterest = 74,
    TrustInterest = 75,
    DealerInterest = 76,
    InstitutionInterest = 77,
    ForeignContracts = 78,
    TrustContracts = 79,
    DealerContracts = 80,
    Top5 = 81,
    Top10 = 82,
    Top5Institutions = 83,
    Top10Institutions = 84,
    RetailRatio = 85,
    VolatilityIndex = 86,
    InterestChange = 87,
    CallInterest = 88,
    PutInterest = 89,
};
