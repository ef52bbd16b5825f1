// What the script of a trusted page can ask of the window that shows it: "window.external.GetValue('APPID')". The page
// waits for the answer. A window overrides what it offers; everything else does nothing.
#pragma once

#include "core/Text.h"

#include <vector>

class CHtmlExternal
{
public:
    using Text = const CString&;

    // --- The browser's own events.
    virtual void OnBeforeNavigate(Text) {}   // the address of the whole page, also when the program asked for it
    virtual void OnDocumentComplete(Text) {} // "about:blank" for a text

    // --- The page about itself.
    virtual void SetPageTitle(Text /*address*/, Text /*title*/) {}
    virtual void SetPageContext(Text /*area*/, Text /*symbol*/, Text /*mode*/) {}
    virtual void SetCommandSymbols(Text /*previous*/, Text /*next*/) {}
    virtual void SetSymbolUrlMap(Text /*pairs*/) {}
    virtual int SetPageOption(Text /*kind*/, Text /*value*/) { return 0; }
    virtual void PageNotify(int) {}
    virtual void OnWriteLog(Text) {}
    virtual void RecalcScroll() {}

    // --- Values.
    virtual CString GetValue(Text /*key*/, Text /*parameter*/) { return {}; }
    virtual CString GetClientSize() { return {}; }
    virtual bool IsActivePane() { return false; }
    virtual void SetFrameValues(Text, Text, Text) {}
    virtual CString GetFrameValue(int /*index*/) { return {}; }
    virtual void SetFrameNamedValue(Text /*name*/, Text /*value*/) {}
    virtual CString GetFrameNamedValue(Text /*name*/) { return {}; }
    virtual void SetModeValue(Text /*key*/, Text /*value*/) {}
    virtual CString GetModeValue(Text /*key*/) { return {}; }
    virtual bool RegValueExists(Text /*path*/) { return false; }

    // --- Symbols and lists.
    virtual CString FindSymbolQuery(Text /*kind*/) { return {}; }
    virtual void AddSymbolsToGroup(Text /*symbols*/) {}
    virtual void StartSymbolInput(Text) {}
    virtual void ShowSymbolMenu(Text /*symbol*/) {}
    virtual CString GetSymbolTitle(Text /*symbol*/) { return {}; }
    virtual CString GetSymbolLists() { return {}; }
    virtual CString GetAccountHoldings(Text /*account*/) { return {}; }

    // --- Links. The page is still waiting, so whatever ends it must be posted.
    virtual void OpenLinkByFlag(Text, Text /*flag*/) {}
    virtual void OpenTypedLink0(Text) {}
    virtual void OpenTypedLink52(Text) {}
    virtual void OpenTypedLink62(Text /*address*/) {}
    virtual void OpenMenuUrl(Text /*parameter*/) {}
    virtual bool OpenInBrowser(Text /*address*/) { return false; }
    virtual bool DownloadFile(Text /*unused*/, Text /*address*/) { return false; }

    // --- Data of the market.
    virtual CString GetHtmlData(Text, Text, Text) { return {}; }
    virtual void AddHtmlData(Text, Text, Text) {}
    virtual void RemoveHtmlData(Text, Text, Text) {}
    virtual void ClearHtmlData(Text, Text, Text) {}
    virtual bool SubscribeQuotes(Text /*symbols*/) { return false; }
    virtual bool SubscribeQuotesJSON(Text) { return false; }
    virtual void UnsubscribeQuotes() {}
    virtual CString ReadQuote(Text /*symbols*/, Text /*fields*/) { return {}; }
    virtual CString ReadSymbolQuoteJSON(Text) { return {}; }
    virtual bool AddTick(Text /*symbol*/, Text /*series*/) { return false; }
    virtual bool AddTickJSON(Text) { return false; }
    virtual void RemoveTick(Text /*symbol*/) {}
    virtual CString ReadTick(Text /*symbol*/, Text /*fields*/, Text /*which*/) { return {}; }
    virtual CString ReadTickJSONCall(Text) { return {}; }

    // --- The menu beside the page.
    virtual void SelectMenu(Text /*group*/, Text /*menu*/) {}
    virtual void SetMenuText1(Text) {}
    virtual void SetMenuText2(Text) {}
    virtual void SetMenuFilter(Text) {}

    // --- The filter of the bills market: term, underlyings and categories.
    virtual void SetChequeSelection(Text, Text, Text) {}
    virtual void SetChequeSelectionToOwner(Text, Text, Text) {}
    virtual CString GetChequeSelection() { return {}; }
    virtual CString GetChequeSelection2() { return {}; }

    // --- Pages on which a customer confirms who he is.
    virtual bool KYCSubmit() { return true; }
    virtual bool KYCNavigate(Text /*json*/) { return true; }
    virtual bool Alert(Text) { return true; }
    virtual bool BringToFront() { return true; }

protected:
    ~CHtmlExternal() = default;
};

// Arguments that are missing are empty, and those too many are dropped. Truth is "1" and "0".
std::vector<CString> GetExternalNames();
CString CallExternal(CHtmlExternal& external, const CString& name, const std::vector<CString>& arguments);
