// For those who doubt what the library has kept of the feed's answers.
#pragma once

#include "core/Text.h"

#include <vector>

class CEvent;
struct TAData;

// False: that the library has none only means that the feed has not answered yet.
bool RvHaveCome(const std::vector<TAData>& figures);
bool RvHaveHeadlinesCome(const CString& provider, int date); // asks for them, as RvGetNewsHeadline does

// It is gone at once, and asked for by the next RvGetHtmlData.
void RvClearHtmlData(const CString& first, const CString& second, const CString& third);

// All quotes that somebody wants, and what their series may have missed. What is kept still serves.
void RvReloadQuotes();

// What is kept still serves; the feed is asked again, and an answer that differs is announced.
void RvReloadDataSet(const CString& id, int set);
void RvReloadFixPage(const CString& id, int page);
void RvReloadNews(const CString& provider); // its headlines and articles; empty: of all

// --- The tables, read anew because the customer wants it. These wait until that is done or `stop` is set, so they are
// for a thread of their own.
inline constexpr int kRefreshNews = 0x10000;
inline constexpr int kRefreshSystem = 0x20000; // price steps
inline constexpr int kRefreshExchanges = 0x80000;
inline constexpr int kRefreshGroups = 0x800000;
int RvRefreshSetting(int parts, const CEvent& stop); // those that were done
bool RvRefreshSymbol(int exchange, const CEvent& stop);
// Until this connection has read them all. False: they are not there in so many milliseconds.
bool RvAwaitTables(int patience, const CEvent& stop);
