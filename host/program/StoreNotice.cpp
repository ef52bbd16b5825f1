#include "program/StoreNotice.h"

#include "base/UserFolders.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"

void CStoreNotice::Tell(bool isStored)
{
    const CString folder = isStored ? CString() : GetUserDataFolder();
    if (std::exchange(told_, folder) == folder || isStored || !GetFrameMgr()) return;
    GetFrameMgr()->GetNotices().ShowMessagePopup({.source = text::TextNoticeKind, .title = name_, .text = advice_});
}
