// The toolkit's page, which decides what a page may do and carries its calls to the owner.
#pragma once

#include "browser/WebPage.h"

#include <QWebEnginePage>

class QWebEngineDownloadRequest;

class Page : public QWebEnginePage
{
public:
    Page(QWebEngineProfile& profile, QObject& parent, IWebPageOwner& owner, const WebTrust& trust);

    void LetGo() { owner_ = nullptr; }
    void Load(const QUrl& address, const std::optional<IWebPage::Post>& post);
    void SetText(const QString& html, const QUrl& base, IWebPage::Scripts scripts);
    bool HasAskedFor(const QUrl& address) const { return asked_.contains(address); }
    void SaveFile(QWebEngineDownloadRequest& file);
    void TellLoaded();
    bool IsWaitingForOwner() const { return calls_ > 0; }
    // The former page still stands.
    bool IsWaitingForServer() const { return awaitsServer_ && (isLoading() || isOvertaken_); }

private:
    class Interceptor;

    bool acceptNavigationRequest(const QUrl& address, NavigationType type, bool isMainFrame) override;
    bool javaScriptPrompt(const QUrl& origin, const QString& text, const QString& more, QString* answer) override;
    void javaScriptAlert(const QUrl& origin, const QString& text) override { Ask(origin, text, false); }
    bool javaScriptConfirm(const QUrl& origin, const QString& text) override;
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override {}
    QStringList chooseFiles(FileSelectionMode, const QStringList&, const QStringList&) override { return {}; }

    void AddScripts();
    void ShowNextText();
    void SetCookies(const QUrl& address);
    bool IsBeingLeft(const QUrl& address) const;
    void TellLeft();
    void OnLoadingChanged(const QWebEngineLoadingInfo& loading);
    bool IsTrusted(const QUrl& address) const;
    bool MayCall(const QUrl& origin) const;
    bool Ask(const QUrl& origin, const QString& text, bool hasChoice);
    QString CallBridge(const QString& request);

    IWebPageOwner* owner_;
    const WebTrust& trust_;
    QUrl requested_;                              // the last address of the whole page that was let through
    std::optional<IWebPageOwner::Cause> leaving_; // for that, as long as the former page stands
    bool isLedByProgram_ = false;                 // to that address, and not by a page
    QList<QUrl> asked_;                           // servers of late, for pages and files
    bool awaitsText_ = false;                     // of the program, until it begins
    QUrl textBase_;                               // while that is shown
    bool isTextLoading_ = false;
    std::function<void()> nextText_; // once that is there
    bool awaitsServer_ = false;      // until the document that was asked for begins
    bool isOvertaken_ = false;       // by the end of the former page: the engine will tell no other one
    int calls_ = 0;
};
