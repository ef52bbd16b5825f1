// The colours that a main window and all in it draw with: one of six schemes, and what the customer chose himself.
#pragma once

#include "core/Color.h"
#include "core/Ids.h"
#include "core/Text.h"
#include "resources/colors/Schemes.h"

#include <array>
#include <optional>

class CSymbolTableMgr;

inline constexpr int kSchemeCount = 6; // on black, blue and white ground, then the same three for projectors

COLORREF GetSchemeColor(color::Slot slot, int scheme); // black when there is no such colour, or no language library yet
COLORREF GetGroupNameColor(int scheme);                // of the symbols of a group, until the customer chooses another

// How the customer wants a field coloured. Any other value is the colour that he chose for it.
enum FieldColorRule : std::uint32_t {
    kColorByField = 0xFFFFFFFF,          // as its kind asks for
    kColorByPrice = 0xFFFFFFFE,          // as the last price
    kColorByPriceExchanged = 0xFFFFFFFD, // with the colours of rise and fall exchanged
};

class CColorSet
{
public:
    CColorSet() { LoadScheme(0); }

    // The customer's choice. An unknown scheme is the first one.
    void LoadScheme(int scheme);
    int GetKind() const { return kind_; }

    CursorId GetPaneCursorID() const; // the hand over a link, which stands out from the scheme's ground
    COLORREF GetColor(color::Slot slot) const { return (*colors_)[slot]; }

    // Pages that fill the screen show every price in the colour of the last one, and a last row that is cut off.
    void SetFillsScreen(bool fillsScreen) { fillsScreen_ = fillsScreen; }
    bool IsMainFrameStyle2() const { return fillsScreen_; }

    std::uint32_t GetFieldColorRule(int field) const;
    std::optional<COLORREF> GetChosenColor(int field) const; // none: its rule is no colour
    // What a rise or a fall of this field is drawn with.
    COLORREF GetRiseColor(int field) const { return GetColor(IsExchanged(field) ? color::Fall : color::Rise); }
    COLORREF GetFallColor(int field) const { return GetColor(IsExchanged(field) ? color::Rise : color::Fall); }
    bool IsExchanged(int field) const { return GetFieldColorRule(field) == kColorByPriceExchanged; }

    // Of a symbol's name: its group's as the customer chose it, and another one when he has no right to its data.
    COLORREF GetSymbolTextColor(const CString& symbol, const CSymbolTableMgr& table) const;

private:
    void Show(int scheme);

    const std::array<COLORREF, color::Count>* colors_ = nullptr;
    int kind_ = 0;
    bool fillsScreen_ = false;
};
