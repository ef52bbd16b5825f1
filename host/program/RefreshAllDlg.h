// The first login of a run waits until the tables of the market have been read: exchanges, symbols, groups. So the
// customer's pages open whole. He may go on without them; they come while he works.
#pragma once

#include "RvProxy/Notify.h"
#include "core/Thread.h"
#include "resources/dialogs/Program.h"
#include "ui/Dialog.h"
#include "ui/Timer.h"

#include <set>

class CFrameMgr;
class CMgrRv;

// To whoever logs in. The login may have ended meanwhile.
inline constexpr Message<void()> WM_SETTINGSUPDATED{1447};

class CRefreshAllDlg : public CDialog
{
    using Item = dialog::SettingsUpdate;

public:
    // After an accepted login, before the customer is let in. False: there is nothing to wait for.
    static bool Begin(CWnd* above, const CWnd& login);

    static inline int skipAfter = 10'000; // milliseconds
    static inline int patience = 60'000;

    CRefreshAllDlg(CFrameMgr& frames, CWnd* above, const CWnd& login);

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnOK() override { OnCancel(); }
    void OnCancel() override;

private:
    enum class Outcome { Done, Skipped, Failed };

    int OnRvNotify(const RvNotify& notify);
    void OnDone(bool isDone);
    void OfferToSkip();
    void FollowLogin();
    void Report(const CString& line); // once each
    void Finish(Outcome outcome);

    CFrameMgr& frames_;
    CMgrRv& data_;
    const HWND login_;
    std::set<CString> told_;
    CWorkerThread worker_;
    CTimer slow_{this, &CRefreshAllDlg::OfferToSkip};
    CTimer clock_{this, &CRefreshAllDlg::FollowLogin};
};
