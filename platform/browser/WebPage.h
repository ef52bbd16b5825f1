// A web page as the engine offers it. The engine runs each in a process of its own, so all answers come later.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Http.h"

#include <functional>
#include <optional>
#include <span>

class CBitmap;
class CWnd;

// Where the text stands that the program itself sets. No server has this name.
inline constexpr std::string_view kOwnTextAddress = "https://program.invalid/";

// Which pages are the program's own, and what they are told. All others get none of it.
struct WebTrust {
    std::function<bool(const CString& address)> isTrusted = [](const CString&) { return false; };
    std::function<HttpHeaders(const CString& address)> getHeaders = [](const CString&) { return HttpHeaders(); };
    std::function<HttpHeaders(const CString& address)> getCookies = [](const CString&) { return HttpHeaders(); };
    std::function<void(const CString& address)> openOutside = [](const CString&) {}; // a link to a new window
};

enum class WebFault { NotReached, Hangs, Died };
enum class LinkClick { Left, Double, Right }; // a double one comes after its two clicks

class IWebPageOwner
{
public:
    enum class Cause { Link, Form, Other };
    virtual bool OnNavigate(const CString& address, Cause cause) = 0; // of the whole page. False: it stays
    // The page has given way to that, or to its failure. One that turns out to be a file leaves the page as it is.
    virtual void OnLeft(const CString& address, Cause cause) = 0;
    virtual bool MaySave() = 0; // asked once for each file that the page gives
    virtual void OnFile(const CString& address, const CString& path, bool isSaved) = 0;
    virtual void OnNewWindow(const CString& address) = 0; // the user has clicked a link that asks for one
    virtual void OnLoaded(const CString& address) = 0;
    virtual void OnFault(WebFault fault) = 0;
    virtual void OnTitle(const CString& title) = 0;
    virtual void OnStatus(const CString& text) = 0;
    virtual void OnEventLink(const CString& text, LinkClick click) = 0; // one whose target is "ZelkEvent"
    // The stranger is the host of a page that is not the program's own, and empty where the engine names none.
    virtual bool OnQuestion(const CString& text, bool hasChoice, const std::optional<CString>& stranger) = 0;

    // The functions of "window.external", which trusted pages alone have, and a call of one. The page waits for it.
    virtual std::vector<CString> GetBridgeNames() const = 0;
    virtual CString OnBridgeCall(const CString& name, const std::vector<CString>& arguments) = 0;

protected:
    ~IWebPageOwner() = default;
};

// All of a page, cut into sheets.
class IWebSheets
{
public:
    virtual ~IWebSheets() = default;
    virtual int GetCount() const = 0;
    virtual CBitmap GetPicture(int sheet, CSize pixels) = 0; // from 1
};

class IWebPage
{
public:
    // It tells its owner nothing afterwards, and may be in a call to him.
    virtual ~IWebPage() = default;

    struct Post {
        HttpHeaders headers;
        CString body;
    };
    virtual void Load(const CString& address, const std::optional<Post>& post) = 0;
    enum class Scripts { Off, On };
    virtual void SetText(const CString& html, const CString& baseAddress, Scripts scripts) = 0;
    enum class Action { Reload, Stop, Copy, SelectAll };
    virtual void Do(Action action) = 0;
    virtual bool IsOfFormerSession() const = 0; // what comes next needs a new one

    // As the page's own script, or apart from it: that sees the same document, also while scripts are off.
    enum class World { Page, Apart };
    virtual void Run(const CString& script, World world, std::function<void(const CString& result)> done) = 0;
    virtual void Print(CSize points, std::function<void(std::shared_ptr<IWebSheets>)> done) = 0; // null: it failed

    virtual void ShowScrollBars(bool show) = 0;
    virtual void SetBackground(COLORREF color) = 0;
    virtual CString GetSelection() const = 0;
    virtual bool TakesText() const = 0; // one of its fields has the keyboard
};

class IWebEngine
{
public:
    virtual std::unique_ptr<IWebPage> MakePage(CWnd& window, IWebPageOwner& owner,
                                               const WebTrust& trust) = 0; // fills it
    virtual void ForgetSession() = 0;                                      // and whatever its pages have stored

protected:
    ~IWebEngine() = default;
};
