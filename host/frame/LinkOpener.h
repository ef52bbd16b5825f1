// Whatever wants to show something hands its main window one text, the key: a command by its name, an address for the
// customer's browser, a link for the active workspace, or the path of a page's file.
#pragma once

#include "core/Text.h"
#include "frame/OpenOptions.h"
#include "ui/CmdTarget.h"

class CkyDoc;
class CMainFrame;

// Types of links beside those of the configuration's table.
namespace linktype
{
inline constexpr int Key = 50; // the argument is the key, with placeholders
inline constexpr int MyTrendPage = 51;
inline constexpr int MyAnalysisPage = 52;
inline constexpr int PlainKey = 62;
} // namespace linktype

class CLinkOpener : public CCmdTarget
{
public:
    explicit CLinkOpener(CMainFrame& frame);

    // False for what this program has no window or command for; menus leave such items out.
    bool CanOpenLink(const CString& key) const;
    // True for a command, which runs after the current message, and for a page that is shown now.
    bool OpenLink(const CString& key, OpenOptions options = {});
    // After the current message: for a pane, which the new page takes the place of.
    void PostLink(const CString& key, OpenOptions options = {});
    // An address that a stranger has written, as in an article: it opens a web page or nothing, whatever it contains.
    void PostWebLink(const CString& address);
    // The link of this type in the configuration, for a symbol or a list. Also after the current message.
    void OpenTypedLink(int type, const CString& argument);

    // True: the link is one for the customer's browser.
    bool OpenExternalLink(const CString& key) const;
    // In the active workspace. Null: it shows what it did.
    CkyDoc* OpenDocumentLink(const CString& key, OpenOptions options = {});
    // The message takes the key and the reason that was left last.
    void ShowOpenError(TextId message, const CString& key) const;

    // With the symbol and the list of the page that is shown, for a page that may go on with them.
    CString AppendPageContext(const CString& key) const;

private:
    CkyDoc* OpenPageDocument(const CString& key, OpenOptions options);
    void OnPostedLink(CString key, OpenOptions options) { OpenLink(key, options); }
    void OnPostedWebLink(CString address) { OpenDocumentLink(address); }
    CString FindLinkTitle(const CString& link);

    CMainFrame& frame_;
};
