// What the parts of this library ask of each other.
#pragma once

#include "KYSProxy/KYSTypes.h"

// To the login manager, from any thread.
void PostKYSNotify(KYSNotify notify);

void ForgetTradingServices();
