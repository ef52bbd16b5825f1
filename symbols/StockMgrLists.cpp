#include "symbols/StockMgr.h"

#include "RvProxy/RvProxy.h"
#include "symbols/GroupList.h"

namespace
{
constexpr const char* kMarketIndex = "TSE.TW";

std::shared_ptr<CStockList> MakeList(int kind, CKYSymbolListMgr& lists)
{
    switch (kind) {
    case kListDefault:
    case kListUser:
    case kListAllSymbols:
    case kListSymbols:
    case kListHoldings: return std::make_shared<CStockList>(lists);
    case kListGroup:
    case kListExtraGroup: return std::make_shared<CGroupList>(lists);
    case kListSpecial: return std::make_shared<CSpecialList>(lists);
    default: return nullptr;
    }
}
} // namespace

std::shared_ptr<CStockList> CStockMgr::CreateList(CListID& list, ListNeed need)
{
    auto made = MakeList(list.GetType(), lists_);
    if (!made || made->Setup(list, need)) return made;
    return SetFirstGroupID(list) ? CreateList(list, need) : nullptr; // a group is always made
}

CString CStockMgr::GetFirstSymbolOfList(CListID* list)
{
    const auto getFirst = [this](CListID& id) {
        const auto made = CreateList(id);
        return made ? made->GetSymbolID(0) : CString();
    };
    CString symbol = list ? getFirst(*list) : CString();
    CListID usual;
    if (symbol.empty() && SetDefaultListID(usual)) symbol = getFirst(usual);
    return symbol.empty() ? kMarketIndex : symbol;
}

std::shared_ptr<CStockList> CStockMgr::GetRelatedSymbolList(const CString& symbol, Relation relation)
{
    std::vector<SymbolInfo> records = RvGetSymbolRelation(symbol, relation);
    if (records.empty()) return nullptr;
    const auto list = std::make_shared<CStockList>(lists_);
    list->SetupFromInfoRecords(std::move(records));
    return list;
}
