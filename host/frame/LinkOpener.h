// Whatever wants to show something hands its main window one text, the key: a command by its name, an address for the
// customer's browser, a link for the active workspace, or the path of a page's file.
#pragma once

#include "core/Text.h"
#include "frame/OpenOptions.h"

class CMainFrame;

class CLinkOpener
{
public:
    explicit CLinkOpener(CMainFrame& frame) : frame_(frame) {}

    // False for what this program has no window or command for; menus leave such items out.
    bool CanOpenLink(const CString& key) const;
    // True for a command, which runs after the current message, and for a page that is shown now.
    bool OpenLink(const CString& key, OpenOptions options = {});
    // True: the link is one for the customer's browser.
    bool OpenExternalLink(const CString& key) const;

private:
    CMainFrame& frame_;
};
