// The article below the headlines of a pane: its title, buttons to close, keep and mail it, and the text.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/Buttons.h"
#include "news/article/MapiLib.h"
#include "news/article/NewsHtml.h"

class CModeData;
class CNewsPaneWnd;

class CNewsDetailWnd : public CWnd
{
public:
    explicit CNewsDetailWnd(CNewsPaneWnd& pane);
    ~CNewsDetailWnd() override;

    void ApplySettings(const CModeData& settings);
    void ShowHeadline(const HeadlinePtr& headline);
    // Read by the pane's ShowArticle: with Show::UnlessKept, an article that is kept and shown is
    // not replaced.
    bool IsPinned() const { return keep_.GetCheck(); }
    CNewsHtml& GetPage() { return page_; }

    // The page is created with this id and its notifications are bound by it, so both must use the
    // same one.
    static constexpr ControlId<CNewsHtml> kPage{9081};

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    // OnPaint fills the whole client area, and erasing first would make it flicker.
    void OnEraseBkgnd(CDC&) override {}
    // The ground of the title depends on the focus, so gaining or losing it needs a new painting.
    void OnSetFocus() override { Invalidate(); }
    void OnKillFocus() override { Invalidate(); }
    void OnKeyDown(Key key) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    CRect GetTitleRect() const;
    void Layout();
    void ApplyLook();
    void OnActivated();
    void OnSymbolClick(const CString& symbol);
    void OpenSymbol(const CString& symbol);
    void OnSymbolMenu(const CString& symbol);
    void OnLink(const CString& address);

    // The pane owns this window through its splitter, so the reference holds as long as the window
    // does.
    CNewsPaneWnd& pane_;
    CModeFontSet fonts_;
    // Also the holder of the headline shown.
    CNewsHtml page_;
    CVariantButton close_;
    CKYTwoStateBtn keep_;
    CKYIconButton mail_;
    CMapiLib mailer_;
};
