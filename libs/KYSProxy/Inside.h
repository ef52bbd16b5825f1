// What the parts of this library ask of each other.
#pragma once

#include "KYSProxy/KYSTypes.h"

#include <map>

// To the login manager, from any thread.
void PostKYSNotify(KYSNotify notify);

void SetLoginTradingDates(std::map<int, KYS_TDATE> dates);
void ForgetTradingServices();
