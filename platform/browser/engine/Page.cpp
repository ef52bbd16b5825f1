/*
 * Stands between the toolkit's web page and the IWebPageOwner. A navigation begins in Load, in
 * SetText or in the page itself, passes acceptNavigationRequest and ends in OnLoadingChanged or
 * SaveFile. Meanwhile requested_ and leaving_ keep what was asked for and why, so that late news
 * of the former page is not taken for the new one's. Two scripts put into the documents answer
 * back through prompts, which javaScriptPrompt sorts into page events and bridge calls.
 */
#include "engine/Page.h"

#include "core/Certificate.h"

#include <QAuthenticator>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QNetworkCookie>
#include <QPointer>
#include <QTimer>
#include <QWebEngineCertificateError>
#include <QWebEngineCookieStore>
#include <QWebEngineDownloadRequest>
#include <QWebEngineHistory>
#include <QWebEngineHttpRequest>
#include <QWebEngineLoadingInfo>
#include <QWebEngineNewWindowRequest>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>
#include <QWebEngineSettings>
#include <QWebEngineUrlRequestInterceptor>

namespace
{
// A prompt is the one way in which a page can wait for the program, and the engine tells whose it is.
constexpr const char* kBridgeScript = R"((function () {
    const ask = window.prompt.bind(window);
    const names = ask('\x01names', '');
    if (!names) return;
    const external = {};
    for (const name of names.split(','))
        external[name] = (...values) => ask('\x01call', JSON.stringify([name, ...values.map(v => String(v ?? ''))]));
    Object.defineProperty(window, 'external', {value: external});
})();)";

// JavaScript reads the \x01 here, as the string is raw. It is the same character as the \1 in
// javaScriptPrompt, where C++ would take the c and a of "\x01call" for further hex digits. The
// listeners run in the capture phase, before those of the link itself. A right click is told
// without a link too, with empty text; the other clicks need one.
constexpr const char* kWatchScript = R"(prompt('\x01arrived', location.href);
addEventListener('load', () => prompt('\x01complete', ''));
for (const kind of ['click', 'dblclick', 'contextmenu'])
    document.addEventListener(kind, event => {
        const link = event.target.closest && event.target.closest('a[target="ZelkEvent"]');
        if (!event.isTrusted || (!link && kind !== 'contextmenu')) return;
        if (link) event.preventDefault();
        prompt('\x01' + kind, link ? link.textContent : '');
    }, true);)";

CString ToText(const QUrl& address) { return address.toString(QUrl::FullyEncoded).toStdString(); }
bool IsOnWeb(const QUrl& address) { return address.scheme() == "http" || address.scheme() == "https"; }
// A web address needs a host, while "about" passes without one.
bool IsAddress(const QUrl& address)
{
    return address.isValid() && ((IsOnWeb(address) && !address.host().isEmpty()) || address.scheme() == "about");
}
// A port that is not written counts as -1, so it differs from the same port written out.
bool IsSameServer(const QUrl& a, const QUrl& b)
{
    return a.scheme() == b.scheme() && a.host() == b.host() && a.port() == b.port();
}

// A server may suggest a path, which could lead anywhere. It has a say in the name alone.
void KeepInFolder(QWebEngineDownloadRequest& file, const QDir& folder)
{
    if (QDir(file.downloadDirectory()) == folder) return;
    // fileName() drops all folders: "../../x/report.pdf" becomes "report.pdf".
    const QString name = QFileInfo(file.suggestedFileName()).fileName();
    QString unused = name;
    // If "report.pdf" exists, "2 report.pdf" is tried, then "3 report.pdf", so no file of his is
    // overwritten.
    for (int i = 2; folder.exists(unused); ++i)
        unused = QString::number(i) + " " + name;
    file.setDownloadDirectory(folder.path());
    file.setDownloadFileName(unused);
}
} // namespace

// For whole pages alone: what they fetch has the cookies, and could be sent on to anybody. A form that a foreign page
// sends must not pass for the customer's own.
class Page::Interceptor : public QWebEngineUrlRequestInterceptor
{
public:
    // The page is the parent and deletes this object, so the reference lasts as long as it is
    // needed.
    explicit Interceptor(Page& page) : QWebEngineUrlRequestInterceptor(&page), page_(page) {}

    void interceptRequest(QWebEngineUrlRequestInfo& request) override
    {
        if (request.resourceType() != QWebEngineUrlRequestInfo::ResourceTypeMainFrame) return;
        if (!IsOnWeb(request.requestUrl())) return;
        page_.asked_.append(request.requestUrl());
        if (page_.asked_.size() > kMostAsked) page_.asked_.removeFirst();
        // Own is what the program loaded, or what a trusted page began. A GET gets the headers
        // either way; a POST from elsewhere goes out without them.
        const bool isOwn = page_.isLedByProgram_ || page_.IsTrusted(request.initiator());
        if (request.requestMethod() != "GET" && !isOwn) return;
        for (const auto& [name, value] : page_.trust_.getHeaders(ToText(request.requestUrl())))
            request.setHttpHeader(QByteArray::fromStdString(name), QByteArray::fromStdString(value));
    }

private:
    static constexpr int kMostAsked = 100; // a page may go on for days
    Page& page_;
};

Page::Page(QWebEngineProfile& profile, QObject& parent, IWebPageOwner& owner, const WebTrust& trust)
    : QWebEnginePage(&profile, &parent), owner_(&owner), trust_(trust)
{
    setUrlRequestInterceptor(new Interceptor(*this));
    // A failed load then shows no page of the engine's own, and is told as a fault in
    // OnLoadingChanged.
    settings()->setAttribute(QWebEngineSettings::ErrorPageEnabled, false);
    settings()->setAttribute(QWebEngineSettings::NavigateOnDropEnabled, false);
    settings()->setUnknownUrlSchemePolicy(QWebEngineSettings::DisallowUnknownUrlSchemes);
    AddScripts();

    connect(this, &Page::loadingChanged, this, &Page::OnLoadingChanged);
    connect(this, &Page::titleChanged, this, [this](const QString& title) {
        if (owner_) owner_->OnTitle(title.toStdString());
    });
    // The address is empty when the pointer leaves the link, and the owner gets that as well.
    connect(this, &Page::linkHovered, this, [this](const QString& address) {
        if (owner_) owner_->OnStatus(address.toStdString());
    });
    // The request is not opened here, so no second window appears; the owner just learns the
    // address, and not of windows that a script opens unasked.
    connect(this, &Page::newWindowRequested, this, [this](QWebEngineNewWindowRequest& request) {
        const QUrl address = request.requestedUrl();
        if (owner_ && request.isUserInitiated() && IsOnWeb(address)) owner_->OnNewWindow(ToText(address));
    });
    connect(this, &Page::renderProcessTerminated, this, [this](RenderProcessTerminationStatus status) {
        if (owner_ && status != NormalTerminationStatus) owner_->OnFault(WebFault::Died);
    });
    // Or the engine would ask again and again without a password.
    connect(this, &Page::authenticationRequired, this, [](const QUrl&, QAuthenticator* login) { *login = {}; });
    // The first certificate of the chain is the server's. An error is forgiven if that one equals
    // the program's loopback certificate, and the load is refused otherwise.
    connect(this, &Page::certificateError, this, [](QWebEngineCertificateError error) {
        const QList<QSslCertificate> chain = error.certificateChain();
        const QByteArray own = QByteArray::fromStdString(GetLoopbackCertificate().certificate);
        if (!chain.empty() && chain.front() == QSslCertificate(own)) error.acceptCertificate();
        else error.rejectCertificate();
    });
}

void Page::AddScripts()
{
    // The bridge must be in the page's own world, or its scripts would not see window.external.
    // The watcher stays in a world apart and in the main frame, since the arrival of a frame is
    // not that of the page.
    for (const auto& [source, world] : {std::pair(kBridgeScript, QWebEngineScript::MainWorld),
                                        std::pair(kWatchScript, QWebEngineScript::ApplicationWorld)}) {
        QWebEngineScript script;
        script.setSourceCode(source);
        script.setWorldId(world);
        // At creation, so that window.external is there before the page's own scripts use it.
        script.setInjectionPoint(QWebEngineScript::DocumentCreation);
        script.setRunsOnSubFrames(world == QWebEngineScript::MainWorld);
        scripts().insert(script);
    }
}

// --- Navigation

void Page::Load(const QUrl& address, const std::optional<IWebPage::Post>& post)
{
    // SetText may have turned scripts off for the text before.
    settings()->setAttribute(QWebEngineSettings::JavascriptEnabled, true);
    leaving_.reset();
    awaitsText_ = false;
    // A text still waiting for its turn would otherwise replace the page that is asked for now.
    nextText_ = {};
    if (!IsAddress(address)) { // of which the engine would say nothing
        triggerAction(Stop);
        if (owner_) owner_->OnFault(WebFault::NotReached);
        return;
    }
    SetCookies(address);
    requested_ = address;
    // From here until TellLeft, IsBeingLeft can tell the former page from this one.
    leaving_ = IWebPageOwner::Cause::Other;
    QWebEngineHttpRequest request(address, post ? QWebEngineHttpRequest::Post : QWebEngineHttpRequest::Get);
    if (post) {
        request.setPostData(QByteArray::fromStdString(post->body));
        for (const auto& [name, value] : post->headers)
            request.setHeader(QByteArray::fromStdString(name), QByteArray::fromStdString(value));
    }
    load(request);
}

// One after the other: the engine does not say which of two texts it has loaded, and whatever is written into the
// second one would be lost with the first.
void Page::SetText(const QString& html, const QUrl& base, IWebPage::Scripts scripts)
{
    if (isTextLoading_) {
        // One place to wait: a third text replaces the second, which is then never shown. The
        // values are copied, as the caller's are gone by then.
        nextText_ = [=, this] { SetText(html, base, scripts); };
        return;
    }
    isTextLoading_ = true;
    leaving_.reset();
    settings()->setAttribute(QWebEngineSettings::JavascriptEnabled, scripts == IWebPage::Scripts::On);
    // setHtml navigates to a "data" address, which acceptNavigationRequest lets through once for
    // this flag. It must be set before the call.
    awaitsText_ = true;
    awaitsServer_ = false;
    textBase_ = base;
    setHtml(html, base);
}

void Page::ShowNextText()
{
    // Cleared first, or SetText would put the text back in the queue. The exchange empties
    // nextText_ before the call for the same reason: OnLoadingChanged would show it again.
    isTextLoading_ = false;
    if (const auto show = std::exchange(nextText_, {})) show();
}

// Called from Load and again for each main-frame navigation that is accepted, so links and
// redirections find their cookies too.
void Page::SetCookies(const QUrl& address)
{
    if (!IsOnWeb(address)) return;
    for (const auto& [name, value] : trust_.getCookies(ToText(address))) {
        QNetworkCookie cookie(QByteArray::fromStdString(name), QByteArray::fromStdString(value));
        cookie.setPath("/");
        // A secure cookie would not be sent over plain http.
        cookie.setSecure(address.scheme() == "https");
        cookie.setSameSitePolicy(QNetworkCookie::SameSite::Lax); // without a word, new ones go with foreign forms too
        profile()->cookieStore()->setCookie(cookie, address);
    }
}

bool Page::acceptNavigationRequest(const QUrl& address, NavigationType type, bool isMainFrame)
{
    const bool isText = address.scheme() == "data";
    // Frames are decided by scheme alone, and the owner is not asked.
    if (!isMainFrame) return IsOnWeb(address) || isText || address.scheme() == "about";
    // Either the text that SetText has announced, used up by this one answer, or a reload of the
    // text that stands. A page cannot lead itself to a "data" address.
    if (isText) return std::exchange(awaitsText_, false) || (type == NavigationTypeReload && !textBase_.isEmpty());
    if (!owner_ || (!IsOnWeb(address) && address.scheme() != "about")) return false;

    // The engine would carry headers and body along to whatever server a redirection names.
    if (type == NavigationTypeRedirect && IsTrusted(requested_) && !IsSameServer(requested_, address)) {
        requested_.clear();
        // Load starts another navigation, so it waits until this one has its answer.
        QTimer::singleShot(0, this, [this, address] { Load(address, {}); });
        return false;
    }
    using Cause = IWebPageOwner::Cause;
    const Cause cause = type == NavigationTypeLinkClicked     ? Cause::Link
                        : type == NavigationTypeFormSubmitted ? Cause::Form
                                                              : Cause::Other;
    // Asked before anything is changed: after a no, requested_ and leaving_ still describe the
    // state before.
    if (!owner_->OnNavigate(ToText(address), cause)) return false;
    // A redirection keeps the value of the navigation it belongs to. Typed is what the toolkit
    // calls a load by the program.
    if (type != NavigationTypeRedirect) isLedByProgram_ = type == NavigationTypeTyped;
    requested_ = address;
    leaving_ = cause;
    awaitsServer_ = IsOnWeb(address);
    // Empty means that a page from an address stands, not a text; TellLoaded, MayCall and the
    // reload above go by this.
    textBase_.clear();
    SetCookies(address);
    return true;
}

// The page that stood before goes on arriving until the one that was asked for is there.
bool Page::IsBeingLeft(const QUrl& address) const
{
    return leaving_ && !address.matches(requested_, QUrl::RemoveUserInfo | QUrl::RemoveFragment);
}

void Page::TellLeft()
{
    // Both the arrival prompt and the end of loading come here; the first takes the cause out, so
    // the owner hears of it once. It is taken before the call, in which he may begin another
    // navigation.
    const std::optional<IWebPageOwner::Cause> cause = std::exchange(leaving_, {});
    if (cause && owner_) owner_->OnLeft(ToText(requested_), *cause);
}

// Among his others, as any browser does.
void Page::SaveFile(QWebEngineDownloadRequest& file)
{
    // What was asked for is a file, so the page is not left after all and OnLeft must not follow.
    leaving_.reset();
    awaitsServer_ = false;
    // Its end of loading was held back in OnLoadingChanged while it seemed to be on its way out.
    if (std::exchange(isOvertaken_, false)) TellLoaded(); // the page that stays
    if (!owner_ || !owner_->MaySave()) return;
    // Folder and name can be set only until the file is accepted. One that is not accepted is
    // cancelled by the engine.
    KeepInFolder(file, profile()->downloadPath());
    connect(&file, &QWebEngineDownloadRequest::isFinishedChanged, this, [this, &file] {
        // A cancelled or broken download also finishes, and is told with false.
        const bool isSaved = file.state() == QWebEngineDownloadRequest::DownloadCompleted;
        const QString path = file.downloadDirectory() + "/" + file.downloadFileName();
        if (owner_) owner_->OnFile(ToText(file.url()), path.toStdString(), isSaved);
    });
    file.accept();
}

void Page::OnLoadingChanged(const QWebEngineLoadingInfo& loading)
{
    constexpr int kAborted = -3; // by another navigation, or by a refusal above
    if (!owner_) return;
    const bool isGood = loading.status() == QWebEngineLoadingInfo::LoadSucceededStatus;
    // Set anew at each change: true if a page has loaded well while another address is awaited.
    isOvertaken_ = isGood && IsBeingLeft(loading.url());
    if (loading.status() == QWebEngineLoadingInfo::LoadStartedStatus) return;
    // The end of the first text is not told to the owner, as the next replaces it at once. That
    // begins after this signal, not within it.
    if (nextText_) return QTimer::singleShot(0, this, &Page::ShowNextText);
    if (awaitsText_) return; // the former page's end
    isTextLoading_ = false;
    // Its report waits for SaveFile or the page's own "complete"; a new start of loading drops it.
    if (isOvertaken_) return;
    if (isGood) {
        awaitsServer_ = false;
        history()->clear(); // the program keeps its own
        // Left comes before loaded. If the arrival prompt has told it already, this does nothing.
        TellLeft();
        TellLoaded();
    } else if (loading.status() == QWebEngineLoadingInfo::LoadFailedStatus && loading.errorCode() != kAborted) {
        TellLeft();
        // Looked at again, because TellLeft has just called the owner, who may have let go of the
        // page.
        if (owner_) owner_->OnFault(WebFault::NotReached);
    }
}

void Page::TellLoaded()
{
    // A text has no address of its own, so its base is not passed off as one.
    if (owner_) owner_->OnLoaded(textBase_.isEmpty() ? ToText(url()) : "about:blank");
}

// --- Calls of the page

bool Page::IsTrusted(const QUrl& address) const { return IsOnWeb(address) && trust_.isTrusted(ToText(address)); }

// A frame of a trusted server is not trusted within a foreign page, which could steer it.
bool Page::MayCall(const QUrl& origin) const
{
    // The program's text counts as its own under the base address it was given, though no server
    // stands behind that. A frame in it may also come from a trusted server.
    if (!textBase_.isEmpty()) return IsSameServer(origin, textBase_) || IsTrusted(origin);
    return IsTrusted(origin) && IsTrusted(url());
}

bool Page::Ask(const QUrl& origin, const QString& text, bool hasChoice)
{
    if (!owner_) return false;
    std::optional<CString> stranger;
    // Left unset for the program's own pages, which is how the owner tells them from a stranger
    // with an empty host.
    if (!MayCall(origin)) stranger = origin.host(QUrl::FullyEncoded).toStdString();
    // The page may be deleted while the owner has the question open, and the count may then no
    // longer be touched. It is a count, not a flag, because calls can nest.
    const QPointer<Page> self(this);
    ++calls_;
    const bool answer = owner_->OnQuestion(text.toStdString(), hasChoice, stranger);
    if (self) --calls_;
    return answer;
}

// A page has no say in whether he leaves it. The engine asks that in the page's name, with a text of its own.
bool Page::javaScriptConfirm(const QUrl& origin, const QString& text)
{
    static const QString mayLeave =
        tr("Are you sure you want to leave this page? Changes that you made may not be saved.");
    // The engine's question gets its yes here without reaching the owner. The comparison is letter
    // by letter, so the text must stay as the engine words it.
    return text == mayLeave || Ask(origin, text, true);
}

bool Page::javaScriptPrompt(const QUrl& origin, const QString& text, const QString& more, QString* answer)
{
    if (!owner_) return false;
    if (text == "\1arrived") {
        // A former page that still arrives must not use up the cause kept for the new one.
        if (IsBeingLeft(QUrl(more))) return false;
        awaitsServer_ = false;
        TellLeft();
        return false;
    }
    if (text == "\1complete") { // it waits for the answer
        // Told after the prompt has returned, because the owner may want to run a script in the
        // page, which could not answer while it waits.
        if (std::exchange(isOvertaken_, false)) QTimer::singleShot(0, this, &Page::TellLoaded);
        return false;
    }
    for (const auto& [kind, click] : {std::pair("\1click", LinkClick::Left),
                                      std::pair("\1dblclick", LinkClick::Double),
                                      std::pair("\1contextmenu", LinkClick::Right)}) {
        if (text != kind) continue;
        // Arrival, completion and clicks are taken from foreign pages as well, so they stand
        // before the test of the origin. The bridge comes after it.
        owner_->OnEventLink(more.toStdString(), click);
        return false;
    }
    if (!MayCall(origin)) return false;
    // Where this is not reached, or the list is empty, the script gets no names and leaves
    // window.external as it is.
    if (text == "\1names") *answer = QString::fromStdString(Join(owner_->GetBridgeNames(), ","));
    else if (text == "\1call") *answer = CallBridge(more);
    else return false;
    // A page's ordinary prompt ends in false above and gets null, as if he had cancelled it.
    return true;
}

QString Page::CallBridge(const QString& request)
{
    // The request is a JSON array with the name in front: ["add","2","3"] calls "add" with "2" and
    // "3". The script has made strings of all values, and empty ones of null and undefined.
    std::vector<CString> arguments;
    for (const QJsonValue value : QJsonDocument::fromJson(request.toUtf8()).array())
        arguments.push_back(value.toString().toStdString());
    // Text that is no JSON array ends here too, with an empty answer and no call.
    if (arguments.empty()) return {};
    const CString name = arguments.front();
    arguments.erase(arguments.begin());

    // The call may end the page, as in Ask. The answer is a local copy, so it can still be
    // returned.
    const QPointer<Page> self(this);
    ++calls_;
    const CString answer = owner_->OnBridgeCall(name, arguments);
    if (self) --calls_;
    return QString::fromStdString(answer);
}
