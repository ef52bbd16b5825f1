// The first login of a run waits until the tables of the market have been read: exchanges, symbols, groups. So the
// customer's pages open whole. When it takes long a window tells him, and he may go on; they come while he works.
#pragma once

#include "RvProxy/Notify.h"
#include "core/Thread.h"
#include "program/RefreshAllDlg.h"
#include "ui/Timer.h"

#include <optional>

// A window without a picture inside the one that logs in. Who no longer waits destroys it.
class CRefreshAllWorker : public CWnd
{
public:
    // After an accepted login, before the customer is let in. Null: there is nothing to wait for.
    static CRefreshAllWorker* Begin(CWnd* above, CWnd& login);

    static inline int showAfter = 400; // milliseconds: a window that is gone again so soon would only flicker
    static inline int skipAfter = 10'000;
    static inline int patience = 60'000;

    explicit CRefreshAllWorker(CWnd* above);

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    enum class Outcome { Done, Skipped, Failed };

    int OnRvNotify(const RvNotify& notify);
    void OnDone(bool isDone) { EndWith(isDone ? Outcome::Done : Outcome::Failed); }
    void OnSkip() { EndWith(Outcome::Skipped); }
    void ShowProgress();
    void OfferToSkip() { progress_.OfferToSkip(); }
    void FollowLogin();
    void EndWith(Outcome outcome); // once the login stands, if it is just being renewed
    void Finish(Outcome outcome);

    CRefreshAllDlg progress_;
    CWorkerThread worker_;
    std::optional<Outcome> outcome_;
    CTimer late_{this, &CRefreshAllWorker::ShowProgress};
    CTimer slow_{this, &CRefreshAllWorker::OfferToSkip};
    CTimer clock_{this, &CRefreshAllWorker::FollowLogin};
};
