// The pages that the customer opened last, at the end of the page menu. Each is a link file in his folder of recent
// pages, named as the page.
#pragma once

#include "core/Text.h"
#include "ui/CmdTarget.h"

class CkyDoc;
class CMainFrame;
class CMenu;

class CRecentPageList : public CCmdTarget
{
public:
    static constexpr int kMostEntries = 8;
    static constexpr int kMostFiles = 100;

    explicit CRecentPageList(CMainFrame& frame);

    void Load();
    void Save() const;

    // In front, in place of one with the same title.
    void AddDocument(const CkyDoc& document);
    void RemoveKey(const CString& key);
    const std::vector<CString>& GetPaths() const { return paths_; } // the newest first

private:
    bool HasEntry(int place) const { return place < std::ssize(paths_); }
    void Open(int place);
    void BuildMenu(CMenu& menu, CommandId opener);
    void OnPageRenamed(const CString& from, const CString& to);

    CMainFrame& frame_;
    std::vector<CString> paths_;
};
