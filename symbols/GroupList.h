// Lists that the market keeps. One that it does not know is empty: its groups may come later.
#pragma once

#include "symbols/StockList.h"

class CGroupList : public CStockList
{
public:
    using CStockList::CStockList;

protected:
    std::optional<Content> Read(const CListID& list) const override;
};

// A group of one symbol, whose series tick::Members names the members: the day's gainers, say. They change all day.
class CSpecialList : public CGroupList
{
public:
    explicit CSpecialList(CKYSymbolListMgr& lists);
    ~CSpecialList() override;

    bool Setup(CListID& list, ListNeed need) override;
    bool IsUpToDate() const override;
    void SetActive(bool isActive) override; // members stay as they are while it is not
    // When the members changed, it is concerned but names no entry.
    bool OnDataNotify(const RvNotify& notify, std::vector<int>* changed = nullptr,
                      const CStockTable* table = nullptr) override;
    CString GetSpecialName() const;

private:
    std::optional<Content> Read(const CListID& list) const override;
    CString FindSpecialID(const CListID& list) const;
    void FollowMembers();
    bool TakeMembers();

    CString specialID_;
    std::unique_ptr<CStockKey> key_;
};
