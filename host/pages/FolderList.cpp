/*
 * Shows the folders and files below one root and lets the customer move, rename, delete and create
 * them. Every change of place goes through MoveTo, which keeps the list within the root and calls
 * Refresh. Refresh reads the folder anew into entries_ and passes the captions on in the same
 * order, so an index in the list is also an index into entries_. Pointers and references to
 * entries end with the next Refresh, which is why several methods work on copies.
 */
#include "pages/FolderList.h"

#include "core/File.h"
#include "model/Layout.h"
#include "pages/PageFiles.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Pages.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kFolderPicture = 5;
constexpr int kFilePicture = 6;

bool Exists(const CString& path) { return FileExists(path) || FolderExists(path); }

void Warn(CWnd& owner, TextId message, const CString& name)
{
    ShowMessage(&owner, Format(CString(message), name), MB_ICONEXCLAMATION);
}
} // namespace

bool IsValidName(CWnd& owner, const CString& name)
{
    if (IsValidKYFileName(name)) return true;
    const bool hasForbiddenLetter = name.find_first_of(kForbiddenInFileNames) != CString::npos;
    Warn(owner, hasForbiddenLetter ? text::FileNameLetters : text::BadFileName, name);
    return false;
}

void CKYFolderListCtrl::Show(const Scope& scope, const CString& folder)
{
    scope_ = scope;
    MoveTo(folder);
}

void CKYFolderListCtrl::MoveTo(const CString& folder)
{
    // The backslash keeps out neighbours: with the root C:\Pages, C:\Pages2 does not count as
    // inside. Whatever is outside or gone leads to the root.
    folder_ = folder.starts_with(scope_.root + "\\") && FolderExists(folder) ? folder : scope_.root;
    Refresh();
}

// From the root this stays at the root, because MoveTo does not accept the folder above.
void CKYFolderListCtrl::MoveUp() { MoveTo(GetFolderOf(folder_)); }

CString CKYFolderListCtrl::GetFolderWithinRoot() const
{
    // With the root C:\Pages, 8 characters long, C:\Pages\Old\May is cut at 9 and gives Old\May.
    // At the root itself the cut would lie beyond the end.
    return CanMoveUp() ? folder_.substr(scope_.root.size() + 1) : CString();
}

CString CKYFolderListCtrl::GetFilePath(const CString& name) const
{
    return folder_ + "\\" + name + "." + scope_.extension;
}

// The path to select must not refer into entries_, which is cleared first. An empty one selects
// nothing.
void CKYFolderListCtrl::Refresh(const CString& selectedPath)
{
    entries_.clear();
    const CString ending = "." + MakeLower(scope_.extension);
    for (const FileInfo& file : ListFiles(folder_ + "\\*.*")) {
        // Both sides are in lower case and the ending has its dot, so for the extension abc
        // Plan.ABC is listed and Planabc is not.
        if (file.isFolder ? !scope_.hasFolders : !MakeLower(file.name).ends_with(ending)) continue;
        entries_.push_back({.path = folder_ + "\\" + file.name,
                            .name = file.isFolder ? file.name : GetFileTitle(file.name),
                            .isFolder = file.isFolder});
    }
    // Folders come first, and within both groups the order of ListFiles stays.
    std::ranges::stable_partition(entries_, &Entry::isFolder);

    std::vector<CString> names;
    for (const Entry& entry : entries_)
        names.push_back(entry.name);
    SetCaptions(std::move(names));
    const auto selected = std::ranges::find(entries_, selectedPath, &Entry::path);
    if (selected != entries_.end()) Select(static_cast<int>(selected - entries_.begin()));
}

const CKYFolderListCtrl::Entry* CKYFolderListCtrl::GetCurSelInfo() const
{
    return GetSelectedIndex() ? &entries_[*GetSelectedIndex()] : nullptr;
}

std::vector<CString> CKYFolderListCtrl::GetSelectedPaths() const
{
    std::vector<CString> paths;
    for (const int index : GetSelItems())
        paths.push_back(entries_[index].path);
    return paths;
}

void CKYFolderListCtrl::DoDeleteItem()
{
    if (!GetCurSelInfo()) return;
    const Entry entry = *GetCurSelInfo();
    const CString question(entry.isFolder ? text::ConfirmDeleteFolder : text::ConfirmDeleteFile);
    const unsigned kind = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    if (ShowMessage(this, Format(question, entry.name), kind) != DialogResult::Yes) return;
    if (!(entry.isFolder ? DeleteFolder(entry.path) : DeleteFile(entry.path)))
        Warn(*this, text::DeleteFileFailed, entry.name);
    // Also after a failure, as part of a folder may be gone by then.
    Refresh();
    SetFocus();
}

void CKYFolderListCtrl::DoUIRenameItem()
{
    if (GetSelectedIndex()) EditCaption(*GetSelectedIndex());
}

void CKYFolderListCtrl::DoUINewFolder()
{
    const CString first = folder_ + "\\" + CString(text::NewFolderName);
    CString path = first;
    // If the first name and the one with (2) are taken, the new folder gets (3).
    for (int number = 2; Exists(path); ++number)
        path = Format("%s (%d)", first, number);
    if (!CreateDirectory(path)) return Warn(*this, text::NewFolderFailed, {});
    // Selects the new folder, which DoUIRenameItem then opens for editing.
    Refresh(path);
    DoUIRenameItem();
}

void CKYFolderListCtrl::OnCaptionEdited(int index, const CString& name)
{
    const Entry entry = entries_[index];
    if (!IsValidName(*this, name)) return;
    // The caption of a file lacks the extension, so GetFilePath puts it back.
    const CString path = entry.isFolder ? folder_ + "\\" + name : GetFilePath(name);
    // Windows finds a file whatever the case of its name, so turning plan into Plan would
    // otherwise meet the file itself and be refused.
    if (CompareNoCase(path, entry.path) != 0 && Exists(path)) return Warn(*this, text::FileNameTaken, name);
    if (!MoveFile(entry.path, path)) return Warn(*this, text::RenameFileFailed, entry.name);
    NotifyParent(PLN_RENAMED(entry.path, path));
    Refresh(path);
}

void CKYFolderListCtrl::OnActivateItem()
{
    // Needs a selected entry, as the pointer is not tested.
    const Entry entry = *GetCurSelInfo();
    if (entry.isFolder) MoveTo(entry.path);
    else CPictureListCtrl::OnActivateItem();
}

void CKYFolderListCtrl::OnKeyDown(Key key)
{
    constexpr int kRenameKey = VK_F1 + 1;
    // In a list that is only read, Backspace still moves up, while Delete and the rename key go to
    // the base class.
    if (scope_.isReadOnly && key.code != VK_BACK) return CPictureListCtrl::OnKeyDown(key);
    switch (key.code) {
    case VK_BACK: return MoveUp();
    // A key held down asks only once.
    case VK_DELETE: return key.isRepeated ? void() : DoDeleteItem();
    case kRenameKey: return DoUIRenameItem();
    default: return CPictureListCtrl::OnKeyDown(key);
    }
}

void CKYFolderListCtrl::DrawPicture(CDC& dc, int index, const CRect& rect)
{
    const Entry& entry = entries_[index];
    // An entry that yields no layout falls through to the plain picture below.
    if (CPageArea layout; GetDispStyle() == Display::Thumbnails && LoadLayoutFile(entry.path, layout))
        return layout.Draw(dc, rect);
    const CImageList pictures(bitmap::FileButtons);
    const CPoint half{pictures.GetSize().cx / 2, pictures.GetSize().cy / 2};
    // A picture of 16 by 16 around the middle 50, 50 starts at 42, 42.
    pictures.Draw(dc, entry.isFolder ? kFolderPicture : kFilePicture, rect.CenterPoint() - half);
}
