/*
 * Keeps one headline and makes a page of it: a notice as long as there is no text, the article
 * once there is. Show, SetLook and OnRvNotify all end in Load, which builds the page anew from the
 * headline and the look. The two free functions at the end use none of this state and take the
 * window and the page or symbol they work on.
 */
#include "news/article/NewsHtml.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "menus/SymbolMenu.h"
#include "printing/PrintDialog.h"
#include "resources/texts/News.h"
#include "services/Standstill.h"
#include "symbols/SymbolResolution.h"

CNewsHtml::CNewsHtml() { SetbHandleLink(true); }

void CNewsHtml::SetLook(const ArticleLook& look)
{
    look_ = look;
    SetBkColor(look.ground);
    if (GetSafeHwnd()) Load();
}

void CNewsHtml::Show(HeadlinePtr headline)
{
    // The headline that is already shown does not load again. Two nulls do not count as the same:
    // the notice is then made anew.
    if (headline && headline_ && *headline == *headline_) return;
    headline_ = std::move(headline);
    Load();
}

void CNewsHtml::Load()
{
    // Emptied before any way out, so that article_ is empty whenever a notice stands on the page.
    // OnRvNotify relies on that.
    article_.clear();
    // Without a login there is none to choose, and the list beside it says why.
    if (!headline_) return SetHTML(MakeArticleNotice(look_, KYSIsLogin() ? CString(text::NoArticleYet) : CString()));
    const std::optional<CString> article = RvGetNewsDetail(headline_->provider, headline_->date, headline_->sequence);
    // No value means that the text is still on its way, an empty one that there is none.
    if (!article) return SetHTML(MakeArticleNotice(look_, GetWaitingText(text::ReadingArticle)));
    if (article->empty()) return SetHTML(MakeArticleNotice(look_, text::ArticleGone));
    // The only placeholder that a text from outside may have.
    article_ = Replace(*article, "[Kyro.HTMLSERVER]", KYSGetRvSInfo().html);
    SetHTML(MakeArticlePage(look_, MakeSymbolLinks(*headline_), article_));
}

bool CNewsHtml::OnRvNotify(const RvNotify& notify)
{
    const bool isMine = notify.code == RvCode::NewsDetail && headline_ && headline_->provider == notify.GetProvider() &&
                        headline_->date == notify.GetNewsDate() && headline_->sequence == notify.GetSequence();
    // A page without text also tries again when the system status changes, even if its article was
    // gone. The result stays false then.
    const bool waitsAnew = notify.code == RvCode::SystemStatus && headline_ && article_.empty(); // for something else
    if (isMine || waitsAnew) Load();
    return isMine;
}

void ShowArticleSymbolMenu(CMainFrame& frame, const CString& symbol)
{
    const std::optional<CString> id = LookUpTypedSymbol(symbol);
    if (!id) return;
    frame.SetMenuSymbol(*id);
    const CMenu menu = frame.GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(*id));
    if (!menu.IsEmpty()) menu.TrackPopupMenu(GetCursorPos(), frame);
}

void PrintArticlePage(CWnd& owner, CKYHtmlCtrl& page, const CString& title)
{
    // The owner can go while the dialog or MakePrint runs, so self is asked after both, before
    // owner is used again.
    const WndPtr<CWnd> self(&owner);
    CKYPrintDialog dialog(&owner, {});
    if (!dialog.AskToPrint() || !self) return;
    CPrintInfo info{.sheet = GetPrinterSettings().GetSheetSize()};
    const std::optional<CHtmlPrint> print = page.MakePrint(info.GetRoom().Size());
    if (!print || !self) return;
    info.pageCount = print->GetPageCount();
    PrintAndTell(owner, title, info.pageCount, [&](CDC& dc, int sheet) {
        info.page = sheet;
        DrawHeaderAndFooter(dc, info, title);
        ScaleToSheet(dc, info, 1);
        print->PrintPage(dc, sheet);
        return true;
    });
}
