/*
 * Keeps two files in the user's folder in step with a server. A login creates the client and
 * fetches both; later fetches come from news, a changed setting, a restored copy or the dialog.
 * Each answer ends in OnAnswer, which weighs what was last agreed on, the file here and the copy
 * there, and then does nothing, sends or takes. Before a file here is replaced, its contents go to
 * the history folder, and afterwards the part of the program that uses it is told. Logging out
 * drops the client, and without one SyncFile does nothing.
 */
#include "settings/cloud/CloudSyncHandler.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/IniFile.h"
#include "core/Xml.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "kyUtil/SaveUserFile.h"
#include "kyUtil/ServerTime.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Settings.h"
#include "services/KywMgr.h"
#include "settings/cloud/CloudDialogs.h"
#include "symbols/StockMgr.h"

namespace
{
const ProgramPart<CCloudSyncHandler> record;

constexpr kyCloudFileType kTypes[] = {kyCloudFileType::SymbolList, kyCloudFileType::AlertList};

CString GetServer()
{
    const CString server = Trim(CIniFile("ky.ini").GetString("Cloud", "Server"));
    return server.starts_with("https://") ? server : CString(); // his key goes there
}

CString GetPath(kyCloudFileType type) { return GetUserDataFolder() + "\\" + CKYCloud::GetFileName(type); }
CString GetHistoryFolder() { return GetUserDataFolder() + "\\CloudHistory"; }
// The user's folder name is part of the key, so customers who share a computer have their own
// stamp, digest and switch for each file.
CSettingsKey GetMemoryKey(kyCloudFileType type)
{
    return GetUserSettings("Cloud").GetKey(GetUserFolderName() + CKYCloud::GetFileName(type));
}

CloudMemory GetMemory(kyCloudFileType type)
{
    const CSettingsKey key = GetMemoryKey(type);
    return {key.GetText("Stamp"), key.GetText("Digest")};
}

// To be called only when the file here and the one in the cloud agree. The digest is the mark by
// which a later change of his own is recognised, so noting it too early would hide that change.
void Remember(kyCloudFileType type, const CloudCopy& copy)
{
    CSettingsKey key = GetMemoryKey(type);
    key.Set("Stamp", copy.stamp);
    key.Set("Digest", GetCloudDigest(copy.contents));
}

// What he is changing in a dialog is not in the file yet. It would be written over the copy that takes its place.
CString ReadOwn(kyCloudFileType type)
{
    if (type == kyCloudFileType::SymbolList && GetStockMgr()) GetStockMgr()->GetSymbolListMgr()->SaveSymbolList();
    CString contents;
    ReadUserFile(GetPath(type), contents);
    return contents;
}

// Before it is replaced, so that nothing he made is lost.
bool KeepInHistory(kyCloudFileType type, const CString& own)
{
    const CString name = CKYCloud::GetFileName(type);
    // "SymbolList.xml" gives "SymbolList", and the time goes between it and the ending.
    // ListHistory tells the type by this beginning.
    const CString stem = name.substr(0, name.rfind('.'));
    const CString time = FormatServerTime(CTime::GetCurrentTime());
    // With nothing to keep, it counts as kept. If the write fails the result is false, and both
    // callers stop before they replace the file.
    return own.empty() || ReplaceFile(GetHistoryFolder() + "\\" + stem + time + ".xml", own);
}
} // namespace

CString GetCloudFileText(kyCloudFileType type)
{
    return type == kyCloudFileType::SymbolList ? text::CloudLists : text::CloudAlerts;
}

CCloudSyncHandler::CCloudSyncHandler(CFrameMgr& manager) : manager_(manager)
{
    using Me = CCloudSyncHandler;
    // Without a server neither messages nor menu commands are bound, and cloudFiles is not set to
    // this handler.
    if (!IsConfigured()) return;
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_CLOUDANSWER, &Me::OnAnswer);
    On(cmd::CloudSync, &Me::ShowSyncDialog).When(&Me::IsLoggedIn);
    On(cmd::CloudHistory, &Me::ShowSyncHistoryDialog).When(&Me::IsLoggedIn);
    cloudFiles = this;
}

CCloudSyncHandler::~CCloudSyncHandler()
{
    // Another handler may have put itself there since; its pointer has to stay.
    if (cloudFiles == this) cloudFiles = nullptr;
}

bool CCloudSyncHandler::IsConfigured() { return !GetServer().empty(); }

void CCloudSyncHandler::OnProgramStart()
{
    if (IsConfigured()) GetServices()->GetMgrKys().AddNotifyWnd(manager_.GetSafeHwnd());
}

void CCloudSyncHandler::OnConnectionState(ConnectState state)
{
    if (state == ConnectState::LoggedOut) cloud_.reset();
    if (state != ConnectState::LoggedIn || !IsConfigured()) return;
    const CLoginInfo& known = GetLoginInfo();
    CString user = known.fullUserID;
    KYSGetLoginInfo(LoginValue::FullUserID, user);
    HttpHeaders identity;
    identity.Set("KYW-USER", known.userName);
    identity.Set("RV-COOKIE", known.realTimeKey);
    // The client has to be in place before the loop, since SyncFile returns at once without one.
    cloud_ = std::make_unique<CKYCloud>(CKYCloud::Access{GetServer(), user, identity}, manager_.GetSafeHwnd());
    for (const kyCloudFileType type : kTypes)
        SyncFile(type);
}

bool CCloudSyncHandler::IsSynchronised(kyCloudFileType type)
{
    // Until he has chosen, symbol lists are synchronised and alerts are not: the comparison gives
    // the default, 1 or 0.
    return GetMemoryKey(type).GetInt("On", type == kyCloudFileType::SymbolList) != 0;
}

void CCloudSyncHandler::SetSynchronised(kyCloudFileType type, bool on)
{
    if (IsSynchronised(type) == on) return;
    // Stored first, because SyncFile reads the switch again. Switching off therefore starts
    // nothing.
    GetMemoryKey(type).Set("On", on);
    SyncFile(type);
}

void CCloudSyncHandler::SyncFile(kyCloudFileType type)
{
    if (!cloud_ || !IsSynchronised(type)) return;
    MainLog.Info("Sync Start : %s", CKYCloud::GetFileName(type));
    state_ = text::CloudRunning;
    cloud_->Fetch(type);
}

CString CCloudSyncHandler::GetSymbolListLastUpdate() const { return GetMemory(kyCloudFileType::SymbolList).stamp; }

void CCloudSyncHandler::OnKysNews(const KYSNotify& notify)
{
    if (IsOfSymbolLists(notify)) SyncFile(kyCloudFileType::SymbolList);
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (command && command->event == ProgramEvent::AlertsChanged) SyncFile(kyCloudFileType::AlertList);
}

void CCloudSyncHandler::OnAnswer(CloudAnswer answer)
{
    if (!cloud_) return; // he has logged out
    if (answer.hasFailed) return TellFailure(answer.type);
    // Noted before the step is carried out, so that a failure in Take can still replace it with
    // its own words.
    NoteOutcome(answer.type, text::CloudDone);
    // The answer to a Send: the cloud now holds what was sent, so that becomes the agreed state
    // and there is nothing left to compare.
    if (answer.wasSent) return Remember(answer.type, *answer.copy);
    const CString own = ReadOwn(answer.type);
    switch (ChooseCloudStep(GetMemory(answer.type), own, answer.copy)) {
    case CloudStep::Nothing:
        // The cloud may have no copy at all, hence the test. If there is one, its stamp and digest
        // are noted for the next comparison.
        if (answer.copy) Remember(answer.type, *answer.copy);
        return;
    // The round is not over here. A second answer follows with wasSent set, and only that one
    // updates the memory.
    case CloudStep::Send: return cloud_->Send(answer.type, own);
    case CloudStep::Take: return Take(answer.type, *answer.copy, own);
    }
}

void CCloudSyncHandler::NoteOutcome(kyCloudFileType type, TextId outcome)
{
    state_ = CTime::GetCurrentTime().Format("%H:%M:%S ") + GetCloudFileText(type) + " " + CString(outcome);
}

void CCloudSyncHandler::TellFailure(kyCloudFileType type)
{
    MainLog.Warn("%s --> Sync Fail!", CKYCloud::GetFileName(type));
    NoteOutcome(type, text::CloudFailed);
    manager_.GetNotices().Show(
        PlainNotice{text::CloudNotice, GetCloudFileText(type) + " " + CString(text::CloudFailed)});
}

void CCloudSyncHandler::Take(kyCloudFileType type, const CloudCopy& copy, const CString& own)
{
    // Has to be worked out before Remember overwrites the digest. If D1 was agreed on and his file
    // now gives D2, he has changes of his own and is told of the conflict below; if it still gives
    // D1, the copy replaces it without a notice.
    const bool isOwnNew = !own.empty() && GetCloudDigest(own) != GetMemory(type).digest;
    // Both checks come before the file is touched. An error page in place of the XML, or a history
    // that can't be written, leaves his file as it was.
    if (!ReadXml(copy.contents) || !KeepInHistory(type, own)) return TellFailure(type);
    // One that still waits for room on the disk holds too, but is taken again if the program ends before.
    if (SaveUserFile(GetPath(type), copy.contents)) Remember(type, copy);
    TellChange(type);
    if (isOwnNew)
        manager_.GetNotices().Show(PlainNotice{text::CloudNotice, Format(text::CloudConflict, GetCloudFileText(type))});
}

void CCloudSyncHandler::TellChange(kyCloudFileType type)
{
    if (type == kyCloudFileType::SymbolList) return KYSCall(ProgramEvent::SymbolListCountChanged);
    GetServices()->GetMgrAlert().Connect(); // it reads them again
}

std::vector<CCloudSyncHandler::Copy> CCloudSyncHandler::ListHistory()
{
    std::vector<Copy> copies;
    for (const FileInfo& file : ListFiles(GetHistoryFolder() + "\\*.xml")) {
        // The type is not stored anywhere but in the name that KeepInHistory gave. Whatever does
        // not begin like this counts as alerts.
        const bool isList = file.name.starts_with("SymbolList");
        copies.push_back({GetHistoryFolder() + "\\" + file.name,
                          file.changed,
                          isList ? kyCloudFileType::SymbolList : kyCloudFileType::AlertList});
    }
    std::ranges::sort(copies, std::greater(), &Copy::time);
    return copies;
}

bool CCloudSyncHandler::Restore(const Copy& copy)
{
    CString contents;
    // The chosen copy is read first, so an unreadable one changes nothing. Then the present file
    // goes into the history itself, which means that a restore can be taken back by another one.
    if (!ReadFile(copy.path, contents) || !KeepInHistory(copy.type, ReadOwn(copy.type))) return false;
    SaveUserFile(GetPath(copy.type), contents);
    TellChange(copy.type);
    // Remember is left out on purpose of the comparison: the restored contents differ from the
    // remembered digest, so they pass for his own change and go up. If the type is switched off,
    // they stay on this device.
    SyncFile(copy.type);
    return true;
}

void CCloudSyncHandler::ShowSyncDialog()
{
    // Declared before the dialog, so it is destroyed after it and guards for as long as the dialog
    // exists.
    CSingleDBChecker guard;
    CCloudSettingsDlg dialog(manager_.GetActiveFrame(), *this);
    if (guard.Check(manager_.GetActiveFrame())) manager_.DoModalDialog(dialog);
}

void CCloudSyncHandler::ShowSyncHistoryDialog()
{
    CSingleDBChecker guard;
    CCloudHistoryDlg dialog(manager_.GetActiveFrame(), *this);
    if (guard.Check(manager_.GetActiveFrame())) manager_.DoModalDialog(dialog);
}
