/*
 * Asks whether to rotate and for how many seconds, from 3 to 180. The field for the seconds is
 * enabled only while On is checked.
 */
#include "pages/RotationDlg.h"

#include "resources/dialogs/Pages.h"

namespace
{
using Item = dialog::Rotation;

constexpr CDataExchange::Range kSeconds{3, 180};
} // namespace

CRotationDlg::CRotationDlg(CWnd* owner, bool rotates, int seconds)
    : CDialog(Item::Id, owner), choice_(rotates ? kOn : kOff),
      seconds_(std::clamp(seconds, kSeconds.least, kSeconds.most)), on_(this, Item::On),
      secondsEdit_(this, Item::Seconds)
{
    On(Item::Off, &CRotationDlg::EnableSeconds);
    On(Item::On, &CRotationDlg::EnableSeconds);
}

CRotationDlg::~CRotationDlg() = default;

bool CRotationDlg::OnInitDialog()
{
    secondsEdit_.SetRange(kSeconds.least, kSeconds.most);
    ToControls();
    EnableSeconds();
    return true;
}

void CRotationDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Off, choice_);
    // On saving with Off chosen the field is not read, so seconds_ keeps the value it had when the
    // dialog opened.
    if (!dx.IsSaving() || Rotates()) dx(Item::Seconds, seconds_, kSeconds);
}

void CRotationDlg::EnableSeconds() { secondsEdit_.EnableWindow(on_.GetCheck()); }
