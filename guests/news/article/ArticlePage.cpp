/*
 * Builds the HTML around a news article or a notice. The look is taken from the pane's fonts and
 * colours and becomes a style sheet; links to the symbols of a headline are made separately and
 * put before the text. Links of the article and of the symbols share one form, which
 * MakeArticlePage rewrites for the page control.
 */
#include "news/article/ArticlePage.h"

#include "RvProxy/RvTypes.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "kyUI/HtmlCtrl.h"
#include "resources/texts/News.h"
#include "symbols/SymbolResolution.h"
#include "symbols/SymbolTexts.h"

namespace
{
constexpr const char* kOwnStyle = "<DIV id=z-sjn>"; // an article that brings its own

CString ToHex(COLORREF color) { return Format("#%02x%02x%02x", GetRValue(color), GetGValue(color), GetBValue(color)); }

CString MakeStyle(const ArticleLook& look)
{
    // Filled by Format, so the order of the arguments must match, and a plain percent sign is
    // doubled.
    constexpr const char* kStyle = R"(<style type="text/css">
body, table { background: %s; color: %s; font-family: %s; font-size: %dpx; line-height: 140%% }
a { color: %s; text-decoration: none }
a:hover { text-decoration: underline }
</style>)";
    return Format(kStyle, ToHex(look.ground), ToHex(look.text), look.face, look.size, ToHex(look.link));
}

bool IsEmptyArticle(const CString& text) { return text.empty() || text == "<P>&nbsp;</P>"; }
} // namespace

ArticleLook MakeArticleLook(const CModeFontSet& fonts, const CColorSet& colors, color::Slot ground)
{
    const LOGFONT& font = fonts.GetFont(FontKind::Text).GetFont().GetLogFont();
    // A font height may be negative in a LOGFONT, but the style sheet needs a positive size: -16
    // becomes 16px.
    return {.ground = colors.GetColor(ground),
            .text = colors.GetColor(color::Text),
            .link = colors.GetColor(color::NewsLink),
            .face = font.face,
            .size = std::abs(font.height)};
}

CString MakeArticlePage(const ArticleLook& look, const CString& links, const CString& article)
{
    CString text = Trim(article);
    if (IsEmptyArticle(text)) text = text::NoArticleText;
    // With links in front, bare text gets a paragraph of its own, so that it does not run on in
    // their line.
    if (!links.empty() && !text.starts_with("<P>")) text = "<P>" + text + "</P>";
    // An article with its own style gets none from here, as the two would mix.
    const CString style = Find(text, kOwnStyle) < 0 ? MakeStyle(look) : CString();
    const CString body = Replace(links + " " + text, "href=ZelkEvent", "href=# target=ZelkEvent");
    return "<html><head>" + style + "</head><body>" + body + "</body></html>";
}

CString MakeArticleNotice(const ArticleLook& look, const CString& notice)
{
    // A notice is plain text and is escaped, unlike an article, which is already HTML.
    return "<html><head>" + MakeStyle(look) + "</head><body>" + EscapeHtml(notice) + "</body></html>";
}

CString MakeSymbolLinks(const NewsHeadlineRec& headline)
{
    CString links;
    for (const CString& id : headline.ids) {
        if (Find(id, ".") < 0 || !IsKnownSymbol(id)) continue;
        const CString code = StripExchangeSuffix(id);
        // The shown code is what a click reports, so it must lead back to the same symbol. 2330.TW
        // is shown as 2330 if that finds it again, otherwise in full.
        const CString shown = LookUpTypedSymbol(code) == id ? code : id;
        links += Format("<a href=ZelkEvent>%s</a> ", EscapeHtml(Format("%s(%s)", GetSymbolName(id), shown)));
    }
    return links.empty() ? links : CString(text::RelatedSymbols) + links;
}
