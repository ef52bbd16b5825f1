#include "trade/login/TraderFolder.h"

#include "base/LoginValues.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "kyTrade/DealMgr.h"
#include "kyUtil/SaveUserFile.h"
#include "program/ProgramPart.h"

namespace
{
constexpr const char* kFiles[] = {"\\OrderBucket.xml", "\\StrategyHistory.xml"};

CString GetFolder(const CString& name) { return GetUserFolder() + "\\Traders\\" + name; }
// No trader has such a name.
CString GetFormerFolder(const CString& customer) { return GetFolder(".former\\" + customer); }

// Earlier versions had them among the settings, and copies of them. One that is older than what all customers share has
// served nobody since, and stays there: what was sent later would be unsent in it.
void TakeFromSettings(const CString& file)
{
    const CString settings = GetUserFolder() + "\\Data" + file, former = GetFormerFolder("Data") + file;
    if (FileExists(former)) return;
    FileInfo shared, own;
    const bool isShared = GetFileInfo(settings, shared);
    for (const FileInfo& customer : ListFiles(GetUserFolder() + "\\*")) {
        const CString path = GetUserFolder() + "\\" + customer.name + "\\Data" + file;
        if (GetFileInfo(path, own) && own.changed >= shared.changed)
            MoveFile(path, GetFormerFolder(customer.name) + file);
    }
    if (isShared) MoveFile(settings, former);
}

// Before the first login, which may move the settings.
struct CFormerFiles : CProgramPart {
    explicit CFormerFiles(CFrameMgr&) {}
    void OnProgramStart() override
    {
        for (const char* const file : kFiles)
            TakeFromSettings(file);
        const CString unread = GetUserFolder() + "\\Data\\Unread";
        if (FolderExists(unread) && !FolderExists(GetUnreadFolder())) MoveFile(unread, GetUnreadFolder());
    }
};
const ProgramPart<CFormerFiles> part;
} // namespace

// A trader who is new here begins with what the customer had in an earlier version, or all of them together.
CString GetTraderFolder()
{
    const CString folder = GetFolder(MakeFolderName(DealMgr()->GetTrader()));
    if (FolderExists(folder) || !CreateDirectory(folder)) return folder;
    for (const char* const file : kFiles) {
        CString contents;
        if (ReadFile(GetFormerFolder(MakeFolderName(GetCustomerName())) + file, contents) ||
            ReadFile(GetFormerFolder("Data") + file, contents))
            SaveUserFile(folder + file, contents);
    }
    return folder;
}

CString GetUnreadFolder() { return GetUserFolder() + "\\Unread"; }
