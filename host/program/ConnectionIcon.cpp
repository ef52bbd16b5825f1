/*
 * Shows the connection state as picture and tooltip and, while something is under way, as
 * animation and balloon. ShowState looks the state up in a fixed table; Create must come first, as
 * it makes the icon.
 */
#include "program/ConnectionIcon.h"

#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "services/Front.h"

namespace
{
struct Look {
    IconId icon;
    bool isMoving = false; // and says in a balloon what is going on
};

const Look& GetLook(ConnectState state)
{
    // The number of the state is the index, so the rows follow the order of ConnectState. A state
    // added or moved there needs its row here.
    static constexpr Look kLooks[] = {
        {icon::Offline},
        {icon::Offline, true},
        {icon::Online},
        {icon::Online},
        {icon::Online, true},
        {icon::Offline},
    };
    return kLooks[static_cast<int>(state)];
}

std::vector<CBitmap> GetAnimation()
{
    constexpr int kPictures = 4;
    std::vector<CBitmap> pictures;
    // The pictures have four ids in a row, from LoggingIn on.
    for (int picture = 0; picture < kPictures; ++picture)
        pictures.emplace_back(IconId{icon::LoggingIn.value + picture});
    return pictures;
}
} // namespace

void CConnectionIcon::Create(CWnd& owner)
{
    icon_.Create(owner, 1, CBitmap(icon::Offline), text::ApplicationTitle);
    ShowState(ConnectState::LoggedOut);
}

void CConnectionIcon::ShowState(ConnectState state)
{
    constexpr int kPeriod = 200;
    const Look& look = GetLook(state);
    const CString text = CString(text::ApplicationTitle) + " - " + GetConnectionStateText(state);
    icon_.SetToolTip(text);
    if (!look.isMoving) return icon_.SetIcon(CBitmap(look.icon));
    icon_.Animate(GetAnimation(), kPeriod);
    icon_.ShowBalloon(text::ApplicationTitle, text);
}
