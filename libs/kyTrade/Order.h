// An order as forms, lists and reports hold it, from its first digit to its last fill; also a row of fills or holdings.
// A value: a copy shares nothing with it.
#pragma once

#include "LmProxy2/Records.h"
#include "core/Xml.h"
#include "kyTrade/DealTypes.h"
#include "ui/Message.h"

#include <map>

struct AccInfo;

enum class OrderCheck {
    Valid = 1,
    UnknownSymbol = -2,
    NotANumber = -3,
    NoSide = -4,
    NoVolume = -5,
    NoPrice = -6,
    OffStep = -7,
    WrongMarket = -8,
    WrongPriceType = -9,
    WrongCredit = -10,
    TooLarge = -11,
    Fraction = -12,
    WrongLegs = -13,
    NoEndDate = -14,
    Ended = -15,
    LotsApart = -16,
};

bool TakesPriceType(Lm_TT type, Lm_PT price);

// Bits of COrder::StateWord.
namespace orderstate
{
inline constexpr unsigned Sent = 0x01; // it has gone out, whatever came of it; the gate takes it no second time
inline constexpr unsigned Suspended = 0x08;
inline constexpr unsigned NotBack = 0x80; // lists do not take this copy back for another try
inline constexpr unsigned Strategy = 0x400;
inline constexpr unsigned Held = 0x800;     // a position of his in a list of orders
inline constexpr unsigned Unknown = 0x1000; // its answer was lost: it is neither failed nor done
inline constexpr unsigned Closing = 0x2000; // turns round what its account holds
} // namespace orderstate

// Bits of COrder::ReportFlags; none: nobody asked for the report.
namespace orderreport
{
inline constexpr unsigned Order = 0x1;
inline constexpr unsigned Reservation = 0x2;
inline constexpr unsigned Fill = 0x4;
inline constexpr unsigned Cancellation = 0x20;
inline constexpr unsigned VolumeChange = 0x40;
inline constexpr unsigned Failure = 0x80;
inline constexpr unsigned PriceChange = 0x1000;
inline constexpr unsigned Earlier = 0x2000; // he is told of it once he is back
} // namespace orderreport

class COrder
{
public:
    // --- Making one
    // Deal type, its usual trade type, name, decimals and currency. False, and nothing changes: it can't be traded.
    bool SetSymbol(const CString& symbol);
    void SetAccount(const CString& service, const AccInfo& account); // the one that the customer sees
    void ResetNewOrderResData();                                     // forgets that it was sent, and what came of it

    // --- From the server's records. All is written anew but service and account, so one order serves many rows.
    void ImportQueryResData(const LMP_QUERYORDER_RECORD& record);
    void ImportMatchResData(const LMP_QUERYMATCH_RECORD& record);
    void ImportFutOptQueryOIData(const LMP_TFX_QUERYOI_REC& record);
    void ImportStockHoldingRec(const LMP_HOLDING_RECORD& record); // of Hong Kong too

    // --- As a new order. Limits of the day and money are the server's to judge.
    OrderCheck IsValid() const;
    OrderCheck CheckVolValid() const;
    OrderCheck CheckPriceValid() const;
    int GetMaxVol() const;

    // --- Volumes are shares or contracts, and are shown divided by this; at least 1.
    int GetVolUnit() const;
    bool IsShownInShares() const;
    CString GetVolUnitTypeString() const; // "张", "股" or "口"
    int GetOpenVol() const { return Vol - MatchVol - CancelVol; }

    bool IsEmgGoldSymbol() const;
    CString FormatSymbolString() const; // "晨曜電(2330)", both legs with "/" between them

    // --- One element "Order". What it lacks is as in a new order; false when the text is no such element.
    void Save(CXmlNode element) const;
    void Load(const CXmlNode& element);
    CString GetXML() const;

    // --- What
    Lm_DEAL DealType = Lm_DEAL::Stock;
    Lm_TT TT = Lm_TT::None;
    CString ProdID; // a spread of futures may have its combined id here, and no second one
    CString ProdName;
    CString ProdID2;
    CString ProdName2;
    Lm_BS BS = Lm_BS::None;
    Lm_BS BS1 = Lm_BS::None; // with two legs these count, and a spread without them buys or sells its second leg
    Lm_BS BS2 = Lm_BS::None;
    Lm_OT OT = Lm_OT::Cash;
    Lm_PT PT = Lm_PT::Limit;
    Lm_COND Cond = Lm_COND::None;
    Lm_OFFSET Offset = Lm_OFFSET::New;
    double Price = 0;
    int PriceDP = 0;
    int Vol = 0;
    bool ETT = false; // an emerging stock is counted in shares
    CString EmergeBroker;
    CString EmergeBrokerName;
    CString CurrencyID;
    CString SettleCurrency;
    double TriggerPrice = 0;
    bool UseGTD = false;
    int GTDEndDate = 0;

    // --- Whose
    CString TSID;
    CString DealAcc;
    CString DealAcc2;
    CString DealAccUI;
    CString AccText3;
    CString AccText4;
    int AccNumber = 0;
    CString CreatorAcc;

    // --- What came of it
    unsigned StateWord = 0;
    int SentNumber = 0; // by which CTradeCenter finds it, also while the brokerage has not named it
    CString OID;
    CString OrderNo;
    CString OMID;
    int MatchVol = 0;
    int CancelVol = 0;
    int FillVol = 0;   // of this fill
    int ChangeVol = 0; // what a change takes off
    double MatchAvgPrice = 0;
    double MatchPrice2 = 0; // of the second leg's fill
    double Amount = 0;
    double Fee = 0;
    double Tax = 0;
    unsigned ActionFlag = 0; // of orderaction
    bool IsWorking = false;
    bool IsPreOrder = false;
    bool IsFailed = false;
    int OrderStatus = 0;
    CString StatusDesc;
    CString ErrCode;
    CString ErrMsg;
    CString OrderSource;
    CString OrdTypeText;
    CTime TDate;
    CTime DealTime;
    int DealTimeMs = 0;
    CTime ConfirmTime;        // of its last change
    std::int64_t AskedAt = 0; // the ticks at which its list was asked for
    CTime MatchTime;
    int MatchTimeMs = 0;
    int OrderStamp = 0; // they rise with newer orders and fills of a day
    int FillStamp = 0;

    // --- Of the rows of holdings and of open interest
    LMP_HOLDING_RECORD Holding;
    LMP_TFX_QUERYOI_REC Position;

    // --- Completed from the service's configuration, for lists and notices
    CString CurrencyName;
    CString ExchangeText;
    CString MarketName;
    int MarketCode = 0;
    std::array<int, 4> MarketVal{};
    CString SourceText;
    unsigned ReportFlags = 0;
    int ReportType = 0;
    int ReportValue = 0;
    CString ReportText1;
    CString ReportText2;

    // --- Its holder's own
    double UserPrice = 0; // at which it is to be sent
    double LivePrice = 0;
    double LivePrice2 = 0;
    bool FromQuote = false;
    std::int64_t OfferedAt = 0; // the ticks at which the market has given it a price by itself
    // It buys back what a list had as sold, which was asked for at these ticks; below 0: before it was stored.
    std::int64_t HeldAt = 0;
    bool FromPaid = false; // at a price that was paid: for its side only where he has none
    bool CheckFlag = false;
    CString BucketKey;
    CString StrategyKey;
    CString AllocText;
    CString Memo;
    HWND Form;         // in which he has entered it: the gate tells it what becomes of the order
    int FormPress = 0; // by which that form knows the order again
    double StopLoss = 0;
    double TakeProfit = 0;
    std::map<int, int> Options;
    std::vector<COrder> SubOrders;

private:
    void Import(const LmProduct& product);
    OrderCheck CheckProducts() const;
    OrderCheck CheckTypes() const;
};

using OrderArray = std::vector<std::shared_ptr<COrder>>;
// Of a server's list, which all who read it share.
using SharedOrder = std::shared_ptr<const LMP_QUERYORDER_RECORD>;
using SharedOrders = std::vector<SharedOrder>;
