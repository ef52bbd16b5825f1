#include "trade/buckets/BucketDlgs.h"

#include "pages/FolderList.h"
#include "resources/dialogs/OrderLists.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/OrderLists.h"
#include "ui/MessageBox.h"

namespace
{
using Item = dialog::BucketName;
constexpr int kLongestName = 32;
} // namespace

CBucketNameDlg::CBucketNameDlg(CWnd* owner, CString title, CString prompt, CString name)
    : CDialog(Item::Id, owner), title_(std::move(title)), prompt_(std::move(prompt)), name_(std::move(name)),
      edit_(this, Item::Name)
{
}

CBucketNameDlg::~CBucketNameDlg() = default;

bool CBucketNameDlg::OnInitDialog()
{
    SetWindowText(title_);
    GetDlgItem(Item::Prompt)->SetWindowText(prompt_);
    edit_.SetLimitText(kLongestName);
    edit_.SetWindowText(name_);
    edit_.SetFocus();
    edit_.SelectAll();
    return false;
}

void CBucketNameDlg::OnOK()
{
    const CString name = Trim(edit_.GetWindowText());
    if (name.empty()) return static_cast<void>(ShowMessage(this, text::BucketNameEmpty, MB_ICONEXCLAMATION));
    if (MbLength(name) > kLongestName)
        return static_cast<void>(ShowMessage(this, text::BucketNameTooLong, MB_ICONEXCLAMATION));
    if (!IsValidName(*this, name)) return;
    name_ = name;
    CDialog::OnOK();
}

// Each bucket gets its name where it is.
bool CBucketReorderDlg::OnInitDialog()
{
    CReorderDlg::OnInitDialog();
    GetDlgItem(dialog::Reorder::Rename)->ShowWindow(false);
    return false;
}
