// The plug-in's two logs. Nothing secret goes there: requests bring a text of their own for them.
#pragma once

#include "KYLog/KYLog.h"

inline constexpr CKYLog TransportLog{"KY", "BruxAP"};
inline constexpr CKYLog RequestLog{"TS", "BruxAP"};
