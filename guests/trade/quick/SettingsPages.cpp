/*
 * Moves quick-trade settings between a CQTModeData and the controls of the dialog's pages. Each
 * DoDataExchange serves both directions: it fills the controls from settings_, or reads them back
 * when dx.IsSaving(). A click runs the handler that a constructor has bound with On(). Defaults go
 * into settings_ first and reach the controls through another exchange. Lists are filled before
 * the base's OnInitDialog, since that does the first exchange and selects entries in them.
 */
#include "trade/quick/SettingsPages.h"

#include "kyTrade/OrderFields.h"
#include "resources/dialogs/QuickTrade.h"
#include "resources/texts/QuickTrade.h"
#include "trade/touch/MITTask.h"
#include "ui/MessageBox.h"

namespace
{
using General = dialog::QuickGeneral5; // its controls have the same ids in all versions
using Orders = dialog::QuickOrders5;
using Keyboard = dialog::QuickKeys5;
using Touch = dialog::QuickTouch5;

constexpr SpreadControls kSpread{Orders::Spread, Orders::Step, Orders::Count};
constexpr ControlId<CEdit> kVolumes[]{General::Volume1,
                                      General::Volume2,
                                      General::Volume3,
                                      General::Volume4,
                                      General::Volume5,
                                      General::Volume6,
                                      General::Volume7,
                                      General::Volume8};

// The version 4 page takes its volumes and its click from here too, because CQTModePage reads them
// for both versions. The object is built at the first call and then kept.
const CQTModeData& GetDefaults()
{
    static const CQTModeData5 defaults;
    return defaults;
}
} // namespace

// --- Volumes and clicks

CQTModePage::CQTModePage(DialogId id, CQTModeData& settings, int mostVolume)
    : CQTSettingPage(id, settings), mostVolume_(mostVolume)
{
    On(General::Unconfirmed, &CQTModePage::OnUnconfirmed);
    On(General::Restore, &CQTModePage::RestoreDefaults);
}

void CQTModePage::DoDataExchange(CDataExchange& dx)
{
    // The numbers gather in a local copy, and settings_ gets them only after the loop has read the
    // last field.
    std::vector<int> volumes = settings_.volumes;
    // A shorter list is filled up with zeros and a longer one loses its tail, so place is a valid
    // index for both the list and kVolumes. Such a zero shows as 0, and is refused when it is
    // saved unchanged.
    volumes.resize(std::size(kVolumes));
    for (std::size_t place = 0; place < volumes.size(); ++place) {
        CString text = std::to_string(volumes[place]);
        dx(kVolumes[place], text);
        if (!dx.IsSaving()) continue;
        text = Trim(text);
        // Nine digits at most keep the number within an int, as 999,999,999 is below
        // 2,147,483,647. A sign or a letter makes the text no number: 12a counts as 0 and is
        // refused like a zero.
        const bool isNumber = !text.empty() && text.size() < 10 && text.find_first_not_of("0123456789") == text.npos;
        const int volume = isNumber ? ToInt(text) : 0;
        // Empty text yields volume 0 as well, so its own message has to come before the general
        // one.
        if (text.empty()) dx.Refuse(kVolumes[place].value, text::EnterVolume);
        if (volume <= 0) dx.Refuse(kVolumes[place].value, text::VolumeIsWrong);
        if (volume > mostVolume_) dx.Refuse(kVolumes[place].value, text::VolumeTooLarge);
        volumes[place] = volume;
    }
    // The control exchanges an int. 0 is stored as false, and any other value as true.
    int gesture = settings_.dblClk;
    dx(General::SingleClick, gesture);
    dx(General::RightCancels, settings_.rBtnDel);
    dx(General::Unconfirmed, settings_.showCom);
    if (!dx.IsSaving()) return;
    settings_.dblClk = gesture != 0;
    settings_.SetVolList(volumes);
}

// A derived page calls this first and then resets the settings of its own controls.
void CQTModePage::SetDefaultSetting()
{
    settings_.volumes = GetDefaults().volumes;
    settings_.dblClk = GetDefaults().dblClk;
    settings_.rBtnDel = settings_.showCom = false;
}

// settings_.showCom is not touched here. AskFor leaves the box checked or clears it, and the next
// saving exchange stores what the box shows.
void CQTModePage::OnUnconfirmed() { AskFor(General::Unconfirmed, text::NoConfirmationWarning); }

CQTModePP5_1::CQTModePP5_1(CQTModeData& settings) : CQTModePage(General::Id, settings, kMostLots)
{
    On(General::AtMarket, &CQTModePP5_1::OnAtMarket);
}

void CQTModePP5_1::DoDataExchange(CDataExchange& dx)
{
    CQTModePage::DoDataExchange(dx);
    dx(General::AtMarket, settings_.marketPriceOrder);
    dx(General::FilledToo, settings_.showFullMatch);
}

void CQTModePP5_1::SetDefaultSetting()
{
    CQTModePage::SetDefaultSetting();
    settings_.marketPriceOrder = settings_.showFullMatch = false;
}

// This is a notice and no question: the box stays checked, whereas AskFor would clear it after a
// no.
void CQTModePP5_1::OnAtMarket()
{
    if (GetDlgItem(General::AtMarket)->GetCheck()) ShowMessage(this, text::MarketOrdersNotice, MB_ICONEXCLAMATION);
}

// --- Several prices at once

void SpreadControls::Fill(CDialog& page) const
{
    // Entries start with 1 and ascend without gaps, so an entry's index is its number less one.
    // Exchange relies on that.
    for (int number = 1; number <= 3; ++number)
        page.GetDlgItem(step)->AddString(std::to_string(number));
    for (int number = 1; number <= 10; ++number)
        page.GetDlgItem(count)->AddString(std::to_string(number));
}

void SpreadControls::Exchange(CDataExchange& dx, CQTModeData& settings) const
{
    // A stored number outside the list is drawn to the nearest entry before it becomes an index. A
    // spreadPt of 7 becomes 3 and selects index 2; saving adds the one again and stores 3.
    int steps = std::clamp(settings.spreadPt, 1, 3) - 1, orders = std::clamp(settings.spreadNum, 1, 10) - 1;
    dx(enable, settings.spreadOrder);
    dx(step, steps);
    dx(count, orders);
    if (!dx.IsSaving()) return;
    settings.spreadPt = steps + 1;
    settings.spreadNum = orders + 1;
}

// The spread box is read from the page, as a click may not have been saved yet. hotKeys comes from
// the settings, because its box is on another page, whose controls the sheet reads when that page
// is left.
void SpreadControls::Enable(CDialog& page, const CQTModeData& settings) const
{
    const bool isOn = !settings.hotKeys && page.GetDlgItem(enable)->GetCheck();
    page.GetDlgItem(enable)->EnableWindow(!settings.hotKeys);
    page.GetDlgItem(step)->EnableWindow(isOn);
    page.GetDlgItem(count)->EnableWindow(isOn);
}

void SpreadControls::SetDefaults(CQTModeData& settings)
{
    settings.spreadOrder = false;
    settings.spreadPt = settings.spreadNum = 1;
}

CQTOrderPP5::CQTOrderPP5(CQTModeData& settings) : CQTSettingPage(Orders::Id, settings)
{
    On(Orders::Restore, &CQTOrderPP5::RestoreDefaults);
}

bool CQTOrderPP5::OnInitDialog()
{
    // The entries must be there before the base's OnInitDialog selects one by its index.
    kSpread.Fill(*this);
    return CQTSettingPage::OnInitDialog();
}

void CQTOrderPP5::EnableRows() { kSpread.Enable(*this, settings_); }

void CQTOrderPP5::DoDataExchange(CDataExchange& dx)
{
    kSpread.Exchange(dx, settings_);
    dx(Orders::AutoQuery, settings_.autoQuery);
}

void CQTOrderPP5::SetDefaultSetting()
{
    SpreadControls::SetDefaults(settings_);
    settings_.autoQuery = false;
}

// --- The keyboard

CQTKeyPP5::CQTKeyPP5(CQTModeData& settings, int keys) : CQTSettingPage(Keyboard::Id, settings), keys_(keys)
{
    On(Keyboard::HotKeys, &CQTKeyPP5::OnHotKeys);
    On(Keyboard::Restore, &CQTKeyPP5::RestoreDefaults);
}

bool CQTKeyPP5::OnInitDialog()
{
    // A row's position here is the number that keyCheck stores for that key. Moving a row would
    // give stored choices another meaning; a new key belongs at the end.
    const std::pair<TextId, TextId> keys[]{{text::KeyBuys, text::KeyLeft},
                                           {text::KeySells, text::KeyRight},
                                           {text::KeyMoreSteps, text::KeyUp},
                                           {text::KeyFewerSteps, text::KeyDown},
                                           {text::KeyCancelsAll, text::KeySpace},
                                           {text::KeyCancelsBuys, text::KeySlash},
                                           {text::KeyCancelsSells, text::KeyStar},
                                           {text::KeyBuysAtMarket, text::KeyShiftLeft},
                                           {text::KeySellsAtMarket, text::KeyShiftRight},
                                           {text::KeyTakesHoldings, text::KeyM}};
    // With nine keys the last row is left out, with ten it is shown. keys_ must not exceed the
    // length of the table.
    for (const auto& [function, key] : std::span(keys).first(keys_))
        GetDlgItem(Keyboard::Keys)->AddString(CString(key) + "：" + CString(function));
    return CQTSettingPage::OnInitDialog();
}

void CQTKeyPP5::DoDataExchange(CDataExchange& dx)
{
    CCheckListBox& list = *GetDlgItem(Keyboard::Keys);
    std::vector<int>& chosen = settings_.keyCheck;
    dx(Keyboard::HotKeys, settings_.hotKeys);
    // Saving builds the list anew from the checks, in ascending order and without duplicates. A
    // stored number that has no row here is lost: on a page of nine keys, 9 does not survive.
    if (dx.IsSaving()) chosen.clear();
    for (int key = 0; key < keys_; ++key) {
        if (!dx.IsSaving()) list.SetCheck(key, std::ranges::find(chosen, key) != chosen.end());
        else if (list.GetCheck(key)) chosen.push_back(key);
    }
}

void CQTKeyPP5::SetDefaultSetting()
{
    settings_.hotKeys = false;
    // The defaults choose each key of the page although hotKeys is off. With nine keys the list
    // becomes 0 to 8.
    settings_.keyCheck.resize(keys_);
    std::iota(settings_.keyCheck.begin(), settings_.keyCheck.end(), 0);
}

void CQTKeyPP5::OnHotKeys() { AskFor(Keyboard::HotKeys, text::AskForHotKeys); }

// --- Orders that wait for a touch

CQTMitPP5::CQTMitPP5(CQTModeData& settings) : CQTSettingPage(Touch::Id, settings)
{
    On(Touch::Enable, &CQTMitPP5::OnEnableTouch);
    On(Touch::Restore, &CQTMitPP5::RestoreDefaults);
}

bool CQTMitPP5::OnInitDialog()
{
    // Each entry carries its price code as item data, and the exchange goes by that and not by the
    // place in the list. A number of steps is its own code, from 0 to MostSteps inclusive, so the
    // three special codes must lie outside that range.
    const auto fill = [this](ControlId<CComboBox> id, TextId market, TextId limit, TextId flat) {
        CComboBox& box = *GetDlgItem(id);
        box.AddString(market, touchprice::Market);
        box.AddString(limit, touchprice::Limit);
        box.AddString(flat, touchprice::Flat);
        for (int steps = 0; steps <= touchprice::MostSteps; ++steps)
            box.AddString(Format(text::TouchSteps, steps), steps);
    };
    fill(Touch::BuyPrice, text::TouchBuyMarket, text::TouchBuyLimit, text::TouchBuyFlat);
    fill(Touch::SellPrice, text::TouchSellMarket, text::TouchSellLimit, text::TouchSellFlat);
    return CQTSettingPage::OnInitDialog();
}

void CQTMitPP5::EnableRows()
{
    // The boxes are read directly, because this runs after a click, before settings_ has learned
    // of it.
    const bool isOn = GetDlgItem(Touch::Enable)->GetCheck();
    // The plain ids let controls of different types share one loop.
    for (const int id : {Touch::BuyPrice.value, Touch::SellPrice.value, Touch::HasVolume.value})
        CWnd::GetDlgItem(id)->EnableWindow(isOn);
    GetDlgItem(Touch::LeastVolume)->EnableWindow(isOn && GetDlgItem(Touch::HasVolume)->GetCheck());
}

void CQTMitPP5::DoDataExchange(CDataExchange& dx)
{
    constexpr int kMostVolume = 9'999;
    const auto exchange = [&](ControlId<CComboBox> id, Lm_BS side) {
        // The stored price is looked up by its code. If no entry is selected when saving, place is
        // negative and the stored price stays as it was.
        int place = GetDlgItem(id)->FindItemData(settings_.GetMITPrice(side));
        dx(id, place);
        if (dx.IsSaving() && place >= 0)
            settings_.SetMITPrice(side, static_cast<int>(GetDlgItem(id)->GetItemData(place)));
    };
    // This comes first, since reading the volume below depends on the new value of mitEnable.
    dx(Touch::Enable, settings_.mitEnable);
    exchange(Touch::BuyPrice, Lm_BS::Buy);
    exchange(Touch::SellPrice, Lm_BS::Sell);
    bool hasVolume = settings_.volMonitor > 0;
    dx(Touch::HasVolume, hasVolume);
    // A volMonitor of 0 means that no least volume is set. The field takes 1 to 9,999, so it shows
    // 1 then.
    int volume = std::max(settings_.volMonitor, 1);
    // When saving, the field is read only if both boxes are checked. Otherwise a wrong number in a
    // disabled field could keep him from leaving the page.
    if (!dx.IsSaving() || (hasVolume && settings_.mitEnable)) dx(Touch::LeastVolume, volume, {1, kMostVolume});
    // A least volume of 50 is stored as 0 once either box is empty, and the field shows 1 at the
    // next exchange.
    if (dx.IsSaving()) settings_.volMonitor = hasVolume && settings_.mitEnable ? volume : 0;
}

void CQTMitPP5::SetDefaultSetting()
{
    settings_.mitEnable = false;
    settings_.mitBuyPrice = settings_.mitSellPrice = touchprice::Market;
    settings_.volMonitor = 0;
}

// What is armed already is not this dialog's: he learns that it goes on.
void CQTMitPP5::OnEnableTouch()
{
    // Only switching on needs his consent. A no empties the box, and the base's OnCommand then
    // disables the rows below it.
    if (GetDlgItem(Touch::Enable)->GetCheck()) AskFor(Touch::Enable, text::TouchQuestion);
    else ShowMessage(this, text::TouchSwitchedOff, MB_ICONINFORMATION);
}
