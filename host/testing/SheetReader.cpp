/*
 * Fetches an address on a worker thread while the caller goes on handling messages, so that the
 * program can answer meanwhile, and splits the reply into cells.
 */
#include "testing/SheetReader.h"

#include "core/Thread.h"
#include "ui/Wait.h"

HttpReply ReadSheet(const CString& address)
{
    HttpReply reply;
    const CWorkerThread client([&](const CEvent&) { reply = CHttpClient().Send({.address = address}); });
    WaitWithMessages({client.GetEnded()}, kForever);
    return reply;
}

std::vector<std::vector<CString>> ReadSheetRows(const CString& address)
{
    std::vector<std::vector<CString>> rows;
    // Drops the outer quotation marks, then splits at those between cells: "a","b" gives a and b.
    for (const CString& row : Split(Trim(ReadSheet(address).body), "\r\n"))
        rows.push_back(Split(row.substr(1, row.size() - 2), "\",\""));
    return rows;
}
