// Where the files lie of what belongs to accounts: no setting, so customers who part or share theirs leave it alone.
#pragma once

#include "core/Text.h"

CString GetTraderFolder(); // of who trades now: his prepared orders, and the strategies that he follows
CString GetUnreadFolder(); // of all: each report names its owner
