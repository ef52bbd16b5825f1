/*
 * Builds dialog windows from templates, runs them modally or beside other windows, and carries
 * values between their controls and variables. DoModal and CreateModeless both go through
 * CreateFromTemplate, during which OnCreate makes the controls, fills them and calls OnInitDialog.
 * A modal dialog then disables its owner and runs a Loop until EndDialog or OnDestroy quits it;
 * the owner is given back before the window goes. Values pass through DoDataExchange in either
 * direction, and a refused one leaves it as an exception that FromControls catches. Resizable
 * dialogs move their controls from the places recorded at the template's size.
 */
#include "ui/Dialog.h"

#include "core/Log.h"
#include "core/Thread.h"
#include "ui/FirstFocus.h"
#include "ui/FrameDrag.h"
#include "ui/FrameworkTexts.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/inside/Control.h"
#include "ui/inside/Front.h"
#include "ui/inside/Handling.h"
#include "ui/inside/Presses.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"

#include <QEventLoop>
#include <QLabel>
#include <QPushButton>
#include <QThread>
#include <cmath>

// A modal dialog's own loop of events. It ends with its dialog, whoever ends that.
class CDialog::Loop : public QEventLoop
{
public:
    // Takes the list of windows that are handling something and leaves an empty one for what
    // happens inside this loop. The destructor puts the old list back, so nested loops have to end
    // in reverse order, as they do on the stack.
    explicit Loop(CDialog& dialog)
        : dialog_(dialog), self_(dialog.GetSafeHwnd()), waiting_(std::exchange(GetHandlingWindows(), {}))
    {
    }
    ~Loop() override { GetHandlingWindows() = waiting_; }
    const std::vector<HWND>& GetWaiting() const { return waiting_; }

    // Something that opened later is still open, and this one can only go on after it.
    bool IsBeneathAnother() const { return thread()->loopLevel() > level_; }
    void HandOn(bool isDone); // the keyboard

private:
    CDialog& dialog_;
    const HWND self_; // also once that has gone
    const std::vector<HWND> waiting_;
    // The level that exec() will bring. Started from a main loop at level 1 this is 2; once a
    // further dialog runs its own loop the thread is at 3, and IsBeneathAnother becomes true.
    const int level_ = thread()->loopLevel() + 1;
};

CDialog::CDialog(DialogId id, CWnd* owner) : id_(id), owner_(owner)
{
    // The command ids are the values of DialogResult, and IsDialogMessage sends the same ones for
    // Enter and Escape. Both handlers are virtual, so an override is what runs.
    On(CommandId{static_cast<int>(DialogResult::Ok)}, &CDialog::OnOK);
    On(CommandId{static_cast<int>(DialogResult::Cancel)}, &CDialog::OnCancel);
}

CDialog::~CDialog() = default;

bool CDialog::CreateFromTemplate(CWnd* owner)
{
    // Set only while the window is being made: OnCreate reads it, and EndDialog takes it as the
    // sign that it must not destroy the window yet.
    template_ = FindTemplate();
    if (!template_) {
        LogLine(Format("Dialog %d is missing in the language library", id_.value));
        return false;
    }
    const DialogStyle& style = template_->style;
    size_ = template_->size;
    // An earlier run may have left its end and its answer here, as one object can be shown again.
    hasEnded_ = false;
    result_ = DialogResult::Cancel;

    CRect rect{0, 0, size_.cx, size_.cy};
    if (!style.child) {
        // It comes up where he looks, whichever window it belongs to.
        const CWnd* const front = GetActiveWindow();
        // The active window goes before the owner, and without either the first monitor's work
        // area serves. With the middle at x = 500 and a width of 300 the left edge is 350.
        const CWnd* const beneath = front ? front : owner;
        const CPoint middle = (beneath ? beneath->GetWindowRect() : GetMonitors().front().workArea).CenterPoint();
        rect = rect.Offset({middle.x - size_.cx / 2, middle.y - size_.cy / 2});
    }
    const unsigned kind = style.child ? WS_CHILD : style.noCaption ? WS_POPUP : WS_POPUP | WS_CAPTION;
    const bool created = Create({.parent = owner,
                                 .id = id_.value,
                                 .title = CString(template_->title),
                                 .rect = rect,
                                 .style = kind,
                                 .topmost = style.topmost});
    template_ = nullptr;
    return created;
}

bool CDialog::OnCreate()
{
    WindowWidget& widget = *WindowWidget::Of(*this);
    if (!template_->style.child) {
        // Equal least and greatest sizes fix the window; a resizable one can only grow beyond its
        // template.
        widget.setMinimumSize(size_.cx, size_.cy);
        if (!template_->style.resizable) widget.setMaximumSize(size_.cx, size_.cy);
        MoveOntoScreen(*this);
    }
    for (const ControlTemplate& item : template_->controls) {
        const auto member = members_.find(item.id);
        // A control registered as a member is created in place and stays with its holder, while
        // others are made here and given to the window. Id 0 is never looked up, and a kind for
        // which NewControl returns nothing is skipped without failing.
        if (item.id != 0 && member != members_.end()) {
            if (!member->second->Create(*this, item)) return false;
        } else if (auto control = NewControl(item.kind)) {
            if (!control->Create(*this, item)) return false;
            GiveToWindow(std::move(control));
        }
    }
    LinkLabels();
    // OnInitDialog may destroy the window, so the handle is kept and looked up afterwards instead
    // of asking a member.
    const HWND self = GetSafeHwnd();
    // Before OnInitDialog, so that it finds the controls filled and can still change them.
    ToControls();
    const bool wantsFocus = OnInitDialog();
    if (FromHandle(self) != this) return false;
    if (wantsFocus) SetFirstFocus();
    return true;
}

// A label is the name of the control that follows: a click on it leads there, and so does its letter behind an "&".
void CDialog::LinkLabels()
{
    QLabel* label = nullptr;
    for (CWnd* const child : GetChildren()) {
        QWidget* const control = WindowWidget::Of(*child)->GetControl();
        // Only the child directly after a label becomes its buddy: with label, edit, button, the
        // edit is linked and the button is not. A label at the end gets none.
        if (label) label->setBuddy(control);
        label = qobject_cast<QLabel*>(control);
    }
}

// Goes by the order of the children and returns false if none is a tab stop. An edit field is
// selected whole, so that typing replaces its text.
bool FocusFirstControl(const CWnd& dialog)
{
    for (CWnd* const child : dialog.GetChildren()) {
        if (!child->IsTabStop()) continue;
        child->SetFocus();
        if (auto* const edit = dynamic_cast<CEdit*>(child)) edit->SelectAll();
        return true;
    }
    return false;
}

void CDialog::SetFirstFocus() { FocusFirstControl(*this); }

namespace
{
// A window with what floats beside it: its bars act on it as its own menus do. Its other dialogs go their own way.
std::vector<HWND> DisableWithFloating(CWnd& owner)
{
    // The owner has to be first in the list, since GiveOwnerBack recognises it by that place.
    std::vector<HWND> disabled{owner.GetSafeHwnd()};
    for (CWnd* const owned : owner.GetChildren()) {
        const bool floats = owned->GetTopLevel() == owned && !dynamic_cast<CDialog*>(owned);
        // What is disabled already stays out of the list, or the end of this dialog would enable
        // it too early.
        if (floats && owned->IsWindowVisible() && owned->IsWindowEnabled()) disabled.push_back(owned->GetSafeHwnd());
    }
    for (const HWND each : disabled)
        if (CWnd* const window = FromHandle(each)) window->EnableWindow(false);
    return disabled;
}
} // namespace

DialogResult CDialog::DoModal()
{
    // The owner may be a control or a page, but it is the whole window around it that has to be
    // disabled.
    CWnd* const owner = owner_ ? owner_->GetTopLevel() : GetActiveWindow();
    // OnInitDialog may have called EndDialog already; its answer is then returned without the
    // dialog ever being shown.
    if (!CreateFromTemplate(owner) || hasEnded_) {
        DestroyWindow();
        return result_;
    }
    // An owner that another dialog has disabled is left alone, and disabled_ stays empty: that
    // other one has the list.
    if (owner && owner->IsWindowEnabled()) disabled_ = DisableWithFloating(*owner);

    Loop loop(*this);
    loop_ = &loop;
    Presses::Get().BeginQuestion(GetSafeHwnd(), loop.GetWaiting());
    StandInFront(*this); // else it would flash beneath a pinned window
    ShowWindow(true);
    SetForegroundWindow();
    // Showing the window can already end or destroy it. A quit() from before exec() would be
    // forgotten, so the loop must not start then.
    if (!hasEnded_ && GetSafeHwnd()) loop.exec();
    // DestroyWindow below leads to OnDestroy, which must not quit a loop that is over.
    loop_ = nullptr;
    // A loop inside may go on for long after his choice, and his window end in there.
    if (!GetSafeHwnd()) result_ = DialogResult::Cancel;
    loop.HandOn(true);
    DestroyWindow();
    if (answered_ != 0) Presses::Get().GoOnFrom({std::exchange(answered_, 0)}); // the market may have gone on since
    return result_;
}

// Before the dialog goes: else the desktop would choose where he types, be it in another program or in a dialog that
// lies hidden.
void CDialog::Loop::HandOn(bool isDone)
{
    Visits& visits = Visits::Get();
    const bool isHere = visits.IsIn(self_);
    Presses::Get().EndQuestion(self_);
    // After EndDialog beneath another dialog this method runs a second time from DoModal. If the
    // answer was not done with, the owner stays disabled until then.
    if (isDone) dialog_.GiveOwnerBack();
    if (!isHere) return;
    // What has to be answered before his choice takes effect comes forward, or that would seem to be ignored.
    const std::vector<HWND> waiting = Questions::Get().List();
    // While the answer has yet to take effect, the last of the waiting questions is the one to
    // lead him to. Otherwise FindNext chooses.
    CWnd* const next = isDone || waiting.empty() ? visits.FindNext(dialog_, true) : FromHandle(waiting.back());
    if (!next) return;
    if (!isDone) return visits.LeadOn(*next);
    next->SetForegroundWindow();
    visits.Add(next->GetSafeHwnd()); // the desktop tells of it only after the end of this one
}

// Unless another one has come over it meanwhile, or over this dialog: that has to be answered too.
void CDialog::GiveOwnerBack()
{
    // Emptied at once, so that a second call gives back nothing.
    const std::vector<HWND> disabled = std::exchange(disabled_, {});
    const CWnd* const owner = disabled.empty() ? nullptr : FromHandle(disabled.front());
    if (!owner) return;
    // Say A and B are open over one window and A, which disabled it, ends first. B found it
    // disabled and has no list, so it takes over A's and enables the window at its own end.
    for (CDialog* const open : GetOpenDialogs())
        if (open->GetParent() == owner || IsWithin(*open, this))
            return static_cast<void>(open->disabled_.insert(open->disabled_.end(), disabled.begin(), disabled.end()));
    for (const HWND each : disabled)
        if (CWnd* const window = FromHandle(each)) window->EnableWindow(true);
}

std::vector<CDialog*> GetOpenDialogs()
{
    std::vector<CDialog*> dialogs;
    // A handle whose window has gone, or is no dialog, gives null and is passed over.
    for (const HWND each : Questions::Get().List())
        if (auto* const dialog = dynamic_cast<CDialog*>(FromHandle(each))) dialogs.push_back(dialog);
    return dialogs;
}

// A copy, and an empty one if no question is open for this dialog.
std::vector<HWND> GetWaitingWindows(const CDialog& dialog)
{
    const Question* const question = Questions::Get().Find(dialog.GetSafeHwnd());
    return question ? question->waiting : std::vector<HWND>();
}

bool CDialog::CreateModeless(bool isShown)
{
    if (!CreateFromTemplate(owner_)) return false;
    ShowWindow(isShown);
    // Asked again because showing the window may have ended it.
    return GetSafeHwnd().value != 0;
}

void CDialog::EndDialog(DialogResult result)
{
    result_ = result;
    hasEnded_ = true;
    // Without a loop the dialog is modeless or still being made. The first is destroyed here; the
    // second is left to its creator, which is still working with it.
    if (!loop_) {
        if (!template_) DestroyWindow();
        return;
    }
    loop_->quit();
    // quit() takes effect only when control is back in this loop. With no loop above it that is
    // soon, and DoModal does the rest.
    if (!loop_->IsBeneathAnother()) return;
    // The moment of the press, not of its handling: at tick 5000 with a delay of 200 it is 4800.
    answered_ = GetTickCount() - GetInputDelay();
    loop_->HandOn(IsDoneBy(result));
    // Hidden only, since DoModal destroys it once its own loop returns.
    ShowWindow(false);
}

void CDialog::OnDestroy()
{
    hasEnded_ = true;
    // Whoever destroys the window ends DoModal too, which then answers Cancel because the handle
    // is gone.
    if (loop_) loop_->quit();
}

void CDialog::OnOK()
{
    // A refused value keeps the dialog open.
    if (FromControls()) EndDialog(DialogResult::Ok);
}

// A page within a dialog leaves the keys to that, or Escape would end the page alone.
bool CDialog::PreTranslateMessage(const Msg& msg)
{
    const CWnd* const topLevel = GetTopLevel();
    for (const CWnd* each = this; each != topLevel;) {
        each = each->GetParent();
        if (dynamic_cast<const CDialog*>(each)) return false;
    }
    return IsDialogMessage(*this, msg);
}

bool CDialog::FromControls(Refusing how)
{
    CDataExchange exchange(*this, true);
    try {
        // Fields exchanged before a refused one have already taken their new values; those after
        // it are not read.
        DoDataExchange(exchange);
        return true;
    } catch (const CDataExchange::Refusal& refusal) {
        if (how == Refusing::Silently) return false;
        // The message runs for as long as he likes, and the control may end meanwhile. The
        // watching pointer then becomes null and nothing more is touched.
        const WndPtr<CWnd> control(refusal.control);
        ShowMessage(this, refusal.message, MB_ICONEXCLAMATION);
        if (!control) return false;
        GoToField(*control);
        return false;
    }
}

void CDialog::ToControls()
{
    CDataExchange exchange(*this, false);
    DoDataExchange(exchange);
}

void CDataExchange::Refuse(int id, const CString& message)
{
    // The cast reaches the lookup by plain number, which the template of the same name in CDialog
    // hides.
    throw Refusal{static_cast<const CWnd&>(dialog_).GetDlgItem(id), message};
}

// A missing control or one of another kind is a mistake in the program, so it throws a
// logic_error, which FromControls does not catch.
template <class Control>
Control& CDataExchange::Get(int id) const
{
    auto* const control = dialog_.GetDlgItem(ControlId<Control>{id});
    if (!control) throw std::logic_error(Format("the dialog has no control %d of this kind", id));
    return *control;
}

void CDataExchange::operator()(ControlId<CEdit> id, CString& text, int longest)
{
    auto& edit = Get<CEdit>(id.value);
    if (!isSaving_) {
        // A negative length, the default, leaves the field's limit as it is.
        if (longest >= 0) edit.SetLimitText(longest);
        return edit.SetWindowText(text);
    }
    text = edit.GetWindowText();
}

void CDataExchange::operator()(ControlId<CEdit> id, int& number, Range range)
{
    auto& edit = Get<CEdit>(id.value);
    if (!isSaving_) {
        edit.SetRange(range.least, range.most);
        return edit.SetWindowText(std::to_string(number));
    }
    bool isNumber = false;
    // Empty text, letters and numbers too large for an int all leave isNumber false. With a range
    // of 1 to 10, " 7 " gives 7 and "12" is refused.
    const int entered = QString::fromStdString(Trim(edit.GetWindowText())).toInt(&isNumber);
    if (!isNumber || entered < range.least || entered > range.most) {
        // Never returns, so the variable keeps its old value.
        Refuse(id.value, Format(framework::NumberOutOfRange, range.least, range.most));
    }
    number = entered;
}

void CDataExchange::operator()(ControlId<CButton> id, bool& checked)
{
    auto& button = Get<CButton>(id.value);
    if (isSaving_) checked = button.GetCheck();
    else button.SetCheck(checked);
}

void CDataExchange::operator()(ControlId<CButton> firstOfGroup, int& place)
{
    const auto children = dialog_.GetChildren();
    auto button = std::ranges::find(children, &Get<CButton>(firstOfGroup.value));
    // Stays -1 if no button of the group is checked.
    if (isSaving_) place = -1;
    for (int i = 0; button != children.end(); ++button) {
        auto* const radio = dynamic_cast<CButton*>(*button);
        // The first button may begin the group itself, so this mark ends the search only after one
        // has been counted. In A (group), B, label, C, D (group), C has place 2 and D is no longer
        // reached.
        if (i > 0 && dynamic_cast<CControl*>(*button) && static_cast<CControl*>(*button)->GetStyle().group) break;
        if (!radio || radio->GetKind() != ControlKind::RadioButton) continue;
        if (!isSaving_) radio->SetCheck(i == place);
        else if (radio->GetCheck()) place = i;
        ++i;
    }
}

void CDataExchange::operator()(ControlId<CComboBox> id, int& place)
{
    auto& box = Get<CComboBox>(id.value);
    if (isSaving_) place = box.GetCurSel();
    else box.SetCurSel(place);
}

void CXTResizeDialog::SetResize(Anchor anchor, std::initializer_list<int> ids)
{
    for (const int id : ids) {
        CWnd* const control = CWnd::GetDlgItem(id);
        if (!control) continue;
        const CRect onScreen = control->GetWindowRect();
        // A second call for the same control replaces its anchor and takes its present place.
        std::erase_if(items_, [id](const Item& item) { return item.id == id; });
        // Turned into client coordinates: with the client area starting at x = 100 on the screen,
        // a control at 130 is kept as 30. It has to stand as in the template, for OnSize measures
        // the change from that size.
        items_.push_back({id, anchor, onScreen.Offset(CPoint{} - ClientToScreen({}))});
    }
}

void CXTResizeDialog::OnSize(CSize size)
{
    const double wider = size.cx - GetTemplateSize().cx;
    const double higher = size.cy - GetTemplateSize().cy;
    const auto part = [](double change, double share) { return static_cast<int>(std::lround(change * share)); };
    // Reckoned from the recorded places and not the present ones, so rounding never adds up. From
    // 300 to 340 wide, kWide moves only the right edge by 40, while kBottomRight moves both.
    for (const auto& [id, anchor, rect] : items_) {
        CWnd* const control = CWnd::GetDlgItem(id);
        if (!control) continue;
        control->MoveWindow({rect.left + part(wider, anchor.left),
                             rect.top + part(higher, anchor.top),
                             rect.right + part(wider, anchor.right),
                             rect.bottom + part(higher, anchor.bottom)});
    }
}
