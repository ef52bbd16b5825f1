// Whole tables of quotes for spreadsheets, and the window in which the customer gets his links. After InitExcelServer.
#pragma once

#include "core/Text.h"

class CWnd;
class IStockService;
class RvNotify;
struct QuoteReader;

void InitDDEServer(IStockService& stocks, const QuoteReader& reader);
void FiniDDEServer();
void OnDDEDSNotify(const RvNotify& notify);

// One row for each symbol, below the titles. Empty when nothing is served.
CString GetQuoteTableAddress(const std::vector<CString>& symbols, const std::vector<int>& fields);

// As a file or a link gives it to a spreadsheet.
CString WriteSheet(const std::vector<std::vector<CString>>& table);

// Lets the customer save a finished table, such as the values of a chart, in a file that spreadsheets open. The topic
// is the name that is offered. The owner may be gone afterwards.
void DDETA(CWnd* owner, const CString& topic, const std::vector<std::vector<CString>>& table);

// Offers the customer such a table, by its address or as a formula for each cell. Both lists are joined with ",", and
// may have empty entries.
void ddeQuoteSeltitle(CWnd* owner, const CString& symbols, const CString& fields);
