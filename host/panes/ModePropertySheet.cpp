/*
 * Lets the customer edit a copy of a pane's settings on one or more tabbed pages, and hands the
 * copy back on OK. Each page reads the copy when it is shown and writes to it when it is left, so
 * only the page in sight can differ from it. A value that is refused keeps its page in front. The
 * copy can also take the default settings, or become them.
 */
#include "panes/ModePropertySheet.h"

#include "base/AppSettings.h"
#include "kyCommon/ErrorState.h"
#include "model/PaneDescriptor.h"
#include "panes/PaneKinds.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Panes.h"
#include "ui/FirstFocus.h"
#include "ui/MessageBox.h"

namespace
{
using Item = dialog::PaneSettings;

// The settings as they would be stored, in one text. UseDefaults compares two states by it.
CString Describe(const CModeData& settings)
{
    CAttrSet stored(MakeXml("Mode"), CAttrSet::Use::Write);
    settings.Save(stored, kPageVersion);
    return stored.GetNode().ToText();
}
} // namespace

CString CModePropertyPage::GetTitle() const { return FindTemplate() ? CString(FindTemplate()->title) : CString(); }

CSize CModePropertyPage::GetSize() const { return FindTemplate() ? FindTemplate()->size : CSize{}; }

bool CModePropertyPage::Show(CWnd& parent, CModeData& settings)
{
    // Set before the window is created, because OnInitDialog runs during the creation and already
    // reads through it.
    settings_ = &settings;
    if (IsInitialized()) {
        // The window is kept between showings, and the settings may have changed since, by another
        // page or by the defaults.
        LoadFromModeData();
        ShowWindow(true);
        return true;
    }
    SetOwner(&parent);
    if (!CreateModeless()) return false;
    MoveWindow(parent.GetClientRect());
    return true;
}

// The keyboard stays on the tabs, or the buttons of the wizard.
bool CModePropertyPage::OnInitDialog()
{
    InitControls();
    LoadFromModeData();
    return false;
}

void CModePropertyPage::LoadFromModeData()
{
    if (!IsInitialized()) return;
    ReadFrom(*settings_);
    ToControls();
}

bool CModePropertyPage::ApplyChanges(Refusing how)
{
    // A page that was never shown has no window and so no changes: that counts as success.
    if (!IsInitialized()) return true;
    // Nothing is written after a refusal, so the settings keep their former values.
    if (!FromControls(how)) return false;
    WriteTo(*settings_);
    return true;
}

CModePropertySheet::CModePropertySheet(int kind) : CDialog(Item::Id), kind_(kind), tabs_(this, Item::Tabs)
{
    using Me = CModePropertySheet;
    On(Item::Tabs, TCN_SELCHANGE, &Me::OnTabChosen);
    On(Item::UseDefaults, [this] {
        if (Confirm(Item::UseDefaults)) UseDefaults();
    });
    On(Item::SetAsDefaults, [this] {
        // What is on the page goes into the copy first, or the defaults would miss the latest
        // entries. A refused value ends it before the question.
        if (ApplyShownPage() && Confirm(Item::SetAsDefaults)) SetAsDefaults();
    });
}

CModePropertySheet::~CModePropertySheet() = default;

CSize CModePropertySheet::GetPageSize() const
{
    CSize size;
    // Width and height are taken separately: pages of 200 by 100 and 150 by 180 need 200 by 180.
    for (const CModePropertyPage* const page : pages_)
        size = {std::max(size.cx, page->GetSize().cx), std::max(size.cy, page->GetSize().cy)};
    return size;
}

std::unique_ptr<CModeData> CModePropertySheet::Edit(CWnd& owner, const CModeData& settings)
{
    if (pages_.empty() || settings.GetMode() != kind_) return {};
    settings_ = settings.Clone();
    // Must be ready before DoModal, which gets its template from FindTemplate.
    template_ = stretched_.Make(Item::Id, Item::Area.value, GetPageSize(), Item::Ok.value);
    SetOwner(&owner);
    return DoModal() == DialogResult::Ok ? std::move(settings_) : nullptr;
}

bool CModePropertySheet::OnInitDialog()
{
    SetWindowText(Format(text::SettingsOf, GetPaneKindName(kind_)));
    for (const auto button : {Item::UseDefaults, Item::SetAsDefaults})
        if (!GetAppSettings().editsPages) GetDlgItem(button)->ShowWindow(false);
    for (const CModePropertyPage* const page : pages_)
        tabs_.InsertItem(page->GetTitle());
    ShowPage(0);
    // With a single page he has no tab to choose, but an address or a number to type.
    return pages_.size() > 1 || !FocusFirstControl(*pages_[0]);
}

void CModePropertySheet::ShowPage(int index)
{
    pages_[shown_]->ShowWindow(false);
    shown_ = index;
    pages_[shown_]->Show(*GetDlgItem(Item::Area), *settings_);
}

bool CModePropertySheet::ApplyShownPage() { return pages_[shown_]->ApplyChanges(); }

void CModePropertySheet::OnTabChosen(int tab)
{
    if (tab < 0 || tab == shown_) return;
    if (ApplyShownPage()) ShowPage(tab);
    else tabs_.SetCurSel(shown_);
}

void CModePropertySheet::OnOK()
{
    if (ApplyShownPage()) EndDialog(DialogResult::Ok);
}

bool CModePropertySheet::Confirm(ControlId<CButton> button)
{
    const CString question = Format(text::ConfirmAction, GetDlgItem(button)->GetWindowText());
    return ShowMessage(this, question, MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes;
}

// Who has his defaults already means those of the program: nothing else leads back to them. A refused entry is none.
void CModePropertySheet::UseDefaults()
{
    // Silently, as the entry is about to be overwritten anyway. After a refusal the former text is
    // empty, which no description equals, so his own defaults are not taken for the present state.
    const bool isWhole = pages_[shown_]->ApplyChanges(Refusing::Silently);
    const CString former = isWhole ? Describe(*settings_) : CString();
    const CModeData* const defaults = GetDefaultModes().GetModeData(kind_);
    if (defaults && defaults->init) TakeDefaults(*defaults);
    // The program's defaults are used if he has none, or if taking his own has changed nothing.
    // Pressing the button twice thus leads first to his and then to the program's.
    if (!defaults || !defaults->init || Describe(*settings_) == former) TakeDefaults(*MakeModeData(kind_));
    // The other pages read the copy when they are next shown.
    pages_[shown_]->LoadFromModeData();
}

void CModePropertySheet::TakeDefaults(const CModeData& defaults)
{
    CString symbol;
    // Fetched before the copying, which may overwrite it, and put back at the end: defaults are
    // not to change what the pane shows.
    settings_->GetSymbol(symbol);
    settings_->CopyFrom(defaults);
    settings_->ApplyDefaultFonts();
    settings_->init = true;
    if (!symbol.empty()) settings_->SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
}

void CModePropertySheet::SetAsDefaults()
{
    LoadDefaultModes(); // another program may have changed those of other kinds
    CPaneDescriptor& all = GetDefaultModes();
    // Taken after the loading, so that a failed save goes back to the defaults just read,
    // including those of the other kinds.
    CPaneDescriptor former = all;
    CModeData& defaults = *all.NeedModeData(kind_);
    defaults.CopyFrom(*settings_);
    // UseDefaults heeds only defaults with this mark.
    defaults.init = true;
    if (SaveDefaultModes()) return;
    // Without this the program would go on using defaults that were never stored.
    all = std::move(former);
    kyShowErrMessage(this);
}
