// What the windows for lists have in common.
#pragma once

#include "kySymbol/SymbolList.h"

class CWnd;

// One that no other customer has either; for the same contents the same one.
CString MakeListID(const CString& contents = {});
void AddMissing(std::vector<CString>& symbols, const std::vector<CString>& added);

// What a window made of the lists, and what others made of them while it was open: nothing that either did is lost.
std::vector<CKYSymbolList> MergeLists(std::vector<CKYSymbolList> before, const std::vector<CKYSymbolList>& edited,
                                      const std::vector<CKYSymbolList>& now);

// Tells the customer what is wrong. A name may be taken by the list of that id.
bool CheckListName(CWnd& window, const std::vector<CKYSymbolList>& lists, const CString& name, const CString& id = {});

// What was typed, separated by ",", as ids of symbols. He is asked where a text names no single one. False: he chose
// nothing, or the window is gone.
bool ResolveSymbols(CWnd& window, const CKYSymbolListMgr& lists, const CString& typed, std::vector<CString>& ids);
