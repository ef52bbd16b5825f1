// A customer who does anything in any order, and a plain model that says where he works by then. A key that may be for
// that part acts nowhere else, and is heard there.
//
// TEST_SEEDS=5000 lets so many customers try in place of a few. A failure tells the shortest way to it.
#include "ui/inside/WorkPart.h"
#include "testing/Desktop.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/Docking.h"
#include "ui/Frame.h"
#include "ui/Menu.h"
#include "ui/OpenDialogs.h"
#include "ui/OpenMenu.h"
#include "ui/OrdersByKeys.h"
#include "ui/Pointer.h"
#include "ui/Seen.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Visits.h"

#include <random>

namespace
{
using Pane = CXTPDockingPane;
// A window posts this to itself: a part then opens its dialog, a frame its menu. Both run a loop
// of their own, and posting lets the mouse press that asked for them end first.
constexpr Message<void()> kAsk{0x502};
constexpr int kF5 = VK_F1 + 4;

// A list, or a form with the field of a number. It tells which one has taken a key.
class Part : public CWnd
{
public:
    enum Kind { List, Form };
    Part(CWnd& parent, Kind is, CString called) : kind(is), name(std::move(called))
    {
        On(kAsk, &Part::Ask);
        Create({.parent = &parent, .style = WS_CHILD | WS_VISIBLE});
        if (kind == Form) number_.Create(*this, {.kind = ControlKind::Edit, .rect = {0, 0, 60, 20}});
    }
    // Climbs from a window to the part around it, or gives null. The climb ends at a top-level
    // window, so that a dialog whose parent is a part is not taken for that part, nor is the field
    // in it.
    static Part* Find(CWnd* window)
    {
        while (window && !dynamic_cast<Part*>(window))
            window = window->GetTopLevel() == window ? nullptr : window->GetParent();
        return dynamic_cast<Part*>(window);
    }
    void Ask()
    {
        // DoModal returns only when the dialog has ended, so this call stays on the stack while
        // the customer goes on acting elsewhere.
        Question question(DialogId{0}, this);
        question.DoModal();
    }
    CWnd& GetTarget() { return kind == Form ? static_cast<CWnd&>(number_) : *this; }

    const Kind kind;
    const CString name;
    // The part that last took a key, shared by all parts. Probe clears it before each key that it
    // tries and reads it right after.
    static inline const Part* acted = nullptr;

private:
    class Question : public CDialog
    {
    public:
        using CDialog::CDialog;

    private:
        bool OnInitDialog() override
        {
            // Each further dialog stands 190 lower, to the right of the frames and below the
            // ladder, so that it does not cover what the customer may click next.
            const int before = static_cast<int>(GetOpenDialogs().size());
            MoveWindow(GetClientRect().Offset({530, 210 + 190 * before}));
            return true;
        }
        const DialogTemplate* FindTemplate() const override
        {
            using enum ControlKind;
            // UseDialog finds these by number: 11 is the field, and 1 and 2 are at once the ids of
            // the buttons and the cases in which it presses them.
            static constexpr ControlTemplate kControls[] = {
                {.kind = Edit, .id = 11, .rect = {8, 8, 108, 28}},
                {.kind = Button, .id = 1, .rect = {8, 40, 58, 60}, .style = {.defaultButton = true}},
                {.kind = Button, .id = 2, .rect = {60, 40, 108, 60}}};
            static constexpr DialogTemplate kTemplate{.title = "Change", .size = {116, 68}, .controls = kControls};
            return &kTemplate;
        }
    };

    void OnLButtonDown(Keys, CPoint) override
    {
        if (kind == List) SetFocus();
    }
    void OnRButtonDown(Keys, CPoint) override { GetTarget().SetFocus(); }
    void OnSetFocus() override
    {
        if (kind == Form) number_.SetFocus();
    }
    void OnRButtonUp(Keys, CPoint) override { PostMessage(GetSafeHwnd(), kAsk()); }
    bool PreTranslateMessage(const Msg& msg) override
    {
        const auto* const pressed = msg.Get(WM_KEYDOWN);
        if (!pressed) return false;
        const Key key = std::get<0>(*pressed);
        // Keys with Ctrl, Escape and F5 do not count as taken by a part. Of the others a list
        // takes the key whole, while a form only notes it and lets all but Enter go on to its
        // field, which has to edit the number.
        if (key.held.control || key.code == VK_ESCAPE || key.code == kF5) return false;
        acted = this;
        return kind == List || key.code == VK_RETURN;
    }
    CEdit number_;
};

class Bar : public CWnd
{
public:
    explicit Bar(CWnd& parent) { Create({.parent = &parent, .style = WS_CHILD | WS_VISIBLE}); }
    std::function<void()> press;

private:
    void OnLButtonDown(Keys, CPoint) override
    {
        if (press) press();
    }
};

class Status : public Bar, public ILeavesKeyboard
{
    using Bar::Bar;
    // Clicks on it leave the keyboard where it is. The menu bar of a frame is of this type too, so
    // opening the menu does not by itself turn the customer anywhere.
    bool LeavesKeyboard(const CWnd&) const override { return true; }
};

// Two pages, of which one has a form, and two panes.
class Frame : public CFrameWnd
{
public:
    Frame(CString called, CPoint at) : name(std::move(called))
    {
        // The windows of a customer lie side by side: the frames from 10 and from 270, each 240
        // wide, the ladder from 530, torn-off panes below from 400 on. A click has to land on the
        // window it is meant for, so another window would need a free place of its own.
        Create({.rect = {at.x, at.y, at.x + 240, at.y + 340}, .style = WS_VISIBLE});
        docking.InstallDockingPanes(*this);
        orders = &docking.CreatePane(1, {90, 90}, DockSide::Left);
        entry = &docking.CreatePane(2, {90, 90}, DockSide::Bottom);
        bar.emplace(*this).press = [this] { OnSetFocus(); }; // as a button of the page's bar
        tabs.emplace(*this).press = [this] { TurnPage(); };
        status.emplace(*this);
        On(kAsk, &Frame::OpenMenu);
        menu.emplace(*this).press = [this] { PostMessage(GetSafeHwnd(), kAsk()); };
        page.Create({.parent = this, .style = WS_CHILD | WS_VISIBLE});
        list.emplace(page, Part::List, name + "'s list");
        form.emplace(page, Part::Form, name + "'s form");
        other.emplace(*this, Part::List, name + "'s other page");
        inOrders.emplace(*this, Part::List, name + "'s pane of orders");
        inEntry.emplace(*this, Part::Form, name + "'s pane with a form");
        orders->Attach(*inOrders);
        entry->Attach(*inEntry);
        orders->SetOptions(Pane::StaysInSight);
        int left = at.x;
        // Tears each pane off once at a known place and docks it again, for the time when a press
        // of its square tears it off. With at.x = 270, orders gets 270 to 380 and entry 390 to
        // 500, both below the frame, which ends at 360.
        for (Pane* const pane : {orders, entry}) {
            docking.FloatPane(*pane, {left, 400, left + 110, 520});
            docking.DockPane(*pane, pane->GetDirection());
            left += 120;
        }
        other->ShowWindow(false);
        RecalcLayout();
    }
    // Ends the windows while the parts and panes, which are members, still exist.
    ~Frame() override { DestroyWindow(); }
    void TurnPage()
    {
        const bool isFirst = list->IsWindowVisible();
        page.ShowWindow(!isFirst);
        other->ShowWindow(isFirst);
        OnSetFocus();
    }

    const CString name;
    CWnd page;
    CXTPDockingPaneManager docking;
    Pane* orders;
    Pane* entry;
    std::optional<Bar> bar, tabs;
    std::optional<Status> status, menu;
    std::optional<Part> list, form, other, inOrders, inEntry;
    const Part* cameFrom = nullptr; // when he went to the panes by keys

private:
    void OnLayout(const CRect& middle) override
    {
        // A layout may come while the constructor is still at work. inEntry is created last, so
        // once it is there the other optionals have a value too. A part created behind it would
        // need this check to ask for that one.
        if (!inEntry) return;
        CRect rest = middle;
        for (Bar* const each : std::initializer_list<Bar*>{&*bar, &*tabs, &*status, &*menu}) {
            each->MoveWindow({rest.left, rest.top, rest.right, rest.top + 20});
            rest.top += 20;
        }
        other->MoveWindow(rest);
        page.MoveWindow(rest);
        const CSize size = rest.Size();
        list->MoveWindow({0, 0, size.cx, size.cy / 2});
        form->MoveWindow({0, size.cy / 2, size.cx, size.cy});
    }
    void OpenMenu()
    {
        CMenu items;
        items.Append("&Change", {kMenuChoices.first});
        // Returns only when the menu has closed, so the customer's next step comes while this call
        // still waits. The dialog is then the list's, even if the other page is in front.
        const bool isChosen = items.ChooseFromPopupMenu(menu->GetWindowRect().TopLeft(), *this).has_value();
        input::SwitchTo(*this); // which a desktop leaves active meanwhile
        if (isChosen) list->Ask();
    }
    bool PreTranslateMessage(const Msg& msg) override
    {
        const auto* const pressed = msg.Get(WM_KEYDOWN);
        const bool turns = pressed && std::get<0>(*pressed).code == '1' && std::get<0>(*pressed).held.control;
        if (turns) TurnPage();
        return turns || CFrameWnd::PreTranslateMessage(msg);
    }
    // The keyboard belongs to the page.
    void OnSetFocus() override { (list->IsWindowVisible() ? *list : *other).SetFocus(); }
};

class Ladder : public CWnd, public IOrdersByKeys
{
public:
    Ladder()
    {
        Create({.rect = {530, 20, 700, 180}, .style = WS_VISIBLE});
        prices.emplace(*this, Part::List, "the ladder").MoveWindow({0, 40, 170, 160});
        volume.emplace(*this, Part::Form, "the ladder's volume").MoveWindow({0, 0, 170, 40});
        prices->SetFocus();
    }
    ~Ladder() override { DestroyWindow(); }
    std::optional<Part> prices, volume;
};

// Where he works by what he has done, whatever the program makes of it: where he has turned last.
class Model
{
public:
    // An earlier entry of the place goes before the new one is put last, so that closing it leads
    // to what came before and not to itself. Turning somewhere also settles what was open: the
    // second candidate, a loss, and an earlier Escape in that place.
    void TurnTo(CWnd& place)
    {
        std::erase(trail_, place.GetSafeHwnd());
        trail_.push_back(place.GetSafeHwnd());
        also = {};
        hasLost = false;
        std::erase(left_, place.GetSafeHwnd());
    }
    // Where he has closed one, he goes on where he worked before.
    void Close(const CWnd& closed)
    {
        // Handles whose windows no longer exist go as well. IsAround climbs by GetParent and,
        // unlike Part::Find, does not stop at a top-level window. With the trail list, pane's
        // part, closing the pane leaves the list as his place.
        std::erase_if(trail_, [&](HWND each) { return !FromHandle(each) || IsAround(closed, *FromHandle(each)); });
    }
    // The page that now shows takes over the entry of the hidden one at the same position, so the
    // order of the earlier places holds.
    void Replace(CWnd& page, CWnd& next) { std::ranges::replace(trail_, page.GetSafeHwnd(), next.GetSafeHwnd()); }
    void Lose() { trail_.clear(); }
    // Needs a place, as back() of an empty trail is undefined; LeavePane calls it only when
    // GetPlace has given a part.
    void Leave() { left_.push_back(trail_.back()); }
    bool HasLeft() const { return !trail_.empty() && std::ranges::count(left_, trail_.back()) > 0; }
    CWnd* GetPlace() const { return trail_.empty() ? nullptr : FromHandle(trail_.back()); }
    // The form or the dialog in which he types a number.
    CWnd* GetForm() const
    {
        CWnd* const place = GetPlace();
        // A part counts by its kind, a dialog only while its field has the focus. A hidden place,
        // or one that he has left by Escape, gives null.
        if (!place || !place->IsWindowVisible() || HasLeft()) return nullptr;
        const auto* const part = dynamic_cast<const Part*>(place);
        return (part ? part->kind == Part::Form : IsField(GetFocusIn(*place))) ? place : nullptr;
    }
    static bool IsAround(const CWnd& outer, const CWnd& window)
    {
        const CWnd* each = &window;
        while (each && each != &outer)
            each = each->GetParent();
        return each != nullptr;
    }

    bool hasLost = false; // something by a logout, and has turned nowhere since
    HWND also;            // to which he may have turned as well: nothing is promised there

private:
    std::vector<HWND> trail_; // the last one last
    std::vector<HWND> left_;  // by Escape: he types no number there any more
};

class Customer
{
public:
    struct Act {
        void (Customer::*what)(unsigned target);
        unsigned target; // any number: of those that are there then
    };
    static Act Choose(std::mt19937& chance);
    static std::vector<std::vector<Act>> ListFormerFaults();

    Customer()
    {
        // Both outlive a customer, so each one starts by emptying them; otherwise an attempt could
        // depend on the one before it.
        Presses::Get() = {};
        Visits::Get() = {};
        // Gives twelve targets, on whose order the fixed courses rely: 0 to 4 are the list, form,
        // other page, orders and entry of the first window, 5 to 9 those of the second, 10 and 11
        // the prices and the volume of the ladder.
        for (Frame* const frame : {&first, &second})
            for (auto* const part : {&frame->list, &frame->form, &frame->other, &frame->inOrders, &frame->inEntry})
                parts.push_back(&**part);
        parts.push_back(&*ladder.prices);
        parts.push_back(&*ladder.volume);
        input::Settle();
        Click(*first.list);
        model.TurnTo(*first.list);
    }
    CString Do(const std::vector<Act>& acts); // what went wrong

private:
    void Begin(CWnd& topLevel) // a click of his, for which the desktop brings the window forward
    {
        // Click ends this again after the press. If the press opens a loop of its own, Click may
        // come back late, so Look and ChooseInMenu end it as well.
        hurry.emplace();
        if (GetActiveWindow() != &topLevel) input::SwitchTo(topLevel), input::Settle();
    }
    // x goes 15, 25, 35, 5 in turn, all within the 60 wide field of a form, so that two clicks in
    // a row do not meet the same point.
    void Click(CWnd& window) { Click(window, {5 + 10 * (++clicks % 4), 10}); } // never a double click
    void Click(CWnd& window, CPoint at, input::Button button = input::Button::Left)
    {
        Begin(*window.GetTopLevel());
        input::Click(window, at, button);
        hurry.reset();
    }
    static bool MayClick(const CWnd& window) { return window.IsWindowVisible() && window.IsWindowEnabled(); }
    static Part& GetPage(Frame& frame) { return frame.list->IsWindowVisible() ? *frame.list : *frame.other; }
    Frame& GetFrame(unsigned target) { return target % 2 ? first : second; }
    std::pair<CXTPDockingPaneManager&, Pane&> GetPane(unsigned target)
    {
        Frame& frame = GetFrame(target);
        return {frame.docking, target / 2 % 2 ? *frame.orders : *frame.entry};
    }
    std::vector<CWnd*> ListTopLevels()
    {
        std::vector<CWnd*> all{&first, &second, &ladder};
        for (Frame* const frame : {&first, &second})
            for (Pane* const pane : {frame->orders, frame->entry})
                if (pane->IsFloating()) all.push_back(pane->GetTopLevel());
        std::erase_if(all, [](const CWnd* each) { return !MayClick(*each); });
        return all;
    }
    CWnd* PickTopLevel(unsigned target)
    {
        const std::vector<CWnd*> all = ListTopLevels();
        return all.empty() ? nullptr : all[target % all.size()];
    }
    void Say(const CString& what) { story += (story.empty() ? "" : "; ") + what; }

    // --- What he does
    void ClickInto(unsigned target)
    {
        Part& part = *parts[target % parts.size()];
        if (!MayClick(part)) return;
        Say("clicks into " + part.name);
        model.TurnTo(part);
        Click(part.GetTarget());
    }
    void ClickBar(unsigned target)
    {
        Frame& frame = GetFrame(target);
        const std::pair<CWnd*, const char*> bars[] = {{&*frame.bar, "bar"}, {&*frame.status, "status bar"}};
        const auto [bar, name] = bars[target / 2 % 2];
        if (!MayClick(*bar)) return;
        Say(Format("clicks on %s's %s", frame.name, name));
        CWnd* const place = model.GetPlace();
        // Read before the click, which may move the focus. The bar leads him to the page only if
        // he works in that same window, in something visible, and is not typing a number there.
        // The status bar leads him nowhere.
        const bool leads = bar == &*frame.bar && place && place->IsWindowVisible() && !model.GetForm() &&
                           !model.HasLeft() && place->GetTopLevel() == &frame;
        Click(*bar);
        if (leads) Arrive(GetPage(frame));
    }
    void ClickTab(unsigned target)
    {
        Frame& frame = GetFrame(target);
        if (!MayClick(*frame.tabs)) return;
        Say(Format("turns the page of %s", frame.name));
        TurnPage(frame, [&] { Click(*frame.tabs); });
    }
    void PressTabKey(unsigned)
    {
        auto* const frame = dynamic_cast<Frame*>(GetActiveWindow());
        if (!frame || !Part::Find(GetFocus()) || !frame->IsWindowEnabled()) return;
        Say(Format("turns the page of %s by Ctrl+1", frame->name));
        TurnPage(*frame, [] { input::PressKey('1', {.control = true}); });
    }
    void TurnPage(Frame& frame, const std::function<void()>& press)
    {
        // His situation is read first, because the press changes it. The hidden page hands its
        // entry to the shown one. If he was in the form, it has gone out of sight and he works
        // nowhere. If he worked elsewhere and typed no number, the new page is merely possible.
        CWnd* const place = model.GetPlace();
        const bool losesForm = place == &*frame.form;
        const bool leads = place && !model.GetForm() && !model.HasLeft() && place->GetTopLevel() == &frame;
        Part& before = GetPage(frame);
        press();
        if (!model.hasLost) model.Replace(before, GetPage(frame));
        if (losesForm) model.Lose();
        else if (leads) Arrive(GetPage(frame));
        else if (!model.GetForm()) model.also = GetPage(frame).GetSafeHwnd();
    }
    void FollowInto(Pane& pane, bool wasTyping) // which his press has opened, or torn off
    {
        const bool isThere = Part::Find(GetFocus()) == pane.GetChild();
        // The focus must really have gone into the pane. A docked pane does not take him away from
        // a number that he is typing, a torn-off one does.
        if (isThere && (pane.IsFloating() || !wasTyping)) Arrive(*pane.GetChild());
    }
    // Without a click into it. Who has lost what he worked in has yet to turn there.
    void Arrive(CWnd& part)
    {
        if (model.GetPlace() && !model.hasLost) model.TurnTo(part);
        else model.also = part.GetSafeHwnd();
    }
    void PressPane(unsigned target)
    {
        auto [docking, pane] = GetPane(target);
        const std::pair<CommandId, const char*> buttons[] = {{Pane::kPinButton, "pin"},
                                                             {Pane::kFloatButton, "square"},
                                                             {Pane::kFloatButton, "square"},
                                                             {Pane::kCloseButton, "cross"}};
        // Target 6 is the second window by 6 % 2 = 0, its orders by 6 / 2 % 2 = 1 and the square
        // by 6 / 4 % 4 = 1. The square stands twice in the table and so comes up as often as pin
        // and cross together.
        const auto [button, name] = buttons[target / 4 % 4];
        const CRect place = pane.GetButtonRect(button);
        if (pane.IsClosed() && pane.GetParent()->IsWindowEnabled()) {
            Bar& bar = *GetFrame(target).bar;
            if (!MayClick(bar)) return;
            Say("opens " + Part::Find(pane.GetChild())->name);
            // Lends the button of the bar the job of opening the pane for one click, then gives it
            // back its own. With true for wasTyping, only a pane that opens torn off becomes his
            // place.
            const std::function<void()> before = std::exchange(bar.press, [&] { docking.ShowPane(pane); });
            Click(bar);
            bar.press = before;
            return FollowInto(pane, true);
        }
        if (!MayClick(pane) || place.IsEmpty()) return;
        // The pin would hide a docked pane, which the model does not follow, so that press is left
        // out.
        const bool hides = button.value == Pane::kPinButton.value && !pane.IsFloating();
        if (hides) return;
        Say(Format("presses the %s of %s", name, Part::Find(pane.GetChild())->name));
        // Closing the pane in which he worked makes the page of that window possible, as the
        // keyboard may go there. The square makes the pane's part possible even while he types a
        // number, the pin only when he does not.
        if (button.value == Pane::kCloseButton.value) {
            const bool wasThere = model.GetPlace() && Model::IsAround(pane, *model.GetPlace());
            model.Close(pane);
            if (wasThere) model.also = GetPage(GetFrame(target)).GetSafeHwnd();
        } else if (!model.GetForm() || button.value == Pane::kFloatButton.value)
            model.also = pane.GetChild()->GetSafeHwnd();
        const bool wasTyping = model.GetForm();
        Click(pane, place.CenterPoint());
        FollowInto(pane, wasTyping);
    }
    void ClickCaption(unsigned target)
    {
        CWnd* const topLevels[] = {&first, &second, &ladder};
        CWnd* const topLevel = topLevels[target % 3]; // others have a caption of their own
        if (!MayClick(*topLevel)) return;
        Say("clicks on the caption of " + Name(*topLevel));
        const CWnd* const focus = GetFocusIn(*topLevel);
        Part* const part = Part::Find(GetFocusIn(*topLevel));
        // A click on a caption does not by itself turn him to the window. He goes to its part only
        // if the focus there is in a visible field, the window was not in front and no number is
        // begun elsewhere.
        const bool hasBegun = part && part->IsWindowVisible() && IsField(focus); // to enter something there
        if (hasBegun && topLevel != GetActiveWindow() && !model.GetForm()) Arrive(*part);
        const CRect rect = topLevel->GetWindowRect();
        // The caption lies just above the window's rectangle, hence top - 1. Afterwards the mouse
        // is put down at 790, 790, clear of the windows.
        SetCursorPos({rect.left + 20, rect.top - 1});
        Begin(*topLevel);
        hurry.reset();
        SetCursorPos({790, 790});
    }
    void SwitchWindow(unsigned target)
    {
        CWnd* const topLevel = PickTopLevel(target);
        if (!topLevel || topLevel == GetActiveWindow()) return;
        Say("goes by Alt+Tab to " + Name(*topLevel));
        input::PressKey(VK_CONTROL); // as he presses Alt
        input::SwitchTo(*topLevel);
        input::Settle();
        // He has chosen this window himself, so the part with the focus counts as his. In
        // SeeWindowCome the program does it, and there the model stays as it is on purpose.
        if (Part* const part = Part::Find(GetFocus())) Arrive(*part);
    }
    void SeeWindowCome(unsigned target)
    {
        CWnd* const topLevel = PickTopLevel(target);
        if (!topLevel || topLevel == GetActiveWindow()) return;
        Say("the program brings forward " + Name(*topLevel));
        topLevel->SetForegroundWindow();
        input::Settle();
    }
    void OpenDialog(unsigned target)
    {
        Part& part = *parts[target % parts.size()];
        if (!MayClick(part) || GetOpenDialogs().size() == 3) return;
        Say("opens a dialog from " + part.name);
        model.TurnTo(part);
        // Set before the click, since the dialog may already run when Click returns. The next Look
        // uses it to count the dialog as his place. The point 5, 30 lies below the 20 high field
        // of a form, so the part itself hears the right button.
        opens = true;
        Click(part, {5, 30}, input::Button::Right);
    }
    void OpenMenu(unsigned target)
    {
        Frame& frame = GetFrame(target);
        if (!MayClick(*frame.menu) || GetOpenDialogs().size() == 3) return;
        Say("clicks on the menu of " + frame.name);
        Click(*frame.menu);
    }
    void ChooseInMenu(unsigned target)
    {
        hurry.reset();
        // One target in four closes the menu. 'C' is the letter marked in "&Change", and the
        // dialog that it opens is picked up by the next Look.
        opens = target % 4 != 0;
        Say(opens ? "chooses a dialog there by its letter" : "presses Escape there");
        input::PressKey(opens ? 'C' : VK_ESCAPE);
    }
    void UseDialog(unsigned target)
    {
        const std::vector<CDialog*> open = GetOpenDialogs();
        if (open.empty()) return;
        CDialog& dialog = *open[target % open.size()];
        if (!MayClick(dialog)) return;
        const CString name = Format("dialog %d", static_cast<int>(target % open.size() + 1));
        // With one dialog open, target 4 gives 4 / 4 % 5 = 1, the first button, and 16 gives 4,
        // Escape. Close comes before each press that ends the dialog, since it compares handles
        // and parents, which go with the window.
        switch (target / 4 % 5) {
        case 0:
            Say("clicks into " + name);
            if (model.GetPlace() && !model.hasLost) model.TurnTo(dialog); // else it is that of the next login
            return Click(*dialog.CWnd::GetDlgItem(11));
        case 1:
        case 2:
            Say("presses a button of " + name);
            Close(dialog);
            return Click(*dialog.CWnd::GetDlgItem(static_cast<int>(target / 4 % 5)));
        case 3:
            Say("closes by its cross " + name);
            Close(dialog);
            Begin(dialog);
            input::Close(dialog);
            input::Settle();
            return hurry.reset();
        default:
            if (GetActiveWindow() != &dialog) return;
            Say("presses Escape in " + name);
            Close(dialog);
            return input::PressKey(VK_ESCAPE);
        }
    }
    // From elsewhere he has come back to the window in which he has opened it.
    void Close(CDialog& dialog)
    {
        model.Close(dialog);
        // Look notes a dialog at each step that he spends elsewhere, so its handle may stand in
        // left several times; erase takes them all. The next Look then counts the part to which
        // the focus has come back.
        comesBack = std::erase(left, dialog.GetSafeHwnd()) > 0;
    }
    void PressKey(unsigned target)
    {
        const int keys[] = {VK_DOWN, '5', VK_RETURN, VK_DELETE};
        Part* const part = Part::Find(GetFocus());
        if (!part) return;
        const int key = keys[target % 4];
        Say(Format("presses key %d at %s", key, part->name));
        const bool isThere = model.GetPlace() == part;
        // The arrow turns him to the part in any case. A figure, or Delete in a form, does so
        // unless he has a number begun in another window. Enter, and Delete in a list, count only
        // where he works already.
        if (isThere || key == VK_DOWN || (Edits(key, *part) && !IsElsewhere(*part))) model.TurnTo(*part);
        input::PressKey(key);
    }
    void PressCommand(unsigned target) // which means the same wherever he works
    {
        // Leaves the model untouched: the keys that Probe tries afterwards must act, or not act,
        // just as before.
        if (!Part::Find(GetFocus())) return;
        Say(target % 2 ? "presses F5" : "presses Ctrl+S");
        if (target % 2) input::PressKey(kF5);
        else input::PressKey('S', {.control = true});
    }
    void GoToNextPane(unsigned)
    {
        Part* const part = Part::Find(GetFocus());
        if (!part) return;
        Say("goes to the next pane by Ctrl+F6");
        Frame* const frame = FindAround<Frame>(part);
        // Set when he starts from outside the panes, so that LeavePane can tell whether Escape has
        // led back there. Once Ctrl+F6 has come round to a page again, it is forgotten.
        if (frame && !FindAround<Pane>(part)) frame->cameFrom = part;
        input::PressKey(VK_F1 + 5, {.control = true});
        input::Settle();
        Part* const next = Part::Find(GetFocus());
        if (frame && next && !FindAround<Pane>(next)) frame->cameFrom = nullptr;
        if (next && next != part) model.TurnTo(*next);
    }
    // That leads him back to where he came from, or to what he may not mean.
    void LeavePane(unsigned)
    {
        Part* const part = Part::Find(GetFocus());
        if (!part || !FindAround<Pane>(part)) return;
        Say("presses Escape in " + part->name);
        input::PressKey(VK_ESCAPE);
        input::Settle();
        Part* const next = Part::Find(GetFocus());
        if (model.GetPlace() == part) model.Leave();
        // The way back serves once, even if the focus goes elsewhere. Only the part from which he
        // came becomes his place; another one that gets the focus is not counted.
        const Part* const before = std::exchange(FindAround<Frame>(part)->cameFrom, nullptr);
        if (next && next == before) Arrive(*next);
    }
    void LoseForm(unsigned target)
    {
        Frame& frame = GetFrame(target);
        if (!frame.IsWindowEnabled() || frame.entry->IsClosed()) return;
        Say("a logout takes " + frame.inEntry->name);
        // Read before the pane closes. hasLost is set whatever he worked in, and from then on
        // Arrive turns him nowhere and TurnPage swaps no entries, until a TurnTo ends it.
        const CWnd* const place = model.GetPlace();
        TellOfLoss();
        frame.docking.ClosePane(*frame.entry);
        input::Settle();
        if (place && Model::IsAround(*frame.entry, *place)) model.Lose();
        model.hasLost = true;
    }

    static CString Name(const CWnd& topLevel)
    {
        if (const auto* const frame = dynamic_cast<const Frame*>(&topLevel)) return frame->name;
        if (dynamic_cast<const Ladder*>(&topLevel)) return "the ladder";
        // The window of a torn-off pane has no name of its own here and is called after the part
        // in the pane.
        for (CWnd* const child : topLevel.GetChildren())
            if (const auto* const pane = dynamic_cast<const Pane*>(child)) return Part::Find(pane->GetChild())->name;
        return "?";
    }
    static bool Edits(int key, const Part& part)
    {
        return key == '5' || ((key == VK_DELETE || key == VK_BACK) && part.kind == Part::Form);
    }
    bool IsElsewhere(Part& part) const
    {
        // Another part of the same window is not elsewhere: typing there is taken for turning
        // there.
        CWnd* const form = model.GetForm();
        return form && form->GetTopLevel() != part.GetTopLevel();
    }

    void Look()
    {
        // Brings the model up to date with what the last act has led to, before the next one
        // begins. opens and comesBack hold for one look each. Dialogs that are not in front are
        // noted as left before the keys are tried.
        hurry.reset();
        input::Settle();
        CWnd* const dialog = std::exchange(opens, false) ? GetActiveWindow() : nullptr;
        if (dynamic_cast<CDialog*>(dialog)) Arrive(*dialog);
        Part* const part = Part::Find(GetFocus());
        if (std::exchange(comesBack, false) && part) Arrive(*part);
        for (const CDialog* const each : GetOpenDialogs())
            if (each != GetActiveWindow()) left.push_back(each->GetSafeHwnd());
        Probe();
    }
    // The keys that may be for the part where he works, each as if it was the next one that he presses.
    void Probe()
    {
        Part* const part = Part::Find(GetFocus());
        if (!part || !failure.empty()) return;
        const bool isThere = model.GetPlace() == part;
        for (const int key : {VK_DELETE, VK_BACK, VK_RETURN, int{'5'}}) {
            // A figure typed where he does not work yet would itself turn him there, so it may act
            // and is not tried. While he has a number begun in another window it is tried, and
            // must not act.
            if (Edits(key, *part) && !isThere && !IsElsewhere(*part)) continue; // by which he turns there
            // The key is only a trial: what the program has noted about presses and visits is put
            // back after it, so that it bears neither on the next key nor on the next act.
            const Presses presses = Presses::Get();
            const Visits visits = Visits::Get();
            Part::acted = nullptr;
            input::PressKey(key);
            Presses::Get() = presses;
            Visits::Get() = visits;
            // It is right that a key acts where he works or in the part named by also, and that it
            // is swallowed elsewhere. Two things are failures: acting in some other part, and
            // silence in the part where he works.
            if (Part::acted ? isThere || part->GetSafeHwnd() == model.also : !isThere) continue;
            auto* const place = dynamic_cast<Part*>(model.GetPlace());
            failure = Format("key %d %s %s, he works in %s",
                             key,
                             Part::acted ? "acts in" : "is not heard in",
                             part->name,
                             place              ? place->name
                             : model.GetPlace() ? "a dialog"
                                                : "nothing");
            return;
        }
    }

    Frame first{"window 1", {10, 20}}, second{"window 2", {270, 20}};
    Ladder ladder;
    std::vector<Part*> parts;
    std::optional<input::Hurry> hurry;
    Model model;
    bool opens = false, comesBack = false;
    std::vector<HWND> left; // the dialogs that he has left open
    int clicks = 0;
    CString story, failure;
};

Customer::Act Customer::Choose(std::mt19937& chance)
{
    using Me = Customer;
    // ClickInto stands twice to come up twice as often. ChooseInMenu is left out because Do calls
    // it while a menu is open. An entry more or less changes the courses of the seeds, as the
    // choice is a remainder by the number of entries.
    static constexpr decltype(Act::what) kActs[] = {&Me::ClickInto,
                                                    &Me::ClickInto,
                                                    &Me::ClickBar,
                                                    &Me::ClickTab,
                                                    &Me::ClickCaption,
                                                    &Me::PressPane,
                                                    &Me::SwitchWindow,
                                                    &Me::SeeWindowCome,
                                                    &Me::OpenDialog,
                                                    &Me::OpenMenu,
                                                    &Me::UseDialog,
                                                    &Me::PressKey,
                                                    &Me::PressCommand,
                                                    &Me::PressTabKey,
                                                    &Me::GoToNextPane,
                                                    &Me::LeavePane,
                                                    &Me::LoseForm};
    // Two draws for each act, first what and then the target. std::mt19937 gives the same numbers
    // for a seed on each platform, so a reported seed can be run again.
    const auto what = kActs[chance() % std::size(kActs)];
    return {what, static_cast<unsigned>(chance())};
}

std::vector<std::vector<Customer::Act>> Customer::ListFormerFaults()
{
    using Me = Customer;
    // The figures are read by the acts: OpenDialog 11 is parts[11], the ladder's volume, ClickTab
    // 0 is even and so means the second window, UseDialog 0 clicks into the dialog and UseDialog
    // 16 presses Escape. Whoever changes how an act reads its target, or the order of parts,
    // changes these courses too.
    return {
        // Escape in a dialog of the ladder, behind a click on a tab of another window
        {{&Me::OpenDialog, 11}, {&Me::ClickTab, 0}, {&Me::UseDialog, 0}, {&Me::UseDialog, 16}},
        // Ctrl+F6 beside a torn-off pane that waits for its dialog
        {{&Me::PressPane, 6}, {&Me::OpenDialog, 8}, {&Me::ClickBar, 0}, {&Me::GoToNextPane, 0}, {&Me::UseDialog, 4}},
        // Escape in a pane to which the end of a dialog has led him
        {{&Me::GoToNextPane, 0}, {&Me::OpenDialog, 4}, {&Me::UseDialog, 4}, {&Me::LeavePane, 0}},
        // a letter in a menu of another window, and Escape in its dialog
        {{&Me::ClickInto, 1}, {&Me::OpenMenu, 0}, {&Me::ChooseInMenu, 1}, {&Me::UseDialog, 16}},
        // F5 behind a click on the caption of another window
        {{&Me::ClickInto, 1}, {&Me::ClickCaption, 1}, {&Me::PressCommand, 1}},
        // Backspace for his figure, in the field of another window
        {{&Me::ClickInto, 6}, {&Me::ClickInto, 1}, {&Me::ClickCaption, 1}},
        // a figure behind the dialog of a form, to which he has come back from that of another window
        {{&Me::OpenDialog, 1}, {&Me::ClickInto, 6}, {&Me::UseDialog, 4}},
        // Delete behind a dialog that he has opened where Escape in a pane had led him
        {{&Me::ClickInto, 3}, {&Me::LeavePane, 0}, {&Me::OpenMenu, 1}, {&Me::ChooseInMenu, 1}, {&Me::UseDialog, 4}},
        // Delete for his figure, in the page to which a key has turned
        {{&Me::ClickInto, 4}, {&Me::PressTabKey, 0}},
    };
}

CString Customer::Do(const std::vector<Act>& acts)
{
    // The acts are handed over as steps, because a dialog or a menu opened by one of them runs a
    // loop in which the next ones must still come. While a menu is open the step chooses in it,
    // whichever act was drawn. Once a failure is noted, the acts that follow are skipped.
    std::vector<std::function<void()>> steps;
    for (const Act& act : acts)
        steps.push_back([this, act] {
            if (IsMenuOpen()) return ChooseInMenu(act.target);
            Look();
            if (failure.empty()) (this->*act.what)(act.target);
        });
    // A menu opened by the last act is closed in a step of its own, before the last look at the
    // focus. Then the dialogs are cancelled, since their DoModal calls have to return before the
    // windows of this customer go.
    steps.push_back([this] {
        if (IsMenuOpen()) ChooseInMenu(0);
    });
    steps.push_back([this] {
        Look();
        for (CDialog* const dialog : GetOpenDialogs())
            dialog->EndDialog(DialogResult::Cancel);
    });
    input::During(steps, [] {});
    return failure.empty() ? CString() : story + ": " + failure;
}

TEST(WorkPart, AKeyThatMayBeForThePartWhereHeWorksActsNowhereElse)
{
    const char* const wanted = getenv("TEST_SEEDS");
    // A text that is no number gives 0 by atoi, and then only the fixed courses run.
    const unsigned seeds = wanted ? static_cast<unsigned>(atoi(wanted)) : 30;
    // Each attempt has a new customer with new windows and a new model, so that a shortened course
    // is judged by itself.
    const auto attempt = [](const std::vector<Customer::Act>& acts) { return Customer().Do(acts); };
    for (const std::vector<Customer::Act>& acts : Customer::ListFormerFaults())
        EXPECT_EQ(attempt(acts), "");
    for (unsigned seed = 0; seed < seeds; ++seed) {
        std::mt19937 chance(seed);
        std::vector<Customer::Act> acts;
        while (acts.size() < 12)
            acts.push_back(Customer::Choose(chance));
        CString failure = attempt(acts);
        // Takes out one act at a time, from the last to the first, and keeps the shorter course if
        // it still fails, along with its message. Going backwards keeps the index valid: without
        // entry 11 of twelve, entries 0 to 10 stand where they were. A course that passes skips
        // the loop.
        for (std::ptrdiff_t each = std::ssize(acts); !failure.empty() && each-- > 0;) {
            std::vector<Customer::Act> fewer = acts;
            fewer.erase(fewer.begin() + each);
            const CString still = attempt(fewer);
            if (!still.empty()) acts = fewer, failure = still;
        }
        EXPECT_EQ(failure, "") << "seed " << seed;
    }
}
} // namespace
