// What every request tells the server about the program that sends it. Before the first service is used.
#pragma once

#include "core/Text.h"

void LmSetVersionNum(const CString& version, const CString& prefix);
void LmSetExecOrderType(int type); // the brokerage's own number for this kind of installation
