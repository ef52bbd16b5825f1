#include "engine/Page.h"
#include "ui/Bitmap.h"
#include "ui/DialogKeys.h"
#include "ui/inside/Control.h"
#include "ui/inside/Convert.h"

#include <QApplication>
#include <QBuffer>
#include <QPdfDocument>
#include <QPointer>
#include <QQuickRenderControl>
#include <QQuickWindow>
#include <QTimer>
#include <QWebEngineCookieStore>
#include <QWebEngineDownloadRequest>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineSettings>
#include <QWebEngineView>
#include <QtWebEngineQuick/qtwebenginequickglobal.h>

#include <unistd.h>

namespace
{
constexpr int kPulse = 2'000;
constexpr int kPulsesUntilHung = 8;

QObject sessions;                     // the profile in use, and former ones with pages that still stand
QWebEngineProfile* profile = nullptr; // the cookies, and all that pages store

class Sheets : public IWebSheets
{
public:
    explicit Sheets(const QByteArray& pdf)
    {
        bytes_.setData(pdf);
        bytes_.open(QIODevice::ReadOnly);
        document_.load(&bytes_);
    }
    int GetCount() const override { return document_.pageCount(); }
    CBitmap GetPicture(int sheet, CSize pixels) override
    {
        return CBitmap(document_.render(sheet - 1, {pixels.cx, pixels.cy}));
    }

private:
    QBuffer bytes_;
    QPdfDocument document_{nullptr};
};

class View : public QWebEngineView
{
protected:
    bool focusNextPrevChild(bool next) override
    {
        CWnd* const window = WindowWidget::FindWindow(this);
        return window && LeaveToDialog(*window, !next);
    }
};

// The view belongs to the window. Each page has a renderer of its own, so a new page gets over one that hangs.
class WebPage : public IWebPage
{
public:
    WebPage(CWnd& window, IWebPageOwner& owner, const WebTrust& trust) : owner_(owner)
    {
        view_ = GetControl<QWebEngineView>(window);
        if (!view_) view_ = &MakeControl<View>(window);
        page_ = new Page(*profile, *profile, owner, trust);
        view_->setPage(page_);
        view_->setContextMenuPolicy(Qt::PreventContextMenu);
        view_->setAcceptDrops(false);
        QObject::connect(&pulse_, &QTimer::timeout, &pulse_, [this] { FeelPulse(); });
        QObject::connect(page_, &Page::loadFinished, &pulse_, [this] { *silence_ = 0; });
        pulse_.start(kPulse);
    }
    ~WebPage() override
    {
        if (!page_) return;
        page_->LetGo();
        printing_->isLeft = true;
        if (!printing_->isRunning) page_->deleteLater();
    }

    void Load(const CString& address, const std::optional<Post>& post) override
    {
        *silence_ = 0;
        page_->Load(QUrl(QString::fromStdString(address)), post);
    }
    void SetText(const CString& html, const CString& baseAddress, Scripts scripts) override
    {
        page_->SetText(QString::fromStdString(html), QUrl(QString::fromStdString(baseAddress)), scripts);
    }
    void Do(Action action) override
    {
        constexpr QWebEnginePage::WebAction kActions[] = {
            Page::ReloadAndBypassCache, Page::Stop, Page::Copy, Page::SelectAll};
        page_->triggerAction(kActions[static_cast<int>(action)]);
    }
    bool IsOfFormerSession() const override { return !page_ || page_->profile() != profile; }

    void Run(const CString& script, World world, std::function<void(const CString&)> done) override
    {
        page_->runJavaScript(QString::fromStdString(script),
                             world == World::Page ? QWebEngineScript::MainWorld : QWebEngineScript::ApplicationWorld,
                             [done](const QVariant& result) {
                                 if (done) done(result.toString().toStdString());
                             });
    }
    // The engine ends the program with a page that goes while it is printed, and never answers a second question.
    void Print(CSize points, std::function<void(std::shared_ptr<IWebSheets>)> done) override
    {
        if (std::exchange(printing_->isRunning, true)) return done(nullptr);
        const QPageSize paper(QSizeF(points.cx, points.cy), QPageSize::Point, {}, QPageSize::ExactMatch);
        page_->settings()->setAttribute(QWebEngineSettings::PrintElementBackgrounds, true);
        page_->printToPdf(
            [done, page = page_, printing = printing_](const QByteArray& pdf) {
                printing->isRunning = false;
                if (printing->isLeft && page) page->deleteLater();
                done(pdf.isEmpty() ? nullptr : std::make_shared<Sheets>(pdf));
            },
            QPageLayout(paper, QPageLayout::Portrait, {}));
    }

    void ShowScrollBars(bool show) override
    {
        page_->settings()->setAttribute(QWebEngineSettings::ShowScrollBars, show);
    }
    void SetBackground(COLORREF color) override { page_->setBackgroundColor(QColor::fromRgb(ToToolkit(color))); }
    CString GetSelection() const override { return page_->selectedText().toStdString(); }
    bool TakesText() const override
    {
        const QWidget* const input = view_ ? view_->focusProxy() : nullptr;
        return input && input->inputMethodQuery(Qt::ImEnabled).toBool();
    }

private:
    // Pulses are counted, not seconds: a machine that slept has no page that hangs.
    void FeelPulse()
    {
        if (!page_ || !view_ || !view_->isVisible() || page_->IsWaitingForOwner()) return void(*silence_ = 0);
        if (++*silence_ == kPulsesUntilHung) return owner_.OnFault(WebFault::Hangs);
        if (page_->IsWaitingForServer()) return; // the former page would answer in its place
        Run("1", World::Apart, [this, isThere = std::weak_ptr(silence_)](const CString& answer) {
            if (!answer.empty() && !isThere.expired()) HearPulse();
        });
    }
    // A page that was only slow is there again. One that still loads tells of it by itself.
    void HearPulse()
    {
        const bool wasHung = std::exchange(*silence_, 0) >= kPulsesUntilHung;
        if (wasHung && page_ && !page_->isLoading()) page_->TellLoaded();
    }

    struct Printing {
        bool isRunning = false;
        bool isLeft = false; // the page ends with it
    };

    IWebPageOwner& owner_;
    QPointer<QWebEngineView> view_;
    QPointer<Page> page_;
    QTimer pulse_;
    const std::shared_ptr<int> silence_ = std::make_shared<int>(0);
    const std::shared_ptr<Printing> printing_ = std::make_shared<Printing>();
};

class Engine final : public IWebEngine
{
public:
    Engine()
    {
        // Drawn in memory like all other windows, which keeps them off the graphics card and their pictures readable.
        // The toolkit would load its driver all the same, while all windows wait. It asks once, and programs that are
        // started from here may use the card.
        constexpr const char* kDriver = "QT_XCB_GL_INTEGRATION";
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
        qputenv(kDriver, "none");
        qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--disable-gpu --disable-logging --log-level=3");
        if (::geteuid() == 0) qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1"); // with it the engine refuses to run as root
        QtWebEngineQuick::initialize(); // what the toolkit does at its start, had the engine been there
        qunsetenv(kDriver);
        BeginSession();
        // What is added last is run first, and views must end before what draws them, which adds its own end with the
        // first of these.
        QQuickRenderControl();
        qAddPostRoutine(End);
    }

    std::unique_ptr<IWebPage> MakePage(CWnd& window, IWebPageOwner& owner, const WebTrust& trust) override
    {
        return std::make_unique<WebPage>(window, owner, trust);
    }

    // The engine clears cookies alone. What pages have stored goes with their profile, after the last of them.
    void ForgetSession() override
    {
        profile->cookieStore()->deleteAllCookies();
        const std::shared_ptr<QWebEngineProfile> former(profile, std::mem_fn(&QObject::deleteLater));
        for (const QWebEnginePage* const page : former->findChildren<QWebEnginePage*>())
            QObject::connect(page, &QObject::destroyed, [former] {});
        BeginSession();
    }

private:
    static void BeginSession()
    {
        profile = new QWebEngineProfile(&sessions);            // keeps nothing on the disk
        profile->setHttpCacheType(QWebEngineProfile::NoCache); // what a page tells is true for a moment
        QObject::connect(profile, &QWebEngineProfile::downloadRequested, [](QWebEngineDownloadRequest* file) {
            if (Page* const page = FindAsker(file->url())) page->SaveFile(*file);
        });
        profile->settings()->setFontFamily(QWebEngineSettings::StandardFont, QApplication::font().family());
    }

    // The engine ends the program when it is asked for the page of a file, and that is gone. What a page has made
    // itself has no address of a server, and comes at once: he is still working in it.
    static Page* FindAsker(const QUrl& address)
    {
        const QWidget* const focus = QApplication::focusWidget();
        const bool isMade = address.scheme() == "blob" || address.scheme() == "data";
        for (QWebEnginePage* const each : sessions.findChildren<QWebEnginePage*>()) {
            auto* const page = dynamic_cast<Page*>(each);
            const QWidget* const view = QWebEngineView::forPage(each);
            if (page && (isMade ? view && focus && view->isAncestorOf(focus) : page->HasAskedFor(address))) return page;
        }
        return nullptr;
    }

    static void End()
    {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        qDeleteAll(sessions.findChildren<QWebEnginePage*>());
        qDeleteAll(sessions.findChildren<QWebEngineProfile*>());
    }
};
} // namespace

extern "C" IWebEngine* StartWebEngine()
{
    static Engine engine;
    return &engine;
}
