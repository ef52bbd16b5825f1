/*
 * Keeps a row of trade buttons in a pane of the main status bar. CreateTradeButtons makes them
 * hidden in a pane of no width; each SyncTradeButtons then compares the commands' faces with those
 * kept in faces_ and shows, names and lines up the buttons again when something differs. A press
 * is passed to the main window as a command, so the buttons hold no trade logic.
 */
#include "trade/frame/TradeBarPane.h"

#include "core/Thread.h"
#include "frame/MainFrame.h"
#include "resources/commands/QuickTrade.h"
#include "resources/commands/Trading.h"
#include "ui/Font.h"
#include "ui/Seen.h"

namespace
{
// One that comes by itself stands first, where it moves no other.
constexpr CommandId kCommands[] = {cmd::ShowTouchOrders,
                                   cmd::ShowAccounting,
                                   cmd::ShowOrderBasket,
                                   cmd::ChooseOrderBar,
                                   cmd::ShowOrderBar,
                                   cmd::ShowReportBar};
constexpr CommandId kForWindows[] = {cmd::ShowTouchOrders, cmd::ShowAccounting, cmd::ShowOrderBasket};
} // namespace

CTradeBarPane::CTradeBarPane(CMainFrame& frame) : frame_(frame) {}
// The window goes while buttons_ and faces_ still exist, since its last messages can reach the
// overrides of this class.
CTradeBarPane::~CTradeBarPane() { DestroyWindow(); }

bool CTradeBarPane::CreateTradeButtons()
{
    CMainStatusBar& bar = frame_.GetStatusBar();
    if (!Create({.parent = &bar, .id = kId, .style = WS_CHILD | WS_VISIBLE})) return false;
    // One index ties button, command and face together, so kCommands must have as many entries as
    // both arrays.
    for (std::size_t place = 0; place < buttons_.size(); ++place) {
        const CString name = GetCommandName(kCommands[place]);
        const ControlStyle style{.hidden = true, .noTabStop = true};
        if (!buttons_[place].Create(
                *this, {.kind = ControlKind::Button, .id = kCommands[place].value, .text = name, .style = style}))
            return false;
    }
    bar.InsertPane({.id = kId, .width = 0, .hasBorder = false, .window = this}, statuspane::Warning);
    return true;
}

void CTradeBarPane::SyncTradeButtons()
{
    if (!GetSafeHwnd()) return;
    const auto before = faces_;
    for (std::size_t place = 0; place < buttons_.size(); ++place) {
        const CommandFace& face = faces_[place] = frame_.GetCommandFace(kCommands[place]);
        // Compared with the button itself and ahead of the shortcut below, so a wrong check mark
        // is put right even if the face is unchanged.
        if (buttons_[place].GetCheck() != face.checked) buttons_[place].SetCheck(face.checked);
        if (face == before[place]) continue;
        buttons_[place].ShowWindow(face.IsEnabled());
        if (face.text) buttons_[place].SetWindowText(*face.text);
    }
    if (faces_ == before) return;
    frame_.GetStatusBar().FindPane(kId)->width = PlaceButtons();
    frame_.GetStatusBar().Refresh();
}

int CTradeBarPane::PlaceButtons()
{
    constexpr int kPadding = 22, kGap = 2;
    int left = 0;
    for (std::size_t place = 0; place < buttons_.size(); ++place) {
        // Unusable buttons leave no hole. With texts of 40 and 50 pixels the first button spans 0
        // to 62, the second 64 to 136, and the result is 138, the last gap included.
        if (!faces_[place].IsEnabled()) continue;
        const int width = GetTextExtent(GetFont(), buttons_[place].GetWindowText()).cx + kPadding;
        buttons_[place].MoveWindow({left, 0, left + width, GetClientRect().bottom});
        left += width + kGap;
    }
    return left;
}

// The second press of a double click is none. But the desktop has brought the main window over what the first one has
// opened: what opens trading windows is told, knows it by itself (as CWindowToggle), and they come forward again.
void CTradeBarPane::OnCommand(CommandId id)
{
    const bool isForWindow = std::ranges::count(kForWindows, id.value, &CommandId::value) > 0;
    // The exchange comes first so that every press is remembered, even one that is dropped;
    // pressedAt_ moves only with a press that goes through.
    if (std::exchange(pressed_, id.value) == id.value && !HasBeenSeen(pressedAt_) && !isForWindow) return;
    pressedAt_ = GetTickCount();
    PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(id));
}
