// The line above an option chain: its product, the quotes of spot and future, and for spreads what is bought and how
// far the strikes lie apart. Boxes and buttons are the pane's children and tell the pane; this class fills and places
// them.
#pragma once

#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "market/options/OptionTable.h"

#include <array>

class CModeFontSet;

class COptionStrip
{
public:
    static constexpr ControlId<CKYCustomizeComboBox> kProductBox{1325};
    static constexpr ControlId<CKYCustomizeComboBox> kUnderlyingBox{1326};
    static constexpr ControlId<CKYCustomizeComboBox> kGapBox{1327};
    static constexpr int kFirstStrategyButton = 1106;
    static constexpr int kBoxArrow = 32; // beside a box's text

    // All three must outlive it.
    COptionStrip(const COptionModeData& settings, const OptionReferences& references, const CModeFontSet& fonts)
        : settings_(settings), references_(references), fonts_(fonts)
    {
    }
    bool Create(CWnd& pane);
    void ApplyFonts();
    void ApplyColors(const CColorSet& colors);

    // --- What there is to choose
    void FillProductCombo(const CString& product);
    void FillUnderlyingCombo(const CString& product);
    void ShowStrategy();
    CString GetProduct() const; // that was chosen; empty: none
    CString GetUnderlying() const;
    int GetGap() const { return gapBox_.GetCurSel() + 1; }

    // --- Where it stands
    void LayoutStrip(const CRect& place, bool isTrial);
    const CRect& GetRect() const { return rect_; }
    void Draw(CDC& dc, const CColorSet& colors) const;

    // --- The names of spot and future can be clicked.
    enum class Name { None, Spot, Underlying };
    Name FindNameAt(CPoint at) const;
    CString GetNameSymbol(Name name) const;
    bool SetHot(Name name) { return std::exchange(hotName_, name) != name; } // true: it looks different now

private:
    void PlaceBox(CKYCustomizeComboBox& box, CRect& room, bool isShown);
    CRect PlaceQuote(const CString& symbol, CRect& room) const;
    void LayoutSpreadControls(CRect& room);

    const COptionModeData& settings_;
    const OptionReferences& references_;
    const CModeFontSet& fonts_;

    CKYCustomizeComboBox productBox_;
    CKYCustomizeComboBox underlyingBox_;
    CKYCustomizeComboBox gapBox_;
    std::array<CKYTwoStateTextBtn, 4> strategyButtons_; // calls or puts, for a rise or for a fall
    std::vector<CString> products_;
    std::vector<CString> underlyings_; // both side by side with the items of their boxes

    CRect rect_;
    CRect spot_;
    CRect underlying_;
    CRect notice_;
    CRect gapLabel_;
    Name hotName_ = Name::None;
};

void FillBox(CComboBox& box, const std::vector<CString>& texts, int chosen);
void ApplyBoxColors(CKYCustomizeComboBox& box, const CColorSet& colors);
