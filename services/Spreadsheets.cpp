#include "services/Spreadsheets.h"

#include "RvProxy/Fields.h"
#include "ZelkRTD/QuoteFormula.h"
#include "base/UserFolders.h"
#include "draw/FieldColors.h"
#include "draw/Formats.h"
#include "draw/QuoteFields.h"
#include "kyDDE/QuoteLink.h"
#include "kyExcelAp/ExcelServer.h"
#include "kyExcelAp/LinkedQuotes.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Services.h"
#include "services/Front.h"

namespace
{
// As a quote table shows it. Volumes and amounts come without their units, or they would be texts for a spreadsheet.
// Trial matches have columns of their own: in those of trades no mark would tell them from one.
CString ReadCell(const CStockKey& key, int field)
{
    const bool isTrial = GetShownField(key, field) != field;
    const CQuoteFieldValue read = isTrial ? ReadTradedValue(key, field) : CalcFieldValue(key, field);
    const bool isAmount = IsVolumeField(field) || field == field::Turnover || field == field::OddTurnover;
    if (!isAmount || read.number == kNoReal) return read.text;
    CString number = Format("%.3f", read.number);
    TrimTrailingZeros(number);
    return number;
}

constexpr QuoteReader kReader{.read = ReadCell, .isText = IsTextField, .getLinkedIds = GetLinkedIDs};
} // namespace

bool CMgrDDE::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    InitExcelServer(GetUserSettings("Settings"));
    InitDDEServer(stocks_, kReader);
    return true;
}

// A wrong price is worse than none.
void CMgrDDE::Connect()
{
    if (!IsExcelPortTaken()) return;
    GetFront().Tell(
        PushedMessage{.source = text::TextNoticeKind, .title = text::Spreadsheets, .text = text::SheetPortTaken});
}

void CMgrDDE::TermPre()
{
    FiniDDEServer();
    FiniExcelServer();
}

void CMgrDDE::OnNotify(const RvNotify& notify) { OnDDEDSNotify(notify); }

bool CMgrRTD::InitPos(IFront&)
{
    ZelkRTDInit(stocks_, kReader);
    return true;
}

void CMgrRTD::TermPre() { ZelkRTDFini(); }
void CMgrRTD::OnNotify(const RvNotify& notify) { OnZelkRTDNotify(notify); }
