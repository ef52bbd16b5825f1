/*
 * Asks whether to rotate and for how many seconds, within the limits that the model sets for
 * rotation. The field for the seconds follows the state of the On button.
 */
#include "pages/RotationSettingDlg.h"

#include "model/Rotation.h"
#include "resources/dialogs/Pages.h"

namespace
{
using Item = dialog::Rotation;

constexpr CDataExchange::Range kSeconds{rotation::kShortest, rotation::kLongest};
} // namespace

CRotationSettingDlg::CRotationSettingDlg(CWnd* owner, bool rotates, int seconds)
    : CDialog(Item::Id, owner), choice_(rotates ? kOn : kOff),
      seconds_(std::clamp(seconds, kSeconds.least, kSeconds.most)), on_(this, Item::On),
      secondsEdit_(this, Item::Seconds)
{
    On(Item::Off, &CRotationSettingDlg::EnableSeconds);
    On(Item::On, &CRotationSettingDlg::EnableSeconds);
}

CRotationSettingDlg::~CRotationSettingDlg() = default;

bool CRotationSettingDlg::OnInitDialog()
{
    secondsEdit_.SetRange(kSeconds.least, kSeconds.most);
    ToControls();
    // Comes after ToControls, because it reads the On button, which has its state from there.
    EnableSeconds();
    return true;
}

void CRotationSettingDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Off, choice_);
    // Exchanged whatever the choice is, so a time typed before the switch to Off is read back as
    // well.
    dx(Item::Seconds, seconds_, kSeconds);
}

void CRotationSettingDlg::EnableSeconds() { secondsEdit_.EnableWindow(on_.GetCheck()); }
