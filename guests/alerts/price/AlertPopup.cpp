#include "alerts/price/AlertPopup.h"

#include "ZelkSymbolAlertData/AlertItem.h"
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

std::unique_ptr<CPopup> MakeAlertPopup(const ZelkSymbolAlertCenterDataItem& alert, const CString& value)
{
    constexpr int kHeight = 136, kLeft = 14, kRight = kNoticeWidth - kLeft;
    const CStaticKey symbol(alert.Symbol);
    const CString code(std::string_view(alert.Symbol).substr(0, alert.Symbol.rfind('.')));
    const int date = alert.TriggerDate, time = alert.TriggerTime; // it may stand there for days
    const CString heading = Format("%s  %02d/%02d %02d:%02d:%02d",
                                   CString(text::AlertHeading),
                                   date / 100 % 100,
                                   date % 100,
                                   time / 10'000,
                                   time / 100 % 100,
                                   time % 100);

    std::unique_ptr<CPopup> popup = MakeNotice(kAlertNotice, heading, kHeight, kPanel);
    popup->Add({.rect = {kLeft, 32, kRight, 54},
                .text = Format("%s %s", code, symbol.GetName()),
                .id = static_cast<int>(AlertLink::Symbol),
                .isLink = true,
                .color = kLink,
                .align = kLine,
                .font = CFont({.height = -16, .weight = FW_BOLD})});
    popup->Add({.rect = {kLeft, 58, kRight, 78}, .text = alert.SensorName, .align = kLine});
    popup->Add({.rect = {kLeft, 78, kRight, 98}, .text = Format(text::AlertNow, value), .align = kLine});
    if (COrderUtil::IsValidSymbol(alert.Symbol)) {
        popup->Add(MakeLink({kLeft, 104, 60, 124}, AlertLink::Buy, text::AlertBuy, kBuy));
        popup->Add(MakeLink({70, 104, 116, 124}, AlertLink::Sell, text::AlertSell, kSell));
    }
    popup->Add(MakeLink({200, 104, kRight, 124}, AlertLink::History, text::AlertOpenHistory));
    return popup;
}
