// The fonts that panes share: a face for texts and one for digits, in 15 sizes.
#pragma once

#include "ui/Font.h"

#include <array>

inline constexpr std::array kFontSizes = {10, 11, 12, 13, 14, 15, 16, 18, 20, 22, 24, 26, 28, 30, 32};

int GetDefaultFontSizeForScreen();
int GetFontSizeInUse(int own);            // 0: it has none of its own, and follows the system parameters
int GetFontSizeStep(int size, int steps); // stops at the ends; 0 when the size is none of ours
bool CanStepFontSize(int size, bool up);

// A font with the widths by which columns are reckoned.
class CFontRef
{
public:
    explicit CFontRef(const CFont& font = {});

    const CFont& GetFont() const { return font_; }
    int GetHeight() const { return height_; }
    int GetDigitWidth() const { return digitWidth_; }
    int GetChineseWidth() const { return chineseWidth_; } // of half a character, for texts counted by MbLength
    CSize GetTextExtent(std::string_view text) const { return ::GetTextExtent(font_, text); }

private:
    CFont font_;
    int height_;
    int digitWidth_;
    int chineseWidth_;
};

enum class FontKind { Text, Digits, BoldDigits };

// What a pane draws with. Empty faces and a size of 0 are as the system parameters say; set
// them again after those changed.
class CModeFontSet
{
public:
    int GetFontSize() const { return size_; }
    void SetFontSize(int size);
    void SetFontFaces(const CString& text, const CString& digits);

    // By a step of the table, or back to the usual size. False: it stays.
    bool IncreaseFontSize() { return Step(1); }
    bool DecreaseFontSize() { return Step(-1); }
    bool ResetFontSize();

    // Some steps larger than the pane's size, or smaller. Good until size or faces change.
    const CFontRef& GetFont(FontKind kind, int steps = 0) const;

private:
    bool Step(int steps);

    int size_ = 0;
    CString textFace_;
    CString digitFace_;
    mutable std::vector<std::pair<std::pair<FontKind, int>, std::unique_ptr<CFontRef>>> fonts_;
};
