/*
 * Lets the user pick a path to open or to save. ShowFolder fills the list for the current folder
 * and kind, and clicks in the list only change the name field or the folder. OnOK turns the name
 * field into a path with ToPath, adds an extension with CompleteName and asks Accepts; only then
 * are path_ and lastFolder set and the dialog closed. In the other cases it stays open with the
 * name selected.
 */
#include "kyCommon/FileDialog.h"

#include "core/File.h"
#include "resources/dialogs/Files.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Files.h"
#include "resources/texts/Pages.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"

#include <cstdlib>

namespace
{
using Control = dialog::ChooseFile;
enum Column { kName, kSize, kChanged };
constexpr int kIsFolder = 1; // the data of its row

// Shared by all these dialogs while the program runs, and changed only when a choice is accepted.
CString lastFolder;

CString GetHomeFolder()
{
    const char* const home = std::getenv("HOME");
    return home && FolderExists(home) ? home : "/";
}

CString Within(const CString& folder, const CString& name)
{
    // The root already ends with a slash, so "/" and "a" give "/a" and not "//a".
    return folder + (folder.ends_with('/') ? "" : "/") + name;
}

bool HasExtension(const CString& name, const CString& extension)
{
    return MakeLower(name).ends_with(MakeLower(extension));
}

bool Fits(const CString& name, const std::vector<CString>& patterns)
{
    // A pattern that ends with a star fits each name, even one without an extension. From "*.xml"
    // the star is dropped, and ".xml" is compared without regard to case.
    return std::ranges::any_of(patterns, [&name](const CString& pattern) {
        return pattern.ends_with('*') || HasExtension(name, Replace(pattern, "*", ""));
    });
}

// Folders first. Names that begin with a point are hidden, as everywhere on the desktop.
std::vector<FileInfo> ListShown(const CString& folder, const std::vector<CString>& patterns)
{
    std::vector<FileInfo> shown;
    for (const FileInfo& file : ListFiles(Within(folder, "*.*"))) {
        if (!file.name.starts_with('.') && (file.isFolder || Fits(file.name, patterns))) shown.push_back(file);
    }
    // Stable, so folders and files each keep the order in which ListFiles gave them.
    std::ranges::stable_partition(shown, &FileInfo::isFolder);
    return shown;
}
} // namespace

CString AppendExtensionIfMissing(const CString& name, const CString& extension)
{
    return HasExtension(name, extension) ? name : name + extension;
}

CFileDialog::CFileDialog(Options options, CWnd* owner) : CFileDialog(Control::Id, std::move(options), owner) {}

CFileDialog::CFileDialog(DialogId id, Options options, CWnd* owner)
    : CXTResizeDialog(id, owner), options_(std::move(options)), files_(this, Control::Files),
      name_(this, Control::Name), kinds_(this, Control::Kind)
{
    On(Control::Up, [this] { ShowFolder(GetFolderOf(folder_)); });
    On(Control::Files, LVN_ITEMCHANGED, &CFileDialog::OnSelected);
    On(Control::Files, NM_DBLCLK, &CFileDialog::OnDoubleClick);
    On(Control::Kind, CBN_SELCHANGE, &CFileDialog::OnKindChosen);
}

bool CFileDialog::OnInitDialog()
{
    const bool saves = options_.purpose == Purpose::Save;
    SetWindowText(!options_.title.empty() ? options_.title
                                          : CString(saves ? text::SaveFileTitle : text::OpenFileTitle));
    GetDlgItem(Control::Ok)->SetWindowText(saves ? text::SaveButton : text::OpenButton);
    GetDlgItem(Control::Up)->SetBitmap(CImageList(bitmap::FileButtons).GetImage(0));
    SetResize(kWide, {Control::Folder.value});
    SetResize(kTopRight, {Control::Up.value});
    SetResize(kWhole, {Control::Files.value});
    SetResize(kBottomLeft, {Control::NameLabel.value, Control::KindLabel.value});
    SetResize({.left = 0, .top = 1, .right = 1, .bottom = 1}, {Control::Name.value, Control::Kind.value});
    SetResize(kBottomRight, {Control::Ok.value, Control::Cancel.value});

    const int width = files_.GetClientRect().Width();
    files_.InsertColumn(kName, text::FileNameColumn, width / 2);
    files_.InsertColumn(kSize, text::FileSizeColumn, width / 6, CListCtrl::Align::Right);
    files_.InsertColumn(kChanged, text::FileChangedColumn, width / 4);

    const std::vector<CString> parts = Split(options_.filter, "|");
    // The filter is a row of pairs, as in "Lists|*.xml;*.txt|All|*.*". An empty name ends it and a
    // name without patterns is left out. Each turn adds to kinds_ and patterns_ alike, so the
    // place in the box is also the index of the patterns.
    for (std::size_t at = 0; at + 1 < parts.size() && !parts[at].empty(); at += 2) {
        kinds_.AddString(parts[at]);
        patterns_.push_back(Split(parts[at + 1], ";"));
    }
    // There must be at least one kind, because patterns_[kind_] is read without asking.
    if (patterns_.empty()) patterns_ = {{"*.*"}};
    kinds_.SetCurSel(0);

    const auto isThere = [](const CString& folder) { return !folder.empty() && FolderExists(folder); };
    // The folder asked for comes first, then the last one used, then home, each only if it exists.
    ShowFolder(isThere(options_.folder) ? options_.folder : isThere(lastFolder) ? lastFolder : GetHomeFolder());
    name_.SetWindowText(options_.name);
    name_.SetFocus();
    name_.SelectAll();
    // False leaves the focus on the name, where it was just put.
    return false;
}

void CFileDialog::ShowFolder(const CString& folder)
{
    constexpr int kKilobyte = 1024;
    folder_ = folder.empty() ? "/" : FindPath(folder);
    // Stored without the closing slash, except for the root itself, so that the comparison with
    // "/" below can tell whether there is a way up.
    if (folder_.size() > 1 && folder_.ends_with('/')) folder_.pop_back();
    GetDlgItem(Control::Folder)->SetWindowText(folder_);
    GetDlgItem(Control::Up)->EnableWindow(folder_ != "/");
    files_.DeleteAllItems();
    for (const FileInfo& file : ListShown(folder_, patterns_[kind_])) {
        const int row = files_.InsertItem(files_.GetItemCount(), file.name, file.isFolder ? kIsFolder : 0);
        // Rounded up: 1 byte shows as 1 KB, 1,025 bytes as 2 KB, and only an empty file as 0.
        const std::int64_t size = (file.size + kKilobyte - 1) / kKilobyte;
        files_.SetItemText(row, kSize, file.isFolder ? CString(text::FileIsFolder) : Format("%d KB", size));
        files_.SetItemText(row, kChanged, file.changed.Format("%Y/%m/%d %H:%M"));
    }
}

void CFileDialog::OnKindChosen()
{
    // With nothing selected the index may be negative, and the first kind is used.
    kind_ = std::max(0, kinds_.GetCurSel());
    ShowFolder(folder_);
}

void CFileDialog::OnSelected(int row)
{
    // A folder leaves the typed name alone, so the user can walk through folders and still save
    // under it.
    if (row >= 0 && files_.GetItemData(row) != kIsFolder) name_.SetWindowText(files_.GetItemText(row, kName));
}

void CFileDialog::OnDoubleClick(int row, int)
{
    if (row < 0) return;
    // OnOK reads the name field and not the list, so the name has to be there first.
    OnSelected(row);
    if (files_.GetItemData(row) == kIsFolder) ShowFolder(Within(folder_, files_.GetItemText(row, kName)));
    else OnOK();
}

CString CFileDialog::ToPath(const CString& typed) const
{
    // A leading "~/" means the home folder, another path from the root is taken as it is, and the
    // rest counts from the folder shown.
    if (typed.starts_with("~/")) return Within(GetHomeFolder(), typed.substr(2));
    return typed.starts_with('/') ? typed : Within(folder_, typed);
}

// Whoever types the extension of another kind than the chosen one means that kind.
CString CFileDialog::CompleteName(const CString& path) const
{
    const std::vector<CString>& patterns = patterns_[kind_];
    // Kinds that begin with a star for everything are skipped, or they would claim each name. With
    // *.xml chosen and *.txt also offered, "a.txt" stays and "a" becomes "a.xml". When opening, an
    // existing file keeps its name without an extension.
    const bool isNamed = std::ranges::any_of(patterns_, [&path](const std::vector<CString>& kind) {
        return !kind.front().ends_with('*') && Fits(path, kind);
    });
    const bool isComplete = isNamed || Fits(path, patterns) || (options_.purpose == Purpose::Open && FileExists(path));
    return isComplete ? path : AppendExtensionIfMissing(path, Replace(patterns.front(), "*", ""));
}

bool CFileDialog::Accepts(const CString& path)
{
    const bool isThere = FileExists(path);
    const bool saves = options_.purpose == Purpose::Save;
    // Saving needs only the folder, opening needs the file itself.
    if (saves ? !FolderExists(GetFolderOf(path) + "/") : !isThere) {
        ShowMessage(this, Format(CString(text::FileIsMissing), saves ? GetFolderOf(path) : path), MB_ICONEXCLAMATION);
        return false;
    }
    if (!saves || !isThere) return true;
    const CString question = Format(CString(text::ConfirmReplace), GetNameOf(path));
    // The second button, No, is the default, so pressing Enter by habit does not replace a file.
    return ShowMessage(this, question, MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == DialogResult::Yes;
}

void CFileDialog::OnOK()
{
    const int row = files_.GetCurSel();
    const CString typed = Trim(name_.GetWindowText());
    const bool isFolderChosen = row >= 0 && files_.GetItemData(row) == kIsFolder;
    // With the list in focus or no name typed, OK opens the marked folder. OnDoubleClick comes
    // back here only for files, so the two do not call each other in a circle.
    if (isFolderChosen && (files_.HasFocus() || typed.empty())) return OnDoubleClick(row, kName);
    if (typed.empty() || typed.find_first_of("*?") != CString::npos) {
        ShowMessage(this, text::FileNeedsName, MB_ICONEXCLAMATION);
    } else if (FolderExists(ToPath(typed))) {
        ShowFolder(ToPath(typed));
        // The typed text was a folder and has done its work; left there, it would be taken as a
        // name within that folder.
        name_.SetWindowText({});
    } else if (const CString path = CompleteName(ToPath(typed)); Accepts(path)) {
        path_ = path;
        lastFolder = GetFolderOf(path);
        return CXTResizeDialog::OnOK();
    }
    name_.SetFocus();
    name_.SelectAll();
}
