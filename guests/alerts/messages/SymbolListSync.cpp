/*
 * Decides whether a notice about a changed file leads to a sync of the watch lists, and logs the
 * outcome.
 */
#include "alerts/messages/SymbolListSync.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSTypes.h"
#include "base/LoginValues.h"
#include "edition/Edition.h"

std::shared_ptr<CSymbolListSyncJob> MakeSymbolListSyncJob(std::shared_ptr<const CloudUserDataItem> item)
{
    if (!item) return nullptr;
    if (CompareNoCase(item->FileType, "SymbolList.xml") == 0)
        return std::make_shared<CSymbolListSyncJob>(std::move(item));
    MainLog.Info("不做手機自選股同步!!(傳回的不是 SymbolList.xml)");
    return nullptr;
}

void CSymbolListSyncJob::Run() const
{
    // Nobody has registered for the cloud, so there is nothing to compare or fetch.
    if (!cloudFiles) return;
    const CString user = GetLoginValue(LoginValue::UserID);
    // An equal time of change means that the copy here is already the announced one.
    if (CompareNoCase(cloudFiles->GetSymbolListLastUpdate(), item_->LastUpdate) == 0)
        return MainLog.Info("不做手機自選股同步!!(Last Update 相同)");
    // The notice must be for this edition and the user logged in; case doesn't matter.
    if (CompareNoCase(item_->AppID, kEdition.id) != 0 || CompareNoCase(item_->UserID, user) != 0)
        return MainLog.Info("不做手機自選股同步!!(AppID or UserID 不同)");
    cloudFiles->SyncSymbolList();
    MainLog.Info("手機自選股同步成功!!");
}
