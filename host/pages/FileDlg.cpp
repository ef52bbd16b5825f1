/*
 * Runs the dialogs in which a file is picked or named, in three layers. The base handles opening,
 * placing and closing, the next adds the folder list with its buttons, and the last adds a box for
 * the name. Opening passes through OnOpen from layer to layer, and each override calls the one
 * below it first. A choice ends in Finish, which keeps the path for the caller and the folder for
 * the next dialog of that kind. Folders and sizes are shared by kind through the maps below.
 */
#include "pages/FileDlg.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "pages/DocumentMessages.h"
#include "program/FrameMgr.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/menus/Panes.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Pages.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

#include <map>

namespace
{
// All templates of the family use these ids.
using Control = dialog::SavePageAs;
using Display = CPictureListCtrl::Display;

// In the order of their pictures, which that of the display follows.
constexpr ControlId<CButton> kToolButtons[] = {Control::Up, Control::Delete, Control::NewFolder, Control::Rename};
// The templates for favorites and exports have another one.
constexpr ControlId<CButton> kDisplayButtons[] = {Control::Display, dialog::AddFavorite::Display};
constexpr const char* kDisplayStyle = "DisplayStyle";
constexpr int kMaxNameLength = 260;

// By the kind of dialog, until the program ends.
std::map<int, CSize> lastSizes;
std::map<int, CString> lastFolders;

CSettingsKey GetSettings() { return GetUserSettings("Settings"); }
} // namespace

bool CPageDlg::RunAlone()
{
    CSingleDBChecker guard;
    // If the check refuses, the dialog is not opened, and the caller gets the same false as after
    // Cancel.
    return guard.Check(owner_) && DoModal() == DialogResult::Ok;
}

CWnd& CPageDlg::GetOkButton() const { return *GetDlgItem(Control::Ok); }

bool CPageDlg::OnInitDialog()
{
    SetResize(kBottomRight, {Control::Ok.value, Control::Cancel.value});
    // Comes before the window is moved, so that the controls anchored in it follow the new size.
    OnOpen();
    if (const auto last = lastSizes.find(kind_); last != lastSizes.end()) {
        const CSize size = last->second;
        const CPoint middle = GetWindowRect().CenterPoint();
        // Keeps the middle where the template put it, but not beyond the upper left edge: around a
        // middle of 500, 400 a window of 600 by 900 starts at 200, 0 and not at 200, -50.
        const CPoint corner{std::max(0, middle.x - size.cx / 2), std::max(0, middle.y - size.cy / 2)};
        MoveWindow(CRect{0, 0, size.cx, size.cy}.Offset(corner));
    }
    // False tells Windows to leave the focus where OnOpen has set it.
    return false;
}

void CPageDlg::OnDestroy()
{
    lastSizes[kind_] = GetClientRect().Size();
    CXTResizeDialog::OnDestroy();
}

CFolderDlg::CFolderDlg(DialogId id, CWnd* owner, CKYFolderListCtrl::Scope scope)
    : CPageDlg(id, owner), scope_(std::move(scope)), list_(this, Control::Files)
{
    On(Control::Files, PLN_CHANGED, &CFolderDlg::OnListChanged);
    On(Control::Files, PLN_RENAMED, &CFolderDlg::OnRenamed);
    On(Control::Up, [this] { list_.MoveUp(); });
    On(Control::Delete, [this] { list_.DoDeleteItem(); });
    On(Control::NewFolder, [this] { list_.DoUINewFolder(); });
    On(Control::Rename, [this] { list_.DoUIRenameItem(); });
    // Both ids are bound, whichever of them the template has.
    for (const ControlId<CButton> button : kDisplayButtons)
        On(button, &CFolderDlg::ChooseDisplayStyle);
    On(cmd::ShowInColumns, [this] { SetDisplayStyle(Display::Columns); }).Checked([this] {
        return list_.GetDispStyle() == Display::Columns;
    });
    On(cmd::ShowInOneColumn, [this] { SetDisplayStyle(Display::OneColumn); }).Checked([this] {
        return list_.GetDispStyle() == Display::OneColumn;
    });
}

void CFolderDlg::OnOpen()
{
    // Kept before OnListChanged first adds a folder to the title, so that each later title starts
    // from the plain one.
    caption_ = GetWindowText();
    const CImageList pictures(bitmap::FileButtons);
    const auto prepare = [&](CButton* button, int picture) {
        // A template may lack some of the buttons.
        if (!button) return;
        button->SetBitmap(pictures.GetImage(picture));
        SetResize(kTopRight, {button->GetDlgCtrlID()});
    };
    // The four tool buttons take pictures 0 to 3, and the display button takes the next one, 4.
    for (int place = 0; place < std::ssize(kToolButtons); ++place)
        prepare(FindButton(kToolButtons[place]), place);
    prepare(FindDisplayButton(), static_cast<int>(std::ssize(kToolButtons)));
    SetResize(kWhole, {Control::Files.value});
    // A kind that has not been used yet has an empty folder here, for which the list shows its
    // root.
    list_.Show(scope_, lastFolders[GetKind()]);
    if (GetSettings().GetInt(kDisplayStyle, 0) == 1) list_.SetDispStyle(Display::OneColumn);
    list_.SetFocus();
}

void CFolderDlg::OnListChanged()
{
    const auto enable = [this](ControlId<CButton> id, bool isEnabled) {
        if (CButton* const button = FindButton(id)) button->EnableWindow(isEnabled);
    };
    const bool canChange = !scope_.isReadOnly;
    enable(Control::Up, list_.CanMoveUp());
    enable(Control::NewFolder, canChange);
    enable(Control::Delete, canChange && list_.GetCurSelInfo());
    enable(Control::Rename, canChange && list_.GetCurSelInfo());
    // Below the root, a caption "Save" and the folder Old\May give "Save - Old\May".
    SetWindowText(list_.CanMoveUp() ? caption_ + " - " + list_.GetFolderWithinRoot() : caption_);
}

void CFolderDlg::OnRenamed(const CString& from, const CString& to)
{
    const CFrameMgr* const manager = GetFrameMgr();
    // Without a manager the loop does not start.
    for (int index = 0; manager && index < manager->GetMainFrameCount(); ++index)
        SendMessage(manager->GetMainFrame(index)->GetSafeHwnd(), WM_PAGERENAMED(from, to));
}

CButton* CFolderDlg::FindDisplayButton() const
{
    for (const ControlId<CButton> id : kDisplayButtons)
        if (CButton* const button = FindButton(id)) return button;
    return nullptr;
}

void CFolderDlg::SetOkText(const CString& text) { GetOkButton().SetWindowText(text); }

void CFolderDlg::ChooseDisplayStyle()
{
    // Reached by a click on a display button, so one of them exists.
    const CRect button = FindDisplayButton()->GetWindowRect();
    CMenu(menu::FileList).TrackPopupMenu({button.left, button.bottom}, *this);
}

void CFolderDlg::SetDisplayStyle(Display display)
{
    list_.SetDispStyle(display);
    // OnOpen reads the same value: 1 means one column, and anything else leaves the list in its
    // own style.
    GetSettings().Set(kDisplayStyle, display == Display::OneColumn ? 1 : 0);
}

// Also false when a file is selected, so true means that the list now shows another folder.
bool CFolderDlg::EnterSelectedFolder()
{
    const CKYFolderListCtrl::Entry* const entry = list_.GetCurSelInfo();
    if (!entry || !entry->isFolder) return false;
    // MoveTo rebuilds the entries, after which the pointer is no longer valid; hence the copy of
    // the path.
    list_.MoveTo(CString(entry->path));
    return true;
}

void CFolderDlg::Finish(const CString& path)
{
    path_ = path;
    lastFolders[GetKind()] = list_.GetCurrentFolderName();
    // Calls the base directly, since the OnOK of a save dialog would start the checks over again.
    CDialog::OnOK();
}

CSaveFileDlg::CSaveFileDlg(DialogId id, CWnd* owner, CKYFolderListCtrl::Scope scope, CString name)
    : CFolderDlg(id, owner, std::move(scope)), firstName_(std::move(name)), name_(this, Control::Name)
{
    On(Control::Name, EN_CHANGE, &CSaveFileDlg::UpdateOkButton);
}

void CSaveFileDlg::OnOpen()
{
    CFolderDlg::OnOpen();
    SetResize(kBottomLeft, {Control::NameLabel.value});
    // The box stays at the lower edge and grows in width only.
    SetResize({.left = 0, .top = 1, .right = 1, .bottom = 1}, {Control::Name.value});
    name_.SetLimitText(kMaxNameLength);
    name_.SetWindowText(firstName_);
    name_.SetFocus();
    name_.SelectAll();
}

void CSaveFileDlg::OnListChanged()
{
    CFolderDlg::OnListChanged();
    const CKYFolderListCtrl::Entry* const entry = GetList().GetCurSelInfo();
    // A selected folder leaves the name alone, so he can type a name first and then look for the
    // place.
    if (entry && !entry->isFolder) name_.SetWindowText(entry->name);
    // Selecting a folder does not change the box, so EN_CHANGE would not bring the button up to
    // date.
    UpdateOkButton();
}

void CSaveFileDlg::UpdateOkButton()
{
    const CKYFolderListCtrl::Entry* const entry = GetList().GetCurSelInfo();
    const bool opensFolder = entry && entry->isFolder;
    SetOkText(opensFolder ? text::OpenButton : GetOkText());
    // A folder can be opened without a name; otherwise a name of blanks alone keeps the button
    // disabled.
    GetOkButton().EnableWindow(opensFolder || !Trim(name_.GetWindowText()).empty());
}

CString CSaveFileDlg::GetOkText() const { return text::SaveButton; }

void CSaveFileDlg::OnOK()
{
    const CString name = Trim(name_.GetWindowText());
    // The folder comes first: OK opens it and the dialog stays, with no question about the name.
    // Only when no folder is selected is the name checked and saved.
    if (!EnterSelectedFolder() && MayWrite(name)) Save(GetList().GetFilePath(name));
    else name_.SetFocus();
}

bool CSaveFileDlg::MayWrite(const CString& name)
{
    if (!IsValidName(*this, name)) return false;
    if (!FileExists(GetList().GetFilePath(name))) return true;
    const CString question = Format(CString(text::ConfirmReplace), name);
    // The second button, No, is the default, so a hasty Enter replaces nothing.
    return ShowMessage(this, question, MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == DialogResult::Yes;
}
