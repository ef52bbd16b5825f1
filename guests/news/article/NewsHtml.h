// Shows the article of a headline. It says so while the article is on its way, and when it is gone.
#pragma once

#include "kyUI/HtmlCtrl.h"
#include "news/article/ArticlePage.h"
#include "news/store/HeadlineRowList.h"

class CMainFrame;
class RvNotify;

class CNewsHtml : public CKYHtmlCtrl
{
public:
    CNewsHtml();

    void SetLook(const ArticleLook& look);
    void Show(HeadlinePtr headline); // null: none
    const HeadlinePtr& GetHeadline() const { return headline_; }
    const CString& GetArticle() const { return article_; } // as it came; empty while there is none
    bool OnRvNotify(const RvNotify& notify);               // false: it does not concern this article

private:
    void Load();

    ArticleLook look_;
    HeadlinePtr headline_;
    CString article_;
};

// What articles offer, whichever window shows them.
void ShowArticleSymbolMenu(CMainFrame& frame, const CString& symbol);
void PrintArticlePage(CWnd& owner, CKYHtmlCtrl& page, const CString& title);
