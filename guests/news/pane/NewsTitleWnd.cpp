/*
 * Puts a line above a list of headlines that tells how it is filtered, and turns clicks and keys
 * on the list into orders to the pane. ApplySettings stores that line in header_; whether it is
 * empty then decides height, drawing and HTML alike. Which article is open is asked of the pane;
 * only what the last click opened is remembered here.
 */
#include "news/pane/NewsTitleWnd.h"

#include "draw/ColorSet.h"
#include "kyUI/HtmlCtrl.h"
#include "news/pane/NewsModeData.h"
#include "news/pane/NewsPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/texts/News.h"
#include "resources/texts/Panes.h"
#include "ui/DC.h"

namespace
{
constexpr int kHeaderMargin = 4;

CString MakeHeader(const CNewsModeData& settings, const std::vector<NewsProvider>& providers)
{
    CString header;
    for (const NewsProvider& provider : providers) {
        const bool isChosen = std::ranges::count(settings.choice.providers, provider.code) > 0;
        // Chosen codes that no known provider bears add nothing, so a choice of such codes alone
        // reads as AllNews below.
        if (settings.choice.filtersProviders && isChosen) header += provider.name + "  ";
    }
    if (header.empty()) header = text::AllNews;
    if (settings.choice.filtersCategories) header += CString(text::OnlyCategoryNews);
    if (settings.filterSymbol) header += CString(text::OnlySymbolNews);
    return header;
}
} // namespace

void CNewsTitleWnd::ApplySettings(const CNewsModeData& settings)
{
    header_ = settings.showTitle ? MakeHeader(settings, pane_.GetProviders()) : CString();
    SetFonts(settings);
}

int CNewsTitleWnd::GetHeaderHeight() const
{
    // With a font 16 high the line takes 16 + 2 * 4 = 24; without text it takes no room.
    return header_.empty() ? 0 : GetFonts().GetFont(FontKind::Text, 1).GetHeight() + 2 * kHeaderMargin;
}

void CNewsTitleWnd::DrawHeader(CDC& dc) const
{
    if (header_.empty()) return;
    const CDCFontSelector font(dc, GetFonts().GetFont(FontKind::Text, 1).GetFont());
    const CColorText ink(dc, GetOwnerColorSet(*this).GetColor(color::Text));
    const CBkMode transparent(dc, TRANSPARENT);
    dc.DrawText(header_,
                {2, 0, GetClientRect().right, GetHeaderHeight()},
                DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CNewsTitleWnd::AppendRowsHtml(CString& page) const
{
    if (!header_.empty()) page += "<tr><td colspan=3>" + EscapeHtml(header_) + "</td></tr>";
    const CHeadlineCursor& cursor = GetList().cursor;
    // With top 20, page 10 and 25 rows this writes rows 20 to 24.
    for (int index = cursor.GetTop(); index < std::min(cursor.GetTop() + cursor.GetPage(), cursor.GetCount());
         ++index) {
        const HeadlinePtr headline = GetRows().GetRow(index);
        page += Format("<tr><td>%s</td><td>%s</td><td>%s</td></tr>",
                       index == cursor.GetSelected() ? "&gt;&gt;" : "",
                       FormatNewsTime(*headline),
                       EscapeHtml(Trim(headline->title)));
    }
}

// What is open already is closed by Enter or a double click.
void CNewsTitleWnd::OnOpenHeadline(const HeadlinePtr& headline, How how)
{
    pane_.ActivateFrame();
    if (!pane_.ShowsArticles()) return CHeadlineView::OnOpenHeadline(headline, how);
    const bool wasOpen = IsSame(pane_.GetShownArticle(), headline);
    if (how == How::Click) opened_ = wasOpen ? nullptr : headline; // by the first click of a double one
    // A double click comes after its first click. On a closed article that click opened it and set
    // opened_, so it stays; on an open one opened_ is null, which is not the same as any headline,
    // and the article closes.
    const bool closes = wasOpen && (how == How::Enter || (how == How::DoubleClick && !IsSame(opened_, headline)));
    if (closes) pane_.ShowDetail(false);
    else pane_.ShowArticle(headline, CNewsPaneWnd::Show::Always);
}

void CNewsTitleWnd::OnSelectHeadline() { pane_.ShowArticle(GetSelected(), CNewsPaneWnd::Show::UnlessKept); }

void CNewsTitleWnd::OnKeyDown(Key key)
{
    if (key.code == VK_SPACE) pane_.FocusArticle();
    else CHeadlineView::OnKeyDown(key);
}
