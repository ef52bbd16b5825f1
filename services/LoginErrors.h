// Why a login was refused or has ended, in words for the customer.
#pragma once

#include "KYSProxy/KYSTypes.h"

CString GetLoginErrorText(LoginStatus status);
bool IsServerError(LoginStatus status); // another server may do better
