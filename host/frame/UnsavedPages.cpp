// What a crash would cost him of a main window is stored each minute. A page that has no name, or that he wants to be
// asked about, gets a file apart. One that lies there when he comes has outlived such an end, and opens where it was.
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/FramePart.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/Doc.h"
#include "pages/KeptPages.h"
#include "program/Customer.h"
#include "program/StoreNotice.h"

namespace
{
class CUnsavedPages : public CFramePart
{
public:
    explicit CUnsavedPages(CMainFrame& frame) : frame_(frame)
    {
        On(WM_STOREMEANWHILE, &CUnsavedPages::Store);
        On(WM_ANOTHERCUSTOMER, &CUnsavedPages::OnFrameDestroy);
    }

    // After a logout they are still open.
    void BeginSession() override
    {
        hasSession_ = true;
        const CString folder = GetUserDataFolder() + "\\Unsaved";
        if (std::exchange(folder_, folder) == folder) return;
        for (const FileInfo& file : ListFiles(GetPath("*")))
            Reopen(file.name);
    }
    void EndSession() override { hasSession_ = false; }
    // He has answered for each, or they were kept.
    void OnFrameDestroy() override { KeepOnly({}); }

private:
    // "1-0-2.kyp": of the second main window's first workspace, the second one that he has left there.
    CString GetPath(const CString& name) const { return Format("%s\\%d-%s", folder_, frame_.GetMonitorIndex(), name); }

    void Reopen(const CString& name)
    {
        const std::vector<CString> place = Split(name, "-");
        const CString path = MakeUnusedPagePath();
        if (place.size() != 3 || !MoveFile(folder_ + "\\" + name, path) || ToInt(place[2]) != 0) return;
        frame_.GetWorkspaces().GetTemplate().OpenInChildQuietly(kNewPageLink + path, ToInt(place[1]));
    }

    void Store(bool& isStored)
    {
        if (folder_.empty()) return;
        std::set<CString> stored;
        for (int slot = 0; slot < kWorkspaceCount; ++slot) {
            CkyDoc* const document = frame_.GetWorkspaces().GetDocument(slot);
            if (!document) continue;
            for (int number = 0; const CString& bytes : StorePages(*document)) {
                const CString path = GetPath(Format("%d-%d.kyp", slot, number++));
                CString former;
                if (bytes.empty()) continue;
                stored.insert(GetNameOf(path));
                if (!ReadFile(path, former) || former != bytes) isStored &= ReplaceFile(path, bytes);
            }
        }
        KeepOnly(stored);
        if (!isStored) TellNotStored(text::PageSettings);
        if (!hasSession_) return; // the logout has stored the rest
        frame_.GetToolBars().SaveState();
        SendMessage(frame_.GetSafeHwnd(), WM_STORESETTINGS());
    }

    void KeepOnly(const std::set<CString>& names)
    {
        if (folder_.empty()) return;
        for (const FileInfo& file : ListFiles(GetPath("*")))
            if (!names.contains(file.name)) DeleteFile(folder_ + "\\" + file.name);
    }

    CMainFrame& frame_;
    CString folder_; // of the customer who logged in last; empty before
    bool hasSession_ = false;
};
const FramePart<CUnsavedPages> record;
} // namespace
