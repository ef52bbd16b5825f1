#include "kyUI/ColorPopup.h"

#include "kyUI/Look.h"
#include "resources/texts/Controls.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kColumns = 8;
constexpr int kCell = 20;
constexpr int kMargin = 4;
constexpr COLORREF kBlack = RGB(0, 0, 0), kWhite = RGB(255, 255, 255), kRed = RGB(255, 0, 0), kGreen = RGB(0, 255, 0);
} // namespace

// Greys and seven hues, each from dark to light. On a light ground the dark half is the larger one.
std::vector<COLORREF> LoadSelectSymbolColors(int list)
{
    constexpr COLORREF kHues[] = {
        kRed, RGB(255, 128, 0), RGB(255, 255, 0), kGreen, RGB(0, 255, 255), RGB(0, 0, 255), RGB(255, 0, 255)};
    const int pureRow = list % 3 == 0 ? 3 : 5;
    std::vector<COLORREF> palette;
    for (int row = 0; row < kColumns; ++row) {
        palette.push_back(MixColors(kBlack, kWhite, 100 * row / (kColumns - 1)));
        for (const COLORREF hue : kHues)
            palette.push_back(row < pureRow ? MixColors(hue, kBlack, 15 * (pureRow - row))
                                            : MixColors(hue, kWhite, 20 * (row - pureRow)));
    }
    return palette;
}

void DrawSwatch(CDC& dc, const CRect& rect, COLORREF color)
{
    const auto [left, right] = color == kWhiteOrBlack ? std::pair(kWhite, kBlack)
                               : color == kRedOrGreen ? std::pair(kRed, kGreen)
                               : color == kGreenOrRed ? std::pair(kGreen, kRed)
                                                      : std::pair(color, color);
    dc.FillRect(rect, CBrush{right});
    dc.FillRect({rect.left, rect.top, rect.CenterPoint().x, rect.bottom}, CBrush{left});
    dc.FrameRect(rect, CBrush{kBlack});
}

CMyXTColorPopup* CMyXTColorPopup::Show(const CRect& cellOnScreen, CWnd& owner, ColorOffer offer)
{
    auto popup = std::make_unique<CMyXTColorPopup>();
    if (offer.palette.empty()) offer.palette = LoadSelectSymbolColors();
    const auto current = std::ranges::find(offer.palette, offer.current);
    if (current != offer.palette.end()) popup->pointed_ = static_cast<int>(current - offer.palette.begin());
    const int count = static_cast<int>(offer.palette.size());
    popup->cells_ = {.columns = kColumns, .count = count, .first = offer.standard ? -1 : 0};
    popup->offer_ = std::move(offer);
    const CSize size{kColumns * kCell + 2 * kMargin, popup->GetCellRect(count - 1).bottom + kMargin};
    return DropDown(std::move(popup), cellOnScreen, owner, size);
}

CRect CMyXTColorPopup::GetCellRect(int index) const
{
    const int first = offer_.standard ? kCell + kMargin : 0;
    if (index < 0) return CRect{0, 0, kColumns * kCell, offer_.standard ? kCell : 0}.Offset({kMargin, kMargin});
    return CRect{0, 0, kCell, kCell}.Offset(
        {kMargin + index % kColumns * kCell, kMargin + first + index / kColumns * kCell});
}

void CMyXTColorPopup::OnPaint()
{
    CPaintDC dc(*this);
    dc.SetBkMode(TRANSPARENT);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_WINDOW));
    dc.FrameRect(GetClientRect(), CBrush{GetSysColor(COLOR_BTNSHADOW)});
    if (pointed_) {
        dc.FillSolidRect(GetCellRect(*pointed_), GetSysColor(COLOR_HIGHLIGHT));
        dc.FillSolidRect(GetCellRect(*pointed_).Inflate(-2, -2), GetSysColor(COLOR_WINDOW));
    }
    for (int index = 0; index < std::ssize(offer_.palette); ++index)
        DrawSwatch(dc, GetCellRect(index).Inflate(-3, -3), offer_.palette[index]);
    if (!offer_.standard) return;
    const CRect line = GetCellRect(-1);
    DrawSwatch(dc, CRect{line.left, line.top, line.left + kCell, line.bottom}.Inflate(-3, -3), *offer_.standard);
    dc.DrawText(CString(text::DefaultColor), line, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
}

void CMyXTColorPopup::TellOwner(HWND owner, std::optional<int> chosen)
{
    if (!chosen) SendMessage(owner, CPN_SELENDCANCEL());
    else SendMessage(owner, CPN_SELENDOK(*chosen < 0 ? *offer_.standard : offer_.palette[*chosen]));
}
