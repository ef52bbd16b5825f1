// Shows a web page or an HTML text. The engine is loaded by the first of these, not by the window. Which pages get the
// script bridge, headers and cookies is decided below this class for all of them (browser/WebEngine.h). A page that
// cannot be reached, hangs or dies gives way to a message with a button that tries again.
#pragma once

#include "browser/WebPage.h"
#include "ui/Controls.h"
#include "ui/DialogKeys.h"
#include "ui/ScrollBar.h"

class CHtmlExternal;

// Notices to the parent. Those about clicks are posted, so that the parent may end the control in them.
inline constexpr Message<void()> HCN_ACTIVATED{1326};                        // the user pressed a button in it
inline constexpr Message<void(const CString& symbol)> HCN_SYMBOLCLICK{1327}; // on a link "name(symbol)"
inline constexpr Message<void(const CString& symbol)> HCN_SYMBOLDBLCLK{1330};
inline constexpr Message<void(const CString& symbol)> HCN_SYMBOLMENU{1328}; // with the right button; empty beside one
inline constexpr Message<void(const CString& address)> HCN_LINK{1329};      // an ordinary one
inline constexpr Message<void(const CString& text)> HCN_STATUSTEXT{102};
inline constexpr Message<void(const CString& title)> HCN_TITLE{113};
inline constexpr Message<void(const CString& address)> HCN_DOCUMENTCOMPLETE{259};

// A whole page on paper, as it stood.
class CHtmlPrint
{
public:
    CHtmlPrint(std::shared_ptr<IWebSheets> sheets, CSize room) : sheets_(std::move(sheets)), room_(room) {}
    int GetPageCount() const { return sheets_->GetCount(); }
    void PrintPage(CDC& dc, int page) const; // from 1, at the origin, in dots

private:
    std::shared_ptr<IWebSheets> sheets_;
    CSize room_;
};

class CKYHtmlCtrl : public CWnd, public ITakesDialogKeys, private IWebPageOwner
{
public:
    CKYHtmlCtrl();
    ~CKYHtmlCtrl() override;

    bool Create(CWnd& parent, int id, const CRect& rect = {});
    void SetHtmlExternal(CHtmlExternal* external) { external_ = external; } // before the page that is to have it

    // --- What it shows. Addresses are http, https or "about:blank".
    void Navigate(const CString& address, std::optional<IWebPage::Post> post = {});
    // Its scripts run only while there is an external object: without one, it may be text from outside.
    void SetHTML(const CString& html, const CString& baseAddress = {});
    void Refresh();
    void Stop() { Do(IWebPage::Action::Stop); }
    bool IsComplete() const { return isComplete_; }
    CString GetFaultText() const; // empty unless the message stands in place of the page

    // --- The page's script. Those that wait do so for some seconds at most, with messages going on: the control may be
    // gone afterwards. What is not there gives an empty text.
    void FireEvent(const CString& function, const std::vector<CString>& arguments = {});
    CString CallAndWait(const CString& function, const std::vector<CString>& arguments);
    bool WaitForDocComplete(int ms);

    // --- The document. The first two wait.
    CString GetHtmlBody();
    CString Evaluate(const CString& expression); // apart from the page's script
    void RunDocumentScript(const CString& script);
    // By id or name: the value of a field, the text of anything else. None: it keeps its class.
    void SetElementText(const CString& element, const CString& text, const std::optional<CString>& styleClass = {});
    CString GetSelection() const;
    void Copy() { Do(IWebPage::Action::Copy); }
    void SelectAll() { Do(IWebPage::Action::SelectAll); }
    void Scroll(ScrollCode code);
    std::optional<CHtmlPrint> MakePrint(CSize room); // in dots. It waits

    // --- Switches.
    void SetNoFocus(bool refuses) { refusesFocus_ = refuses; } // focus and keys stay with the parent
    void SetScroll(bool show);
    void SetBkColor(COLORREF color);                               // until a page has its own
    void SetbHandleLink(bool handles) { handlesLinks_ = handles; } // their notices come, and none is followed
    bool TakesDialogKey(const Key& key) const override;
    bool TakesText() const { return page_ && page_->TakesText(); } // one of the page's fields has the keyboard

protected:
    bool OnCreate() override;
    void OnDestroy() override { page_.reset(); }
    void OnSize(CSize size) override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnSetFocus() override;
    void OnRButtonUp(Keys keys, CPoint at) override;
    bool PreTranslateMessage(const Msg& msg) override;

private:
    class CFaultWnd;
    struct Text {
        CString html;
        CString baseAddress;
    };

    // What a page may still do by itself. The program gives it with each page that it loads, and he with each press or
    // key in it; a page that loads itself anew gets nothing.
    struct Allowance {
        int questions = 3;
        bool savesFile = true;
        int refusals = 0; // in a row
    };

    bool OnNavigate(const CString& address, Cause cause) override;
    void OnLeft(const CString& address, Cause cause) override;
    bool MaySave() override { return std::exchange(allowance_.savesFile, false); }
    void OnFile(const CString& address, const CString& path, bool isSaved) override;
    void OnNewWindow(const CString& address) override;
    void OnLoaded(const CString& address) override;
    void OnFault(WebFault fault) override;
    void OnTitle(const CString& title) override { NotifyParent(HCN_TITLE(title)); }
    void OnStatus(const CString& text) override { NotifyParent(HCN_STATUSTEXT(text)); }
    void OnEventLink(const CString& text, LinkClick click) override;
    bool OnQuestion(const CString& text, bool hasChoice, const std::optional<CString>& stranger) override;
    std::vector<CString> GetBridgeNames() const override;
    CString OnBridgeCall(const CString& name, const std::vector<CString>& arguments) override;

    void Load();
    void Do(IWebPage::Action action);
    void ShowFault(TextId text);
    CString RunAndWait(const CString& script, IWebPage::World world);
    void Later(std::function<void()> work);
    void OnLater(std::function<void()> work) { work(); }

    std::unique_ptr<IWebPage> page_; // none before the first page
    const std::unique_ptr<CFaultWnd> fault_;
    CHtmlExternal* external_ = nullptr;
    CString address_;                    // what it shows or tries to, unless that is a text
    std::optional<IWebPage::Post> post_; // only until it was sent: nothing is sent twice unasked
    std::optional<Text> text_;
    std::vector<CString> waitingScripts_; // for the document that is loading
    Allowance allowance_;
    bool isForeign_ = false; // it may go on from place to place, and never give way to the next page
    COLORREF background_ = RGB(255, 255, 255);
    bool isComplete_ = false;
    bool showsScrollBars_ = true;
    bool refusesFocus_ = false;
    bool handlesLinks_ = false;
};

// Of a text that is to stand in HTML as it is.
CString EscapeHtml(std::string_view text);
