// What the program tells the customer in the corners of the screen: it slides in, takes no key and can be closed.
// Nothing is shown, nor kept for later, while a page fills the screen.
#pragma once

#include "core/Ids.h"
#include "ui/Wnd.h"

#include <map>
#include <set>

class CFrameMgr;
class CPopup;
class CTime;

// Of the brokerage, sent with the market data.
struct PushedMessage {
    CString source;
    CString title;
    CString text;
    CString address; // of a page that tells more; may be empty
};

// Something is wrong with the quotes, or is right again.
struct DataWarning {
    enum class Kind { Delay = 1, Gap = 2, Server = 3, Machine = 4 };
    Kind kind = Kind::Delay;
    int amount = 0; // seconds, or records that had to wait
    bool isRaised = true;
};

class CNotices
{
public:
    explicit CNotices(CFrameMgr& owner) : owner_(owner) {}

    // One of each kind at a time, and only for a customer who wants them.
    // He was logged out, and can come back by a click.
    void ShowLoginNotice(const CString& reason);
    // Goes by itself after a while.
    void ShowPlainNotice(TextId kind, const CString& text);
    // All messages that he has not read yet. The address may be empty; to follow it confirms them.
    void ShowSystemNotice(const CString& text, const CString& address, unsigned newest);

    // A newer version of the program is to be had, or half here already. The link is a command of the frame manager.
    void ShowUpdateNotice(const CString& version, const CString& text, TextId link, CommandId command);

    // Any number of them, one above the other.
    void ShowMessagePopup(const PushedMessage& message);
    // Several would cover his prices, so these show the newest, and below it those that he has not closed yet: what all
    // customers are told, and what is wrong with his files.
    void ShowAnnouncement(const PushedMessage& message, CTime time);
    void ShowFileTrouble(TextId file, const CString& text);
    // A line in the corner of a main window; what concerns this computer has a notice that says what to do.
    void ShowWarning(const DataWarning& warning);
    // They stand as a square in the status bar of each main window until the last one is over.
    bool HasSmallWarnings() const { return !smallWarnings_.empty(); }

    void OnPopupNotify(CPopup& popup, int item); // as the owner is told
    void CloseAll();

private:
    struct Notice {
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
    void ShowNotice(WndPtr<CPopup>& place, const Notice& notice);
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
    WndPtr<CPopup> banner_;
    WndPtr<CPopup> warning_;
    std::set<DataWarning::Kind> smallWarnings_;
    std::map<const CPopup*, CString> addresses_; // where their links lead
};
