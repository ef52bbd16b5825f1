// A small palette that drops down from a cell or a button.
#pragma once

#include "core/Color.h"
#include "kyUI/DropDownGrid.h"

// To its owner, exactly one of them.
inline constexpr Message<void(COLORREF color)> CPN_SELENDOK{10028};
inline constexpr Message<void()> CPN_SELENDCANCEL{10029};

// Values of a palette that are no color, but two: as the price rises or falls, and the like.
inline constexpr COLORREF kWhiteOrBlack{0xFFFFFFFF};
inline constexpr COLORREF kRedOrGreen{0xFFFFFFFE};
inline constexpr COLORREF kGreenOrRed{0xFFFFFFFD};
void DrawSwatch(CDC& dc, const CRect& rect, COLORREF color); // with its black frame

// 64 colors for the schemes on black (0), blue (1) or white ground (2).
std::vector<COLORREF> LoadSelectSymbolColors(int list = 0);

struct ColorOffer {
    std::vector<COLORREF> palette; // empty: those for a black ground
    COLORREF current;
    std::optional<COLORREF> standard; // offered by its name, above the others
};

class CMyXTColorPopup : public CDropDownGrid
{
public:
    // Null when it cannot be shown.
    static CMyXTColorPopup* Show(const CRect& cellOnScreen, CWnd& owner, ColorOffer offer);

    CRect GetCellRect(int index) const override; // -1: the standard color

protected:
    void OnPaint() override;
    void TellOwner(HWND owner, std::optional<int> chosen) override;

private:
    ColorOffer offer_;
};
