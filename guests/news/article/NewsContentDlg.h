// The floating window of a main window in which articles are read: saved, printed, mailed, in letters of his size.
#pragma once

#include "bars/FloatDialogBar.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "kyUI/Buttons.h"
#include "news/article/MapiLib.h"
#include "news/article/NewsHtml.h"

// In the article window of the main window that this one stands in.
void ShowArticle(CWnd& from, const NewsHeadlineRec& headline);

class CNewsContentDlg : public CFloatDialogBar
{
public:
    explicit CNewsContentDlg(CMainFrame& owner);
    ~CNewsContentDlg() override;

    void ShowHeadline(const NewsHeadlineRec& headline);
    CNewsHtml& GetPage() { return page_; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnKeyDown(Key key) override;
    bool PreTranslateMessage(const Msg& msg) override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnBarClose() override {}

private:
    bool CreateBar();
    void ApplyLook();
    void ChangeFont(bool (CModeFontSet::*change)());
    void SaveAsHtml();
    int OnRvNotify(const RvNotify& notify) { return page_.OnRvNotify(notify); }
    void OnSymbolClick(const CString& symbol);
    void OpenSymbol(const CString& symbol);
    void OnSymbolMenu(const CString& symbol);
    void OnLink(const CString& address);
    bool HasArticle() const { return !page_.GetArticle().empty(); }

    static constexpr ControlId<CNewsHtml> kPage{9580};
    CMainFrame& owner_;
    CNewsHtml page_;
    CMapiLib mail_;
    std::array<CKYIconButton, 7> buttons_;
    CModeFontSet fonts_;
    CColorSet colors_;
};
