/*
 * Asks for rotation on or off and for its seconds, with the shortest and longest time taken from
 * the model. Both radio buttons lead to one handler that enables or disables the field.
 */
#include "pages/RotationSettingsDlg.h"

#include "model/Rotation.h"
#include "resources/dialogs/Pages.h"

namespace
{
using Item = dialog::Rotation;

constexpr CDataExchange::Range kSeconds{rotation::kShortest, rotation::kLongest};
} // namespace

CRotationSettingsDlg::CRotationSettingsDlg(CWnd* owner, bool rotates, int seconds)
    : CDialog(Item::Id, owner), choice_(rotates ? kOn : kOff),
      seconds_(std::clamp(seconds, kSeconds.least, kSeconds.most)), on_(this, Item::On),
      secondsEdit_(this, Item::Seconds)
{
    On(Item::Off, &CRotationSettingsDlg::EnableSeconds);
    On(Item::On, &CRotationSettingsDlg::EnableSeconds);
}

CRotationSettingsDlg::~CRotationSettingsDlg() = default;

bool CRotationSettingsDlg::OnInitDialog()
{
    // These are the limits to which the constructor has clamped seconds_, so the value first shown
    // fits the field.
    secondsEdit_.SetRange(kSeconds.least, kSeconds.most);
    ToControls();
    EnableSeconds();
    return true;
}

void CRotationSettingsDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Off, choice_);
    dx(Item::Seconds, seconds_, kSeconds);
}

// Called for Off as well as for On, so it looks at the button's state and not at which one was
// clicked.
void CRotationSettingsDlg::EnableSeconds() { secondsEdit_.EnableWindow(on_.GetCheck()); }
