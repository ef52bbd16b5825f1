// Fonts by the name of their face, and how much room a text takes. Each character has its own whole width, whatever
// stands beside it, so a text is exactly as wide as it was measured.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"

#include <compare>
#include <memory>
#include <string_view>
#include <vector>

inline constexpr int FW_NORMAL = 400;
inline constexpr int FW_BOLD = 700;

struct LOGFONT {
    CString face;   // a missing one is replaced by its likeness, an empty one by a face with Chinese characters
    int height = 0; // negative: of the characters; positive: of the line; 0: as the user interface
    int weight = FW_NORMAL;
    bool italic = false;
    bool underline = false;
    int escapement = 0; // of the line of text, in tenths of a degree against the clock
    friend auto operator<=>(const LOGFONT&, const LOGFONT&) = default;
};

struct TEXTMETRIC {
    int height; // of a line: ascent + descent
    int ascent;
    int descent;
    int internalLeading; // what the line is higher than the characters
    int externalLeading; // what to leave free between two lines
    int averageWidth;
    int maxWidth;
};

class Typeface;

class CFont
{
public:
    CFont(); // the user interface's
    explicit CFont(const LOGFONT& font);

    // As it was asked for, whichever face took its place.
    const LOGFONT& GetLogFont() const;
    friend bool operator==(const CFont&, const CFont&) = default;

    const Typeface& GetTypeface() const { return *typeface_; }

private:
    std::shared_ptr<const Typeface> typeface_;
};

CSize GetTextExtent(const CFont& font, std::string_view text);
TEXTMETRIC GetTextMetrics(const CFont& font);

// The outline faces that are installed, in the order of their names.
std::vector<CString> GetFontFaces();
