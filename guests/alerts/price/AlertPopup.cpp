/*
 * Builds the notice for one met alert: a heading with the time, the symbol, the condition, the
 * value and a row of links. Each link carries its AlertLink number as the item's id, and by that
 * number CKyAlertMgr::OnPopupNotify knows what was clicked.
 */
#include "alerts/price/AlertPopup.h"

#include "KyAlert/AlertList.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Alerts.h"

namespace
{
constexpr COLORREF kPanel = RGB(255, 252, 232);
constexpr COLORREF kLink = RGB(0, 61, 178), kBuy = RGB(200, 30, 30), kSell = RGB(0, 120, 40);
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS;

PopupItem MakeLink(const CRect& rect, AlertLink link, TextId text, COLORREF color = kLink)
{
    return {.rect = rect,
            .text = text,
            .id = static_cast<int>(link),
            .isLink = true,
            .color = color,
            .align = DT_SINGLELINE | DT_VCENTER};
}
} // namespace

std::unique_ptr<CPopup> MakeAlertPopup(const CString& symbol, const AlertCondition& alert)
{
    constexpr int kHeight = 136, kLeft = 14, kRight = kNoticeWidth - kLeft;
    // Drops what follows the last dot: "1234.AB" gives "1234". Without a dot, rfind returns npos
    // and substr keeps the whole symbol.
    const CString code(std::string_view(symbol).substr(0, symbol.rfind('.')));
    const CString heading = CString(text::AlertHeading) + "  " + alert.triggered; // it may stand there for days

    std::unique_ptr<CPopup> popup = MakeNotice(kAlertNotice, heading, kHeight, kPanel);
    popup->Add({.rect = {kLeft, 32, kRight, 54},
                .text = Format("%s %s", code, CStaticKey(symbol).GetName()),
                .id = static_cast<int>(AlertLink::Symbol),
                .isLink = true,
                .color = kLink,
                .align = kLine,
                .font = CFont({.height = -16, .weight = FW_BOLD})});
    popup->Add({.rect = {kLeft, 58, kRight, 78}, .text = GetAlertText(alert), .align = kLine});
    // The text was written when the alert was met, so it does not follow the market while the
    // notice stands.
    popup->Add({.rect = {kLeft, 78, kRight, 98}, .text = Format(text::AlertNow, alert.unread), .align = kLine});
    // Without these two links their place stays empty, as the history link has a fixed position.
    if (COrderUtil::IsValidSymbol(symbol)) {
        popup->Add(MakeLink({kLeft, 104, 60, 124}, AlertLink::Buy, text::AlertBuy, kBuy));
        popup->Add(MakeLink({70, 104, 116, 124}, AlertLink::Sell, text::AlertSell, kSell));
    }
    popup->Add(MakeLink({200, 104, kRight, 124}, AlertLink::History, text::AlertOpenHistory));
    return popup;
}
