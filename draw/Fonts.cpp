#include "draw/Fonts.h"

#include "base/SysParam.h"
#include "resources/texts/Panes.h"
#include "ui/Screen.h"

namespace
{
// From these sizes on a face is bold.
constexpr int kBoldText = 18, kBoldDigits = 10;

int GetWidestDigit(const CFont& font)
{
    int widest = 0;
    for (char digit = '0'; digit <= '9'; ++digit)
        widest = std::max(widest, GetTextExtent(font, {&digit, 1}).cx);
    return widest;
}

// Its place in the table.
int FindSize(int size)
{
    const auto found = std::ranges::find(kFontSizes, GetFontSizeInUse(size));
    return found == kFontSizes.end() ? -1 : static_cast<int>(found - kFontSizes.begin());
}

int GetMeanWidth(const CFont& font, std::string_view sample, int length)
{
    return (GetTextExtent(font, sample).cx + length - 1) / length;
}
} // namespace

int GetDefaultFontSizeForScreen()
{
    const int width = GetSystemMetrics(SM_CXSCREEN);
    return width < 1024 ? 14 : width == 1024 ? 15 : 16;
}

int GetFontSizeInUse(int own)
{
    if (own > 0) return own;
    const int chosen = GetSysParam().fontSize;
    return chosen > 0 ? chosen : GetDefaultFontSizeForScreen();
}

int GetFontSizeStep(int size, int steps)
{
    const int at = FindSize(size);
    return at < 0 ? 0 : kFontSizes[std::clamp<int>(at + steps, 0, std::ssize(kFontSizes) - 1)];
}

bool CanStepFontSize(int size, bool up)
{
    return FindSize(size) >= 0 && GetFontSizeInUse(size) != (up ? kFontSizes.back() : kFontSizes.front());
}

CFontRef::CFontRef(const CFont& font)
    : font_(font), height_(GetTextMetrics(font).height), digitWidth_(GetWidestDigit(font)),
      chineseWidth_(GetMeanWidth(font, "國國國國", 8))
{
}

void CModeFontSet::SetFontSize(int size)
{
    size_ = size;
    fonts_.clear();
}

void CModeFontSet::SetFontFaces(const CString& text, const CString& digits)
{
    textFace_ = text;
    digitFace_ = digits;
    fonts_.clear();
}

bool CModeFontSet::Step(int steps)
{
    const int size = GetFontSizeStep(size_, steps);
    if (size == 0 || size == size_) return false;
    SetFontSize(size);
    return true;
}

bool CModeFontSet::ResetFontSize()
{
    if (size_ == 0) return false;
    SetFontSize(0);
    return true;
}

const CFontRef& CModeFontSet::GetFont(FontKind kind, int steps) const
{
    const std::pair wanted{kind, steps};
    const auto found = std::ranges::find(fonts_, wanted, [](const auto& entry) { return entry.first; });
    if (found != fonts_.end()) return *found->second;

    const auto choose = [](const CString& own, const CString& customers, TextId usual) {
        return !own.empty() ? own : !customers.empty() ? customers : CString(usual);
    };
    const bool isText = kind == FontKind::Text;
    const int own = GetFontSizeInUse(size_);
    const int size = steps == 0 ? own : std::max(GetFontSizeStep(own, steps), kFontSizes.front());
    const bool isBold = kind == FontKind::BoldDigits || size >= (isText ? kBoldText : kBoldDigits);
    const CFont font({.face = isText ? choose(textFace_, GetSysParam().textFont, text::TextFont)
                                     : choose(digitFace_, GetSysParam().digitFont, text::NumberFont),
                      .height = -size,
                      .weight = isBold ? FW_BOLD : FW_NORMAL});
    return *fonts_.emplace_back(wanted, std::make_unique<CFontRef>(font)).second;
}
