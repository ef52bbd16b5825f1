// What the workspaces show at first: the page that each had at the end of the last time, or else its start page. A
// workspace gets it when the customer first looks at it.
#pragma once

#include "frame/TitledLink.h"
#include "frame/Workspaces.h"
#include "ui/Timer.h"

#include <array>

class CMenuConfig;

// As the configuration has it, whatever the customer chose.
TitledLink GetDefaultStartPage(const CMenuConfig& config, int slot);

// "title@link", as the system parameters keep one of his own.
TitledLink ReadOwnStartPage(const CString& text);
CString WriteOwnStartPage(const TitledLink& page);

class CStartPages : public CCmdTarget
{
public:
    explicit CStartPages(CMainFrame& frame);

    // After the first login of a customer, and whenever he has gone to another one. After a logout he still may.
    void RestoreLastPages();
    void SaveLastPages();
    void StopAsking() { asking_.Stop(); }

    // Only while the active workspace is empty.
    void OpenWorkspaceHome();
    // As the customer chose it in the system parameters.
    TitledLink GetWorkspaceStartLink(int slot) const;
    // The tab of an empty workspace names the page that it will show.
    void UpdateWorkspaceTabTitles();

    // The page that is shown, to become a start page. None for a web page, and for one that was never saved.
    std::optional<TitledLink> GetActivePageLinkAndTitle() const;

private:
    TitledLink GetPageToRemember(int slot) const;
    TitledLink GetUnseenPage(int slot) const;
    void SaveSoon() { saving_.StartOnce(0); } // he sees the page first
    void OnChildActivated(int) { SaveSoon(); }
    void AwaitFreeWindow();
    void ReopenChosenPages();
    void ShowFirstPage();
    bool OpenWorkspaceStart(int slot);
    void OnOpenStartPage(int slot);
    void OnPageRenamed(const CString& from, const CString& to);

    CMainFrame& frame_;
    bool isRestored_ = false;                         // the customer has begun with them: until then those stored hold
    std::array<TitledLink, kWorkspaceCount> waiting_; // last pages that were not looked at yet
    CTimer asking_{this, &CStartPages::AwaitFreeWindow};
    CTimer saving_{this, &CStartPages::SaveLastPages};
};
