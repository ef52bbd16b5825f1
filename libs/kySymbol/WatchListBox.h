// The box in which windows offer the customer's own lists.
#pragma once

#include "KYSProxy/KYSTypes.h"

class CComboBox;
class CKYSymbolListMgr;

// The ids of its rows. The chosen list stays chosen, also under another name, until there is none with its id.
std::vector<CString> FillWatchListBox(CComboBox& box, const CKYSymbolListMgr& lists, const CString& chosen);

bool IsOfWatchLists(const KYSNotify& notify); // another customer has others
