/*
 * Writes the style sheet of the program's pages by filling bracketed names in two templates.
 * BuildCssType paints twice, with the caller's colors and with those of the paper scheme inside a
 * print rule, so that a loaded page can be printed without a new sheet. Font sizes are filled in
 * last, over the whole text.
 */
#include "web/html/Style.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "kyUI/HtmlCtrl.h"
#include "printing/PrintInfo.h"

namespace
{
constexpr const char* kLayout = R"(
body, .t01, .tcalBody { font: [FONTSIZE_NORMAL]px sans-serif }
h3 { font-size: [FONTSIZE_LARGE]px; margin: 0.8em 0 0.3em }
small { font-size: [FONTSIZE_SMALL]px }
table { border-collapse: collapse; font-size: inherit; color: inherit; font-variant-numeric: tabular-nums }
th { font-weight: normal }
th, td { border: 1px solid; padding: 0.15em 0.7em; text-align: right; white-space: nowrap }
th:first-child, td:first-child, .tl { text-align: left }
.t10 { margin-top: 2em; text-align: center }
)";

constexpr const char* kPaint = R"(
html { color-scheme: [SCHEME] }
body, .t01, .tcalBody { background: [GROUND]; color: [TEXT] }
h3, .t10 { color: [TITLE] }
a[href] { color: [LINK] }
th { background: [HEADERGROUND]; color: [HEADERTEXT] }
th, td { border-color: [LINE] }
.tr { color: [RISE] }
.tg { color: [FALL] }
)";

// The ground and the scheme are missing here because Paint works them out from the slot that its
// caller names.
constexpr std::pair<const char*, color::Slot> kColors[] = {
    {"[TEXT]", color::Text},
    {"[TITLE]", color::Title},
    {"[LINK]", color::SymbolName},
    {"[HEADERGROUND]", color::HeaderGround},
    {"[HEADERTEXT]", color::HeaderText},
    {"[LINE]", color::GridLine},
    {"[RISE]", color::Rise},
    {"[FALL]", color::Fall},
};

CString Paint(const CColorSet& colors, color::Slot ground)
{
    const auto write = [&colors](color::Slot slot) {
        const COLORREF color = colors.GetColor(slot);
        // COLORREF keeps red in its lowest byte while CSS writes it first, hence one channel at a
        // time: RGB(255, 128, 0) becomes #ff8000.
        return Format("#%02x%02x%02x", GetRValue(color), GetGValue(color), GetBValue(color));
    };
    // Green adds most to brightness and stands for the whole color: a ground with green 20 under
    // text with green 220 is dark.
    const bool isDark = GetGValue(colors.GetColor(ground)) < GetGValue(colors.GetColor(color::Text));
    CString style = Replace(Replace(kPaint, "[SCHEME]", isDark ? "dark" : "light"), "[GROUND]", write(ground));
    for (const auto& [name, slot] : kColors)
        style = Replace(style, name, write(slot));
    return style;
}
} // namespace

CString BuildCssType(const CColorSet& colors, int fontSize)
{
    CColorSet paper;
    paper.LoadScheme(kPaperScheme);
    // The print rule has the same selectors as the first paint and must follow it, or the screen's
    // colors would win on paper.
    return FillFontSizes("<style>" + (kLayout + Paint(colors, color::Ground)) + "@media print {" +
                             Paint(paper, color::ArticleGround) + "}</style>",
                         fontSize);
}

CString FillFontSizes(CString text, int fontSize)
{
    int steps = 1;
    // The order of the names is the scale: LARGE is step 1, NORMAL 0, SMALL -1, and so down to
    // XXXSMALL at -4.
    for (const char* const name : {"LARGE", "NORMAL", "SMALL", "XSMALL", "XXSMALL", "XXXSMALL"})
        text = Replace(text, Format("[FONTSIZE_%s]", name), std::to_string(GetFontSizeStep(fontSize, steps--)));
    return text;
}

CString MakeNoticeBody(const CString& notice) { return "<body><P class=\"t10\">" + EscapeHtml(notice) + "</P></body>"; }
