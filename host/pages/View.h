// Shows a document by one content window, which it makes anew for each link that the window does not stay for.
#pragma once

#include "ui/Document.h"

class CChildViewWnd;
class CkyDoc;
class CListID;
class CPageLink;
class CViewPrinting;
class PageData;

// The name under which the run-time registry knows the window for this link, and for this page of it. Empty: none.
CString GetContentClass(const CPageLink& link, const PageData* page = nullptr);

class CkyView : public CView
{
public:
    CkyView();
    ~CkyView() override;

    CkyDoc& GetDocument() const;
    CChildViewWnd* GetContentWindow() const { return content_.get(); } // null when there is none

    void OnInitialUpdate() override;
    void OnActivateView(bool active) override;
    void LeaveContent(const CPageLink& next); // while the document still holds what it shows
    void LayOutContent();                     // after the page's tabs came or went

    CViewPrinting& GetPrinting() const { return *printing_; }

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    void OnSize(CSize) override { LayOutContent(); }
    void OnDestroy() override;
    void OnSetFocus() override;
    void OnDraw(CDC& dc) override;
    void OnEraseBkgnd(CDC&) override {}

private:
    bool CreateContent();
    CRect GetContentRect() const;
    void OnColorsChanged() { Invalidate(); }
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);

    const std::unique_ptr<CViewPrinting> printing_;
    std::unique_ptr<CChildViewWnd> content_;
    // A click in a pane may open another link: the objects around that pane must outlive the click.
    std::unique_ptr<CChildViewWnd> retiredContent_;
};
