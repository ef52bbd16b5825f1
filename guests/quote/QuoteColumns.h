// What a quote table makes of its title set, and the changes that the customer makes to it at the header.
#pragma once

#include "kyTitle/Title.h"

// The first column stays while the others scroll; a name behind the symbol's id stays with it.
int GetFixedColumnCount(const CKYTitle& title);
bool IsFieldShown(const CKYTitle& title, int field); // at any turn

// Each answers with the changed set; it is the same one when that can't be done. The first column is never deleted, and
// none moves in among those that stay, or out of them.
CKYTitle InsertColumn(CKYTitle title, int after, int field);
CKYTitle DeleteColumn(CKYTitle title, int column);
CKYTitle MoveColumn(CKYTitle title, int column, int to);

// The customer's own set never has the column of messages; a table shows it behind all others.
CKYTitle WithMessageColumn(CKYTitle title);
CKYTitle WithoutMessageColumn(CKYTitle title);
CString GetColumnName(int field);

// A column that was there before keeps its width, wherever it stands now. A new one has 0.
std::vector<int> CarryWidths(const CKYTitle& before, const std::vector<int>& widths, const CKYTitle& now);

// The columns of a title set. Fields that share a column take turns: `kind` counts the turns.
int GetTitleFieldValue(const CKYTitle& title, int column, int kind); // 0: there is none
int GetTitleKindCount(const CKYTitle& title);
std::vector<int> GetTitleFields(const CKYTitle& title); // each once
