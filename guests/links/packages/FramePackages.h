// The commands of a main window by which pages, watch lists and settings come and go as files.
#pragma once

#include "frame/FramePart.h"
#include "links/packages/PagePackage.h"
#include "ui/Timer.h"

class CFramePackages : public CFramePart
{
public:
    explicit CFramePackages(CMainFrame& frame);

    void BeginSession() override;

private:
    void ExportPages();
    void ImportPages();
    void ExportSymbolLists();
    void ImportSymbolLists();
    void ExportSettings();
    void ImportSettings();
    void FinishImport();

    CString AskForFile(TextId title, const CString& filter) const;                           // empty: he chose none
    void TellExport(const CString& path, const std::optional<FailedEntries>& outcome) const; // none: nothing is written
    void TellOutcome(TextId done, const CString& failed, const std::optional<FailedEntries>& outcome) const;

    CMainFrame& frame_;
    CTimer finishing_{this, &CFramePackages::FinishImport};
};

// Reads again what stands in the customer's folder, and tells every window and every companion of the program.
void RefreshSystemData();
