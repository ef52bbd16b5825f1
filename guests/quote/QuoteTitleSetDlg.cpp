/*
 * Runs the dialog for a quote table's columns on its own copy of the settings. CTitleChoice fills
 * the box and the list of fields and carries out the two buttons; the copy changes only in OnOK,
 * so the caller should read GetModeData after that.
 */
#include "quote/QuoteTitleSetDlg.h"

#include "resources/dialogs/Quotes.h"
#include "resources/pictures/Strips.h"
#include "ui/Bitmap.h"

namespace
{
using Item = dialog::QuoteColumns;

constexpr int kNewPicture = 5, kEditPicture = 10;
} // namespace

CQuoteTitleSetDlg::CQuoteTitleSetDlg(CWnd* owner, const CQuoteModeData& settings)
    : CDialog(Item::Id, owner), settings_(settings), titles_(*this, Item::Title, Item::Fields)
{
    On(Item::Title, CBN_SELCHANGE, &CQuoteTitleSetDlg::OnSelected);
    On(Item::NewTitle, [this] { titles_.NewTitle(); });
    On(Item::EditTitle, [this] { titles_.EditTitle(); });
}

CQuoteTitleSetDlg::~CQuoteTitleSetDlg() = default;

bool CQuoteTitleSetDlg::OnInitDialog()
{
    const CImageList pictures(bitmap::ListButtons);
    GetDlgItem(Item::NewTitle)->SetBitmap(pictures.GetImage(kNewPicture));
    GetDlgItem(Item::EditTitle)->SetBitmap(pictures.GetImage(kEditPicture));
    titles_.FillTitles(settings_.titleListID);
    return true;
}

void CQuoteTitleSetDlg::OnSelected() { titles_.ShowFields(); }

void CQuoteTitleSetDlg::OnOK()
{
    // With no set chosen the ID is empty, and the table keeps the columns that it had.
    if (const CString id = titles_.GetTitleID(); !id.empty()) settings_.titleListID = id;
    CDialog::OnOK();
}
