// Keeps the customer's symbol lists and alerts the same on all his devices, through copies that the brokerage holds.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "alerts/messages/SymbolListSync.h"
#include "kyCloud/KYCloud.h"
#include "program/ProgramPart.h"

class CCloudSyncHandler : public CProgramPart, private ICloudFiles
{
public:
    explicit CCloudSyncHandler(CFrameMgr& manager);
    ~CCloudSyncHandler() override;

    static bool IsConfigured(); // "ky.ini" names a server

    static bool IsSynchronised(kyCloudFileType type);
    void SetSynchronised(kyCloudFileType type, bool on);
    void SyncFile(kyCloudFileType type);
    const CString& GetState() const { return state_; } // of the last one, in words

    // What another device has replaced, the newest first. Restored, it counts as a change of this one.
    struct Copy {
        CString path;
        CTime time;
        kyCloudFileType type;
    };
    static std::vector<Copy> ListHistory();
    bool Restore(const Copy& copy); // false: a file can't be read or written

    void OnProgramStart() override;
    void OnProgramEnd() override { cloud_.reset(); }
    void OnConnectionState(ConnectState state) override;

private:
    CString GetSymbolListLastUpdate() const override;
    void SyncSymbolList() override { SyncFile(kyCloudFileType::SymbolList); }

    bool IsLoggedIn() const { return cloud_ != nullptr; }
    void OnKysNews(const KYSNotify& notify);
    void OnAnswer(CloudAnswer answer);
    void Take(kyCloudFileType type, const CloudCopy& copy, const CString& own);
    void NoteOutcome(kyCloudFileType type, TextId outcome);
    void TellFailure(kyCloudFileType type);
    void TellChange(kyCloudFileType type);
    void ShowSyncDialog();
    void ShowSyncHistoryDialog();

    CFrameMgr& manager_;
    std::unique_ptr<CKYCloud> cloud_; // as long as somebody is logged in
    CString state_;
};
