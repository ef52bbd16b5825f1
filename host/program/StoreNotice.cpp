#include "program/StoreNotice.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "core/LostSettings.h"
#include "core/WaitingFiles.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"

#include <set>

namespace
{
std::set<CString> told; // each with the customer's folder: the next one does not know of it
} // namespace

void TellNotStored(TextId name, TextId advice)
{
    if (!GetFrameMgr() || !told.insert(FindPath(GetUserDataFolder()) + CString(name)).second) return;
    GetFrameMgr()->GetNotices().ShowMessagePopup({.source = text::TextNoticeKind, .title = name, .text = advice});
}

void StoreWaiting()
{
    const bool isStored = WriteWaitingFiles();
    if (AreSettingsLost()) TellNotStored(text::SettingsFile);
    else if (isStored) told.clear();
}
