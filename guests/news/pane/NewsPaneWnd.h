// News in a place of a page: headlines, headlines with the article, or a ticker.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "news/pane/NewsMarqueeWnd.h"
#include "news/pane/NewsSplitWnd.h"
#include "news/store/NewsCage.h"
#include "panes/PaneWnd.h"

class CHtmlPrint;
class CNewsModeData;

class CNewsPaneWnd : public CPaneWnd
{
public:
    CNewsPaneWnd();
    ~CNewsPaneWnd() override;

    // --- For its parts.
    bool ShowsArticles() const; // in the pane itself
    void ShowDetail(bool show);
    enum class Show { Always, UnlessKept }; // while one is kept, moving through the headlines changes nothing
    void ShowArticle(const HeadlinePtr& headline, Show how);
    HeadlinePtr GetShownArticle() const; // null while none is shown
    void FocusArticle();
    void KeepSplitSizes(int top, int down);
    const std::vector<NewsProvider>& GetProviders() const { return cage_->GetProviders(); }

    CNewsTitleWnd& GetTitleWnd() { return split_.GetTitleWnd(); }
    CNewsDetailWnd& GetDetailWnd() { return split_.GetDetailWnd(); }
    CNewsMarqueeWnd& GetMarquee() { return marquee_; }

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void OnFontChanged() override;
    void ApplyModeSetting(const CModeData& changed) override;
    void OnSplitterTracking(bool tracking) override;
    CStockList* GetStockList() const override { return list_.get(); }
    bool WantsKeyMessage(const Msg& msg) const override;
    bool PreTranslateMessage(const Msg& msg) override;
    bool CopySelection() override;

    std::optional<int> GetPrintScale() const override;
    int GetPrintPageCount(CSize room) override;
    void PrintDraw(CDC& dc, int page) override;
    void OnPrintEnd() override;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override;
    void OnSetFocus() override;
    void OnContextMenu(CPoint onScreen) override;

private:
    CNewsModeData* GetSettings() const; // null once its tab has gone
    void ApplyLayout();
    void RunTicker();
    void Refresh();    // there are other headlines
    void ShowOthers(); // others are wanted
    void ReloadList();
    std::shared_ptr<const CHeadlineRowList> BuildHeadlines(CNewsModeData& settings);
    void ToggleTitle();
    bool HasTitle() const;
    bool HasSpeed(int index) const;
    void SetSpeed(int index);
    CString MakePrintPage();

    int OnRvNotify(const RvNotify& notify);
    void FollowList();
    void OnKysNews(const KYSNotify& notify);
    bool OnSetSymbolList(const CListID& list);
    void OnReload();

    const std::shared_ptr<CNewsCage> cage_ = CNewsCage::Get();
    std::shared_ptr<CStockList> list_; // while only its news are wanted
    CNewsSplitWnd split_{*this};
    CNewsMarqueeWnd marquee_;
    std::unique_ptr<CHtmlPrint> print_;
    bool isPageShown_ = true;
};
