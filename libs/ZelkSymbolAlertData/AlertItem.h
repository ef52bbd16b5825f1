// An alert that was triggered for a symbol, as every list shows it.
#pragma once

#include "core/Text.h"

#include <memory>

enum class AlertSide { None = 0, Long = 1, Short = 2 };

// Never changed once it is delivered.
struct ZelkSymbolAlertCenterDataItem {
    static constexpr double kNone = -2147483648.0; // a value that it does not have
    static constexpr double kAtMarket = 999999999; // of Bid and Ask
    enum class Volume { Usual = 0, RawDeal = 4, RawTotal = 5 };
    enum class Kind { Strategy = 0, Ordinary = 1 };

    CString SensorID; // of the strategy; empty for alerts of the customer's own
    CString SensorName;
    CString Symbol; // "2330.TW"
    int TriggerDate = 0;
    int TriggerTime = 0; // hhmmss
    int Exchange = 0;    // of a strategy's: whose market has told it
    int TradingDate = 0; // with which it ends
    int MessageDate = 0;
    int MessageTime = 0;
    int DisplayOrder = 0; // larger is newer

    double Price = kNone;
    double TotalVol = kNone; // shares, and so is Vol
    double Vol = kNone;
    double Ratio = kNone;
    double RatioChange = kNone;
    double PreClose = kNone;
    double Bid = kNone;
    double Ask = kNone;
    double CurrentK_Volume = kNone;
    double Uplimit = kNone;
    double Downlimit = kNone;
    Volume VolumeKind = Volume::Usual;

    CString Msg;
    CString BSType; // as it is shown
    AlertSide Side = AlertSide::None;
    CString SourceName;
    Kind RecordKind = Kind::Strategy;
    int GIndex = 0;
    int WS = 0;
};
using SymbolAlert = std::shared_ptr<const ZelkSymbolAlertCenterDataItem>;
