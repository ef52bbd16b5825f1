// A news pane on paper: the headlines in sight, and the article.
#include "news/pane/NewsModeData.h"
#include "news/pane/NewsPaneWnd.h"

#include "draw/ColorSet.h"
#include "news/article/ArticlePage.h"
#include "printing/PrintInfo.h"

CString CNewsPaneWnd::MakePrintPage() const
{
    constexpr int kMost = 60; // headlines on a sheet
    CString page = "<table border=0>";
    for (int index = 0; index < std::min(headlines_->GetCount(), kMost); ++index) {
        const HeadlinePtr headline = headlines_->GetRow(index);
        page += Format("<tr><td>%s</td><td>%s</td></tr>", FormatNewsTime(*headline), EscapeHtml(Trim(headline->title)));
    }
    page += "</table>";
    const HeadlinePtr shown = GetShownArticle();
    if (!shown) return page;
    const CString& article = const_cast<CNewsSplitWnd&>(split_).GetDetailWnd().GetPage().GetArticle();
    return page + "<hr><h3>" + EscapeHtml(Trim(shown->title)) + "</h3>" + article;
}

// The page is made for the paper, in its colors. To print it takes a moment, in which this window may end.
int CNewsPaneWnd::GetPrintPageCount(CSize room)
{
    constexpr int kPatience = 5000, kPrintId = 9084;
    CColorSet paper;
    paper.LoadScheme(kPaperScheme);
    const WndPtr<CNewsPaneWnd> self(this);
    CKYHtmlCtrl page;
    if (!page.Create(*this, kPrintId)) return 0;
    page.SetHTML(MakeArticlePage(MakeArticleLook(CModeFontSet(), paper, color::Ground), {}, MakePrintPage()));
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
}

void CNewsPaneWnd::OnPrintEnd() { print_.reset(); }
