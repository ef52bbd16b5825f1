// The names in the trading configuration documents, in the layouts that trade views save, and in stored orders; with
// those that this program leaves to others.
#pragma once

namespace tradekey
{
using Name = const char* const;

// The document, its menus, groups and views. A view's element is View with its index: "View-0".
inline constexpr Name Config = "ZTConfig", MarketMask = "type", ViewUrl = "ViewUrl", ServiceType = "ServiceType";
// These are pointers: == between two of them compares addresses, and + does not join them. One
// side has to be a string object. GroupDocs and GroupDoc differ by one letter and are separate
// names.
inline constexpr Name GroupDocs = "GroupDocs", GroupDoc = "GroupDoc", InitDoc = "InitDoc", DefaultHome = "DefaultHome";
// TradeMenu is also the beginning of TradeMenu2007, so names must be compared whole.
inline constexpr Name Menu = "Menu", TradeMenu = "TradeMenu", TradeMenu2007 = "TradeMenu2007", PopupMenu = "PopupMenu";
inline constexpr Name Trade = "Trade", Query = "Query", Book = "Book", Param = "Param", Text = "Text", Url = "Url";
inline constexpr Name HtmlMode = "HtmlMode", ViewCount = "ViewCount", Description = "Description", Tips = "Tips";
// View is only a prefix, to which the index is added. Its hyphen keeps ViewData, ViewCount and
// ViewUrl from passing for a numbered view.
inline constexpr Name View = "View-", Class = "Class", InitView = "InitView", ViewData = "ViewData", Footer = "Footer";
inline constexpr Name OrderView = "OrderView", TrackView = "TrackView", QueryView = "QueryView";
inline constexpr Name MatchView = "MatchView", PreOrderView = "PreOrderView", OrderBucket = "OrderBucket";
inline constexpr Name IconIndex = "IconIndex", NoTitle = "NoTitle", UserUI = "UserUI", KeepOrder = "KeepOrder";

// Trade bars and their templates.
inline constexpr Name TradeBar = "TradeBar", TradeBarType = "TradeBarType", DisableIndicator = "DisableIndicator";
inline constexpr Name ClassBarLayoutHandler = "ClassBarLayoutHandler";
// TradeOption is the beginning of TradeOptionM: a test for the prefix alone would take one for the
// other.
inline constexpr Name TradeStock = "TradeStock", TradeFutures = "TradeFutures", TradeOption = "TradeOption";
inline constexpr Name TradeOptionM = "TradeOptionM", TradeHK = "TradeHK";

// Strategies.
inline constexpr Name Strategy = "Strategy", StrategyName = "Name", Type = "Type", ClassRule = "ClassRule";
inline constexpr Name StrategyButtons = "StrategyButtons", StrategyButton = "StrategyButton", RefView = "RefView";

// Orders.
inline constexpr Name OrdersFile = "FnlOrdersFile", Orders = "Orders", Order = "Order", ID = "ID", ID2 = "ID2";
inline constexpr Name TSID = "TSID", DealAcc = "DealAcc", CreatorAcc = "CreatorAcc", DealAccUI = "DealAccUI";
inline constexpr Name DealTime = "DealTime", DealType = "DealType", OFT = "OFT", Offset = "Offset", FT = "FT";
// PT, OT, TT and BS are spelled like the members of COrder.
inline constexpr Name PT = "PT", OT = "OT", TT = "TT", ETT = "ETT", Cond = "Cond", BS = "BS", DP = "DP";
inline constexpr Name Vol = "Vol", VolMatch = "VolMatch", VolCancel = "VolCancel", Price = "Price";
inline constexpr Name OrderNo = "OrderNo", OrderNo2 = "OrderNo2", OID = "OID", OMID = "OMID", ODID = "ODID";
inline constexpr Name OrderStatus = "OrderStatus", StatusDesc = "StatusDesc", OrderSource = "OrderSource";
inline constexpr Name CurrencyID = "CurrencyID", CurrencyName = "CurrencyName", SettleCurrency = "SettleCurrency";
inline constexpr Name MarketName = "MarketName", ActionFlag = "ActionFlag", Holding = "Holding";
inline constexpr Name OrderDateTime = "OrderDateTime", ConfirmDateTime = "ConfirmDateTime";
inline constexpr Name ChkUI = "ChkUI", SubMode = "SubMode", SSID = "SSID", GroupID = "GroupID";
inline constexpr Name EmergeBroker = "EmergeBroker", EmergeBrokerName = "EmergeBrokerName";
inline constexpr Name SupportGtC = "SupportGtC", SupportGTD = "SupportGTD", UseGTD = "UseGTD";
inline constexpr Name GTDEndDate = "GTDEndDate", TriggerPrice = "TriggerPrice";
} // namespace tradekey
