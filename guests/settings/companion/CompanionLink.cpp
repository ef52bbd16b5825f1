/*
 * Links the program with a companion program named in "ky.ini". Outwards, Tell sends it text
 * commands, such as the symbols of an account whose holdings have changed. Inwards, a listener
 * posts each text to the main window, where it is checked and becomes a prefilled order form. When
 * a trading service connects and the companion is not running, a timer waits for a quiet moment to
 * offer its download. Without a name in "ky.ini" no message is bound and nothing is listened to.
 */
#include "settings/companion/CompanionLink.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/TradeCodes.h"
#include "RvProxy/RvTypes.h"
#include "core/IniFile.h"
#include "edition/Edition.h"
#include "frame/MainFrame.h"
#include "kySymbol/ListID.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "services/MgrAlert.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
const ProgramPart<CZelkUSNamedPipeMgr> record;

constexpr Message<void(CString command)> WM_COMPANIONCOMMAND{0x788};
constexpr int kQuestionPeriod = 1000;

CString GetCompanion() { return Trim(CIniFile("ky.ini").GetString("Companion", "Name")); }

// What it says arrives under this name.
CString GetOwnName() { return CString(kEdition.id) + "-link"; }
} // namespace

// "quote2trade?2330.TW,B,600.5" becomes an offer to buy 2330.TW at 600.5. Another beginning, a
// number of values other than three, an empty symbol or a side other than B or S gives nothing.
std::optional<CompanionOffer> ReadCompanionOffer(const CString& command)
{
    constexpr std::string_view kBeginning = "quote2trade?";
    if (!command.starts_with(kBeginning)) return std::nullopt;
    const std::vector<CString> values = Split(command.substr(kBeginning.size()), ",");
    if (values.size() != 3 || values[0].empty() || (values[1] != "B" && values[1] != "S")) return std::nullopt;
    // Digits and at most one dot: "600.5" passes, while "-5", "1e3" and "1.2.3" do not.
    const bool isPrice =
        values[2].find_first_not_of("0123456789.") == CString::npos && std::ranges::count(values[2], '.') < 2;
    if (!isPrice) return std::nullopt;
    return CompanionOffer{.symbol = values[0], .isBuy = values[1] == "B", .price = ToDouble(values[2])};
}

CZelkUSNamedPipeMgr::CZelkUSNamedPipeMgr(CFrameMgr& manager) : manager_(manager)
{
    using Me = CZelkUSNamedPipeMgr;
    if (!IsConfigured()) return;
    On(WM_COMPANIONCOMMAND, &Me::OnCommand);
    On(WM_KYSNEWS, &Me::OnKysNews);
    // The link works without an installer's address; just the menu command for the download is
    // left out.
    if (!CCompanionDownloadDlg::IsOffered()) return;
    On(cmd::DownloadCompanion, [this] { download_.Show(manager_.GetActiveFrame()); });
}

bool CZelkUSNamedPipeMgr::IsConfigured() { return !GetCompanion().empty(); }

bool CZelkUSNamedPipeMgr::CheckEOD(int exchange)
{
    const std::vector<RightsRecord> rights = KYSGetLoginInfoAuth(RightsKind::Exchanges);
    const auto right = std::ranges::find(rights, std::to_string(exchange), &RightsRecord::id);
    // True if the exchange has no record among the rights, or one without an end date.
    // OfferSilentDownload then sees no need to ask.
    return right == rights.end() || right->endDate.empty();
}

// The companion gets the command and its value joined by a question mark, the same form that
// ReadCompanionOffer expects from it. False if "ky.ini" names no companion or the text could not
// be handed over.
bool CZelkUSNamedPipeMgr::Tell(const CString& command, const CString& value)
{
    const CString companion = GetCompanion();
    return !companion.empty() && TellInstance(companion, command + "?" + value);
}

void CZelkUSNamedPipeMgr::OnProgramStart()
{
    if (!IsConfigured()) return;
    GetServices()->GetMgrKys().AddNotifyWnd(manager_.GetSafeHwnd());
    if (!listener_.Acquire(GetOwnName())) return;
    // The callback holds the window's handle instead of this object and does no more than post the
    // text. The work is done in OnCommand, when the window gets to the message.
    listener_.Listen(
        [manager = manager_.GetSafeHwnd()](const CString& text) { PostMessage(manager, WM_COMPANIONCOMMAND(text)); });
}

void CZelkUSNamedPipeMgr::OnProgramEnd()
{
    listener_.StopListening();
    download_.DestroyWindow();
    closezelkus();
}

void CZelkUSNamedPipeMgr::OnConnectionState(ConnectState state)
{
    if (state != ConnectState::LoggedOut) return;
    // A question still waiting for its moment would otherwise come up after he has left. hasAsked_
    // is kept, so once asked, he is not asked again at the next login.
    question_.Stop();
    download_.DestroyWindow();
    closezelkus();
}

bool CZelkUSNamedPipeMgr::SyncSymbolList(int type, const CString& id, const CString& name, const CString& symbols)
{
    return Tell("synclist", Format("%d,%s,%s,%s", type, id, name, symbols));
}

// --- What the login service tells

void CZelkUSNamedPipeMgr::OnKysNews(const KYSNotify& notify)
{
    if (const auto* const service = std::get_if<TradingServiceState>(&notify)) {
        const bool isRunning = SetTradeLoggedIn(service->connected);
        // The timer starts only if the companion is not running and he has not been asked;
        // OfferSilentDownload decides the rest.
        if (service->connected && !isRunning && !hasAsked_) question_.Start(kQuestionPeriod);
    } else if (const auto* const holdings = std::get_if<HoldingsChange>(&notify)) {
        if (holdings->kind != static_cast<int>(AccountKind::HongKong)) return;
        // The news names the account but does not bring its symbols, so they are looked up among
        // the accounts of that service. Kind and number together make the list's id: kind 2 and
        // account "123" give "2123".
        for (const TSAccount& account : KYSGetTSAccounts(holdings->service))
            if (account.kind == holdings->kind && account.id == holdings->account)
                SyncSymbolList(kListHoldings, Format("%d%s", account.kind, account.id), account.id, account.symbols);
    }
}

// Once, and when nothing else waits for his answer.
void CZelkUSNamedPipeMgr::OfferSilentDownload()
{
    CMainFrame* const frame = manager_.GetActiveFrame();
    // Returns with the timer still running, so the next tick tries again.
    if (!frame || !frame->IsWindowEnabled() || manager_.HasModalDialog()) return;
    // Stopped before the message box opens, since timers go on while it waits and would bring up a
    // second question.
    question_.Stop();
    // hasAsked_ stays false here, so a later connection of a service looks again whether there is
    // a need.
    if (!CCompanionDownloadDlg::IsOffered() || CCompanionDownloadDlg::CheckInstaller() || CheckEOD(kExchUS))
        return MainLog.Info("ZelkUS SilentDownload No Need!");
    // Set before the question for the same reason: news that arrives while the box is open must
    // not start the timer again.
    hasAsked_ = true;
    if (ShowMessage(frame, text::ConfirmCompanion, MB_OKCANCEL | MB_ICONQUESTION) != DialogResult::Ok) return;
    // The active frame is asked for again, as it may have changed while the box was open. Show has
    // to come before Start, which does nothing without a window.
    download_.Show(manager_.GetActiveFrame());
    download_.Start();
}

// --- What the companion says

void CZelkUSNamedPipeMgr::OnCommand(CString command)
{
    const std::optional<CompanionOffer> offer = ReadCompanionOffer(command);
    // Both a text that can't be read as an offer and a missing main window end in this one
    // warning.
    if (!offer || !QuoteToTrade(*offer)) MainLog.Warn("The companion's command was not carried out: %s", command);
}

// It goes into an order form, for the customer to look at and send.
bool CZelkUSNamedPipeMgr::QuoteToTrade(const CompanionOffer& offer)
{
    CMainFrame* const frame = manager_.GetActiveFrame();
    if (!frame) return false;
    AlertOrder order{.symbol = offer.symbol, .side = offer.isBuy ? OrderSide::Buy : OrderSide::Sell};
    // A price of 0 is not passed on, so the order is left without one.
    if (offer.price > 0) order.price = offer.price;
    PostMessage(frame->GetSafeHwnd(), WM_ALERTORDER(std::move(order)));
    BringForward(*frame); // he comes from the companion's
    return true;
}
