// A font as it is drawn: one whole width for each character, which measuring and drawing share.
#pragma once

#include "ui/Font.h"

#include <QFont>
#include <QGlyphRun>
#include <QPainter>
#include <QRawFont>
#include <array>
#include <optional>
#include <unordered_map>

// Takes the first character off a text. Each byte that is no UTF-8 counts as one unknown character.
char32_t TakeCharacter(std::string_view& text);

class Typeface
{
public:
    explicit Typeface(LOGFONT font) : asked_(std::move(font)) {}

    const LOGFONT& GetLogFont() const { return asked_; }
    const TEXTMETRIC& GetMetrics() const { return Get().metrics; }
    const QFont& GetToolkitFont() const { return Get().font; }
    int GetWidth(char32_t character) const { return Get().Find(character).width; }
    int GetWidth(std::string_view text) const;
    // Whether no ink leaves the room that the text was measured to take.
    bool KeepsWithin(std::string_view text) const;

    // From the left end of the baseline, in the painter's pen. Each character takes as many times the room that it was
    // measured to take.
    void Draw(QPainter& painter, QPoint at, std::string_view text, const Typeface& measured, double scale) const;

private:
    struct Glyph {
        std::uint32_t index = 0;
        int width = -1; // not looked up yet
        bool keepsWithin = true;
        std::size_t face = 0;
    };
    struct Drawn {
        explicit Drawn(const LOGFONT& asked);
        const Glyph& Find(char32_t character);
        Glyph LookUp(char32_t character);

        bool hasSigns;
        QFont font;
        TEXTMETRIC metrics;
        std::vector<QRawFont> faces; // the font's own, and those that lend it characters
        std::array<Glyph, 128> ascii;
        std::unordered_map<char32_t, Glyph> others;

        // Of the text being drawn.
        std::vector<std::uint32_t> indexes;
        std::vector<QPointF> places;
        QGlyphRun run;
    };
    Drawn& Get() const;

    LOGFONT asked_;
    // Made at the first use: a font may be a static object, older than the toolkit.
    mutable std::optional<Drawn> drawn_;
};
