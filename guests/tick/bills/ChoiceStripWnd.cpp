/*
 * Builds a strip of labelled groups of radio buttons and keeps one choice for each group. The
 * buttons of all groups lie in one flat list with ids that follow each other, so a button is found
 * by the counts of the groups before it plus its place within its own. A click or the Tab key ends
 * in OnButton, which marks the button through ShowChoice and then lets the derived class act in
 * OnChosen. Colors come from the main window, the font from the pane's settings, and Layout wraps
 * the controls into rows.
 */
#include "tick/bills/ChoiceStripWnd.h"

#include "draw/ColorSet.h"
#include "pages/ChildViewWnd.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "ui/ControlColors.h"
#include "ui/DC.h"

namespace
{
constexpr int kMargin = 8, kGap = 4;
constexpr int kMark = 24; // the round mark of a button, with the room around its text

// Behind the toolkit's control, which would stand on the ground of a dialog.
template <class Control>
class COnGround : public Control
{
    void OnPaint() override
    {
        CPaintDC dc(*this);
        // The base depends on the template's parameter, so its members are found only through
        // this.
        dc.FillSolidRect(this->GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
    }
};

// Climbs from the strip to its parents. At a page it looks at the active pane, which need not be a
// parent of the strip, and goes on upwards if that is of another type. Null: no pane was found.
const CTickPaneWnd* FindPane(const CWnd& strip)
{
    for (CWnd* above = strip.GetParent(); above; above = above->GetParent()) {
        const auto* const page = dynamic_cast<CChildViewWnd*>(above);
        if (const auto* pane = dynamic_cast<CTickPaneWnd*>(page ? page->GetActivePaneWnd() : above)) return pane;
    }
    return nullptr;
}
} // namespace

// The size is read from groups_, not from the moved argument, so groups_ must stay declared before
// choices_. Each group begins with choice 0.
CChoiceStripWnd::CChoiceStripWnd(int firstButton, std::vector<Group> groups)
    : firstId_(firstButton), groups_(std::move(groups)), choices_(groups_.size())
{
    for (const Group& group : groups_) {
        labels_.push_back(std::make_unique<COnGround<CStatic>>());
        for (int choice = 0; choice < group.count; ++choice)
            buttons_.push_back(std::make_unique<COnGround<CButton>>());
    }
    // Groups of 6 and 3 from id 1101 on take the ids 1101 to 1109. OnButton itself counts from 0.
    On(CommandRange{firstId_, firstId_ + static_cast<int>(buttons_.size()) - 1}, &CChoiceStripWnd::OnButton);
    On(WM_COLORSCHANGED, &CChoiceStripWnd::OnColorsChanged);
}

// The window goes while the members and overrides of this class still exist. In the base
// destructor it would be too late for them.
CChoiceStripWnd::~CChoiceStripWnd() { DestroyWindow(); }

bool CChoiceStripWnd::OnCreate()
{
    for (int group = 0; group < std::ssize(groups_); ++group) {
        const CString label = groups_[group].label;
        if (!labels_[group]->Create(*this, {.kind = ControlKind::Label, .text = label, .style = {.middle = true}}))
            return false;
        for (int choice = 0, button = GetFirstButton(group); choice < groups_[group].count; ++choice, ++button) {
            const CString text = TextId{groups_[group].firstChoice.value + choice};
            // Only the first button of a group carries the group style, which parts one set of
            // radio buttons from the next.
            if (!buttons_[button]->Create(*this,
                                          {.kind = ControlKind::RadioButton,
                                           .id = firstId_ + button,
                                           .text = text,
                                           .style = {.group = choice == 0}}))
                return false;
        }
        ShowChoice(choices_[group], group);
    }
    OnColorsChanged();
    return true;
}

// --- The choice

int CChoiceStripWnd::GetFirstButton(int group) const
{
    // With groups of 6 and 3 buttons, group 1 begins at place 6.
    int first = 0;
    for (int before = 0; before < group; ++before)
        first += groups_[before].count;
    return first;
}

// With -1 no button matches, so all in the group are cleared.
void CChoiceStripWnd::ShowChoice(int choice, int group)
{
    choices_[group] = choice;
    for (int each = 0; each < groups_[group].count; ++each)
        buttons_[GetFirstButton(group) + each]->SetCheck(each == choice);
}

void CChoiceStripWnd::OnButton(int button)
{
    // Takes off the counts of the groups passed: with 6 and 3 buttons, button 7 becomes choice 1
    // of group 1. A number beyond the last button would run past groups_.
    int group = 0;
    for (; button >= groups_[group].count; ++group)
        button -= groups_[group].count;
    ShowChoice(button, group);
    OnChosen(group);
}

bool CChoiceStripWnd::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<Key>(*pressed).code != VK_TAB) return false;
    // Tab moves in the first group only, which must have a button. After the last choice comes the
    // first, and from -1 it goes to 0. Place and choice are the same here, as this group's buttons
    // lead the list.
    const int next = (choices_[0] + 1) % groups_[0].count;
    buttons_[next]->SetFocus();
    OnButton(next);
    return true;
}

// --- Looks

const CTickModeData& CChoiceStripWnd::GetSettings() const
{
    static const auto* const usual = new CTickModeData; // never freed: its fonts must not outlive the toolkit
    const CTickPaneWnd* const pane = FindPane(*this);
    // Outside a pane, or before the pane has its settings, the usual ones serve.
    return pane && pane->GetModeData() ? *pane->GetModeData() : *usual;
}

// An override changes the borders of the controls along with their texts.
color::Slot CChoiceStripWnd::GetTextColor() const { return color::Text; }

void CChoiceStripWnd::OnColorsChanged()
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    const COLORREF text = colors.GetColor(GetTextColor());
    const ControlColors look{.ground = colors.GetColor(color::Ground), .text = text, .border = text};
    const auto show = [&look](CControl& control) {
        SetControlColors(control, look);
        control.Invalidate(); // its own ground too
    };
    for (const auto& label : labels_)
        show(*label);
    for (const auto& button : buttons_)
        show(*button);
    Invalidate();
}

void CChoiceStripWnd::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
}

// Leaves a gap above the first row and below the last: a single row of 24 needs 32.
int CChoiceStripWnd::Layout(int width) { return PlaceChoices(kGap, width) + kGap; }

// Moves the controls although it is const, as only their windows change. Each one is as wide as
// its text in the pane's font plus the given room.
int CChoiceStripWnd::PlaceChoices(int top, int width) const
{
    const CFontRef& font = GetSettings().GetFont(FontKind::Text);
    const int height = font.GetHeight() * 3 / 2;
    int left = kMargin;
    const auto place = [&](CControl& control, int room) {
        const int needed = font.GetTextExtent(control.GetWindowText()).cx + room;
        // In a width of 200 the rows end at 192: a control of 50 at 150 would reach 200 and goes
        // to the next row. The first of a row stays even if it is too wide, as another row would
        // give it no more room.
        if (left > kMargin && left + needed > width - kMargin) {
            left = kMargin;
            top += height;
        }
        control.SetFont(font.GetFont());
        control.MoveWindow({left, top, left + needed, top + height});
        left += needed + kGap;
    };
    for (int group = 0; group < std::ssize(groups_); ++group) {
        place(*labels_[group], kGap);
        for (int choice = 0; choice < groups_[group].count; ++choice)
            place(*buttons_[GetFirstButton(group) + choice], kMark);
        // Groups stand 12 apart, buttons within one only 4.
        left += kMargin;
    }
    return top + height;
}
