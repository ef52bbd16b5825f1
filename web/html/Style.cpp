#include "web/html/Style.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "kyUI/HtmlCtrl.h"

namespace
{
constexpr const char* kStyle = R"(<style>
html { color-scheme: [SCHEME] }
body, .t01, .tcalBody { background: [GROUND]; color: [TEXT]; font: [FONTSIZE_NORMAL]px sans-serif }
h3 { color: [TITLE]; font-size: [FONTSIZE_LARGE]px; margin: 0.8em 0 0.3em }
small { font-size: [FONTSIZE_SMALL]px }
a[href] { color: [LINK] }
table { border-collapse: collapse; font-size: inherit; color: inherit; font-variant-numeric: tabular-nums }
th { background: [HEADERGROUND]; color: [HEADERTEXT]; font-weight: normal }
th, td { border: 1px solid [LINE]; padding: 0.15em 0.7em; text-align: right; white-space: nowrap }
th:first-child, td:first-child, .tl { text-align: left }
.tr { color: [RISE] }
.tg { color: [FALL] }
.t10 { color: [TITLE]; margin-top: 2em; text-align: center }
</style>)";

constexpr std::pair<const char*, color::Slot> kColors[] = {
    {"[GROUND]", color::Ground},
    {"[TEXT]", color::Text},
    {"[TITLE]", color::Title},
    {"[LINK]", color::SymbolName},
    {"[HEADERGROUND]", color::HeaderGround},
    {"[HEADERTEXT]", color::HeaderText},
    {"[LINE]", color::GridLine},
    {"[RISE]", color::Rise},
    {"[FALL]", color::Fall},
};
} // namespace

int GetSizeInUse(const CModeFontSet& fonts)
{
    const int size = fonts.GetFontSize() > 0 ? fonts.GetFontSize() : GetSysParam().fontSize;
    return size > 0 ? size : GetDefaultFontSizeForScreen();
}

CString BuildCssType(const CColorSet& colors, int fontSize)
{
    const bool isDark = GetGValue(colors.GetColor(color::Ground)) < GetGValue(colors.GetColor(color::Text));
    CString style = Replace(kStyle, "[SCHEME]", isDark ? "dark" : "light");
    for (const auto& [name, slot] : kColors) {
        const COLORREF color = colors.GetColor(slot);
        style = Replace(style, name, Format("#%02x%02x%02x", GetRValue(color), GetGValue(color), GetBValue(color)));
    }
    return FillFontSizes(style, fontSize);
}

CString FillFontSizes(CString text, int fontSize)
{
    int steps = 1;
    for (const char* const name : {"LARGE", "NORMAL", "SMALL", "XSMALL", "XXSMALL", "XXXSMALL"})
        text = Replace(text, Format("[FONTSIZE_%s]", name), std::to_string(GetFontSizeStep(fontSize, steps--)));
    return text;
}

CString MakeNoticeBody(const CString& notice) { return "<body><P class=\"t10\">" + EscapeHtml(notice) + "</P></body>"; }
