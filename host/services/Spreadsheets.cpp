/*
 * Gives quotes to spreadsheets in two ways, each a thin service around its own library. InitPos
 * starts the library with the stocks, OnNotify passes market data on to it and TermPre ends it.
 */
#include "services/Spreadsheets.h"

#include "ZelkRTD/QuoteFormula.h"
#include "base/UserFolders.h"
#include "kyDDE/QuoteLink.h"
#include "kyExcelAp/ExcelServer.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Services.h"

bool CMgrDDE::InitPos(CWnd&)
{
    InitExcelServer(GetUserSettings("Settings"));
    InitDDEServer(stocks_);
    return true;
}

// A wrong price is worse than none.
void CMgrDDE::Connect()
{
    // A taken port stops nothing here; the customer is only told.
    if (!IsExcelPortTaken()) return;
    GetFrameMgr()->GetNotices().ShowMessagePopup(
        {.source = text::TextNoticeKind, .title = text::Spreadsheets, .text = text::SheetPortTaken});
}

void CMgrDDE::TermPre()
{
    // Ended in the reverse order of InitPos.
    FiniDDEServer();
    FiniExcelServer();
}

void CMgrDDE::OnNotify(const RvNotify& notify) { OnDDEDSNotify(notify); }

bool CMgrRTD::InitPos(CWnd&)
{
    ZelkRTDInit(stocks_);
    return true;
}

void CMgrRTD::TermPre() { ZelkRTDFini(); }
void CMgrRTD::OnNotify(const RvNotify& notify) { OnZelkRTDNotify(notify); }
