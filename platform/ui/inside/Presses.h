// Which presses count: those for what he could have seen when he made them.
//
// A press may have waited for the program; it is as old as the display says (Handling). What he presses means what it
// does since some moment: since it has come, was uncovered, has moved or changed its meaning (OnChange). From then on
// he needs the time of a double click to see that, and to answer a question that he has not asked for a second without
// other keys (Questions.h). Until then
// - a click does nothing, unless it can order nothing: one into a field, or on tabs
// - Enter, Space and Escape do nothing, nor does Delete outside of a field; other keys arrive
//
// He may also have seen all and yet mean something else. Nothing is done by
// - the second half of a double click whose first half did not count
// - a key that he still holds since another window had it
// - a key for the part where he works, behind a click that has led him elsewhere, or a logout (WorkPart.h)
// - what ends letters that he has typed over a question or a button, which took none of them
#pragma once

#include "core/Geometry.h"
#include "ui/inside/Questions.h"
#include "ui/inside/WorkPart.h"

#include <optional>
#include <vector>

class CWnd;
class QEvent;
class QKeyEvent;
class QMouseEvent;
class QWidget;

inline constexpr Message<void()> WM_FRAMECLOSED{0x112}; // he has closed it by the frame that the desktop gives it

class Presses
{
public:
    static Presses& Get();

    // Of what goes on later.
    struct Origin {
        std::int64_t made;         // when he made his last press for it, as one in a dialog
        std::int64_t begun = made; // and the one with which it began: what he has pressed since may be other work
    };

    // Lives while the toolkit hands on an event. What waits within a press for the next one, as a dialog does, handles
    // none meanwhile.
    class Handling
    {
    public:
        explicit Handling(const QEvent& event);
        explicit Handling(HWND closed); // by its frame: the press itself was not told
        // What was left for later goes on with the press in which that was done, or with none.
        explicit Handling(std::optional<Origin> origin);
        ~Handling();
        Handling(const Handling&) = delete;
        Handling& operator=(const Handling&) = delete;

    private:
        std::optional<int> outer_;
        std::int64_t outerPress_ = 0;
    };
    void GoOnFrom(const Origin& origin); // what is being handled has waited since then, and goes on with that press
    int GetDelay() const { return IsHandling() ? delay_ : 0; }
    std::int64_t GetLook() const; // when he last saw what moves, for the press that is being handled
    std::optional<Origin> GetHandled() const;

    // For a top-level window; for none in a menu, or a list that has dropped down.
    bool Counts(HWND topLevel, const QMouseEvent& press, const CWnd* target = nullptr);
    bool Counts(HWND topLevel, const QKeyEvent& press, const CWnd* focus);
    bool CountsInMenu(const QKeyEvent& press);
    bool IsKeyEarly() const { return isKeyEarly_; }
    std::int64_t GetRun() const { return run_; }
    void Miss();                                                 // what is being handled did not count where it came to
    bool EndsDoubleClick(const QMouseEvent& press, HWND window); // of presses that count
    bool IsLetGo(const QMouseEvent& release);                    // of a press that did not count: neither does this
    // While the window manager looks at a press, the display holds back what follows. Then it tells where the mouse is
    // by now. The place where he has let go, if this is another one:
    std::optional<CPoint> FollowMouse(const QMouseEvent& event);

    // What a press there means has changed, or what one into that window means.
    void OnChange(const CRect& onScreen, HWND window = {});
    void OnRise(HWND topLevel, const CRect& onScreen); // another one has covered it there until now
    void OnShow(const CWnd& topLevel);                 // it is about to come, or to go
    void OnHide(const CWnd& topLevel);
    void OnBring(HWND topLevel);                             // the program is about to bring it to the front
    void OnAsk(HWND topLevel);                               // and did so as he has asked for it
    void OnActivate(CWnd& topLevel);                         // it has come there
    void OnPart(const CWnd& part, const CRect& before = {}); // it comes or means something else, or moves from there
    void OnDrawn(const CRect& onScreen);                     // what has come to light there
    void OnPicture(std::int64_t begun);                      // it is on the screen now
    std::int64_t FindShown(std::int64_t drawn) const;        // when what was drawn then has come there

    void BeginQuestion(HWND dialog, std::vector<HWND> waiting); // these windows wait for its end
    void EndQuestion(HWND dialog);

    WorkPart& GetWorkPart() { return workPart_; }
    void OnLoss();    // what he works in may go now, by no press that was meant for it
    void OnUntaken(); // what he has typed, or clicked on, and so turned nowhere

    // How long ago the display has told of a press, by its stamp; 0 where nobody knows.
    static int MeasureDelay(std::uint64_t stamp);
    static int ReckonDelay(std::uint64_t stamp, std::int64_t now);
    // For tests, in whose time nobody waits.
    static inline int (*measureDelay)(std::uint64_t stamp) = &MeasureDelay;
    // Milliseconds that a question takes which he has not asked for, and a look at why a press did nothing.
    static inline int reading = 1'000;
    void SeeAll();

private:
    bool IsHandling() const;
    bool IsHisDoing() const; // what happens now, or else it happens by itself
    // Since when a press there means what it does now.
    std::int64_t FindChange(HWND topLevel, CPoint place, int tremble) const;
    std::int64_t FindRise(HWND topLevel, const CWnd& focus) const; // since when all that a key means there is in sight
    void Take(HWND topLevel, CPoint place, Questions::Press press = Questions::Press::Other);
    bool Ignore();
    void BeginPress(std::int64_t pressed);
    void FollowRun(std::int64_t pressed, HWND topLevel);

    struct Tap; // a key that he presses, where it comes to
    bool IsEarly(const Tap& tap) const;
    bool IsBehindLetters(const Tap& tap) const;
    void Take(const Tap& tap);
    void FollowFocus(bool wasThere); // in that window, before he pressed
    void Follow(CWnd& focus, bool wasThere);

    // --- The press that is being handled
    static constexpr int kNone = -1;
    int handling_ = kNone;     // the loop of events in which that is done
    int delay_ = 0;            // which it had
    std::int64_t handled_ = 0; // when he made it, which may be long ago
    bool isIgnored_ = false;

    // --- His last ones
    struct {
        HWND window;                // none: a menu or a list
        std::int64_t done = 0;      // what it has uncovered lies there since then
        CPoint place{1'000'000, 0}; // at first on no screen
        std::int64_t drawn = 0;     // that has come to the screen
        HWND clicked;
    } last_;                   // that counted
    std::int64_t pressed_ = 0; // the mouse or a key
    std::int64_t worked_ = 0;  // for no question and no menu
    std::int64_t run_ = 0;     // the first one of those that follow each other in a window without a pause
    std::int64_t tapped_ = 0;  // the last one of them
    HWND runIn_;               // and where that was

    // --- The windows
    struct {
        HWND window;
        std::int64_t since = 0;
    } active_;                  // the last one that had the keyboard
    std::vector<HWND> brought_; // by the program since his last press, unasked

    // --- The mouse
    struct {
        CPoint place, before;
        std::uint64_t moved = 0;
    } mouse_;                   // as the display has told it
    std::int64_t heldBack_ = 0; // until then nobody knows where he has pressed
    int ignored_ = 0;           // buttons that he holds since a press that did not count
    struct First {
        HWND window;
        unsigned button = 0;
        CPoint place;
        std::uint64_t stamp = 0;
    } first_; // press of what may become a double click
    struct Missed {
        CPoint place;
        std::int64_t since = 0;
    } missed_; // his last press, if that did not count: one more at once is its second half
    // When he pressed what was refused first where it came to, and the place of the last such press. He still goes by
    // what he saw then, until he has had the time to read or presses there once more.
    struct {
        std::int64_t since = 0;
        CPoint place;
    } look_;

    // --- Keys
    std::int64_t typed_ = 0;    // the last one that was for no field of a dialog
    bool isKeyEarly_ = false;   // it may be for what was there before
    bool isKeyIgnored_ = false; // it did not count: neither does that he lets it go
    HWND heldIn_;               // where he has pressed the one that he may still hold
    HWND lettersAt_;            // a button that had the keyboard when he typed them, and nothing else since
    bool strays_ = false;       // he types into a question what is meant for another window, without a pause
    WorkPart workPart_;
    WorkPart untaken_; // as it was before his last press

    // --- What has come, gone or changed
    struct Change {
        CRect place; // none for a window that has come; one that was there means the same where it still lies
        HWND window; // none: whichever lies there now
        std::int64_t since;
        bool isDrawn = true;
        bool isTyped = false; // his last key has brought it about, or came after it
        bool isHis = false;   // his press has brought it about
        HWND risen = {};      // the top-level window that has come to light there
    };
    bool IsAt(const Change& change, HWND topLevel, CPoint place) const;
    void RenewUndrawn();
    std::vector<Change> changes_;
    struct Picture {
        std::int64_t begun;
        std::int64_t shown;
    };
    std::vector<Picture> pictures_; // that took long
};
