// What the workspaces show at first: the page that each had at the end of the last time, or else its start page. A
// workspace gets it when the customer first looks at it.
#pragma once

#include "frame/Workspaces.h"

#include <array>

struct TitledLink {
    CString title;
    CString link; // empty: none
};

class CMenuConfig;

// As the configuration has it, whatever the customer chose.
TitledLink GetDefaultStartPage(const CMenuConfig& config, int slot);

class CStartPages : public CCmdTarget
{
public:
    explicit CStartPages(CMainFrame& frame);

    // After the first login of a customer, and at the end.
    void RestoreLastPages();
    void SaveLastPages() const;

    // Only while the active workspace is empty.
    void OpenWorkspaceHome();
    // As the customer chose it in the system parameters.
    TitledLink GetWorkspaceStartLink(int slot) const;
    // The tab of an empty workspace names the page that it will show.
    void UpdateWorkspaceTabTitles();

    // The page that is shown, to become a start page. None: it can't, and why is told (kyCommon/ErrorState.h).
    std::optional<TitledLink> GetActivePageLinkAndTitle() const;

private:
    TitledLink ReadLastPage(int slot) const;
    TitledLink GetPageToRemember(int slot) const;
    bool OpenStartPage(int slot);
    void OnOpenStartPage(int slot);

    CMainFrame& frame_;
    std::array<TitledLink, kWorkspaceCount> waiting_; // last pages that were not looked at yet
};
