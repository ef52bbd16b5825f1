// What a crash would cost him of a main window is stored each minute, and once he rests from changing a page. One that
// has no name, or that he wants to be asked about, gets a file apart until he has decided on it. What lies there when
// he comes has outlived such an end, and opens where it was.
#include "base/UserFolders.h"
#include "core/OwnFile.h"
#include "core/Thread.h"
#include "frame/FramePart.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/KeptPages.h"
#include "program/StoreNotice.h"
#include "resources/texts/Settings.h"
#include "ui/Timer.h"

namespace
{
constexpr const char* kLock = "\\Lock";

class CUnsavedPages : public CFramePart
{
public:
    explicit CUnsavedPages(CMainFrame& frame) : frame_(frame)
    {
        On(WM_STOREMEANWHILE, &CUnsavedPages::Store);
        On(WM_PAGESETTLED, &CUnsavedPages::StoreSoon);
        On(WM_PAGESHOWN, &CUnsavedPages::OnPageShown);
        On(WM_PAGECHANGED, &CUnsavedPages::StoreOnceHeRests);
    }

    // After a logout they are still open, also for another customer who shares the folder.
    void BeginSession() override
    {
        hasSession_ = true;
        const CString all = GetUserDataFolder() + "\\Unsaved";
        if (std::exchange(all_, all) == all) return;
        Leave();
        for (const FileInfo& window : ListFiles(all + "\\*"))
            TakeOver(ToInt(window.name), all + "\\" + window.name);
        // Another program on the same folder may have such a window too.
        lock_.Take(Format("%s\\%d-", all, frame_.GetMonitorIndex()), kLock);
        folder_ = GetFolderOf(lock_.GetPath());
    }
    void EndSession() override { hasSession_ = false; }
    // He has answered for each, or they were kept.
    void OnFrameDestroy() override { Leave(); }

private:
    void Leave()
    {
        lock_.Close();
        if (!folder_.empty()) DeleteFolder(std::exchange(folder_, {}));
    }

    // Of a program that runs no more. Windows that are open now take their own; those of all others only become his
    // pages.
    void TakeOver(int window, const CString& folder)
    {
        const bool isOwn = window == frame_.GetMonitorIndex();
        CFile lock;
        if (!isOwn && frame_.GetFrameManager().IsOpen(window)) return;
        if (!lock.Open(folder + kLock, CFile::Mode::Change)) return;
        for (const FileInfo& file : ListFiles(folder + "\\*.kyp")) {
            const std::vector<CString> place = Split(Replace(file.name, ".", "-"), "-");
            const CString path = TakeStoredPage(folder + "\\" + file.name);
            if (path.empty()) return;
            if (isOwn && ToInt(place[1]) == 0)
                frame_.GetWorkspaces().GetTemplate().OpenInChildQuietly(kNewPageLink + path, ToInt(place[0]));
        }
        DeleteFolder(folder);
    }

    // What is stored as shown may have been left, or the other way round.
    void OnPageShown()
    {
        if (!folder_.empty() && !ListFiles(folder_ + "\\*.kyp").empty()) StoreSoon();
    }
    void StoreSoon() { storing_.StartOnce(0); } // once all that he has asked for is done
    void StoreOnceHeRests()
    {
        constexpr int kRest = 3'000;
        resting_.StartOnce(kRest);
    }
    void StoreNow()
    {
        constexpr int kNextTry = 1'000;
        if (IsWorkingBeside()) return storing_.StartOnce(kNextTry); // a slow disk would hold him up until then
        bool isStored = true;
        Store(isStored);
    }

    void Store(bool& isStored)
    {
        if (folder_.empty()) return;
        std::set<CString> stored;
        for (int slot = 0; slot < kWorkspaceCount; ++slot) {
            CkyDoc* const document = frame_.GetWorkspaces().GetDocument(slot);
            if (!document) continue;
            for (int number = 0; const CString& bytes : StorePages(*document)) {
                const CString path = Format("%s\\%d-%d.kyp", folder_, slot, number++); // he has left all but the first
                CString former;
                if (bytes.empty()) continue;
                stored.insert(GetNameOf(path));
                if (!ReadFile(path, former) || former != bytes) isStored &= ReplaceFile(path, bytes);
            }
        }
        for (const FileInfo& file : ListFiles(folder_ + "\\*.kyp"))
            if (!stored.contains(file.name)) DeleteFile(folder_ + "\\" + file.name);
        if (!isStored) TellNotStored(text::PageSettings);
        if (!hasSession_) return; // the logout has stored the rest
        frame_.GetToolBars().SaveState();
        SendMessage(frame_.GetSafeHwnd(), WM_STORESETTINGS());
    }

    CMainFrame& frame_;
    CString all_;    // those of the customer who logged in last; empty before
    CString folder_; // this window's
    COwnFile lock_;  // as long as others must leave that alone
    bool hasSession_ = false;
    CTimer storing_{this, &CUnsavedPages::StoreNow};
    CTimer resting_{this, &CUnsavedPages::StoreNow};
};
const FramePart<CUnsavedPages> record;
} // namespace
