// A web page with the script bridge. As the content of a workspace it keeps the document's link, title and history in
// step with what the browser shows; anywhere else it has no document, and shows what it is told to.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "web/html/BrowserViewWnd.h"
#include "web/html/HtmlFeeds.h"

// To the main window: the page in front offers another menu beside itself.
inline constexpr Message<void()> WM_PAGEMENUCHANGED{0x6D0};

class CHtmlViewWnd : public CBrowserViewWnd, public CHtmlFeeds
{
public:
    CHtmlViewWnd();
    ~CHtmlViewWnd() override;

    // --- Navigation (HtmlViewWnd.cpp). The link may have placeholders; it takes no place in the history.
    void Navigate(const CString& link, const CString& symbol = {});
    void GoTo(const CString& link, const CString& symbol = {}); // as a click on a link would
    void FireScriptEvent(const CString& function, const std::vector<CString>& arguments = {}) override;
    bool IsPageHidden() const;
    void SetPageTitle(Text address, Text title) override; // from the page

    void InitialUpdate() override;
    bool StaysFor(const CPageLink& link) const override;
    CString GetSymbolText() const override { return context_.symbol; }
    bool CanAcceptSymbol(const CString& symbol) const override;
    bool AcceptsSymbolInput() const override;

    // --- The menu that a page offers beside itself (HtmlViewBridge.cpp).
    struct Menu {
        CString group = "-1";
        CString id = "-1";
        CString firstLevel;
        CString secondLevel;
        CString filter; // "token$value,...", for its commands
    };
    const Menu& GetMenu() const { return menu_; }
    void ExecMenuCommand(const CString& command);

    // --- The bridge (HtmlViewBridge.cpp).
    void SetPageContext(Text area, Text symbol, Text mode) override;
    void SetCommandSymbols(Text previous, Text next) override;
    void SetSymbolUrlMap(Text pairs) override;
    int SetPageOption(Text kind, Text value) override;
    void OnWriteLog(Text text) override;

    CString GetValue(Text key, Text parameter) override;
    CString GetClientSize() override;
    bool IsActivePane() override { return IsInActiveChild(); }
    void SetFrameValues(Text first, Text second, Text third) override;
    CString GetFrameValue(int index) override;
    void SetFrameNamedValue(Text name, Text value) override;
    CString GetFrameNamedValue(Text name) override;
    bool RegValueExists(Text path) override;

    CString FindSymbolQuery(Text kind) override;
    void AddSymbolsToGroup(Text symbols) override;
    void StartSymbolInput(Text text) override;
    void ShowSymbolMenu(Text symbol) override;
    CString GetSymbolTitle(Text symbol) override;
    CString GetSymbolLists() override;
    CString GetAccountHoldings(Text account) override;

    void OpenLinkByFlag(Text symbol, Text flag) override;
    void OpenTypedLink0(Text symbol) override;
    void OpenTypedLink52(Text symbol) override;
    void OpenTypedLink62(Text address) override;
    void OpenMenuUrl(Text parameter) override;
    bool OpenInBrowser(Text address) override;
    bool DownloadFile(Text, Text address) override;

    void SelectMenu(Text group, Text menu) override;
    void SetMenuText1(Text text) override;
    void SetMenuText2(Text text) override;
    void SetMenuFilter(Text text) override { menu_.filter = text; }

protected:
    // What the page has told about itself. It ends with the page.
    struct Context {
        CString title;
        CString area;
        CString symbol;
        CString mode;
        CString previousSymbol;
        CString nextSymbol;
        std::map<CString, CString> paths; // of a symbol's page, by its exchange
        bool followsStyle = false;
    };

    virtual bool OpenSymbol(const CString& symbol);
    virtual CString ToDocumentLink(const CString& address) const;
    virtual void OnReload();
    virtual int OnRvNotify(const RvNotify& notify);
    virtual void OnKysNews(const KYSNotify& notify);
    virtual bool IsAlwaysStyled() const { return false; }    // also before the page says that it follows the style
    virtual bool HidesWhileLoading() const { return false; } // the former page must not pass for the next one
    void ShowNotice(const CString& notice);                  // in place of a page
    CString GetMenuUrl(int type);
    const CString& GetAddress() const { return address_; } // as the browser has it; empty while it shows a notice
    bool IsWorn() const { return navigations_ >= kMostNavigations; } // a new window frees what the engine has gathered

    void OnBeforeNavigate(Text address) override;
    void OnDocumentComplete(Text address) override;
    void ApplyStyle() override;
    bool FollowsFontSize() const override;
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnSetFocus() override { GetHtmlCtrl().SetFocus(); }

private:
    class CCover;

    static constexpr int kMostNavigations = 500;
    // Posted: a page must not wait for a menu.
    static constexpr Message<void(CString symbol, CPoint onScreen)> WM_TRACKSYMBOLMENU{0x530};

    void Load(const CString& address);
    void Resolve(CString address, int navigation);
    void Record(const CString& address);
    void LeaveCustomer();
    void NavigateAgain();
    void OnTitle(const CString& title);
    void OnStatusText(const CString& text);
    void ShowInOwnPage(int linkType);
    void TrackSymbolMenu(CString symbol, CPoint onScreen);
    void AskForMenu();

    const std::unique_ptr<CCover> cover_;
    std::pair<CString, CString> wanted_; // the last link, with its placeholders, and the symbol
    CString address_;
    CString notice_;
    Context context_;
    Menu menu_;
    int navigations_ = 0;
    bool awaitsCustomer_ = false;
    bool isSettled_ = false; // the page has arrived: the next address is a new entry of the history, and no redirection
};

// What any page of the program may ask about program and customer. The parameter is a symbol.
CString GetProgramValue(const CString& key, const CString& parameter = {});
bool IsSymbolAuthorized(const CString& symbol);
// A link of the configuration that takes a first value, and then the symbol's type and sub-type.
CString FillSymbolLink(const CString& pattern, const CString& first, const CString& symbol);
