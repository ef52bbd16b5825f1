// The columns of the pane's tables. Settings name them by a code: from 0 on they are fields of the quote, below 0 they
// are columns of alerts alone, and stand for themselves among the fields.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <vector>

class DUDModeData;

namespace alertfield
{
enum : int {
    Name = -1,
    Count = -2,
    Side = -3,
    BarVolume = -4,
    Ratio = -5,
    RatioChange = -6,
    Message = -7,
    Source = -8,
    MessageTime = -9,
};
}

// The symbol's own columns come first. Beyond the last column: kNoInt.
int GetFixedColumnCount(const DUDModeData& settings);
int GetColumnFieldIndex(const DUDModeData& settings, int column); // its code
int GetColumnFieldID(const DUDModeData& settings, int column);    // its field
int GetNameFieldID(const DUDModeData& settings);
std::vector<int> GetColumnFields(const DUDModeData& settings); // without those that mean nothing

CString GetFieldTitle(int field);
CString GetCodeTitle(int code);
bool IsNowTextField(int field); // stands at the left
bool IsNowNameField(int field); // a name of the symbol
