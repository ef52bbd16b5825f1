// Where the links of former web services ("...aspx?A=..&B=..&C=..") lead now. The server's page map knows: a page that
// stays loaded, unseen, from the first such link on.
#pragma once

#include "kyUI/HtmlCtrl.h"
#include "kyUI/HtmlExternal.h"

class CRedirectUrlWnd : public CWnd, public CHtmlExternal
{
public:
    static bool IsFormerLink(const CString& address);
    // Waits some seconds at most, with messages going on. The address itself when the map has nothing for it.
    static CString ResolveRedirectUrl(const CString& address);

private:
    static CRedirectUrlWnd* Get();
    bool OnCreate() override;
    bool LoadPage(const CString& address);
    CString Ask(const CString& function, const std::vector<CString>& values)
    {
        return html_.CallAndWait(function, values);
    }

    CString GetValue(Text key, Text) override;
    bool OpenInBrowser(Text address) override;

    CKYHtmlCtrl html_;
    CString address_;
};
