/*
 * Turns a LOGFONT into glyphs that are measured and drawn one character at a time. Equal LOGFONTs
 * share one Typeface through a table, and with it the glyphs already looked up. Measuring and
 * drawing both take characters off the text with TakeCharacter and ask Find for them, which looks
 * up each one once. Widths are whole pixels, so a text is as wide as the sum of its characters.
 */
#include "ui/Font.h"

#include "ui/inside/Typeface.h"

#include <QFontDatabase>
#include <QTextLayout>
#include <algorithm>
#include <map>

namespace
{
constexpr int kInterfaceHeight = 12;

// Faces that programs ask for by name, and what looks most like them. An installed face needs no likeness.
struct Likeness {
    const char* face;
    const char* likeness;
};
constexpr Likeness kLikenesses[] = {
    {"新細明體", "Noto Sans CJK TC"},
    {"微軟正黑體", "Noto Sans CJK TC"},
    {"標楷體", "Noto Serif CJK TC"},
    {"Verdana", "DejaVu Sans"},
    {"Marlett", "DejaVu Sans"},
};
constexpr const char* kChineseFace = "Noto Sans CJK SC"; // for all others, and for what a face lacks

// The signs of window buttons have a face of their own, under these letters.
constexpr const char* kSignFace = "Marlett";
constexpr char32_t ToSign(char32_t letter)
{
    switch (letter) {
    case U'0': return U'\u2581'; // minimise
    case U'2': return U'\u2750'; // restore
    case U'r': return U'\u2715'; // close
    default: return letter;
    }
}

// Every face has the room that ideographs, brackets and letters need, and one baseline: numbers and names stand side by
// side in different faces. What font files claim for themselves would waste up to a third of a line.
TEXTMETRIC MeasureLine(int pixels)
{
    // Both parts are rounded up: 12 pixels give an ascent of 12 (from 11.25) and a descent of 3
    // (from 2.76), so a line of 15 with 3 of internal leading.
    const int ascent = (15 * pixels + 15) / 16, descent = (23 * pixels + 99) / 100;
    return {.height = ascent + descent,
            .ascent = ascent,
            .descent = descent,
            .internalLeading = ascent + descent - pixels,
            .externalLeading = 0};
}

// A negative height is the pixel size itself, and 0 means the interface's size. A positive one is
// the height of the whole line, so the largest size that fits is sought: 15 tries 15, 14 and 13,
// whose lines are 19, 18 and 16 high, and ends at 12. The result is at least 1.
int GetPixelSize(int height)
{
    if (height <= 0) return height ? -height : kInterfaceHeight;
    int pixels = height;
    while (pixels > 1 && MeasureLine(pixels).height > height)
        --pixels;
    return pixels;
}

QFont ToToolkit(const LOGFONT& font)
{
    QStringList families;
    if (!font.face.empty()) families << QString::fromStdString(font.face);
    // The order matters, as the toolkit takes the first family it has: the face asked for, then
    // its likeness, then the Chinese one.
    for (const auto& [face, likeness] : kLikenesses) {
        if (font.face == face) families << likeness;
    }
    families << kChineseFace;

    // All that a desktop's settings could change is said here, so that a layout is the same everywhere.
    QFont result;
    result.setFamilies(families);
    result.setPixelSize(GetPixelSize(font.height));
    result.setWeight(static_cast<QFont::Weight>(font.weight > 0 ? font.weight : FW_NORMAL));
    result.setItalic(font.italic);
    result.setHintingPreference(QFont::PreferFullHinting);
    result.setStyleStrategy(static_cast<QFont::StyleStrategy>(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    result.setKerning(false);
    return result;
}

std::shared_ptr<const Typeface> FindTypeface(const LOGFONT& font)
{
    // Never ended: what it holds of the toolkit must not outlive it, and fonts may be static objects.
    static auto& known = *new std::map<LOGFONT, std::shared_ptr<const Typeface>>;
    auto& typeface = known[font];
    if (!typeface) typeface = std::make_shared<const Typeface>(font);
    return typeface;
}
} // namespace

// Takes one UTF-8 character off the front; the text must not be empty. The bytes E5 9C 8B give 5,
// then 0x15C, then U+570B. A stray or cut-off sequence gives U+FFFD and costs a single byte, so
// reading goes on with the next one and a loop over the text ends.
char32_t TakeCharacter(std::string_view& text)
{
    const auto byte = [&text](std::size_t at) { return static_cast<unsigned char>(text[at]); };
    const unsigned first = byte(0);
    std::size_t length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 0;
    char32_t character = length == 1 ? first : first & (0x7Fu >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if (i >= text.size() || (byte(i) & 0xC0) != 0x80) length = 0;
        else character = character << 6 | (byte(i) & 0x3Fu);
    }
    text.remove_prefix(std::max<std::size_t>(length, 1));
    return length ? character : U'\uFFFD';
}

Typeface::Drawn::Drawn(const LOGFONT& asked)
    : hasSigns(asked.face == kSignFace), font(ToToolkit(asked)),
      metrics(MeasureLine(font.pixelSize())), faces{QRawFont::fromFont(font)}
{
    // The line's metrics must be known before the first Find, because LookUp compares the ink with
    // ascent and descent.
    metrics.averageWidth = Find(U'x').width;
    metrics.maxWidth = std::max(Find(U'W').width, Find(U'國').width);

    // Numbers stand in columns.
    int widest = 0;
    for (char32_t digit = U'0'; digit <= U'9'; ++digit)
        widest = std::max(widest, Find(digit).width);
    // If "1" were 5 wide and "8" 7, both would now take 7. The loop above has looked the digits up
    // already, so Find will not overwrite these widths.
    for (char32_t digit = U'0'; digit <= U'9'; ++digit)
        ascii[digit].width = widest;
}

const Typeface::Glyph& Typeface::Drawn::Find(char32_t character)
{
    Glyph& glyph = character < ascii.size() ? ascii[character] : others[character];
    // A negative width marks a glyph not looked up yet. Zero is a valid answer and is not asked
    // for again.
    if (glyph.width < 0) glyph = LookUp(character);
    return glyph;
}

Typeface::Glyph Typeface::Drawn::LookUp(char32_t character)
{
    // Control characters take no room, and Draw passes over them.
    if (character < U' ') return {.width = 0};
    const char32_t shown = hasSigns ? ToSign(character) : character;
    const QString text = QString::fromUcs4(&shown, 1);
    Glyph glyph;
    if (faces.front().supportsCharacter(shown)) {
        glyph.index = faces.front().glyphIndexesForString(text).value(0);
    } else {
        // The face lacks this character, so a small layout is made to learn which font the toolkit
        // borrows it from.
        QTextLayout layout(text, font);
        layout.beginLayout();
        layout.createLine();
        layout.endLayout();
        const QList<QGlyphRun> runs = layout.glyphRuns();
        if (runs.empty()) return {.width = 0};
        const QRawFont lender = runs.front().rawFont();
        glyph.index = runs.front().glyphIndexes().value(0);
        glyph.face = static_cast<std::size_t>(std::ranges::find(faces, lender) - faces.begin());
        // With one face known, a new lender gets number 1 and is then put in that very place.
        // Later characters from it find it there.
        if (glyph.face == faces.size()) faces.push_back(lender);
    }
    QPointF advance;
    faces[glyph.face].advancesForGlyphIndexes(&glyph.index, &advance, 1);
    glyph.width = qRound(advance.x());
    const QRectF ink = faces[glyph.face].boundingRect(glyph.index);
    // Ink is measured from the baseline, with negative values above it. DrawLineOfText leaves the
    // clip alone only where every glyph keeps within its own cell.
    glyph.keepsWithin = ink.left() >= 0 && ink.right() <= glyph.width && ink.top() >= -metrics.ascent &&
                        ink.bottom() <= metrics.descent;
    return glyph;
}

Typeface::Drawn& Typeface::Get() const
{
    // Made at the first need and then kept, though the callers are const.
    if (!drawn_) drawn_.emplace(asked_);
    return *drawn_;
}

int Typeface::GetWidth(std::string_view text) const
{
    Drawn& drawn = Get();
    int width = 0;
    while (!text.empty())
        width += drawn.Find(TakeCharacter(text)).width;
    return width;
}

bool Typeface::KeepsWithin(std::string_view text) const
{
    Drawn& drawn = Get();
    while (!text.empty()) {
        if (!drawn.Find(TakeCharacter(text)).keepsWithin) return false;
    }
    return true;
}

// Places come from the widths of the measured typeface, times the scale, and not from this one's
// own. With measured widths of 7 and a scale of 1.5 the glyphs stand at 0, 11 and 21, so an
// enlarged text keeps its layout.
void Typeface::Draw(QPainter& painter, QPoint at, std::string_view text, const Typeface& measured, double scale) const
{
    Drawn& drawn = Get();
    std::size_t face = 0;
    int x = 0; // as it was measured
    const auto flush = [&] {
        if (drawn.indexes.empty()) return;
        drawn.run.setRawFont(drawn.faces[face]);
        // The run only points to these two arrays, so they may be cleared only after it is drawn.
        drawn.run.setRawData(drawn.indexes.data(), drawn.places.data(), static_cast<int>(drawn.indexes.size()));
        painter.drawGlyphRun(at, drawn.run);
        drawn.indexes.clear();
        drawn.places.clear();
    };
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        const Glyph& glyph = drawn.Find(character);
        if (glyph.width == 0) continue;
        // A run has one face, so what was gathered is drawn before the face changes.
        if (glyph.face != face) flush();
        face = glyph.face;
        drawn.indexes.push_back(glyph.index);
        drawn.places.emplace_back(std::round(x * scale), 0);
        x += &measured == this ? glyph.width : measured.GetWidth(character);
    }
    flush();
    // By now x is the width of the whole text. The line is 1 pixel thick below a height of 24, and
    // 2 from there to 47.
    if (asked_.underline)
        painter.fillRect(at.x(), at.y() + 1, qRound(x * scale), 1 + drawn.metrics.height / 24, painter.pen().color());
}

CFont::CFont() : CFont(LOGFONT{}) {}
CFont::CFont(const LOGFONT& font) : typeface_(FindTypeface(font)) {}
const LOGFONT& CFont::GetLogFont() const { return typeface_->GetLogFont(); }

// Takes the text as a single line: a line break in it adds neither width nor height.
CSize GetTextExtent(const CFont& font, std::string_view text)
{
    const Typeface& typeface = font.GetTypeface();
    return {typeface.GetWidth(text), typeface.GetMetrics().height};
}

TEXTMETRIC GetTextMetrics(const CFont& font) { return font.GetTypeface().GetMetrics(); }

std::vector<CString> GetFontFaces()
{
    std::vector<CString> faces;
    for (const QString& family : QFontDatabase::families()) {
        if (QFontDatabase::isScalable(family)) faces.push_back(family.toStdString());
    }
    std::ranges::sort(faces);
    return faces;
}
