// What the program offers about symbols, lists and titles to libraries and panes that stand below it.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CKYSymbolListMgr;
class CKYTitleMgr;
class CListID;
class CStockKey;
class CSymbolTableMgr;

// Objects that are asked for belong to whoever asked; an empty pointer, or false, means that there is none.
class IStockService
{
public:
    // These windows are told by WM_RVNOTIFY what changes in the market, and by WM_KYSNEWS of logins, lists and titles:
    // in the order in which they came, and after everything here is up to date. False: it was there, or not.
    virtual bool AddNotifyWnd(HWND window) = 0;
    virtual bool RemoveNotifyWnd(HWND window) = 0;

    // Facts about a symbol by field (kySymbol/SymbolTable.h); the exchange may be empty.
    virtual bool LookUpSymbolGetValue(int field, const CString& symbol, const CString& exchange, long& value) = 0;
    virtual bool LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange, CString& text) = 0;
    virtual bool IsSymbolExchAuthorized(const CString& symbol, int& authorized) = 0;
    virtual bool CreateStockKey(const CString& symbol, std::shared_ptr<CStockKey>& key) = 0;
    virtual CString HandleDefaultExchangeSymbol(const CString& symbol) = 0;

    virtual CKYSymbolListMgr* GetSymbolListMgr() = 0;
    virtual CSymbolTableMgr* GetSymbolTableMgr() = 0;
    virtual CKYTitleMgr* GetTitleMgr() = 0;

    // Points the id at a list that exists when its own is gone.
    virtual bool ResolveListID(CListID& list) = 0;

    virtual bool HasTitle(const CString& title) = 0;
    virtual bool GetDefaultTitleID(CString& title) = 0;

    virtual bool SetDefaultListID(CListID& list) = 0;
    virtual bool SetFirstGroupID(CListID& list) = 0;

    virtual bool LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value) = 0;

protected:
    ~IStockService() = default;
};
