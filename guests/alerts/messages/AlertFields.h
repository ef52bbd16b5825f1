// What pushed alerts call the values of an alert. The forms of the messages differ, the names do not.
#pragma once

#include "ZelkSymbolAlertData/AlertItem.h"

struct AlertText {
    const char* name;
    CString ZelkSymbolAlertCenterDataItem::*value;
};
inline constexpr AlertText kAlertTexts[] = {
    {"SensorID", &ZelkSymbolAlertCenterDataItem::SensorID},
    {"SensorName", &ZelkSymbolAlertCenterDataItem::SensorName},
    {"Symbol", &ZelkSymbolAlertCenterDataItem::Symbol},
    {"Msg", &ZelkSymbolAlertCenterDataItem::Msg},
};

struct AlertNumber {
    const char* name;
    double ZelkSymbolAlertCenterDataItem::*value;
};
inline constexpr AlertNumber kAlertNumbers[] = {
    {"Price", &ZelkSymbolAlertCenterDataItem::Price},
    {"TotalVol", &ZelkSymbolAlertCenterDataItem::TotalVol},
    {"Vol", &ZelkSymbolAlertCenterDataItem::Vol},
    {"Ratio", &ZelkSymbolAlertCenterDataItem::Ratio},
    {"RatioChange", &ZelkSymbolAlertCenterDataItem::RatioChange},
    {"PreClose", &ZelkSymbolAlertCenterDataItem::PreClose},
    {"Bid", &ZelkSymbolAlertCenterDataItem::Bid},
    {"Ask", &ZelkSymbolAlertCenterDataItem::Ask},
    {"CurrentK_Volume", &ZelkSymbolAlertCenterDataItem::CurrentK_Volume},
    {"Uplimit", &ZelkSymbolAlertCenterDataItem::Uplimit},
    {"Downlimit", &ZelkSymbolAlertCenterDataItem::Downlimit},
};

// "20261227 - 093015"; another text changes nothing.
void ReadAlertTime(const CString& text, int& date, int& time);
AlertSide ToAlertSide(int side);
CString GetStrategyName(double kind); // 0: the usual one, any other is about warrants
