// What the program tells the customer in the corners of the screen: it slides in, takes no key and can be closed.
// Nothing is shown, nor kept for later, while a page fills the screen, but for an answer to what he has just done.
#pragma once

#include "services/Front.h"

#include <map>
#include <set>

class CFrameMgr;
class CPopup;

class CNotices
{
public:
    explicit CNotices(CFrameMgr& owner) : owner_(owner) {}

    // The first three only for a customer who wants them.
    void Show(const PlainNotice& notice);
    void Withdraw(TextId kind); // a plain one that he can see no reason for any more
    void Show(const LogoutNotice& notice);
    void Show(const SystemNotice& notice);
    void Show(const PushedMessage& message);
    // Several would cover his prices, so these show the newest, and below it those that he has not closed yet: what all
    // customers are told, and what is wrong with his files.
    void Show(const ServerMessage& message);
    void Show(const FileNotice& notice);
    // A line in the corner of a main window; what concerns this computer has a notice that says what to do.
    void Show(const DataWarning& warning);
    // A newer version of the program is to be had, or half here already. The link is a command of the frame manager.
    // Only for a customer who wants notices.
    void ShowUpdateNotice(const CString& version, const CString& text, TextId link, CommandId command);

    // They stand as a square in the status bar of each main window until the last one is over.
    bool HasSmallWarnings() const { return !smallWarnings_.empty(); }

    void OnPopupNotify(CPopup& popup, int item); // as the owner is told
    void CloseAll();

private:
    struct Sheet {
        CString heading;
        CString text;
        TextId link;       // 0: none
        CommandId command; // what the link does
        int duration = 0;  // 0: it stays
    };
    struct Gathered {
        WndPtr<CPopup> popup;
        CString text; // all that it says
    };
    bool IsSuppressed() const;
    void ShowNotice(WndPtr<CPopup>& place, const Sheet& sheet);
    bool IsNotice(const CPopup& popup) const;
    CPopup& ShowMessage(std::unique_ptr<CPopup> popup, const CString& text, const CString& address);
    void ShowWithEarlier(Gathered& shown, std::unique_ptr<CPopup> popup, const PushedMessage& message,
                         const CString& heading);
    void ShowInStatusBars(const DataWarning& warning);
    void ShowWarningBanner(const DataWarning& warning);
    void ShowWarningPopup(const DataWarning& warning);

    CFrameMgr& owner_;
    std::map<int, WndPtr<CPopup>> notices_; // by the text that names their kind
    WndPtr<CPopup> messages_;
    unsigned newestMessage_ = 0; // of those
    Gathered announcements_;
    Gathered fileTroubles_;
    std::vector<CString> troubledFiles_; // their names stand at its top, or he would see that of the newest alone
    WndPtr<CPopup> banner_;
    WndPtr<CPopup> warning_;
    std::set<DataWarning::Kind> smallWarnings_;
    std::map<const CPopup*, CString> addresses_; // where their links lead
};
