/*
 * Runs the dialogs for a new page, for opening and saving pages and for saving a layout. The new
 * page dialog fills its own list of layouts and hands out a copy of the chosen area; the others
 * build on the shared folder dialogs and give them a scope with root and extension. Selecting in a
 * list enables the OK button, and activating an entry there does the same as OK.
 */
#include "pages/PageDialogs.h"

#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "pages/PageFiles.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"

namespace
{
constexpr int kMaxLayouts = 28; // texts that name one, from the first on

CString lastLayout; // until the program ends

CKYFolderListCtrl::Scope GetPageScope() { return {.root = GetUserPageFolder(), .extension = text::PageExtension}; }

CKYFolderListCtrl::Scope GetLayoutScope()
{
    // CLayoutListCtrl::Show looks for layouts directly in this folder, so the customer is offered
    // no folders to save them in.
    return {.root = GetUserLayoutFolder(), .extension = text::LayoutExtension, .hasFolders = false};
}
} // namespace

// Adds to layouts_ without clearing it, so call it once for each control. Captions are made in the
// order of layouts_, since an index of the list is used as an index there.
void CLayoutListCtrl::Show(const CString& selectedName)
{
    for (int place = 0; place < kMaxLayouts; ++place) {
        Layout layout{.name = LoadString(text::Layout1.value + place), .area = {}};
        // A number without a text, or a layout that can't be loaded, is passed over and leaves no
        // gap in the list.
        if (!layout.name.empty() && LoadLayoutFromPackage(layout.name, layout.area))
            layouts_.push_back(std::move(layout));
    }
    for (const FileInfo& file : ListFiles(Format("%s\\*.%s", GetUserLayoutFolder(), CString(text::LayoutExtension)))) {
        // The customer's own are named by their full path, so the remembered name can't confuse
        // one with a supplied layout of the same title.
        Layout own{.name = GetUserLayoutFolder() + "\\" + file.name, .area = {}};
        if (LoadLayoutFile(own.name, own.area)) layouts_.push_back(std::move(own));
    }
    std::vector<CString> captions;
    for (const Layout& layout : layouts_)
        captions.push_back(GetFileTitle(layout.name));
    SetDispStyle(Display::Thumbnails);
    SetCaptions(std::move(captions));
    const auto selected = std::ranges::find(layouts_, selectedName, &Layout::name);
    // A remembered layout that is gone gives way to the first.
    if (!layouts_.empty()) Select(selected == layouts_.end() ? 0 : static_cast<int>(selected - layouts_.begin()));
}

const CLayoutListCtrl::Layout* CLayoutListCtrl::GetSelectedLayout() const
{
    return GetSelectedIndex() ? &layouts_[*GetSelectedIndex()] : nullptr;
}

CNewPageDlg::CNewPageDlg(CWnd* owner) : CPageDlg(dialog::NewPage::Id, owner), list_(this, dialog::NewPage::Layouts)
{
    On(dialog::NewPage::Layouts, PLN_CHANGED, &CNewPageDlg::OnListChanged);
    On(dialog::NewPage::Layouts, PLN_ACTIVATED, &CNewPageDlg::OnOK);
}

void CNewPageDlg::OnOpen()
{
    SetResize(kWhole, {dialog::NewPage::Layouts.value});
    list_.Show(lastLayout);
    list_.SetFocus();
}

void CNewPageDlg::OnListChanged() { GetOkButton().EnableWindow(list_.GetSelectedLayout()); }

void CNewPageDlg::OnOK()
{
    const CLayoutListCtrl::Layout* const chosen = list_.GetSelectedLayout();
    // With nothing selected the dialog stays open.
    if (!chosen) return;
    lastLayout = chosen->name;
    layout_ = chosen->area;
    CPageDlg::OnOK();
}

COpenPageDlg::COpenPageDlg(CWnd* owner) : CFolderDlg(dialog::OpenPage::Id, owner, GetPageScope())
{
    On(dialog::OpenPage::Files, PLN_ACTIVATED, &COpenPageDlg::OnOK);
}

void COpenPageDlg::OnListChanged()
{
    CFolderDlg::OnListChanged();
    GetOkButton().EnableWindow(GetList().GetCurSelInfo());
}

void COpenPageDlg::OnOK()
{
    // A selected folder is entered and the dialog goes on; only a file ends it.
    if (EnterSelectedFolder()) GetList().SetFocus();
    else if (const CKYFolderListCtrl::Entry* const file = GetList().GetCurSelInfo()) Finish(file->path);
}

CSavePageAsDlg::CSavePageAsDlg(CWnd* owner, const CString& path)
    : CSaveFileDlg(dialog::SavePageAs::Id, owner, GetPageScope(), FileExists(path) ? GetFileTitle(path) : CString())
{
}

void CSavePageAsDlg::OnOpen()
{
    CSaveFileDlg::OnOpen();
    SetResize(kBottomLeft, {dialog::SavePageAs::SystemPage.value});
    // The box is shown only to those who may edit system pages; the flag behind it starts as
    // false.
    GetDlgItem(dialog::SavePageAs::SystemPage)->ShowWindow(GetAppSettings().editsSystemPages);
}

void CSavePageAsDlg::DoDataExchange(CDataExchange& dx) { dx(dialog::SavePageAs::SystemPage, isSystemPage_); }

CSaveStyleAsDlg::CSaveStyleAsDlg(CWnd* owner) : CSaveFileDlg(dialog::SaveLayout::Id, owner, GetLayoutScope()) {}

void CSaveStyleAsDlg::OnOpen()
{
    CSaveFileDlg::OnOpen();
    GetList().SetDispStyle(CPictureListCtrl::Display::Thumbnails);
}
