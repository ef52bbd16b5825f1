// What the program offers about symbols, lists, titles and news to libraries and panes that stand below it.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CColorSet;
class CKYSymbolListMgr;
class CKYTitleMgr;
class CListID;
class CNewsFilterInfo;
class CNewsHeadlineList;
class CStockKey;
class CStockList;
class CSymbolTableMgr;
class CTitleHolder;

// Objects that are asked for belong to whoever asked; an empty pointer, or false, means that there is none.
class IStockService
{
public:
    virtual std::shared_ptr<CNewsHeadlineList> CreateNewsList() = 0;
    virtual std::shared_ptr<CNewsFilterInfo> CreateNewsFilterInfo() = 0; // what the customer may read
    virtual CColorSet* GetColorSet() = 0;

    // Market data, login and list changes are sent to these windows.
    virtual bool AddNotifyWnd(HWND window) = 0;
    virtual bool RemoveNotifyWnd(HWND window) = 0;

    // Facts about a symbol by field (kySymbol/SymbolTable.h); the exchange may be empty.
    virtual bool LookUpSymbolGetValue(int field, const CString& symbol, const CString& exchange, long& value) = 0;
    virtual bool LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange, CString& text) = 0;
    virtual bool IsSymbolExchAuthorized(const CString& symbol, int& authorized) = 0;
    virtual bool CreateStockKey(const CString& symbol, std::shared_ptr<CStockKey>& key, int mode) = 0;
    virtual CString HandleDefaultExchangeSymbol(const CString& symbol) = 0;

    virtual CKYSymbolListMgr* GetSymbolListMgr() = 0;
    virtual CSymbolTableMgr* GetSymbolTableMgr() = 0;
    virtual CKYTitleMgr* GetTitleMgr() = 0;

    // Points the id at a list that exists when its own is gone.
    virtual bool ResolveListID(CListID& list) = 0;
    virtual bool AddSymbolList(const CListID& list, int mode) = 0;
    virtual bool CreateList(CListID& list, std::shared_ptr<CStockList>& created, bool needsMembers) = 0;

    virtual bool HasTitle(const CString& title) = 0;
    virtual bool GetDefaultTitleID(CString& title) = 0;

    virtual bool SetDefaultListID(CListID& list) = 0;
    virtual bool SetFirstGroupID(CListID& list) = 0;

    virtual bool LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value) = 0;

    virtual std::shared_ptr<CTitleHolder> CreateTitleByName(const CString& title, int mode) = 0;
    virtual std::shared_ptr<CTitleHolder> CreateTitleByIndex(int index) = 0;

    // Of the default list when none is given; the id then names the list that was taken.
    virtual bool GetFirstSymbolOfList(CString& symbol, CListID* list) = 0;

    virtual void ClearNewsItems() = 0;
    virtual void RemoveNewsItems(const CString& text) = 0;

protected:
    ~IStockService() = default;
};
