// Symbol lists and column sets travel with the page that shows them.
#pragma once

#include "kyUtil/AttrSet.h"

class CKYSymbolListMgr;
class CKYTitleMgr;
class PageData;

// The customer's lists and column sets. Either may be missing.
struct ListManagers {
    CKYSymbolListMgr* lists = nullptr;
    CKYTitleMgr* titles = nullptr;
};

void WritePageLists(CAttrSet& element, const PageData& page, const ListManagers& managers);

// Those that this customer lacks. What he has stays as it is.
void RegisterPageLists(const CAttrSet& root, const ListManagers& managers);
