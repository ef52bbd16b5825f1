// What all views with a browser share: the control, a font size that the customer steps, the colors, and printing.
// They hear WM_RVNOTIFY and WM_KYSNEWS.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/HtmlCtrl.h"
#include "pages/ChildViewWnd.h"

class CColorSet;
class CMainFrame;
class CModeData;

class CBrowserViewWnd : public CChildViewWnd
{
public:
    CBrowserViewWnd();
    ~CBrowserViewWnd() override;

    CKYHtmlCtrl& GetHtmlCtrl() { return html_; }
    const CKYHtmlCtrl& GetHtmlCtrl() const { return html_; }
    CString GetCssType() const;
    void ApplyModeFonts(const CModeData& settings); // of the pane that it stands in
    void ScrollByKey(const Key& key);

    bool BeginPrinting(CPrintInfo& info) override;
    void PrintDraw(CDC& dc, const CPrintInfo& info) override;
    void EndPrinting() override { print_.reset(); }
    // For a pane. The room is in dots. 0: there is no page, and the customer was told.
    int PreparePrint(CSize room);
    void PrintPage(CDC& dc, int page) const;

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    static constexpr ControlId<CKYHtmlCtrl> kHtml{6501};

    virtual void Layout() { html_.MoveWindow(GetClientRect()); }
    virtual void ApplyStyle() = 0;                // colors or fonts are others now
    virtual CString GetTextAbove() { return {}; } // it says on paper whose page this is
    // Only a page of the workspace's own takes the commands for its font; in a pane, the pane does.
    virtual bool FollowsFontSize() const { return GetDocument() != nullptr; }

    void ShowBody(const CString& body); // in the program's style
    const CModeFontSet& GetFonts() const { return fonts_; }
    int GetFontSize() const;
    const CColorSet& GetColors() const;
    CMainFrame& GetFrame();
    void SetViewTitle(const CString& title);

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnEraseBkgnd(CDC& dc) override;
    void OnKeyDown(Key key) override { ScrollByKey(key); }

private:
    bool StepThroughHistory(const Key& key);
    void Restyle();
    void OnUsualFontsChanged();
    void ChangeFont(bool (CModeFontSet::*change)());
    bool CanStepFont(bool up) const { return FollowsFontSize() && CanStepFontSize(GetFontSize(), up); }

    CKYHtmlCtrl html_;
    CModeFontSet fonts_;
    std::optional<CHtmlPrint> print_;
    CString printedText_; // above the page
};
