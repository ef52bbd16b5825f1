// Messages whose body is HTML: risk warnings, notices, agreements.
#pragma once

#include "browser/RichText.h"
#include "kyUI/HtmlCtrl.h"
#include "ui/Dialog.h"

// A text needs no engine, so it is there at once. Its links open in the customer's browser.
class CHtmlMessageWnd : public CWnd
{
public:
    bool Create(CWnd& parent, int id, const CRect& rect = {});
    void SetHtmlText(const CString& html);
    void SetHtmlUrl(const CString& address);
    void SetScroll(bool show);
    CString GetWindowText() const override { return text_.GetWindowText(); } // of a text, without its markup

protected:
    bool OnCreate() override;
    void OnSize(CSize) override;

private:
    class CText : public CRichTextWnd
    {
        void OnLink(const CString& address) override;
    };

    CText text_;
    CKYHtmlCtrl page_;
};

class CHtmlMsgDlg : public CXTResizeDialog
{
public:
    struct Content {
        CString title; // empty: a risk warning
        CString html;
        CString address; // when there is no text
        CSize size;      // empty: the usual one
        // With it there is one button, which answers Ok. Otherwise "yes" answers Ok and "no" Cancel.
        std::optional<TextId> closeText;
        bool bringsToTop = false;
    };
    CHtmlMsgDlg(CWnd* owner, Content message);

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;

private:
    const Content message_;
    CHtmlMessageWnd body_;
};
