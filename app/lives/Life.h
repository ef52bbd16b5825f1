// One customer's life with the real program: what he does follows from a seed alone, and his books are looked at
// whenever the program is at rest.
#pragma once

#include "LmProxy2/TSObject.h"
#include "clock/Clock.h"
#include "lives/Ledger.h"
#include "ui/Controls.h"
#include "ui/Timer.h"

class CDialog;
class CMainFrame;
class COrderConfirmDlg;
class CTradeReportPane;

namespace life
{
// Chance that is the same for the same seed.
class CChance
{
public:
    explicit CChance(std::uint64_t key) : key_(key) {}
    int Below(int limit); // from 0 up to, not including it
    bool OneIn(int count) { return Below(count) == 0; }

private:
    std::uint64_t key_;
};

class CLife;
struct Act {
    const char* name;
    int weight; // how often he does it, beside the others
    void (*perform)(CLife& life, CChance& chance);
};
std::span<const Act> GetActs(); // Acts.cpp; a new one is a line there

class CLife : public CCmdTarget
{
public:
    explicit CLife(int seed);

    // Only these of the acts that follow from the seed; none: all. What each does is the same either way.
    void Live(int acts, const std::vector<int>& chosen);
    const std::vector<CString>& GetFaults() const { return faults_; }

    // --- For acts
    static CMainFrame& GetFrame();
    static CTradeReportPane& GetReports();
    CLedger& GetLedger() { return ledger_; }
    void PassTime(int milliseconds); // the market goes on, and stands still again
    void Restart() { isLeaving_ = true; }
    static std::vector<CComboBox*> ListAccountBoxes();                       // that he sees, in whatever window
    void Turn(const CWnd& box) { accounts_.erase(box.GetSafeHwnd().value); } // by his own hand
    // What he orders, changes or cancels next is for the account that stands there.
    void ActFor(const CWnd& box) { account_ = box.GetWindowText(); }
    const CString& GetAccount() const { return account_; }
    // What he orders now closes what this account holds: it may leave less, and nothing on the other side.
    // How much that can be; 0: it holds nothing, or has ordered that already.
    int Close(const CString& symbol, const AccInfo& account);
    // He cancels all that this account has ordered, also what is still on its way.
    void CancelAll(const CString& account) { cancelled_ = {account, false}; }
    void Aim(HWND ladder, Armed row) { aim_ = {ladder, std::move(row)}; }
    void BecomeSomebodyElse(); // at the next login
    void LogOut();
    static void Obey(const CString& command); // of the house (demo/directory)
    static bool HearsReports();               // all lines are up, as the status bar has it

private:
    using Settings = std::vector<std::pair<CString, CString>>; // how he has his reports told, and how he trades
    static Settings ReadSettings();
    void LogIn();
    void LiveOnce();
    void Do(int number);
    void Perform(CChance chance);
    void LookSoon();
    void Look();
    bool ComesBackToQuestion() const;
    void ReadNotices();
    void ReadReportList();
    void Answer(CDialog& dialog);
    void AnswerQuestion(COrderConfirmDlg& question, CChance& chance);
    void AwaitRest();
    void AwaitTouched();
    void Check(const CString& after);
    bool IsUpToDate(const CString& account) const;
    void CheckAccounts();
    void CheckClosed();
    void CheckCancelled();
    void CheckLists();
    void CheckLadders();
    void CheckSymbol();
    void CheckPrices();
    void CheckMoney();

    const std::uint64_t seed_;
    const CString picture_; // of the window as a fault was found
    CString customer_ = "several";
    std::vector<int> waiting_; // the numbers of the acts that are still to come
    CLedger ledger_;
    std::vector<CString> faults_;
    std::map<std::uintptr_t, CString> accounts_; // that each box showed at the last look
    CString account_;                            // for which he acts; empty: no box says it
    struct Closed {
        CString symbol;
        AccInfo account;
        int left; // as he began
    };
    std::vector<Closed> closed_;
    std::pair<CString, bool> cancelled_; // an account; whether he has agreed, and ordered nothing since
    std::pair<HWND, Armed> aim_;         // where he last pressed in a ladder to cancel or replace what stands there
    std::optional<Settings> stored_;     // as the program last ended
    bool isStale_ = false;               // time has passed while no reports came
    std::vector<CString> asked_; // accounts whose lists the program has asked for since, as he has ordered there
    bool isLeaving_ = false;
    const char* act_ = "starts the program"; // what he does at the moment
    int worked_ = 0;                         // by the windows' thread, at the last look

    HWND front_;                  // the dialog that stood there at the last look
    HWND answered_;               // he knows by now what he answers
    HWND standing_;               // a question that waits while he does something else
    std::vector<HWND> answering_; // dialogs whose keys he is pressing
    struct Shown {
        house::Time time;
        CString account; // for which he has asked
    };
    std::map<std::uintptr_t, Shown> shown_; // each question
    std::vector<CString> listed_;           // what stood in his list of reports at the last look
    bool declines_ = false;
    int answers_ = 0;
    CTimer look_{this, &CLife::Look};
};
} // namespace life
