// A news pane on paper: the headlines in sight, and the article.
#include "news/pane/NewsModeData.h"
#include "news/pane/NewsPaneWnd.h"

#include "draw/ColorSet.h"
#include "news/article/ArticlePage.h"
#include "printing/PrintInfo.h"

// A ticker is printed as it stands there.
std::optional<int> CNewsPaneWnd::GetPrintScale() const
{
    return marquee_.IsWindowVisible() ? std::nullopt : std::optional(1);
}

CString CNewsPaneWnd::MakePrintPage()
{
    CString page = "<table border=0>";
    if (GetTitleWnd().IsWindowVisible()) GetTitleWnd().AppendRowsHtml(page);
    page += "</table>";
    if (const HeadlinePtr shown = GetShownArticle())
        page += "<hr><h3>" + EscapeHtml(Trim(shown->title)) + "</h3>" + MakeSymbolLinks(*shown) +
                GetDetailWnd().GetPage().GetArticle();
    return page;
}

// The page is made for the paper, in its colors. To print it takes a moment, in which this window may end.
int CNewsPaneWnd::GetPrintPageCount(CSize room)
{
    constexpr int kPatience = 5000, kPrintId = 9084;
    if (!GetPrintScale()) return 1;
    CColorSet paper;
    paper.LoadScheme(kPaperScheme);
    const WndPtr<CNewsPaneWnd> self(this);
    CKYHtmlCtrl page;
    if (!page.Create(*this, kPrintId)) return 0;
    page.SetHTML(MakeArticlePage(MakeArticleLook(CModeFontSet(), paper, color::ArticleGround), {}, MakePrintPage()));
    std::optional<CHtmlPrint> print;
    if (page.WaitForDocComplete(kPatience)) print = page.MakePrint(room);
    page.DestroyWindow();
    if (!self || !print) return 0;
    print_ = std::make_unique<CHtmlPrint>(*print);
    return print_->GetPageCount();
}

void CNewsPaneWnd::PrintDraw(CDC& dc, int page)
{
    if (print_) print_->PrintPage(dc, page);
    else CPaneWnd::PrintDraw(dc, page);
}

void CNewsPaneWnd::OnPrintEnd() { print_.reset(); }
