// Shows the pages of the customer's list one after the other, until he does something himself.
#pragma once

#include "frame/AutoPlayList.h"
#include "ui/Timer.h"

class CMainFrame;

class CAutoPlay : public CCmdTarget
{
public:
    static constexpr int kTicksPerSecond = 2;

    explicit CAutoPlay(CMainFrame& frame);

    void StartAutoPlay(CAutoPlayList list); // not with an empty one
    void StopAutoPlay() { clock_.Stop(); }
    bool IsPlaying() const { return clock_.IsRunning(); }
    void AutoPlayTick();

    // Each key and click in the main window passes here.
    void OnInput(const Msg& msg);

private:
    void SetUp();
    std::vector<CAutoPlayList::Entry> FindPages() const;
    void ShowNextPage();
    void OnPageShown();
    void OnPageRenamed(const CString& from, const CString& to);

    CMainFrame& frame_;
    CAutoPlayList list_;
    std::size_t next_ = 0;
    int ticksLeft_ = 0;
    bool isTurning_ = false;
    CTimer clock_{this, &CAutoPlay::AutoPlayTick};
};
