// The notice in the corner of the screen when an alert is met. It stays until he has closed it.
#pragma once

#include "program/NoticeFrame.h"

struct AlertCondition;

// What its links do, as its owner is told.
enum class AlertLink : int { Close = 1, CloseAll, Symbol, Buy, Sell, History };
inline constexpr NoticeKind kAlertNotice{
    static_cast<int>(AlertLink::Close), static_cast<int>(AlertLink::CloseAll), static_cast<int>(AlertLink::History)};

std::unique_ptr<CPopup> MakeAlertPopup(const CString& symbol, const AlertCondition& alert);
